// Whatever is built must open with nothing to show, and leave nothing behind.
#include "src/app/Events.h"
#include "src/app/util/Toast.h"
#include "src/app/util/Waiting.h"
#include "tests/Client.h"

// Opens the listed layers one after the other, gives each half a second, lets look() examine it,
// and clears everything before the next. SCOPED_TRACE puts the screen's name on whatever fails.
class EveryScreen : public Client {
protected:
  void openAll(const std::function<void()>& look = [] {}) {
    for (auto& [name, open] : allScreens<BasicLayer>()) {
      SCOPED_TRACE(name);
      utils::screens().createView(open());
      play(.5f);
      look();
      utils::clearViews();
      utils::clearLayer();
      play(.1f);
    }
  }
};

TEST_F(EveryScreen, opensWithNothing) { openAll(); }

/// A dialog's title lies on its upper edge.
static void findTitles(const Node& node, std::vector<Rect>& found) {
  for (auto& part : node.children()) {
    // A part counts as a title when it is seen, is at least 400 by 60, and sits exactly at its
    // parent's height. Boxes are kept in world coordinates, so that parts of different screens can
    // be compared.
    if (part->seen() && part->size.x >= 400 && part->size.y >= 60 && part->pos.y == node.size.y)
      found.push_back(part->worldBox());
    findTitles(*part, found);
  }
}

TEST_F(EveryScreen, showsItsTitleBesideAToast) {
  size_t seen = 0;
  // Gathers the titles of all open screens first, then holds every toast's panel against them.
  auto look = [&](const std::string& when) {
    std::vector<Rect> titles;
    play(.5f);
    for (auto* screen : utils::screens().shown()) findTitles(screen->widget(), titles);
    for (auto* screen : utils::screens().shown()) {
      if (className(typeid(*screen)) != "NoticeLayer") continue;
      for (auto& title : titles)
        EXPECT_FALSE(title.meets(findByPath(screen->widget(), "Panel_item")->worldBox())) << when;
    }
    seen += titles.size();
  };
  for (auto& [name, open] : allScreens<BasicLayer>()) {
    SCOPED_TRACE(name);
    // Both orders are tried: a toast that the screen finds there, and one that comes while the
    // screen is open.
    utils::toast("A word");
    utils::screens().createView(open());
    look("that was there before");
    utils::toast("A word");
    look("that came later");
    utils::clearViews();
    utils::clearLayer();
    play(.1f);
  }
  // If titles were no longer recognised, nothing would be compared and the test would pass; this
  // count prevents that.
  EXPECT_GT(seen, 80u);
}

// Depth first, and only an exact match that can be seen counts; null when there is none.
static const Text* findText(const Node& node, std::string_view words) {
  if (auto* text = dynamic_cast<const Text*>(&node); text && text->seen() && text->text() == words) return text;
  for (auto& part : node.children())
    if (auto* text = findText(*part, words)) return text;
  return nullptr;
}

TEST_F(EveryScreen, closesWhereItSaysSo) {
  int said = 0;
  openAll([&] {
    auto* screen = utils::screens().top();
    auto* words = screen ? findText(screen->widget(), "Tap to close") : nullptr;
    if (!words) return;
    said++;
    // The name is kept from before the tap, since the screen may be gone after it.
    auto name = top();
    // A waiting layer keeps touches to itself, so the tap would not reach the words below.
    utils::popLoadingLayer();  // nobody answers here
    tap(*words);
    play(.5f);
    EXPECT_NE(top(), name);
  });
  EXPECT_GT(said, 5);
}

/// As after a download that went wrong and can be read all the same.
TEST_F(EveryScreen, bearsLayoutsWithoutTheirWidgets) {
  expected = "ui: ";
  // An empty layout can be read but has none of the widgets that screens look for. The theme is no
  // layout and stays whole. purge() follows, so that the new files are noticed.
  for (auto& layout : files().list("res/ui", ".xml"))
    if (!layout.ends_with("theme.xml")) writeFile(data / layout, "<Layout size=\"640 1136\"/>");
  files().purge();
  openAll();
  for (auto& [name, open] : allScreens<BaseScene>()) {
    if (name == "emptyScene") continue;  // it leads to the next one, and here is none
    SCOPED_TRACE(name);
    director->replaceScene(open());
    play(1);
  }
}

TEST_F(Client, aHundredOpeningsLeaveNothingBehind) {
  for (auto& [name, open] : allScreens<BasicLayer>()) {
    SCOPED_TRACE(name);
    Director::Counts before{};
    size_t heard = 0;
    for (int round = 0; round < 100; round++) {
      // A screen that is kept for reuse is taken from the cache, as opening a new one each round
      // would not be how it is used.
      auto screen = utils::screens().cachedView(name);
      if (!screen) screen = open();
      // Both lines must come before the move below, which leaves screen empty. The weak pointer
      // then tells whether a screen that is not cached has really been destroyed.
      std::weak_ptr<BasicLayer> gone = screen;
      bool kept = screen->cached;
      utils::screens().createView(std::move(screen));
      play(.05f);
      utils::clearViews();
      play(.05f);
      EXPECT_TRUE(kept || gone.expired());
      auto now = director->counts();
      if (round == 1) before = now, heard = eventMgr->listeners();  // the first one may make what all share
    }
    // Compared with the second round, so 98 more openings may not add a single node or listener.
    EXPECT_EQ(director->counts().nodes, before.nodes);
    EXPECT_EQ(director->counts().listeners, before.listeners);
    EXPECT_EQ(eventMgr->listeners(), heard);
    // Stops at the first screen that fails, as what it left would spoil the counts of the next.
    if (HasFailure()) return;
  }
}
