#pragma once
#include <cstdint>

/// What a request means that equals an earlier one without an answer. The schema says it of each.
enum class Again : uint8_t {
  nothing,  // that a finger was quick: it is ordered once
  paid,     // the same, also just after the answer: nobody pays for a double tap
  anew,     // when another of its kind was sent in between, that the player has changed his mind
  instead,  // the same, and what was asked before is no longer wanted: only the last answer is told
};
Again againOf(uint16_t method);
