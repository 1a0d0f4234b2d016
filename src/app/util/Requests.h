#pragma once
#include "engine/core/Core.h"

namespace utils {
/// Asks for a page, for 6 seconds at most. The answer is its text, or nothing when that failed; asking again is the
/// caller's business.
void sendHttpRequest(const std::string& url, const Callback<const std::optional<std::string>&>& answered = {});
}  // namespace utils
