#include "gen/protocol/changes.h"
#include "server/Rules.h"

namespace server {

/// The levels that a commander has reached while he was away: his client celebrates each that it hears of.

namespace {
struct Levels {
  static constexpr auto name = "levels";
  int told = 0;        // the last one that his client has heard of
  bool hears = false;  // it has its snapshot, and is told what changes
  void fields(Fields& f) { f("told", told), f("hears", hears); }
};
}  // namespace

static int levelOf(const Player& player) { return player.data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel; }

static const Rules rules{
    begins("levels", [](Player& player) { player.own<Levels>().told = levelOf(player); }),
    comes([](Player& player) { player.own<Levels>().hears = false; }),
    enters([](Player& player) {
      auto& levels = player.own<Levels>();
      SCPlayerInfoChange news;
      while (levels.told < levelOf(player))
        news.vLevelDatas.push_back({LEVEUP_TYPE_LEVEL, LEVEL_CHANGE_LEVEL, ++levels.told});
      if (!news.vLevelDatas.empty()) player.say(news);
      levels.hears = true;
    }),
    derives([](Player& player) {
      auto& levels = std::as_const(player).own<Levels>();
      if (levels.hears && levels.told != levelOf(player) && player.world.isHere(player.pid))
        player.own<Levels>().told = levelOf(player);
    }),
};

}  // namespace server
