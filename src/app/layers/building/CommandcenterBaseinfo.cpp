/*
 * Shows the hourly production of each resource, with the fleet's upkeep taken from the
 * electricity. The numbers are read from the player's data on entering and aren't followed
 * afterwards. write() puts down a rate, and showLate() wraps it for the two resources that can
 * still be locked.
 */
#include "gen/ProtocolConst.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"

/// What the base produces in an hour, and what the fleet takes of it.
class CommandcenterBaseinfo : public BuildingLayer {
public:
  CommandcenterBaseinfo() {
    initUI("res/ui/Layer/city_build_commandcenter_baseinfo.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
  }

private:
  void onEnter() override {
    ui<Text>("Panel_topbar/Text_title")
        .setText(utils::capitals(texts::CommonderCenterTitle(buildMgr().levelOf(buildings::CommandCenter))));
    int electricity = income(GAME_RESOURCE_TYPE_ELEC), upkeep = playerDataMgr->getUpKeepNum();
    write("Panel_cry/Text_item_num", income(GAME_RESOURCE_TYPE_CRYSTAL));
    write("Panel_elec/Text_item_num", electricity);
    write("Panel_elec/Text_item_num_0", upkeep);
    // May be negative: an income of 1200 with an upkeep of 1500 gives -300, in the colour for a
    // lack.
    write("Panel_elec/Text_item_num_1", electricity - upkeep)
        .setColor(themeText(electricity < upkeep ? "lack" : "gain").color);
    showLate("Panel_gas/Text_item_num", utils::canSeeGas(), GAME_RESOURCE_TYPE_GAS, texts::baseInfoGasLock());
    showLate("Panel_anit/Text_item_num", utils::canSeeAni(), GAME_RESOURCE_TYPE_ANTIMASTER, texts::baseInfoAntiLock());
  }
  static int income(int resource) {
    auto& all = store()._playerData.stResouce.vRes;
    // A resource that the player's list doesn't reach counts as 0.
    return size_t(resource) < all.size() ? all[size_t(resource)].nBasePdu : 0;
  }
  // Returns the text so that the caller can colour it.
  Text& write(const char* path, int perHour) {
    auto& text = ui<Text>("Panel_list/" + std::string(path));
    text.setText(utils::toDiamondChar(perHour) + "/h");
    return text;
  }
  void showLate(const char* path, bool open, int resource, const std::string& lock) {
    auto& text = write(path, income(resource));
    // Replaces the rate that write() has just set, so a locked resource shows the reason and no
    // number.
    if (!open) text.setText(lock);
    text.setColor(themeText(open ? "value" : "lack").color);
  }
};
OPENS(CommandcenterBaseinfo);
