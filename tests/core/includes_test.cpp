#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

/// Every include of a folder's files, with where it stands.
template <class F>
static void eachInclude(const std::string& folder, F visit) {
  size_t files = 0;
  for (auto& file : fs::recursive_directory_iterator(folder)) {
    auto ending = file.path().extension();
    if (ending != ".h" && ending != ".cpp") continue;
    files++;
    std::ifstream in(file.path());
    std::string line;
    for (int number = 1; std::getline(in, line); number++) {
      constexpr std::string_view include = "#include \"";
      if (line.starts_with(include))
        visit(line.substr(include.size(), line.rfind('"') - include.size()), file.path().string(),
              file.path().string() + ":" + std::to_string(number) + ": " + line);
    }
  }
  EXPECT_GT(files, 5u) << folder;
}

/// Includes point one way: engine, framework, app. The server shares the wire and the tables with the client, and
/// nothing else.
TEST(Includes, pointOneWay) {
  struct Room {
    std::string folder;
    std::vector<std::string> mayInclude;
  } rooms[] = {
      {"engine/", {"engine/"}},
      {"src/framework/", {"engine/", "src/framework/"}},
      {"src/app/", {"engine/", "src/framework/", "src/app/", "common/", "gen/"}},
      {"common/", {"engine/core/", "engine/net/", "common/", "gen/"}},
      {"server/", {"engine/core/", "engine/net/", "common/", "gen/", "server/"}},
  };
  for (auto& room : rooms)
    eachInclude(room.folder, [&](const std::string& name, const std::string& file, const std::string& where) {
      EXPECT_TRUE(std::ranges::any_of(room.mayInclude, [&](auto& start) { return name.starts_with(start); })) << where;
      EXPECT_FALSE(file.ends_with(".h") && (name == "gen/Tables.h" || name == "gen/Protocol.h"))
          << where << ": with all tables or records in it, each change of one compiles everything";
    });
}

namespace {
/// The rooms of a folder from the ground up. What they leave out stands on top, and puts them all together.
struct Floors {
  std::string folder;
  std::vector<std::vector<std::string>> rooms;
  size_t floorOf(const std::string& path) const {
    for (size_t floor = 0; floor < rooms.size(); floor++)
      for (auto& room : rooms[floor])
        if (path.starts_with(folder + room)) return floor;
    return rooms.size();
  }
  bool mayInclude(const std::string& file, const std::string& name) const {
    return !name.starts_with(folder) || floorOf(name) <= floorOf(file);
  }
};
}  // namespace

/// What paints knows nothing of what is painted.
TEST(Includes, pointDownInTheEngine) {
  const Floors engine{"engine/", {{"core/"}, {"audio/", "device/", "draw/", "net/"}, {"scene/"}, {"ui/"}}};
  eachInclude(engine.folder, [&](const std::string& name, const std::string& file, const std::string& where) {
    EXPECT_TRUE(engine.mayInclude(file, name)) << where;
  });
}

/// In the app from what it knows up to its scenes. Only the lists of screens can be had from below: whoever opens one
/// needs no more. What the app knows opens none.
TEST(Includes, pointDownInTheApp) {
  const Floors app{"src/app/",
                   {{"check/", "config/", "net/", "Events.h", "GlobalVar.h", "HandOver.h", "Services.h"},
                    {"data/"},
                    {"util/", "MyApp.h", "Notices.h"},
                    {"modules/"},
                    {"layers/"},
                    {"scenes/"}}};
  eachInclude(app.folder, [&](const std::string& name, const std::string& file, const std::string& where) {
    bool opens = app.floorOf(file) > 1 && name.ends_with("/Screens.h");
    EXPECT_TRUE(opens || app.mayInclude(file, name)) << where;
  });
}
