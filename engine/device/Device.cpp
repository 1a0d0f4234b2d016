/*
 * Gathers what is known of the machine and its user into one shared Device, and opens web
 * addresses. readDevice settles the data directory first, since both ids are read from there; the
 * secret is made if need be, the old id is only read.
 */
#include "engine/device/Device.h"

#include <pwd.h>
#include <SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <memory>
#include <random>

#include "engine/core/Core.h"
#include "engine/core/Files.h"

Device& device() {
  static Device here;
  return here;
}

static std::string firstLine(const std::optional<std::string>& text) {
  return text ? text->substr(0, text->find('\n')) : "";
}

static std::string idIn(const std::optional<std::string>& text) {
  auto id = firstLine(text);
  // Anything but 32 lower-case hexadecimal digits counts as no id, so a file cut short does too.
  return id.size() == 32 && id.find_first_not_of("0123456789abcdef") == id.npos ? id : "";
}

/// Made once: a player without an account is known by it. None when it cannot be kept, or not be read today.
static std::string secretIn(const std::filesystem::path& file) {
  auto text = readFile(file);
  std::error_code error;
  auto id = idIn(text);
  // A file that is there but can't be read is left alone and gives an empty answer; a new id would
  // replace the one in it. A file that can be read but holds no valid id is written anew.
  if (!id.empty() || (!text && std::filesystem::exists(file, error))) return id;
  std::random_device chance;
  // `id` is empty here. 32 digits of 4 bits each make 128 bits.
  for (int i = 0; i < 32; i++) id += "0123456789abcdef"[chance() % 16];
  return writeFile(file, id + "\n") ? id : "";
}

/// Where this system keeps what programs write for their user.
static std::filesystem::path userDirectory() {
  for (auto* name : {"HOME", "XDG_DATA_HOME"})  // empty means unset, which SDL does not know
    if (auto* value = std::getenv(name); value && !*value) unsetenv(name);
  // Has to be done before SDL_GetPrefPath, which looks for HOME on Linux. The 0 keeps a value that
  // is already set.
  if (!std::getenv("HOME"))
    if (auto* user = getpwuid(getuid())) setenv("HOME", user->pw_dir, 0);
  std::unique_ptr<char, void (*)(void*)> path(SDL_GetPrefPath(nullptr, "space-client"), SDL_free);
  return path ? path.get() : "client-data";  // no home
}

void readDevice(const std::filesystem::path& dataDirectory, const std::string& platform) {
  auto& d = device();
  // Starts from the defaults, so that a second call keeps nothing of the first.
  d = {};
  d.dataDirectory = dataDirectory.empty() ? userDirectory() : dataDirectory;
  std::string real = SDL_GetPlatform();
  d.platform = !platform.empty()    ? platform
               : real == "Mac OS X" ? "mac"
               : real == "iOS"      ? "ios"
               : real == "Windows"  ? "windows"
               : real == "Android"  ? "android"
                                    : "linux";
  d.model = firstLine(readFile("/sys/devices/virtual/dmi/id/product_name"));
  if (d.model.empty()) d.model = "PC";
  utsname system{};
  if (uname(&system) == 0) d.system = std::string(system.sysname) + " " + system.release;
  std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
  // The list is in order of preference, and only its first entry is used. SDL leaves the country
  // null when it isn't known.
  if (locales && locales.get()->language) d.language = locales.get()->language;
  if (locales && locales.get()->country) d.country = locales.get()->country;
  d.secret = secretIn(d.dataDirectory / "device-key");
  d.oldId = idIn(readFile(d.dataDirectory / "device-id"));
}

void openUrl(const std::string& url) {
  const char* screen = SDL_GetCurrentVideoDriver();
  if (!url.starts_with("https://") && !url.starts_with("http://"))
    return warn("device", "not opened, since it is no web address: " + url);
  // A null driver means that video was not started; it is tested first, since the comparison would
  // read through it.
  if (!screen || screen == std::string_view("offscreen")) return info("device", "nobody is there to look at " + url);
  if (SDL_OpenURL(url.c_str()) != 0) warn("device", url + " was not opened: " + SDL_GetError());
}
