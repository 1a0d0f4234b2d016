/*
 * Turns marches into pictures in two steps. At the end of each update see picks the marches near
 * the view, and place works out where their ships are and how opaque; the results stay in _seen
 * and _ships. When the canvas is painted, drawCourses goes over the marches themselves, while
 * drawFleets goes over those two lists and hands each fight to drawFight, which draws shots, hits
 * and bursts by the fight's clock. Whoever turns canvas.place to a ship or a shot sets it back
 * before drawing at a map position.
 */
#include <cmath>

#include "src/app/config/mapConfig.h"
#include "src/app/layers/map/MapMarches.h"
#include "src/app/layers/map/MapThing.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"

using namespace mapConfig;

/// How marches look.

namespace {
Vec2 unit(Vec2 way) {
  float length = way.length();
  // A way of no length points up instead of being divided by 0.
  return length > 0 ? way * (1 / length) : Vec2{0, 1};
}
/// Draws with its y along `up`.
Affine upright(Vec2 at, Vec2 up) { return {up.y, -up.x, up.x, up.y, at.x, at.y}; }
Color shade(Color color, float opacity) {
  // The clamp comes before the cast, as a float outside 0 to 255 has no defined value as a byte.
  return {color.r, color.g, color.b, uint8_t(std::clamp(opacity, 0.f, 255.f))};
}
}  // namespace

bool MapMarches::inView(Vec2 at, float reach) const {
  Vec2 low = _map.view.mapPoint({}), size = _map.view.mapPoint(display::size) - low;
  return Rect{low.x - reach, low.y - reach, size.x + 2 * reach, size.y + 2 * reach}.contains(at);
}

void MapMarches::see() {
  constexpr float reach = 380;  // of a fight, and of a fleet behind its lead ship
  _seen.clear();
  _ships.clear();
  for (auto& [id, march] : _marches) {
    if (!inView(march.at, reach)) continue;
    place(march);
    // Taken after place: with 9 ships in the first march and 1 in the second the ends are 9 and
    // 10, and a march's ships begin where those of the one before end.
    _seen.emplace_back(&march, _ships.size());
  }
}

void MapMarches::place(const March& march) {
  auto& way = march.way;
  double left = way.seconds - way.flown(march.passed);
  float leaving = float(std::clamp(left, 0., 1.));  // the last second fades
  if (way.kind != MarchWay::Kind::fleet) {
    int line = way.kind == MarchWay::Kind::scout ? dectLine : greedLine;
    // It fades in over its first second and out over its last: 0.25 seconds after the start the
    // opacity is about 64.
    _ships.push_back({march.at, way.direction, 255 * std::min(leaving, float(march.passed)), line, way.aliens});
    return;
  }
  Vec2 right{way.direction.y, -way.direction.x};
  auto formation = [&](const MarchShip& ship) {
    // x is to the right of the flight and y ahead: flying along {1, 0}, an offset of {10, -20}
    // becomes {-20, -10}.
    return march.at + right * ship.offset.x + way.direction * ship.offset.y;
  };
  if (march.fight && march.isFighting()) {
    float time = float(march.fightTime());
    Vec2 target = march.target();
    for (auto& ship : march.fight->ships()) {
      constexpr float fades = .5f;
      // Before the ship falls the share is clamped to 0 and it is fully seen; half a second after
      // the fall it is gone.
      float opacity = 255 * (1 - eased(Ease::circOut, std::clamp((time - ship.falls) / fades, 0.f, 1.f)));
      Vec2 at = march.fight->place(ship, time);
      if (opacity > 0) _ships.push_back({at, unit(target - at), opacity, ship.line, way.aliens});
    }
    return;
  }
  for (auto& ship : march.ships) {
    // On the way out one row follows another: row 2 begins to show at 2 seconds and is whole at 3.
    // On the way home the ships fade together in the last second.
    float opacity = 255 * (way.out ? std::clamp(float(march.passed) - float(ship.row), 0.f, 1.f) : leaving);
    Vec2 at = formation(ship), heading = way.direction;
    if (march.fight)
      for (auto& fighter : march.fight->ships())
        if (fighter.line == ship.line && fighter.place == ship.place) {
          Vec2 now = march.fight->homeward(fighter, at, float(march.fightTime()));
          // Until it is within 30 of its place a ship looks where it goes; nearer than that the
          // direction would be unsteady, so it takes the fleet's.
          if ((at - now).length() > 30) heading = unit(at - now);
          at = now;
        }
    if (opacity > 0) _ships.push_back({at, heading, opacity, ship.line, way.aliens});
  }
}

/// The part in view of each line; its arrows flow.
void MapMarches::drawCourses(Canvas& canvas) {
  constexpr float pattern = 64;
  const Affine map = canvas.place;
  Rect view = canvas.view();
  // No point of the view is further from its centre than half the diagonal, so a line further
  // aside can't be seen.
  float reach = std::hypot(view.width, view.height) / 2 + pattern;
  for (int whose = 3; whose >= 0; whose--)  // the player's own lie above
    for (auto& [id, march] : _marches) {
      if (int(march.whose) != whose || march.lost || march.isFighting()) continue;
      auto& way = march.way;
      Vec2 off = view.centre() - way.from, right{way.direction.y, -way.direction.x};
      float along = off.x * way.direction.x + off.y * way.direction.y, aside = off.x * right.x + off.y * right.y;
      if (std::abs(aside) > reach) continue;
      float length = (way.to - way.from).length();
      // Rounded down to a whole pattern from the start of the way, so that a moving camera doesn't
      // shift the arrows along the line: from 150 the strip begins at 128.
      float begin = std::max(0.f, std::floor((along - reach) / pattern) * pattern),
            end = std::min(length, along + reach);
      if (end <= begin) continue;
      canvas.place =
          map * Affine{way.direction.x, way.direction.y, -way.direction.y, way.direction.x, way.from.x, way.from.y};
      canvas.repeat(*_courses[whose], {begin, -pattern / 2, end - begin, pattern}, {_flow * pattern, 0});
    }
}

void MapMarches::drawFleets(Canvas& canvas) {
  constexpr float trailBehind = 43, smallTrailBehind = 30, small = .72f;
  const Affine map = canvas.place;
  auto isLarge = [](const Ship& ship) {
    return ship.line == heroLine || ship.line == greedLine || ship.line == dectLine;
  };
  canvas.blend = Blend::additive;
  // Runs on across the marches and isn't set back: after one march's ships it stands at the next
  // one's first.
  size_t first = 0;
  for (auto& [march, end] : _seen) {
    Color light = lightOf(march->whose);
    if (first < end && !march->isFighting()) {
      canvas.tint = shade(light, 110 * _ships[first].opacity / 255);
      canvas.picture(*_glow, Rect::around(march->at - march->way.direction * 40, {230, 150}));
    }
    constexpr float setsOut = .6f;  // a flash at the base
    if (march->way.out && march->passed < setsOut) {
      canvas.tint = shade(light, 230 * (1 - float(march->passed) / setsOut));
      canvas.picture(*_glow, Rect::around(march->way.from, {340, 340}));
    }
    for (; first < end; first++) {
      auto& ship = _ships[first];
      bool large = isLarge(ship);
      Vec2 size = large ? Vec2{22, 70} : Vec2{13, 44};
      canvas.tint = shade(march->whose == Whose::own ? Color{0x5C, 0xF0, 0xFF} : light, 220 * ship.opacity / 255);
      canvas.place = map * upright(ship.at - ship.way * (large ? trailBehind : smallTrailBehind), ship.way);
      canvas.picture(*_streak, Rect::around({}, size));
    }
    canvas.place = map;
  }
  canvas.blend = Blend::normal;
  for (auto& ship : _ships) {
    // The phase depends on x, so that ships side by side don't rise and sink as one.
    float bob = 2 * std::sin(4 * _time + ship.at.x * .01f);
    size_t heading = size_t(facing(ship.way) - 1);
    auto& figure = *(ship.aliens ? _aliens[heading] : _figures[ship.line][heading]);
    canvas.tint = shade({}, ship.opacity);
    canvas.picture(figure, Rect::around(ship.at + Vec2{0, bob}, figure.size * (isLarge(ship) ? 1 : small)));
  }
  canvas.blend = Blend::additive;
  for (auto& [march, end] : _seen)
    if (march->fight) drawFight(canvas, *march);
}

namespace {
constexpr Color fire{0xFF, 0x9A, 0x3C}, gold{0xFF, 0xD0, 0x60}, shield{0x5C, 0xD8, 0xFF};
constexpr float hitTime = .35f;  // seconds that a hit is seen

void light(Canvas& canvas, const Frame& frame, Vec2 at, Vec2 size, Color color, float opacity) {
  canvas.tint = shade(color, opacity);
  canvas.picture(frame, Rect::around(at, size));
}
}  // namespace

void MapMarches::drawFight(Canvas& canvas, const March& march) {
  float now = float(march.fightTime());
  for (auto& shot : march.fight->shots()) {
    // Relies on the shots being in the order in which they are fired; a late one too far ahead
    // would hide those after it.
    if (shot.fired > now) break;
    if (now > shot.hits + hitTime) continue;
    if (shot.line == laserLine) drawLaser(canvas, march, shot);
    else if (now < shot.hits) drawShot(canvas, shot, (now - shot.fired) / std::max(.01f, shot.hits - shot.fired));
    else drawHit(canvas, march, shot, (now - shot.hits) / hitTime);
  }
  for (auto& ship : march.fight->ships())
    if (ship.falls < now) drawBurst(canvas, march.fight->place(ship, ship.falls), now - ship.falls, 1);
  if (march.fight->won()) drawBurst(canvas, march.target(), now - float(MarchFight::shooting), 2.2f);
}

/// Three layers: it opens, stands and closes.
void MapMarches::drawLaser(Canvas& canvas, const March& march, const MarchFight::Shot& shot) {
  const Affine map = canvas.place;
  constexpr float opens = .2f, closes = .1f, least = .2f;
  float now = float(march.fightTime()), age = now - shot.fired;
  // At an age of 0.1 seconds the beam has 0.6 of its width, from 0.2 on it is whole, and in the
  // last 0.1 before shot.hits it narrows to nothing.
  float open = std::clamp(std::min(std::lerp(least, 1.f, age / opens), (shot.hits - now) / closes), 0.f, 1.f);
  if (age > opens && age < opens + hitTime) drawHit(canvas, march, shot, (age - opens) / hitTime);
  if (open <= 0) return;
  Vec2 from = march.fight->place(march.fight->ships()[shot.ship], now), way = shot.to - from;
  canvas.place = map * upright(from, unit(way));
  for (auto [width, color] : {std::pair{26.f, Color{0x3C, 0x9C, 0xFF}}, {12.f, shield}, {4.f, Color{}}}) {
    canvas.tint = shade(color, 230);
    canvas.picture(*_beam, {-width * open / 2, 0, width * open, way.length()});
  }
  canvas.place = map;
  light(canvas, *_glow, shot.to, {70, 70}, shield, 200 * open);
}

/// On its way; `share` of that lies behind it.
void MapMarches::drawShot(Canvas& canvas, const MarchFight::Shot& shot, float share) {
  const Affine map = canvas.place;
  float rest = 1 - share;
  Vec2 way = shot.to - shot.from, at = shot.from + way * share, heading = way;
  // The bends are offsets from the start, the control points of a cubic Bézier curve; half way the
  // missile is at 0.375 of each bend plus 0.125 of the way. The heading is the curve's derivative
  // without its factor 3, which unit would take out anyway.
  if (shot.line == missileLine) {
    Vec2 a = shot.bend1, b = shot.bend2;
    at = shot.from + a * (3 * rest * rest * share) + b * (3 * rest * share * share) + way * (share * share * share);
    heading = a * (rest * rest) + (b - a) * (2 * rest * share) + (way - b) * (share * share);
  }
  Color color = shot.line == 0 ? Color{0xFF, 0x5A, 0x5A} : shot.line == tropedoLine ? Color{0x6C, 0xFF, 0x9A} : gold;
  Vec2 size = shot.line == 0 || shot.line == missileLine ? Vec2{14, 52} : Vec2{9, 34};
  canvas.place = map * upright(at - unit(heading) * (size.y * .35f), unit(heading));
  canvas.tint = shade(color, 255);
  canvas.picture(*_streak, Rect::around({}, size));
  canvas.place = map;
  light(canvas, *_dot, at, {12, 12}, {}, 255);
}

/// `age` runs from 0 to 1. The fleet's shield glows as well.
void MapMarches::drawHit(Canvas& canvas, const March& march, const MarchFight::Shot& shot, float age) {
  light(canvas, *_glow, shot.to, Vec2{50, 50} * (.6f + age), shot.line ? fire : shield, 230 * (1 - age));
  if (!shot.line) light(canvas, *_ring, march.way.halt(), Vec2{120, 90} * (.8f + .2f * age), shield, 200 * (1 - age));
}

/// `age` is in seconds; a ship's size is 1.
void MapMarches::drawBurst(Canvas& canvas, Vec2 at, float age, float size) {
  constexpr float step = .07f, glows = .8f, grows = .5f;
  if (age < 0 || age > glows) return;
  light(canvas, *_glow, at, Vec2{170, 170} * (size * (.5f + age)), fire, 255 * (1 - age / glows));
  if (age < grows) light(canvas, *_ring, at, Vec2{150, 150} * (size * age / grows), gold, 230 * (1 - age / grows));
  // Seven pictures of 0.07 seconds: at 0.2 it is index 2, and past 0.49 the check keeps the index
  // inside the array while the glow goes on to 0.8.
  if (age < 7 * step) light(canvas, *_blasts[int(age / step)], at, Vec2{130, 130} * size, {}, 255);
}
