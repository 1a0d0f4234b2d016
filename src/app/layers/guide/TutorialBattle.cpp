/*
 * Shows a shot from its flash to its hit. fire() looks up the weapon, takes the skill row of the
 * side that shoots, fixes both ends of the way in a Shot and, after a pause, hands it to bullet(),
 * missile() or laser(). All three play their own sounds and call hit() when the shot lands. What
 * flies lies on _effects, which prepare() makes together with the targets, so prepare() has to
 * come first; without a target fire() does nothing.
 */
#include "src/app/layers/guide/TutorialBattle.h"

#include "engine/core/Clock.h"
#include "engine/scene/Armature.h"
#include "src/app/config/battleConfig.h"
#include "src/app/config/tutorialConfig.h"
#include "src/app/modules/battle/battleMath.h"
#include "src/app/modules/battle/battleUtil.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/GlobalTools.h"

using namespace tutorialConfig;

namespace {
constexpr float launchPause = .2f, trail = .5f;  // between flash and shot; how long one that has hit is kept
constexpr float beamWidth = 1.8f, thin = .1f;
constexpr int beamHits = 5;
constexpr int shaking = 1000005;

// Param is the time in milliseconds for 1000 units of way: 500 units at a Param of 1000 take 500 *
// 1000 / 1e6 = 0.5 s. For a laser the same column is a delay.
float flightTime(const tables::actor_battle_skillRow& skill, Vec2 way) {
  return way.length() * float(skill.Param) / 1e6f;
}
Vec2 somewhereIn(const Node& box) {
  auto part = [](float size) { return float(gameRandom().whole(0, int(size))); };
  return box.toWorld({part(box.size.x), part(box.size.y)});
}
}  // namespace

void TutorialBattle::prepare(BasicLayer& screen, Node* ground) {
  _effects = &screen.make<Node>(2);
  _ship = ground ? findByPath(*ground, "Image_ship") : nullptr;
  _selfbox = _ship ? findByPath(*_ship, "Panel_selfbox") : nullptr;
  // Without the player's own hit box _enemyhitbox stays null as well, so neither side fires.
  if (!_selfbox) return;
  _shield = findByPath(*_ship, "shield");
  _enemyhitbox = findByPath(*ground, "Image_enemy/Panel_enemyhitbox");
}

/// effect: an armature and its movement, as the tables write it.
Armature& TutorialBattle::play(const std::string& effect, Vec2 at, int z) {
  auto names = split(effect, "^");
  // An effect without "^" gets an empty movement here, so names[1] can be read in either case.
  names.resize(2);
  auto& figure = poolManager->figure(*_effects, names[0], names[1], z);
  figure.pos = at;
  return figure;
}

void TutorialBattle::fire(Node& muzzle, const std::string& weapon, bool enemy) {
  auto* target = enemy ? _selfbox : _enemyhitbox;
  if (!target) return;
  using Launch = void (TutorialBattle::*)(const Shot&);
  struct Way {
    int row, enemyRow;
    float pause, enemyPause;
    Launch launch;
  };
  static const std::map<std::string, Way> weapons{
      {"bullet", {1, 1, launchPause, launchPause, &TutorialBattle::bullet}},
      {"missile", {2, 3, tropFireWait, missleFireWait, &TutorialBattle::missile}},
      {"laser", {1, 4, launchPause, launchPause, &TutorialBattle::laser}}};
  auto found = weapons.find(weapon);
  if (found == weapons.end()) return;
  auto& way = found->second;
  auto* skill = tables::actor_battle_skill.find(enemy ? way.enemyRow : way.row);
  if (!skill || skill->SkillEffect.empty()) return;

  // Both ends are settled now, before the pause: a ship that moves meanwhile does not change where
  // the shot goes.
  Shot shot{*skill, muzzle.toWorld({}), somewhereIn(*target), enemy, muzzle.rotation};
  auto& flash = play(skill->SkillEffect, shot.from, -2);
  flash.rotation = muzzle.rotation;
  if (enemy) flash.scale.x = -1;
  flash.removeAtEnd();
  _effects->after(enemy ? way.enemyPause : way.pause, [this, shot, launch = way.launch] { (this->*launch)(shot); });
}

void TutorialBattle::hit(const Shot& shot) {
  play(shot.skill.TargetHit, shot.to, 2).removeAtEnd();
  if (!shot.enemy || !_shield) return;
  // The effect before it goes first, so that quick hits, such as those of a laser, don't pile up
  // on the shield.
  _shield->removeChildren();
  poolManager->figure(*_shield, "map_ship", "mapship_battle_shieldeff").removeAtEnd();
}

void TutorialBattle::bullet(const Shot& shot) {
  battleUtil::playSFX(shot.skill.Skill_atk_sfx);
  auto& flying = play(shot.skill.AttackEffect, shot.from);
  flying.rotation = battleMath::getJiaodu(shot.from, shot.to);
  flying.run(seq({moveTo(flightTime(shot.skill, shot.to - shot.from), shot.to), hide(), call([this, shot] {
                    hit(shot);
                    battleUtil::playSFX(shot.skill.Hurt_sfx);
                  }),
                  delay(trail), removeSelf()}));
}

void TutorialBattle::missile(const Shot& shot) {
  battleUtil::playSFX(shot.skill.Skill_atk_sfx);
  auto& flying = play(shot.skill.AttackEffect, shot.from, 10);
  Vec2 way = shot.to - shot.from;
  auto curve = battleMath::computeBeizerMissle(shot.from, shot.to, gameRandom().whole(1, 100) > 50);
  float side = shot.enemy ? -1 : 1, back = shot.enemy ? 180 : 0;  // the enemy's are mirrored
  // An enemy muzzle at 30 gives -390, and side turns that into a rotation of 390, which looks the
  // same as 30. Headings are compared with this signed value further down.
  float fired = shot.enemy ? -(360 + shot.rotation) : shot.rotation;
  flying.scale.x = side;
  flying.rotation = side * fired;

  // It leaves as it was fired, and looks where it flies once it has come round.
  flying.run(eachFrame([=, &flying, enemy = shot.enemy, last = shot.from, age = 0.f, turned = false](float dt) mutable {
    constexpr float least = .001f;
    age += dt;
    Vec2 before = std::exchange(last, flying.pos), moved = flying.pos - before;
    if (age <= Missle_Fire_Start || std::abs(moved.x) <= least || std::abs(moved.y) <= least) return true;
    float heading = battleMath::getJiaodu(before, flying.pos, enemy);
    // Once true it stays true, so from then on the missile follows its curve. For a player's
    // missile fired at 30 the heading has to lie between 30 and 300.
    turned |= heading > fired - back && heading < 300 - back;
    if (turned) flying.rotation = side * heading;
    return true;
  }));
  flying.run(
      seq({ease(Ease::sineIn, bezierBy(flightTime(shot.skill, way), curve.c1, curve.c2, curve.end)), hide(),
           call([this, shot] {
             hit(shot);
             if (!shot.enemy) return;
             // _ship can't be null here, since an enemy shot needs _selfbox, which is looked up
             // inside the ship. A shake still running is stopped so that two don't add up.
             _ship->stopActions(shaking);
             _ship->run(shake(Missile_shake_time, {battleConfig::deadShakeX, battleConfig::deadShakeY}), shaking);
           }),
           delay(trail), call([shot] { battleUtil::playSFX(shot.skill.Hurt_sfx); }), removeSelf()}));
}

void TutorialBattle::laser(const Shot& shot) {
  battleUtil::playSFX(shot.skill.Skill_cast_sfx);
  auto& beam = play(shot.skill.AttackEffect, shot.from);
  Vec2 way = shot.to - shot.from;
  auto* light = beam.bone("event_Layer");
  // The width has to be measured before the beam is turned and stretched. With 300 drawn and 600
  // to cover, the scale becomes 2.
  float drawn = light ? light->worldBox().width : 0;  // it lies to the right, and nothing has turned it yet
  beam.rotation = battleMath::getJiaodu(shot.from, shot.to);
  beam.scale = {drawn > 0 ? way.length() / drawn : 1, beamWidth};

  // Milliseconds become seconds. With 200 and 1200 the hits come at 0.2, 0.4, 0.6, 0.8 and 1.0 s,
  // none at the end itself. If the end lies before the start, all of them come at the start.
  float first = std::max(0.f, float(shot.skill.Param) / 1000), ends = std::max(0.f, float(shot.skill.Param2) / 1000);
  for (int i = 0; i < beamHits; i++)
    _effects->after(first + std::max(0.f, ends - first) / beamHits * float(i), [this, shot] {
      hit(shot);
      battleUtil::playSFX(shot.skill.Hurt_sfx);
    });
  beam.run(seq({delay(ends), scaleTo(battleConfig::laserFadeOutTime, {beam.scale.x, thin * beamWidth}), removeSelf()}));
}
