#include "src/app/config/uiConfig.h"
#include "src/app/util/ScreenStack.h"
#include "src/framework/audio.h"

/// A short bar that opens, stays for a moment and closes by itself. Several may show at once; none takes a touch.
class NoticeLayer : public BasicLayer {
public:
  NoticeLayer(const std::string& icon, const std::string& text, Vec2 offset, NoticeKind kind, bool dims) {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    mask.opacity = dims ? 170 : 0;
    initUI("res/ui/Node/node_result_info.xml");

    bool wide = icon.empty() || kind == NoticeKind::buildTips || kind == NoticeKind::helpedTips;   // the text has the bar for itself
    ui("Panel_item/icon_bg").visible = ui("Panel_item/Text_des").visible = !wide;
    ui("Panel_item/Text_des_build").visible = wide;
    ui<Text>(wide ? "Panel_item/Text_des_build" : "Panel_item/Text_des").setText(text);
    auto& picture = ui<Image>("Panel_item/icon_bg/Image_icon");
    if (!wide) picture.setFrame(icon, true);

    auto& panel = ui("Panel_item");
    panel.pos += offset;
    float open = uiConfig::noticeBarScaleBigTime, close = uiConfig::noticeBarScaleSmallTime;
    if (kind == NoticeKind::ChapterNotice) {
      open = uiConfig::ChapterNoticeBarScaleBigTime;
      close = uiConfig::ChapterNoticeBarScaleSmallTime;
      panel.pos.y += uiConfig::ChapterNoticeBarOffsetY;
      picture.scale = Vec2{1, 1} * uiConfig::ChapterNoticeBarIconScale;
      audio::playSound("sound/city_buzzerror.wav");
    }
    panel.scale.y = .01f;
    panel.run(seq({scaleTo(open, 1), delay(seconds(kind)), scaleTo(close, {1, .01f}), call([this] { this->close(); })}));
  }

private:
  static float seconds(NoticeKind kind) {
    switch (kind) {
      case NoticeKind::buildTips: return uiConfig::noticeBarDisplayTime_upgraded;
      case NoticeKind::itemUse: return uiConfig::noticeBarDisplayTime_itemused;
      case NoticeKind::notUpgraded: return uiConfig::noticeBarDisplayTime_cannotupgrade;
      case NoticeKind::ChapterNotice: return uiConfig::ChapterNoticeBarDelayTime;
      case NoticeKind::armyDaoda: return uiConfig::ChapterNoticeBarDelayTime_armyDaoda;
      default: return uiConfig::noticeBarDisplayTime;
    }
  }
};
OPENS(NoticeLayer);
