/*
 * Looks up the order in a dock's slot and shows the ship's icon, job, name and number in a toast
 * bar.
 */
#include "gen/tables/ship_ship.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/common/ToastLayer.h"
#include "src/app/util/Format.h"

/// A dock has finished its ships.
class NoticeLayerShip : public ToastLayer {
public:
  NoticeLayerShip(Vec2 offset, int slot) {
    initUI("res/ui/Node/node_traincomplete.xml");
    auto& bar = ui("Panel_traincomplete");
    // Comes before the lookup, so that the toast still closes itself when the slot has no order or
    // the table no such ship. The early return then leaves the bar as the layout has it.
    unfold(bar, offset);
    auto* order = buildMgr().getShipData(slot);
    auto* ship = order ? tables::ship_ship.find(order->nPdExlID) : nullptr;
    if (!ship) return;
    ui<Image>(bar, "Image_shipicon").setFrame(ship->img_resource + ".png", true);
    ui<Image>(bar, "Image_job").setFrame(uiConfig::shipJobIcon[ship->Job], true);
    ui<Text>(bar, "Text_shipname").setText(ship->ship_name);
    ui<Text>(bar, "Text_num").setText("+ " + utils::toDiamondChar(order->nPdNum));
  }
};
OPENS(NoticeLayerShip);
