/*
 * Shows one of three rankings of the members, chosen by a tab. choose() marks the tab and asks the
 * server; the answer fills the list and sets the time of the next ranking, which a timer counts
 * down each second. _period keeps the choice, so entering the screen again asks for the same
 * ranking anew.
 */
#include <cmath>

#include "gen/protocol/allianceWork.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/Player.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/framework/GlobalTools.h"

/// Who has given the most to the alliance: today, in seven days, and ever.
class UnionDonateRankLayer : public BasicLayer {
public:
  explicit UnionDonateRankLayer(int /*alliance*/) {
    initUI("res/ui/Layer/alliance_manage_donateranking.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto& [tab, period] : tabs) onRelease(ui(ui("Panel_lable"), tab), [this, period] { choose(period); });
    list().setRows(0, {});
    listen(onSCGetGangPointAndHonorRankResp, [this](const SCGetGangPointAndHonorRankResp& r) {
      _renewed = r.nNextRefreshTime;
      show(r.vRankDisplayArray);
    });
    every(1, [this] { showTime(); });
  }

private:
  // The names of the buttons do not tell which ranking they open; this table does, and both the
  // handlers and the marking go by it.
  static constexpr std::pair<const char*, int> tabs[] = {
      {"Button_Alliance_damagereward", EVERYDAY_GANGAPOIT_HONOR_RANKINGS},
      {"Button_Alliance_damageranking", SEVENDAYS_GANGAPOIT_HONOR_RANKINGS},
      {"Button_individual_damageranking", HISTORY_GANGAPOIT_HONOR_RANKINGS}};
  List& list() { return ui<List>("ScrollView_rank"); }

  void onEnter() override { choose(_period); }
  void choose(int period) {
    _period = period;
    // Every tab gets its picture, so the one chosen before loses its mark.
    for (auto& [tab, of] : tabs)
      ui<Button>(ui("Panel_lable"), tab)
          .setFrame(of == period ? "Allianceactivites_an01b.png" : "Allianceactivites_an01a.png");
    networkManager->send2Socket(CSGetGangPointAndHonorRankReq{.nRankType = period});
  }

  void show(const std::vector<MemberPointAndHonorDisplay>& members) {
    ui("Text_noranking").visible = members.empty();
    // The rows are filled later too, when the answer no longer exists, so the callback keeps its
    // own copy of the members. Places follow the server's order; nothing is sorted here.
    list().setRows(members.size(),
                   [this, members](Widget& row, size_t index) { fill(row, members[index], int(index) + 1); });
    showTime();
  }
  void fill(Widget& row, const MemberPointAndHonorDisplay& member, int place) {
    // The length of this array decides how many places have a medal. Place 2 takes highlight[1],
    // which is 128, but leaderBoardNumberIcon[2], as that one is indexed by the place itself.
    // Place 4 gets its number as text.
    constexpr float highlight[] = {255, 128, 64};
    bool medal = place <= int(std::size(highlight));
    ui(row, "Image_selfbord").visible = member.nPid == player().pid;
    ui(row, "Image_highlight").visible = ui(row, "Image_rank").visible = medal;
    if (medal) {
      ui(row, "Image_highlight").opacity = highlight[place - 1];
      ui<Image>(row, "Image_rank").setFrame(uiConfig::leaderBoardNumberIcon[place]);
    }
    ui<Text>(row, "font_rank").setText(medal ? "" : std::to_string(place));
    ui<Text>(row, "text_name").setText(member.strName);
    utils::loadPlayerIcon(ui<Image>(row, "Image_head/img_icon"), member.nIconID);
    ui<Text>(row, "num_donation").setText(utils::toDiamondChar(member.nGangPoint));
    ui<Text>(row, "num_honor").setText(utils::toDiamondChar(member.nHonor));
  }
  void showTime() {
    // Before the first answer _renewed is 0 and the title stays empty. Rounding up shows 12.3
    // seconds as 13, so zero appears only once the time has come.
    ui<Text>("Image_bgrank/Text_title")
        .setText(_renewed ? texts::LeadBoardTips() + GetTime(std::ceil(double(_renewed) - serverNow())) : "");
  }

  int _period = EVERYDAY_GANGAPOIT_HONOR_RANKINGS;
  int _renewed = 0;  // when the next ranking is made; server time
};
OPENS(UnionDonateRankLayer);
