#include "src/app/layers/common/Screens.h"

/// This client is too old for the server. There is no way around it.
class UpdateNoticeLayer : public BasicLayer {
public:
  explicit UpdateNoticeLayer(Callback<> download) {
    initUI("res/ui/Layer/major_update_box.xml");
    ui("Panel_info/Panel_info/Button_download").onPhase = [this, download = std::move(download)](TouchPhase phase,
                                                                                                 const Touch&) {
      if (phase != TouchPhase::began) return;
      download();
      close();
    };
  }
};
OPENS(UpdateNoticeLayer);
