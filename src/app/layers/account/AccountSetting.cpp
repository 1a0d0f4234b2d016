/*
 * Fills the account page with the player's name, portrait, server and level whenever it is
 * entered, and leads on to binding, switching and a new game, each on a screen of its own. Whether
 * the account is bound is drawn by showBinding() alone, so an ACCOUNT_SETTING event can refresh
 * that part without touching the rest.
 */
#include "gen/ProtocolConst.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Navigation.h"

/// Whose game this is, and what keeps it safe.
class AccountSetting : public BasicLayer {
public:
  AccountSetting() {
    initUI("res/ui/Layer/setting_account.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bind/Button_bind", [] { utils::createView<AccountBinding>(Account::bind); });
    onRelease("Panel_bottom/Button_switch", [] { utils::createView<AccountBinding>(Account::change); });
    onRelease("Panel_bottom/Button_newgame", [] { utils::createView<AccountServerSelection>(); });
    listen(ACCOUNT_SETTING, [this] { showBinding(); });
  }

private:
  void onEnter() override {
    auto& store = ::store();
    auto& head = ui("Panel_commanderinfo/Panel_head");
    ui<Text>(head, "Text_id").setText(store._playerData.stBasic.strName);
    utils::loadPlayerIcon(ui<Image>(head, "Panel_headimg/Image_headicon"), store._playerData.stBasic.nIconID);
    // myServer() may yield null, and then the zone is left blank.
    ui<Text>(head, "Text_zonetitle/Text_zonenum").setText(store.myServer() ? store.myServer()->sName : "");
    ui<Text>(head, "Text_zonetitle_0/Text_zonenum")
        .setText(std::to_string(store.getLevelInfo(LEVEUP_TYPE_LEVEL).nLevel));
    showBinding();
  }
  // An empty channelID is what counts as unbound. The two groups of texts get opposite values, so
  // one group shows while the other hides.
  void showBinding() {
    auto& channel = player().channelID;
    bool bound = !channel.empty();
    auto& account = ui("Panel_commanderinfo/Panel_facebook/Panel_input");
    ui<Text>(account, "Text_binded_0").setText(channel);
    ui(account, "Text_binded").visible = ui(account, "Text_binded_0").visible = ui("Panel_bind/Text_unsafe_0").visible =
        bound;
    ui(account, "Text_unbound").visible = ui("Panel_bind/Text_unsafe").visible = !bound;
  }
};
OPENS(AccountSetting);
