/*
 * Reads animations from XML and plays them on the nodes below a root. The constructor makes keys,
 * which change a value over time, and steps and events, which happen at one moment, and sorts them
 * by time. A TimelineRun looks up its nodes once and rewinds; after that each advance lets show
 * write the keys and then tell apply the steps and report the events just passed. The Timeline is
 * shared and constant, so progress and start values live in the run's tracks and targets.
 */
#include "engine/ui/Timeline.h"

#include <set>

#include "engine/ui/Part.h"

using Value = Timeline::Value;

struct Timeline::Property {
  const char* name;
  size_t size;  // numbers that make one value
  Value (*get)(const Node&);
  void (*set)(Node&, const Value&);
};

static uint8_t channel(float v) { return uint8_t(std::clamp(v, 0.f, 255.f) + .5f); }

static const Timeline::Property properties[] = {
    {"pos", 2,
     [](const Node& n) {
       return Value{n.pos.x, n.pos.y};
     },
     [](Node& n, const Value& v) {
       n.pos = {v[0], v[1]};
     }},
    {"move", 2, nullptr, nullptr},  // relative: the run keeps count of it
    {"scale", 2,
     [](const Node& n) {
       return Value{n.scale.x, n.scale.y};
     },
     [](Node& n, const Value& v) {
       n.scale = {v[0], v[1]};
     }},
    {"skew", 2,
     [](const Node& n) {
       return Value{n.skew.x, n.skew.y};
     },
     [](Node& n, const Value& v) {
       n.skew = {v[0], v[1]};
     }},
    {"rotation", 1, [](const Node& n) { return Value{n.rotation}; },
     [](Node& n, const Value& v) { n.rotation = v[0]; }},
    {"opacity", 1, [](const Node& n) { return Value{n.opacity}; }, [](Node& n, const Value& v) { n.opacity = v[0]; }},
    {"color", 3,
     [](const Node& n) {
       return Value{float(n.color.r), float(n.color.g), float(n.color.b)};
     },
     [](Node& n, const Value& v) {
       n.color = {channel(v[0]), channel(v[1]), channel(v[2])};
     }},
};

// Two colours of seven characters each are cut at 0 and 7 and give six numbers: from, then to. A
// piece that can't be read adds none.
static std::vector<float> colorNumbers(const std::string& word) {
  std::vector<float> all;
  for (size_t at = 0; at < word.size(); at = word.find('#', at + 1))
    if (auto c = readColor(std::string_view(word).substr(at, 7)))
      all.insert(all.end(), {float(c->r), float(c->g), float(c->b)});
  return all;
}

static void setPicture(Node& node, const std::string& frame) {
  if (auto* image = dynamic_cast<Image*>(&node)) image->setFrame(frame, true);
  else if (auto* panel = dynamic_cast<Panel*>(&node)) panel->setFrame(frame);
}

Timeline::Timeline(const XmlFile& file, pugi::xml_node element) {
  Attributes a(file, element);
  a.word("name");
  loops = a.flag("loop");
  for (auto child : element.children()) {
    std::string_view kind = child.name();
    if (kind == "Key") {
      readKey(file, child);
    } else if (kind == "Event") {
      Attributes event(file, child);
      events.push_back({event.word("name"), event.word("value"), event.number("at")});
      event.reportUnknown();
    } else {
      file.fault(child, "a Timeline holds Key and Event, not " + std::string(kind));
    }
  }
  // Equal times keep the file's order. show relies on the sorting: where one key ends at 1 and the
  // next of that property begins there, the first writes its last value before the second reads it
  // as its start.
  std::ranges::stable_sort(keys, {}, &Key::begins);
  std::ranges::stable_sort(steps, {}, &Step::at);
  std::ranges::stable_sort(events, {}, &Event::at);
  for (auto& key : keys) seconds = std::max(seconds, key.ends);
  for (auto& step : steps) seconds = std::max(seconds, step.at);
  for (auto& event : events) seconds = std::max(seconds, event.at);
  seconds = a.number("seconds", seconds);
  if (seconds <= 0) {
    file.fault(element, "a Timeline needs more than 0 seconds");
    // advance uses this as the divisor of fmod, which has no result for 0.
    seconds = .01f;
  }
  a.reportUnknown();
}

void Timeline::readKey(const XmlFile& file, pugi::xml_node element) {
  Attributes a(file, element);
  auto node = a.word("node");
  // A single number is both begin and end, so the value jumps at that time.
  auto at = a.numbers("at", 1, 2);
  if (at.empty()) at = {0};
  auto ease = easeNamed(a.word("ease", "linear"));
  if (!ease) a.fault("there is no ease " + a.word("ease"));
  for (auto& property : properties) {
    if (!a.has(property.name)) continue;
    bool scale = property.name == std::string_view("scale");
    std::vector<float> n;
    if (property.name == std::string_view("color")) n = colorNumbers(a.word("color"));
    else n = a.numbers(property.name, 1, 2 * property.size);
    if (scale && n.size() < 4 && !n.empty()) {  // grows evenly: one number for both axes
      // Two numbers are from and to, not x and y: 1 2 becomes 1 1 2 2.
      if (n.size() == 2) n = {n[0], n[0], n[1], n[1]};
      if (n.size() == 1) n = {n[0], n[0]};
    }
    if (n.size() != property.size && n.size() != 2 * property.size) {
      a.fault(std::string(property.name) + " should be one value or two");
      continue;
    }
    Key key{node, &property, at.front(), at.back(), {}, {}, ease.value_or(Ease::linear)};
    // The goal comes last: for pos, 0 0 10 20 runs from 0 0 to 10 20.
    std::copy_n(n.end() - ptrdiff_t(property.size), property.size, key.to.begin());
    if (n.size() > property.size) std::copy_n(n.begin(), property.size, key.from.emplace().begin());
    keys.push_back(key);
  }
  if (auto frame = a.word("frame"); !frame.empty())
    steps.push_back({node, at.front(), [frame](Node& n) { setPicture(n, frame); }});
  if (a.has("visible")) steps.push_back({node, at.front(), [on = a.flag("visible")](Node& n) { n.visible = on; }});
  a.reportUnknown();
}

TimelineRun::TimelineRun(std::shared_ptr<const Timeline> timeline, Node& root, bool loop,
                         std::function<void(const Timeline::Event&)> tell)
    : _timeline(std::move(timeline)), _tell(std::move(tell)), _loop(loop) {
  // Tracks point at the map's entries, which stay in place as others are added. A path that finds
  // nothing keeps an empty `alive`, which counts as expired, so it is passed over from then on.
  auto target = [&](const std::string& path) {
    auto [at, isNew] = _targets.try_emplace(path);
    if (!isNew || !(at->second.node = findByPath(root, path))) return &at->second;
    at->second.alive = at->second.node->life();
    if (auto* widget = dynamic_cast<Widget*>(at->second.node)) at->second.moved = &widget->_part->moved;
    return &at->second;
  };
  for (auto& key : _timeline->keys) _tracks.push_back({target(key.node)});
  for (auto& step : _timeline->steps) target(step.node);
  rewind();
}

/// What runs from a given value stands there from the start: a panel that fades in later is not seen before.
void TimelineRun::rewind() {
  _at = 0;
  // Below 0, so that tell still finds what is due at 0.
  _told = -1;
  std::set<std::pair<Target*, const Timeline::Property*>> seen;
  for (size_t i = 0; i < _tracks.size(); i++) {
    auto& key = _timeline->keys[i];
    auto& track = _tracks[i];
    track.state = Track::waits;
    // Only a property's first key on a target may set its start early. A first key without `from`
    // counts too, and holds back the later ones.
    if (!seen.insert({track.target, key.property}).second || !key.from) continue;
    track.from = *key.from;
    write(key, track, 0);
  }
  show(0);
}

bool TimelineRun::advance(float dt) {
  if (paused || stopped) return !stopped;
  float end = _timeline->seconds;
  _at += dt;
  if (_loop && _at >= end) {
    // With an end of 2, a time of 2.2 finishes this round at 2, rewinds and goes on at .2. Whole
    // rounds skipped by a long frame are dropped, with their events.
    float over = std::fmod(_at, end);
    show(end);
    tell(end);
    if (stopped) return false;
    rewind();
    _at = over;
  }
  show(std::min(_at, end));
  tell(std::min(_at, end));
  return !stopped && (_loop || _at < end);
}

void TimelineRun::show(float at) {
  for (size_t i = 0; i < _tracks.size(); i++) {
    auto& key = _timeline->keys[i];
    auto& track = _tracks[i];
    if (track.state == Track::done || key.begins > at || track.target->alive.expired()) continue;
    if (track.state == Track::waits) {
      auto& target = *track.target;
      // `move` has no getter; it starts from the distance already gone.
      track.from = key.from            ? *key.from
                   : key.property->get ? key.property->get(*target.node)
                                       : Value{target.moved->x, target.moved->y};
      track.state = Track::runs;
    }
    float length = key.ends - key.begins;
    // A key without length is complete at once, which also avoids dividing by 0. From 1 to 3, time
    // 2 gives .5.
    float share = length > 0 ? std::min((at - key.begins) / length, 1.f) : 1;
    write(key, track, share < 1 ? eased(key.ease, share) : 1);
    if (share >= 1) track.state = Track::done;
  }
}

void TimelineRun::tell(float until) {
  auto timeline = _timeline;  // an event may end this very run
  // Moved on before any callback runs. What lies after `from` and up to `until` is due, so a frame
  // that ends exactly on an event tells it once.
  float from = std::exchange(_told, until);
  for (auto& step : timeline->steps)
    if (auto& target = _targets[step.node]; step.at > from && step.at <= until && !target.alive.expired())
      step.apply(*target.node);
  // Listeners find the steps already applied. One that stops the run silences the events after it.
  for (auto& event : timeline->events)
    if (event.at > from && event.at <= until && !stopped) _tell(event);
}

void TimelineRun::write(const Timeline::Key& key, Track& track, float share) {
  auto& target = *track.target;
  if (target.alive.expired()) return;
  Value now{};
  for (size_t i = 0; i < key.property->size; i++) now[i] = track.from[i] + (key.to[i] - track.from[i]) * share;
  if (key.property->set) return key.property->set(*target.node, now);
  // Adds only the difference: with 3 gone and 5 due, pos grows by 2. A pos changed elsewhere
  // meanwhile, as by resize, is kept.
  target.node->pos += Vec2{now[0], now[1]} - *target.moved;
  *target.moved = {now[0], now[1]};
}
