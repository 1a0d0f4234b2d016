/*
 * Opens toasts, message boxes and waiting layers over a scene, and drives them by taps and by time
 * that play() lets pass. What is open is read from the shared utils::screens(), by number or by
 * the name of the top one. Dialogs are given a moment of play() before they are tapped. Callbacks
 * are bound to the fixture's own Owner.
 */
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Toast.h"
#include "src/app/util/Waiting.h"
#include "tests/Client.h"

class Dialogs : public Client {
protected:
  const Vec2 beside{20, 300};
  size_t shown() { return utils::screens().shown().size(); }
  Owner me;
};

TEST_F(Dialogs, toastsGoByThemselvesAndTakeNoTouch) {
  int touched = 0;
  director->scene()->onTouch({.began = [&](const Touch&) { return ++touched > 0; }});
  utils::toast("one");
  utils::toast("two", {}, NoticeKind::buildTips);
  EXPECT_EQ(shown(), 2u);
  tap(display::centre);
  // The toasts lie over the scene, and the tap must still reach it.
  EXPECT_EQ(touched, 1);
  play(.8f);
  EXPECT_EQ(shown(), 1u);  // the second one stays half a second
  play(1);
  EXPECT_EQ(shown(), 0u);
}

TEST_F(Dialogs, aMessageBoxActsOnItsButtonOnly) {
  int done = 0;
  auto open = [&] { utils::createView<MessageBoxView>("What now?", Callback(&me, [&] { done++; })); };
  open();
  play(.3f);
  tap(beside);
  EXPECT_EQ(done, 0);
  // A tap beside the box closes it without calling back, so it has to be opened anew for the
  // button.
  EXPECT_EQ(shown(), 0u);
  open();
  play(.3f);
  tap(*findByPath(utils::screens().top()->widget(), "Panel_confirmspeedup/Button_upgradenow"));
  EXPECT_EQ(done, 1);
  EXPECT_EQ(shown(), 0u);
}

TEST_F(Dialogs, aRefusalLiesOverTheBoxThatAsked) {
  utils::createView<MessageBoxView>("Begin anew?");
  utils::createView1<ServerErrorView>("Not now");
  EXPECT_EQ(top(), "ServerErrorView");
  play(1.7f);
  EXPECT_EQ(top(), "MessageBoxView");
}

TEST_F(Dialogs, tellsOfALostConnectionOnce) {
  networkManager->hooks.connectionLost();
  networkManager->hooks.connectionLost();
  EXPECT_EQ(shown(), 1u);
  play(.3f);
  tap(beside);
  networkManager->hooks.connectionLost();
  // The tap beside has not closed the notice, and a third report adds no other.
  EXPECT_EQ(shown(), 1u);
}

TEST_F(Dialogs, aDialogGrowsWithItsText) {
  auto height = [&](const std::string& text) {
    utils::createView<CommonConfirmView>(text);
    auto& panel = *findByPath(utils::screens().top()->widget(), "Panel_buy_confirm");
    auto& label = dynamic_cast<Text&>(*findByPath(panel, "Text_use_confirm"));
    // The label must be as high as its text needs; the 1 allows for rounding.
    EXPECT_GE(label.size.y + 1, label.measured().y);
    return panel.size.y;
  };
  EXPECT_GT(height(std::string(600, 'w')), height("Sure?") + 100);
}

TEST_F(Dialogs, spendsOnlyWhatIsThere) {
  auto& credits = playerData().stBasic.nRMB;
  credits = 80;
  int spent = 0;
  auto spend = [&](int price) { utils::costDiamond(price, Callback(&me, [&] { spent++; })); };
  // A price equal to what is there can be paid: 80 of 80 goes through at once, while 81 opens a
  // question.
  spend(80);
  EXPECT_EQ(spent, 1);
  spend(81);
  EXPECT_EQ(spent, 1);
  ASSERT_EQ(top(), "CommonConfirmView");
  play(.3f);
  tap(*findByPath(utils::screens().top()->widget(), "Panel_buy_confirm/Button_confirm"));
  EXPECT_NE(top(), "CommonConfirmView");  // the store
  credits = 100;
  play(3);
  EXPECT_EQ(spent, 1);  // whoever buys credits begins again
}

TEST_F(Dialogs, waitingKeepsTouchesUntilItIsOver) {
  int touched = 0, asked = 0;
  bool over = false;
  director->scene()->onTouch({.began = [&](const Touch&) { return ++touched > 0; }});
  utils::createLoadingLayer([&] { return over; });
  // Dropped while the first one waits: its condition is never asked, as asked shows at the end.
  utils::createLoadingLayer([&] { return ++asked > 0; });  // one at a time
  play(.2f);
  director->replaceScene(std::make_shared<BaseScene>("next"));
  // The new scene needs a handler of its own. The waiting outlives the change of scene, so no
  // touch arrives until over is set.
  director->scene()->onTouch({.began = [&](const Touch&) { return ++touched > 0; }});
  tap(display::centre);
  EXPECT_EQ(touched, 0);
  over = true;
  play(.1f);
  tap(display::centre);
  EXPECT_EQ(touched, 1);
  EXPECT_EQ(asked, 0);
}
