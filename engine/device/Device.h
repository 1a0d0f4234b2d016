#pragma once
#include <filesystem>
#include <string>

/// What the program knows about the machine it runs on.
struct Device {
  std::string platform = "linux";  // "android", "ios", "windows", "mac", "linux"
  std::string model, system;
  std::string country = "US", language = "en";
  std::string secret;  // made once, kept in the data directory, and told to nobody
  std::string oldId;   // which older versions have told every server; empty when there was none
  std::string build;   // of the installed package; may be empty
  bool wifi = true;
  bool android() const { return platform == "android"; }
  bool phone() const { return android() || platform == "ios"; }
  std::filesystem::path dataDirectory;
};
Device& device();
void readDevice(const std::filesystem::path& dataDirectory, const std::string& platform);  // empty: the real ones
void openUrl(const std::string& url);
