#pragma once
#include <map>
#include <vector>

#include "gen/protocol/player.h"
#include "src/app/Services.h"

/// How many of each piece of equipment the commander has.
class EquipMgr : public Owner {
public:
  void clear() { _containers.clear(); }
  void initData(const std::vector<itemData>& items) {
    for (auto& item : items) _containers[item.nItemID] = item.nCnt;
  }
  int count(int id) const {
    auto found = _containers.find(id);
    return found == _containers.end() ? 0 : found->second;
  }

private:
  std::map<int, int> _containers;
};
