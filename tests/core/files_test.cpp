/*
 * Writes and reads real files in a temporary folder named after the process, and catches the log
 * through logSink to compare warnings word for word. The first test lets a write fail and looks
 * for the old content; the second halves files in the download folder and expects the package's
 * copy instead. logSink and the roots of files() are shared, so they are put back at the end.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "engine/core/Core.h"
#include "engine/core/Files.h"

TEST(Files, keepTheOldOneWhenTheNewOneCannotBeWritten) {
  auto folder = std::filesystem::temp_directory_path() / ("files-" + std::to_string(getpid()));
  auto path = folder / "save";
  ASSERT_TRUE(writeFile(path, "old"));
  std::string warned;
  logSink = [&](bool, const std::string& line) { warned += line; };
  // Going past the file size limit raises SIGXFSZ, which ends the process by default. Ignored, it
  // lets the write fail with an error that writeFile can report.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // Only the soft limit falls. A lowered hard limit could not be raised again by an ordinary
  // process.
  rlimit full{1000, before.rlim_max};  // as if the disk were full
  setrlimit(RLIMIT_FSIZE, &full);
  bool written = writeFile(path, std::string(5000, 'x'));
  setrlimit(RLIMIT_FSIZE, &before);
  logSink = nullptr;
  EXPECT_FALSE(written);
  EXPECT_EQ(warned, "files: " + path.string() + " was not written: File too large");
  EXPECT_EQ(readFile(path), "old");
  EXPECT_FALSE(readFile(folder));  // opens, and cannot be read
  // One entry: no half-written file stays beside the old one.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
  std::filesystem::remove_all(folder);
}

TEST(Files, readThePackagesWhereADownloadIsDamaged) {
  auto folder = std::filesystem::temp_directory_path() / ("files-" + std::to_string(getpid()));
  std::string warned;
  logSink = [&](bool, const std::string& line) { warned += line + "\n"; };
  for (std::string name : {"ui/theme.xml", "ui/Texture/offer_signs.png", "ui/Texture/splash.jpg", "client.json"}) {
    auto whole = *readFile("res/" + name), damaged = whole.substr(0, whole.size() / 2);
    files().setRoots(folder, ".");
    writeFile(folder / "res" / name, whole);
    EXPECT_EQ(files().find(name), folder / "res" / name);
    EXPECT_EQ(warned, "");
    writeFile(folder / "res" / name, damaged);
    files().purge();
    EXPECT_EQ(files().read(name), whole);
    EXPECT_EQ(std::exchange(warned, ""),
              "files: " + (folder / "res" / name).string() + " is of no use: the package's is read\n");
    writeFile(folder / ("new" + name), damaged);  // nothing else is there: whoever reads it says what is wrong
    EXPECT_EQ(files().read("new" + name), damaged);
  }
  logSink = nullptr;
  files().setRoots({}, ".");
  std::filesystem::remove_all(folder);
}
