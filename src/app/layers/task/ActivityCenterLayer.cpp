/*
 * Lists the timed events and opens the siege screen for the one that is tapped. onEnter() asks the
 * server, the answer replaces _events, and show() builds the rows anew; a refresh each second
 * keeps the countdowns moving.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/Texts.h"
#include "src/app/data/Player.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/layers/task/Siege.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"

// State 1 counts down to the end, state 0 to the next start, and any other state gives an empty
// text. With nEndTime 1000 and a server time of 940, 60 seconds are left.
std::string siege::timeLeft(const GActivtyItem& event, const std::string& begins) {
  double now = serverNow();
  if (event.nState == 1) return texts::EndInTips() + GetTime(event.nEndTime - now);
  return event.nState == 0 ? begins + GetTime(event.nNextTime - now) : "";
}

/// The timed events, and when each begins or ends.
class ActivityCenterLayer : public BasicLayer {
public:
  ActivityCenterLayer() {
    initUI("res/ui/Layer/city_build_activitycenter.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    listen(onSCGetGActivtyInfoResp, [this](const SCGetGActivtyInfoResp& r) {
      _events = r.gactivtyInfo.vGActivty;
      show();
    });
    every(1, [this] { list().refresh(); });
    show();
    ui("Text_none").visible = false;  // nobody knows yet
  }

private:
  void onEnter() override { networkManager->send2Socket(CSGetGActivtyInfoReq{.nOk = 1}); }
  List& list() { return ui<List>("Panel_activity/ScrollView"); }
  void show() {
    ui("Text_none").visible = _events.empty();
    list().setRows(_events.size(), [this](Widget& row, size_t i) {
      auto& event = _events[i];
      auto time = siege::timeLeft(event, texts::BeginInDotTips());
      ui<Text>(row, "Text_time").setText(time);
      if (!time.empty()) ui<Text>("Panel_show/PageView/Panel_image/Image_timebg/Text_time").setText(time);
      // The event is captured by value, so the handler does not depend on _events, which the next
      // answer replaces.
      onRelease(row, [event] { utils::createView1<ActivityCenterAlienSiegeLayer>(event); });
    });
  }
  std::vector<GActivtyItem> _events;
};
OPENS(ActivityCenterLayer);
