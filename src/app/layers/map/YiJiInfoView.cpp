#include "gen/protocol/map.h"
#include "gen/Texts.h"
#include "src/app/data/Player.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

/// How long to explore a wormhole: not longer than it lasts.
class YiJiInfoView : public BasicLayer {
public:
  YiJiInfoView(const MapTile& tile, Callback<int> chosen) {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    initUI("ui/Layer/worldmap_relic_info_0.xml");
    for (auto* way : {"Panel_instruction", "Panel_instruction/Panel_info/Button_close"})
      onRelease(way, [this] { close(); });
    for (int i = 0; i < 4; i++) onRelease(button(i), [chosen, i] { chosen(i + 1); });
    shield(*this);  // the stack takes it for one that lets touches through
    if (tile.detail) _closes += tile.detail->nYijiLeft;
    listen(onSCRMapResDetailResp, [this, position = tile.nPos](const SCRMapResDetailResp& r) {
      if (r.stInfo.nPos == position) _closes = serverNow() + r.stInfo.nYijiLeft;
    });
    setUpdate([this](float) { update(); });
    update();
  }

private:
  static constexpr int needed[] = {900, 3600, 14400, 28800};  // seconds that it must last, by choice
  Widget& button(int choice) {
    constexpr const char* names[] = {"Button_easy", "Button_normal", "Button_hard", "Button_hell"};
    return ui("Panel_instruction/Panel_info/Image_bottom/" + std::string(names[choice]));
  }

  void update() {
    int seconds = int(std::ceil(_closes - serverNow()));
    if (_shown == seconds) return;
    bool runs = _shown.has_value();
    _shown = seconds;
    for (int i = 0; i < 4; i++) button(i).visible = seconds > needed[i];
    ui("Panel_instruction/Panel_info/Image_bottom/Text_tooLate").visible = seconds > 0 && seconds <= needed[0];
    ui<Text>("Panel_instruction/Panel_info/Image_bottom/Panel_timeleft/Text_title_0")
        .setText(seconds > 0 ? texts::WormholeDispearTimesTips(GetTime(seconds)) : texts::WormholeDispearUnkownTips());
    if (runs && seconds <= 0) close();
  }
  double _closes = serverNow();  // the wormhole, by the server's time; now, when it has not told yet
  std::optional<int> _shown;     // seconds
};
OPENS(YiJiInfoView);
