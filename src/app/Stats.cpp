/*
 * Keeps the figures of each frame, shows the latest over the stage and sums up the run by medians.
 * The constructor puts its label on the overlay, so `director` has to stand before.
 */
#include "src/app/Stats.h"

#include <algorithm>

#include "engine/scene/Director.h"

static std::string describe(const std::array<float, 5>& v) {
  char text[160];
  std::snprintf(text, sizeof text, "frame %.1f ms, own %.2f ms, %.0f draws, %.0f nodes, %.0f listeners", v[0], v[1],
                v[2], v[3], v[4]);
  return text;
}

Stats::Stats() : _label(std::make_shared<Label>("", TextStyle{.size = 14, .outline = 1})) {
  _label->anchor = {};
  _label->pos = {8, 8};
  director->overlay().add(_label, 1000000);
}

void Stats::frame(double seconds, double work) {
  auto counts = director->counts();
  std::array<float, kinds> now{float(seconds * 1000), float(work * 1000), float(counts.draws), float(counts.nodes),
                               float(counts.listeners)};
  for (size_t i = 0; i < kinds; i++) _samples[i].push_back(now[i]);
  constexpr size_t every = 15;  // frames: it can be read
  // The sample is already in, so the label changes at frames 1, 16, 31 and so on.
  if (_samples[0].size() % every == 1) _label->setText(describe(now));
}

std::string Stats::medians() const {
  std::array<float, kinds> middle{};
  for (size_t i = 0; i < kinds; i++) {
    // A copy, because nth_element reorders what it works on. Of an even number the upper middle
    // counts: 10, 20, 30, 40 give 30. Without samples it stays 0.
    auto sorted = _samples[i];
    if (sorted.empty()) continue;
    auto half = sorted.begin() + long(sorted.size() / 2);
    std::nth_element(sorted.begin(), half, sorted.end());
    middle[i] = *half;
  }
  return describe(middle);
}
