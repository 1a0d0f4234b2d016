/*
 * Fills cell layouts from res/ui/Node with player data and table rows, and reads back what they
 * show. The top bar takes its numbers from the store, so initPlayerData() has to run before
 * fillTopBar(); the item and ship cells get their values as arguments. No screen is opened: the
 * widgets are loaded and checked on their own.
 */
#include "src/app/util/Cells.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "tests/Client.h"

class Cells : public Client {
protected:
  std::shared_ptr<Widget> cell(const std::string& name) { return loadLayout("res/ui/Node/" + name + ".xml"); }
  std::string text(Node& from, const char* path) { return utils::find<Text>(from, path).text(); }
};

TEST_F(Cells, resourcesShowOnceTheyCanBeHad) {
  constexpr int centre = 26;
  SCUserData player;
  player.stData.stResouce.vRes = {{7}, {12345}, {20}, {0}};
  // Has to reach beyond index 26, where the loop sets the level of the centre.
  player.stData.stBuilding.vItem.resize(52);
  Node panel;
  auto& bar = panel.add(cell("property_bar"));
  bar.name = "Panel_property_bar";
  struct {
    int level;
    bool gas, antimatter;
  } cases[] = {{9, false, false}, {10, true, false}, {15, true, true}};
  // Gas appears exactly between levels 9 and 10; antimatter is still hidden at 10 and there at 15.
  for (auto& c : cases) {
    player.stData.stBuilding.vItem[centre].nLevel = c.level;
    store().initPlayerData(player);
    utils::fillTopBar(panel);
    EXPECT_EQ(bar.child("num_gas")->visible, c.gas);
    EXPECT_EQ(bar.child("Image_antimatter")->visible, c.antimatter);
  }
  EXPECT_EQ(text(bar, "num_crystal"), "12.3K");
  EXPECT_EQ(text(bar, "num_antimatter"), "7");
}

TEST_F(Cells, itemsAndShips) {
  auto named = cell("item_named");
  utils::doItemIconWidget(*named, GAME_RESOURCE_TYPE_CRYSTAL);
  EXPECT_EQ(text(*named, "Panel_item/Text_item_id"), "Crystal");
  utils::doItemIconWidget(*named, GAME_RESOURCE_TYPE_CRYSTAL, 3);
  EXPECT_EQ(text(*named, "Panel_item/Text_item_id"), "Crystal +3");

  auto item = cell("item");
  auto& panel = *item->child("Panel_item");
  utils::fillItemWidgets(panel, 11101);
  EXPECT_EQ(text(panel, "Image_volume_num_bg/item_single_num"), "10K");
  utils::fillItemWidgets(panel, 14001);  // holds one
  EXPECT_FALSE(panel.child("Image_volume_num_bg")->visible);

  auto ship = cell("ship");
  auto third = std::ranges::find(tables::ship_ship, 3, &tables::ship_shipRow::ship_tier);
  utils::doShipUI(*ship, *third, 1234);
  EXPECT_EQ(text(*ship, "Text_tier"), "III");
  // Written out in full, whereas the top bar shortens 12345 to 12.3K.
  EXPECT_EQ(text(*ship, "Image_job/Text_num_0"), "1,234");
}
