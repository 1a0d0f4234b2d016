// What was bought or logged into outside, on its way to the game server.
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/data/SavedTable.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/account/Screens.h"
#include "tests/Client.h"

class Sdk : public Client {
protected:
  // A client with a store and a social login, played by player 7. `restored` counts how often the
  // store is asked to restore its purchases.
  Sdk() {
    GlobalVar->needGoogleIAP = GlobalVar->needFaceBook = true;
    sdkMgr->billing.restore = [this] { restored++; };
    playerData().stBasic.pid = 7;
  }
  int deliveries() const { return sentOf<CSGooglePlayFahuoReq>(); }
  void login(int pid) { networkManager->receive(SCUserData{.stData = {.stBasic = {.pid = pid}}}); }
  int restored = 0;
};

TEST_F(Sdk, deliversWhatWasPaidUntilTheServerHasIt) {
  // The same receipt twice makes one delivery.
  sdkMgr->onSuccess({"gems", "receipt 1", "signed"});
  sdkMgr->onSuccess({"gems", "receipt 1", "signed"});  // the store tells of it again
  ASSERT_EQ(deliveries(), 1);
  EXPECT_EQ(lastSent<CSGooglePlayFahuoReq>()->INAPP_PURCHASE_DATA, "receipt 1");

  // The answer was lost, and the client started anew.
  auto kept = std::make_unique<SdkMgr>();
  // A second SdkMgr stands for the new start: it knows only what was saved. The hook belonged to
  // the old object and has to be set again.
  kept->initalize();
  sdkMgr = std::move(kept);
  sdkMgr->billing.restore = [this] { restored++; };
  playerData().stBasic.pid = 8;
  login(8);
  EXPECT_EQ(deliveries(), 1);  // another player gets nothing
  reconnect();
  playerData().stBasic.pid = 7;
  login(7);
  // The saved receipt goes out again once the player who paid is back.
  EXPECT_EQ(deliveries(), 2);

  // nOk 0 is a refusal: the player sees the reason and the store is not asked. nOk 2 settles the
  // purchase just as a success would, but without another message, so "later" is still on the
  // screen.
  networkManager->receive(SCGooglePlayFahuoResp{.nOk = 0, .strErr = "later", .productID = "gems"});
  EXPECT_EQ(restored, 0);
  networkManager->receive(SCGooglePlayFahuoResp{.nOk = 2, .productID = "gems"});
  EXPECT_EQ(restored, 1);
  EXPECT_EQ(text("Panel_confirmspeedup/Text_confirmspeedup"), "later") << "he knows";
  // A settled receipt is not delivered again, neither when the store repeats it nor at the next
  // login.
  sdkMgr->onSuccess({"gems", "receipt 1", "signed"});
  login(7);
  EXPECT_EQ(deliveries(), 2);
}

// There is no receipt, so the request carries an empty one, and the answer has no store purchase
// to restore.
TEST_F(Sdk, withoutAStoreAsksTheServerAtOnce) {
  GlobalVar->needGoogleIAP = false;
  sdkMgr->purchase("gems");
  ASSERT_EQ(deliveries(), 1);
  EXPECT_EQ(lastSent<CSGooglePlayFahuoReq>()->INAPP_PURCHASE_DATA, "");
  networkManager->receive(SCGooglePlayFahuoResp{.nOk = 1, .productID = "gems"});
  EXPECT_EQ(restored, 0);
}

TEST_F(Sdk, bindsOnlyWhileTheScreenIsOpen) {
  sdkMgr->social.getUserID = [] { return "me"; };
  sdkMgr->onLogin(true);
  EXPECT_TRUE(sent.empty());
  utils::createView<AccountBinding>(Account::change);
  play(.5f);
  // A layer that comes and goes above the screen must not end the binding.
  utils::screens().pushLayer(std::make_shared<BasicLayer>());  // a fleet has set out
  utils::popLayer();
  // A failed login sends nothing, and the screen still waits for the next one.
  sdkMgr->onLogin(false);
  EXPECT_TRUE(sent.empty());
  sdkMgr->onLogin(true);
  play(.1f);
  ASSERT_TRUE(lastSent<CSBindChannelReq>());
  EXPECT_EQ(lastSent<CSBindChannelReq>()->nType, 2);
  EXPECT_EQ(lastSent<CSBindChannelReq>()->channelID, "me");
  utils::popView(false);
  play(.5f);
  // Closing the screen resets the type, so a login that comes later binds nothing.
  EXPECT_EQ(GlobalVar->bindType, -1);
}

// An existing game (exists 1) without force leads to the warning. Otherwise a notice follows, and
// only type 1 stores the channel. Type 2 with force and an existing game is left out here, because
// it starts the client anew; the end of the test covers it. The last row has to stay last: its
// warning is the one confirmed below, hence nType 2 there.
TEST_F(Sdk, saysHowABindingEnded) {
  struct {
    int type, force, exists;
    const char* screen;
    bool bound;
  } cases[] = {{1, 0, 0, "NoticeLayer", true},  {1, 0, 2, "NoticeLayer", true},  {1, 1, 1, "NoticeLayer", true},
               {1, 0, 1, "WarningView", false}, {2, 1, 0, "NoticeLayer", false}, {2, 0, 0, "NoticeLayer", false},
               {2, 0, 2, "NoticeLayer", false}, {2, 0, 1, "WarningView", false}};
  auto& channel = playerData().stBasic.channelID;
  for (auto& c : cases) {
    SCOPED_TRACE(std::to_string(c.type) + std::to_string(c.force) + std::to_string(c.exists));
    utils::clearViews();
    // Emptied so that a channel bound by one case cannot pass for the result of the next.
    channel.clear();
    networkManager->receive(
        SCBindChannelResp{.nOk = 1, .nType = c.type, .nForce = c.force, .nNotifyExist = c.exists, .channelID = "me"});
    EXPECT_EQ(top(), c.screen);
    EXPECT_EQ(channel, c.bound ? "me" : "");
  }
  // Two games in question: the player says twice which one shall go.
  for (int i = 0; i < 2; i++) {
    // Also checked in the second round: the first confirmation must only bring up the second
    // question.
    EXPECT_TRUE(sent.empty());
    play(.5f);
    tap(*findByPath(utils::screens().top()->widget(), "Panel_confirmspeedup/Button_confirm"));
  }
  ASSERT_TRUE(lastSent<CSBindChannelReq>());
  EXPECT_EQ(lastSent<CSBindChannelReq>()->nForce, 1);
  EXPECT_EQ(lastSent<CSBindChannelReq>()->nType, 2);

  bool goesOn = false;
  // Tied to the present gApp. That it stays silent afterwards shows that this object is gone.
  Callback<> former(gApp.get(), [&] { goesOn = true; });
  networkManager->receive(SCBindChannelResp{.nOk = 1, .nType = 2, .nForce = 1, .nNotifyExist = 1});
  endFrame();
  former();
  EXPECT_FALSE(goesOn);  // all begins anew, for the other account
}

TEST_F(Sdk, tellsTheCrashReporterWhatHandlersThrow) {
  std::vector<std::string> errors;
  // The reporter throws as well. The second message must still reach the listener and the
  // reporter, so neither exception may escape or end the listening.
  sdkMgr->crashError = [&](const std::string& error) {
    errors.push_back(error);
    throw std::runtime_error("the reporter too");
  };
  expected = "threw";
  eventMgr->addEventListener(REFRESH_TASK, sdkMgr.get(), [] { throw std::runtime_error("no such quest"); });
  for (int i = 0; i < 2; i++) eventMgr->sendMessage(REFRESH_TASK);
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_NE(errors[0].find("no such quest"), errors[0].npos);
}
