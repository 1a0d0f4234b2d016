/*
 * Lets the player call for one of four resources, free while free calls last and for diamonds
 * afterwards, and animates what arrives. A press goes to wish(), which picks the free or the paid
 * way and sends the order; nothing is celebrated until a successful answer comes back. celebrate()
 * then starts the gain label, the effects of a multiplied reward and the icons that fly to the
 * counter. Counts, prices and locks are read from the player data in show(), while the animation
 * state lives in the layer. Answers can overlap, so each animation first deals with what the last
 * one left.
 */
#include "common/Parameters.h"
#include "engine/core/Clock.h"
#include "engine/scene/Armature.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "gen/texts/building.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"

using namespace uiConfig;
using utils::toDiamondChar;

namespace {
// The three names are looked up in different places: panel from the layer's root, glow under
// Panel_image, counter under Panel_property_bar. lock is a function, so its text is fetched when
// the card is drawn; null means there is none.
struct Card {
  const char *panel, *glow, *counter;
  int resource;
  std::string (*lock)();
};
constexpr std::string (*open)() = nullptr;
// The table lives as long as the program, which is why the handlers may hold references to its
// cards.
const Card cards[] = {
    {"Panel_crystal", "Image_eff_crystal", "Image_crystal", GAME_RESOURCE_TYPE_CRYSTAL, open},
    {"Panel_elec", "Image_eff_elec", "Image_elec", GAME_RESOURCE_TYPE_ELEC, open},
    {"Panel_gas", "Image_eff_gas", "Image_gas", GAME_RESOURCE_TYPE_GAS, [] { return texts::baseInfoGasLock(); }},
    {"Panel_antimatter", "Image_eff_antimatter", "Image_antimatter", GAME_RESOURCE_TYPE_ANTIMASTER,
     [] { return texts::baseInfoAntiLock(); }}};
}  // namespace

/// Supplies from orbit: a few free calls a day, then paid ones. A lucky call brings several times as much.
class WishingLayer : public BuildingLayer {
public:
  WishingLayer() {
    initUI("res/ui/Layer/city_build_airsupply.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Image_infobg/Button_info", [] { utils::createView<DailyRewardInfoLayer>(texts::suppliesHelpText()); });
    // Taken before any animation has moved the label, so showGain can always return to it.
    _gainAt = gain().pos;
    for (auto& card : cards) {
      ui("Panel_image/" + std::string(card.glow)).visible = false;
      auto& panel = ui(card.panel);
      onRelease(panel, [this, &card] { wish(card); });
      utils::shrinkUnderFinger(panel);
    }
    follow(*this, [this] { show(); });
    listen(onSCWishingWellResp, [this](const SCWishingWellResp& r) {
      if (r.nOk == 1) celebrate(r);
    });
  }

private:
  void onEnter() override { show(); }

  static const SWishingWellIInfo& well() { return store()._playerData.stWishingWellIInfo; }
  static int freeLeft() { return well().wishingWellUseInfo.nFreeWishNums; }
  static int paidLeft() { return well().wishingWellUseInfo.nShopingWishNums; }
  // The resource number is the index into the offers. A negative one turns into a huge size_t and
  // fails the same bounds check as one past the end; both get the shared default entry, which is
  // static so that the reference stays valid.
  static const WishingWellItemBaseInfo& offer(int resource) {
    static const WishingWellItemBaseInfo nothing;
    auto& all = well().vWishingWellItemBaseInfo;
    return size_t(resource) < all.size() ? all[size_t(resource)] : nothing;
  }
  Text& gain() { return ui<Text>("Panel_image/num_get"); }

  void show() {
    ui<Image>("Panel_image/Image_wall")
        .setFrame(picture(buildings::AirdropPlatform, slotAt(buildings::AirdropPlace).netData.nLevel));
    utils::fillTopBar(widget());
    utils::fillCredits(ui("Panel_topbar"));
    // Notes the offers now on screen; wish() tests _offers before it takes the paid way.
    _offers.show(well().vWishingWellItemBaseInfo);
    bool free = freeLeft() > 0;
    auto &freeText = ui<Text>("Image_infobg/Text_free"), &paidText = ui<Text>("Image_infobg/Text_limit");
    freeText.setText(texts::FreeAirSuppliesTips() + std::to_string(freeLeft()));
    paidText.setText(texts::LeftSuppliesTips() + std::to_string(paidLeft()));
    freeText.visible = free;
    paidText.visible = !free;
    auto unlocked = playerDataMgr->getResUnlockList();
    for (auto& card : cards) {
      auto& panel = ui(card.panel);
      bool locked = !unlocked.contains(card.resource);
      // A locked panel takes no touch, so wish() needs no lock check of its own.
      panel.touchable = !locked;
      ui<Text>(panel, "Text_num").setText(toDiamondChar(offer(card.resource).nBaseRewardValue));
      ui<Text>(panel, "Button_gold/num_gold").setText(toDiamondChar(offer(card.resource).nShoppingNedRmb));
      ui(panel, "Button_free").visible = free && !locked;
      ui(panel, "Button_gold").visible = !free && !locked;
      ui(panel, "Image_unlockbg").visible = locked;
      // A locked card without a lock function keeps the text it already has.
      if (locked && card.lock) ui<Text>(panel, "Image_unlockbg/Text_unlock").setText(card.lock());
    }
  }

  // The checks run from cheap to costly: a pending order, no calls left, a free call, then
  // payment. A free call returns early and touches neither price nor confirmation.
  void wish(const Card& card) {
    if (networkManager->ordered<CSWishingWellReq>()) return;  // its answer tells whether the next one is still free
    if (freeLeft() <= 0 && paidLeft() <= 0) return utils::toast(texts::building::noWishesLeft());
    auto send = own([resource = card.resource] { itemMgr->wishingBuy(resource); });
    if (freeLeft() > 0) return send();
    if (!_offers) return;
    int price = offer(card.resource).nShoppingNedRmb;
    auto* slot = buildMgr().slot(buildings::AirdropPlace);
    // Only the first paid call asks for confirmation. It is recognised by a paid count still at
    // its starting value: with a parameter of 20 and a building_para6 of 5, that is 15 left, and
    // at 14 the question is skipped. Without a slot or its building data, first stays false and
    // the call goes straight to payment.
    bool first = slot && slot->buildingData &&
                 paidLeft() == utils::getParaValue(para::WishesADay) - slot->buildingData->building_para6;
    // Gives the terms as they stand when it is called, not when the button was pressed. It is
    // empty once a free call is available or the paid ones have run out; otherwise it carries the
    // current price.
    auto now = [resource = card.resource]() -> std::optional<Terms> {
      if (freeLeft() > 0 || paidLeft() <= 0) return {};
      return Terms{offer(resource).nShoppingNedRmb};
    };
    if (first) utils::costDiamond(price, own([send, now] { utils::createView1<BuyConfirmSwishingView>(send, now); }));
    else utils::costDiamond(price, send);
  }

  // What has come

  void celebrate(const SCWishingWellResp& r) {
    gain().setText("+" + toDiamondChar(r.nValue));
    showGain();
    audio::playSound("sound/common_buyitem.wav");
    sparkle("Particle_eff1");
    // Clearing _lucky decides who removes the previous label. If it had already appeared, it goes
    // here; if it is still waiting in its delay, its own step finds that it is no longer current
    // and removes itself. Removing it here in both cases would make that step pointless, and in
    // neither would leave labels piling up.
    if (auto* before = std::exchange(_lucky, nullptr); before && _luckyIsIn) before->remove();
    if (r.nMultiple > 1) {
      sparkle("Particle_eff2_cri");
      audio::playSound("sound/city_airsupply_cri.mp3");
      auto& building = ui("Panel_image/Image_wall");
      // A scaling cut short would leave the building at an odd size, so it starts again from 1.
      building.stopActions();
      building.scale = {1, 1};
      building.run(seq({::scaleTo(wishingImgBgScaleTime, wishingImgBgScale), ::scaleTo(wishingImgBgScaleTime, 1)}));
      showGlow(r.nRewardType);
      showLuck(r.nMultiple);
    }
    for (auto& card : cards)
      if (card.resource == r.nRewardType) flyToCounter(card, wishingAwardItemCount(r.nMultiple));
  }

  void sparkle(const char* name) {
    if (auto* sparks = dynamic_cast<Particles*>(ui("Panel_image").child(name))) sparks->restart();
  }
  // One label serves every call. Position, scale and opacity are all reset because an interrupted
  // run leaves them halfway, and moveBy is relative: without the reset the label would drift
  // further with each call.
  void showGain() {
    auto& text = gain();
    text.stopActions();
    text.pos = _gainAt;
    text.scale = {.01f, .01f};
    text.opacity = 0;
    text.visible = true;
    text.run(
        seq({together({::scaleTo(wishingLabelScaleToTime1, 1 + wishingLabelScaleAddPercent),
                       fadeIn(wishingLabelScaleToTime1)}),
             ::scaleTo(wishingLabelScaleToTime2, 1), delay(wishingDelayTime),
             together({moveBy(wishingFadeOutTime, {0, wishingMoveByOffsetY}), fadeOut(wishingFadeOutTime)}), hide()}));
  }

  // Each multiplier gets its own copy, as the previous one may still be waiting. The original
  // num_cri is not animated, and flyToCounter uses it as its starting point.
  void showLuck(int multiple) {
    auto copy = ui<Text>("Panel_image/num_cri").clone();
    auto& text = static_cast<Text&>(ui("Panel_image").add(copy));
    text.setText("X" + std::to_string(multiple));
    text.visible = true;
    text.opacity = 0;
    text.scale = {wishingCriStartScale, wishingCriStartScale};
    text.run(
        seq({delay(wishingAnimationDelayTime),
             together({::scaleTo(wishingCriScaleToTime1, 1 + wishingCriAddPercent), fadeIn(wishingCriScaleToTime1)}),
             call([this, &text] {
               // After this step the label fades but stays in the tree, invisible, until the next
               // celebrate() removes it through _lucky.
               if (_lucky == &text) _luckyIsIn = true;
               else text.remove();  // another call has come
             }),
             ::scaleTo(wishingCriScaleToTime2, 1), delay(wishingCriDelayTime),
             together({moveBy(wishingCriFadeOutTime, {0, wishingMoveByOffsetY}), fadeOut(wishingCriFadeOutTime)})}));
    _lucky = &text;
    _luckyIsIn = false;
  }

  // Restarts the glow of all cards but shows only the matching one, so a glow left from an earlier
  // call disappears at once.
  void showGlow(int resource) {
    for (auto& card : cards) {
      auto& glow = ui("Panel_image/" + std::string(card.glow));
      glow.stopActions();
      glow.visible = card.resource == resource;
      glow.scale = {.5f, .05f};
      glow.opacity = wishingImgEffectStartOpacity;
      constexpr float time = wishingImgEffectScaleTime;
      glow.run(
          seq({easeIn(.5f, together({::scaleTo(time, Vec2{wishingImgEffectMiddleScaleX, wishingImgEffectMiddleScaleY}),
                                     fadeIn(time)})),
               easeOut(.5f, together({::scaleTo(time, Vec2{wishingImgEffectFinalScaleX, wishingImgEffectFinalScaleY}),
                                      fadeTo(time, wishingImgEffectEndOpacity)})),
               hide()}));
    }
  }

  /// They spring out of the building, rest a moment, and fly to the counter one after another.
  void flyToCounter(const Card& card, int count) {
    auto& icon = ui("Panel_property_bar/" + std::string(card.counter));
    auto& luck = ui("Panel_image/num_cri");
    // World coordinates, because label and icon have different parents. The start is the middle of
    // the label's lower edge, the goal the centre of the icon.
    Vec2 from = luck.toWorld({luck.size.x / 2, 0}), to = icon.toWorld(icon.size * .5f);
    auto draw = [](Range range) { return float(gameRandom().whole(range.from, range.to)); };
    for (int i = 0; i < count; ++i) {
      auto& ball = make<Armature>(20, res_anim_name);
      ball.play(res_play_anim_name[itemMapRes(card.resource)]);
      ball.pos = from;
      // The sign is drawn apart from the distance, so icons scatter to both sides.
      float side = draw(wishingAwardItemJumpRangeX) * (gameRandom().whole(0, 1) ? 1 : -1), height = draw({50, 300});
      Vec2 landing = from + Vec2{side, -draw(wishingAwardItemJumpRangeY)};
      ball.run(
          seq({jumpTo(height / 350, landing, height), delay(wishingAwardItemMinDelayTime + float(i) * res_delay_time),
               ease(Ease::circInOut, bezierTo(berizer_time, to - Vec2{20, 30}, to - Vec2{15, 15}, to)),
               call([&ball, &icon] {
                 ball.remove();
                 // Icons can land before the last bump has ended; starting from scale 1 keeps the
                 // counter from growing.
                 icon.stopActions();
                 icon.scale = {1, 1};
                 icon.run(seq({::scaleTo(res_icon_scaleTime, res_icon_scaleBig), ::scaleTo(res_icon_scaleTime, 1)}));
               })}));
    }
  }

  SeenOffer<std::vector<WishingWellItemBaseInfo>> _offers;
  Vec2 _gainAt;
  Node* _lucky = nullptr;   // the multiplier of the last call
  bool _luckyIsIn = false;  // at its place: it comes out of the depth
};
OPENS(WishingLayer);
