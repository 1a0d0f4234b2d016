#include "engine/core/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <set>
#include <sstream>

#include "engine/core/Core.h"

namespace fs = std::filesystem;

Files& files() {
  static Files all;
  return all;
}

fs::path packageFolder() {
  std::error_code ignored;
  auto isIt = [&](const fs::path& at) { return fs::exists(at / "res/client.json", ignored); };
  for (auto at = fs::read_symlink("/proc/self/exe", ignored); at.has_relative_path();) {
    at = at.parent_path();
    for (auto& place : {at, at / "share/space-client"})
      if (isIt(place)) return place;
  }
  auto here = fs::current_path(ignored);
  return isIt(here) ? here : fs::path();
}

static constexpr const char* searchedFolders[] = {"", "res", "res/scene", "res/ui", "res/anim", "res/png"};

void Files::setRoots(fs::path writable, fs::path package) {
  _writable = std::move(writable);
  _package = std::move(package);
  _searched.clear();
  _found.clear();
  for (auto& root : {_writable, _package})
    for (auto* folder : searchedFolders)
      if (!root.empty()) _searched.push_back(root / folder);
}

std::optional<fs::path> Files::find(const std::string& name) {
  if (auto known = _found.find(name); known != _found.end()) return known->second;
  std::error_code ignored;
  for (auto& folder : _searched)
    if (auto path = folder / name; fs::is_regular_file(path, ignored)) return _found[name] = path;
  return std::nullopt;
}

std::optional<fs::path> Files::findPackaged(const std::string& name) const {
  std::error_code ignored;
  for (auto* folder : searchedFolders)
    if (auto path = _package / folder / name; fs::is_regular_file(path, ignored)) return path;
  return std::nullopt;
}

std::optional<std::string> Files::read(const std::string& name) {
  auto path = find(name);
  return path ? readFile(*path) : std::nullopt;
}

std::vector<std::string> Files::list(const std::string& folder, const std::string& ending) {
  std::set<std::string> names;
  for (auto& root : {_writable, _package}) {
    std::error_code ignored;
    for (fs::recursive_directory_iterator at(root / folder, ignored), end; !root.empty() && at != end;
         at.increment(ignored))
      if (auto name = at->path().lexically_relative(root).string(); name.ends_with(ending)) names.insert(name);
  }
  return {names.begin(), names.end()};
}

std::optional<std::string> readFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  std::ostringstream all;
  all << in.rdbuf();
  return in.bad() ? std::nullopt : std::optional(std::move(all).str());
}

static bool writeAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    auto written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes.remove_prefix(size_t(written));
  }
  return ::fsync(file) == 0;
}

bool writeFile(const fs::path& path, std::string_view bytes) {
  std::error_code failed;
  fs::create_directories(path.parent_path(), failed);
  auto beside = path;
  beside += ".new";
  int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  bool good = file >= 0 && writeAll(file, bytes);
  if (file >= 0 && ::close(file) != 0) good = false;
  if (good) fs::rename(beside, path, failed);
  if (good && !failed) return true;
  warn("files", path.string() + " was not written: " + std::string(std::strerror(errno)));
  fs::remove(beside, failed);
  return false;
}
