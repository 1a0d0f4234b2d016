/*
 * Draws one level of a chapter's path and changes its look with its state. The constructor sets
 * what stays the same: the name and, for a boss, the picture, the ring's scale and a turning
 * background. After that show switches the marks and passes on to showBoss or showStation, then
 * beckon animates the hint of the next level. The node refers to its panel and table row without
 * owning them, so both must outlive it.
 */
#include "src/app/layers/battle/LevelNode.h"

#include "src/app/config/uiBattle.h"
#include "src/framework/Widgets.h"

using namespace uiConfig;
using utils::find;

/// Below 0 the other way.
static void spin(Node& node, float secondsPerDegree) {
  // The sign goes into the angle and the size into the time: 0.1 turns by 360 degrees in 36
  // seconds, -0.05 by -360 in 18. Earlier actions of the node are stopped first, or two spins
  // would add up.
  constexpr float round = 360;
  node.stopActions();
  node.run(forever(rotateBy(round * std::abs(secondsPerDegree), std::copysign(round, secondsPerDegree))));
}

LevelNode::LevelNode(Widget& node, const LevelMgr::Level& row) : panel(node), level(row) {
  find<Text>(panel, "level_name").setText(level.LevelName);
  if (!isBoss()) return;
  // The width is read before setFrame, which can change it. A picture going from 100 to 150 wide
  // gives a ring scale of 1.5.
  float usual = icon().size.x;
  icon().setFrame(level.lv_icon + ".png");
  _ring = icon().size.x / usual;
  spin(find(panel, "selectionbg"), dungeonBossRotateSpeed);
}

Image& LevelNode::icon() const { return find<Image>(panel, "Image_icon"); }
// Half the panel's size is taken off because its position is that of its middle. A panel of 100 by
// 120 at (300, 200) with the icon at (50, 70) gives (300, 210).
Vec2 LevelNode::centre() const { return panel.pos + icon().pos - panel.size * .5f; }
float LevelNode::radius() const {
  return icon().size.x * icon().scale.x / 2 + (isBoss() ? dungeonBossOffsetR : dungeonMonsterOffsetR);
}

void LevelNode::show(State state) {
  // Showing the same state again changes nothing, so a refresh does not restart running
  // animations.
  if (state == _state) return;
  _state = state;
  for (auto [mark, shown] : {std::pair{"level_clear", won}, {"level_available", next}, {"level_locked", locked}})
    find(panel, mark).visible = state == shown;
  auto& hint = find(panel, "Image_hint");
  // A node that was next may still have the endless action from beckon, which has to end before
  // the hint is hidden.
  hint.stopActions();
  hint.visible = false;
  isBoss() ? showBoss() : showStation();
  if (state == next) beckon(isBoss() ? dungeonImgHintScaleEnd2 : dungeonImgHintScaleEnd);
}

void LevelNode::showBoss() {
  icon().grey = _state == won;
  find(panel, "Image_glow").visible = _state == next;
  find(panel, "selectionbg").opacity = _state == next ? 120 : 50;
  auto& ring = find(panel, "Panel_selection");
  ring.visible = _state == next;
  ring.scale = {_ring, _ring};
  if (ring.visible) spin(ring, dungeonPanelSelectionSpeed);
}

void LevelNode::showStation() {
  struct Look {
    const char* icon;
    Color glow, name;
  };
  // Indexed by State, so the order must follow the enum; the empty first entry belongs to unknown.
  static constexpr Look looks[] = {{},
                                   {"btn_round_green.png", {60, 255, 138}, {234, 244, 255}},
                                   {"btn_round_orange.png", {255, 154, 44}, {255, 255, 255}},
                                   {"btn_round_grey.png", {60, 124, 255}, {168, 188, 216}}};
  auto& look = looks[_state];
  icon().setFrame(look.icon);
  icon().opacity = _state == next ? 255 : dungeonMonsterCompleteOpacity;
  find(panel, "Image_glow").color = look.glow;
  find<Text>(panel, "level_name").setColor(look.name);
  auto &ring = find(panel, "Image_bord"), &open = find(panel, "Image_bord_open");
  ring.stopActions();
  open.stopActions();
  open.visible = _state == next;
  // Both rings were stopped above, so a won station's ring stands still while those of next and
  // locked ones turn.
  if (_state != won) spin(ring, dungeonMonsterRotateSpeed1);
  if (_state == next) spin(open, dungeonMonsterRotateSpeed2);
}

/// A light that grows and fades, again and again.
void LevelNode::beckon(float scale) {
  auto& hint = find(panel, "Image_hint");
  hint.visible = true;
  // A pass ends enlarged and faded out, so the next has to begin by putting opacity and scale
  // back.
  hint.run(forever(seq({
      call([&hint] {
        hint.opacity = 255;
        hint.scale = {dungeonImgHintScale, dungeonImgHintScale};
      }),
      together({scaleTo(dungeonImgHintScaleTime, scale), fadeOut(dungeonImgHintScaleTime)}),
      delay(dungeonImgHintDelayTime),
  })));
}
