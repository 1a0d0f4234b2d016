#pragma once
#include <map>
#include <set>

#include "engine/core/Core.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "src/app/Services.h"

/// The fights that concern the player or the alliance: attacks under way, rallies, and reinforcements in the player's
/// base.
class BattleDataMgr : public Owner {
public:
  BattleDataMgr();
  std::map<int, BattleIngItem> _containers;  // by _id
  std::map<int, BattleIngRallyItem> _rallyContainers;
  std::map<int, ReinforcementInfoItem> _reinfoceList;  // by troop

  bool isBeAttacking() const;
  const BattleIngRallyItem* rally(int id) const;          // null when it is over
  const BattleIngRallyItem* rallyWith(int troop) const;   // that has set out; null when that fleet flies alone
  std::vector<BattleIngItem> getBeAttackingData() const;  // all against the player; a rally is one attack
  struct Guests {
    int total = 0;
    std::map<int, int> ships;  // by type
  };
  Guests getTotalReinfoceList() const;

  int unseen() const;  // attacks and rallies that the alliance's list has not shown yet
  void markSeen();

  void getBattleHistory(int skip, int count) const;
  void cancelRally(int id) const;
  void GuideAttack(bool on);  // the tour stages an attack on the player

private:
  void initData(const SCBatIngListResp&);
  void rallyChange(const PushRallyCellChange&);
  void change(const ItemChangeItem&);
  bool isMe(int pid) const;
  bool isAgainstMe(const BattleIngRallyItem&) const;
  std::set<int> _seenAttacks, _seenRallies;
};
