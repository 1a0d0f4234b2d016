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
      actorHPNode(make<Node>(5)),
      areaEffect(make<Node>(6)) {
  size = display::size;
  anchor = {.5f, .5f};
  pos = display::centre;
}

void BattleField::shake() {
  stopActions(shakeTag);
  pos = display::centre;  // a shake that is broken off leaves it anywhere
  run(::shake(deadShakeTime, {deadShakeX, deadShakeY}), shakeTag);
}

void BattleField::addNumberEffect(gb_num_type kind, int64_t damage, const Node& ship) {
  auto& number = _numbers[&ship];
  if (kind == gb_num_type::dodge && number.damage && !number.rises) return;  // what hits is seen
  for (auto* label : std::exchange(number.labels, {})) label->remove();
  if (number.rises) number = {};
  number.damage += damage;
  number.critical |= kind == gb_num_type::cri;

  auto rise = [&](const std::string& text, const TextStyle& style, Vec2 offset) {
    auto& label = poolManager->label(areaEffect, text, style);
    label.anchor = {.5f, .5f};
    auto place = [&](float scale) {  // as close to the ship as all of it is seen
      Vec2 at = ship.pos + offset;
      float half = (label.measured().x / 2 + 4) * scale;
      at.x = std::clamp(at.x, half, std::max(half, display::width - half));
      return at;
    };
    label.pos = place(numberStartScale);
    label.scale = {numberStartScale, numberStartScale};
    label.run(together({scaleTo(numberScaleTime, 1), moveTo(numberScaleTime, place(1))}));
    label.run(seq({delay(numberScaleTime + (number.critical ? criticalStayTime : numberStayTime)),
                   call([&number] { number.rises = true; }),
                   together({ease(Ease::sineIn, moveBy(numberRiseTime, numberRise)), fadeOut(numberRiseTime)}),
                   call([&number] {
                     for (auto* gone : std::exchange(number.labels, {})) gone->remove();
                   })}));
    number.labels.push_back(&label);
  };
  constexpr float size = 24;
  const TextStyle word{.font = "title", .size = 20, .color = {255, 208, 96}, .outline = 3};
  if (!number.damage) return rise(texts::battle::miss(), word, {});
  auto text = grouped((number.damage + 999) / 1000);
  if (!number.critical) return rise("-" + text, {.font = "battle/font/ig_damagenum.fnt", .size = size}, {});
  rise(text, {.font = "battle/font/crihit_font.fnt", .size = size * critScale}, {});
  rise(texts::battle::critical(), word, criticalOffset);
}
