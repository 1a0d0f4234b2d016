/*
 * Turns remaining times and building states into text for labels. The two countdown functions
 * share runDown, which writes the first value and then lets the label's own update callback
 * subtract the frame time until the countdown ends or the label is hidden. workText runs no timer:
 * it composes one sentence from the slot's state and type.
 */
#include "src/app/util/Labels.h"

#include <cmath>

#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/framework/GlobalTools.h"

namespace utils {

static void runDown(Text& label, float seconds, const char* format, int (*part)(float left)) {
  auto show = [&label, format, part](float left) {
    char text[8] = "00";
    // The remainder keeps two digits: 1.5 seconds are 150 hundredths and show as "50". A negative
    // time leaves the plain "00".
    if (left >= 0) std::snprintf(text, sizeof text, format, part(left) % 100);
    label.setText(text);
  };
  show(seconds);
  label.setUpdate([&label, show, left = seconds](float dt) mutable {
    // The text is written before the check for the end, so the last step still puts "00" on the
    // label.
    if (label.visible) show(left -= dt);
    if (!label.visible || left < 0) label.setUpdate({});
  });
}

void updateSendond(Text& label, float seconds) {
  runDown(label, seconds, ":%02d:", [](float left) { return int(left); });
}

void updateMSendond(Text& label, float seconds) {
  runDown(label, seconds, "%02d", [](float left) { return int(left * 100); });
  label.setText("00");  // until it runs
}

std::string capitals(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::toupper(c)); });
  return text;
}

std::string workText(const BuildingSlot& slot) {
  auto* work = buildMgr().work(slot);
  if (!work || !slot.typeData) return {};
  auto& name = slot.typeData->building_name;
  auto left = GetTime(std::ceil(work->nLeftTime));
  // The states come before the types, so an academy that is being upgraded reports its upgrade and
  // not its research.
  if (slot.netData.nState == BUILIDSTATE_UPING) return texts::ResearchDataLayerTips(name, left);
  if (slot.netData.nState == BUILIDSTATE_REPAIR) return texts::buildingRepairs(name, left);
  if (slot.bType == buildings::Academy) return texts::buildingResearches(name, left);
  return slot.bType == buildings::DefenseCenter ? texts::buildingMakesTraps(name, left)
                                                : texts::buildingMakesShips(name, left);
}

}  // namespace utils
