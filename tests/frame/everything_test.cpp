// Whatever is built must open with nothing to show, and leave nothing behind.
#include "src/app/Events.h"
#include "tests/Client.h"

class EveryScreen : public Client {
protected:
  void openAll() {
    for (auto& [name, open] : allScreens<BasicLayer>()) {
      SCOPED_TRACE(name);
      utils::screens().createView(open());
      play(.5f);
      utils::clearViews();
      utils::clearLayer();
      play(.1f);
    }
  }
};

TEST_F(EveryScreen, opensWithNothing) { openAll(); }

/// As after a download that went wrong and can be read all the same.
TEST_F(EveryScreen, bearsLayoutsWithoutTheirWidgets) {
  expected = "ui: ";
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
      auto screen = utils::screens().cachedView(name);
      if (!screen) screen = open();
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
    EXPECT_EQ(director->counts().nodes, before.nodes);
    EXPECT_EQ(director->counts().listeners, before.listeners);
    EXPECT_EQ(eventMgr->listeners(), heard);
    if (HasFailure()) return;
  }
}
