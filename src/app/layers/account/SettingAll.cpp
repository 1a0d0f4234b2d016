/*
 * Opens the pages for the account, the help and the flag, and shows the flag of the player's
 * present country on its button.
 */
#include "engine/device/Device.h"
#include "gen/tables/nation_flags.h"
#include "src/app/data/Player.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/util/Navigation.h"

/// The menu of settings.
class SettingAll : public BasicLayer {
public:
  SettingAll() {
    initUI("res/ui/Layer/main_commander_setting.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_setting/Button_account ", [] { utils::createView<AccountSetting>(); });
    onRelease("Panel_setting/Button_instruction", [] { sdkMgr->showFAQ(); });
    onRelease("Panel_setting/Button_flag", [] { utils::pushLayer<SettingNationFlag>(); });
    ui("Panel_setting/Button_instruction").visible = device().android();
  }

private:
  void onEnter() override {
    // Looked up on entering, not in the constructor, so that a country changed between two entries
    // is shown. One without a row in the table leaves the picture as it was.
    auto* flag = tables::nation_flags.find(player().country);
    if (flag) ui<Image>("Panel_setting/Button_flag/Image_1").setFrame(flag->res + ".png");
  }
};
OPENS(SettingAll);
