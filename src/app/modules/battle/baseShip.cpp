/*
 * Plays the part of one stack: flies it in, lets it drift about its home, shows its attacks and
 * hits, and ends in a wreck or a flight off the field. `setAnim` and `playOnce` choose what the
 * figure does, while tagged actions move the node itself, so both run side by side. `hurt` copies
 * the hit points from the reckoned hit and goes on to `die`, then `wreck`, when none are left. The
 * bars and the selection light sit on other layers and follow by a copy of the position in each
 * frame.
 */
#include "src/app/modules/battle/baseShip.h"

#include "engine/core/Clock.h"
#include "engine/scene/Armature.h"
#include "gen/tables/monster_monster.h"
#include "gen/tables/ship_ship.h"
#include "src/app/config/battleConfig.h"
#include "src/app/config/uiBattle.h"
#include "src/app/modules/battle/battleUtil.h"
#include "src/app/util/Effects.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ShaderMgr.h"
#include "src/framework/audio.h"

using namespace battleConfig;
using battle::Side;

namespace {
constexpr int bobTag = 9527, effectZ = 108;
constexpr Color ownLight{92, 216, 255}, enemyLight{255, 100, 110};

struct Look {
  std::string figure, deadSound;
};
// Own ids are looked up in `ship_ship`, enemy ids in `monster_monster`. An id without a row gives
// an empty figure name and "-1" as sound.
Look lookOf(Side side, const battle::Ship& ship) {
  auto of = [&](auto* row) {
    return row ? Look{row->Animation, std::string("sound/") + uiConfig::jobSound[ship.job] + "/" + row->dead_sfx}
               : Look{"", "-1"};
  };
  return side == Side::own ? of(tables::ship_ship.find(ship.id)) : of(tables::monster_monster.find(ship.id));
}
}  // namespace

baseShip::baseShip(BattleField& field, Side side_, int slot_, const battle::Ship& ship)
    : side(side_),
      slot(slot_),
      _field(field),
      _resName(lookOf(side, ship).figure),
      _dead_sfx(lookOf(side, ship).deadSound),
      _job(ship.job),
      _hp(ship.hp),
      _maxhp(ship.maxhp),
      _arm(make<Armature>(0, _resName)),
      _bars(field.actorHPNode.make<ShipBars>(0, side, ship.count)),
      _select(field.effectBackGround.make<Node>(0)) {
  name = (side == Side::own ? "own" : "enemy") + std::to_string(slot);
  pos = start(side, slot);
  _select.cascade = true;
  _select.color = side == Side::own ? ownLight : enemyLight;
  setUpdate([this](float) { _bars.pos = _select.pos = pos; });
}

void baseShip::startMove(float seconds, std::function<void()> arrived) {
  setAnim("_move");
  after(seconds, [this, arrived = std::move(arrived)] {
    auto there = battleConfig::home(side, slot);
    // `move_speed` is seconds per point: 400 points at .002 take .8 s, and with `endPlayTIme` .3
    // the sound starts after .5 s.
    after(std::max(0.f, (there - pos).length() * actor_cfg::move_speed - endPlayTIme),
          [] { audio::playSound("sound/ig_intobattle.wav"); });
    fly(there, [this, arrived] {
      if (isAlive()) _bars.fadein();
      randomMove();
      // Reported for a stack that is down too, since `BattleFleets` counts arrivals against the
      // whole list of flights.
      arrived();
    });
  });
}

void baseShip::endMove(float seconds) {
  after(seconds, [this] {
    // The drift would otherwise go on pulling the ship home during the flight out.
    stopActions(MoveRandomActionTag);
    _bars.visible = false;
    setAnim("_move");
    fly(battleConfig::exit(side, slot), [] {});
  });
}

void baseShip::fly(Vec2 to, std::function<void()> there) {
  run(seq({ease(Ease::cubicOut, moveTo((to - pos).length() * actor_cfg::move_speed, to)), call([this, there] {
             setAnim("_idle");
             there();
           })}),
      actor_anim_tag::move);
}

void baseShip::randomMove() {
  auto draw = [](uiConfig::Range range) { return float(gameRandom().whole(range.from, range.to)); };
  // Measured from home, not from where the ship is, so that drifts don't add up.
  Vec2 off{draw(MoveRandomXOffset), draw(MoveRandomYOffset)};
  run(seq({moveTo(draw(MoveRandomTimeOffset), battleConfig::home(side, slot) + off), call([this] { randomMove(); })}),
      MoveRandomActionTag);
}

/// False when the figure lacks that movement: it goes on with the one that it has.
bool baseShip::setAnim(const char* movement) {
  if (!_arm.has(_resName + movement)) {
    warn("battle", "anim error: " + _resName + movement);
    return false;
  }
  // A bob cut short would leave the figure off its place, and the old handler would take the end
  // of the new movement for its own.
  _arm.stopActions(bobTag);
  _arm.pos = {};
  _arm.onMovement = nullptr;
  _arm.play(_resName + movement);
  // A plain `==` of the two would compare addresses, not letters.
  if (movement == std::string_view("_idle"))
    _arm.run(forever(seq({moveBy(Idle_Time, Idle_Range), moveBy(Idle_Time, Idle_Range * -1)})), bobTag);
  return true;
}

void baseShip::playOnce(const char* movement, std::function<void()> then) {
  // Without that movement `then` runs at once, so a figure that has no "_dead" still becomes a
  // wreck. The handler has to be set after `setAnim`, which clears it.
  if (!setAnim(movement)) return then();
  _arm.onMovement = [then = std::move(then)](Movement what, auto&) {
    if (what == Movement::start) return;
    auto run = then;  // it may play the next one, and this handler is gone
    run();
  };
}

void baseShip::attack(const battle::Skill& skill) {
  battleUtil::playAnimAndDir(_field.effectFrontGround, skill.SkillEffect, pos);
  battleUtil::playSFX(skill.Skill_cast_sfx);
  playOnce(skill.Anim.c_str(), [this] { setAnim("_idle"); });
}

void baseShip::showSelect(bool on) {
  // Must come first, or a fade still running would remove the light that is added below.
  _select.stopActions();
  if (!on) return _select.run(seq({fadeOut(.2f), call([this] { _select.removeChildren(); })}));
  _select.removeChildren();
  _select.opacity = 255;
  battleUtil::getArmByEffArray(_select, "common_effect^atk_hint", {})->cascade = true;
}

Vec2 baseShip::muzzle() {
  auto* bone = _arm.bone("muzzle");
  return bone ? _field.toNode(bone->toWorld(bone->size * bone->anchor)) : pos;
}

void baseShip::hurt(const battle::Hit& hit, const battle::Skill& skill) {
  // Further shots may land on a stack that is already down; they show nothing.
  if (!isAlive()) return;
  _field.addNumberEffect(hit.kind, hit.damage, pos);
  if (hit.kind == gb_num_type::dodge) return;
  battleUtil::playAnimAndDir(*this, skill.TargetHit, {}, effectZ);
  battleUtil::playSFX(skill.Hurt_sfx);
  flash();
  _hp = hit.hp;
  if (!isAlive()) return die();
  playOnce("_hurt", [this] { setAnim("_idle"); });
  _bars.refreshBarHP(hit.ships, float(double(_hp) / double(_maxhp)));
}

void baseShip::flash() {
  auto white = shaderMgr->getShaderGL(ShaderMgr::rgba_actor);
  constexpr float most = actor_cfg::whiteScale_hurtEffect;
  ShaderMgr::tint(*white, most, most, most);
  _arm.setShader(white);
  utils::shakeShipHurt(_arm, [this] { _arm.setShader(nullptr); });
}

void baseShip::die() {
  _bars.visible = false;
  showSelect(false);
  battleUtil::playAnimAndDir(*this, "common_effect^common_dead_eff", {}, effectZ);
  battleUtil::playSFX(_dead_sfx);
  playOnce("_dead", [this] { wreck(); });
  // Told at once, not when the figure has finished falling.
  if (killed) killed();
}

/// It sinks and burns out.
void baseShip::wreck() {
  // Just the figure is hidden; the ship node stays, for `BattleFleets` keeps a pointer to it and
  // asks `isAlive` later.
  _arm.visible = false;
  setZ(-1);
  audio::playSound("sound/battle_shipcrash" + std::to_string(_job) + ".wav");
  run(ease(Ease::cubicIn, moveBy(MoveDropYTime, {0, MoveDropYOffset})));
  auto& wreck = make<Node>(0);
  wreck.cascade = true;
  battleUtil::playAnimAndDir(wreck, "common_effect^common_dead", {});
  for (auto* file : {"battle/skill/ship_fire.plist", "battle/skill/ship_smoke.plist"})
    poolManager->sparks(wreck, file, {}, 1);
  wreck.run(ease(Ease::cubicIn, scaleTo(MoveDropFadeOutTime, MoveDropScaleSmall)));
  wreck.run(seq({ease(Ease::cubicIn, fadeOut(MoveDropFadeOutTime)), removeSelf()}));
}
