#pragma once
#include "gen/tables/items_Item.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// Pictures of the client: GALLERY=DIR build/dev/test_kit --gtest_filter='Gallery*'. Without a folder nothing is drawn.
/// The player has everything, in numbers that take room.
class Gallery : public Client {
protected:
  void SetUp() override {
    if (!folder) GTEST_SKIP() << "GALLERY names no folder";
    openWindow();
    auto player = fullBase(20);
    player.stData.stBasic.strName = "Commander Alexandra";
    player.stData.stBasic.nRMB = 12345678;
    player.stData.stResouce.vRes = {{98765432}, {842699}, {12345678}, {1999999}};
    for (auto& item : tables::items_Item)
      player.stItem.vItems.push_back({.nItemID = item.id, .nCnt = 1 + item.id % 250});
    store().initPlayerData(player);
  }
  Node& stage() { return *director->scene(); }
};
