/*
 * Turns a skill into something seen and heard. fire picks the kind of flight from BulletPath, and
 * a pooled figure gets actions that move it and remove it at the end, so the caller has nothing to
 * keep. Bullets and beams need actions alone; a missile or torpedo also carries a Curved, which
 * follows the figure frame by frame and leads its trail.
 */
#include "src/app/modules/battle/battleUtil.h"

#include "engine/core/Clock.h"
#include "engine/scene/Armature.h"
#include "src/app/config/battleConfig.h"
#include "src/app/modules/battle/battleMath.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/audio.h"

using namespace battleConfig;

namespace battleUtil {
namespace {
constexpr float goesOn = .5f;  // what missed is seen for so long, and the last sparks behind what hit

void keyFrameAttackBullet(BattleField& field, const battle::Skill& skill, const Shot& shot) {
  auto* bullet = getArmByEffArray(field.effectFrontGround, skill.AttackEffect, shot.from);
  if (!bullet) return;
  bullet->rotation = battleMath::getJiaodu(shot.from, shot.to);
  auto way = shot.to - shot.from;
  std::vector<Action> flight{moveTo(shot.seconds, shot.to)};
  // The way past the target keeps the speed: 100 points in 2 seconds go on for 25 in the half
  // second. shot.seconds must be above 0 here.
  if (shot.misses) flight.push_back(moveBy(goesOn, way * (goesOn / shot.seconds)));
  flight.push_back(removeSelf());
  bullet->run(seq(flight));
}

/// A missile leaves its ship sideways, and turns when its path leads to the enemy. A torpedo spins.
struct Curved {
  Armature& body;
  Particles& trail;
  const Shot shot;
  const bool missile;
  Vec2 last = shot.from, speed{};
  float time = 0;
  bool turned = false;

  bool step(float dt) {
    time += dt;
    // The path's own action has ended by now, so the body goes on at the speed last measured.
    if (time > shot.seconds) body.pos = body.pos + speed * dt;  // past its target
    auto way = body.pos - last;
    if (dt > 0 && way != Vec2{}) {
      float heading = battleMath::getJiaodu(last, body.pos);
      float ahead = (heading - launchAngle(shot.attacker)) * (shot.attacker == battle::Side::own ? 1 : -1);
      // This stays true once set: when the heading is less than 50 degrees past the launch angle,
      // counted the other way round for the enemy, the missile follows its path from then on.
      turned |= ahead > 0 && ahead < 50;
      if (missile && turned) body.rotation = heading;
      speed = way * (1 / dt);
      last = body.pos;
    }
    trail.pos = body.pos + trailOffset(shot.attacker);
    // True asks for another frame. After the last one the trail removes itself, and the body goes
    // by the removeSelf behind eachFrame.
    if (time < shot.seconds + (shot.misses ? goesOn : 0)) return true;
    trail.stopEmission();
    trail.run(seq({delay(goesOn), removeSelf()}));
    return false;
  }
  static Vec2 trailOffset(battle::Side attacker) { return {0, attacker == battle::Side::own ? 0.f : 30.f}; }
  static float launchAngle(battle::Side attacker) {  // both leave to the left
    return attacker == battle::Side::own ? actor_cfg::Missle_Begin_Angle : 360 - actor_cfg::Missle_Begin_Angle;
  }
};

void keyFrameAttackMissle(BattleField& field, const battle::Skill& skill, const Shot& shot) {
  bool missile = actor_bull_path(skill.BulletPath) == actor_bull_path::lineWithMissile;
  auto* body = getArmByEffArray(field.effectFrontGround, skill.AttackEffect, shot.from, 1);
  if (!body) return;
  body->rotation = missile ? Curved::launchAngle(shot.attacker) : float(gameRandom().whole(1, 360));
  auto path = missile ? battleMath::computeBeizerMissle(shot.from, shot.to, shot.right)
                      : battleMath::computeBeizer(shot.from, shot.to, shot.right, shot.attacker == battle::Side::enemy);
  // This action and the eachFrame below run side by side: this one moves the body, and step
  // measures the movement.
  body->run(ease(Ease::sineIn, bezierBy(shot.seconds, path.c1, path.c2, path.end)));

  auto* file = missile ? "battle/ship/self_missile_bullettrail.plist" : "battle/ship/tropedo_bullettrail.plist";
  auto& trail = poolManager->getFromContainer<Particles>(field.effectFrontGround, file, 10);
  trail.pos = shot.from;
  trail.stopEmission();
  trail.run(seq({delay(actor_cfg::Missle_Fire_Start), call([&trail] { trail.resumeEmission(); })}));
  body->run(
      seq({eachFrame([flight = Curved{*body, trail, shot, missile}](float dt) mutable { return flight.step(dt); }),
           removeSelf()}));
}

void keyFrameAttackLaser(BattleField& field, const battle::Skill& skill, const Shot& shot) {
  auto* beam = getArmByEffArray(field.effectFrontGround, skill.AttackEffect, {});
  if (!beam) return;
  constexpr float length = 200;  // as it is drawn
  // Size and anchor go in first: setNode2RotateLine divides by the size and puts the node halfway
  // between the ends.
  beam->size = {length, 0};
  beam->anchor = {.5f, .5f};
  bool own = shot.attacker == battle::Side::own;  // it lies the same way whoever fires
  battleMath::setNode2RotateLine(*beam, own ? shot.from : shot.to, own ? shot.to : shot.from);
  beam->run(seq({delay(shot.seconds), scaleTo(laserFadeOutTime, {beam->scale.x, .1f}), removeSelf()}));
}
}  // namespace

void fire(BattleField& field, const battle::Skill& skill, Shot shot) {
  auto path = actor_bull_path(skill.BulletPath);
  // The shot is a copy, so the caller keeps its target. For an own shot x 300 becomes 290, for the
  // enemy's 310; a beam keeps the exact point.
  if (path != actor_bull_path::lineWithLaser) shot.to.x += shot.attacker == battle::Side::own ? -10 : 10;
  switch (path) {
    case actor_bull_path::lineWithRotate: keyFrameAttackBullet(field, skill, shot); break;
    case actor_bull_path::lineWithMissile:
    case actor_bull_path::lineWithTorpedo: keyFrameAttackMissle(field, skill, shot); break;
    case actor_bull_path::lineWithLaser: keyFrameAttackLaser(field, skill, shot); break;
    // Returning here leaves out the sound too, while the paths above play it even without a
    // figure.
    default: return;  // it hits without a shot that could be seen
  }
  playSFX(skill.Skill_atk_sfx);
}

Armature* getArmByEffArray(Node& on, const std::string& cell, Vec2 at, int z) {
  // In "common_effect^gun_bullet" the cut is 13: what stands before it names the figure, what
  // follows the sign its movement.
  auto cut = cell.find('^');
  if (cut == cell.npos) return nullptr;
  auto& figure = poolManager->figure(on, cell.substr(0, cut), cell.substr(cut + 1), z);
  figure.pos = at;
  return &figure;
}

void playAnimAndDir(Node& on, const std::string& cell, Vec2 at, int z) {
  if (auto* figure = getArmByEffArray(on, cell, at, z)) figure->removeAtEnd();
}

void playSFX(const std::string& file) {
  if (file.find("-1") == file.npos) audio::playSound(file);
}

}  // namespace battleUtil
