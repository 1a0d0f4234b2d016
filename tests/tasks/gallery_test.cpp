/*
 * Takes pictures of the screens for quests, bag, daily missions, sign-in, shops and bundles. Each
 * test fills the client's data, directly or by handing networkManager a message as if a server had
 * sent it, then opens the screen and lets time pass before each shot. Data that a screen needs at
 * the start must be there before it is opened, and later messages show how an open screen changes.
 * Values are chosen to bring many states, and very wide numbers, into one picture.
 */
#include "tests/Gallery.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/productid_data.h"
#include "gen/tables/task_task.h"
#include "src/app/data/Offers.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/layers/task/Screens.h"

class TasksGallery : public Gallery {
protected:
  // Takes the picture a second later, when what was just opened or changed has had time to move
  // into place.
  void open(const std::string& name) {
    play(1);
    shot(name);
  }
};

TEST_F(TasksGallery, quests) {
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  std::vector<TaskMgr::Quest> quests;
  std::set<int> types;
  // Takes the first quest of each type, and besides these each row whose id leaves 3 when divided
  // by 40, such as 3, 43 and 83. Those are shown as done with the full value Y, the others at half
  // of it. The very first is the recommended one.
  for (auto& row : tables::task_task)
    if (types.insert(row.Type).second || row.id % 40 == 3)
      quests.push_back({.nCurrentTaskId = row.id,
                        .nTaskStatus = row.id % 40 == 3,
                        .nCurrentValue = row.id % 40 == 3 ? row.Y : row.Y / 2,
                        .nEndValue = row.Y,
                        .nTaskType = quests.empty() ? TaskMgr::recommended : TaskMgr::normal});
  networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {quests}});
  utils::pushLayer<TaskLayer>();
  open("quests");
  tap(at("Panel_recommend/FileNode_task"));
  open("quest");
  tap(at("Panel_topbar/Button_back"));
  // Takes away the recommended quest alone, so that the picture shows what moves into its line.
  // The next message takes them all and leaves the list empty.
  networkManager->receive(SCPlayerGetRewardResp{.delQueue = {{quests[0].nCurrentTaskId}}});
  open("quests_line_done");
  std::vector<int> all;
  for (auto& quest : quests) all.push_back(quest.nCurrentTaskId);
  networkManager->receive(SCPlayerGetRewardResp{.delQueue = {all}});
  open("quests_all_done");
}

TEST_F(TasksGallery, bag) {
  utils::createView1<PackageLayer>();
  open("bag");
  tap(at("ScrollView_item/Panel_row#4/Panel_cell2"));
  open("bag_item");
  tap(at("Panel_lable/Button_shop"));
  tap(at("Panel_shop/Button_res"));
  open("shop");
}

TEST_F(TasksGallery, daily) {
  DailyTask day{.nFlushTime = 40000, .nScore = 190};
  // Ids divisible by 3 are complete, and the others stand at id % 4 quarters: 4 at none, 5 at one,
  // 7 at three. Odd ids have bPlay set, so both kinds appear.
  for (auto& row : tables::dailymission_dailymission)
    day.taskInfo.vTask.push_back({.nExlID = row.id,
                                  .nCur = row.id % 3 ? row.ParamNums * (row.id % 4) / 4 : row.ParamNums,
                                  .nMax = row.ParamNums,
                                  .bPlay = row.id % 2});
  // Gives 2 to the boxes 1 and 2, 1 to 3 and 4, and 0 to the rest, so all three states are in the
  // picture.
  for (int box = 1; box <= 8; box++)
    day.taskRewardInfo.vRewardState.push_back({.nExlID = box, .nState = box < 3 ? 2 : box < 5});
  taskMgr->initDailyData(day);
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  utils::pushLayer<DailyTaskLayer>();
  // The first picture is taken while the score may still be moving, the second a full second
  // later.
  play(.7f);
  shot("daily1");
  open("daily2");
  networkManager->receive(
      SCUseItemResp{.nType = REWARD_TYPE_TASK, .vItems = {{1, 50000}, {104, 300}, {11101, 12345678}}});
  open("daily3");
  play(3);
  tap(at("ScrollView_task/Panel_task#2"));
  open("daily4");
}

TEST_F(TasksGallery, signIn) {
  auto& player = playerData();
  // Days 1 to 4 get the state 2, day 5 gets 1, and the days 6 and 7 get 0.
  for (int day = 1; day <= 7; day++)
    player.stSevenDR.vRewards.push_back({.nId = day, .nState = day < 5 ? 2 : day == 5});
  player.stOnlineRI = {.rewardDes = {.nExlID = 13023, .nCnt = 12345678}};
  utils::createView<DailyRewardLayer>();
  open("sign1");
  networkManager->receive(SCUseItemResp{.nType = REWARD_TYPE_SEVENDAY});
  open("sign2");
  // Clears the first dialog away, or the next would open on top of it.
  utils::clearViews();
  utils::createView<DailyRewardConfirmLayer>();
  open("cargo1");
  networkManager->receive(SCOnlineRewardGetResp{.nOk = 1});
  open("cargo2");
}

TEST_F(TasksGallery, merchant) {
  auto& store = ::store();
  SMShop shop{
      .vSupverItem =
          {{.nID = 1, .nItemID = 11114, .nCnt = 1, .nPrice = 1000, .nBfPrice = 2400, .nResType = 4, .nQuanlity = 5}},
      .nFlushTime = 5000,
      .nFlushCost = 50};
  int item[] = {11101, 12102, 13022, 14001};
  // The second ware has the widest price and the fourth the widest count, to show whether the
  // numbers fit. The others cost 800 times their number. The two kinds of payment alternate, and
  // the quality rises from 2 to 5.
  for (int i = 1; i <= 4; i++)
    shop.vItem.push_back({.nID = i,
                          .nItemID = item[i - 1],
                          .nCnt = i == 4 ? 12345678 : i,
                          .nPrice = i == 2 ? 99999999 : 800 * i,
                          .nBfPrice = 12345678,
                          .nResType = i % 2 ? 4 : 1,
                          .nQuanlity = i + 1});
  store.offers->stSmShop = shop;
  networkManager->receive(SCFlushSMShop{.stShop = shop});
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  utils::pushLayer<SmShopLayer>();
  open("merchant1");
  tap(at("Panel_slot3/Button_buy"));
  open("merchant2");
  tap(at("Panel_buyconfirm/Button_buy"));
  networkManager->receive(SCSMShopBuyResp{.nOk = 1});
  // The braces copy the second ware before the list is overwritten. It then takes the id 3, so the
  // shop that comes back holds this one ware only.
  shop.vItem = {shop.vItem[1]};
  shop.vItem[0].nID = 3;
  networkManager->receive(SCFlushSMShop{.stShop = shop});
  open("merchant3");
  play(2);
  tap(at("Panel_refresh/Button_info"));
  open("merchant4");
}

TEST_F(TasksGallery, store) {
  auto& store = ::store();
  // Products without idis go to the single offers, of which only number 3 is marked as bought. The
  // others are packages, with time left and three to buy.
  for (auto& row : tables::productid_data)
    if (row.idis.empty()) store.offers->itemRmbList[row.id] = {.nExlID = row.id, .nBuyed = row.id == 3};
    else store.offers->pkgRmbList[row.id] = {.nExlID = row.id, .nLeftTime = 5000, .nCanBuyCnt = 3};
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  utils::pushLayer<EarnCreditLayer>();
  open("store1");
  // The cast to a reference throws if the widget is no Pages, so a changed layout ends the test
  // here.
  dynamic_cast<Pages&>(at("PageView")).turnTo(5, .2f);
  open("store2");
  // A large sum with only four boxes opened leaves further boxes to open, and the message below
  // opens number 6.
  playerData().stBasic.nBuyDiamondSum = 1200000;
  playerData().stBasic.nMulativePurchaseBoxOpened = 4;
  utils::pushLayer<CMulativePurchaseLayer>();
  open("rewards1");
  networkManager->receive(SCMulativePurchaseBoxOpenResp{.nBoxID = 6});
  play(.7f);
  open("rewards2");
}

TEST_F(TasksGallery, bundle) {
  for (int product : {100, 104}) {
    // The offer has to be in the store before its view is made, as the view is given the product's
    // number only.
    store().offers->pkgRmbList[product] = {.nExlID = product, .nLeftTime = 5000, .nCanBuyCnt = 3};
    utils::createView1<ProductPopupView>(product);
    open("bundle" + std::to_string(product));
    utils::clearViews();
  }
}
