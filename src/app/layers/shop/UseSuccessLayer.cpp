#include "gen/protocol/player.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Cells.h"

/// What using an item has brought, when that is more than one thing.
class UseSuccessLayer : public BasicLayer {
public:
  explicit UseSuccessLayer(const std::vector<itemData>& items) {
    initUI("res/ui/Layer/use_success.xml");
    onRelease("Panel_bg", [this] { close(); });
    utils::fillItemList(ui("Panel_result"), items, "+");
  }
};
OPENS(UseSuccessLayer);
