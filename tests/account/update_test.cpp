/*
 * Packs archives, signs them with a publisher made for the test and installs them below a
 * temporary folder. Publisher::pack writes the zip, line() yields its signed entry,
 * UpdateArchive::find picks that entry by name, and install() checks it before the data counts.
 * install() returns an empty text on success and the reason otherwise, and a refused archive must
 * leave no file behind.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/Files.h"
#include "src/app/data/UpdateArchive.h"
#include "tests/Archive.h"

namespace fs = std::filesystem;
using Entries = std::vector<Publisher::Entry>;

class Update : public testing::Test {
protected:
  ~Update() override { fs::remove_all(folder); }
  std::string install(const Entries& entries, const std::string& version = "0.5.0.46") {
    Publisher::pack(archive, entries);
    auto proof = UpdateArchive::find(us.line("new.zip", *readFile(archive)), "new.zip");
    return proof->install(archive, to, version, us.key());
  }
  // Counts files at any depth except the archive itself. Folders do not count, so an empty one
  // left behind is no failure.
  size_t filesOutside() const {
    return size_t(std::ranges::count_if(fs::recursive_directory_iterator(folder),
                                        [&](auto& file) { return file.is_regular_file() && file.path() != archive; }));
  }

  const Publisher us;
  // The process id keeps test runs at the same time out of each other's folders. `folder` must
  // stay first, as the other two paths are built from it.
  const fs::path folder = fs::temp_directory_path() / ("update-test-" + std::to_string(getpid())),
                 archive = folder / "new.zip", to = folder / "a/b";
  // The version in here has to equal the one passed to install(), whose default is the same.
  const Publisher::Entry settings{"res/client.json", R"({"version": "0.5.0.46"})"};
};

TEST_F(Update, bringsNewData) {
  fs::create_directories(to / "res/bin");
  writeFile(to / "res/bin/a.csv", "old");
  writeFile(to / "res/bin/b.csv", "stays");
  // An entry that ends in a slash is a folder and is allowed. Files in the archive replace old
  // ones, and files it does not name stay.
  EXPECT_EQ(install({settings, {"res/bin/", ""}, {"res/bin/a.csv", "new"}}), "");
  EXPECT_EQ(readFile(to / "res/bin/a.csv"), "new");
  EXPECT_EQ(readFile(to / "res/bin/b.csv"), "stays");
  EXPECT_EQ(readFile(to / "res/client.json"), settings.text);
  EXPECT_FALSE(fs::exists(to / "update.new"));
}

TEST_F(Update, tellsAFaultOfTheDeviceApart) {
  // A file stands where the folder `res` is needed, so a sound archive cannot be written. The
  // prefix lets a caller tell this from a bad archive.
  writeFile(to / "res", "a file, and no folder");
  EXPECT_TRUE(install({settings}).starts_with(UpdateArchive::unwritten));
}

TEST_F(Update, refusesWhatIsNoDataOfOurs) {
  for (auto& bad : Entries{{"../evil.csv", "x"},
                           {"res/../../../evil.csv", "x"},
                           {"/tmp/evil.csv", "x"},
                           {"res/a/../b.csv", "x"},
                           {"res\\..\\evil.csv", "x"},
                           {"pyx.config", "x"},
                           {"world.csv", "x"},
                           {"res/run.so", "x"},
                           {"res/src/app.lua", "x"},
                           {"res/noending", "x"},
                           {"res/link.csv", "/etc/passwd", true}}) {
    // The valid settings go along each time, so only the other entry can be the reason. Even
    // res/a/../b.csv is refused, although it would end up inside `res`.
    EXPECT_NE(install({settings, bad}), "") << bad.name;
    EXPECT_EQ(filesOutside(), 0u) << bad.name;
  }
  EXPECT_NE(install({settings}, "0.5.0.47"), "");  // it would be fetched for ever
  // Without client.json the archive does not tell its version.
  EXPECT_NE(install({{"res/bin/a.csv", "x"}}), "");
  EXPECT_EQ(filesOutside(), 0u);
}

TEST_F(Update, refusesWhatIsDamagedOrForeign) {
  Publisher::pack(archive, {settings});
  auto bytes = *readFile(archive);
  // The entry is found after a blank line and one for another archive, with CRLF line ends.
  auto good = *UpdateArchive::find("\r\nother.zip 1 2\r\n" + us.line("new.zip", bytes), "new.zip");
  // The signature covers the name, so a renamed entry fails, and so does one signed with another
  // publisher's key.
  auto renamed = good, forged = *UpdateArchive::find(Publisher().line("new.zip", bytes), "new.zip");
  renamed.name = "newer.zip";
  for (auto& proof :
       {renamed, forged, UpdateArchive{good.name, good.digest, ""}, UpdateArchive{good.name, good.digest, "zz"}})
    EXPECT_EQ(proof.install(archive, to, "0.5.0.46", us.key()), "is not signed by us");
  // An empty key accepts nothing, not even the good entry.
  EXPECT_EQ(good.install(archive, to, "0.5.0.46", ""), "is not signed by us");
  // One byte short: the signature still holds, but the digest no longer fits the file.
  writeFile(archive, bytes.substr(0, bytes.size() - 1));
  EXPECT_EQ(good.install(archive, to, "0.5.0.46", us.key()), "is damaged");
  writeFile(archive, "no archive");
  EXPECT_EQ(
      UpdateArchive::find(us.line("new.zip", "no archive"), "new.zip")->install(archive, to, "0.5.0.46", us.key()),
      "is no archive");
  EXPECT_EQ(filesOutside(), 0u);
  EXPECT_FALSE(UpdateArchive::find("new.zip 1", "new.zip"));
}
