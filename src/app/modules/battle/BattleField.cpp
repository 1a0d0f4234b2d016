/*
 * Stacks the layers of the battle and shows what a shot does as words and numbers that pop up over
 * the ship it was aimed at. `addNumberEffect` picks the texts by kind, `add` makes a label that
 * fits on the stage, and the label's own sequence animates and removes it, so nobody has to keep
 * track of it.
 */
#include "src/app/modules/battle/BattleField.h"

#include "engine/core/Numbers.h"
#include "gen/texts/battle.h"
#include "src/app/config/battleConfig.h"
#include "src/app/util/PoolManager.h"

using namespace battleConfig;

BattleField::BattleField()
    : effectBackGround(make<Node>(2)),
      actorLayer(make<Node>(3)),
      effectFrontGround(make<Node>(4)),
      areaEffect(make<Node>(5)),
      actorHPNode(make<Node>(6)) {
  size = display::size;
  anchor = {.5f, .5f};
  pos = display::centre;
}

void BattleField::shake() {
  stopActions(shakeTag);
  pos = display::centre;  // a shake that is broken off leaves it anywhere
  run(::shake(deadShakeTime, {deadShakeX, deadShakeY}), shakeTag);
}

void BattleField::addNumberEffect(gb_num_type kind, int64_t damage, Vec2 ship) {
  auto add = [this](const std::string& text, const TextStyle& style, Vec2 at, float grown) -> Label& {
    auto& label = poolManager->label(areaEffect, text, style);
    label.anchor = {.5f, .5f};
    // A word 100 wide that grows to 1.2 with outline 3 needs 63 on either side. Half the stage is
    // the most, since `clamp` needs a lower bound that is not above the upper one.
    float half = std::min(grown * label.measured().x / 2 + style.outline, size.x / 2);
    label.pos = {std::clamp(at.x, half, size.x - half), at.y};  // also when it is largest the stage holds it
    return label;
  };
  constexpr float popped = 1.2f, burst = 2;
  auto say = [&](const std::string& word, Vec2 offset) {  // it pops up, and fades where it is
    auto& label =
        add(word, {.font = "title", .size = 20, .color = {255, 208, 96}, .outline = 3}, ship + offset, popped);
    label.scale = {.1f, .1f};
    label.run(seq({scaleTo(.1f, popped), scaleTo(.1f, .8f), delay(1), fadeOut(.2f), removeSelf()}));
  };
  if (kind == gb_num_type::dodge) return say(texts::battle::miss(), wordOffset);
  bool critical = kind == gb_num_type::cri;
  constexpr float size = 24;
  // Rounded up: 1200 thousandths show as 2, and damage above 0 shows at least 1.
  auto text = grouped((damage + 999) / 1000);
  auto& number =
      critical
          ? add(text, {.font = "battle/font/crihit_font.fnt", .size = size * critScale}, ship + numberOffset, burst)
          : add("-" + text, {.font = "battle/font/ig_damagenum.fnt", .size = size}, ship + numberOffset, 1);
  auto rise = moveBy(numberRiseTime, numberRise), fade = fadeOut(numberRiseTime);
  // A critical number swells to twice its size, settles and stays a while before it rises.
  if (critical)
    number.run(seq({scaleTo(.1f, burst), scaleTo(.1f, 1), delay(criticalStayTime),
                    together({rise, ease(Ease::sineIn, fade)}), removeSelf()}));
  else number.run(seq({delay(numberStayTime), together({ease(Ease::sineIn, rise), fade}), removeSelf()}));
  if (critical) say(texts::battle::critical(), criticalWordOffset);
}
