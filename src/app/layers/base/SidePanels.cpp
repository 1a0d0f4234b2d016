/*
 * Keeps the badges, the chat line, the alarm and the offer around a screen in step with the data
 * managers. The constructor binds taps and events, and onEnter() reads all of it anew when the
 * screen comes up. After that the events call single refresh methods, while update() polls
 * alliance notices, attacks and the offer's time. What it polls is compared with the value last
 * shown, so those widgets are written on a change and not in between.
 */
#include "src/app/layers/base/SidePanels.h"

#include "gen/ProtocolConst.h"
#include "gen/tables/productid_data.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Offers.h"
#include "src/app/data/Player.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

SidePanels::SidePanels(BasicLayer& screen) : _screen(screen), _hud(screen.widget()) {
  // alarm() later loops "ani" on this panel, so the timelines have to be there first.
  utils::find(_hud, "Panel_alarm").borrowTimelines("res/ui/Node/node_ui_alarm.xml");
  utils::find(_hud, "Panel_bottom/Panel_talk/panel_content").visible = false;

  auto tap = [this](const char* path, std::function<void()> f) {
    utils::registerButtonCallBack(utils::find(_hud, path), std::move(f));
  };
  tap("Panel_bottom/Button_mail", [this] { utils::createEmailView<EmailLayer>(_screen); });
  tap("Panel_bottom/Button_item", [this] { utils::createEmailView<PackageLayer>(_screen); });
  tap("Panel_bottom/Button_alliance", [] { unionMgr->getMyUnion(); });
  tap("Panel_bottom/Panel_talk", [] { utils::createView1<ChatMainLayer>(); });
  tap("Panel_alarm", [] { utils::pushLayer<BeAttackingListLayer>(); });
  tap("Image_help", [] { utils::createView1<UnionCDList>(); });
  tap("Panel_sale/FileNode_normalpack/Panel_normal_salepack", [] { utils::createView1<ProductPopupView>(); });

  auto listen = [this](auto event, auto f) { eventMgr->addEventListener(event, this, f); };
  listen(RMBSHOP_TUIJIANID_EVENT, [this] { refreshOffer(); });
  listen(REFESH_PACKAGE, [this] { refreshOffer(); });  // the server may name it before it has told of it
  listen(RMBSHOP_PKG_DEL_EVENT, [this] { refreshOffer(); });
  listen(CHANGE_NEED_HELP, [this] { refreshHelp(); });
  listen(REFRESH_EMAIL_INFO, [this] { refreshUI(); });
  listen(REFRESH_CHAT_INFO, [this] { refreshTalk(); });
  setUpdate([this](float) { update(); });
}

void SidePanels::onEnter() {
  refreshTalk();
  refreshUI();
  refreshHelp();
  refreshOffer();
  // This can run more than once, and the mask would otherwise gather one alarm action for each
  // time.
  auto& mask = utils::find(_hud, "Image_alarm_mask");
  mask.stopActions();
  utils::doAlarmAction(mask);
  update();
}

void SidePanels::update() {
  // _notices starts at -1, which no count equals, so the first pass sets the badge even for 0.
  if (int notices = unionMgr->getTotalNoticeNum(); notices != _notices)
    showBadge(utils::find(_hud, "Panel_bottom/Button_alliance/Image_num"), _notices = notices);
  alarm(battleDataMgr->isBeAttacking());
  // Rounded up, so 59.2 seconds count as 60, and 0 comes when the time is really over.
  int offer = ownOffers().nTuijian, left = int(std::ceil(ownOffers().packageLeft(offer)));
  if (std::exchange(_offerLeft, left) != left)
    utils::find<Text>(_hud, "Panel_sale/FileNode_normalpack/Panel_normal_salepack/Image_bg/BitmapFontLabel_time")
        .setText(GetTime(left));
}

// The text is set for a hidden badge too, so it is right when the badge shows again.
void showBadge(Widget& badge, int count) {
  badge.visible = count > 0;
  utils::find<Text>(badge, "BitmapFontLabel_1").setText(utils::toDiamondChar(count));
}

void SidePanels::alarm(bool attacked) {
  // The loop starts and stops where the state turns; repeated calls with the same state must not
  // restart it.
  if (std::exchange(_attacked, attacked) == attacked) return;
  auto& panel = utils::find(_hud, "Panel_alarm");
  panel.visible = utils::find(_hud, "Image_alarm_mask").visible = attacked;
  attacked ? panel.loop("ani") : panel.stopTimeline("ani");
}

/// A new line pushes the last one up.
void SidePanels::refreshTalk() {
  auto& panel = utils::find(_hud, "Panel_bottom/Panel_talk");
  bool world = chatMgr->_curChatType == CHAT_TYPE_WORLD;
  utils::find(panel, "Image_channel_hint/Image_channel_kingdom").visible = utils::find(panel, "Image_bg_pub").visible =
      world;
  utils::find(panel, "Image_channel_hint/Image_channel_alliance").visible =
      utils::find(panel, "Image_bg_alliance").visible = !world;
  auto line = chatMgr->getPublicNewContent();
  utils::find(panel, "Text_hint").visible = !line;
  // With nothing to take its place the card goes at once, without the move upwards.
  if (!line && _card) std::exchange(_card, nullptr)->remove();  // it was said in another channel
  // _said outlives the card, so it counts only while one shows. The same text again is no new
  // line, and the card stays still.
  if (!line || (_card && _said == line->text)) return;
  auto& form = utils::find(panel, "panel_content");
  Vec2 up{0, form.size.y};
  // The old card removes itself after its move, so _card can be pointed at the new one right away.
  if (_card) _card->run(seq({moveBy(1, up), removeSelf()}));
  _card = &panel.add(form.clone());
  _card->visible = true;
  _said = line->text;
  auto &sender = utils::find<Text>(*_card, "Text_ID"), &message = utils::find<Text>(*_card, "Text_message");
  sender.setText(line->sender);
  // If the sender's box is 120 wide and the name takes 80, left is 40. The message box grows by 40
  // and its position moves 20 to the left, which keeps the right edge of a centred box where it
  // was. A name wider than its box gives 0, and nothing shifts.
  float left = std::max(0.f, sender.size.x - sender.measured().x);  // by a short name, to the message
  message.resize(message.size + Vec2{left, 0});
  message.pos.x -= left / 2;
  message.setText(utils::shortened(line->text, 40));
  utils::loadPlayerIcon(utils::find<Image>(*_card, "Image_head"), line->nIconID);
  // It starts one card height lower and rises by the same height in the same second as the old one
  // leaves, so the two move as one strip.
  _card->pos -= up;
  _card->run(moveBy(1, up));
}

void SidePanels::refreshUI() {
  int unread = emailMgr->getTotalUnreadNum();
  showBadge(utils::find(_hud, "Panel_bottom/Button_mail/Image_5"), unread);
  // The gift mark gives way to the unread badge; with nothing unread, one kind of letter that
  // holds a gift is enough.
  utils::find(_hud, "Panel_bottom/Button_mail/Image_attach").visible =
      !unread && std::ranges::any_of(EmailMgr::letters, [](int type) { return emailMgr->holdsGift(type); });
}

void SidePanels::refreshHelp() {
  int asked = player().nNeedGangHelp;
  showBadge(utils::find(_hud, "Image_help/Image_num"), asked);
  utils::find(_hud, "Image_help").visible = asked > 0;
}

void SidePanels::refreshOffer() {
  auto offer = ownOffers().pkgRmbList.find(ownOffers().nTuijian);
  // The row is null both when no offer has the recommended id and when the table lacks its
  // product. Either way the panel is hidden and the icon is left as it was.
  auto* row = offer == ownOffers().pkgRmbList.end() ? nullptr : tables::productid_data.find(offer->second.nExlID);
  // The offer also stays hidden until the guide is over. Its icon is set nevertheless.
  utils::find(_hud, "Panel_sale").visible = row && guideManager->GuideOver();
  if (row)
    utils::find<Image>(_hud, "Panel_sale/FileNode_normalpack/Panel_normal_salepack/Image_icon")
        .setFrame(row->main_layer_icon + ".png");
}
