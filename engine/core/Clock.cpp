/*
 * Supplies the clock and the random numbers that the program shares. `current` follows
 * setGameClock, and returns to the system's clock when the clock it points to is destroyed.
 */
#include "engine/core/Clock.h"

#include <chrono>

double SystemClock::seconds() const {
  // Set by the first call, from which the seconds count.
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
int64_t SystemClock::unixTime() const {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

static SystemClock systemClock;
static Clock* current = &systemClock;
Clock& gameClock() { return *current; }
void setGameClock(Clock& clock) { current = &clock; }
Clock::~Clock() {
  if (current == this) current = &systemClock;
}
Random& gameRandom() {
  static Random random;
  return random;
}
