#pragma once
#include <array>

#include "engine/core/Xml.h"
#include "engine/scene/Node.h"

/// One named animation of a layout: what happens when, to widgets that are known by their paths.
struct Timeline {
  using Value = std::array<float, 4>;
  struct Property;  // what of a node can change, and how
  struct Key {
    std::string node;
    const Property* property;
    float begins, ends;
    std::optional<Value> from;  // none: what the node shows when the key begins
    Value to;
    Ease ease;
  };
  struct Step {  // what changes at once
    std::string node;
    float at;
    std::function<void(Node&)> apply;
  };
  struct Event {
    std::string name, value;
    float at;
  };

  Timeline(const XmlFile&, pugi::xml_node);
  float seconds = 0;
  bool loops = false;
  std::vector<Key> keys;  // these three by time
  std::vector<Step> steps;
  std::vector<Event> events;

private:
  void readKey(const XmlFile&, pugi::xml_node);
};

/// A timeline at work on the widgets below `root`. Those that are missing or gone are left out.
class TimelineRun {
public:
  TimelineRun(std::shared_ptr<const Timeline>, Node& root, bool loop, std::function<void(const Timeline::Event&)> tell);
  bool advance(float dt);  // false: it has ended
  bool paused = false, stopped = false;

private:
  struct Target {
    Node* node = nullptr;
    std::weak_ptr<const Owner> alive;
    Vec2 own, *moved = &own;  // how far from its own place; a widget knows it itself, for all timelines
  };
  struct Track {
    Target* target;
    Timeline::Value from{};
    enum { waits, runs, done } state = waits;
  };
  void rewind();
  void show(float at);
  void tell(float until);
  void write(const Timeline::Key&, Track&, float share);
  std::shared_ptr<const Timeline> _timeline;
  std::function<void(const Timeline::Event&)> _tell;
  std::map<std::string, Target> _targets;  // by path
  std::vector<Track> _tracks;              // one for each key
  bool _loop;
  float _at = 0, _told = -1;  // steps and events are done up to _told
};
