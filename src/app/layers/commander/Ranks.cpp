/*
 * Offers six leaderboards and shows the chosen one with the player's own place. A tap on the main
 * layer passes type, title and value caption to the detail layer, which asks the server each time
 * it is entered. The answer is stored in _info, and showRows() then builds the list from it in
 * steps. Alliances and commanders share the same rows, told apart by _alliances, which is settled
 * by the type.
 */
#include "gen/protocol/tasks.h"
#include "gen/Texts.h"
#include "gen/texts/commander.h"
#include "src/app/config/uiConfig.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"

/// The leaderboards to choose from.
class RankMainLayer : public BasicLayer {
public:
  RankMainLayer() {
    initUI("res/ui/Layer/main_commander_leaderboard.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    struct Board {
      const char* panel;
      int type;
      std::string (*value)();
    };
    // The value caption is kept as a function and called at the tap, while the title is read from
    // the panel when the layer is built.
    for (auto& [panel, type, value] :
         {Board{"Panel_alliancepower", ALLIANCE_POWER_RANKINGS, texts::commander::rankedByPower},
          {"Panel_alliancekills", ALLIANCE_KILL_RANKINGS, texts::commander::rankedByKills},
          {"Panel_commanderpower", COMMANDER_POWER_RANKINGS, texts::commander::rankedByPower},
          {"Panel_commanderkills", COMMANDER_KILL_RANKINGS, texts::commander::rankedByKills},
          {"Panel_baselevel", COMMANDER_BASE_RANKINGS, texts::commander::rankedByBaseLevel},
          {"Panel_commanderlevel", COMMANDER_LEVEL_RANKINGS, texts::commander::rankedByLevel}})
      onRelease(panel, [title = ui<Text>(ui(panel), "Text_title").text(), type, value] {
        utils::pushLayer<RankDetailLayer>(type, title, value());
      });
  }
};
OPENS(RankMainLayer);

/// One of them, as the server ranks it.
class RankDetailLayer : public BasicLayer {
public:
  RankDetailLayer(int type, const std::string& title, const std::string& value)
      : _type(type), _alliances(type == ALLIANCE_POWER_RANKINGS || type == ALLIANCE_KILL_RANKINGS) {
    initUI("res/ui/Layer/main_commander_leaderboard_details.xml");
    ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(title));
    ui<Text>("Panel_mine/Text_value").setText(utils::capitals(value));
    // Own rank, notice and list are emptied here, so nothing from the layout shows as a result
    // before the answer comes.
    ui<Text>("Panel_mine/Text_myrank").setText("");
    ui("Panel_mine/Text_norank").visible = false;
    list().setRows(0, {});
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_topbar/Button_info",
              [] { utils::createView<DailyRewardInfoLayer>(texts::leaderBoardHelpText()); });
    listen(onSCGetRanksInfoResp, [this](const SCGetRanksInfoResp& r) { show(r.rankinfo); });
  }

private:
  // The listener is already set by the constructor, so the answer cannot come before it.
  void onEnter() override { networkManager->send2Socket(CSGetRanksInfoReq{.nRankType = _type}); }
  List& list() { return ui<List>("ScrollView_rank"); }
  void show(const RankInfo& info) {
    // Counts from 1, with -1 for a player who is not ranked.
    int mine = info.nMyRankIndex;
    ui("Panel_mine/Text_norank").visible = mine == -1;
    ui<Text>("Panel_mine/Text_myrank").setText(mine == -1 ? "" : texts::MyRankTips() + utils::toDiamondChar(mine));
    ui("Text_nobody").visible = info.vItem.empty();
    // The rows are filled long after this call, when the message itself may be gone, so they need
    // a copy.
    _info = info;
    // Starting from 0 clears the rows of an earlier answer before the first ten appear.
    showRows(0);
  }
  /// Ten more come at a time.
  void showRows(size_t count) {
    constexpr size_t more = 10;
    constexpr float pause = .3f;  // seconds
    // With 25 entries this runs for 0, 10, 20 and 30: the last is cut to 25 rows and sets no
    // further timer.
    list().setRows(std::min(count, _info.vItem.size()), [this](Widget& row, size_t index) {
      fill(row, _info.vItem[index], int(index) + 1);
      // The index counts from 0 and the rank from 1, hence the + 1. An unranked player's -1
      // matches no row.
      ui(row, "Image_own").visible = int(index) + 1 == _info.nMyRankIndex;
    });
    if (count < _info.vItem.size()) after(pause, [this, count] { showRows(count + more); });
  }
  void fill(Widget& row, const RankInfoItem& item, int place) {
    constexpr float highlight[] = {255, 128, 64};
    // The first three get a medal in place of the number, and a highlight that grows fainter: 255,
    // 128, 64. That array is indexed from 0, so it takes place - 1, while the icons are indexed by
    // the place itself.
    bool medal = place <= 3;
    ui(row, "Image_odd").visible = place % 2;
    ui(row, "Image_even").visible = place % 2 == 0;
    ui(row, "Image_highlight").visible = ui(row, "Image_medal").visible = medal;
    ui(row, "Text_rank").visible = !medal;
    if (medal) {
      ui(row, "Image_highlight").opacity = highlight[place - 1];
      ui<Image>(row, "Image_medal").setFrame(uiConfig::leaderBoardNumberIcon[place]);
    }
    ui<Text>(row, "Text_rank").setText(utils::toDiamondChar(place));
    ui<Text>(row, "Text_num").setText(utils::toDiamondChar(item.nViewValue));
    ui<Text>(row, "Text_name").setText(item.sBaseDes);
    auto& below = ui<Text>(row, "Text_des");
    // An alliance has its second line even when the description is empty; a commander without one
    // gets no text, which moves the name below.
    below.setText(_alliances                ? texts::RankDetailAllianceCommanderTips() + item.sBottomDes
                  : item.sBottomDes.empty() ? ""
                                            : texts::RankDetailAllianceTips() + item.sBottomDes);
    // With a second line the name sits 34 above it: a line at 20 puts the name at 54.
    ui(row, "Text_name").pos.y =
        below.text().empty() ? row.size.y / 2 : below.pos.y + 34;  // alone it stands in the middle
    ui(row, "Panel_headimg").visible = !_alliances;
    ui(row, "Panel_banner").visible = _alliances;
    // nIcon is an alliance emblem or a commander's portrait, depending on the kind of board.
    if (_alliances) utils::doUnionIcon(ui<Image>(row, "Panel_banner/Image_banner"), item.nIcon);
    else utils::loadPlayerIcon(ui<Image>(row, "Panel_headimg/Image_headicon"), item.nIcon);
  }
  const int _type;
  // Decides how each row reads nIcon and sBottomDes, so it must agree with the type requested.
  const bool _alliances;
  RankInfo _info;
};
OPENS(RankDetailLayer);
