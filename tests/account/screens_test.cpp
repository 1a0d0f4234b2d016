// The settings, and what they ask of the server.
#include "src/app/layers/account/Screens.h"
#include "engine/core/Files.h"
#include "gen/protocol/session.h"
#include "src/app/data/SavedTable.h"
#include "src/app/data/UpdateMgr.h"
#include "src/app/GlobalVar.h"
#include "tests/Gallery.h"

class AccountScreens : public Client {
protected:
  // Waits first, so that a screen opened by the previous step has settled, and looks the widget up
  // anew in whatever screen is on top. A missing widget ends only this helper; the calling test
  // goes on.
  void press(const std::string& path) {
    play(.5f);
    auto* widget = findByPath(utils::screens().top()->widget(), path);
    ASSERT_TRUE(widget) << path;
    tap(*widget);
  }
};

TEST_F(AccountScreens, aRatingIsAskedForOnce) {
  utils::createView1<RatingView>();
  play(.6f);
  auto& close = *findByPath(utils::screens().top()->widget(), "Panel_info/Panel_info/Button_close");
  // Worked out before the first tap, since closing may take the button away. No frame runs between
  // the two taps, so the second one comes while the view is still closing; it must not send
  // another request.
  Vec2 at = close.toWorld(close.size * .5f);
  director->tap(at);
  director->tap(at);
  play(1);
  EXPECT_EQ(sent.size(), 1u);
  EXPECT_EQ(player().nRate, 1);
  EXPECT_EQ(top(), "");
}

TEST_F(AccountScreens, theFlagChangesWhenTheServerSaysSo) {
  utils::screens().createLayer(std::make_shared<BasicLayer>());
  utils::createView<SettingAll>();
  press("Panel_setting/Button_flag");
  ASSERT_EQ(top(), "SettingNationFlag");
  press("Panel_flag/ScrollView/Panel_row#2/Panel_flag_1");
  press("Panel_confirmspeedup/Button_upgradenow");
  ASSERT_TRUE(lastSent<CSSetCountryReq>());
  auto wanted = lastSent<CSSetCountryReq>()->country;
  // Confirming only sends the request. The player's country stays as it was until the response
  // arrives.
  EXPECT_NE(player().country, wanted);
  networkManager->receive(SCSetCountryResp{.country = wanted});
  EXPECT_EQ(player().country, wanted);
  press("Panel_topbar/Button_back");
  EXPECT_EQ(top(), "SettingAll");
}

TEST_F(AccountScreens, theChoiceOfServersClosesByATapBesideItsButtons) {
  store().serverList.vItem = {{.ID = 1, .sName = "Andromeda"}};
  // Three heights at the same x, all clear of the buttons. The view is opened anew for each,
  // because the tap before has closed it.
  for (Vec2 at : {Vec2{320, 100}, {320, 830}, {320, 400}}) {
    utils::createView<AccountServerSelection>();
    play(.5f);
    tap(at);
    EXPECT_EQ(top(), "") << at.y;
  }
}

TEST_F(AccountScreens, theAccountPageFollowsABinding) {
  utils::createView<AccountSetting>();
  play(.5f);
  // The reference is kept across the response, so the page has to change this widget in place;
  // rebuilding the page would leave the reference dangling.
  auto& unbound =
      *findByPath(utils::screens().top()->widget(), "Panel_commanderinfo/Panel_facebook/Panel_input/Text_unbound");
  EXPECT_TRUE(unbound.visible);
  networkManager->receive(SCBindChannelResp{.nOk = 1, .nType = 1, .channelID = "me"});
  EXPECT_FALSE(unbound.visible);
}

TEST_F(AccountScreens, theServersStayOpenAfterADoubleTap) {
  utils::createView<AccountSetting>();
  play(1);
  auto& begin = *findByPath(utils::screens().top()->widget(), "Panel_bottom/Button_newgame");
  // The point is kept because after the first tap another screen is on top, where the button's
  // path no longer leads anywhere. The second tap lands on that new screen and must not close it,
  // as a tap beside its buttons would.
  Vec2 at = begin.toWorld(begin.size * .5f);
  for (int taps = 0; taps < 2; taps++) {
    director->tap(at);
    play(.3f);
    EXPECT_EQ(top(), "AccountServerSelection");
  }
}

TEST_F(AccountScreens, aNewBuildForgetsOldDownloads) {
  // Three kinds of leftovers: unpacked data, an archive fetched in part, and a folder of an
  // unfinished update.
  for (auto* old : {"res/bin/old.csv", "0.5.0.98_0.5.0.99.zip.part", "update.new/res/bin/old.csv"})
    writeFile(data / old, "x");
  GameData->version = "0.5.0.99";
  GameData->save();
  device().platform = "android";
  device().build = "7";
  // Two starts, so that the second also runs with the build number already noted.
  for (int i = 0; i < 2; i++) restart(), endFrame();
  for (auto* old : {"res", "0.5.0.98_0.5.0.99.zip.part", "update.new"})
    EXPECT_FALSE(std::filesystem::exists(data / old)) << old;
  EXPECT_EQ(GameData->apkVersionCode, 7);
  EXPECT_EQ(GameData->version, GlobalVar->Version);
  // Build 7 is known by now, so data that comes later outlives the next start.
  writeFile(data / "res/bin/new.csv", "x");
  restart(), endFrame();
  EXPECT_TRUE(std::filesystem::exists(data / "res/bin/new.csv"));
}

TEST_F(AccountScreens, aNewVersionForgetsWhatAnOlderOneDownloaded) {
  // Puts data of the given version in place and tells whether forgetOutdated() removed it. The
  // purge makes files() read the new client.json and not one remembered from the call before.
  auto forgets = [&](const std::string& version) {
    writeFile(data / "res/client.json", R"({"version": ")" + version + R"("})");
    files().purge();
    UpdateMgr::forgetOutdated();
    return !std::filesystem::exists(data / "res");
  };
  // Only older data goes. The client's own version and a newer one stay.
  EXPECT_TRUE(forgets("0.5.0.9"));
  EXPECT_FALSE(forgets(GlobalVar->Version));
  EXPECT_FALSE(forgets("0.5.0.1000"));
}

class AccountGallery : public Gallery {};
TEST_F(AccountGallery, screens) {
  // The local name hides the function, hence the `::`.
  auto& store = ::store();
  for (int id = 1; id <= 9; id++)
    store.serverList.vItem.push_back({.ID = id, .sName = "Andromeda Frontier [" + std::to_string(id * 111) + "]"});
  store.serverList.nMyID = 3;
  // Draws one screen by itself: older views are cleared first, and a second passes so that it has
  // finished opening. The type travels in a type_identity argument, because a lambda's template
  // parameter cannot be named in a plain call.
  auto picture = [&]<class T>(std::type_identity<T>, auto... args) {
    utils::clearViews();
    utils::createView<T>(args...);
    play(1);
    shot(ScreenOf<T>::name);
  };
  picture(std::type_identity<SettingAll>());
  picture(std::type_identity<AccountSetting>());
  picture(std::type_identity<AccountBinding>(), Account::bind);
  picture(std::type_identity<AccountServerSelection>());
  picture(std::type_identity<WarningView>(), std::string());
  picture(std::type_identity<SettingNationFlag>());
  picture(std::type_identity<RatingView>());
}
