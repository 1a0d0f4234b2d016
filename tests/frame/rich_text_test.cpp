/*
 * Feeds markup to a rich text 200 wide and reads back the labels and pictures it has laid out. The
 * helper words joins them into one string and checks on the way that each part lies within the
 * text's bounds. The tests cover which tags count, how lines wrap and are measured, and what
 * happens to filled-in names and to nonsense.
 */
#include "src/framework/RichText.h"
#include "tests/Client.h"

class Rich : public Client {
protected:
  // The width of 200 sets where lines wrap. The height starts at 0 and has to grow with the text,
  // as words compares each part's lower edge with it.
  RichText text{{}, {200, 0}};
  /// Its words from left to right, a "/" before each line but the first.
  std::string words() {
    std::string all;
    float y = text.children().empty() ? 0 : text.children()[0]->pos.y;
    for (auto& part : text.children()) {
      // A new height means a new line, so an empty line between two others adds no "/" of its own:
      // "five\n\nsix" reads "/five|/six|".
      if (part->pos.y != y) all += "/", y = part->pos.y;
      auto* label = dynamic_cast<Label*>(part.get());
      all += (label ? label->text() : "picture") + "|";
      EXPECT_GE(part->pos.x, -.1f);
      EXPECT_LE(part->pos.x + part->size.x, 200.1f);
      EXPECT_GE(part->pos.y, -.1f);
      EXPECT_LE(part->pos.y + part->size.y, text.size.y + .1f);
    }
    return all;
  }
};

TEST_F(Rich, readsItsMarkup) {
  struct {
    // An unknown tag such as <b>, or a colour without "=", is shown as written. A known form with
    // useless values vanishes, as does a closing tag with nothing to close. Blanks inside a tag
    // don't matter.
    const char *markup, *shown;
  } cases[] = {
      {"", ""},
      {"one <color=255,0,0,255>two</color> three", "one|two|three|"},
      {"a > b <c", "a|>|b|<c|"},  // no tag closes
      {"<3 you", "<3|you|"},
      {"<b>bold</b>", "<b>|bold|"},
      {"a<color>b</color></color>", "a|<color>|b|"},
      {"<color=x>a</color><=>", "a|"},
      {"< color = 1,2,3,4 >a</ color>", "a|"},
      {"<img=ic_clock.png>at", "picture|at|"},
      {"first\nsecond", "first|/second|"},
      {"one two\nthree four\nfive\n\nsix", "one|two|/three|four|/five|/six|"},
      {"%s and %d", "%s|and|%d|"},
      {"words that need more than one line", "words|that|need|/more|than|one|line|"},
  };
  for (auto& c : cases) {
    text.setString(c.markup);
    EXPECT_EQ(words(), c.shown) << c.markup;
  }
}

TEST_F(Rich, leavesTwoBlanksBehindEachWord) {
  for (auto* markup : {"one two three", "one <color=255,0,0,255>two</color> three"}) {
    text.setString(markup);
    // The last word has no blanks behind it, so the width is that of "one  two  three". A change
    // of colour must not widen or narrow the gap.
    EXPECT_NEAR(text.getMaxWidth(), measureText("one  two  three", themeText("body")).x, 1) << markup;
  }
}

TEST_F(Rich, leavesAnEmptyLineEmpty) {
  text.setString("one\n\ntwo");
  // The empty line counts with the full height of a line of text, which makes three.
  EXPECT_NEAR(text.getTotalHeight(), 3 * measureText("one", themeText("body")).y, 1);
}

TEST_F(Rich, coloursWhatStandsBetween) {
  text.setString("one <color=255,0,0,255>two</color> three");
  // Each word is a label of its own, so the index of a child is the index of a word. The cast to a
  // reference throws if the child is no label.
  auto red = [&](size_t i) { return dynamic_cast<Label&>(*text.children()[i]).style().color == Color{255, 0, 0}; };
  EXPECT_EQ((std::vector{red(0), red(1), red(2)}), (std::vector{false, true, false}));
}

TEST_F(Rich, whatPlayersWroteIsNoMarkup) {
  // The arguments are filled in after the markup has been read: tags inside them stay text, and
  // the "%s" in the first one does not take the second. That second name no longer fits beside the
  // colon and wraps, hence the "/".
  text.setString("<color=0,255,0,255>%s</color>: %s", {"<img=%s>", "%s<color=1,1,1,1>"});
  EXPECT_EQ(words(), "<img=%s>|:|/%s<color=1,1,1,1>|");
}

TEST_F(Rich, bearsAnything) {
  // Among the pieces are numbers out of range, "nan", and the first byte of a three-byte character
  // without the rest.
  const char* pieces[] = {"<", ">", "=",  "/",  "color", "outline", "img",   "link", "scale",        "tag", "|",
                          ",", " ", "\n", "%s", "%",     "1",       "-9e99", "nan",  "\xE6\x98\x9F", "\xE6"};
  for (int i = 0; i < 500; i++) {
    std::string markup;
    for (int left = gameRandom().whole(1, 30); left > 0; left--)
      markup += pieces[gameRandom().whole(0, int(std::size(pieces)) - 1)];
    // Nothing is compared; the test passes if no mix throws or crashes. The same text goes in as
    // markup and as an argument, so both ways of reading it are tried.
    text.setString(markup, {markup});
  }
}

TEST_F(Rich, losesNothingWhereAWordIsWiderThanItsLine) {
  std::string wide;
  for (int i = 0; i < 40; i++) wide += "\xE6\x98\x9F";  // no blank, three bytes each
  text.setString("go " + wide);
  std::string all;
  for (auto& part : text.children()) all += dynamic_cast<Label&>(*part).text();
  // The word is cut into several labels, which joined together must give it back with no byte lost
  // or added. Just the blank after "go" is gone.
  EXPECT_EQ(all, "go" + wide);
  EXPECT_GT(text.getLineNum(), 2u);
  // Called for the bounds it checks on the way; its result is not needed.
  words();
}

TEST_F(Rich, shrinksToItsText) {
  text.setString("small");
  // This narrows the size to the widest line but must leave the wrapping width at 200. Wrapping at
  // the shrunken width, under 100, the sentence below would need more than two lines.
  text.adapterRenderSize();
  EXPECT_EQ(text.size.x, text.getMaxWidth());
  EXPECT_LT(text.size.x, 100);
  text.setString("words that need more than one line");  // it wraps where it did before
  EXPECT_EQ(text.getLineNum(), 2u);
}
