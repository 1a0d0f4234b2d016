#pragma once
#include <functional>
#include <string>
/// Hears, beside the log, what a handler has thrown and whose handler it was.
inline std::function<void(const std::string& error)> errorSink;
