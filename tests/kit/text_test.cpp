/*
 * Checks how numbers, texts, ages, dates and countdowns are written, and how a count is picked.
 * Most tests run a table of inputs through one function; the last ones put widgets into the scene
 * and drive them with play and tap. Those on time set the store's server time first, since the
 * results depend on it.
 */
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Times.h"
#include "tests/Client.h"

class Texts : public Client {
protected:
  template <class T>
  T& put(Vec2 at = {}) {
    auto& widget = director->scene()->make<T>(0);
    widget.pos = at;
    return widget;
  }
};

TEST_F(Texts, numbers) {
  // The short form starts at 10,000 either side of zero and cuts instead of rounding: 842,699
  // gives 842.6K, and 999,999 stays 999.9K.
  struct {
    long long number;
    const char *full, *shortly;
  } cases[] = {{0, "0", "0"},
               {999, "999", "999"},
               {9999, "9,999", "9,999"},
               {10000, "10,000", "10K"},
               {842'699, "842,699", "842.6K"},
               {999'999, "999,999", "999.9K"},
               {1'000'000, "1,000,000", "1M"},
               {2'147'483'647, "2,147,483,647", "2.1B"},
               {-1000, "-1,000", "-1,000"},
               {-12'345, "-12,345", "-12.3K"}};
  for (auto& c : cases) {
    EXPECT_EQ(utils::toDiamondChar(c.number), c.full);
    EXPECT_EQ(utils::formatnumberCharE(c.number), c.shortly);
  }
}

TEST_F(Texts, showsTheFirstLineOfALongText) {
  // With a limit of 8, "a bit longer" keeps 8 letters and gets dots, while "all of them" has 11,
  // just 8 and three dots, and stays whole. Leading blanks go, and a line break with nothing after
  // it earns no dots.
  struct {
    const char *text, *shown;
  } cases[] = {{"short", "short"},
               {"a bit longer", "a bit lo..."},
               {"all of them", "all of them"},  // three dots would take as much room
               {"\n one\ntwo", "one..."},
               {"one\r\n", "one"},
               {"กำลังดีมากๆครับ", "กำลังดีมาก..."}};  // vowel signs stay with their letter
  for (auto& c : cases) EXPECT_EQ(utils::shortened(c.text, 8), c.shown);
}

TEST_F(Texts, agesOnTheServersClock) {
  int64_t now = store()._curTime = 1'700'000'000;  // whatever the device's own clock says
  struct {
    int64_t age;
    const char* text;
  } cases[] = {{0, "now"}, {-50, "now"}, {60, "1m ago"}, {1800, "30m ago"}, {3600, "1h ago"}, {86399, "23h ago"}};
  for (auto& c : cases) EXPECT_EQ(utils::getTimeStr(now - c.age), c.text);
  // Months count from 0 and years from 1900, so this is 7 March 2023, months before now; such an
  // age is written as month and day.
  std::tm day{.tm_hour = 12, .tm_mday = 7, .tm_mon = 2, .tm_year = 123, .tm_isdst = -1};
  EXPECT_EQ(utils::getTimeStr(std::mktime(&day)), "3-7");
}

/// A device's clock stood ahead for a while: the world in its folder goes on from there.
TEST_F(Texts, datesAreThoseOfTheDevice) {
  store().initPlayerData({});
  int64_t now = clock.unixTime(), ahead = 90 * 86400;
  store()._curTime = double(now);
  auto today = utils::localTime(now);
  // In the second round the server time is a second further on while the device's clock stands
  // still, yet the same moment must not shift by that second.
  for (int tick : {0, 1}) {
    store()._curTime = double(now + ahead + tick);
    EXPECT_EQ(utils::localTime(now + ahead), today);
  }
}

TEST_F(Texts, countdownsRunWhileTheyAreSeen) {
  auto &seconds = put<Text>(), &parts = put<Text>();
  utils::updateSendond(seconds, 3.5f);
  utils::updateMSendond(parts, 3.5f);
  EXPECT_EQ(seconds.text() + parts.text(), ":03:00");
  // 3.5 less 1.2 leaves 2.3 seconds, shown as 2.
  play(1.2f);
  EXPECT_EQ(seconds.text().substr(0, 4), ":02:");
  parts.visible = false;
  auto stopped = parts.text();
  play(3);
  EXPECT_EQ(seconds.text(), "00");
  EXPECT_EQ(parts.text(), stopped);
}

TEST_F(Texts, aCountIsChosenInThreeWays) {
  auto& slider = put<Slider>({300, 300});
  auto& field = put<Edit>({300, 500});
  auto &less = put<Button>({100, 300}), &more = put<Button>({500, 300});
  slider.size = field.size = {200, 40};
  less.size = more.size = {40, 40};
  int changes = 0;
  utils::CountPicker picker;
  picker.bind({&slider, &field, &less, &more}, [&] { changes++; });
  picker.setRange(1, 250);
  EXPECT_EQ(picker.count(), 1);
  tap(less);
  EXPECT_EQ(changes, 0);
  tap(more);
  EXPECT_EQ(field.text(), "2");
  tap(slider);
  EXPECT_EQ(picker.count(), 125);
  struct {
    const char* typed;
    int count;
  } cases[] = {{"999", 250}, {"99999999999", 250}, {"0", 1}, {"", 1}, {"40", 40}};
  for (auto& c : cases) {
    // Typed text counts once the field is left, hence the tap elsewhere. It is then brought into
    // the range, even if it is too long for an int.
    tap(field);
    field.setText(c.typed);
    tap({600, 1000});
    EXPECT_EQ(picker.count(), c.count) << c.typed;
    EXPECT_EQ(field.text(), std::to_string(c.count));
    EXPECT_FLOAT_EQ(slider.percent(), float(c.count) / 2.5f);
  }
  picker.setRange(1, 0);  // one, and no means for it
  EXPECT_EQ(picker.count(), 1);
  EXPECT_EQ(slider.percent(), 0);
}
