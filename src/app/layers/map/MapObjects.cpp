/*
 * Keeps a drawable thing for each base, point and monster that the region tells of, and paints
 * them as lights, bodies, circling lamps and names. update() first brings the things in line with
 * the region's records if the version differs, then see() ages them and lists those in view. The
 * draw methods read that list of pointers, and touched() searches it before it falls back to the
 * bare tile, so both work with what the last update() found. A base that warps away goes on as a
 * copy in a list of its own until it has faded.
 */
#include "src/app/layers/map/MapObjects.h"

#include <numbers>
#include <ranges>

#include "engine/scene/Armature.h"
#include "gen/tables/map_resource_data.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/audio.h"
#include "src/framework/MapView.h"

struct MapObjects::Caption : Label {
  using Label::draw, Label::Label;
  // Measured once, after the base class has its text: rows need the width whenever they are drawn.
  float width = measured().x;
};

namespace {
constexpr float nearby = .75f;  // the zoom from which everything has its name
constexpr Vec2 levelSize{40, 25};

/// How far one lies beside the other, or above it; below 0 they overlap.
float apart(const Rect& a, const Rect& b) {
  // The larger of the two gaps counts. Two 40 by 25 rects whose centres differ by 50 and 10 have
  // gaps of 10 and -15, so they lie 10 apart.
  Vec2 far = a.centre() - b.centre();
  return std::max(std::abs(far.x) - (a.width + b.width) / 2, std::abs(far.y) - (a.height + b.height) / 2);
}
}  // namespace

MapObjects::MapObjects(MapView& view, MapRegion& region)
    : _view(view),
      _region(region),
      _effects(view.map.make<Node>(mapLayer::effects)),
      _glow(pictures::find("fx_glow.png")),
      _ring(pictures::find("fx_ring.png")),
      _lamp(pictures::find("fx_dot.png")),
      _level(pictures::find("ui_level.png")),
      _bubble(pictures::find("fx_bubble.png")),
      _name(themeText("label")),
      _number(themeText("levelNumber")) {
  // write() places a text by its left edge, so names must not centre themselves.
  _name.align = Align::left;
  _name.outline = 1;
  _name.rim = 1;
  auto layer = [&](int z, void (MapObjects::*draw)(Canvas&)) {
    view.map.make<Painted>(z, [this, draw](Canvas& canvas) { (this->*draw)(canvas); });
  };
  layer(mapLayer::ground, &MapObjects::drawGround);
  layer(mapLayer::things, &MapObjects::drawThings);
  layer(mapLayer::lamps, &MapObjects::drawLamps);
  layer(mapLayer::names, &MapObjects::drawNames);
  region.baseLeaves = [this](auto& base) { warp(base, MapThing::Warp::leaves); };
  region.baseArrives = [this](auto& base) { warp(base, MapThing::Warp::arrives); };
}

// Defined here because the captions are held by unique_ptr, and Caption is complete only in this
// file.
MapObjects::~MapObjects() = default;

// What there is

template <class Record, class Look>
void MapObjects::follow(All<Record>& shown, const std::map<int, Record>& told, Look look) {
  // Goes first, so that what the region no longer tells of is gone before the rest is compared.
  std::erase_if(shown, [&](auto& entry) { return !told.contains(entry.first); });
  for (auto& [position, record] : told) {
    auto found = shown.find(position);
    if (found == shown.end()) {
      shown.emplace(position, Shown<Record>{record, look(record)});
    } else if (_version < 0 || found->second.record != record) {
      // A changed record makes a new thing, but its age and warp carry on. Otherwise it would fade
      // in again, or break off a teleport half way.
      auto& old = found->second.thing;
      auto now = look(record);
      now.age = old.age;
      now.warp = old.warp;
      if (!now.flag) now.flag = old.flag;  // nobody loses his country
      found->second = {record, std::move(now)};
    }
  }
}

void MapObjects::followRegion() {
  // Takes a copy: the status is changed for the look alone, while follow() keeps and compares the
  // record as the region told it.
  follow(_bases, _region.bases, [&](auto base) {
    if (_battlefields.contains(base.nPos)) base.nStatus = 0;  // as it was when the enemy came
    return MapThing(base, _region.whose(base));
  });
  follow(_points, _region.points, [&](auto point) {
    auto* row = tables::map_resource_data.find(point.nID);
    // An id without a row in the table counts as not sought.
    bool sought = row && row->mapres_type == wormholeType && _sought.contains(point.nPos);
    if (sought) point.sName = player().strName;  // it is his as soon as his fleet leaves for it
    return MapThing(point, sought ? Whose::own : _region.whose(point), _region.wasChanged(point.nPos));
  });
  follow(_monsters, _region.monsters, [&](auto& monster) {
    MapThing thing(monster);
    if (_region.staged.contains(monster.nPos)) thing.flyAt(mapMath::middleOfFour(TilePos(player().nBasePos)));
    return thing;
  });
  // Only now, since follow() takes a negative version as the order to rebuild everything.
  _version = _region.version;
  burn();
}

void MapObjects::burn() {
  // Fires go out where the base has gone or burns no more. Those that remain keep their figure, so
  // their animation doesn't start anew.
  std::erase_if(_fires, [&](auto& fire) {
    auto base = _bases.find(fire.first);
    bool out = base == _bases.end() || !base->second.thing.burns;
    if (out) fire.second->remove();
    return out;
  });
  for (auto& [position, base] : _bases) {
    if (!base.thing.burns || _fires.contains(position)) continue;
    auto& fire = poolManager->figure(_effects, "worldmap_city", "map_city_fall_effect");
    fire.pos = base.thing.middle + base.thing.at;
    _fires[position] = fire.hold();
  }
}

void MapObjects::update(float dt, std::set<int> battlefields) {
  _time += dt;
  std::set<int> sought;
  if (isOwnZone())
    for (auto& [id, troop] : ownFleets().nTroopdata)
      if (troop.nState != TROOP_STATE_BACK) sought.insert(troop.nTargetPos);
  // Both sets change how a thing looks but not its record, so follow() would miss the difference.
  // Hence all is rebuilt when either differs.
  if (std::exchange(_sought, sought) != sought || _battlefields != battlefields) refresh();
  _battlefields = std::move(battlefields);
  if (_version != _region.version) followRegion();
  // Must come before see(): erasing shifts the elements that the pointers in _seen refer to.
  std::erase_if(_leaving,
                [](auto& thing) { return thing.age > mapConfig::leaving.moves + mapConfig::leaving.fadeTime; });
  see(dt);
}

/// What lies further up is further away.
void MapObjects::see(float dt) {
  // Margin in map points around the view, for things whose middle is outside while their picture
  // or name still reaches in.
  constexpr Vec2 reach{190, 160};
  Vec2 low = _view.mapPoint({}) - reach, high = _view.mapPoint(display::size) + reach;
  Rect view{low.x, low.y, high.x - low.x, high.y - low.y};
  _seen.clear();
  auto look = [&](MapThing& thing) {
    // Also for what is out of view, so that fades and teleports end on time there.
    thing.age += dt;
    if (view.contains(thing.middle)) _seen.push_back(&thing);
  };
  for (auto& [position, shown] : _bases) look(shown.thing);
  for (auto& [position, shown] : _points) look(shown.thing);
  for (auto& [position, shown] : _monsters) look(shown.thing);
  for (auto& thing : _leaving) look(thing);
  std::ranges::sort(_seen, std::greater(), [](auto* thing) { return thing->middle.y; });
}

/// Things stand higher than their tiles, and the nearer ones before the others.
TilePos MapObjects::touched(Vec2 onMap) const {
  // From the nearest to the furthest, so the thing drawn on top wins. A base that is leaving can't
  // be touched any more.
  for (auto* thing : std::views::reverse(_seen))
    if (thing->warp != MapThing::Warp::leaves && (onMap - thing->middle - thing->at).length() < thing->radius)
      return thing->tile;
  return mapMath::tileAt(onMap);
}

// Teleports

void MapObjects::warp(const RMap_Ship& base, MapThing::Warp warp) {
  bool leaves = warp == MapThing::Warp::leaves;
  auto& times = leaves ? mapConfig::leaving : mapConfig::arriving;
  MapThing thing(base, _region.whose(base));
  thing.warp = warp;
  // Taken before the thing is moved away below.
  Vec2 at = thing.middle + thing.at;
  // An arriving base gets its place under the same key that follow() uses, which then keeps its
  // warp. A leaving one needs its own list, since follow() erases whatever the region has dropped.
  if (leaves) _leaving.push_back(std::move(thing));
  else _bases.insert_or_assign(base.nPos, Shown<RMap_Ship>{base, std::move(thing)});

  std::string kind = leaves ? "start" : "end";
  auto play = [this, at](const std::string& movement) {
    auto& figure = poolManager->figure(_effects, "map_ship", movement);
    figure.pos = at;
    figure.removeAtEnd();
  };
  play("mapcity_warp" + kind + "bg");
  for (int effect : {1, 2}) {
    // Of the four spark effects only the second one of an arrival starts up where the base comes
    // down from.
    Vec2 raised{0, !leaves && effect == 2 ? times.height : 0};
    auto file = "map/png/citywarp_" + kind + std::to_string(effect) + ".plist";
    poolManager->sparks(_effects, file, at + raised).run(seq({delay(effect == 1 ? 6 : 6.5f), removeSelf()}));
  }
  _effects.after(times.sound, [kind] { audio::playSound("sound/map_citywarp_" + kind + ".wav"); });
  _effects.after(times.flash, [play, kind] { play("mapcity_warp" + kind); });
}

MapObjects::Pose MapObjects::pose(const MapThing& thing) const {
  if (thing.warp == MapThing::Warp::none) return {0, 255 * std::min(1.f, thing.age / mapConfig::mapObjectFadeInTime)};
  bool leaves = thing.warp == MapThing::Warp::leaves;
  auto& times = leaves ? mapConfig::leaving : mapConfig::arriving;
  // Stays 0 until the movement begins and 1 after its end. So an arriving base waits unseen at
  // full height, and afterwards rests at height 0 with opacity 255, though its warp is never reset
  // here.
  auto share = [&](float seconds) { return std::clamp((thing.age - times.moves) / seconds, 0.f, 1.f); };
  float moved = share(times.moveTime), faded = share(times.fadeTime);
  return {times.height * (leaves ? moved : 1 - moved), 255 * (leaves ? 1 - faded : faded)};
}

// Layers

void MapObjects::drawGround(Canvas& canvas) {
  canvas.blend = Blend::additive;
  auto shine = [&](const Frame& light, Vec2 at, Vec2 size, Color color, float opacity) {
    canvas.tint = {color.r, color.g, color.b, uint8_t(opacity)};
    canvas.picture(light, Rect::around(at, size));
  };
  constexpr Vec2 below{0, -22};
  // All glows before all rings, so that pictures of one kind follow each other.
  for (auto* thing : _seen) {
    float share = pose(*thing).opacity / 255;
    if (!thing->locked) shine(*_glow, thing->middle + below * .5f, thing->glow, thing->light, 110 * share);
  }
  for (auto* thing : _seen)
    if (thing->ring.x > 0)
      shine(*_ring, thing->middle + below, thing->ring, thing->light, thing->ringOpacity * pose(*thing).opacity / 255);
}

void MapObjects::drawThings(Canvas& canvas) {
  constexpr float turn = 2 * std::numbers::pi_v<float>;
  for (auto* thing : _seen) {
    auto [height, opacity] = pose(*thing);
    float phase = thing->middle.x * .01f;  // each in its own time
    constexpr float approach = 20;
    Vec2 at =
        thing->middle + thing->at + Vec2{0, height + thing->sway * std::sin(turn * _time / thing->swayTime + phase)};
    // Shrinks to nothing over 20 seconds: at age 5, three quarters of the way are still ahead.
    at = at + thing->comes * std::max(0.f, 1 - thing->age / approach);
    Color light = thing->locked ? Color{104, 112, 140} : colors::white;
    canvas.tint = {light.r, light.g, light.b, uint8_t(opacity)};
    for (auto& part : thing->parts)
      canvas.picture(*part.picture, Rect::around(at, part.picture->size * part.scale), thing->mirrored);
    if (!thing->shielded) continue;
    // Swells and fades once in 4 seconds, between 218 and 224 points at scale 1, with an alpha
    // from 150 to 230.
    float breath = .5f + .5f * std::sin(turn * _time / 4 + phase), size = thing->parts[0].scale * (218 + 6 * breath);
    canvas.blend = Blend::additive;
    canvas.tint = {0x5C, 0xC8, 0xFF, uint8_t((150 + 80 * breath) * opacity / 255)};
    canvas.picture(*_bubble, Rect::around(at, {size, size}));
    // Back to normal, or the next thing in the list would be drawn as light.
    canvas.blend = Blend::normal;
  }
}

/// Ships that circle a base: behind it they are not seen.
void MapObjects::drawLamps(Canvas& canvas) {
  constexpr Vec2 orbit{118, 34}, size{13, 13};
  constexpr float lean = .24f, speed = .9f;
  canvas.blend = Blend::additive;
  for (auto* thing : _seen)
    for (int lamp = 0; lamp < thing->lamps; lamp++) {
      float way = speed * _time + thing->middle.x + 2.4f * float(lamp);
      Vec2 place = Vec2{std::cos(way), std::sin(way)} * orbit * thing->parts[0].scale;
      // Only the upper half of the orbit lies behind the base. At scale 1 a lamp at (0, 34) is
      // hidden, one at (100, 18) is beside the base and stays visible.
      if (place.y > 0 && std::abs(place.x) < 84 * thing->parts[0].scale) continue;
      auto [height, opacity] = pose(*thing);
      canvas.tint = {0xC8, 0xF0, 0xFF, uint8_t(opacity)};
      canvas.picture(*_lamp, Rect::around(thing->middle + thing->at + place + Vec2{0, lean * place.x + height}, size));
    }
}

MapObjects::Caption& MapObjects::caption(const std::string& text, const TextStyle& style) {
  auto key = std::to_string(style.size) + std::to_string(style.color.r) + std::to_string(style.color.b) + text;
  // The map holds pointers, so a caption stays where it is while others are added, and rows can
  // refer to it until the map is cleared.
  auto& found = _captions[key];
  if (!found) found = std::make_unique<Caption>(text, style);
  return *found;
}

/// What has a name stands in a row below its thing: flag, badge, level, name.
struct MapObjects::NameRow {
  Vec2 at;
  float opacity, scale;
  const MapThing* thing;
  Caption *level = nullptr, *name = nullptr;
  // With a level and a name 60 wide: 40 + 5 + 60 = 105. Flag and badge don't count, they hang out
  // to the left.
  float width() const { return (level ? levelSize.x : 0) + (name ? name->width + (level ? 5 : 0) : 0); }
};

/// They are as large at every zoom. From afar most things show their level alone.
std::vector<MapObjects::NameRow> MapObjects::names(const Affine& map, bool all) {
  constexpr float fades = 10;  // points before it would touch
  std::vector<NameRow> rows;
  rows.reserve(_seen.size());
  for (auto* thing : _seen) {
    // The place is turned into stage points here, which is why the row's size doesn't follow the
    // zoom.
    NameRow row{map(thing->middle + Vec2{0, thing->nameHeight}), pose(*thing).opacity,
                all || thing->namedFromAfar ? 1 : .75f, thing};
    if (thing->level > 0) row.level = &caption(std::to_string(thing->level), _number);
    if (all || thing->namedFromAfar) {
      // _name serves as a scratch style: its size and colours are set anew for each name.
      _name.size = all ? 17 : 14;
      _name.color = thing->nameColor;
      _name.outlineColor = thing->nameOutline;
      row.name = &caption(thing->name, _name);
    }
    Vec2 size = Vec2{row.width(), levelSize.y} * row.scale;
    // A row 4 points away from such a rect keeps 40% of its opacity, one that touches it has none.
    for (auto& rect : above) row.opacity *= std::clamp(apart(Rect::around(row.at, size), rect) / fades, 0.f, 1.f);
    // Below 1 the alpha would be cut to 0, so the row is left out.
    if (row.opacity >= 1) rows.push_back(row);
  }
  return rows;
}

void MapObjects::drawNames(Canvas& canvas) {
  constexpr size_t manyCaptions = 2000;
  // Before names() and not after, because the rows point into this map.
  if (_captions.size() > manyCaptions) _captions.clear();
  const Affine map = canvas.place;
  bool all = _view.map.scale.x >= nearby;
  auto rows = names(map, all);

  // Each kind of picture after the other: then each is one draw.
  auto pass = [&](auto draw) {
    for (auto& row : rows) {
      // Replaces the map's own transform: draw works in points around the middle of the row, whose
      // left edge it is given.
      canvas.place = {row.scale, 0, 0, row.scale, row.at.x, row.at.y};
      canvas.tint = {255, 255, 255, uint8_t(row.opacity)};
      draw(row, -row.width() / 2);
    }
  };
  auto write = [&](Caption& text, Vec2 from, float opacity) {
    canvas.place = canvas.place * Affine{1, 0, 0, 1, from.x, from.y - text.size.y / 2};
    canvas.tint.a = uint8_t(opacity);
    text.draw(canvas);
  };
  pass([&](NameRow& row, float left) {
    if (row.level) canvas.picture(*_level, {left, -levelSize.y / 2, levelSize.x, levelSize.y});
  });
  if (all)
    pass([&](NameRow& row, float left) {
      // The flag spans 37 to 7 points left of the row, the badge 73 to 39, so they never overlap.
      // The badge keeps its place without a flag.
      constexpr Vec2 flag{30, 20}, badge{34, 34};
      if (row.thing->flag) canvas.picture(*row.thing->flag, Rect::around({left - 22, 0}, flag));
      if (row.thing->badge) canvas.picture(*row.thing->badge, Rect::around({left - 56, 0}, badge));
    });
  pass([&](NameRow& row, float left) {
    // Centred on its plate: a number 16 wide starts 12 points in.
    if (row.level) write(*row.level, {left + (levelSize.x - row.level->width) / 2, 0}, row.opacity);
  });
  pass([&](NameRow& row, float left) {
    if (row.name) write(*row.name, {left + (row.level ? levelSize.x + 5 : 0), 0}, row.opacity);
  });
  // Occupants are placed in map points and grow with the zoom, unlike the rows, so the map's
  // transform has to be back.
  canvas.place = map;
  canvas.tint = {};
  for (auto* thing : _seen)
    if (thing->occupant)  // beside the name of what lies behind
      canvas.picture(*thing->occupant, Rect::around(thing->middle + Vec2{46, 28}, {46, 46}));
}
