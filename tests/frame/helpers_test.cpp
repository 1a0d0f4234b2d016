/*
 * Holds small helpers to fixed results: countdown texts, splitting, the directives that style a
 * widget, and sound. The first two are plain functions and run without a client; the widget and
 * audio tests run inside the Client fixture.
 */
#include "engine/core/Files.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"
#include "tests/Client.h"

TEST(Helpers, countdowns) {
  struct {
    double seconds;
    // Fractions are cut, not rounded: 3725.9 is 1 h, 2 min and 5.9 s and gives 01:02:05. The day
    // part appears from 86400 on, so 90061 (86400 + 3600 + 60 + 1) gives 1d 01:01:01. Below zero
    // the text stays at zero.
    const char* text;
  } cases[] = {{0, "00:00:00"},        {3725.9, "01:02:05"},   {86399, "23:59:59"},
               {86400, "1d 00:00:00"}, {90061, "1d 01:01:01"}, {-5, "00:00:00"}};
  for (auto& c : cases) EXPECT_EQ(GetTime(c.seconds), c.text);
}

TEST(Helpers, splitsWithoutEmptyPieces) {
  using Pieces = std::vector<std::string>;
  // Each character of the second argument separates by itself: ",*" cuts at a comma and at a star,
  // not just at the two together.
  EXPECT_EQ(split(",a,,b*c,", ",*"), (Pieces{"a", "b", "c"}));
  EXPECT_EQ(split(",,", ","), Pieces{});
  EXPECT_EQ(split("", ","), Pieces{});
}

class Widgets : public Client {};

TEST_F(Widgets, obeyTheirDirectives) {
  Text text;
  utils::doText(text, "s");  // no directive without an @
  EXPECT_EQ(text.style().shadow, Vec2{});
  // The last number of @o_2_3 ends up as the outline's width. A bare @o further down puts back
  // width 1 and black, so nothing of the earlier outline is left over.
  utils::doText(text, "@s@o_2_3@fillwidth");
  EXPECT_NE(text.style().shadow, Vec2{});
  EXPECT_EQ(text.style().outline, 3);
  EXPECT_EQ(text.style().outlineColor, (Color{255, 238, 202}));
  utils::doText(text, "@o");
  EXPECT_EQ(text.style().outline, 1);
  EXPECT_EQ(text.style().outlineColor, colors::black);

  Button button;
  button.size = {100, 40};
  // The factors shrink the area around the button's middle: half of 100 by 40 is 50 by 20, which
  // leaves 25 at the left and 10 at the top.
  utils::doText(button, "@hitR|0.5,0.5");
  EXPECT_EQ(button.hitArea, (Rect{25, 10, 50, 20}));
}

TEST_F(Widgets, soundAtMostOnceAFrame) {
  // The length 46 has to be given because the text holds zero bytes; without it the string would
  // end at the first of them.
  writeFile(data / "sound/ping.wav",
            std::string(
                "RIFF\x26\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\x22\x56\0\0\1\0\x08\0data\2\0\0\0\x80\x80", 46));
  audio::clearTable();
  audio::playSound("sound/ping.wav");
  // No frame passes between the two calls, so the second one is turned down with 0. Music from the
  // same file still starts.
  EXPECT_EQ(audio::playSound("sound/ping.wav"), 0);
  audio::playMusic("sound/ping.wav");
  EXPECT_EQ(audio::musicFileName(), "sound/ping.wav");
  audio::stopMusic();
  EXPECT_EQ(audio::musicFileName(), "");
}
