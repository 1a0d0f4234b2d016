#include "common/Items.h"
#include "gen/protocol/commander.h"
#include "gen/Texts.h"
#include "gen/texts/commander.h"
#include "src/app/data/Player.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Names.h"

/// Another name, for an item or credits; the first one is free. The server takes either.
class CommanderRenameView : public BasicLayer {
public:
  CommanderRenameView() {
    initUI("res/ui/Layer/commander_rename.xml");
    onRelease("panel_bg", [this] { close(); });
    onRelease("Panel_buy_confirm/Button_confirm", [this] { rename(); });
    name().onBegin = name().onChange = name().onEnd = name().onReturn = [this] { showRoom(); };
  }

private:
  Edit& name() { return ui<Edit>("Panel_buy_confirm/editbox"); }
  void onExit() override { utils::leaveDraft(name(), utils::commanderName); }
  void onEnter() override {
    if (utils::resumeDraft(name(), utils::commanderName) && name().text() == player().strName) name().setText("");
    showRoom();
    auto& button = ui("Panel_buy_confirm/Button_confirm");
    bool isFree = player().strName == utils::firstName(player().pid);
    ui(button, "Text_free").visible = isFree;
    ui(button, "num_gold").visible = !isFree;
    if (isFree) ui(button, "Image_gold").visible = ui(button, "Image_item").visible = false;
    else if (int owned = commander::showItemInsteadOfCredits(button, "Image_gold", items::NewName))
      ui<Text>(button, "num_gold").setText(std::to_string(owned));
  }
  void showRoom() {
    constexpr int longest = 16;
    int left = std::max(0, longest - int(name().text().size()));
    ui<Text>("Panel_buy_confirm/Text_use_confirm")
        .setText(left == 1 ? texts::commander::oneCharacterLeft()
                           : std::to_string(left) + texts::CommanderRenameTips());
  }
  void rename() {
    auto wanted = name().text();
    if (utils::checkStr(wanted) != utils::validName) return;
    networkManager->send2Socket(CSChangeNameReq{.strName = wanted});
    close();
    handOver.drafts[utils::commanderName] = wanted;  // somebody may have it
  }
};
OPENS(CommanderRenameView);
