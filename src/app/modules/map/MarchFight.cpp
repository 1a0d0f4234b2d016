/*
 * Plans a fight around a target ahead of time, then tells where a ship is at a given second. The
 * constructor hands out slots and times, arm and defend list the shots, and sorting puts them in
 * the order of firing. place depends on the ship and the time alone, so shoot can ask it for
 * future positions. end and holdFire later thin out the plan, and homeward blends the ships back
 * into formation.
 */
#include "src/app/modules/map/MarchFight.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Clock.h"
#include "src/app/config/mapConfig.h"
#include "src/app/util/ShipMotion.h"

using namespace mapConfig;

namespace {
// Interceptors and torpedo ships dash in and circle through the target; the large ones close in and fire on the way.
constexpr float dash = .75f, rowDelay = .6f, placeDelay = .2f;
constexpr float closing = 5, closingDelay = .2f;
constexpr float loopLeg = 2;  // each of the four
constexpr float defencePause = 1;

bool isSmall(int line) { return line == gunLine || line == tropedoLine; }
float secondsPerPoint(int line) { return line == tropedoLine ? .004f : line == missileLine ? .006f : .0015f; }
constexpr float beamTime = .6f;

Vec2 turned(Vec2 way, float degrees) {
  float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
  return {way.x * c - way.y * s, way.x * s + way.y * c};
}

/// Three places for each class, on rings around the target.
Vec2 slotOf(const MarchShip& ship, Vec2 target, Vec2 outward) {
  struct Ring {
    float distance, spread;
    int places;
  };
  constexpr Ring rings[] = {{150, 90, 3}, {135, 80, 3}, {150, 120, 6}};
  // Slots count backwards: in the first class after heroLine, places 0, 1 and 2 get 2, 1 and 0,
  // and place 3 shares with place 0. The third and fourth class share the ring of six. heroLine
  // would give a negative slot and must not come here.
  int slot = 3 * (ship.line - heroLine) - 1 - ship.place % 3;  // from 0
  auto& ring = rings[std::min(slot / 3, 2)];
  int place = slot < 6 ? slot % 3 : slot - 6;
  // The spread is centred on outward: three places over 90 degrees lie at -45, 0 and 45.
  return target + turned(outward * ring.distance, ring.spread * (float(place) / float(ring.places - 1) - .5f));
}

Vec2 bezier(const utils::Curve& curve, float t) {
  float u = 1 - t;
  return curve.c1 * (3 * u * u * t) + curve.c2 * (3 * u * t * t) + curve.end * (t * t * t);
}
}  // namespace

MarchFight::MarchFight(Vec2 target, Vec2 halt, std::vector<MarchShip> fleet, float joined)
    : _target(target), _halt(halt) {
  // outward points from the target to the halt, so the slots fan out on that side. If both are the
  // same point, a fixed direction avoids a division by 0.
  Vec2 way = target - halt, outward = way.length() > 0 ? way * (-1 / way.length()) : Vec2{0, -1};
  bool flipped = true;  // each second one that circles
  for (auto& ship : fleet) {
    Vec2 right{-outward.y, outward.x};
    Ship fighter{ship, halt + right * ship.offset.x - outward * ship.offset.y, halt};
    _rows = std::max(_rows, ship.row + 1);
    if (ship.line != heroLine) {
      fighter.slot = slotOf(ship, target, outward);
      fighter.leaves =
          isSmall(ship.line) ? float(ship.row - 1) * rowDelay + float(ship.place + 1) * placeDelay : closingDelay;
      // Row 0, place 0 comes to -0.4 and is raised to 0; row 2, place 0 leaves at 0.8 and arrives
      // at 1.55.
      fighter.leaves = std::max(0.f, fighter.leaves);
      fighter.there = fighter.leaves + (isSmall(ship.line) ? dash : closing);
      if (isSmall(ship.line)) fighter.flipped = std::exchange(flipped, !flipped);
      // In a fight joined late the ships already stand in their slots, and circling and firing
      // count from joined. As leaves equals there, place never divides by their difference.
      if (joined > 0) fighter.start = fighter.slot, fighter.leaves = fighter.there = joined;
    }
    _ships.push_back(fighter);
  }
  for (size_t i = 0; i < _ships.size(); i++) arm(i);
  defend(joined);
  std::ranges::sort(_shots, {}, &Shot::fired);
}

void MarchFight::arm(size_t index) {
  static constexpr float guns[] = {1, .1f, .1f, 1.8f, 2, .1f, .1f, 1.8f}, torpedoes[] = {.2f, .2f, 3.8f, 4};
  auto& ship = _ships[index];
  auto& random = gameRandom();
  auto repeat = [&](auto& pauses) {
    // Small ships fire only after arriving, with pauses that repeat: the guns 1, 1.1, 1.2, 3 and 5
    // seconds after it, and so on.
    float time = ship.there;
    for (size_t i = 0; (time += pauses[i % std::size(pauses)]) < shooting; i++) shoot(index, time);
  };
  auto salvoes = [&](int shots, float apart, float least, float most) {
    // Counting from leaves lets the large ships fire while they close in. Only the start of a
    // salvo is held against shooting, so six missiles may run up to 0.36 seconds past it.
    for (float time = ship.leaves; (time += random.real(least, most)) < shooting;)
      for (int i = 0; i < shots; i++) shoot(index, time += apart);
  };
  switch (ship.line) {
    case gunLine: return repeat(guns);
    case tropedoLine: return repeat(torpedoes);
    case missileLine: return salvoes(6, .06f, 2, 4.5f);
    case laserLine: return salvoes(1, 0, 1, 3.5f);
  }
}

void MarchFight::shoot(size_t index, float time) {
  auto& ship = _ships[index];
  auto& random = gameRandom();
  Shot shot{.line = ship.line, .from = place(ship, time), .fired = time, .ship = index};
  shot.to = _target + Vec2{random.real(-40, 40), random.real(-20, 20)};
  shot.hits = time + (ship.line == laserLine ? beamTime : (shot.to - shot.from).length() * secondsPerPoint(ship.line));
  if (ship.line == missileLine) {
    auto curve = utils::computeBeizerMissle(shot.from, _target, random.whole(0, 1));
    shot.to = shot.from + curve.end;
    shot.bend1 = curve.c1, shot.bend2 = curve.c2;
  }
  _shots.push_back(shot);
}

void MarchFight::defend(float from) {
  auto& random = gameRandom();
  for (float time = from + firstDefence; time < shooting; time += defencePause) {
    // No line is set: by that end and holdFire tell the target's shots from those of the fleet.
    Shot shot{.from = _target, .to = _halt + Vec2{random.real(-40, 40), random.real(-20, 20)}, .fired = time};
    shot.hits = time + (shot.to - shot.from).length() * secondsPerPoint(0);
    _shots.push_back(shot);
  }
}

void MarchFight::end(std::array<int, 9> left, bool won, double now) {
  _won = won;
  // No ship but the hero's falls before 5.2 seconds, when the large ones are in their slots, and
  // none of them in the past.
  float first = std::max(closingDelay + closing, float(now)), last = std::max(float(shooting), float(now));
  // The lowest places of a class survive: with 2 left, place 2 and those above it fall.
  for (auto& ship : _ships)
    if (ship.place >= left[size_t(ship.line)])
      ship.falls = ship.line == heroLine ? float(shooting) : gameRandom().real(first, last);
  std::erase_if(_shots, [this](auto& shot) { return shot.line && shot.fired > _ships[shot.ship].falls; });
}

void MarchFight::holdFire(double now) {
  std::erase_if(_shots, [now](auto& shot) { return !shot.line && shot.fired > now; });
}

Vec2 MarchFight::place(const Ship& ship, float time) const {
  if (ship.line == heroLine || time <= ship.leaves) return ship.start;
  if (time < ship.there) return mix(ship.start, ship.slot, (time - ship.leaves) / (ship.there - ship.leaves));
  if (!isSmall(ship.line)) return ship.slot;
  auto loop = utils::computeBeizer(ship.slot, _target, ship.flipped);
  // 5 seconds after arriving, way is 2.5: two whole legs are added up and the third is half flown.
  // fmod keeps it below 4, the number of legs.
  float way = std::fmod(time - ship.there, 4 * loopLeg) / loopLeg;
  Vec2 at = ship.slot;
  for (int leg = 0; leg < int(way); leg++) at += loop[size_t(leg)].end;
  return at + bezier(loop[size_t(way)], way - std::floor(way));
}

Vec2 MarchFight::homeward(const Ship& ship, Vec2 inFormation, float time) const {
  if (ship.line == heroLine) return inFormation;
  bool small = isSmall(ship.line);
  constexpr float rowPause = .9f, placePause = .3f;
  float leaves = float(MarchWay::fight);
  // The highest row and place leave first: with 3 rows, row 0 waits 1.8 seconds longer than row 2.
  if (!small) leaves += float(_rows - 1 - ship.row) * rowPause + float(ship.of - 1 - ship.place) * placePause;
  // The fighting position is frozen at leaves, so a small ship stops circling while it glides into
  // formation.
  return mix(place(ship, std::min(time, leaves)), inFormation, std::clamp((time - leaves) / (small ? 2 : 1), 0.f, 1.f));
}
