/*
 * Shows the player's own name, level, experience, stamina and portrait, and leads on to renaming,
 * portraits, settings, rankings and details. Everything on display is read afresh by show(), which
 * runs on entering and on each of three events, so no copy of the player's data is kept here. The
 * handlers only open other screens or send a request.
 */
#include "common/Parameters.h"
#include "gen/protocol/commander.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Toast.h"

/// The player's own page.
class CommanderLayer : public BasicLayer {
public:
  CommanderLayer() {
    initUI("res/ui/Layer/commander_main.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_commanderinfo/Image_changename", [] { utils::createView1<CommanderRenameView>(); });
    for (auto* path : {"Panel_commanderinfo/Panel_headimg", "Panel_portrait/Button_changeicon"})
      onRelease(path, [] { utils::createView1<ChangeCommanderIconLayer>(); });
    onRelease("Panel_bottom/Button_leaderboard", [] { openRanking(); });
    onRelease("Panel_bottom/Button_setting", [] { utils::createView<SettingAll>(); });
    // Only asks the server, with the player's own pid; this layer neither waits for the answer nor
    // handles it.
    onRelease("Panel_bottom/Button_info",
              [] { networkManager->send2Socket(CSCheckCommanderInfoReq{.pid = player().pid}); });
    for (auto event : {REFRESH_NICKNAME, REFRESH_PLAYER_ICON, UPDATE_RES}) listen(event, [this] { show(); });
  }

private:
  void onEnter() override { show(); }
  void show() {
    auto& info = ui("Panel_commanderinfo");
    auto& level = store().getLevelInfo(LEVEUP_TYPE_LEVEL);
    ui<Text>(info, "Text_id").setText(player().strName);
    ui<Text>(info, "Text_lv").setText(texts::AttkLevelTips() + std::to_string(level.nLevel));
    commander::showProgress(ui(info, "Panel_exp"), level.nValue, level.nMax);
    commander::showProgress(ui(info, "Panel_sta"), player().nTili, player().nTiliMax);
    utils::loadPlayerIcon(ui<Image>(info, "Panel_headimg/Image_headicon"), player().nIconID);
    utils::loadPlayerPortrait(ui<Image>("Panel_portrait/Image_portrait"), player().nIconID);
  }
  static void openRanking() {
    // The rankings open at the required level itself: if that is 5, a command center of level 4
    // gets the toast and one of level 5 gets in.
    int level = utils::getParaValue(para::RankingLevel);
    if (buildMgr().levelOf(buildings::CommandCenter) < level) return utils::toast(texts::unLockRankTips(level));
    utils::pushLayer<RankMainLayer>();
  }
};
OPENS(CommanderLayer);
