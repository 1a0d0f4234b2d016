/*
 * Runs timelines by stepping the director and looks at the values, events and callbacks in
 * between. Keys give their times in seconds, and a callback given to play() is called when the
 * timeline has ended.
 */
#include "tests/ui/Stage.h"

TEST_F(Stage, timelinesRunValues) {
  auto& screen = show(R"(<Panel name="a" at="100 100" size="10 10"/>
    <Timeline name="in" seconds="1">
      <Key node="a" at="0.5 1" opacity="0 200"/>
      <Key node="a" at="0 1" scale="0 2"/>
      <Key node="a" at="0.5 1" pos="200 100"/>
      <Key node="a" at="0 1" rotation="90"/>
    </Timeline>
    <Timeline name="out"><Key node="a" at="0 0.2" move="0 0 -40 0"/></Timeline>
    <Timeline name="back"><Key node="a" at="0 0.2" move="-40 0 0 0"/></Timeline>)");
  auto& a = at(screen, "a");
  screen.play("in", [&] { screen.data = "done"; });
  EXPECT_EQ(a.opacity, 0);  // from the start, though it fades in later
  EXPECT_EQ(a.scale, (Vec2{0, 0}));
  // Three quarters through, the keys that began at 0.5 are half done, giving opacity 100 and x
  // 150, while the scale has run from the start and is at 1.5.
  play(.75f);
  EXPECT_NEAR(a.opacity, 100, 1);
  EXPECT_NEAR(a.scale.x, 1.5f, .01f);
  EXPECT_NEAR(a.pos.x, 150, .5f);
  EXPECT_TRUE(screen.playing("in"));
  play(.3f);
  EXPECT_EQ(screen.data, "done");
  EXPECT_FALSE(screen.playing("in"));
  EXPECT_EQ(a.pos, (Vec2{200, 100}));

  for (int i = 0; i < 2; i++) {  // there and back leaves it where it was, whatever else has moved it
    screen.play("out");
    play(.1f);
    // "move" adds only its own change to whatever the position is: 200 + 5 - 40 = 165, and 205
    // after the way back. The second round starts there and ends at 210.
    a.pos.x += 5;
    play(.2f);
    EXPECT_NEAR(a.pos.x, 165 + 5 * i, .01f);
    screen.play("back");
    play(.3f);
    EXPECT_NEAR(a.pos.x, 205 + 5 * i, .01f);
  }
}

TEST_F(Stage, timelinesTellOfEvents) {
  file("other.xml",
       R"(<Layout><Timeline name="theirs" seconds="0.5"><Event at="0" name="begin"/></Timeline></Layout>)");
  auto& screen = show(
      R"(<Timeline name="clock" seconds="1"><Event at="1" name="second" value="3"/><Event at="0.5" name="half"/></Timeline>)");
  std::string heard;
  screen.onFrameEvent = [&](const std::string& name, const std::string& value) { heard += name + value + " "; };
  screen.loop("clock");
  screen.borrowTimelines("other.xml");
  screen.play("theirs");
  play(1.6f);
  // 1.6 seconds cover one round of the clock and the half of the next; "begin" comes from the
  // borrowed timeline at its time 0.
  EXPECT_EQ(heard, "begin half second3 half ");
  // The timeline is stopped from inside its own event, while it is being run.
  screen.onFrameEvent = [&](auto&, auto&) { screen.stopTimeline("clock"); };
  play(3);
  EXPECT_FALSE(screen.playing("clock"));

  screen.play("clock");
  screen.pauseTimeline("clock");
  play(2);
  EXPECT_TRUE(screen.playing("clock"));
  bool ended = false;
  screen.play("none", [&] { ended = true; });  // whoever waits for it must go on
  play(.1f);
  EXPECT_TRUE(ended);
  EXPECT_EQ(expected(), "ui: '' has no timeline none\n");
}
