#pragma once
#include <cstdint>

namespace battle {

/// Chance that is the same on every machine. The standard distributions are not.
class Dice {
public:
  explicit Dice(uint64_t seed = 0) : _state(seed) {}
  /// 0 to 1000, both included.
  int roll() { return int((next() >> 32) * 1001 >> 32); }
  /// Goes on from here as anybody does who has seen the same numbers.
  void mix(uint64_t number) {
    _state ^= number;
    _state = next();
  }

private:
  uint64_t next() {
    uint64_t x = _state += 0x9E3779B97F4A7C15;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
    x = (x ^ x >> 27) * 0x94D049BB133111EB;
    return x ^ x >> 31;
  }
  uint64_t _state;
};

}  // namespace battle
