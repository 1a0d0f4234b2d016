/*
 * Fills a toast bar with an icon and a text and hands it to unfold(), which opens it, lets it stay
 * and closes the screen. The constructor picks one of two labels by the kind, rearranges the bar
 * if there is no icon, and last chooses the offset and the times. A ChapterNotice brings its own
 * sound, icon scale and times; for the other kinds seconds() sets how long the bar stays.
 */
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/common/ToastLayer.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"

class NoticeLayer : public ToastLayer {
public:
  NoticeLayer(const std::string& icon, const std::string& text, Vec2 offset, NoticeKind kind, bool dims) {
    // ToastLayer has made the mask fully transparent, so the background darkens only on request.
    if (dims) mask.opacity = 170;
    initUI("res/ui/Node/node_result_info.xml");

    bool wide = kind == NoticeKind::buildTips || kind == NoticeKind::helpedTips;  // the text has the bar for itself
    ui("Panel_item/icon_bg").visible = ui("Panel_item/Text_des").visible = !wide;
    ui("Panel_item/Text_des_build").visible = wide;
    // Both labels get the text, as only the one made visible above will show it.
    for (auto* label : {"Panel_item/Text_des", "Panel_item/Text_des_build"}) ui<Text>(label).setText(text);
    auto& picture = ui<Image>("Panel_item/icon_bg/Image_icon");
    picture.visible = !icon.empty();
    auto& bar = ui("Panel_item");
    if (!icon.empty()) {
      picture.setFrame(icon, true);
    } else {  // an empty frame would look as if a picture were missing
      ui(bar, "icon_bg").opacity = 0;
      auto &words = ui(bar, "Text_des"), &room = ui(bar, "Text_des_build");
      words.resize(room.size);
      words.pos.x = bar.size.x / 2;
    }
    if (kind == NoticeKind::ChapterNotice) {
      picture.scale = Vec2{1, 1} * uiConfig::ChapterNoticeBarIconScale;
      audio::playSound("sound/city_buzzerror.wav");
      unfold(bar, offset + Vec2{0, uiConfig::ChapterNoticeBarOffsetY}, uiConfig::ChapterNoticeBarDelayTime,
             uiConfig::ChapterNoticeBarScaleBigTime, uiConfig::ChapterNoticeBarScaleSmallTime);
    } else {
      unfold(bar, offset, seconds(kind));
    }
  }

private:
  // How long the bar stays open, without the opening and closing themselves. The constructor
  // doesn't ask for ChapterNotice, which would get the default here.
  static float seconds(NoticeKind kind) {
    switch (kind) {
      case NoticeKind::buildTips: return uiConfig::noticeBarDisplayTime_upgraded;
      case NoticeKind::itemUse: return uiConfig::noticeBarDisplayTime_itemused;
      case NoticeKind::notUpgraded: return uiConfig::noticeBarDisplayTime_cannotupgrade;
      case NoticeKind::armyDaoda: return uiConfig::ChapterNoticeBarDelayTime_armyDaoda;
      default: return uiConfig::noticeBarDisplayTime;
    }
  }
};
OPENS(NoticeLayer);
