/*
 * Lets the leader pick one of four waiting times and then a fleet, and sends both to the server as
 * a new rally. The choice stays in _curType until the fleet is confirmed, and the server's answer
 * clears the views.
 */
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"

/// A new rally: how long it waits for allies, and the leader's own ships.
class MassChoiceTimeLayer : public BasicLayer {
public:
  explicit MassChoiceTimeLayer(int position) : _position(position) {
    initUI("res/ui/Layer/alliance_rallying_attack_time.xml");
    onRelease("Panel_bg", [this] { close(); });
    onRelease("Panel_dialog/Button_cancel", [this] { close(); });
    for (int type = 1; type <= 4; type++) onRelease(choice(type), [this, type] { choose(type); });
    onRelease("Panel_dialog/Button_ok", [this] { chooseShips(); });
    listen(onSCRallyResp, [] { utils::clearViews(); });
    // Marks the first choice, so that the screen does not open without one.
    choose(1);
  }

private:
  Widget& choice(int type) {
    // Types count from 1: type 3 is the third name, 30 minutes.
    static constexpr const char* names[] = {"Image_5min", "Image_10min", "Image_30min", "Image_60min"};
    return ui(ui("Panel_dialog"), names[type - 1]);
  }
  void choose(int type) {
    _curType = type;
    for (int other = 1; other <= 4; other++) ui(choice(other), "Image_check").visible = other == type;
  }
  void chooseShips() {
    utils::createView1<BattlePrepareLayer>(
        SendFleet(this,
                  [this](int position, const Formation& fleet, bool) {
                    // The server gets the number of the choice, 1 to 4, not the minutes.
                    networkManager->send2Socket(
                        CSRallyReq{.nMinuteType = _curType, .nTargetPos = position, .stFM = fleet});
                  }),
        _position, March::massSelf);
  }

  const int _position;
  int _curType = 1;  // 5, 10, 30 or 60 minutes
};
OPENS(MassChoiceTimeLayer);
