/*
 * Emits, moves and draws particles by a recipe read from XML, which emitters of the same file
 * share. Entering the stage hooks `step` to a child node's update; a step moves the living ones,
 * drops the expired and then emits new ones. Positions are kept in the coordinates that `toGround`
 * leads to: the ground's for free particles, the emitter's own for the others. `draw` takes that
 * same transform back out of the canvas, so the two must agree on it.
 */
#include "engine/scene/Particles.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Xml.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"

/// A pair is a value and how far it may differ to both sides; gravity and area are x and y.
struct Particles::Recipe {
  std::shared_ptr<const Frame> frame;
  size_t most = 0;
  float seconds = -1, rate = 0;
  Vec2 life, angle, speed, gravity, radial, tangential, area, size, endSize, spin;
  Color color, endColor;
  bool additive = false, free = true;

  explicit Recipe(const std::string& name) {
    XmlFile file("particles", name);
    if (!file.root()) {
      // Zero seconds let the first step end the emission; `most` and `rate` stay 0, so none is
      // born before that.
      seconds = 0;
      return;
    }
    Attributes a(file, file.root());
    auto varied = [&a](const char* what, Vec2 otherwise) {
      auto n = a.numbers(what, 1, 2);
      return n.empty() ? otherwise : Vec2{n[0], n.size() > 1 ? n[1] : 0};
    };
    if (auto image = a.word("image"); !image.empty()) frame = pictures::find(image);
    else a.fault("particles need an image");
    most = size_t(std::clamp(a.number("max", 50), 0.f, 2000.f));
    seconds = a.number("seconds", -1);
    life = varied("life", {1, 0});
    // By default as many are born as die once `most` are alive: 50 with a life of 2 seconds make
    // 25 a second.
    rate = a.number("rate", float(most) / std::max(life.x, .01f));
    angle = varied("angle", {90, 180});
    speed = varied("speed", {});
    gravity = varied("gravity", {});
    radial = varied("radial", {});
    tangential = varied("tangential", {});
    area = varied("area", {});
    size = varied("size", {16, 0});
    endSize = varied("endSize", size);
    spin = varied("spin", {});
    color = a.color("color");
    endColor = a.color("endColor", {color.r, color.g, color.b, 0});
    additive = a.flag("additive");
    free = a.choice("position", {"free", "follow"}) == 0;
    a.reportUnknown();
  }
  static std::shared_ptr<const Recipe> of(const std::string& file) {
    // Weak, so that a recipe goes with its last emitter; the next one then reads the file again.
    static std::map<std::string, std::weak_ptr<const Recipe>> known;
    auto recipe = known[file].lock();
    if (!recipe) known[file] = recipe = std::make_shared<Recipe>(file);
    return recipe;
  }
};

struct Particles::State {
  struct Spark {
    Vec2 at, from, speed;
    float radial, tangential, size, grows, turned, spin, age = 0, life;
  };
  std::string file;
  std::shared_ptr<const Recipe> recipe;
  std::vector<Spark> sparks;
  std::vector<Canvas::Corner> corners;
  std::shared_ptr<Node> clock =
      std::make_shared<Node>();  // a child, so that whoever stops or updates the emitter doesn't stop them
  const Node* ground = nullptr;  // what free ones lie on; none: the stage
  bool emits = true;
  float emitted = 0, due = 0;    // seconds; particles
  std::optional<Affine> before;  // where the emitter was: between two frames it leaves an even trail
};

// {90, 180} gives an angle from -90 to 270, a full circle. Without a spread no random number is
// used up.
static float vary(Vec2 v) { return v.y == 0 ? v.x : v.x + gameRandom().real(-v.y, v.y); }
static uint8_t between(uint8_t a, uint8_t b, float t) { return uint8_t(float(a) + (float(b) - float(a)) * t + .5f); }

Particles::Particles(const std::string& file) : _state(std::make_unique<State>()) {
  _state->file = file;
  _state->recipe = Recipe::of(file);
  free = _state->recipe->free;
  blend = _state->recipe->additive ? Blend::additive : Blend::normal;
  add(_state->clock);
}
Particles::~Particles() = default;

std::shared_ptr<Particles> Particles::clone() const {
  auto twin = std::make_shared<Particles>(_state->file);
  twin->free = free;
  twin->blend = blend;
  twin->removeWhenDone = removeWhenDone;
  twin->_state->emits = _state->emits;
  return twin;
}

void Particles::restart() {
  _state->sparks.clear();
  _state->emits = true;
  _state->emitted = _state->due = 0;
  _state->before.reset();
}
void Particles::stopEmission() { _state->emits = false; }
void Particles::resumeEmission() {
  _state->emits = true;
  // The next frame then emits at the emitter's place, not along a line from where it was.
  _state->before.reset();
}
bool Particles::active() const { return _state->emits || !_state->sparks.empty(); }

/// Free ones stay on the stage, or on the map that scrolls there: what lies above the emitter and is larger than the
/// stage.
void Particles::onEnter() {
  auto& s = *_state;
  s.clock->setUpdate([this](float dt) { step(dt); });
  s.ground = nullptr;
  for (Node* n = parent(); n && !s.ground; n = n->parent())
    if (n->size.x > design.width || n->size.y > design.height) s.ground = n;
  // The old place may be in the coordinates of another ground.
  s.before.reset();
}

Affine Particles::toGround() const {
  if (!free) return {};
  Affine place;
  // Each parent's transform goes to the left, so it is applied after those below it. The ground's
  // own is left out.
  for (const Node* n = this; n && n != _state->ground; n = n->parent()) place = n->toParent() * place;
  return place;
}

void Particles::step(float dt) {
  auto& s = *_state;
  auto& recipe = *s.recipe;
  for (auto& p : s.sparks) {
    Vec2 out = p.at - p.from, push = recipe.gravity;
    // Dividing by `away` leaves only the direction, which a particle still at its origin doesn't
    // have. From an offset of {3, 4}, radial 10 pushes by {6, 8} and tangential 10 by {-8, 6}.
    if (float away = out.length(); away > 0 && (p.radial != 0 || p.tangential != 0))
      push += out * (p.radial / away) + Vec2{-out.y, out.x} * (p.tangential / away);
    p.speed += push * dt;
    p.at += p.speed * dt;
    p.size += p.grows * dt;
    p.turned += p.spin * dt;
    p.age += dt;
  }
  // Before the emission, so that their places are free again, and so that `draw` finds age / life
  // below 1.
  std::erase_if(s.sparks, [](auto& p) { return p.age >= p.life; });

  Affine place = toGround();
  if (s.emits) {
    // The fraction waits for the next frame: a rate of 50 and .03 seconds make 1.5, so one is born
    // and .5 stays. The cap bounds the loop after a long frame.
    s.due = std::min(s.due + recipe.rate * dt, float(recipe.most));
    // The root of the determinant is the mean scale: doubling both axes gives 4, hence 2.
    // Mirroring makes it negative, hence abs.
    float scale = std::sqrt(std::abs(place.a * place.d - place.b * place.c)), all = std::floor(s.due);
    Vec2 from = s.before ? (*s.before)({}) : place({}), to = place({});
    for (float i = 1; s.due >= 1; i++, s.due--) {
      // `due` still falls, so those without room are dropped and don't burst out later.
      if (s.sparks.size() >= recipe.most) continue;
      float angle = vary(recipe.angle) * (std::numbers::pi_v<float> / 180), speed = vary(recipe.speed),
            life = std::max(vary(recipe.life), .01f);
      // Subtracting `to` removes the shift and leaves the turn and scale, as a direction needs.
      Vec2 aim = place({std::cos(angle) * speed, std::sin(angle) * speed}) - to;
      // With 4 due they start at 1/4, 2/4, 3/4 and the end of the way. `at` without `beside`
      // becomes the origin that radial and tangential pushes refer to.
      Vec2 beside = place({vary({0, recipe.area.x}), vary({0, recipe.area.y})}) - to, at = mix(from, to, i / all);
      float size = std::max(vary(recipe.size), 0.f) * scale, end = std::max(vary(recipe.endSize), 0.f) * scale,
            spin = vary(recipe.spin);
      s.sparks.push_back({at + beside, at, aim, vary(recipe.radial), vary(recipe.tangential), size, (end - size) / life,
                          0, spin, 0, life});
    }
    s.emitted += dt;
    if (recipe.seconds >= 0 && s.emitted >= recipe.seconds) s.emits = false;
  }
  // Also while nothing is emitted, so that the trail never reaches back further than one step.
  s.before = place;
  if (removeWhenDone && !active()) remove();
}

void Particles::draw(Canvas& canvas) {
  auto& s = *_state;
  auto& recipe = *s.recipe;
  if (s.sparks.empty() || !recipe.frame) return;
  canvas.blend = blend;
  canvas.place = canvas.place * toGround().inverse();
  s.corners.clear();
  float tall = recipe.frame->size.y / std::max(recipe.frame->size.x, 1.f);
  for (auto& p : s.sparks) {
    float t = p.age / p.life, half = p.size / 2, r = p.turned * (std::numbers::pi_v<float> / 180);
    Color color{between(recipe.color.r, recipe.endColor.r, t), between(recipe.color.g, recipe.endColor.g, t),
                between(recipe.color.b, recipe.endColor.b, t), between(recipe.color.a, recipe.endColor.a, t)};
    // Half the width and half the height as turned axes; a growing angle turns clockwise. The
    // corners below are sums of both.
    Vec2 x{std::cos(r) * half, -std::sin(r) * half}, y = Vec2{-x.y, x.x} * tall;
    s.corners.push_back({p.at - x - y, {0, 0}, color});
    s.corners.push_back({p.at + x - y, {1, 0}, color});
    s.corners.push_back({p.at + x + y, {1, 1}, color});
    s.corners.push_back({p.at - x + y, {0, 1}, color});
  }
  canvas.quads(recipe.frame.get(), s.corners);
}
