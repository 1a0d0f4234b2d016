/*
 * Types into Edit fields as a keyboard and an input method would. A tap or focus() starts the
 * typing, director->typing then takes text, keys and undecided input, and it is empty again once
 * the field lets go. A reference to it is therefore good only while the field keeps the focus.
 */
#include "tests/ui/Hebrew.h"
#include "tests/ui/Stage.h"

using Key = Typing::Key;

TEST_F(Stage, editsWhatIsTyped) {
  auto& screen = show(R"(<Edit name="e" max="5" box="100 100 200 40"/><Button name="send" box="400 100 50 50"/>)");
  auto& edit = at<Edit>(screen, "e");
  std::string heard;
  edit.onBegin = [&] { heard += "begin "; };
  edit.onChange = [&] { heard += "'" + edit.text() + "' "; };
  edit.onEnd = [&] { heard += "end "; };
  at(screen, "send").onRelease = [&] { heard += "send"; };
  director->tap({150, 120});
  ASSERT_TRUE(director->typing);
  auto& keys = *director->typing;
  keys.typed("né漢\n");  // characters, not bytes; a line has no breaks
  // Two steps left put the caret behind the n, and backspace takes that away. Beside the two
  // characters left, a limit of 5 has room for 123 only, and the whole input is told as one
  // change.
  keys.pressed(Key::left, false);
  keys.pressed(Key::left, false);
  keys.pressed(Key::backspace, false);
  keys.typed("12345");
  EXPECT_EQ(std::exchange(heard, {}), "begin 'né漢' 'é漢' '123é漢' ");
  keys.pressed(Key::selectAll, false);
  keys.pressed(Key::cut, false);
  keys.pressed(Key::paste, false);
  keys.pressed(Key::home, false);
  // The second argument extends the selection: from the start it marks the 1, which the next input
  // takes away.
  keys.pressed(Key::right, true);
  keys.typed("");
  EXPECT_EQ(edit.text(), "23é漢");
  heard.clear();
  director->tap({425, 125});  // a tap elsewhere ends it, and still does its work
  EXPECT_EQ(heard, "end send");
  EXPECT_FALSE(director->typing);
}

TEST_F(Stage, keepsWhatTheInputMethodHadNotDecided) {
  auto& screen = show(R"(<Edit name="e" box="100 100 200 40"/><Button name="send" box="400 100 50 50"/>)");
  auto& edit = at<Edit>(screen, "e");
  std::string sent;
  at(screen, "send").onRelease = [&] { sent = edit.text(); };
  edit.focus(true);
  director->typing->typed("nói ");
  director->typing->composing("tiếng");
  // The field has to settle what was still being composed before the button's callback reads the
  // text.
  director->tap({425, 125});
  EXPECT_EQ(sent, "nói tiếng");
}

TEST_F(Stage, goesToTheNextFieldAndBack) {
  auto& screen = show(R"(<Panel name="left"><Edit name="x" box="0 0 90 40"/></Panel>
    <Edit name="gone" visible="0" box="0 0 90 40"/>
    <Panel name="right"><Edit name="y" text="774" box="100 0 90 40"/></Panel>)");
  auto& x = at<Edit>(screen, "left/x");
  auto& y = at<Edit>(screen, "right/y");
  x.focus(true);
  director->typing->typed("177");
  // Tab leaves out the hidden field, goes into the other panel and marks all that stands there, so
  // 581 replaces 774 instead of joining it.
  director->typing->pressed(Key::tab, false);
  director->typing->typed("581");
  EXPECT_EQ(x.text() + " " + y.text(), "177 581");
  director->typing->pressed(Key::tab, true);
  EXPECT_TRUE(x.focused());
}

TEST_F(Stage, editFieldsLetGoWhenTheyVanish) {
  auto& screen = show(R"(<Edit name="e" numeric="1" box="100 100 200 40"/>)");
  auto& edit = at<Edit>(screen, "e");
  bool returned = false;
  edit.onReturn = [&] { returned = true; };
  edit.focus(true);
  director->typing->typed("a1b2");
  EXPECT_EQ(edit.text(), "12");
  director->typing->pressed(Key::enter, false);
  EXPECT_TRUE(returned);
  // Focused once more, so that it is the removal that ends the typing, whatever Enter did.
  edit.focus(true);
  screen.remove();
  EXPECT_FALSE(director->typing);
}

TEST_F(Stage, editsByWordsAndPastesLinesAsOne) {
  auto& edit = at<Edit>(show(R"(<Edit name="e" box="100 100 400 40"/>)"), "e");
  edit.writesOn = true;
  edit.focus(true);
  auto& keys = *director->typing;
  // Each run of breaks or tabs becomes one space, and the break at the very end leaves none.
  keys.typed("Attack at:\r\nX 177\tY 581\n\nBring soup\n");
  EXPECT_EQ(edit.text(), "Attack at: X 177 Y 581 Bring soup");
  // The third argument goes by words: backspace takes "soup", left goes before "Bring", and left
  // with selection marks "581 ", which "Y 5" then replaces.
  keys.pressed(Key::backspace, false, true);
  keys.pressed(Key::left, false, true);
  keys.pressed(Key::left, true, true);
  keys.typed("Y 5");
  EXPECT_EQ(edit.text(), "Attack at: X 177 Y Y 5Bring ");
  keys.pressed(Key::enter, false);
  EXPECT_TRUE(edit.focused());
}

TEST_F(Stage, editsWhatRunsToTheLeft) {
  auto& edit = at<Edit>(show(R"(<Edit name="e" box="100 100 400 40"/>)"), "e");
  edit.setText(hebrew("ABC DEF"));
  // Hebrew starts at the right, so the beginning lies one text width to the right of the end.
  float end = 112, begin = end + measureText(edit.text(), edit.style()).x;  // it stands at the left of its field
  auto typeAt = [&](float x, const char* text) {
    director->tap({x, 120});
    director->typing->typed(hebrew(text));
    return capitals(edit.text());
  };
  EXPECT_EQ(typeAt(begin - 1, "X"), "XABC DEF");
  EXPECT_EQ(typeAt(end + 1, "Y"), "XABC DEFY");
  auto& keys = *director->typing;
  keys.pressed(Key::right, false);  // back over the Y
  // From before the Y, a word further on is "DEF": it gets marked, and the 1 replaces it.
  keys.pressed(Key::right, true, true);
  keys.typed("1");
  EXPECT_EQ(capitals(edit.text()), "XABC 1Y");
  edit.setText(hebrew("rigel ABC"));
  director->tap({400, 120});  // beside it: its end, though that lies in the middle
  keys.typed("!");
  EXPECT_EQ(capitals(edit.text()), "rigel ABC!");
}
