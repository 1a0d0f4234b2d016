#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/util/Lists.h"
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
    auto servers = store().serverList.vItem;  // the server may send another list meanwhile
    utils::setCells(ui<List>("Panel_server_selection/Panel_info/ScrollView_server"),
                    {"Button_server1", "Button_server2"}, servers.size(),
                    [this, servers](Widget& button, size_t index) { show(button, servers[index]); });
  }
  void show(Widget& button, const ServerItem& server) {
    ui<Text>(button, "Text_s").setText(server.sName);
    onRelease(button, [bound = !player().channelID.empty(), id = server.ID] {
      utils::createView<WarningView>(bound ? texts::FBAccountNewgame_bind() : texts::FBAccountNewgame_unbind(),
                                     Callback<>(), id);
    });
  }
};
OPENS(AccountServerSelection);
