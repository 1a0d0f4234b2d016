// From the start of the program to the base, and what may come between.
#include "gen/protocol/session.h"
#include "gen/tables/resData_res.h"
#include "server/Accounts.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/HandOver.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "tests/Archive.h"
#include "tests/Play.h"

class Login : public Play {};

// start() sets the pid back to 0, so the pid that comes back after the second login was not simply
// left in the client's memory.
TEST_F(Login, aNewPlayerGetsABaseAndKeepsIt) {
  ASSERT_TRUE(reaches("MainScene"));
  int pid = player().pid;
  EXPECT_GT(pid, 0);
  // Polled, because the server entry may arrive later than the scene.
  EXPECT_TRUE(until([] { return store().myServer(); }));
  start();
  // Without this zero the last comparison could pass on a value from the first run.
  EXPECT_EQ(player().pid, 0);
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().pid, pid);
}

TEST_F(Login, leadsHomeAfterAVisitToAnotherServer) {
  ASSERT_TRUE(reaches("MainScene"));
  int pid = player().pid;
  // The first server is moved aside alive and not destroyed, so what it knows of the player stays.
  // The other one has a data folder of its own and meets him as a stranger.
  auto home =
      std::exchange(server, std::make_unique<LocalServer>(clock, LocalServer::Options{.data = data / "elsewhere"}));
  start();
  ASSERT_TRUE(reaches("MainScene"));
  // This assignment also destroys the server in "elsewhere"; the client has to find its old base
  // without help from there.
  server = std::move(home);
  start();
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().pid, pid);
}

TEST_F(Login, tellsThatAnotherWindowPlaysHere) {
  expected = "server: ";  // that the file is locked
  // The argument is built before std::exchange hands the old server over, so for a while two
  // servers stand on the same folder. `first` has to live until the message has been read.
  auto first =
      std::exchange(server, std::make_unique<LocalServer>(clock, LocalServer::Options{.data = data / "server"}));
  start();
  ASSERT_TRUE(shows("MessageBoxView"));
  play(.5f);
  shot("login-taken");
  EXPECT_EQ(text("Panel_confirmspeedup/Text_confirmspeedup"),
            "Your Base is open in another window. Close that one, then try again.");
  // Gives the folder up. Only after that can the button lead on to the base.
  first.reset();
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(reaches("MainScene"));
}

/// Or two devices would throw each other out for ever.
TEST_F(Login, waitsForThePlayerWhenAnotherDeviceHasTakenHisBase) {
  ASSERT_TRUE(reaches("MainScene"));
  // No second device takes part: the notice goes straight into receive(), as if the server had
  // sent it.
  networkManager->receive(NotifyCloseClient());
  ASSERT_TRUE(shows("MessageBoxView"));
  // A minute without a tap. A client that logged in again by itself would have left LoginScene or
  // be connected by the end of it.
  play(60);
  shot("login-ended");
  EXPECT_EQ(director->scene()->name, "LoginScene");
  EXPECT_FALSE(networkManager->isConnected());
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(reaches("MainScene"));
}

TEST_F(Login, waitsWhileTheGameIsClosed) {
  server->dispatcher["bTingfu"] = 1;
  start();
  // A lambda, so that the panel is looked up anew in the current scene at each poll.
  auto notice = [] { return findByPath(*director->scene()->children()[0], "Panel_maintance"); };
  ASSERT_TRUE(until([&] { return notice()->visible; }));
  play(10);
  EXPECT_EQ(director->scene()->name, "LoginScene");
  server->dispatcher["bTingfu"] = 0;
  start();
  EXPECT_TRUE(reaches("MainScene"));
}

TEST_F(Login, leadsBackAfterTheConnectionWasCut) {
  ASSERT_TRUE(reaches("MainScene"));
  int pid = player().pid;
  // Only observes the scene. Its expiry shows after the tap that the old base was really destroyed
  // and not kept under the new one.
  auto home = director->scene()->life();
  utils::createView1<ChatMainLayer>();
  // Looked up at each use, because the chat opened after the second login is another object; a
  // reference from before the cut would dangle.
  auto field = []() -> Edit& {
    return dynamic_cast<Edit&>(*findByPath(utils::screens().top()->widget(), "Panel_bottom/TextField_1"));
  };
  field().setText("Hello");
  // No frame is played between this request and the cut, so its answer is still due when the line
  // goes.
  networkManager->send2Socket(CSSetCountryReq{.country = "FR"});
  ASSERT_FALSE(handOver.waiting.expired());
  cut();
  ASSERT_TRUE(shows("MessageBoxView"));
  EXPECT_TRUE(handOver.waiting.expired());  // nobody waits for that answer any more
  play(.5f);
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(home.expired());
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().pid, pid);
  utils::createView1<ChatMainLayer>();
  EXPECT_EQ(field().text(), "Hello");
  // A wait left over from the lost request would show here: this one has to be answered and its
  // wait has to end.
  networkManager->send2Socket(CSSetCountryReq{.country = "DE"});
  EXPECT_TRUE(until([] { return handOver.waiting.expired(); }));
}

/// The second player sees nothing that belonged to the first.
TEST_F(Login, aNewGameBeginsWithoutATrace) {
  ASSERT_TRUE(reaches("MainScene"));
  int first = player().pid;
  auto token = GameData->userToken;
  // Gives the first player something to leave behind; otherwise the count of 0 at the end would
  // prove nothing.
  itemMgr->initData({{.nItemID = 11201, .nCnt = 5}});
  // The tap happens in MainScene, so waiting for that scene alone could be satisfied by the old
  // one. The end of the old emailMgr marks the point from which reaching it counts.
  auto before = emailMgr->life();
  utils::createView<WarningView>("", Callback<>(), 1);
  play(.5f);
  tap("Panel_confirmspeedup/Button_confirm");
  ASSERT_TRUE(until([&] { return before.expired(); }));
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_NE(player().pid, first);
  EXPECT_NE(GameData->userToken, token);
  EXPECT_EQ(itemMgr->getItemCountByID(11201), 0);
}

/// The server of older versions forgets who he is before it looks for room.
TEST_F(Login, aNewGameThatCannotBeginLeavesTheOldOne) {
  ASSERT_TRUE(reaches("MainScene"));
  int first = player().pid;
  // The first player already fills a server that takes one.
  server->world.mostPlayers = 1;
  server->world.turn([&] {
    auto& account = server->world.find(first)->own<server::Account>();
    // Only the token is carried over; all other fields fall back to their defaults.
    account = {.token = account.token};
    return server::Fine;
  });
  GameData->resetGameData();
  start();
  ASSERT_TRUE(shows("MessageBoxView"));
  EXPECT_EQ(text("Panel_confirmspeedup/Text_confirmspeedup"), "This server takes no new players.");
  play(.5f);
  // The second attempt has to end at the same pid, although the server is still full.
  tap("Panel_confirmspeedup/Button_upgradenow");
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().pid, first);
}

TEST_F(Login, aTokenThatNobodyKnowsIsNoDeadEnd) {
  server->dispatcher["UserToken"] = "nobody";
  start();
  ASSERT_TRUE(shows("MessageBoxView"));
  // Has to go before the tap, or the next login would meet the unknown token again.
  server->dispatcher.erase("UserToken");
  play(.5f);
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(reaches("MainScene"));
}

/// A host with an update from this version to a newer one.
class Updates : public Login {
protected:
  // The line is written before start(), so that it is there for the first look. The key is set
  // after start(), before the test plays a frame. An empty line stands for a host that offers
  // nothing.
  void offer(const std::string& line) {
    writeFile(host / "version.html", line);
    start("android");
    GlobalVar->updateKey = us.key();
  }
  const Publisher us;
  const std::filesystem::path host = data / "server/update";
  // `now` is a copy, since GlobalVar->Version changes during an update. `name` is built from the
  // two members before it and has to stay behind them. Its ending _3 is the versionCount expected
  // after the installation.
  const std::string now = GlobalVar->Version, next = "0.5.0.1000", name = now + "_" + next + "_3.zip";
};

TEST_F(Updates, areInstalledAndTheClientStartsAgain) {
  auto settings = *readFile("res/client.json");
  settings.replace(settings.find(now), now.size(), next);
  // The settings carry the new version number, and 77 is the mark by which the last line knows
  // that the table came out of the update.
  Publisher::pack(host / next / name,
                  {{"res/client.json", settings},
                   {"res/bin/resData_res.csv", "id:int,Res:text,GetResSpeed:int,Weight:int\n1,Crystal,77,1\n"}});
  // The line is made from the bytes of the packed file, so pack() has to come first.
  offer(us.line(name, *readFile(host / next / name)));
  ASSERT_TRUE(until([&] { return GlobalVar->Version == next; }));
  EXPECT_EQ(GameData->version, next);
  EXPECT_EQ(GameData->versionCount, 3);
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(tables::resData_res.find(1)->GetResSpeed, 77);
}

/// Longer than a socket takes at once, and with sheets that are shown already.
TEST_F(Updates, mayComeWhileHeStandsOnTheBase) {
  start("android");
  GlobalVar->updateKey = us.key();
  ASSERT_TRUE(reaches("MainScene"));
  shot("update-before");
  auto settings = *readFile("res/client.json");
  settings.replace(settings.find(now), now.size(), next);
  // 40 copies of 1 MiB of random bytes. Such bytes hardly shrink, and the copies lie farther apart
  // than the 32 KiB window of deflate, so the file stays near 40 MiB even if it is compressed.
  std::string noise(1 << 20, 0), large;
  for (char& byte : noise) byte = char(gameRandom().whole(0, 255));
  for (int i = 0; i < 40; i++) large += noise;
  std::vector<Publisher::Entry> entries{{"res/client.json", settings}, {"res/sound/noise.wav", large}};
  for (std::string sheet : {"main_city", "main_city_2"})
    for (std::string ending : {".plist", ".png"})
      entries.push_back({"res/ui/Texture/" + sheet + ending, *readFile("res/ui/Texture/" + sheet + ending)});
  Publisher::pack(host / next / name, entries);
  writeFile(host / "version.html", us.line(name, *readFile(host / next / name)));
  // The offer was written while he was already in the base. The cut sends him through the login
  // again, and there he gets the update.
  cut();
  ASSERT_TRUE(shows("MessageBoxView"));
  play(.5f);
  tap("Panel_confirmspeedup/Button_upgradenow");
  ASSERT_TRUE(until([&] { return GlobalVar->Version == next; }, 600));
  ASSERT_TRUE(reaches("MainScene"));
  shot("update-after");
}

TEST_F(Updates, thatNobodyOffersAreDoneWithout) {
  // The server names a newer version while the host's line is empty; he has to get in with the one
  // he has.
  server->dispatcher["GameVer"] = next;
  offer("");
  EXPECT_TRUE(reaches("MainScene"));
}

TEST_F(Updates, thatAreDamagedLeadBack) {
  writeFile(host / next / name, "half of it");
  // The line is made for other bytes than the host holds, so the download cannot match it.
  offer(us.line(name, "all of it"));
  ASSERT_TRUE(shows("MessageBoxView"));
  // From here on the server names the version he already has, and the damaged file no longer
  // stands in his way.
  server->dispatcher["GameVer"] = now;
  play(.5f);
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(reaches("MainScene"));
}

TEST_F(Updates, thatFindNoRoomSaySo) {
  writeFile(host / next / name, "any");
  // A folder with something in it takes the name of the part file, so no file can be opened there
  // for writing. That makes saving fail without filling a disk.
  std::filesystem::create_directories(data / (now + "_" + next + ".zip.part") / "in the way");
  offer(us.line(name, "any"));
  ASSERT_TRUE(shows("MessageBoxView"));
  EXPECT_TRUE(text("Panel_confirmspeedup/Text_confirmspeedup").starts_with("Your game cannot be saved."));
}

/// Half an update and what came out of it may be all the room that there is.
TEST_F(Updates, takeTheRoomOfOneThatWasStopped) {
  // One leftover is an archive named after two versions, the other a file in the unpacking folder.
  // my_pictures.zip is a zip as well but has no such name, and must stay.
  auto left = {data / "0.5.0.1_0.5.0.2.zip", data / "update.new/res/bin/half.csv"};
  for (auto& file : left) writeFile(file, "x");
  writeFile(data / "my_pictures.zip", "x");
  writeFile(host / next / name, "any");
  // The bytes do not match this line either, so the leftovers have to go without an update being
  // completed.
  offer(us.line(name, "other"));
  EXPECT_TRUE(
      until([&] { return std::ranges::none_of(left, [](auto& file) { return std::filesystem::exists(file); }); }));
  EXPECT_TRUE(std::filesystem::exists(data / "my_pictures.zip"));
}

TEST_F(Updates, ofTheWholeClientComeFromTheStore) {
  server->dispatcher["GameVer"] = "0.6.0.1";
  start("android");
  ASSERT_TRUE(shows("UpdateNoticeLayer"));
  // Nobody taps for half a minute; the notice must neither close nor let him pass.
  play(30);
  EXPECT_EQ(top(), "UpdateNoticeLayer");
}
