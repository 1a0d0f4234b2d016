#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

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
  for (auto& room : rooms) {
    size_t files = 0;
    for (auto& file : fs::recursive_directory_iterator(room.folder)) {
      auto ending = file.path().extension();
      if (ending != ".h" && ending != ".cpp") continue;
      files++;
      std::ifstream in(file.path());
      std::string line;
      for (int number = 1; std::getline(in, line); number++) {
        constexpr std::string_view include = "#include \"";
        if (!line.starts_with(include)) continue;
        auto name = line.substr(include.size());
        EXPECT_TRUE(std::ranges::any_of(room.mayInclude, [&](auto& start) { return name.starts_with(start); }))
            << file.path().string() << ":" << number << ": " << line;
        EXPECT_FALSE(ending == ".h" && (name.starts_with("gen/Tables.h") || name.starts_with("gen/Protocol.h")))
            << file.path().string() << ": with all tables or records in it, each change of one compiles everything";
      }
    }
    EXPECT_GT(files, 5u) << room.folder;
  }
}
