#pragma once
#include <functional>
#include <optional>
#include <string>

namespace utils {

/// How a sentence names the work of a countdown.
struct WorkTexts {
  using Levelled = std::function<std::string(const std::string& what, int level)>;
  Levelled building, technology;
  std::function<std::string(const std::string& ship)> ship;
  std::function<std::string()> repair;
};
/// `type`: CDFUN_TYPE_...; `about`: the row that is being built, studied or trained. Nothing for what is unknown.
std::optional<std::string> tellWork(int type, int about, const WorkTexts&);
/// What a technology gives, in the way of its kind in Enhance_data: "1,200" or "12.5%".
std::string tellEffect(int kind, int value);

}  // namespace utils
