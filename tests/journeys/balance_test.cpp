#include <fstream>

#include "common/Buildings.h"
#include "common/Parameters.h"
#include "tests/Play.h"

/// Whoever balances the game changes a number in a table, and both sides go by it.
class Balance : public Play {
protected:
  /// What those rows hold from the next start on.
  void set(const std::map<int, int>& values) {
    std::ifstream given("res/bin/para_para.csv");
    auto path = phone / "res/bin/para_para.csv";
    std::filesystem::create_directories(path.parent_path());
    std::ofstream changed(path);
    std::string line;
    for (std::getline(given, line), changed << line << "\n"; std::getline(given, line);) {
      auto value = values.find(std::stoi(line));
      if (value == values.end()) changed << line << "\n";
      else changed << value->first << "," << value->second << ",,-1\n";
    }
  }
  int price() { return std::stoi(find<Text>("Panel_buy_confirm/Button_confirm/num_gold").text()); }
  template <class T = Widget>
  T& find(const std::string& path) {
    return *dynamic_cast<T*>(findByPath(utils::screens().top()->widget(), path));
  }
};

TEST_F(Balance, aRobotCostsWhatIsAskedForIt) {
  set({{para::RobotPrice, 90}, {para::FirstRobotSeconds, 1}});
  start();
  ASSERT_TRUE(reaches("MainScene"));
  utils::clearViews();
  server->world.turn([&] {  // from level 2 on there is a second one
    server->world.find(player().pid)->building(buildings::CentrePlace)->nLevel = 2;
    return server::Fine;
  });
  play(1);
  int before = player().nRMB;
  tap("Panel_progress/Panel_progress_bar_extra");
  ASSERT_TRUE(shows("BuyConfirmSwishingView"));
  int asked = price();
  EXPECT_EQ(asked, 180);
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_TRUE(until([&] { return player().nRMB < before; }, 5));
  EXPECT_EQ(before - player().nRMB, asked);
}
