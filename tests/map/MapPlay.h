/*
 * Plays a star map test from both ends: server state is changed inside a world turn, while the
 * client is worked through its own layers and buttons. The map has to be open before the lookups
 * and presses that go through the current layer, because the cast there throws for a layer of
 * another type. A test then picks a position by its distance from the base, looks there, chooses
 * from the menu and waits on the client's own record of its fleets.
 */
#pragma once
#include "server/Fleets.h"
#include "server/Rules.h"
#include "src/app/data/Fleets.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/MapLinks.h"
#include "tests/Play.h"

/// A commander on the star map, with the local server at the other end.
class MapPlay : public Play {
protected:
  static constexpr int sparrowhawk = 90000001;
  void change(const std::function<void(server::Player&)>& how) { change(player().pid, how); }
  void change(int pid, const std::function<void(server::Player&)>& how) {
    server->world.turn([&] {
      how(*server->world.find(pid));
      return server::Fine;
    });
    play(.2f);
  }
  void openMap() {
    utils::pushLayer<ResMapLayer>(MapEntry());
    EXPECT_TRUE(until([&] { return Client::shows("ResMapLayer") && !map().region.bases.empty(); }));
    play(1);
  }
  ResMapLayer& map() { return dynamic_cast<ResMapLayer&>(*utils::screens().layer()); }
  // Gives -1 when nothing fits. At equal distance the lower position stays, as only a strictly
  // shorter way replaces it.
  template <class R>
  int nearest(const std::map<int, R>& all, std::function<bool(const R&)> fits) {
    int best = -1;
    float least = 1e9f;
    Vec2 home = mapMath::centreOf(TilePos(player().nBasePos));
    for (auto& [position, thing] : all) {
      float way = (mapMath::centreOf(TilePos(position)) - home).length();
      if (way < least && fits(thing)) best = position, least = way;
    }
    return best;
  }
  void look(int position) {
    utils::gotoTile(TilePos(position));
    play(1);
  }
  void choose(const std::string& button) {
    auto& widget = *findByPath(map().view.map, "menu/Panel_actor_select/" + button);
    ASSERT_TRUE(widget.visible) << button;
    director->tap(widget.toWorld(widget.size * .5f));
    play(.5f);
  }
  // The fleet with the lowest key, so the waits below follow one fleet at a time.
  const OwnTroop* troop() {
    auto& all = store().fleets->nTroopdata;
    return all.empty() ? nullptr : &all.begin()->second;
  }
  bool reaches(int state, float seconds = 300) {
    return until([&] { return troop() && troop()->nState == state; }, seconds);
  }
  using Play::reaches;
  bool comesHome() {
    return until([&] { return !troop(); }, 600);
  }
};
