/*
 * Loads small pieces of markup through show() and checks what becomes of them: boxes, styles,
 * warnings, paths, pins and clones. The markup is written to a file and read by the real loader,
 * so line numbers and includes behave as they do for layouts on disk. The stage is 640 by 1136,
 * and y grows upwards.
 */
#include "tests/ui/Stage.h"

TEST_F(Stage, placesWidgets) {
  struct Case {
    const char* element;
    Rect box;
  };
  // Boxes are left, bottom, width and height. Without a place the panel is centred: (640 - 100) /
  // 2 = 270 and (1136 - 40) / 2 = 548. "at" sets the middle unless there is an anchor, so 60 40
  // gives 10 20, and with the anchor 0 1, the top left corner, 60 0. The bar of the last two cases
  // starts at 1136 - 92 = 1044, but a size on the element itself drops the style's placing
  // altogether.
  for (auto& [element, box] : std::vector<Case>{
           {R"(<Panel name="a" size="100 40"/>)", {270, 548, 100, 40}},
           {R"(<Panel name="a" at="60 40" size="100 40"/>)", {10, 20, 100, 40}},
           {R"(<Panel name="a" at="60 40" size="100 40" anchor="0 1"/>)", {60, 0, 100, 40}},
           {R"(<Panel name="a" box="10 20 30 40"/>)", {10, 20, 30, 40}},
           {R"(<Panel name="a"/>)", {0, 0, 640, 1136}},
           {R"(<Panel name="a" style="topbar"/>)", {0, 1044, 640, 92}},
           {R"(<Panel name="a" style="topbar" size="100 40"/>)", {270, 548, 100, 40}},
       })
    EXPECT_EQ(at(show(element), "a").box(), box) << element;
}

TEST_F(Stage, takesFromStylesWhatAnElementDoesNotSay) {
  file(
      "ui/theme.xml",
      R"(<Theme><Style name="quiet" font="text 18" color="#8FB0D8" opacity="100"/><Style name="loud" base="quiet" font="strong 30"/></Theme>)");
  // The nearest word wins: opacity comes from the element, the font from "loud", and the colour
  // from "quiet", on which "loud" is based. In this raw string \n is two characters, which the
  // loader turns into a line break.
  auto& text = at<Text>(show(R"(<Text name="a" style="loud" opacity="50" text="Go\nnow"/>)"), "a");
  EXPECT_EQ(text.style().font + " " + std::to_string(int(text.style().size)), "strong 30");
  EXPECT_EQ(text.style().color, (Color{0x8F, 0xB0, 0xD8}));
  EXPECT_EQ(text.opacity, 50);
  EXPECT_EQ(text.text(), "Go\nnow");
}

TEST_F(Stage, centresATextWithThePictureItIsJoinedTo) {
  auto& button = at(show(R"(<Panel name="a" size="200 50"><Image name="gem" at="20 25" size="30 30"/>)"
                         R"(<Text name="price" joined="1" align="left" box="0 0 150 50" text="5"/></Panel>)"),
                    "a");
  auto& price = at<Text>(button, "price");
  for (auto* text : {"5", "12,500"}) {
    price.setText(text);
    // Picture and text are centred as one group, 30 for the gem, a gap of 4 and the text. A text
    // 16 wide makes 50, so the gem would start at (200 - 50) / 2 = 75 and the text at 109.
    float left = at(button, "gem").box().x, right = price.box().x + price.measured().x;
    EXPECT_NEAR(left, 200 - right, .1f) << text;
    EXPECT_NEAR(price.box().x, left + 34, .1f) << text;
  }
}

TEST_F(Stage, saysWhatIsWrongWithFileAndLine) {
  struct Case {
    const char *inside, *warning;
  };
  for (auto& [inside, warning] : std::vector<Case>{
           {"<Knob/>", "ui: screen.xml:2: there is no element Knob\n"},
           {"<Panel\n wide=\"3\"/>", "ui: screen.xml:2: Panel has no attribute wide\n"},
           {"\n<Panel style=\"shiny\"/>", "ui: screen.xml:3: the theme has no style shiny\n"},
           {"<Panel box=\"1 2 3\"/>", "ui: screen.xml:2: box=\"1 2 3\" should be 4 numbers\n"},
           {"<Panel color=\"red\"/>", "ui: screen.xml:2: color=\"red\" should be a colour like #RRGGBB\n"},
           {"<Timeline name=\"t\"><Key node=\"a/b\" at=\"0 1\" opacity=\"0\"/></Timeline>",
            "ui: screen.xml:2: there is no a/b\n"},
           {"<Include file=\"screen.xml\"/>", "ui: screen.xml:2: screen.xml would hold itself\n"},
           {"<Include file=\"none.xml\"/>", "ui: none.xml is missing\n"},
           {"<Panel>", "ui: screen.xml:3: Start-end tags mismatch\n"},
       }) {
    show(inside);
    // expected() empties the warnings as well; any left at the end would fail the test in the
    // fixture's destructor.
    EXPECT_EQ(expected(), warning);
    show(inside);  // once is enough
    EXPECT_EQ(expected(), "");
  }
}

TEST_F(Stage, findsByPath) {
  file("item.xml", R"(<Layout size="80 80"><Text name="num"/></Layout>)");
  auto& screen = show(
      R"(<Scroll name="list" box="0 0 200 100"><Panel name="row"/><Panel name="row"><Include name="item two" file="item.xml"/></Panel></Scroll>)");
  // Each part names a direct child of the one before, which is why "row" alone isn't found. "#2"
  // counts among children of the same name, and what a Scroll holds is reached without naming its
  // inner panel.
  EXPECT_TRUE(findByPath(screen, "list/row#2/item two/num"));
  EXPECT_FALSE(findByPath(screen, "list/row#3"));
  EXPECT_FALSE(findByPath(screen, "row"));
}

TEST_F(Stage, childrenFollowTheirPins) {
  struct Case {
    const char* pin;
    Rect box;
  };
  // The panel doubles from 100 by 50 to 200 by 100. The child has 10 free at the left and bottom,
  // 70 at the right and 20 at the top, and a pin keeps that distance. Pinned right and top it goes
  // to 200 - 70 - 20 = 110 and 100 - 20 - 20 = 60; pinned to opposite sides it stretches to 120 by
  // 70.
  for (auto& [pin, box] : std::vector<Case>{
           {"left bottom", {10, 10, 20, 20}},
           {"right top", {110, 60, 20, 20}},
           {"left right top bottom", {10, 10, 120, 70}},
           {"", {30, 30, 20, 20}},  // the middle goes from 20 to 40
       }) {
    auto& screen = show("<Panel name=\"p\" size=\"100 50\"><Panel name=\"a\" box=\"10 10 20 20\" pin=\"" +
                        std::string(pin) + "\"/></Panel>");
    at(screen, "p").resize({200, 100});
    EXPECT_EQ(at(screen, "p/a").box(), box) << pin;
  }
}

TEST_F(Stage, clonesWithAllBelowAndWithoutCallbacks) {
  auto& screen = show(
      R"(<Panel name="row" data="7" size="100 40"><Button name="go" text="GO" z="3" size="50 30"/><Scroll name="s" inner="90 300" size="90 20"><Text name="t" text="x"/></Scroll></Panel>)");
  at<Button>(screen, "row/go").onRelease = [] { ADD_FAILURE(); };
  auto twin = at(screen, "row").clone();
  // The original goes first, so that the tap in the middle of the stage can only meet the twin's
  // button. Had the clone kept the callback, it would fail the test until a new one is set.
  at(screen, "row").remove();
  screen.add(twin);
  EXPECT_EQ(twin->data, "7");
  EXPECT_EQ(at<Text>(*twin, "s/t").text(), "x");
  EXPECT_EQ(at(*twin, "go").z(), 3);
  EXPECT_EQ(twin->children().size(), 2u);
  bool tapped = false;
  at(*twin, "go").onRelease = [&] { tapped = true; };
  director->tap({320, 568});
  EXPECT_TRUE(tapped);
}
