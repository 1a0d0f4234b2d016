/*
 * A dialog with two number fields that sends the chosen tile as a SHOW_TILE message and closes;
 * the fields correct themselves on return, and go() checks them again.
 */
#include "engine/core/Numbers.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/mapMath.h"

/// Leads to a tile whose numbers the player writes.
class MapPosInputLayer : public BasicLayer {
public:
  explicit MapPosInputLayer(TilePos now) {
    mask.opacity = 150;
    initUI("ui/Layer/map_pos_input.xml");
    callback = [this] { close(true); };
    onRelease("Panel_1/Button_close", callback);
    int numbers[] = {now.x, now.y};
    for (size_t i = 0; i < 2; i++) {
      auto& field = this->field(i);
      field.hint = "1-" + std::to_string(TilePos::side - 1);  // nothing else leads anywhere
      field.onReturn = [&field, now = numbers[i]] {
        // Text that is no number turns back into the coordinate the dialog was opened with, and
        // others are clamped: 0 becomes 1.
        field.setText(std::to_string(std::clamp(wholeNumber(field.text()).value_or(now), 1, TilePos::side - 1)));
      };
    }
    onRelease("Panel_1/Button_goto", [this] { go(); });
  }

private:
  Edit& field(size_t i) { return ui<Edit>(i == 0 ? "Panel_1/Panel_x/TextField_1" : "Panel_1/Panel_y/TextField_1"); }

  /// Waits for two numbers that are on the map.
  void go() {
    // An empty or unreadable field counts as 0, which the next line refuses, so the dialog stays
    // open.
    TilePos tile(wholeNumber(field(0).text()).value_or(0), wholeNumber(field(1).text()).value_or(0));
    if (std::min(tile.x, tile.y) < 1 || !tile.isOnMap()) return;
    eventMgr->sendMessage(SHOW_TILE, tile);
    close(true);
  }
};
OPENS(MapPosInputLayer);
