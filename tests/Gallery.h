#pragma once
#include <cstdlib>

#include "engine/draw/Armature.h"
#include "engine/draw/Window.h"
#include "tests/Client.h"

/// Pictures of the client: GALLERY=DIR build/dev/test_kit --gtest_filter='Gallery*'. Without a folder nothing is drawn.
/// The player has everything, in numbers that take room.
class Gallery : public Client {
protected:
  void SetUp() override {
    if (!folder) GTEST_SKIP() << "GALLERY names no folder";
    pictures::index();
    armatures::index();
    SCUserData player;
    auto& all = player.stData;
    all.stBasic = {.country = "US", .strName = "Commander Alexandra", .nIconID = 1, .pid = 1, .nBasePos = 4560789, .nRMB = 12345678, .nFP = 98765432,
                   .nTili = 80, .nTiliMax = 100, .nTimeStamp = int32_t(clock.unixTime()), .nTroopOutNum = 3};
    all.stResouce.vRes = {{98765432}, {842699}, {12345678}, {1999999}};
    all.stLevelup.vItem = {{.nValue = 400, .nMax = 1000, .nLevel = 27}, {.nMax = 1}};
    all.stBuilding.vItem.resize(52);
    for (auto& building : all.stBuilding.vItem) building.nLevel = 20;
    for (auto& item : tables::items_Item) player.stItem.vItems.push_back({.nItemID = item.id, .nCnt = 1 + item.id % 250});
    globalManager->playerinfoMgr->initPlayerData(player);
  }
  void shot(const std::string& name) {
    window->frame();
    EXPECT_TRUE(window->save(std::filesystem::path(folder) / (name + ".png")));
  }
  Node& stage() { return *director->scene(); }

  const char* const folder = std::getenv("GALLERY");
  std::unique_ptr<Window> window = folder ? std::make_unique<Window>(WindowOptions{.headless = true}) : nullptr;
};
