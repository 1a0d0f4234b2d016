#pragma once
#include <cstdint>
#include <random>

/// Time as the program sees it. A test and a headless run move it by hand. When the one that the program runs on ends,
/// the system's takes its place.
class Clock {
public:
  virtual ~Clock();
  virtual double seconds() const = 0;    // steady, from the start of the program
  virtual int64_t unixTime() const = 0;  // the device's wall clock, whole seconds
};

class SystemClock : public Clock {
public:
  double seconds() const override;
  int64_t unixTime() const override;
};

/// Stands still until somebody moves it.
class ManualClock : public Clock {
public:
  explicit ManualClock(int64_t unixTime = 1'700'000'000) : _start(unixTime) {}
  double seconds() const override { return _seconds; }
  int64_t unixTime() const override { return _start + int64_t(_seconds); }
  void advance(double seconds) { _seconds += seconds; }
  void sleep(int64_t seconds) { _start += seconds; }  // as a computer does: its steady clock stands still

private:
  int64_t _start;
  double _seconds = 0;
};

/// Chance, from a seed that a test can fix.
class Random {
public:
  explicit Random(uint32_t seed = std::random_device{}()) : _engine(seed) {}
  void reseed(uint32_t seed) { _engine.seed(seed); }
  /// Both ends included.
  int whole(int from, int to) { return from >= to ? from : std::uniform_int_distribution(from, to)(_engine); }
  float real(float from = 0, float to = 1) {
    return from + (to - from) * std::uniform_real_distribution<float>()(_engine);
  }

private:
  std::mt19937 _engine;
};

/// Those that the program runs on. main and the tests set the clock before anything else is made.
Clock& gameClock();
void setGameClock(Clock&);
Random& gameRandom();
