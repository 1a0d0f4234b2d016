/*
 * Turns the movements in armature files into tracks of keys and plays them on trees of nodes. The
 * library reads a file when it is first asked for and shares the plans made from it. An armature
 * keeps its own share, as its pointers to plan and parts lead into it, so it plays on after the
 * library has released the file. play builds the nodes of a movement once and swaps them in; step
 * then moves the time on, tells of events and ends, and lets show put the values of that moment on
 * the nodes.
 */
#include "engine/scene/Armature.h"

#include "engine/core/Files.h"
#include "engine/core/Xml.h"

namespace {

Color mix(Color a, Color b, float t) {
  // The added half rounds to the nearest whole, since the cast cuts off: halfway from 10 to 5 is
  // 7.5, which gives 8. t has to lie between 0 and 1, or the result may not fit a byte.
  auto one = [t](uint8_t x, uint8_t y) { return uint8_t(float(x) + (float(y) - float(x)) * t + .5f); };
  return {one(a.r, b.r), one(a.g, b.g), one(a.b, b.b), one(a.a, b.a)};
}
float mix(float a, float b, float t) { return a + (b - a) * t; }

/// One property over time: each key says how it goes on to the next.
template <class T>
struct Track {
  struct Key {
    float at;
    T value;
    Ease ease;
  };
  T otherwise;
  std::vector<Key> keys;
  // Before the first key that key's value holds, after the last one the last; `otherwise` is for a
  // track without keys. In between, the earlier key's ease shapes the way: with keys at 1 and 3,
  // time 2 is (2 - 1) / (3 - 1) = .5 of it.
  T at(float time) const {
    if (keys.empty()) return otherwise;
    // The first key later than `time`, so the two keys around it differ in time and the division
    // below can't be by zero, even where two keys share a moment.
    auto next = std::ranges::upper_bound(keys, time, {}, &Key::at);
    if (next == keys.begin()) return keys.front().value;
    auto last = next - 1;
    return next == keys.end()
               ? last->value
               : mix(last->value, next->value, eased(last->ease, (time - last->at) / (next->at - last->at)));
  }
};

struct Part {
  std::string name, parent, particles;
  int z = 0;
  bool additive = false;
  Vec2 anchor{.5f, .5f};
  std::optional<Vec2> size;
  Track<Vec2> pos{{}, {}}, scale{{1, 1}, {}};
  Track<float> rotation{0, {}}, opacity{255, {}};
  Track<Color> color;
  std::vector<std::pair<float, std::string>> images;  // from when on
};

struct Plan {
  std::string name;
  float seconds = .5f;
  bool loops = false;
  std::vector<Part> parts;
  std::vector<std::pair<float, std::string>> events;
};
using Plans = std::map<std::string, Plan, std::less<>>;

/// Reads a part: what it says itself, then what the armature's part of that name says.
Part readPart(const XmlFile& file, pugi::xml_node element, pugi::xml_node common) {
  Attributes a(file, element);
  if (common) a.inherit(file, common);
  Part part{a.word("name"), a.word("parent"),   a.word("particles"),
            a.whole("z"),   a.flag("additive"), a.pair("anchor", {.5f, .5f})};
  if (a.has("size")) part.size = a.pair("size");
  part.pos.otherwise = a.pair("pos");
  part.scale.otherwise = a.pair("scale", {1, 1});
  part.rotation.otherwise = a.number("rotation");
  part.opacity.otherwise = a.number("opacity", 255);
  part.color.otherwise = a.color("color");
  if (auto image = a.word("image"); !image.empty()) part.images.push_back({-1, image});
  else if (part.particles.empty()) part.images.push_back({-1, ""});  // only a place, for others to hang on
  a.reportUnknown();
  // Keys come from the element alone: a part that the movement changes inherits the attributes of
  // the armature's part, but not its keys.
  for (auto child : element.children("Key")) {
    Attributes key(file, child);
    float at = key.number("at");
    auto ease = easeNamed(key.word("ease", "linear"));
    if (!ease) key.fault("there is no ease " + key.word("ease"));
    // A key enters just the tracks whose attribute it has, so a key with pos alone doesn't
    // interrupt a turn that runs across it. An unknown ease is reported and taken as linear.
    auto add = [&](auto& track, const char* name, auto value) {
      if (key.has(name)) track.keys.push_back({at, value, ease.value_or(Ease::linear)});
    };
    add(part.pos, "pos", key.pair("pos"));
    add(part.scale, "scale", key.pair("scale", {1, 1}));
    add(part.rotation, "rotation", key.number("rotation"));
    add(part.opacity, "opacity", key.number("opacity", 255));
    add(part.color, "color", key.color("color"));
    if (key.has("image")) part.images.push_back({at, key.word("image")});
    key.reportUnknown();
  }
  // Track::at searches by halves and needs the order. Stable, so that of two keys at one moment
  // the one written later holds from then on: a jump.
  auto sort = [](auto&... tracks) { (std::ranges::stable_sort(tracks.keys, {}, [](auto& k) { return k.at; }), ...); };
  sort(part.pos, part.scale, part.rotation, part.opacity, part.color);
  return part;
}

Plan readPlan(const XmlFile& file, pugi::xml_node armature, pugi::xml_node element) {
  Attributes a(file, element);
  // The length can't be 0, because step takes the rest of a loop with fmod, and that gives no
  // number for 0.
  Plan plan{a.word("name"), std::max(a.number("seconds", 1), .01f), a.flag("loop")};
  a.reportUnknown();
  auto named = [](pugi::xml_node in, pugi::xml_node part) {
    auto name = part.attribute("name");
    return name ? in.find_child_by_attribute("Part", "name", name.value()) : pugi::xml_node();
  };
  for (auto common : armature.children("Part")) {  // in their order, whether the movement changes them or not
    auto own = named(element, common);
    plan.parts.push_back(own ? readPart(file, own, common) : readPart(file, common, {}));
  }
  for (auto child : element.children()) {
    std::string_view kind = child.name();
    if (kind == "Part") {
      if (!named(armature, child)) plan.parts.push_back(readPart(file, child, {}));
    } else if (kind == "Event") {
      Attributes event(file, child);
      plan.events.push_back({event.number("at"), event.word("name")});
      event.reportUnknown();
    } else if (child.type() == pugi::node_element) {
      file.fault(child, "a Movement holds Part and Event, not " + std::string(kind));
    }
  }
  std::ranges::stable_sort(plan.events, {}, &std::pair<float, std::string>::first);
  return plan;
}

struct Library {
  std::map<std::string, std::map<std::string, std::shared_ptr<const Plans>, std::less<>>>
      files;                                 // by file, by armature
  std::map<std::string, std::string> homes;  // armature: file

  // The entry stays even if the file holds no armature, so a file isn't read again until it is
  // released or the index is made anew.
  auto& file(const std::string& name) {
    auto [at, isNew] = files.try_emplace(name);
    if (!isNew) return at->second;
    XmlFile file("armatures", name);
    for (auto armature : file.root().children("Armature")) {
      auto plans = std::make_shared<Plans>();
      for (auto movement : armature.children("Movement"))
        plans->emplace(movement.attribute("name").value(), readPlan(file, armature, movement));
      at->second[armature.attribute("name").value()] = plans;
    }
    return at->second;
  }
  std::shared_ptr<const Plans> find(const std::string& name, std::string from) {
    static const auto none = std::make_shared<const Plans>();
    if (from.empty()) {
      // index empties the whole library, the files too, so it has to run before a reference into
      // them is taken.
      if (homes.empty()) armatures::index();
      if (auto home = homes.find(name); home != homes.end()) from = home->second;
    }
    if (!from.empty())
      if (auto& all = file(from); all.contains(name)) return all.at(name);
    warnOnce("armatures", "there is no armature " + name + (from.empty() ? "" : " in " + from));
    // An empty set instead of null: play and has can search it without a check, and play doesn't
    // warn a second time.
    return none;
  }
};
Library& library() {
  static Library all;
  return all;
}

}  // namespace

void armatures::index() {
  library() = {};
  for (auto& name : files().list("res", ".skel.xml")) {
    XmlFile file("armatures", name);
    for (auto armature : file.root().children("Armature")) library().homes[armature.attribute("name").value()] = name;
  }
}
bool armatures::load(const std::string& file) {
  for (auto& [name, plans] : library().file(file))
    for (auto& [movement, plan] : *plans)
      for (auto& part : plan.parts)
        for (auto& [at, image] : part.images)
          if (!image.empty()) pictures::find(image);
  return !library().file(file).empty();
}
void armatures::release(const std::string& file) { library().files.erase(file); }

/// The nodes of one movement. They are made when it is first played, and kept.
struct Pose {
  // `place` takes the values of the tracks and carries the parts that hang on this one. `shows`
  // lies below it, so a position or rotation that a caller gives to a bone isn't overwritten by
  // show. `place` is owned by its parent node, `part` by the plans.
  struct Joint {
    const Part* part;
    Node* place;
    std::shared_ptr<Node> shows;
    size_t image = 0;
  };
  std::shared_ptr<Node> root = std::make_shared<Node>();
  std::vector<Joint> joints;
};

struct Armature::State {
  std::string name, file;
  std::shared_ptr<const Plans> plans;
  std::map<std::string, Pose> poses;
  std::shared_ptr<Node> figure =
      std::make_shared<Node>();  // a child, so that whoever stops or updates the armature doesn't stop its parts
  Pose* pose = nullptr;
  const Plan* plan = nullptr;
  std::string movement;
  std::shared_ptr<ShaderState> shader;
  std::optional<Blend> blend;
  bool loops = false, paused = false;
  float time = 0;
  int plays = 0;  // how often play was called: a callback may have done it
};

Armature::Armature(const std::string& name, const std::string& file) : _state(std::make_unique<State>()) {
  _state->name = name;
  _state->file = file;
  _state->plans = library().find(name, file);
  _state->figure->cascade = cascade = true;
  add(_state->figure);
}
Armature::~Armature() = default;

std::shared_ptr<Armature> Armature::clone() const {
  auto twin = std::make_shared<Armature>(_state->name, _state->file);
  if (!playing().empty()) twin->play(playing(), _state->loops);
  return twin;
}

// Parts are hung up in the order of the plan, so a parent has to come before its children;
// otherwise the part goes to the root. Of two parts with one name, the later one gets the children
// that follow it.
static Pose build(const Plan& plan) {
  Pose pose;
  pose.root->cascade = true;
  std::map<std::string, Node*> named;
  for (auto& part : plan.parts) {
    auto place = std::make_shared<Node>();
    place->name = part.name;
    place->cascade = true;
    std::shared_ptr<Node> shows;
    if (!part.particles.empty()) {
      shows = std::make_shared<Particles>(part.particles);
    } else {
      auto sprite = std::make_shared<Sprite>();
      if (part.additive) sprite->blend = Blend::additive;
      sprite->anchor = part.anchor;
      shows = sprite;
    }
    shows->name = part.name;
    place->add(shows);
    // One past the last image, so that the first show finds a difference and sets the picture,
    // even if it is image 0.
    pose.joints.push_back({&part, place.get(), shows, part.images.size()});
    auto parent = named.find(part.parent);
    if (parent == named.end() && !part.parent.empty())
      warnOnce("armatures", plan.name + ": " + part.name + " stands before its parent " + part.parent);
    (parent == named.end() ? *pose.root : *parent->second).add(place, part.z);
    if (!part.name.empty()) named[part.name] = place.get();
  }
  return pose;
}

// Begins at time 0, also when this movement is playing already. Events at time 0 are not told here
// but by the first step.
void Armature::play(const std::string& movement, int loop) {
  auto& s = *_state;
  static const Plan missing;
  auto known = s.plans->find(movement);
  if (known == s.plans->end() && !s.plans->empty()) warnOnce("armatures", s.name + " has no movement " + movement);
  s.plan = known == s.plans->end() ? &missing : &known->second;
  s.movement = movement;
  s.loops = loop < 0 ? s.plan->loops : loop > 0;
  s.paused = false;
  s.time = 0;
  s.plays++;
  if (s.pose) s.pose->root->remove(false);
  auto [pose, isNew] = s.poses.try_emplace(movement);
  if (isNew) pose->second = build(*s.plan);
  s.pose = &pose->second;
  // A pose built just now has missed the earlier calls of setShader and setBlend, so they are made
  // again.
  if (isNew && s.shader) setShader(s.shader);
  if (isNew && s.blend) setBlend(*s.blend);
  for (auto& joint : s.pose->joints)
    if (auto* cloud = dynamic_cast<Particles*>(joint.shows.get())) cloud->restart();
  s.figure->add(s.pose->root);
  show();
  // Comes last, as the listener may call play itself. The copy keeps the function alive while it
  // runs, even if it replaces onMovement.
  if (auto f = onMovement) f(Movement::start, movement);
}

void Armature::pause() { _state->paused = true; }
void Armature::resume() { _state->paused = false; }
// Takes the place of the listener that was there. loopComplete counts as an end too, so a looping
// movement goes after its first round.
void Armature::removeAtEnd() {
  onMovement = [this](Movement what, auto&) {
    if (what != Movement::start) remove();
  };
}
const std::string& Armature::playing() const { return _state->movement; }
bool Armature::has(const std::string& movement) const { return _state->plans->contains(movement); }

std::vector<Node*> Armature::bones() {
  std::vector<Node*> all;
  if (_state->pose)
    for (auto& joint : _state->pose->joints) all.push_back(joint.shows.get());
  return all;
}
Node* Armature::bone(const std::string& part) {
  Node* last = nullptr;
  for (auto* n : bones())
    if (n->name == part) last = n;
  return last;
}
void Armature::setShader(std::shared_ptr<ShaderState> shader) {
  _state->shader = shader;
  for (auto& [name, pose] : _state->poses)
    for (auto& joint : pose.joints) joint.shows->shader = shader;
}

void Armature::setBlend(Blend blend) {
  _state->blend = blend;
  for (auto& [name, pose] : _state->poses)
    for (auto& joint : pose.joints) {
      if (auto* sprite = dynamic_cast<Sprite*>(joint.shows.get())) sprite->blend = blend;
      if (auto* cloud = dynamic_cast<Particles*>(joint.shows.get())) cloud->blend = blend;
    }
}

void Armature::onEnter() {
  _state->figure->setUpdate([this](float dt) { step(dt); });
}

// Parts are placed from the middle of the armature: with a size of 200 by 100 the figure stands at
// 100, 50. Needs a pose, which play sets before it calls this.
void Armature::show() {
  auto& s = *_state;
  s.figure->pos = size * .5f;
  for (auto& joint : s.pose->joints) {
    auto& part = *joint.part;
    joint.place->pos = part.pos.at(s.time);
    joint.place->scale = part.scale.at(s.time);
    joint.place->rotation = part.rotation.at(s.time);
    joint.place->opacity = part.opacity.at(s.time);
    joint.place->color = part.color.at(s.time);
    // The last image whose time has come: with images from -1, .2 and .4 on, time .3 finds index
    // 1.
    size_t image = 0;
    while (image + 1 < part.images.size() && part.images[image + 1].first <= s.time) image++;
    if (image == joint.image) continue;
    joint.image = image;
    auto* sprite = dynamic_cast<Sprite*>(joint.shows.get());
    if (!sprite || part.images[image].second.empty()) continue;
    sprite->setFrame(part.images[image].second);
    if (part.size) sprite->size = *part.size;
  }
}

/// Whoever hears of it may play another movement, or drop the armature.
void Armature::step(float dt) {
  auto& s = *_state;
  if (s.movement.empty() || s.paused) return;
  auto alive = life();
  int play = s.plays;
  // `alive` is asked first, because `s` is gone together with the armature. The count of plays
  // also notices the same movement being started again.
  auto changed = [&] { return alive.expired() || s.plays != play || s.movement.empty(); };
  // Tells the events from `from` up to but not including `to`, so that one on the border between
  // two steps is heard once. False means that the listener has changed what plays.
  auto tell = [&](float from, float to) {
    for (auto& [at, name] : s.plan->events) {
      if (at < from || at >= to) continue;
      if (auto f = onEvent) f(name);
      if (changed()) return false;
    }
    return true;
  };
  float before = s.time, end = s.plan->seconds;
  s.time += dt;
  bool over = s.time >= end;
  // What reaches into the next round: with a length of 1, a step of .3 from .9 leads to 1.2 and
  // leaves .2. If a step spans several rounds, they are told as one.
  float rest = over && s.loops ? std::fmod(s.time, end) : 0;
  // The 1 takes in an event right at the end, which the open border would leave out. After a new
  // play the time belongs to that movement, so nothing more may be written here.
  if (!tell(before, over ? end + 1 : s.time)) return;
  if (!over) return show();
  s.time = s.loops ? rest : end;
  show();
  // Emptied before the listener hears of it, so that playing() is empty by then and a movement
  // started by the listener stays.
  auto movement = s.loops ? s.movement : std::exchange(s.movement, "");
  if (auto f = onMovement) f(s.loops ? Movement::loopComplete : Movement::complete, movement);
  if (s.loops && !changed()) tell(0, rest);
}
