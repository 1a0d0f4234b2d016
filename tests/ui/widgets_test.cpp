/*
 * Puts widgets on a stage from inline markup, sends touches, wheel turns and passing time to them,
 * and compares what their callbacks noted, or where their nodes stand, with fixed numbers. The
 * markup names each widget, and at() finds it again by that name. Heights count upwards, so the
 * top of a list is its highest y, and a list at its top has an inner area pushed down to a
 * negative y. Where a test has several steps, std::exchange often empties the notes, so that the
 * next step is judged alone.
 */
#include "tests/ui/Stage.h"

// The inner area is 600 high in a view of 200, so it rests at y -400 when the list is at its top.
// "go" at 500 then shows at 100 to 200 and "cell" at 400 shows at 0 to 100, which is where the
// touches below aim.
TEST_F(Stage, buttonsInAListGiveTheFingerToIt) {
  auto& screen = show(R"(<Scroll name="list" box="0 0 200 200" inner="200 600">
      <Button name="go" box="0 500 200 100"/><Panel name="cell" touch="1" pass="1" box="0 400 200 100"/></Scroll>)");
  auto& list = at<Scroll>(screen, "list");
  std::string heard;
  for (auto* name : {"go", "cell"}) {
    auto& w = at(screen, std::string("list/") + name);
    w.onRelease = [&heard, name] { heard += std::string(name) + "! "; };
    w.onPhase = [&heard, name](TouchPhase phase, const Touch&) {
      // The phase is the index into the four signs, so this leans on the order of TouchPhase: "("
      // for the first, ")" for an end and "x" for a touch that was taken away. Moves are left out,
      // as their number depends on how a swipe is divided.
      if (phase != TouchPhase::moved) heard += std::string(name) + "(~)x"[int(phase)] + " ";
    };
  }
  director->tap({100, 150});
  EXPECT_EQ(std::exchange(heard, {}), "go( go) go! ");
  EXPECT_EQ(list.inner().pos.y, -400);  // at the top
  // Forty points are a drag: the list takes the finger over, the button hears "x" in place of ")",
  // and no release follows.
  swipe({100, 150}, {100, 190});
  EXPECT_EQ(std::exchange(heard, {}), "go( gox ");
  EXPECT_GT(list.inner().pos.y, -400);
  list.stop();
  // scrollTo counts in percent from the top, so 0 brings the inner area back to -400 and "cell"
  // under the next swipe.
  list.scrollTo({0, 0});
  swipe({100, 50}, {100, 80});  // a cell that passes touches on hears them to the end, but it was no tap
  EXPECT_EQ(std::exchange(heard, {}), "cell( cell) ");
  EXPECT_GT(list.inner().pos.y, -400);
}

/// A thumb rolls by a millimetre or more, which is 10 points and more on a phone.
TEST_F(Stage, rowsHearAThumbThatSlips) {
  auto& screen = show(R"(<Scroll name="list" box="0 0 200 200" inner="200 600">
      <Button name="go" box="0 500 200 100"/></Scroll>)");
  int taps = 0;
  at(screen, "list/go").onRelease = [&] { taps++; };
  // Slips of 14 points up, down and sideways still count as taps, while the 30 points below are a
  // drag. The limit has to stay between the two.
  for (Vec2 by : {Vec2{0, 14}, Vec2{0, -14}, Vec2{14, 0}}) swipe({100, 150}, Vec2{100, 150} + by);
  EXPECT_EQ(taps, 3);
  swipe({100, 150}, {100, 180});
  EXPECT_EQ(taps, 3);
}

TEST_F(Stage, greyAndTouchableAreTwoThings) {
  auto& go = at(show(R"(<Button name="go" grey="1" size="100 100"/>)"), "go");
  int taps = 0;
  go.onRelease = [&] { taps++; };
  director->tap({320, 568});
  // The one tap that counts was made while the button was grey: grey doesn't stop touches, but
  // touchable = false does.
  go.grey = false;
  go.touchable = false;
  director->tap({320, 568});
  EXPECT_EQ(taps, 1);
}

TEST_F(Stage, panelsHearLikeAnyNode) {
  auto& panel = at(show(R"(<Panel name="map"/>)"), "map");
  std::string heard;
  panel.onTouches({.began = [&](auto&) { heard += "all "; }});
  director->tap({320, 568});
  // The second tap adds "one " without another "all ", so a handler set by onTouch hears in place
  // of the one that onTouches set before.
  panel.onTouch({.began = [&](auto&) {
    heard += "one ";
    return true;
  }});
  director->tap({320, 568});
  EXPECT_EQ(heard, "all one ");
}

TEST_F(Stage, pressedButtonsReturnToTheirSize) {
  auto& go = at(show(R"(<Button name="go" scale="2" size="100 100"/>)"), "go");
  director->touchBegan(1, {320, 568});
  play(.2f);
  EXPECT_GT(go.scale.x, 2);
  director->touchEnded(1, {320, 568});
  // A press that took the present scale for the button's own would leave it a little larger each
  // time. Taken off the stage in the middle of this, it must be back at exactly 2.
  director->touchBegan(1, {320, 568});  // again, while it still shrinks
  go.remove(false);
  EXPECT_EQ(go.scale, (Vec2{2, 2}));
}

TEST_F(Stage, scrollTellsOfItsEdges) {
  auto& list = at<Scroll>(show(R"(<Scroll name="list" box="0 0 200 200" inner="200 400"/>)"), "list");
  std::vector<ScrollEvent> heard;
  list.onScroll = [&](ScrollEvent e) {
    // Plain scrolling events come as often as the list moves, so they are left out and the order
    // of the others can be compared.
    if (e != ScrollEvent::scrolling) heard.push_back(e);
  };
  swipe({100, 150}, {100, 50});  // pulled against the top
  play(1);
  EXPECT_EQ(std::exchange(heard, {}), (std::vector{ScrollEvent::toTop, ScrollEvent::bounceTop, ScrollEvent::settled}));
  // The inner area is 400 high in a view of 200, so y runs from -200 at the top to 0 at the
  // bottom.
  EXPECT_EQ(list.inner().pos.y, -200);
  swipe({100, 10}, {100, 190}, 3);  // a quick one runs on to the bottom
  play(2);
  ASSERT_FALSE(heard.empty());
  EXPECT_EQ(heard.front(), ScrollEvent::toBottom);
  EXPECT_NEAR(list.percent().y, 100, .1f);
  heard.clear();
  list.scrollTo({0, 50}, .2f);
  play(.5f);
  // Half of the 200 points of room, counted from the top: -200 + 100 = -100.
  EXPECT_NEAR(list.inner().pos.y, -100, .1f);
  EXPECT_EQ(std::exchange(heard, {}), std::vector{ScrollEvent::settled});  // moved by code: no person reached an edge
  // The wheel is turned by a person, so this time the edge is told of, unlike after scrollTo.
  director->wheel({100, 100}, -2);
  play(.5f);
  EXPECT_EQ(heard, (std::vector{ScrollEvent::settled, ScrollEvent::toBottom}));
}

TEST_F(Stage, listsMakeOnlyTheRowsInView) {
  auto& list = at<List>(
      show(
          R"(<List name="list" box="0 0 200 200" gap="10"><Panel name="row" size="200 40"><Text name="n"/></Panel></List>)"),
      "list");
  int filled = 0;
  auto fill = [&](Widget& row, size_t i) {
    at<Text>(row, "n").setText(std::to_string(i));
    filled++;
  };
  list.setRows(10000, fill);
  // A row and its gap take 50 points, so rows 0 to 3 fill the view of 200 and the other 9996
  // aren't made.
  EXPECT_EQ(filled, 4);
  // The last row has no gap after it, hence the 10 less.
  EXPECT_EQ(list.inner().size.y, 10000 * 50 - 10);
  // "row#2" is the second row, with index 1: 200 - 40 - 10 - 40 = 110.
  EXPECT_EQ(at(list, "row#2").worldBox().y, 110);
  list.scrollToRow(5000);
  EXPECT_EQ(at<Text>(list, "row/n").text(), "5000");
  // Rows of 50 points can show in a view of 200 as five at most, with the first and the last cut.
  EXPECT_LE(list.inner().children().size(), 5u);
  list.setRows(2, fill, [](size_t i) { return i ? 100.f : 20.f; });  // shorter than the view: from its top
  EXPECT_EQ(at(list, "row#2").worldBox().y, 200 - 20 - 10 - 100);
  // The filler replaces the rows while the outer setRows is still at work. The outer call has to
  // notice this and stop, or its own rows would stand beside the single new one.
  list.setRows(5, [&](Widget&, size_t i) {
    if (i == 1) list.setRows(1, fill);
  });  // out of date while it is filled
  EXPECT_EQ(list.inner().children().size(), 1u);
}

/// Older letters arrive while the list still springs back from its end.
TEST_F(Stage, listsThatGrowStayWhereTheyAreRead) {
  auto& list =
      at<List>(show(R"(<List name="list" box="0 0 200 200"><Panel name="row" size="200 40"/></List>)"), "list");
  auto fill = [](Widget& row, size_t i) { row.data = std::to_string(i); };
  list.setRows(10, fill);
  list.scrollTo({0, 100});
  // Pulls the list beyond its end, so that the rows below arrive in the middle of the spring's way
  // back.
  swipe({100, 50}, {100, 190});
  play(.05f);
  list.setRows(30, fill);
  play(1);
  // Ten rows of 40 points leave 5 to 9 in view at the end. Row 5 stays topmost, at 200 - 40 = 160,
  // though twenty rows have come after the last one.
  EXPECT_EQ(at(list, "row").data, "5");
  EXPECT_EQ(at(list, "row").worldBox().y, 160);
}

TEST_F(Stage, listsThatShrinkToTheirRowsStayFull) {
  auto& list = at<List>(
      show(R"(<List name="list" box="0 0 200 900" anchor="0 0" gap="10"><Panel name="row" size="200 40"/></List>)"),
      "list");
  list.setRows(3, [](Widget&, size_t) {});
  // Three rows and two gaps take 3 * 40 + 2 * 10 = 140 points, exactly the new height. There is no
  // room to scroll, so the first row must come back to 140 - 40 = 100 after the swipe.
  list.resize({200, 140});
  swipe({100, 20}, {100, 130}, 20);
  play(.5f);
  EXPECT_EQ(at(list, "row").worldBox().y, 100);
}

TEST_F(Stage, longDragsOutliveTheRowTheyBeganOn) {
  auto& list =
      at<List>(show(R"(<List name="list" box="0 0 200 200"><Button name="row" size="200 40"/></List>)"), "list");
  list.setRows(100, [](Widget&, size_t) {});
  // The touched row has left the view after 40 points, but the drag goes on for 810. The room is
  // 100 * 40 - 200 = 3800 points, so 15 percent are 570, far more than a drag that ended with its
  // row could reach.
  swipe({100, 190}, {100, 1000}, 20);
  EXPECT_GT(list.percent().y, 15);
}

TEST_F(Stage, pagesTurnBySwipes) {
  auto& pages = at<Pages>(
      show(R"(<Pages name="p" box="0 0 200 100"><Panel name="a"/><Panel name="b"/><Panel name="c"/></Pages>)"), "p");
  std::vector<size_t> turned;
  pages.onPage = [&](size_t page) { turned.push_back(page); };
  swipe({150, 50}, {50, 50});
  play(.5f);
  EXPECT_EQ(pages.inner().pos.x, -200);
  // On a page 200 points wide, 59 points spring back to page 1 and 61 turn to page 2, so the limit
  // lies at about 60.
  for (auto [way, page] : {std::pair{59.f, 1u}, {61.f, 2u}}) {
    swipe({150, 50}, {150 - way, 50}, 2);
    play(.5f);
    EXPECT_EQ(pages.page(), page);
  }
  swipe({150, 50}, {50, 50});  // there is no further one
  play(.5f);
  EXPECT_EQ(pages.inner().pos.x, -400);
  // Neither the swipe that sprang back nor the one beyond the last page is told of.
  EXPECT_EQ(turned, (std::vector<size_t>{1, 2}));
}

TEST_F(Stage, slidersAndChecksTellOnlyOfTouches) {
  auto& screen = show(R"(<Slider name="s" box="100 100 200 20"/><CheckBox name="c" box="0 0 50 50"/>)");
  auto& slider = at<Slider>(screen, "s");
  auto& check = at<CheckBox>(screen, "c");
  std::vector<float> heard;
  slider.onChange = [&](float percent) { heard.push_back(percent); };
  check.onChange = [&](bool on) { heard.push_back(on ? 1 : 0); };
  slider.setPercent(10);
  swipe({120, 110}, {250, 110}, 1);
  swipe({120, 110}, {120, 400}, 1);  // up or down belongs to a list around it
  director->tap({25, 25});
  // The finger ends at (250 - 100) / 200 = 75 percent, and the 1 is the box being checked. The 10
  // set by code and the swipe upwards leave nothing here.
  EXPECT_EQ(heard, (std::vector<float>{75, 1}));
}

TEST_F(Stage, picturesFitIntoTheSizeOfTheLayout) {
  auto& screen =
      show(R"(<Image name="icon" image="res_crystal.png" size="50 50"/><Image name="free" image="res_crystal.png"/>)");
  for (auto* name : {"icon", "free"}) at<Image>(screen, name).setFrame("btn_round_blue.png");
  EXPECT_EQ(at(screen, "icon").size, (Vec2{50, 50}));
  EXPECT_EQ(at(screen, "free").size, at<Image>(screen, "free").frameSize());
}

TEST_F(Stage, aNumberKeepsItsUnit) {
  auto lines = [](std::string_view text) {
    TextStyle style{.size = 20};
    // The 5 points to spare let the text up to "3" fit into a line, but no further word.
    float narrow = measureText("Training Speed-Up 3", style).x + 5, line = measureText("x", style).y;
    style.width = narrow;
    return std::lround(measureText(text, style).y / line);
  };
  EXPECT_EQ(lines("Training Speed-Up 3 h"), 2);
  // "Training Speed-Up 3" fills the first line, unless it has to wait for what it measures.
  EXPECT_EQ(lines("Training Speed-Up 3 Training Speed-Up"), 2);
  // With "3" kept beside "min", the first line ends early and the rest needs two more. Broken at
  // any space, the text would fit into two lines.
  EXPECT_EQ(lines("Training Speed-Up 3 min Training Speed-"), 3);
}

TEST_F(Stage, centredLinesLeaveNoWordAlone) {
  TextStyle style{.size = 20, .align = Align::centre};
  auto width = [&](const char* text) { return measureText(text, style).x; };
  float room = width("two three five and nine") + 2;
  auto widest = [&](const char* text) {
    auto narrow = style;
    narrow.width = room;
    return measureText(text, narrow).x;
  };
  // Filled greedily, the first line would take all up to "nine" and leave "more" alone. The widest
  // line is "two three five" if "and nine" moves down to it.
  EXPECT_NEAR(widest("two three five and nine more"), width("two three five"), 4);
  EXPECT_NEAR(widest("incomprehensibilities two"), width("incomprehensibilities"), 4);  // no word is cut for it
}

TEST_F(Stage, paintedNumbersStandInPoints) {
  Label level("17", {.font = "battle/font/building_lv.fnt"});  // painted at two pixels a point, 20 points high
  EXPECT_NEAR(level.measured().y, 24, 2);
}
