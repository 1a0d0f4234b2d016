/*
 * Gives the alliance tests two rich players, `pid` and `other`, and helpers that show what the
 * world holds and what was pushed to either of them. A test acts through `ask` or `change`, then
 * reads stored state with `basic` and `ours` or pushed packets with `changesOf` and `textsOf`.
 * `ours` follows the first player's present nGangID, so it belongs after founding or joining.
 */
#pragma once
#include "gen/protocol/alliance.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "tests/server/Play.h"

/// Two players who live next door to the same alliances.
class Allies : public PlayTest<> {
protected:
  Allies() {
    other = another().pid;
    world->isHere = [](int) { return true; };
    // Needs `other` to be set already, because both get the resources.
    for (int who : {pid, other})
      change(who, [](Player& player) {
        for (int resource = 0; resource < 5; resource++) player.gain(resource, 100'000'000);
      });
  }
  const PlayerBasicInfo& basic(int who) const { return player(who).basic(); }
  const Alliance& ours() const { return alliance(*world, basic(pid).nGangID); }
  /// Both in one that the first has founded.
  void foundTogether() {
    ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together", .strDeclare = "Hello"}), Fine);
    ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = basic(pid).nGangID}), Fine);
  }
  /// Whatever change records have told somebody about this type.
  std::vector<ItemChangeItem> changesOf(int who, int type) {
    std::vector<ItemChangeItem> all;
    for (auto& packet : who == pid ? told : othersTold[who])
      if (auto* push = packet.as<SCPlayerInfoChange>()) {
        for (auto& item : push->vItems)
          if (item.nType == type) all.push_back(item);
        // These have no middle value, so 0 fills it; within one packet they come after vItems.
        for (auto& item : push->vOnlines)
          if (item.nType == type) all.push_back({item.nType, 0, item.nChangeTo});
      }
    return all;
  }
  std::vector<std::string> textsOf(int who, int type) {
    std::vector<std::string> all;
    for (auto& packet : who == pid ? told : othersTold[who])
      if (auto* push = packet.as<SCPlayerInfoChange>())
        for (auto& text : push->vStrs)
          if (text.nType == type) all.push_back(text.sChangeTo);
    return all;
  }
  int other = 0;
};
