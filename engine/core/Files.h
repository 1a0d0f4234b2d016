#pragma once
#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

/// Where files are read from: the writable directory first, so that what was downloaded wins, then the package. Of a
/// download that is damaged the package's file is read.
/// "ui/x.xml" and "res/ui/x.xml" are the same file. What lies in the writable directory is only ever data.
class Files {
public:
  void setRoots(std::filesystem::path writable, std::filesystem::path package);
  const std::filesystem::path& writable() const { return _writable; }
  std::optional<std::filesystem::path> find(const std::string& name);                // remembered until purge
  std::optional<std::filesystem::path> findPackaged(const std::string& name) const;  // also when a download covers it
  bool passOver(const std::string& name);  // finds the package's until purge; false: it does so already, or has none
  bool passedOver(const std::string& name) const { return _passedOver.contains(name); }
  std::optional<std::string> read(const std::string& name);  // logs nothing: the caller knows whether it matters
  std::vector<std::string> list(const std::string& folder,
                                const std::string& ending);  // names as find takes them, sorted
  void purge() { _found.clear(), _passedOver.clear(); }      // after an update has brought new files

private:
  std::filesystem::path _writable, _package;
  std::map<std::string, std::filesystem::path, std::less<>> _found;
  std::set<std::string> _passedOver;
};
Files& files();
/// The folder that holds res/, wherever the program was called from and by whatever name: one above it, what was
/// installed with it, or this one. Empty when there is none.
std::filesystem::path packageFolder();

std::optional<std::string> readFile(const std::filesystem::path&);
/// Writes beside, syncs and renames: on any failure the old file stays and the answer is false.
bool writeFile(const std::filesystem::path&, std::string_view bytes);
