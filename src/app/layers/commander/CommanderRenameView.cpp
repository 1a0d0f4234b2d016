/*
 * Lets the player type a new name, shows what it costs and how many characters are left, and sends
 * the request. showPrice() chooses between free, item and credits, and showRoom() follows the
 * typing. The text outlasts the layer as a draft: it is stored on exit and taken up again on
 * entering.
 */
#include "common/Items.h"
#include "gen/protocol/commander.h"
#include "gen/Texts.h"
#include "gen/texts/commander.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Names.h"
#include "src/framework/DoubleTap.h"

/// Another name, for an item or credits; the first one is free. The server takes either.
class CommanderRenameView : public BasicLayer {
public:
  CommanderRenameView() {
    initUI("res/ui/Layer/commander_rename.xml");
    // Must be read before the first showPrice(), which writes the number of items over it.
    _credits = ui<Text>("Panel_buy_confirm/Button_confirm/num_gold").text();
    onRelease("panel_bg", [this] { close(); });
    onRelease("Panel_buy_confirm/Button_confirm", [this] { rename(); });
    name().onBegin = name().onChange = name().onEnd = name().onReturn = [this] { showRoom(); };
    listen(REFRESH_NICKNAME, [this] { showPrice(); });
    follow(*this, [this] { showPrice(); });
    setUpdate([this](float) {  // the last change of name may make this one dearer
      ui("Panel_buy_confirm/Button_confirm").enable(_offer && !networkManager->ordered<CSChangeNameReq>());
    });
  }

private:
  Edit& name() { return ui<Edit>("Panel_buy_confirm/editbox"); }
  void onExit() override { utils::leaveDraft(name(), utils::commanderName); }
  void onEnter() override {
    // A draft equal to the present name has already been granted, so the field starts empty
    // instead.
    if (utils::resumeDraft(name(), utils::commanderName) && name().text() == player().strName) name().setText("");
    showRoom();
    showPrice();
  }
  void showPrice() {
    auto& button = ui("Panel_buy_confirm/Button_confirm");
    // The name still equals the one derived from the pid, so it has never been changed or was
    // changed back.
    bool isFree = player().strName == utils::firstName(player().pid);
    int owned = commander::showItemInsteadOfCredits(button, "Image_gold", items::NewName);
    // Only the kind of price is passed on, not the amount: owning three items or two makes the
    // same offer.
    _offer.show({isFree, owned > 0});
    ui(button, "Text_free").visible = isFree;
    ui(button, "num_gold").visible = !isFree;
    ui<Text>(button, "num_gold").setText(owned ? std::to_string(owned) : _credits);
    // Must come after showItemInsteadOfCredits(), which has just made one of the two icons
    // visible.
    if (isFree) ui(button, "Image_gold").visible = ui(button, "Image_item").visible = false;
  }
  void showRoom() {
    constexpr int longest = 16;
    // Four characters typed leave 12, fifteen leave the single one that has a text of its own, and
    // longer input stops at 0.
    int left = std::max(0, longest - int(name().text().size()));
    ui<Text>("Panel_buy_confirm/Text_use_confirm")
        .setText(left == 1 ? texts::commander::oneCharacterLeft()
                           : std::to_string(left) + texts::CommanderRenameTips());
  }
  void rename() {
    auto wanted = name().text();
    // An invalid name is not sent, and the window stays open for another try.
    if (utils::checkStr(wanted) != utils::validName) return;
    networkManager->send2Socket(CSChangeNameReq{.strName = wanted});
    close();
    // Set after close(), so that the name sent is what remains as the draft. It uses only a local
    // copy and a global, nothing of the closed layer.
    handOver.drafts[utils::commanderName] = wanted;  // somebody may have it
  }

  std::string _credits;                     // what it costs without an item
  SeenOffer<std::pair<bool, bool>> _offer;  // free, or for an item
};
OPENS(CommanderRenameView);
