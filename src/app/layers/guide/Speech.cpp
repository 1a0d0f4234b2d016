/*
 * Fetches a page of story text, puts the commander's name into it and lets a box drop into place
 * with a sound. The caller decides the order of these steps.
 */
#include "src/app/layers/guide/Speech.h"

#include "engine/core/Core.h"
#include "gen/texts/story.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/Player.h"
#include "src/framework/audio.h"

namespace speech {

std::string page(const std::string& key) {
  auto text = texts::find(tables::texts_story, key);
  if (text.empty()) warn("story", "there is no text " + key);
  return text;
}

void show(RichText& text, std::string page) {
  auto& name = player().strName;
  std::vector<std::string> names;
  for (auto at = page.find("#1"); at != page.npos; at = page.find("#1")) {
    page.replace(at, 2, "%s");
    auto end = name.find('_');
    // A name without "_" is taken whole, as npos is above 0 too, and so is one that begins with
    // it: "Ann_7" gives "Ann", "_7" stays "_7".
    names.push_back(end > 0 ? name.substr(0, end) : name);
  }
  text.setString(page, names);
}

void dropIn(Node& box, Vec2 place, Ease clears) {
  using namespace guideConfig;
  box.pos = place + Vec2{0, girl_text_moveOffset};
  box.opacity = 0;
  box.run(
      together({ease(Ease::circOut, moveTo(girl_text_moveTime, place)), ease(clears, fadeIn(girl_text_alphaTime))}));
}

void playSound() { audio::playSound("sound/tutorail_Transmission.wav"); }

}  // namespace speech
