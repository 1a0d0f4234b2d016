/*
 * Lets two rich and well-armed commanders act on each other at random, while the client's data
 * managers hear what the server tells the first of them. After each act time goes on, and the sums
 * of ships and goods and the troops' records are checked. At every tenth step the client's
 * knowledge is written down, the client logs in afresh, and the two must be equal. The acts are
 * drawn from a seed, and a failure prints the latest ones.
 */
#include "common/Items.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/items_Item.h"
#include "server/Alliances.h"
#include "server/Buffs.h"
#include "server/Fleets.h"
#include "server/Rallies.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "tests/server/ClientStore.h"

/// Two commanders on one server. The client hears what the first is told.
class TwoCommanders : public Told {
protected:
  static constexpr int sparrowhawk = 90000001, pike = 90000002;

  TwoCommanders() {
    other = another().pid;
    // Set before the changes below, so that the client hears of them as well.
    world->tell = [this](const Player& player, const std::vector<Packet>& packets) {
      for (auto& packet : packets) {
        // Such a packet is only kept out of the records that tests look into. The second loop
        // still hands it to the client.
        if (packet.as<SCPushAddTroop>()) continue;
        (player.pid == pid ? told : othersTold[player.pid]).push_back(packet);
      }
      if (player.pid == pid)
        for (auto& packet : packets) networkManager->receive(packet);
    };
    for (int who : {pid, other})
      change(who, [](Player& player) {
        for (auto& place : tables::building_data_building_order) {
          // Takes the highest level up to 20 that the table has. A type whose rows end at 10
          // counts down from 20 to 10, and one without rows ends at 0.
          int level = 20;
          while (level > 0 && !buildings::row(place.building_type, level)) level--;
          player.building(place.id)->nLevel = level;
        }
        // Clears the whole force first, so that each commander starts with exactly 4000 and 3000
        // ships.
        for (auto& force : player.data.stData.stForce.vForce) force.nAlive = force.nInjured = 0;
        player.force(sparrowhawk).nAlive = 4000;
        player.force(pike).nAlive = 3000;
        for (int resource = 0; resource < 4; resource++) player.gain(resource, 50'000'000);
        player.basic().nRMB = 10'000'000;
        for (auto& item : tables::items_Item)
          if (item.id > 100) player.addItem(item.id, 50);
        dropShield(player);
      });
    enter();
  }
  /// The client begins anew, and hears what nobody has to ask for.
  void enter() {
    // What the client has gathered must go before the login, not after it. Otherwise old entries
    // would survive and be taken for something the new login has told.
    emailMgr->forget(), chatMgr->forget();
    battleDataMgr->_reinfoceList.clear();
    login();
    ask(CSPlayerLoginEndReq{.nOk = 1});
  }

  // Gives the client's view of alliance, attacks, rallies and guests as JSON. The entries are
  // keyed by id, so a comparison does not depend on their order. Fields in which the running
  // client may differ from a fresh one are erased, and a field has to be erased here if it is not
  // told unasked.
  nlohmann::json knownOfOthers() {
    auto record = [](auto& one) { return nlohmann::json::parse(toJson(one)); };
    nlohmann::json json{{"alliance", record(unionMgr->_ganginfo)}};
    json["alliance"].erase("nKillEnemy"), json["alliance"].erase("stTech");
    for (auto& [id, attack] : battleDataMgr->_containers) json["attacks"][std::to_string(id)] = record(attack);
    for (auto& [id, rally] : battleDataMgr->_rallyContainers) json["rallies"][std::to_string(id)] = record(rally);
    for (auto& rally : json["rallies"]) rally["stDef"].erase("nGangID");  // the target may join one
    for (auto& attack : json["attacks"])
      for (auto* side : {"stAttk", "stDef"}) attack[side].erase("nGangId");
    for (auto& [id, guest] : battleDataMgr->_reinfoceList) json["guests"][std::to_string(id)] = record(guest);
    if (auto* mine = unionMgr->mine()) json["summary"] = record(*mine), json["summary"].erase("nFP");
    return json;
  }

  // What may never be lost or doubled

  int64_t shipsOf(int who) {
    // Damaged ships count too, since a fight or a repair only moves them between the two numbers.
    // Ships under way are still part of nAlive, so marches must not be added.
    int64_t all = 0;
    for (auto& force : player(who).data.stData.stForce.vForce) all += force.nAlive + force.nInjured;
    return all;
  }
  // Leaves out what the client hears only when it asks and what changes by the second, as these
  // would differ without any fault.
  nlohmann::json knownOfHimself() {
    auto all = known();
    for (auto* asked : {"nKillEnemy", "nNeedGangHelp"}) all["basic"].erase(asked);
    all.erase("bundles");  // they count seconds
    for (auto& troop : all["troops"])
      if (troop[1] == 0) troop.erase(2);  // it rests
    return all;
  }
  /// Of both together, with what is under way.
  std::array<int64_t, 4> goods() {
    // What a march carries is added to the stores, or goods would seem lost on their way and
    // doubled on arrival. Item ids below 4 are the four resources.
    std::array<int64_t, 4> all{};
    for (int who : {pid, other}) {
      for (int resource = 0; resource < 4; resource++) all[size_t(resource)] += player(who).has(resource);
      for (auto& march : player(who).own<server::Fleets>().marches)
        for (auto& load : march.load)
          if (load.nItemID < 4) all[size_t(load.nItemID)] += load.nCnt;
    }
    return all;
  }
  void checkFleets(const std::string& after) {
    for (int who : {pid, other}) {
      auto& all = player(who).data.stData;
      // Sums up each ship over all troops, because two troops may hold the same kind and each
      // alone could still look possible.
      std::map<int, int> out;
      for (auto& troop : all.stTroop.vTroop) {
        for (auto& part : troop.stFM.vTroop) {
          out[part.nExlID] += part.nCount;
          EXPECT_GE(part.nCount, 0) << after;
        }
        auto& marches = player(who).own<server::Fleets>().marches;
        auto march = std::ranges::find(marches, troop.nID, [](auto& m) { return m.flight.id; });
        ASSERT_NE(march, marches.end()) << after;
        // A troop that moves has an Arrival countdown and one that rests has none. A troop with
        // neither would stay out for good.
        bool comes = player(who).countdown(Arrival, troop.nID);
        EXPECT_EQ(march->flight.rests, !comes) << after << ": state " << troop.nState;
        // Reinforcements may rest only with a member of their own alliance, so leaving it must
        // have sent them home.
        if (march->task == Task::Reinforce && march->flight.rests) {
          EXPECT_EQ(player(who).basic().nGangID, allianceOf(*world, march->target)) << after;
        }
      }
      // Each troop has found its march above. Equal numbers now show that there is no march left
      // over without a troop.
      EXPECT_EQ(player(who).own<server::Fleets>().marches.size(), all.stTroop.vTroop.size()) << after;
      for (auto& [ship, count] : out)
        EXPECT_LE(count, std::ranges::find(all.stForce.vForce, ship, &ForceUnit::nExlID)->nAlive) << after;
    }
  }

  // What they do

  static int ofKind(int kind) {
    // Gives the first item of that kind in the table, or 0 if there is none.
    for (auto& item : tables::items_Item)
      if (item.item_paratype == kind) return item.id;
    return 0;
  }
  // Gives 0 to most - 1, so most must be at least 1 and callers check for empty lists first. As a
  // condition, chance(4) is true three times out of four.
  int chance(int most) { return _random.whole(0, most - 1); }
  Formation fleet() { return {.vTroop = {{chance(2) ? sparrowhawk : pike, 1 + chance(900)}}}; }
  // Does one random thing and tells it in words, with the server's answer at the end, or returns
  // an empty text if nothing was done. A refusal is no failure here, as many requests are
  // impossible in the state they meet.
  std::string act(int who) {
    int rival = who == pid ? other : pid;
    auto& me = player(who);
    auto& him = player(rival);
    int place = him.basic().nBasePos, mine = me.basic().nGangID;
    auto& troops = me.data.stData.stTroop.vTroop;
    int troop = troops.empty() ? 0 : troops[size_t(chance(int(troops.size())))].nID;
    auto does = [&](const auto& request) {
      auto refusal = ask(who, request);
      return std::to_string(who) + " " + request.type.name + " " + toJson(request) + " " + std::to_string(refusal);
    };
    auto neighbours = [&] {
      return sky(std::as_const(*world)).neighbours({Tile(me.basic().nBasePos), 60, 60}, world->now());
    };
    // Draws 0 to 35, and 35 falls to the default. An act with several numbers comes more often,
    // such as those on rallies with five of them.
    switch (chance(36)) {
      case 0: return chance(3) ? "" : does(CSCreateGangReq{.sName = "Suns" + std::to_string(chance(1000))});
      case 1:
      case 2:
      case 3:
        // Without an alliance he tries to join his rival's. If they are in the same one nothing
        // happens, and if he is in another he goes on to leave it.
        if (!mine) return does(CSJoinGangReq{.nGangID = him.basic().nGangID});
        if (mine == him.basic().nGangID) return "";
        [[fallthrough]];
      case 4:
        if (mine == him.basic().nGangID && chance(4)) return "";
        // Offers the lead to another member before he quits. Without an alliance the lookup uses 1
        // only to have an id, and the loop then skips whoever it finds.
        for (auto& member : alliance(std::as_const(*world), mine ? mine : 1).members)
          if (mine && member.pid != who)
            return does(CSGangMgrTtransferReq{.nPid = member.pid}) + "; " + does(CSQuitGangReq());
        return does(CSQuitGangReq());
      case 5: return does(CSGangMgrTtransferReq{.nPid = rival});
      case 6: return does(CSGangRankOperReq{.pid = rival, .nR = 1 + chance(4)});
      case 7: return chance(4) ? "" : does(CSGangMgrKickingReq{.nPid = rival});
      case 8:
        return does(
            CSSendChatReq{.nSendType = mine ? CHAT_TYPE_UNION : CHAT_TYPE_WORLD, .nChatID = -1, .strText = "Hello"});
      case 9: return does(CSSendChatReq{.nSendType = CHAT_TYPE_USR, .nChatID = rival, .strText = "Hello you"});
      case 10: return does(CSBudLevelUpReq{.nPos = 1 + chance(50)});
      case 11:
        for (auto& work : me.countdowns)
          if (work.kind == Upgrade) return does(CSGangCDAddHelpReq{.nCDID = work.id});
        return "";
      case 12: return does(CSGangCDDoHelpReq{.nCDID = 0});
      case 13: return does(CSTechGongxianReq{.UnitID = 101 + chance(5), .nPos = 1});
      case 14:
      case 15:
        return does(CSTroopOutGiveResReq{.nTargetPos = place, .nCRYSTAL = 1 + chance(5000), .nELEC = chance(5000)});
      case 16:
      case 17: return does(CSTroopGoOutReq{.nTargetPos = place, .nType = TroopOutType_GiveTroop, .stFM = fleet()});
      case 18:
      case 19:
      case 20: {
        // Allies rally against a neighbour, if there is one near, and otherwise the rival is the
        // target.
        auto victims = neighbours();
        int target = mine && mine == him.basic().nGangID && !victims.empty()
                         ? victims[size_t(chance(int(victims.size())))].tile.position()
                         : place;
        return does(CSRallyReq{.nMinuteType = 1 + chance(2), .nTargetPos = target, .stFM = fleet()});
      }
      case 21:
      case 22:
      case 23:
      case 24:
      case 25: {
        // Both commanders pick from the rallies that the first one's client knows, so the second
        // may try one that is not his.
        auto& rallies = battleDataMgr->_rallyContainers;
        if (rallies.empty()) return "";
        auto& [id, rally] = *std::next(rallies.begin(), chance(int(rallies.size())));
        // Three times out of four he joins. Of the remaining quarter, one in four quits, which is
        // 1 in 16, and the other 3 in 16 send back the last unit.
        if (chance(4)) return does(CSRallyAddUnitReq{.nRallyID = id, .stFM = fleet()});
        if (chance(4) == 0) return does(CSRallyQuitReq{.nRallyID = id});
        auto& units = rally.stAttk.vUnit;
        return units.empty() ? "" : does(CSRallyQianfanReq{.nRallyID = id, .nTpID = units.back().nTpID});
      }
      case 26: return does(CSDetectReq{.nTargetPos = place});
      case 27:
      case 28: return does(CSTroopGoOutReq{.nTargetPos = place, .nType = TroopOutType_Player, .stFM = fleet()});
      case 29: return does(CSTroopCallBackReq{.nType = chance(2), .nID = troop});
      case 30:
        return does(CSTroopSpeedToolReq{.nLineID = troop, .nTpID = troop, .nExlID = ofKind(items::MarchSpeedUp)});
      case 31: {
        Tile home(me.basic().nBasePos);
        // Moves by -4 to 4 tiles in each direction, which may also be his own place.
        return does(CSMoveCityReq{.nPos = Tile{home.x + chance(9) - 4, home.y + chance(9) - 4}.position()});
      }
      case 32: return does(CSUseItemReq{.nItemID = ofKind(items::PeaceShield), .nCnt = 1});
      case 33: return does(CSChangeNameReq{.strName = "Rigel" + std::to_string(chance(1000))});
      case 34: return does(CSRepairIconReq{.nIcon = 1 + chance(10)});
      default: change(who, [](Player& player) { dropShield(player); }); return "drops his shield";
    }
  }

  Random _random;
  int other = 0;
};

class Walks : public TwoCommanders, public testing::WithParamInterface<int> {};
// The end of the range is not included, so the seeds are 1 to 6.
INSTANTIATE_TEST_SUITE_P(Seeds, Walks, testing::Range(1, 7));

/// They do at random what players do to each other. Nothing is lost or doubled, and the client knows by what it was
/// told what it would hear if it began anew.
TEST_P(Walks, loseAndDoubleNothing) {
  _random.reseed(unsigned(GetParam()));
  std::vector<std::string> last;
  auto story = [&] {
    std::string all = "seed " + std::to_string(GetParam());
    // Starts twelve entries before the end. The minimum keeps the unsigned difference from
    // wrapping: with 5 entries it starts at 0, with 30 at 18.
    for (size_t i = last.size() - std::min<size_t>(12, last.size()); i < last.size(); i++) all += "\n  " + last[i];
    return all;
  };
  for (int step = 0; step < 400; step++) {
    int64_t ships = shipsOf(pid) + shipsOf(other);
    auto what = act(chance(2) ? pid : other);
    if (!what.empty()) last.push_back(what);
    // An act by itself may only move ships about, so the sum must be equal here. After time has
    // passed it may be lower, since fights destroy ships.
    ASSERT_EQ(shipsOf(pid) + shipsOf(other), ships) << story();
    // Taken after the act, which may itself spend or gain goods. From here on only time passes.
    auto before = goods();
    // A rally against somebody else brings in goods from outside the two, so their sum may rise
    // and is not checked in this step. It has to be asked before time passes, as the rally may be
    // over afterwards.
    bool robsOthers = std::ranges::any_of(std::as_const(*world).own<Rallies>().all,
                                          [this](auto& rally) { return rally.target != pid && rally.target != other; });
    int seconds = chance(3) ? chance(20) : chance(400);
    store.update(seconds);
    pass(seconds);
    auto after = goods();
    last.push_back("  " + std::to_string(seconds) + " s");
    ASSERT_LE(shipsOf(pid) + shipsOf(other), ships) << story();
    for (size_t resource = 0; resource < 4 && !robsOthers; resource++)
      ASSERT_LE(after[resource], before[resource]) << story();
    checkFleets(story());
    // A failed ASSERT within checkFleets leaves only that method, so the walk has to be stopped
    // here.
    if (HasFailure()) return;
    if (step % 10) continue;
    for (int who : {pid, other}) change(who, [](Player& player) { player.basic().nTili = 100; });
    if (int mine = player().basic().nGangID) ask(CSGetGangInfoReq{.nGangID = mine});  // as his client does
    // Both views are written down before enter(), which wipes the client's lists.
    auto heard = knownOfOthers(), heardOfHimself = knownOfHimself();
    enter();
    for (auto& difference : nlohmann::json::diff(heard, knownOfOthers()))
      ADD_FAILURE() << "step " << step << " " << difference << story();
    for (auto& difference : nlohmann::json::diff(heardOfHimself, knownOfHimself()))
      ADD_FAILURE() << "step " << step << " " << difference << story();
    if (HasFailure()) return;
  }
}
