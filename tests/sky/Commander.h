/*
 * Gives tests a commander with two kinds of ships and short ways to act on the star map. A test
 * finds a target near the base with mine() or aliens(), sends a fleet there, moves time to the end
 * of a leg with arrive(), and reads the outcome from troop(), force() and reports().
 */
#pragma once
#include <nlohmann/json.hpp>

#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/map_resource_data.h"
#include "server/Fleets.h"
#include "tests/server/Play.h"

inline constexpr int sparrowhawk = 90000001, pike = 90000002;

/// A commander with ships who looks at the star map around his base.
class Commander : public PlayTest<> {
protected:
  Commander() {
    change([](Player& player) {
      player.force(sparrowhawk).nAlive = 1000;
      player.force(pike).nAlive = 100;
    });
  }
  Tile home() { return Tile(player().basic().nBasePos); }
  RMap_LoadInfo look() {
    EXPECT_EQ(ask(CSLoadRMapReq{.nPos = home().position()}), Fine);
    return heard<SCLoadRMapResp>()->stInfo;
  }
  // Gives the position, or -1 if nothing fits. The check for best < 0 comes first, so no distance
  // is taken from the position -1. Of two that are equally near the first one stays.
  template <class R>
  int nearest(const std::vector<R>& all, std::function<bool(const R&)> fits) {
    int best = -1;
    for (auto& one : all)
      if (fits(one) && (best < 0 || distance(Tile(one.nPos), home()) < distance(Tile(best), home()))) best = one.nPos;
    return best;
  }
  int mine(int type = GAME_RESOURCE_TYPE_CRYSTAL) {
    return nearest<RMap_Res>(look().vRes, [&](auto& point) {
      // A point with a name has somebody at work there, so it is passed over.
      return point.sName.empty() && tables::map_resource_data.find(point.nID)->mapres_type == type;
    });
  }
  int aliens(int level) {
    return nearest<RMap_Monster>(look().vMons, [&](auto& fleet) { return fleet.nID == fleets::alienRow(level); });
  }
  Refusal send(int position, int type, std::vector<FMItem> ships, int stay = 0) {
    return ask(CSTroopGoOutReq{
        .nTargetPos = position, .nType = type, .stFM = {.vTroop = std::move(ships)}, .nYijiTimeType = stay});
  }
  const Troop& troop() { return data().stTroop.vTroop.at(0); }
  // Passes what is left of the current leg: one that began at 100 and takes 60 has 30 left at 130.
  // Gathering takes three calls: the way out, the work and the way home.
  void arrive() { pass(double(troop().nCurTime + troop().nAllTime - player().now())); }
  const ForceUnit& force(int ship) { return *std::ranges::find(data().stForce.vForce, ship, &ForceUnit::nExlID); }
  /// The reports of a kind that came since the last request.
  std::vector<nlohmann::json> reports(int type) {
    std::vector<nlohmann::json> found;
    for (auto& mail : mails())
      if (mail.nType == type) found.push_back(nlohmann::json::parse(mail.text));
    return found;
  }
};
