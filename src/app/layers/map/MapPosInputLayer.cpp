#include <charconv>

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
      field.hint = std::to_string(numbers[i]);
      field.onReturn = [&field] { field.setText(std::to_string(read(field))); };
    }
    onRelease("Panel_1/Button_goto", [this] { go(); });
  }

private:
  Edit& field(size_t i) { return ui<Edit>(i == 0 ? "Panel_1/Panel_x/TextField_1" : "Panel_1/Panel_y/TextField_1"); }

  /// The nearest number on the map; what stands there in grey, as long as none has been written.
  static int read(const Edit& field) {
    int number = 0;
    for (auto* text : {&field.text(), &field.hint}) {
      auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), number);
      if (error == std::errc::result_out_of_range) number = TilePos::side;
      if (error != std::errc::invalid_argument) break;
    }
    return std::clamp(number, 1, TilePos::side - 1);
  }

  void go() {
    eventMgr->sendMessage(SHOW_TILE, {read(field(0)), read(field(1))});
    close(true);
  }
};
OPENS(MapPosInputLayer);
