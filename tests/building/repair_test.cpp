/*
 * Fills the fleets with injured ships, opens the repair layer and checks the numbers it proposes
 * and the requests it sends. The proposal depends on the resources at the moment of opening, so
 * tests that change them beforehand open the layer again. Both the ordinary repair and the
 * immediate one for diamonds are covered.
 */
#include "gen/protocol/buildings.h"
#include "gen/protocol/changes.h"
#include "gen/tables/ship_ship.h"
#include "src/app/data/Fleets.h"
#include "src/app/layers/building/Screens.h"
#include "tests/Base.h"

class Repair : public Base {
protected:
  Repair() {
    for (auto [ship, hurt] : {std::pair{90000001, 30}, {90000002, 80}})
      store.fleets->nForceData[ship] = {.nExlID = ship, .nAlive = 5, .nInjured = hurt};
  }
  void open() {
    utils::clearViews();
    utils::createView1<BuildingRepairLayer>(28);
    play(.2f);
  }
  // Reads the number in each row's input field, in the order of the rows.
  std::vector<std::string> chosen() {
    std::vector<std::string> counts;
    for (auto& row : at<Scroll>("ScrollView_fleet").inner().children())
      counts.push_back(dynamic_cast<Edit&>(*findByPath(*row, "Panel_input/TextField_num")).text());
    return counts;
  }
};

TEST_F(Repair, beginsWithWhatTheResourcesPayFor) {
  open();
  EXPECT_EQ(chosen(), (std::vector<std::string>{"80", "30"}));  // the larger class first
  int each = tables::ship_ship.find(90000002)->elec_recost;
  // The cost counts in thousandths, so this pays for ten ships of the first row and leaves nothing
  // for the second.
  playerData().stResouce.vRes[GAME_RESOURCE_TYPE_ELEC] = {10 * each / 1000};
  open();
  EXPECT_EQ(chosen(), (std::vector<std::string>{"10", "0"}));
  // Selecting all goes beyond what can be paid; the repair button must then send nothing.
  tap("Panel_bottom/Button_selectall");
  tap("Panel_bottom/Button_repair");
  EXPECT_TRUE(sent.empty()) << "that is more than there is";
}

TEST_F(Repair, sendsTheRowsThatWereChosen) {
  open();
  auto& field = at<Edit>("ScrollView_fleet/Panel_fleet/Panel_input/TextField_num");
  field.setText("0");
  // The text is set directly, so the end of typing has to be reported by hand. The row at zero is
  // left out of the request, and the 30 of the other remain.
  field.onEnd();
  tap("Panel_bottom/Button_repair");
  auto* request = lastSent<CSRepairReq>();
  ASSERT_TRUE(request);
  ASSERT_EQ(request->stInfo.vShip.size(), 1u);
  EXPECT_EQ(request->stInfo.vShip[0].nCnt, 30);
}

TEST_F(Repair, takesThePriceThatItShowsForTheShipsThatItNamed) {
  open();
  tap("Panel_bottom/Button_repairnow");
  auto price = text("Panel_buy_confirm/Button_confirm/num_gold");
  // Without this resource the price has to change while the confirmation is open.
  change({{Online_ResItem_ELEC, 0}});
  play(.1f);
  EXPECT_NE(text("Panel_buy_confirm/Button_confirm/num_gold"), price);
  // A third class is injured meanwhile. It must not slip into the request, which keeps the two
  // ships that were named.
  networkManager->receive(SCPlayerInfoChange{.vForce = {{90000003, FORCE_CHANGE_INJURYED, 4}}});
  play(1.1f);
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(lastSent<CSRepairDirectReq>());
  EXPECT_EQ(lastSent<CSRepairDirectReq>()->stInfo.vShip.size(), 2u);
}

TEST_F(Repair, pictures) {
  open();
  picture("repair");
  store.fleets->nForceData.clear();
  open();
  picture("repair-none");
}
