#include "gen/protocol/map.h"
#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"

/// How long to explore a wormhole: not longer than it lasts.
class YiJiInfoView : public BasicLayer {
public:
  YiJiInfoView(const MapTile& tile, Callback<int> chosen) {
    layerOrder = 1000;
    noScaleAnim = true;
    initUI("ui/Layer/worldmap_relic_info_0.xml");
    for (auto* way : {"Panel_instruction", "Panel_instruction/Panel_info/Button_close"})
      onRelease(way, [this] { close(); });
    for (int i = 0; i < 4; i++) onRelease(button(i), [chosen, i] { chosen(i + 1); });
    if (tile.detail) closesIn(tile.detail->nYijiLeft);
    listen(onSCRMapResDetailResp, [this, position = tile.nPos](const SCRMapResDetailResp& r) {
      if (r.stInfo.nPos == position) closesIn(r.stInfo.nYijiLeft);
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

  void closesIn(double seconds) { _closes = store()._curTime + seconds; }
  void update() {
    int seconds = _closes ? int(std::ceil(*_closes - store()._curTime)) : 0;
    if (_closes && seconds <= 0) return close();
    if (std::exchange(_shown, seconds) == seconds) return;
    for (int i = 0; i < 4; i++) button(i).enable(seconds > needed[i]);
    ui<Text>("Panel_instruction/Panel_info/Image_bottom/Panel_timeleft/Text_title_0")
        .setText(_closes ? texts::WormholeDispearTimesTips(GetTime(seconds)) : texts::WormholeDispearUnkownTips());
  }
  std::optional<double> _closes;  // the wormhole, by the server's time; none: it has not told yet
  int _shown = -1;
};
OPENS(YiJiInfoView);
