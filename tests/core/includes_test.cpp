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

/// In the app too, from what it knows up to its scenes. Only the lists of screens can be had from below: whoever opens
/// one needs no more. What the app knows opens none.
TEST(Includes, pointDownInTheApp) {
  const std::string app = "src/app/";
  const std::vector<std::vector<std::string>> floors{
      {"config/", "data/", "net/", "Events.h", "GlobalVar.h", "HandOver.h", "Services.h"},
      {"util/", "MyApp.h", "Notices.h"},
      {"modules/"},
      {"layers/"},
      {"scenes/"}};
  auto floorOf = [&](const std::string& path) {
    for (size_t floor = 0; floor < floors.size(); floor++)
      for (auto& room : floors[floor])
        if (path.starts_with(app + room)) return floor;
    return floors.size();  // what puts it all together
  };
  eachInclude(app, [&](const std::string& name, const std::string& file, const std::string& where) {
    auto own = floorOf(file);
    bool opens = own > 0 && name.ends_with("/Screens.h");
    EXPECT_TRUE(!name.starts_with(app) || opens || floorOf(name) <= own) << where;
  });
}
