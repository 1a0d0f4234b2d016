#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"

/// The servers on which a new game can begin, two a row. A tap anywhere else closes.
class AccountServerSelection : public BasicLayer {
public:
  AccountServerSelection() {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    initUI("res/ui/Layer/setting_account_serverselection_temp.xml");
    for (auto* way : {"Panel_server_selection", "Panel_server_selection/Panel_info/ScrollView_server"})
      onRelease(way, [this] { close(); });
    shield(*this);  // the stack takes it for one that lets touches through
  }

private:
  void onEnter() override {
    auto& servers = store().serverList.vItem;
    ui<List>("Panel_server_selection/Panel_info/ScrollView_server")
        .setRows((servers.size() + 1) / 2, [this](Widget& row, size_t index) {
          show(ui(row, "Button_server1"), index * 2);
          show(ui(row, "Button_server2"), index * 2 + 1);
        });
  }
  void show(Widget& button, size_t index) {
    auto& store = ::store();
    button.visible = index < store.serverList.vItem.size();
    if (!button.visible) return;
    auto& server = store.serverList.vItem[index];
    ui<Text>(button, "Text_s").setText(server.sName);
    onRelease(button, [bound = !store._playerData.stBasic.channelID.empty(), id = server.ID] {
      utils::createView<WarningView>(bound ? texts::FBAccountNewgame_bind() : texts::FBAccountNewgame_unbind(),
                                     Callback<>(), id);
    });
  }
};
OPENS(AccountServerSelection);
