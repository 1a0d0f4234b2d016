#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// An archive of newer data, with what the update host says of it: a line `NAME DIGEST SIGNATURE` of its version file.
/// The digest is SHA-256, the signature Ed25519 over "NAME DIGEST", both hexadecimal.
struct UpdateArchive {
  std::string name, digest, signature;
  static std::optional<UpdateArchive> find(std::string_view versionFile, std::string_view name);
  static std::string versionIn(const std::filesystem::path& settings);  // a client.json; empty when it names none
  static constexpr int64_t longest = 256 << 20;                         // tools/update.py makes none that is longer
  bool isGenuine(const std::string& key) const;                         // signed by us, whatever the file may hold

  static constexpr std::string_view unwritten = "could not be written";
  static constexpr const char* unpackedIn = "update.new";  // until it has been moved
  /// Checks the file, unpacks it aside and moves what it holds into `folder`, below res/. Only data are taken, and they
  /// must be of that version. Answers what is wrong, empty when all is done, and `unwritten` first when it is the
  /// device's fault. May take a while: it is meant for a worker.
  std::string install(const std::filesystem::path& file, const std::filesystem::path& folder,
                      const std::string& version, const std::string& key) const;
};
