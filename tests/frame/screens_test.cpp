// How screens open, cover one another, and close.
#include "src/app/Events.h"
#include "tests/Client.h"

// The types listed after a screen's name are the ones createView, pushLayer and makeScreen are
// given for it. KeptView gets them back as ScreenOf<KeptView>::Args.
SCREEN(PageView, std::string /*name*/);
SCREEN(PopupView, std::string /*name*/);
SCREEN(ToastView);
SCREEN(KeptView, int);

namespace {
// The screens write here in the order things happen. It outlives a test, so the fixture empties
// it. The count below is not reset: it comes out right if each test's screens are destroyed along
// with it.
std::vector<std::string> happened;
int alive = 0;
}  // namespace

class PageView : public BasicLayer {
public:
  explicit PageView(std::string n) {
    name = n;
    alive++;
    // The timer and the listener belong to the screen, which is how the tests see whether a
    // covered page still runs.
    every(1, [this] { happened.push_back(name + " ticks"); });
    listen(REFRESH_TASK, [this] { happened.push_back(name + " hears"); });
  }
  ~PageView() override { alive--; }
  // popFlag tells a return to a page from its first opening.
  void onEnter() override { happened.push_back(name + (popFlag ? " is back" : " enters")); }
};
OPENS(PageView);

class PopupView : public BasicLayer {
public:
  explicit PopupView(std::string n) {
    name = n;
    alive++;
    // Two separate signals: this one comes when a screen above has closed itself, callback when a
    // touch reaches the popup.
    refreshCallback = [this] { happened.push_back(name + " is on top"); };
    callback = [this] { happened.push_back(name + " touched"); };
  }
  ~PopupView() override { alive--; }
};
OPENS(PopupView);

// Stands for a message above everything else: a high order, and touches pass through it to what
// lies below.
class ToastView : public BasicLayer {
public:
  ToastView() {
    layerOrder = 1000;
    swallowTouch = false;
    noScaleAnim = true;
  }
};
OPENS(ToastView);

class KeptView : public BasicLayer {
public:
  // A cached screen is opened again as the same object. Its constructor does not run then, so
  // replaceInit has to bring in the new arguments; any_cast throws if they are not exactly of the
  // type Args.
  explicit KeptView(int n) : shown(n) { cached = true; }
  void replaceInit(const std::any& args) override { std::tie(shown) = std::any_cast<ScreenOf<KeptView>::Args>(args); }
  int shown;
};
OPENS(KeptView);

class Screens : public Client {
protected:
  // Each test starts with one full page at the bottom. The log is emptied afterwards, so "base
  // enters" is in no test's way.
  Screens() {
    utils::screens().createLayer(utils::makeScreen<PageView>("base"));
    happened.clear();
  }
  // Names from the bottom to the top, separated by commas.
  std::string shown() {
    std::string names;
    for (auto* screen : utils::screens().shown()) names += (names.empty() ? "" : ", ") + screen->name;
    return names;
  }
};

TEST_F(Screens, popupsGoAndComeBackWithTheirLayer) {
  utils::createView<PopupView>("hers");
  utils::createView<ToastView>();
  utils::pushLayer<PageView>("shop");
  EXPECT_EQ(shown(), "shop");
  utils::popLayer();
  EXPECT_EQ(shown(), "base, hers");  // the toast is gone for good
}

TEST_F(Screens, popupsOfALayerFarBelowDoNotComeBack) {
  utils::createView<PopupView>("of base");
  utils::pushLayer<PageView>("shop");
  utils::createView<PopupView>("of shop");
  utils::pushLayer<PageView>("item");
  // Popups are kept for the layer directly below the top one. Once "item" covers "shop", the popup
  // of "base" is two layers down and is destroyed; the short play gives that time to happen.
  play(.1f);
  EXPECT_EQ(alive, 4);  // three pages and the shop's popup
  utils::popLayer();
  EXPECT_EQ(shown(), "shop, of shop");
  // With its popup closed, the shop is left, and "base" comes back without the popup it once had.
  utils::popView(false);
  utils::popLayer();
  EXPECT_EQ(shown(), "base");
  utils::popLayer();  // nothing lies below
  EXPECT_EQ(shown(), "base");
}

TEST_F(Screens, whatIsCoveredSleeps) {
  // Uses up .6 of the page's first second. The three seconds under the shop must not count; .5
  // more after the return make 1.1 and the tick is due. A timer begun anew would still be silent
  // then.
  play(.6f);
  utils::pushLayer<PageView>("shop");
  play(3);
  eventMgr->sendMessage(REFRESH_TASK);
  EXPECT_EQ(std::ranges::count(happened, "base ticks"), 0);
  EXPECT_EQ(std::ranges::count(happened, "base hears"), 0);
  EXPECT_EQ(std::ranges::count(happened, "shop hears"), 1);
  utils::popLayer();
  EXPECT_EQ(happened.back(), "base is back");
  play(.5f);  // its second goes on where it stopped
  EXPECT_EQ(happened.back(), "base ticks");
}

TEST_F(Screens, returnsToALayerPastThoseBetween) {
  utils::pushLayer<KeptView>(1);  // any screen can be a full one
  utils::pushLayer<PageView>("item");
  // A search that fails returns false and leaves the screens as they are.
  EXPECT_FALSE(utils::gotoLayer<PopupView>());
  EXPECT_EQ(shown(), "item");
  // The top screen is a PageView too and yet "base" is found, so the search starts below the top.
  // The kept layer in between is dropped.
  EXPECT_TRUE(utils::gotoLayer<PageView>());
  EXPECT_EQ(shown(), "base");
}

TEST_F(Screens, tellsThePopupBelowThatItIsOnTop) {
  utils::createView<PopupView>("first");
  utils::createView<PopupView>("second");
  utils::popView();
  EXPECT_TRUE(happened.empty());  // closed from outside: nobody is told
  utils::createView<PopupView>("third");
  // A screen that closes itself lets the one below know, unlike popView above.
  utils::screens().top()->close();
  EXPECT_EQ(happened, std::vector<std::string>{"first is on top"});
}

/// One that asks the server when it is on top again may be refused, and the refusal is a toast.
TEST_F(Screens, tellsNobodyThatAToastHasGone) {
  utils::createView<PopupView>("below");
  utils::createView<PopupView>("above");
  // Taken before the toast opens, because top() gives the toast from then on.
  auto& above = *utils::screens().top();
  utils::createView<ToastView>();
  auto& toast = *utils::screens().top();
  // The popup below is told although the toast still lies over it: a toast doesn't count as the
  // top here. For the same reason nothing is added when the toast itself goes.
  above.close();
  EXPECT_EQ(happened, std::vector<std::string>{"below is on top"});
  toast.close();
  EXPECT_EQ(happened.size(), 1u);
}

TEST_F(Screens, closesOnceHoweverOftenItIsAsked) {
  utils::createView<PopupView>("asked");
  play(.3f);
  auto* popup = utils::screens().top();
  popup->close(true);
  // The first call has begun the shrinking; the second must neither cut it short nor close
  // anything else.
  popup->close();
  play(.1f);
  EXPECT_TRUE(popup->seen());          // it shrinks for a fifth of a second
  utils::pushLayer<PageView>("shop");  // which ends that at once
  play(.05f);
  // Left are "base" and "shop". A popup that was closing is not kept for the way back.
  EXPECT_EQ(alive, 2);
}

TEST_F(Screens, opensACachedPopupAgain) {
  utils::createView<KeptView>(1);
  auto* first = dynamic_cast<KeptView*>(utils::screens().top());
  utils::createView<PopupView>("over it");
  // The object already open further down is raised above "over it" and given the new number; no
  // second one is made.
  utils::createView<KeptView>(2);
  EXPECT_EQ(utils::screens().top(), first);
  EXPECT_EQ(first->shown, 2);
  first->close(true);
  play(.1f);
  // Opening has to call off the shrinking. If that went on, the popup would be gone or too small
  // after the second played below.
  utils::createView<KeptView>(3);  // while it still shrinks
  play(1);
  EXPECT_EQ(utils::screens().top(), first);
  EXPECT_EQ(first->widget().scale, (Vec2{1, 1}));
  first->close();
  play(.1f);
  EXPECT_EQ(top(), "PopupView");
}

TEST_F(Screens, touchesReachWhatTheScreenLetsThrough) {
  utils::createView<PopupView>("below");
  // Sent in the same frame as the opening, so it touches nothing.
  director->tap(display::centre);  // before it has been seen
  EXPECT_EQ(happened, std::vector<std::string>{});
  utils::createView<ToastView>();
  tap(display::centre);
  EXPECT_EQ(std::ranges::count(happened, "below touched"), 1);
  // createView1 overrides the toast's swallowTouch: the same screen that let a tap through a
  // moment ago now stops it.
  utils::createView1<ToastView>();  // as such it always blocks
  tap(display::centre);
  EXPECT_EQ(std::ranges::count(happened, "below touched"), 1);
}

TEST_F(Screens, theSecondTapDoesNothingInWhatTheFirstHasOpened) {
  auto* base = utils::screens().layer();
  void (*openings[])() = {[] { utils::createView<PopupView>("new"); }, [] { utils::createView1<PopupView>("new"); },
                          [] { utils::pushLayer<PopupView>("new"); }};
  for (auto open : openings) {
    auto taps = [](Vec2 at) {
      happened.clear();
      director->tap(at);
      return std::ranges::count(happened, "new touched");
    };
    base->callback = open;
    // The popup opens under this tap. Half a second later a tap 20 points off each way is taken
    // for its echo and dropped, while one 100 points away counts. At .8 s the near one counts as
    // well.
    director->tap({300, 500});
    play(.5f);
    EXPECT_EQ(taps({320, 480}), 0);
    EXPECT_EQ(taps({300, 600}), 1);  // whoever knows the way goes on at once
    play(.3f);
    EXPECT_EQ(taps({320, 480}), 1);
    utils::screens().top()->close();
    play(.1f);

    // Opened without a tap there is no place to compare with, so at .5 s a tap is dropped wherever
    // it lands, and at .8 s it counts.
    open();  // by itself: it has to be seen first
    play(.5f);
    EXPECT_EQ(taps({300, 600}), 0);
    play(.3f);
    EXPECT_EQ(taps({300, 600}), 1);
    utils::screens().top()->close();
    play(.1f);
  }
}

TEST_F(Screens, twoFingersOpenOneOfTwo) {
  for (float x : {100.f, 400.f}) {
    auto& button = utils::screens().layer()->make<Button>(1);
    button.size = {80, 80}, button.pos = {x, 500};
    button.touchable = true;
    button.onRelease = [x] { utils::createView<PopupView>(std::to_string(int(x))); };
  }
  // Both fingers are down before either lifts. The first release opens its popup, and the second
  // button, now covered, must not open another.
  director->touchBegan(1, {100, 500});
  director->touchBegan(2, {400, 500});
  director->touchEnded(1, {100, 500});
  director->touchEnded(2, {400, 500});
  EXPECT_EQ(shown(), "base, 100");
}

TEST_F(Screens, aTapTooManyOnTheWayBackOpensNothing) {
  Vec2 back{40, 1080};
  int opened = 0;
  utils::screens().layer()->callback = [&] { opened++; };
  for (bool full : {false, true}) {
    if (full) utils::pushLayer<PopupView>("new");
    else utils::createView1<PopupView>("new");
    utils::screens().top()->callback = [] { utils::screens().top()->close(); };
    play(.6f);
    // Closes the screen from the spot of a back button. The page below ignores a tap on that same
    // spot .4 s later and takes it after .7 s.
    director->tap(back);
    play(.4f);
    director->tap(back);
    EXPECT_EQ(opened, 0);
    play(.3f);
    director->tap(back);
    // Reads the count and sets it back to 0 for the round with a full screen.
    EXPECT_EQ(std::exchange(opened, 0), 1);
  }
}

TEST_F(Screens, aFullScreenOverABareSceneCanBeLeft) {
  // This scene has no layer at its bottom, so the last page can be popped and nothing remains. In
  // the tests with "base", popLayer stops there.
  director->replaceScene(std::make_shared<BaseScene>("bare"));
  utils::pushLayer<PageView>("page");
  utils::pushLayer<PageView>("next");
  utils::popLayer();
  EXPECT_EQ(shown(), "page");
  EXPECT_FALSE(utils::gotoLayer<KeptView>());
  utils::popLayer();
  EXPECT_EQ(shown(), "");
}

TEST_F(Screens, aNewSceneGetsThePopupsAtOnce) {
  auto next = std::make_shared<BaseScene>("next");
  utils::createView<PopupView>("early");
  // Making a scene is enough for new popups to go to it, before the fade has even begun. They must
  // still be there when it ends.
  EXPECT_EQ(next->screens.shown().size(), 1u);
  director->fadeTo(next, .6f, colors::black);
  play(1);
  EXPECT_EQ(shown(), "early");
}

TEST_F(Screens, swipes) {
  struct Pager : BasicLayer {
    Pager() { needSimpleGesture(); }
    // Decides where a swipe may begin. From a height of 50 it is refused, and not one of the other
    // methods is called, not even moveEnd.
    bool isCanTouchByPos(const Touch& touch) override { return touch.at.y > 100; }
    void moveLeft() override { told += "left "; }
    void moveRight() override { told += "right "; }
    void moveUp() override { told += "up "; }
    void moveDown() override { told += "down "; }
    void moveRighting(float points) override { told += std::to_string(int(points)) + " "; }
    void moveCancel() override { told += "cancel "; }
    void moveEnd() override { told += "end "; }
    std::string told;
  };
  auto& pager = director->scene()->add(std::make_shared<Pager>(), 500);
  auto swipe = [&](Vec2 from, Vec2 by) {
    pager.told.clear();
    director->touchBegan(1, from);
    // The whole way is covered in a single move, so moveRighting reports at most once.
    director->touchMoved({{1, from + by}});
    director->touchEnded(1, from + by);
    return pager.told;
  };
  struct Case {
    // To the right the first 10 points are not reported: 101 gives 91. More than 100 turns the
    // page, exactly 100 is cancelled. Up and down need more than 30. With 110 right and 70 down
    // the vertical wins, and neither points nor a cancel are told.
    Vec2 by;
    const char* told;
  } cases[] = {
      {{0, 0}, "end "},         {{101, 0}, "91 right end "}, {{100, 0}, "90 cancel "},
      {{-101, 0}, "left end "}, {{-60, 0}, "cancel "},       {{0, 31}, "down end "},
      {{0, -31}, "up end "},    {{0, 30}, "end "},           {{110, 70}, "down end "},
  };
  for (auto& c : cases) EXPECT_EQ(swipe({300, 500}, c.by), c.told) << c.by.x << "," << c.by.y;
  EXPECT_EQ(swipe({300, 50}, {200, 0}), "");
}
