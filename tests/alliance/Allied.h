/*
 * Sets up a client inside an alliance by way of the data a server would send: first the player,
 * whose data names his alliance, then the list that describes it and a second one. A test opens a
 * screen with open(), acts on it with tap() or write(), and reads the result from `sent`, seen()
 * or rows(). changes() delivers later news about the player.
 */
#pragma once
#include "gen/protocol/alliance.h"
#include "gen/protocol/changes.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// A commander of rank 4 in an alliance that the server has told of, as it would.
class Allied : public Client {
protected:
  static constexpr int own = 7, other = 8, me = 100;

  Allied() {
    auto all = fullBase(10);
    auto& basic = all.stData.stBasic;
    basic.pid = me, basic.strName = "Nova", basic.nRMB = 5000, basic.nJoinedGang = 1;
    basic.nGangID = own, basic.nGangRLevel = 4;
    store().initPlayerData(all);
    networkManager->receive(SCGAlianInfoResp{.galianceInfo = {{summary(own, "NovaVanguard"), summary(other, "Iron")}}});
  }
  static AlianceMainInfo summary(int id, const std::string& name) {
    // The icon stays within 1 to 11: alliance 7 gets 8, alliance 8 gets 9. Two of the four careers
    // have no holder, so a screen meets both cases.
    return {._id = id,
            .nMemMax = 50,
            .nMemNum = 42,
            .nFP = 48215900,
            .stGangName = {{{"Recruit"}, {"Pilot"}, {"Captain"}, {"Admiral"}, {"Commander"}}},
            .nIcon = id % 11 + 1,
            .nJoinLevel = 5,
            .nJoinFP = 20000,
            .strName = name,
            .sShortName = "NVG",
            .strDeclare =
                "We build together, and nobody stands alone. Write on our board before you join, and tell us "
                "where your base is.",
            .strLeader = "Orion",
            .careerInfos = {{{1, "Lyra"}, {2, ""}, {3, "Vega"}, {4, ""}}}};
  }
  static void changes(int type, int id, int to) {
    networkManager->receive(SCPlayerInfoChange{.vItems = {{.nType = type, .nID = id, .nChangeTo = to}}});
  }
  /// Half of them online, the mightiest last.
  std::vector<GangMember> members(int count) {
    // Entry 0 is the player himself, with the pid and rank of the constructor. Entry 1 alone has
    // rank 5; later ones get 1 to 4, as entry 6 gets 3. Even entries have online time 0, while
    // entry 3 was last seen 12000 s ago.
    std::vector<GangMember> all;
    for (int i = 0; i < count; i++)
      all.push_back({.pid = me + i,
                     .nFP = 1000 * (i + 1),
                     .nIcon = 1 + i % 10,
                     .nR = i == 1   ? 5
                           : i == 0 ? 4
                                    : 1 + i % 4,
                     .nOnlineTime = i % 2 ? int32_t(store()._curTime) - 4000 * i : 0,
                     .nCareer = i == 2   ? 1
                                : i == 4 ? 3
                                         : 0,
                     .strName = i ? "Commander " + std::to_string(i) : "Nova"});
    return all;
  }

  template <class Screen, class... A>
  void open(A&&... args) {
    utils::clearViews();
    utils::createView1<Screen>(std::forward<A>(args)...);
    play(.3f);
    // Cleared last, so that requests made by the opening itself do not mix with those the test
    // causes.
    sent.clear();
  }
  // Reads the widget's own flag; a hidden parent does not show here.
  bool seen(const std::string& path) { return at(path).visible; }
  void write(const std::string& path, const std::string& text) {
    tap(path);
    // The text goes in before the focus is given up, so whatever reacts to leaving the field sees
    // the new text.
    at<Edit>(path).setText(text);
    at<Edit>(path).focus(false);
    play(.1f);
  }
  /// The texts of a list's rows, from the top.
  std::string rows(const std::string& list, const std::string& text) {
    // Hidden rows and rows without such a text are skipped. A space follows each text, the last
    // one too: two rows give "Nova Iron ".
    std::string all;
    for (auto& row : at<Scroll>(list).inner().children())
      if (auto* found = row->visible ? dynamic_cast<Text*>(findByPath(*row, text)) : nullptr)
        all += found->text() + " ";
    return all;
  }
};
