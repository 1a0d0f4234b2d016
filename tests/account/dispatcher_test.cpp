// What a dispatcher may answer, and what the login makes of it.
#include "engine/net/Http.h"
#include "server/WebServer.h"
#include "src/app/data/SavedTable.h"
#include "src/app/GlobalVar.h"
#include "src/app/scenes/Scenes.h"
#include "tests/Client.h"

// Runs the login against three small web servers in this process. They answer only while until()
// polls them, so a test that waits in another way gets no reply.
class Dispatcher : public Client {
protected:
  /// A host that gives every question the same answer. Without one it is as if it were down.
  struct Host {
    std::string answer;
    std::vector<server::WebServer::Query> asked;
    // Port 0 leaves the choice of a free port to the system, and address() reads it back. The
    // handler holds `this`, so a Host must stay where it was made. `web` comes last so that it is
    // destroyed before the members its handler uses.
    server::WebServer web{0, false, [this](auto& request) {
                            asked.push_back(request.query);
                            // `answer` is read at each request, so a test can change it between
                            // two questions. An empty one becomes status 500.
                            return server::WebServer::Reply{.status = answer.empty() ? 500 : 200, .body = answer};
                          }};
    // Leaves out the reports of a successful connection, which reach the same host.
    auto questions() const {
      return std::ranges::count_if(asked, [](auto& query) { return !query.contains("connectSuccess"); });
    }
    std::string address() const { return "127.0.0.1:" + std::to_string(web.port()); }
  };
  void login(const std::string& platform = "linux") {
    device().platform = platform;
    // Set at each login, because a login may itself change phpServer, as the last test here shows.
    GlobalVar->phpServer = first.address();
    GlobalVar->spareServer = spare.address();
    GlobalVar->whitelistServer = special.address();
    gApp->enterScene<LoginScene>();
  }
  template <class Condition>
  bool until(Condition condition) {
    // 3600 frames of 1/60 s: a minute of the client's time at most.
    for (int frames = 0; frames < 3600 && !condition(); frames++) {
      for (auto* host : {&first, &spare, &special}) host->web.poll(clock.seconds());
      http().poll();
      play(1 / 60.f);
    }
    return condition();
  }
  // A server address in GlobalVar is the sign of success, so it has to be empty before the login
  // begins.
  bool connects() {
    return until([] { return !GlobalVar->serverIp.empty(); });
  }
  Host first, spare, special;
  const std::string good =
      R"({"UserToken":"me","ServerIP":"127.0.0.1","ServerPort":9,"bTingfu":0,"bWhitelist":0,"GameVer":"0.5.0.45"})";
};

// The bad answers in turn: a failed request, no JSON, JSON that is no object, missing fields, a
// token that is a number, and a port above 65535.
TEST_F(Dispatcher, thatIsNoHelpIsAskedTwiceAndThenThePlayer) {
  for (auto* bad : {"", "<html>busy</html>", "[]", "17", R"({"bTingfu":0})",
                    R"({"bTingfu":0,"UserToken":7,"ServerIP":"127.0.0.1","ServerPort":9})",
                    R"({"bTingfu":0,"UserToken":"me","ServerIP":"127.0.0.1","ServerPort":99999})"}) {
    SCOPED_TRACE(bad);
    first.answer = bad;
    // The count of two holds for each answer alone.
    first.asked.clear();
    login();
    ASSERT_TRUE(until([&] { return top() == "MessageBoxView"; }));
    EXPECT_EQ(first.questions(), 2);
    // The good answer has to be in place before the tap, since the tap makes the login ask again.
    first.answer = good;
    GlobalVar->serverIp.clear();
    play(.3f);
    tap(Vec2{320, 20});  // beside the box
    EXPECT_TRUE(connects());
  }
}

TEST_F(Dispatcher, thatRefusesSaysWhy) {
  first.answer = R"({"result":"false","msg":"Closed for repairs"})";
  login();
  ASSERT_TRUE(until([&] { return top() == "MessageBoxView"; }));
  EXPECT_EQ(text("Panel_confirmspeedup/Text_confirmspeedup"), "Closed for repairs");
}

TEST_F(Dispatcher, isToldWhoAsks) {
  device().model = "Phone & Co";
  device().system = "";
  device().secret = "of this device";
  GlobalVar->server = "localhost:7600";
  // Both signs have a meaning in a query. Unescaped, this token would fall apart into two
  // parameters, and neither the count of nine nor the token would match.
  GameData->userToken = "a&b=c";
  first.answer = good;
  login();
  ASSERT_TRUE(connects());
  // The question itself, then the report that the connection succeeded.
  ASSERT_EQ(first.asked.size(), 2u);
  EXPECT_EQ(first.asked[0].size(), 9u);
  EXPECT_EQ(first.asked[0]["token"], "a&b=c");
  EXPECT_EQ(first.asked[0]["deviceModel"], "Phone & Co");
  EXPECT_EQ(first.asked[0]["av"], "PC");
  EXPECT_EQ(std::ranges::count(first.asked[0]["devid"], '_'), 2);  // the keys for both spellings of the address
  EXPECT_EQ(first.asked[0]["version"], GlobalVar->Version);
  EXPECT_EQ(first.asked[1]["connectSuccess"], "1");
  EXPECT_EQ(GameData->userToken, "me");
}

// `first` has no answer and so fails with 500. It is asked twice before the spare gets its single
// question.
TEST_F(Dispatcher, hasASpareOnPhones) {
  spare.answer = good;
  login("android");
  EXPECT_TRUE(connects());
  EXPECT_EQ(first.questions(), 2);
  EXPECT_EQ(spare.questions(), 1);
}

TEST_F(Dispatcher, sendsSomeOnToAnother) {
  first.answer = spare.answer = R"({"bWhitelist":1})";
  // The 14 characters replaced are "bWhitelist":0 with its quotes. The special server says 1 as
  // well, so the login must take its answer and not be sent on again.
  special.answer = std::string(good).replace(good.find("\"bWhitelist\":0"), 14, "\"bWhitelist\":1");
  login("android");
  EXPECT_TRUE(connects());
  EXPECT_EQ(GlobalVar->phpServer, special.address());
}
