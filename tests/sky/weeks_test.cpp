/*
 * Lets two commanders send random requests to one simulated sky and checks after each step that no
 * ship is lost or doubled. act() makes one request for a commander, pass() moves the clock, and
 * the hook in world->tell adds up the dead from the battle reports. What a commander still owns
 * plus these dead must equal what there was at the start. A second test sends nothing and only
 * lets a month pass.
 */
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Fights.h"
#include "tests/sky/Commander.h"

namespace {

/// Two commanders who do whatever comes to their minds, and what nobody should.
class Weeks : public Commander {
protected:
  Weeks() {
    other = another().pid;
    world->isHere = [](int) { return true; };
    // Reports to both commanders are read here, while told takes only packets for the one in pid.
    // Losses count from each report of the type EMAIL_TYPE_FIGHT, fights only from those of the
    // subtype EMAIL_SUB_TYPE_FIGHT.
    world->tell = [this](const Player& player, const std::vector<Packet>& packets) {
      if (player.pid == pid) told.insert(told.end(), packets.begin(), packets.end());
      for (auto& packet : packets)
        if (auto* list = packet.as<SCGetEmailListResp>())
          for (auto& mail : list->stList.vEmail)
            if (auto report = fromJson<CFightResultInfo>(mail.text); report && mail.nType == EMAIL_TYPE_FIGHT)
              dead[player.pid] += report->mineInfo.lossNum, fights += report->subType == EMAIL_SUB_TYPE_FIGHT;
    };
    for (int who : {pid, other})
      change(who, [](Player& player) {
        for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 16;
        // The ids run from 90000001 to 90000034, a tier in the tens and a job in the ones: 16
        // kinds of 2000 ships each.
        for (int tier = 0; tier < 4; tier++)
          for (int job = 1; job <= 4; job++)
            player.force(90000000 + 10 * tier + job) = {.nExlID = 90000000 + 10 * tier + job, .nAlive = 2000};
        player.data.stData.stTech.vTech = {{302, 1}, {308, 1}};  // three fleets at a time
        player.gain(GAME_RESOURCE_TYPE_RMB, 1000000);
      });
  }
  // Injured ships can come back, so they still count as owned. Only the dead leave this sum.
  int64_t owned(int who) {
    int64_t all = 0;
    for (auto& force : player(who).data.stData.stForce.vForce) all += force.nAlive + force.nInjured;
    return all;
  }
  int any(int from, int to) { return random.whole(from, to); }

  // ask(), data() and look() work for the commander in pid, so it is set first. Most answers are
  // ignored, since a refusal is as good as a success as long as the ships add up.
  void act(int who) {
    pid = who;
    auto& all = data();
    auto troop = all.stTroop.vTroop.empty() ? Troop() : all.stTroop.vTroop[any(0, int(all.stTroop.vTroop.size()) - 1)];
    // Three values in ten disturb a fleet or move the base, and the other seven send a fleet.
    switch (any(0, 9)) {
      case 0: ask(CSTroopCallBackReq{.nType = any(0, 1), .nID = troop.nID}); break;
      case 1: ask(CSTroopSpeedToolReq{.nLineID = troop.nLineID, .nExlID = any(11901, 11902)}); break;
      case 2: ask(CSMoveCityReq{.nPos = all.stBasic.nBasePos + any(-20, 20)}); break;
      default: {
        auto region = look();
        int target = any(0, 9999999), type = any(1, 4);
        if (type == TroopOutType_Mon && !region.vMons.empty())
          target = region.vMons[any(0, int(region.vMons.size()) - 1)].nPos;
        if (type == TroopOutType_Res && !region.vRes.empty())
          target = region.vRes[any(0, int(region.vRes.size()) - 1)].nPos;
        if (type == TroopOutType_Player)
          target = any(0, 3) ? region.vShip[any(0, int(region.vShip.size()) - 1)].nPos
                             : player(who == first ? other : first).basic().nBasePos;
        if (!any(0, 5)) ask(CSDetectReq{.nTargetPos = target});
        std::vector<FMItem> ships;
        // A count may be -1, 0 or above the 2000 there are, and one kind may come up twice in a
        // list.
        for (int i = any(1, 4); i > 0; i--) ships.push_back({90000000 + 10 * any(0, 3) + any(1, 4), any(-1, 2500)});
        sent += send(target, type, ships, any(0, 5)) == Fine;
      }
    }
  }

  // Set before the constructor's body runs, first keeps the commander the fixture began with,
  // although act() changes pid later.
  int first = pid, other = 0, sent = 0, fights = 0;
  std::map<int, int64_t> dead;
  // A fixed seed makes each run repeat the same requests.
  Random random{7};
};

}  // namespace

TEST_F(Weeks, loseAndDoubleNoShip) {
  std::map<int, int64_t> before{{first, owned(first)}, {other, owned(other)}};
  for (int i = 0; i < 1500; i++) {
    act(any(0, 1) ? first : other);
    // Three steps in four are short, so that requests meet fleets under way. The long ones let
    // marches end.
    pass(any(0, 3) ? any(1, 100) : any(100, 3000));
    for (int who : {first, other}) {
      // Ships by kind over all fleets that are out. They stay in nAlive while away, so the sum may
      // reach that number but not pass it.
      std::map<int, int> out;
      for (auto& troop : player(who).data.stData.stTroop.vTroop)
        for (auto& part : troop.stFM.vTroop) {
          ASSERT_GE(part.nCount, 0);
          out[part.nExlID] += part.nCount;
        }
      for (auto& force : player(who).data.stData.stForce.vForce) {
        ASSERT_GE(force.nInjured, 0);
        ASSERT_LE(out[force.nExlID], force.nAlive) << "more ships out than there are";
      }
      // The server's own marches and the fleets the player sees are two lists, and must not drift
      // apart.
      ASSERT_EQ(player(who).own<Fleets>().marches.size(), player(who).data.stData.stTroop.vTroop.size());
    }
  }
  // A day without requests brings all fleets home, so that the final count has none under way.
  pass(86400);
  for (int who : {first, other}) {
    EXPECT_TRUE(player(who).data.stData.stTroop.vTroop.empty());
    EXPECT_EQ(owned(who) + dead[who], before[who]);
  }
  // Without these two the test would also pass if nearly all requests were refused.
  EXPECT_GT(sent, 150);
  EXPECT_GT(fights, 20);
  EXPECT_LT(sky(*world).spots.size(), 200u);
}

TEST_F(Weeks, neighboursRaidAllMonth) {
  for (int hour = 0; hour < 30 * 24; hour++) pass(3600);
  EXPECT_GT(fights, 30);
}
