/*
 * Turns server times into text, as an age against serverNow or as a date on the player's clock.
 * localDate does the conversion between clocks; getTimeStr uses it from a day on, and localTime
 * formats its result, which doLabelTime splits in two.
 */
#include "src/app/util/Times.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/ui/Widget.h"
#include "gen/texts/common.h"
#include "src/app/data/PlayerStore.h"

std::string utils::computeOffsetStrTime(int64_t time) {
  // The sign is dropped, so a time slightly ahead of the server's clock reads like one just past.
  // Units are cut, not rounded: 7199 seconds are 1 hour.
  auto seconds = int64_t(std::abs(serverNow() - double(time)));
  if (seconds >= 86400) return texts::common::daysAgo(seconds / 86400);
  if (seconds >= 3600) return texts::common::hoursAgo(seconds / 3600);
  return seconds >= 60 ? texts::common::minutesAgo(seconds / 60) : texts::common::lessThanAMinuteAgo();
}

std::string utils::getTimeStr(int64_t time) {
  auto age = std::abs(int64_t(serverNow()) - time);
  if (age < 60) return texts::common::now();
  if (age < 3600) return texts::common::minutesAgo(age / 60);
  if (age < 86400) return texts::common::hoursAgo(age / 3600);
  auto date = localDate(time);
  return std::to_string(date.tm_mon + 1) + "-" + std::to_string(date.tm_mday);
}

std::tm utils::localDate(int64_t time) {
  constexpr int64_t aside = 3600;  // less may be the line, or two clocks that nobody has set
  // Kept between calls, so that the same time gives the same date although the measured difference
  // wavers.
  static int64_t ahead = 0;
  auto now = int64_t(serverNow()) - gameClock().unixTime();
  if (std::abs(now - ahead) > 2) ahead = now;  // their seconds begin apart, and a date stays as it was read
  // With the server 7200 seconds ahead, a time it calls 10:00 is shown as 08:00. A difference of
  // up to an hour is ignored, and so is any while the store isn't loaded.
  auto seconds = std::time_t(store().loaded() && std::abs(ahead) > aside ? time - ahead : time);
  std::tm date{};
  localtime_r(&seconds, &date);
  return date;
}

std::string utils::localTime(int64_t time) {
  auto t = localDate(time);
  char timeOfDay[16];
  std::strftime(timeOfDay, sizeof timeOfDay, "%H:%M:%S", &t);
  // tm_year counts from 1900 and tm_mon from 0. Month and day get no leading zero.
  return std::to_string(t.tm_year + 1900) + "-" + std::to_string(t.tm_mon + 1) + "-" + std::to_string(t.tm_mday) + " " +
         timeOfDay;
}

void utils::doLabelTime(Text& date, Text& timeOfDay, int64_t time) {
  auto both = localTime(time);
  // Relies on localTime putting its only blank between date and time.
  auto blank = both.find(' ');
  date.setText(both.substr(0, blank));
  timeOfDay.setText(both.substr(blank + 1));
}
