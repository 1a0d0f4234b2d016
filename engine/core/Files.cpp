/*
 * Turns a name into a path, looking under the writable root and then under the package's, and
 * reads and writes whole files. find checks a download for damage and lets passOver put the
 * package's file in its place; read goes through find. Both share `_found`, which holds until
 * purge, so new roots or new files need a purge before they are seen.
 */
#include "engine/core/Files.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include "engine/core/Core.h"

namespace fs = std::filesystem;

Files& files() {
  static Files all;
  return all;
}

fs::path packageFolder() {
  std::error_code ignored;
  auto isIt = [&](const fs::path& at) { return fs::exists(at / "res/client.json", ignored); };
  // Climbs from the real program file to the top folder. For /usr/bin/client it tries /usr/bin and
  // the share folder below that, then /usr and /usr/share/games. A link that can't be read gives
  // an empty path, and the loop is skipped.
  for (auto at = fs::read_symlink("/proc/self/exe", ignored); at.has_relative_path();) {
    at = at.parent_path();
    for (auto& place : {at, at / "share/games/space-client"})
      if (isIt(place)) return place;
  }
  auto here = fs::current_path(ignored);
  return isIt(here) ? here : fs::path();
}

// The empty one comes first, so that a name that already begins with res/ is found as it stands.
// Among files of the same name the earlier folder wins.
static constexpr const char* searchedFolders[] = {"", "res", "res/scene", "res/ui", "res/anim", "res/png"};

void Files::setRoots(fs::path writable, fs::path package) {
  _writable = std::move(writable);
  _package = std::move(package);
  purge();
}

static std::optional<fs::path> search(const fs::path& root, const std::string& name) {
  std::error_code ignored;
  // An empty root finds nothing; joined to a name it would mean the current folder.
  for (auto* folder : searchedFolders)
    if (auto path = root / folder / name; !root.empty() && fs::is_regular_file(path, ignored)) return path;
  return std::nullopt;
}

/// Each part of a PNG ends with its checksum.
static bool isWholePng(std::string_view file) {
  auto number = [&](size_t at) {
    size_t all = 0;
    // The highest byte comes first: 00 00 01 02 is 258. Without uint8_t a byte from 0x80 up could
    // be negative and spoil the bits above it.
    for (char byte : file.substr(at, 4)) all = all << 8 | uint8_t(byte);
    return all;
  };
  // After 8 bytes of signature, each part is a length, a four-letter type, the data and a
  // checksum: 12 bytes and the data. A file cut short leaves the loop without having met IEND.
  for (size_t at = 8; file.starts_with("\x89PNG") && at + 12 <= file.size();) {
    size_t length = number(at);
    // Subtracted rather than added, so that a huge length can't wrap around; the loop's condition
    // keeps the right side from going below 0.
    if (length > file.size() - at - 12) return false;
    auto part = file.substr(at + 4, length + 4);
    if (crc32(0, reinterpret_cast<const Bytef*>(part.data()), uInt(part.size())) != number(at + 8 + length))
      return false;
    if (part == "IEND") return true;
    at += length + 12;
  }
  return false;
}

/// As far as its kind tells. Of tables, sounds and typefaces their readers know.
static bool isWhole(const fs::path& path) {
  auto kind = path.extension();
  if (kind == ".xml" || kind == ".plist" || kind == ".tmx") return bool(pugi::xml_document().load_file(path.c_str()));
  if (kind != ".png" && kind != ".jpg" && kind != ".json") return true;
  // A file that can't be read counts as empty, and empty fails all three tests.
  auto file = readFile(path).value_or("");
  if (kind == ".jpg") return file.starts_with("\xFF\xD8") && file.ends_with("\xFF\xD9");
  return kind == ".png" ? isWholePng(file) : nlohmann::json::accept(file);
}

std::optional<fs::path> Files::find(const std::string& name) {
  if (auto known = _found.find(name); known != _found.end()) return known->second;
  auto path = search(_writable, name);
  bool damaged = path && !isWhole(*path);
  if (!path) path = findPackaged(name);
  // Has to be stored before passOver, which calls find for the same name and would otherwise come
  // back here without end. A name that was not found is not stored, so it is searched for again
  // next time.
  if (path) _found[name] = *path;
  return damaged && passOver(name) ? _found[name] : path;
}

std::optional<fs::path> Files::findPackaged(const std::string& name) const { return search(_package, name); }

bool Files::passOver(const std::string& name) {
  auto packaged = findPackaged(name), found = find(name);
  if (!packaged || found == packaged) return false;
  warn("files", found->string() + " is of no use: the package's is read");
  _found[name] = *packaged;
  _passedOver.insert(name);
  return true;
}

std::optional<std::string> Files::read(const std::string& name) {
  auto path = find(name);
  return path ? readFile(*path) : std::nullopt;
}

std::vector<std::string> Files::list(const std::string& folder, const std::string& ending) {
  std::set<std::string> names;
  for (auto& root : {_writable, _package}) {
    std::error_code ignored;
    // A folder that is missing gives the end iterator at once. Names are relative to the root,
    // such as res/ui/x.xml, and the set merges those that both roots have.
    for (fs::recursive_directory_iterator at(root / folder, ignored), end; !root.empty() && at != end;
         at.increment(ignored))
      if (auto name = at->path().lexically_relative(root).string(); name.ends_with(ending)) names.insert(name);
  }
  return {names.begin(), names.end()};
}

std::optional<std::string> readFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  std::string all;
  // The last read fails for want of bytes but still delivers some, hence gcount. Of 70000 bytes
  // the first turn brings 65536, the second 4464, and the third ends the loop.
  for (std::array<char, 1 << 16> part; in.read(part.data(), part.size()) || in.gcount();)
    all.append(part.data(), size_t(in.gcount()));
  return in.bad() ? std::nullopt : std::optional(std::move(all));  // part of a file is none
}

static bool writeAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    auto written = ::write(file, bytes.data(), bytes.size());
    // A signal came before anything was written: the same bytes are tried again. After a partial
    // write the loop goes on with the rest.
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes.remove_prefix(size_t(written));
  }
  return ::fsync(file) == 0;
}

bool writeFile(const fs::path& path, std::string_view bytes) {
  std::error_code failed;
  fs::create_directories(path.parent_path(), failed);
  // In the same folder, so that the rename stays within one file system and replaces the old file
  // in one step.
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
