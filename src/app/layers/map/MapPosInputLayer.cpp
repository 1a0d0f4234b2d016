#include <charconv>

#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/Navigation.h"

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
      field.onReturn = [&field, before = numbers[i]] {
        auto number = read(field);
        field.setText(std::to_string(number ? std::clamp(*number, 1, TilePos::side - 1) : before));
      };
    }
    onRelease("Panel_1/Button_goto", [this] { go(); });
  }

private:
  Edit& field(size_t i) { return ui<Edit>(i == 0 ? "Panel_1/Panel_x/TextField_1" : "Panel_1/Panel_y/TextField_1"); }

  static std::optional<int> read(const Edit& field) {
    auto& text = field.text();
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
  }

  void go() {
    auto x = read(field(0)), y = read(field(1));
    if (!x || !y) return;
    if (std::min(*x, *y) < 1 || std::max(*x, *y) >= TilePos::side) return;
    eventMgr->sendMessage(SHOW_TILE, {*x, *y});
    close(true);
  }
};
OPENS(MapPosInputLayer);
