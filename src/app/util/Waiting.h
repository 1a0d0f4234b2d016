#pragma once
#include <functional>

namespace utils {
/// Blocks the whole stage with a spinner until `done` answers true, or until popLoadingLayer. While one is up, another
/// does nothing.
void createLoadingLayer(std::function<bool()> done = {});
void popLoadingLayer();
}  // namespace utils
