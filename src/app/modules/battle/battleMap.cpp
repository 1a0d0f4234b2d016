/*
 * Draws the moving background of a battle: a sky of stars, clouds and drifting things, sharp stars
 * before it, and walls at both sides. The sky is painted into a small texture and shown enlarged;
 * the rest are direct children at full size. Once the constructor has built it, `update` moves
 * layers, stars and walls in each frame, then colours the clouds and paints the sky last.
 * Decorations run on actions of their own, with `pass` starting itself again, and `battleEnd`
 * gives the walls a new pace.
 */
#include "src/app/modules/battle/battleMap.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/device/Device.h"
#include "engine/scene/Armature.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/audio.h"

using namespace battleConfig;

namespace {
enum { sky, stars, farWalls, nearWalls };
enum { frontClouds = 10, backClouds };
constexpr Vec2 around{24, 24};  // the whole battle shakes, and no edge may show
constexpr float softness = 4;   // clouds and nebulae are painted so much smaller: there are many, as large as the stage
constexpr float speedUnit = 256;
constexpr int spinTag = 100003;

/// A second battle goes on from the colours that the first one had turned to.
int frontColour = 0, backColour = 0;

float among(Between range) { return float(gameRandom().whole(int(range.from), int(range.to))); }
std::string file(const std::string& name) { return "battle/scene/" + name + ".png"; }
/// What is only for looks stands still on phones that may have little power to spare.
bool calm() { return device().android(); }
}  // namespace

std::vector<std::string> battleMap::pictures(const std::string& border) {
  return {"battle/scene/battle_map1.plist", file("battle_bg_star"), file("battle_bg_cloud1"),
          file("battle_bg_cloud22"),        file(border + "_near"), file(border + "_far")};
}

battleMap::battleMap(const std::string& border)
    : _sky(make<Node>(0)), _view(make<RenderTexture>(0, (display::size + around * 2) * (1 / softness))) {
  name = "battleMap";
  // The view reaches 24 points beyond the stage, so the sky is shifted by as much to keep stage
  // points in place.
  _sky.pos = around;
  _view.size = display::size + around * 2;
  _view.pos = display::centre;
  _view.blend = Blend::replace;

  layer(0, "battle_bg_star", starMapColor);
  nearStars(star2MapColor);
  if (!calm()) {
    auto clouds = [this](int z, const char* name, const Cloud& look, int& colour) {
      auto& picture = layer(z, name, {look.moveSpeed, look.scale});
      picture.run(forever(
          seq({delay(look.alphaWait), fadeTo(look.alphaTime, 0), delay(look.alphaWait), fadeTo(look.alphaTime, 255)})));
      // The colour is raised before use, so it is at least 1, as `nextColor` needs for `colour -
      // 1`.
      _clouds.push_back({&picture, look, ++colour});
    };
    clouds(frontClouds, "battle_bg_cloud1", frontMapColor, frontColour);
    clouds(backClouds, "battle_bg_cloud22", backMapColor, backColour);
  }
  for (auto& kind : MapdecorateArray) updateDecroate(kind);
  walls(farWalls, border + "_far", 96, 0, farStrip);
  walls(nearWalls, border + "_near", 126, 20, nearStrip);  // not all 128, or its outer edge shows at the inner one
  setUpdate([this](float dt) { update(dt); });
}

TiledSprite& battleMap::layer(int z, const char* name, const Stars& look) {
  auto& picture = _sky.make<TiledSprite>(z, file(name));
  picture.pos = display::centre;
  picture.scale = {look.scale, look.scale};
  // Made smaller by the scale that enlarges it again: at scale 2, half the size covers the stage
  // and its margin.
  picture.size = (display::size + around * 2) * (1 / look.scale);
  // Pictures without a frame stay out of `_layers`, since `update` reads the frame there without
  // asking.
  if (calm() || !picture.frame()) return picture;
  float speed = look.moveSpeed / speedUnit * picture.frame()->size.x;
  _layers.push_back({&picture, {-speed, -speed * moveSpeedPercent}});
  return picture;
}

void battleMap::nearStars(const Stars& look) {
  constexpr int count = 44, bright = 6;
  for (int i = 0; i < count; i++) {
    auto& star = make<Sprite>(stars, i % bright ? "fx_dot.png" : "fx_star.png");
    star.blend = Blend::additive;
    star.pos = {gameRandom().real(0, display::width), gameRandom().real(0, display::height)};
    star.scale = Vec2{1, 1} * gameRandom().real(.12f, .4f) * look.scale;
    _stars.push_back(&star);
  }
}

/// Both sides of a picture whose inner part is clear: only its outer `wide` points are drawn, the last ones outside.
void battleMap::walls(int z, const std::string& name, float wide, float outside, const Strip& pace) {
  for (float side : {-1.f, 1.f}) {
    auto& picture = make<TiledSprite>(z, file(name));
    // Reads the width that the picture was made with, so it must come before the size is set.
    picture.shift = {wide - picture.size.x, -among({float(mapDecorateOffsetY.from), float(mapDecorateOffsetY.to)})};
    picture.size = {wide, display::height + 2 * around.y};
    // With `wide` 126 and `outside` 20 the middle lies 43 points within the stage's edge and the
    // outer side 20 beyond it.
    picture.pos = display::centre + Vec2{side * (display::width / 2 + outside - wide / 2), 0};
    picture.scale.x = side;
    picture.color = {118, 124, 160};
    _walls.push_back({&picture, &pace, pace.start, pace.cruise, pace.startTime});
  }
}

void battleMap::battleEnd() {
  for (auto& wall : _walls) {
    auto* pace = wall.pace;
    wall = {wall.picture, pace, pace->cruise, pace->end, pace->endTime};
  }
}

void battleMap::playBGM() { audio::playMusic("sound/battle_bgm" + std::to_string(gameRandom().whole(1, 3)) + ".mp3"); }

// Drifting by, from the right to the left and down
void battleMap::updateDecroate(const Decoration& kind) {
  if (*kind.animName) {
    auto& figure = poolManager->figure(*this, kind.resName, kind.animName, stars);  // sharp, so not in the sky
    return pass(figure, kind, true);
  }
  auto& picture = _sky.make<Sprite>(kind.displayLevel, kind.resName);
  if (kind.blendMode) picture.blend = Blend::additive;
  pass(picture, kind, true);
}

void battleMap::pass(Node& node, const Decoration& kind, bool first) {
  // `among` draws whole numbers, so tenfold limits give steps of a tenth: .5 to 1.2 draws from 5
  // to 12.
  float scale = among({kind.ScaleRandom.from * 10, kind.ScaleRandom.to * 10}) / 10;
  float reach = std::max({node.size.x, node.size.y, 200.f}), speed = among(kind.speedRandomX);
  Vec2 way{-1, -moveSpeedPercent};
  Vec2 start{display::width + among(kind.posBeginX), among(kind.posBeginY)};
  // At the start things are already under way: 10 s at speed 30 sets one 300 points further left.
  if (first) start = start + way * (among(kind.randomStartTime) * speed);
  else if (!*kind.animName) node.opacity = 0, node.run(fadeIn(1));
  // From x 700 with reach 200 the way is 900 points, which ends at -200, out of sight; at speed 30
  // it takes 30 s.
  float length = start.x + reach;

  node.visible = true;
  node.pos = start;
  node.scale = {scale, scale};
  node.rotation = among({0, 360});
  node.stopActions(spinTag);
  float spin = among(kind.rotRandom);
  // Turns `spin` degrees in 70 / `spin` seconds, so 7 gives .7 a second and 14 gives 2.8; 0 would
  // divide by zero.
  if (spin > 0) node.run(forever(rotateBy(70 / spin, spin)), spinTag);
  node.run(seq({moveTo(length / speed, start + way * length), hide(), delay(among(kind.delayTime)),
                call([this, &node, &kind] { pass(node, kind, false); })}));
}

// Each frame
void battleMap::update(float dt) {
  // Whole tiles are dropped, since the pattern repeats, and the numbers stay small: -515 on a tile
  // of 512 becomes -3.
  auto wrapped = [](Vec2 shift, Vec2 tile) { return Vec2{std::fmod(shift.x, tile.x), std::fmod(shift.y, tile.y)}; };
  for (auto& [picture, speed] : _layers) picture->shift = wrapped(picture->shift + speed * dt, picture->frame()->size);
  if (!calm())
    for (auto* star : _stars) {
      // Larger stars move faster, which makes them seem nearer.
      star->pos = star->pos + Vec2{-1, -moveSpeedPercent} * (star2MapColor.moveSpeed * dt * star->scale.x * 40);
      if (star->pos.x < 0) star->pos.x += display::width;
      if (star->pos.y < 0) star->pos.y += display::height;
    }
  for (auto& wall : _walls) {
    // Time stops at the end, so the speed stays at `to` from then on; halfway from 100 to 300 it
    // is 200.
    wall.time = std::min(wall.time + dt, wall.seconds);
    float speed = wall.from + (wall.to - wall.from) * wall.time / wall.seconds;
    if (auto* frame = wall.picture->frame())
      wall.picture->shift = wrapped(wall.picture->shift - Vec2{0, speed * dt}, frame->size);
  }
  for (auto& clouds : _clouds) nextColor(clouds, dt);
  // Visible just while it is painted, or it would be drawn a second time at full size.
  _sky.visible = true;
  _view.paint(_sky);
  _sky.visible = false;
}

void battleMap::nextColor(Clouds& clouds, float dt) {
  auto& look = clouds.look;
  constexpr int count = std::size(decltype(look.colorArray){});
  if (clouds.hold > 0) {
    clouds.hold -= dt;
    return;
  }
  clouds.time += dt;
  // With 4 colours, `colour` 4 goes from the last one to the first.
  auto &from = look.colorArray[(clouds.colour - 1) % count], &to = look.colorArray[clouds.colour % count];
  float share = std::min(clouds.time / look.colorchangeTime, 1.f);
  auto mixed = [share](float a, float b) { return uint8_t(255 * (a + (b - a) * share)); };
  clouds.picture->color = {mixed(from.r, to.r), mixed(from.g, to.g), mixed(from.b, to.b)};
  if (share < 1) return;
  clouds.colour++;
  clouds.time = 0;
  clouds.hold = look.colorWaitTime;
}
