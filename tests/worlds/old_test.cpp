// Worlds that players have: each version opens them, and they are what they were.
#include <sqlite3.h>

#include <fstream>

#include "common/Quests.h"
#include "common/Table.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/task_task.h"
#include "server/Alliances.h"
#include "server/Fleets.h"
#include "server/Rallies.h"
#include "tests/server/Play.h"

namespace fs = std::filesystem;

// Each test works on its own copy of a stored world. run() changes that file directly, so it
// belongs after begin() and before open(), or after world.reset(), while no world has the file
// open.
class OldWorld : public PlayTest<> {
protected:
  static constexpr int rigel = 100001, deneb = 100002;
  OldWorld() { begin(); }
  // Can be called again within a test to start over. The world is closed first, as it works with
  // the file that is about to be replaced.
  void begin() {
    world.reset();
    // fs::remove takes files and empty directories, and throws at a directory that holds
    // something, so the folder has to stay flat.
    for (auto& left : fs::directory_iterator(folder)) fs::remove(left);
    fs::copy(fs::current_path() / "tests/worlds/middle.sqlite", folder / "old");
  }
  // Rows that a SELECT finds are dropped: it shows merely that the statement can be run. A
  // statement that fails makes the test fail with SQLite's own message.
  void run(const std::string& sql) {
    sqlite3* file = nullptr;
    sqlite3_open((folder / "old").c_str(), &file);
    EXPECT_EQ(sqlite3_exec(file, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(file);
    sqlite3_close(file);
  }
  // Does nothing by itself, so any answer but Fine is the world's own refusal to take a turn.
  Refusal turn() {
    return world->turn([] { return Fine; });
  }
  int64_t ships(int who) {
    int64_t all = 0;
    for (auto& force : player(who).data.stData.stForce.vForce) all += force.nAlive;
    return all;
  }
};

TEST_F(OldWorld, isWhatItWas) {
  open("old");
  ASSERT_EQ(world->players().size(), 2u);
  auto& player = this->player(rigel);
  EXPECT_EQ(player.basic().strName, "Rigel");
  EXPECT_EQ(player.has(GAME_RESOURCE_TYPE_RMB), 4521);
  EXPECT_EQ(ships(rigel), 7012);
  EXPECT_EQ(player.own<Fleets>().marches.size(), 3u);
  ASSERT_EQ(std::as_const(*world).own<Rallies>().all.size(), 1u);
  EXPECT_EQ(std::as_const(*world).own<Rallies>().all[0].units.size(), 2u);
  auto& ours = alliance(*world, player.basic().nGangID);
  EXPECT_EQ(ours.title, "Together");
  EXPECT_EQ(ours.board.size(), 1u);
  // ask() and mails() without a player speak for this one from here on.
  pid = rigel;
  ASSERT_EQ(ask(CSPlayerLoginEndReq()), Fine);
  EXPECT_EQ(mails().size(), 5u);  // one is new: friends write now
  for (int hour = 0; hour < 30; hour++) pass(3600);
  EXPECT_TRUE(player.own<Fleets>().marches.empty());  // all are at home again
  // Fleets may lose ships before they are home, so about a thousand of the 7012 may be missing,
  // but not whole fleets.
  EXPECT_GT(ships(rigel), 6000);
}

TEST_F(OldWorld, isLeftToTheVersionThatWroteIt) {
  logSink = nullptr;
  // Besides the high version number, a table gets another name, as a later version might do.
  // Whoever reads the file in spite of its number misses "texts".
  run("PRAGMA user_version=99; ALTER TABLE texts RENAME TO sheets");
  open("old");
  EXPECT_EQ(turn(), NewerWorld);
  world.reset();
  // A world from a later version isn't a damaged one, so it must not be moved aside.
  EXPECT_FALSE(fs::exists(folder / "old.damaged"));
  // The SELECT fails unless "sheets" is still there, which shows that the refused opening left the
  // file alone. Then both changes are undone, and the same file opens with its two players.
  run("SELECT * FROM sheets; ALTER TABLE sheets RENAME TO texts; PRAGMA user_version=0");
  open("old");
  EXPECT_EQ(turn(), Fine);
  EXPECT_EQ(world->players().size(), 2u);
}

TEST_F(OldWorld, isKeptWheneverItIsDamaged) {
  logSink = nullptr;
  // The second round finds the first damaged file still in the folder and has to choose another
  // name rather than write over it.
  for (auto* aside : {"old.damaged", "old.damaged2"}) {
    fs::resize_file(folder / "old", 40960);
    open("old");
    // A new world takes the place of the damaged one, so turns go on.
    EXPECT_EQ(turn(), Fine);
    EXPECT_EQ(world->aside, folder / aside);
    // The same size as after the cut shows that the damaged file itself was put aside, with all
    // that was left of it.
    EXPECT_EQ(fs::file_size(folder / aside), 40960u);
    world.reset();
    fs::copy_file("tests/worlds/middle.sqlite", folder / "old", fs::copy_options::overwrite_existing);
  }
  // The file holds what players own and wrote, so nobody but its owner may read it.
  EXPECT_EQ(fs::status(folder / "old.damaged").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

/// Each row that the world names has gone from its table.
TEST_F(OldWorld, bearsTablesThatLackWhatItNames) {
  std::set<std::string> named;
  open("old");
  auto note = [&](const std::string& text) {
    // Collects each run of digits: {"id":1160,"n":[5,12]} gives 1160, 5 and 12. The inner loop
    // stops behind a number, and the outer step then skips the one sign that ended it. Numbers
    // that are no ids are taken too, which merely removes more rows.
    for (size_t i = 0, from; i < text.size(); i++) {
      for (from = i; i < text.size() && std::isdigit(static_cast<unsigned char>(text[i]));) i++;
      if (i > from) named.insert(text.substr(from, i - from));
    }
  };
  for (auto& player : world->players()) {
    note(toJson(player.data));
    // A march stores the slot that it flies to, not the id of what lies there, so that is looked
    // up on the map.
    for (auto& march : player.own<Fleets>().marches)
      note(std::to_string(sky(*world).thingIn(march.slot, world->now()).value_or(Thing()).id));
  }
  logSink = nullptr;
  auto tables = folder.string() + "-tables";
  for (std::string name : {"map_resource_data", "task_task", "ship_ship", "items_Item", "technology_index",
                           "technology_data", "rescuemission_rescuemission", "alliance_technology_index"}) {
    SCOPED_TRACE(name);
    begin();
    fs::create_directories(tables + "/res/bin");
    // Copies the table without the rows whose first field is a collected number. The line of
    // headings stays, as its first field is no such number.
    std::istringstream rows(*readFile("res/bin/" + name + ".csv"));
    std::ofstream left(tables + "/res/bin/" + name + ".csv");
    for (std::string row; std::getline(rows, row);)
      if (!named.contains(row.substr(0, row.find(',')))) left << row << "\n";
    left.close();
    // The new folder holds this one table, and "." has to supply the others.
    files().setRoots(tables, ".");
    // Tables that are already loaded would hide the shortened file.
    tables::unload();
    open("old");
    // Both players come back and log in, so what they own is read while the rows are missing.
    for (int who : {rigel, deneb}) {
      EXPECT_EQ(world->turn([&] { return world->come(*world->find(who)), Fine; }), Fine);
      EXPECT_EQ(ask(who, CSPlayerLoginEndReq()), Fine);
    }
    for (int hour = 0; hour < 30; hour++) pass(3600);
    EXPECT_EQ(world->players().size(), 2u);
    for (auto& thing : sky(*world).things({Tile(world->find(rigel)->basic().nBasePos)}, world->now()))
      EXPECT_TRUE(thing.kind != Thing::Resource || tables::map_resource_data.find(thing.id)) << "nobody could go there";
    fs::remove_all(tables);
  }
  // The roots and the loaded tables outlive this test, so later ones would read the shortened
  // table without these steps. The world goes first, as it uses the tables.
  world.reset();
  files().setRoots({}, ".");
  tables::unload();
}

/// The line of recommended quests was another one when he did these.
TEST_F(OldWorld, goesOnWhereTheQuestsHaveLed) {
  struct Case {
    int first, last;  // that he has done
    int next;         // 0: whichever comes
  };
  for (auto [first, last, next] : {Case{1120, 1149, 1150},  // all that come before are new
                                   {1102, 1350, 0},         // some of these stand far ahead now
                                   {1102, 1900, 0}}) {
    SCOPED_TRACE(last);
    std::string done = "1001";
    // Builds the ids as one list, such as 1001,1120,1121 and so on up to 1149 for the first case.
    for (int id = first; id <= last; id++) done += "," + std::to_string(id);
    begin();
    run(R"(UPDATE texts SET text='{"open":[],"rewarded":[)" + done +
        R"(],"deeds":[]}' WHERE owner=100001 AND name='quests')");
    open("old");
    pid = rigel;
    ASSERT_EQ(ask(CSPlayerLoginEndReq()), Fine);
    std::vector<int> recommended;
    // Type 1 marks the recommended line, and exactly one quest of it may be offered at a time.
    for (auto& quest : heard<SCPlayerTaskStatusResp>()->taskStatusLst.vPlayerTask)
      if (quest.nTaskType == 1) recommended.push_back(quest.nCurrentTaskId);
    ASSERT_EQ(recommended.size(), 1u);
    EXPECT_TRUE(!next || recommended[0] == next) << recommended[0];
    // Looks at what stands in the line before the recommended quest. "lost" counts later ids,
    // which he hasn't done and would now skip, and "before" counts ids up to the last one done.
    // For 1102 to 1350, at least (1350 - 1102) / 2 = 124 must lie behind him, or the line has sent
    // him back.
    int place = tables::task_task.find(recommended[0])->Propity, lost = 0, before = 0;
    for (auto& quest : tables::task_task) {
      if (quest.id / 1000 != 1 || quest.Propity >= place) continue;
      if (quest.id <= last) before++;
      else lost += quests::isInLine(quest);
    }
    EXPECT_LT(lost, 40);
    EXPECT_GE(before, (last - first) / 2);
  }
}

/// He had done what it asks for, and the line does without it now.
TEST_F(OldWorld, paysForAQuestThatTheLineHasLeft) {
  for (int quest : {1160, 1197, 1289, 11607}) {
    SCOPED_TRACE(quest);
    begin();
    // The quest is stored as open, with a progress of 1000000, and not as rewarded, so its payment
    // is still due.
    run("UPDATE texts SET text='{\"open\":[{\"id\":" + std::to_string(quest) +
        ",\"value\":1000000,\"kind\":1}],\"rewarded\":[1001],\"deeds\":[]}' WHERE owner=100001 AND name='quests'");
    open("old");
    pid = rigel;
    change([this](Player& player) { world->come(player); });
    ASSERT_EQ(ask(CSPlayerLoginEndReq()), Fine);
    EXPECT_EQ(ask(CSPlayerGetRewardRep{.nTaskId = quest}), Fine);
  }
}

/// A clock that stood at some other time for a while.
TEST_F(OldWorld, bearsAWrongClock) {
  open("old");
  int64_t then = world->now();
  // After a leap of 13 years and one minute more, the world has gone on by a minute at most: the
  // leap itself doesn't count.
  pass(13LL * 365 * 86400), pass(60);
  EXPECT_LE(world->now() - then, 60);
  clock.advance(-13. * 365 * 86400);
  pass(60);
  // Two ordinary minutes have passed in all, one on each side of the leap back. The world must
  // have counted at least one of them, and neither leap may show.
  EXPECT_LE(world->now() - then, 120);
  EXPECT_GE(world->now() - then, 60);
}
