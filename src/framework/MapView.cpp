/*
 * Turns touches into panning, flinging, pinching and taps on one map node, and runs flights to a
 * given view. Places are reckoned as the map point that the stage's lower left corner shows, which
 * passes the limits and then becomes the node's position. Fingers are kept by id, and what a
 * gesture was is settled when the last one lifts. Flights, flings and springs run under one tag,
 * so that halt stops them for a first finger or a new flight.
 */
#include "src/framework/MapView.h"

#include "engine/scene/Director.h"

namespace {
constexpr float smallest = .6f, largest = 2;                 // that a pinch reaches
constexpr float small = .65f, large = 1.9f, springTime = 1;  // where it comes to rest
constexpr float flingLength = 15, leastFling = 2;
constexpr float leastStep = 5;                  // points that a finger drags at least, in one go
constexpr float slip = 15;                      // that it may slip bit by bit and still tap, 1.5 mm
constexpr float palmEdge = 60, palmRest = .5f;  // a palm lies so near to the stage's edge, for so long
constexpr int moving = 1;                       // tag: what else runs on the map goes on

// The lower bound is applied last and wins where the bounds cross, as when the land is smaller
// than what the stage shows.
Vec2 clamped(Vec2 p, Vec2 low, Vec2 high) {
  return {std::max(std::min(p.x, high.x), low.x), std::max(std::min(p.y, high.y), low.y)};
}
bool isStep(Vec2 by) { return std::abs(by.x) >= leastStep || std::abs(by.y) >= leastStep; }
bool isBeyond(Vec2 wanted, Vec2 limited) { return (wanted - limited).length() > .5f; }
}  // namespace

MapView::Limit MapView::inside(Rect land) {
  return [land](Vec2 corner, float zoom) {
    // The stage shows its size divided by the zoom: on land 2000 points wide from 0, a stage of
    // 1000 at zoom 2 shows 500, so the corner stays between 0 and 1500.
    Vec2 low{land.x, land.y}, high = low + Vec2{land.width, land.height} - display::size * (1 / zoom);
    return clamped(corner, low, high);
  };
}

MapView::MapView(std::shared_ptr<Node> m, Ways ways) : map(add(m)), _ways(std::move(ways)) {
  size = display::size;
  auto each = [this](TouchPhase phase) {
    return [this, phase](const std::vector<Touch>& touches) {
      for (auto& touch : touches) ended(touch, phase);
    };
  };
  onTouches({.began = [this](const std::vector<Touch>& all) { began(all); },
             .moved = [this](const std::vector<Touch>& all) { fingersMoved(all); },
             .ended = each(TouchPhase::ended),
             .cancelled = each(TouchPhase::cancelled)});
  make<Node>(0).setUpdate([this](float dt) { step(dt); });
}

// Places

Vec2 MapView::seenAt(Vec2 point) const { return map.pos + (point - origin()) * map.scale.x; }
Vec2 MapView::mapPoint(Vec2 onStage) const { return origin() + (onStage - map.pos) * (1 / map.scale.x); }
MapView::View MapView::cornered(Vec2 corner, float zoom) const { return {(origin() - corner) * zoom, zoom}; }

MapView::View MapView::framed(Vec2 point, Vec2 onStage, float zoom) const {
  return cornered(_ways.limit(point - onStage * (1 / zoom), zoom), zoom);
}

MapView::View MapView::closeUp(Vec2 point, Vec2 onStage, float zoom) const {
  Vec2 corner = point - onStage * (1 / zoom);
  return cornered(_ways.pinchLimit ? _ways.pinchLimit(corner, zoom) : corner, zoom);
}

void MapView::show(View view) {
  map.pos = view.place;
  map.scale = {view.zoom, view.zoom};
  _zoom = view.zoom;
}

void MapView::zoomAbout(Vec2 onStage, float zoom) { show(closeUp(mapPoint(onStage), onStage, zoom)); }

// Flights

void MapView::fly(View to, Flight flight) {
  // Taken out before halt, which would call it at once: a flight begun in that callback would then
  // be overwritten by the rest of this one.
  auto interrupted = std::exchange(_ended, nullptr);
  halt();
  _zoom = to.zoom;
  _ended = std::move(flight.ended);
  if (flight.closesTouches) _closed = director->closeTouches(*this);
  auto arrived = [this] {
    _closed.reset();
    if (auto ended = std::exchange(_ended, nullptr)) ended(true);
  };
  map.run(seq({ease(flight.how, together({moveTo(flight.seconds, to.place), scaleTo(flight.seconds, to.zoom)})),
               call(arrived)}),
          moving);
  if (interrupted) interrupted(false);  // last: it may fly on from here
}

void MapView::halt() {
  map.stopActions(moving);
  _closed.reset();
  // Cut short, the zoom is no longer the goal's but what the map has reached.
  _zoom = map.scale.x;
  if (auto ended = std::exchange(_ended, nullptr)) ended(false);
}

/// Nobody is told: whoever comes back looks anew.
void MapView::onExit() {
  _ended = nullptr;
  halt();
  release();
}

// Fingers

void MapView::release() {
  _fingers.clear();
  _carries = _drags = _pinched = false;
}

bool MapView::isPalm(const Finger& finger) const {
  Vec2 inside = clamped(finger.at, {palmEdge, palmEdge}, display::size - Vec2{palmEdge, palmEdge});
  return finger.still > palmRest && inside != finger.at;
}

void MapView::began(const std::vector<Touch>& touches) {
  if (!canTouch) return;
  // A resting palm is dropped only between gestures, so that the next finger counts as the first
  // and not as half of a pinch.
  if (!_carries && !_drags && !_pinched)
    std::erase_if(_fingers, [this](auto& finger) { return isPalm(finger.second); });
  if (_fingers.empty()) {
    release();
    halt();
    _speed = _moved = {};
    if (touches.size() == 1 && carries && carries(TouchPhase::began, touches.front())) {
      _carries = true;
      _carrier = touches.front().id;
    }
  }
  for (auto& touch : touches) _fingers[touch.id] = {touch.at};
  if (_fingers.size() > 1) _drags = false;
}

void MapView::fingersMoved(const std::vector<Touch>& touches) {
  if (_carries) {
    for (auto& touch : touches)
      if (touch.id == _carrier) carries(TouchPhase::moved, touch);
    return;
  }
  if (!canTouch || _fingers.empty()) return;
  if (_fingers.size() == 1 && !_pinched) {
    auto finger = std::ranges::find(touches, _fingers.begin()->first, &Touch::id);  // a palm may move as well
    if (finger != touches.end()) drag(*finger);
  } else if (_fingers.size() > 1 && !std::exchange(_pinched, true)) {  // from where the fingers were until now
    Vec2 a = _fingers.begin()->second.at, b = std::next(_fingers.begin())->second.at;
    _middle = mix(a, b, .5f);
    _apart = (a - b).length();
    halt();
  }
  for (auto& touch : touches)
    if (auto finger = _fingers.find(touch.id); finger != _fingers.end()) {
      // Once it is farther than 15 points from its start, each move restarts the rest time by
      // which a palm is known.
      if ((touch.at - touch.start).length() > slip) finger->second.still = 0;
      finger->second.at = touch.at;
    }
  if (_pinched && _fingers.size() > 1) pinch();
}

void MapView::drag(const Touch& touch) {
  Vec2 by = touch.moved();
  // In moves of 4 points along one axis a finger may go 12 and still tap; at 16 the slip of 15 is
  // passed and the drag begins.
  if (!_drags && !isStep(by) && (touch.at - touch.start).length() <= slip) return;
  // Set even if the map may not move, so that the lift is no tap.
  _drags = true;
  if (!canMove) return;
  // The corner goes against the finger: 10 points to the right at zoom 2 take it 5 map points to
  // the left.
  Vec2 now = mapPoint({}), wanted = now - by * (1 / _zoom), to = _ways.limit(wanted, _zoom);
  if (_ways.refuses && isBeyond(wanted, to)) return;
  // It may stand outside after a pinch, and then only comes back.
  Vec2 low{std::min(to.x, now.x), std::min(to.y, now.y)}, high{std::max(to.x, now.x), std::max(to.y, now.y)};
  // Standing at -20 where the limit is 0, a drag that wants -15 gets it, and one that wants -25
  // stays at -20.
  map.pos = cornered(clamped(wanted, low, high), _zoom).place;
  _moved += by;
}

void MapView::pinch() {
  if (!canMove) return;
  float apart = (_fingers.begin()->second.at - std::next(_fingers.begin())->second.at).length();
  // Each step is relative to the last: fingers going from 100 to 120 and on to 150 apart take the
  // zoom from 1 to 1.2 and 1.5.
  if (_apart > 1) zoomAbout(_middle, std::clamp(_zoom * apart / _apart, smallest, largest));
  _apart = apart;
}

void MapView::ended(const Touch& touch, TouchPhase phase) {
  // A finger that release has forgotten, or that was never taken, ends without effect.
  if (!_fingers.erase(touch.id)) return;
  if (_carries && touch.id == _carrier) {
    release();  // also of fingers that came to it
    carries(phase, touch);
    return;
  }
  if (!_fingers.empty()) return;
  bool pinched = std::exchange(_pinched, false), dragged = std::exchange(_drags, false);
  if (pinched) {
    if (_zoom > large) springBack(large);
    if (_zoom < small) springBack(small);
  } else if (dragged) {
    if (phase == TouchPhase::ended) fling();  // not when it was taken away
  } else if (phase == TouchPhase::ended && canTouch && tapped) {
    tapped(touch);
  }
}

void MapView::springBack(float zoom) {
  map.run(eachFrame([this, zoom, from = _zoom, time = 0.f](float dt) mutable {
            // The time is capped so that the last frame ends at the wanted zoom, however long it
            // was.
            time = std::min(time + dt, springTime);
            zoomAbout(_middle, from + (zoom - from) * eased(Ease::sineOut, time / springTime));
            return time < springTime;
          }),
          moving);
}

void MapView::step(float dt) {
  if (moved && (_told.place != map.pos || _told.zoom != map.scale.x)) {
    _told = {map.pos, map.scale.x};
    moved();
  }
  for (auto& [id, finger] : _fingers) finger.still += dt;
  if (!_drags || dt <= 0) return;
  // 10 points in a frame of a 30th of a second make a speed of 5. A frame with less than a step
  // keeps the former speed.
  if (isStep(_moved)) _speed = _moved * (1 / (60 * dt));
  _moved = {};
}

/// Goes on as the finger went, also when it has rested since: slower and slower, up to the edge.
void MapView::fling() {
  if (isStep(_moved)) _speed = _moved;  // it lifted in the frame of its last move
  if (std::abs(_speed.x) < leastFling && std::abs(_speed.y) < leastFling) return;
  Vec2 wanted = _speed * (flingLength * (_ways.flingGrows ? _zoom : 1));
  Vec2 corner = mapPoint({}) - wanted * (1 / _zoom), kept = _ways.limit(corner, _zoom);
  if (_ways.refuses && isBeyond(corner, kept)) return;
  Vec2 to = cornered(kept, _zoom).place - map.pos;
  // Each axis has its own time, cut like its way: if 75 of 150 points are left, .5 seconds become
  // .25. One that can't move is left out, which also avoids dividing by 0.
  auto go = [&](float wanted, float kept, Vec2 by) {
    if (kept * wanted > 0) map.run(ease(Ease::circOut, moveBy(_ways.flingTime * kept / wanted, by)), moving);
  };
  go(wanted.x, to.x, {to.x, 0});
  go(wanted.y, to.y, {0, to.y});
}
