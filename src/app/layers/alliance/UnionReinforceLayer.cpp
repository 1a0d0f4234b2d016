/*
 * Shows how full an ally's base is and sends it a fleet. The figures arrive with the constructor's
 * argument, and _room keeps a copy for the later steps. The OK button opens the choice of ships;
 * the chosen fleet comes back through the SendFleet callback, which sends it and closes this
 * layer.
 */
#include "common/Sums.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

/// How many ships an ally's base has taken in, and can. The player's own join them from here.
class UnionReinforceLayer : public BasicLayer {
public:
  explicit UnionReinforceLayer(const SCYuanJunInfoResp& room) : _room(room) {
    initUI("res/ui/Layer/alliance_reinforcement_start.xml");
    for (auto* way : {"Panel_bg", "Panel_rally/Button_cancel"}) onRelease(way, [this] { close(); });
    onRelease("Panel_rally/Button_ok", [this] { chooseShips(); });
    auto& track = ui("Panel_rally/Image_countingbar_bg");
    ui<Text>(track, "Text_count").setText(utils::toDiamondChar(room.nCur) + "/" + utils::toDiamondChar(room.nMax));
    // A base that can take nothing has nMax 0, and the max() then keeps this from dividing by
    // zero. With 30 of 120 the bar stands at 25.
    ui<Bar>(track, "Image_bar").percent = 100 * float(room.nCur) / float(std::max(room.nMax, 1));
  }

private:
  void chooseShips() {
    // The last argument is the room still left, 90 for 30 of 120. It is reckoned in 64 bits before
    // it goes to onWire().
    utils::createView1<BattlePrepareLayer>(
        SendFleet(this,
                  [this](int position, const Formation& fleet, bool commander) {
                    networkManager->send2Socket(CSTroopGoOutReq{
                        .nTargetPos = position, .nType = TroopOutType_GiveTroop, .stFM = fleet, .nHero = commander});
                    close();
                  }),
        _room.nPos, March::reInforce, MapTile(), onWire(int64_t(_room.nMax) - _room.nCur));
  }
  const SCYuanJunInfoResp _room;
};
OPENS(UnionReinforceLayer);
