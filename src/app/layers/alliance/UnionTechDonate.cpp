/*
 * Shows one alliance technology with its level, stars and donation prices, and sends the donation
 * the player taps. Entering asks the server for the details; their arrival, like a refresh of the
 * alliance's data, leads to show(), which draws from the manager's live record and not from a
 * copy. What was offered at the moment of sending is kept in _given, so that the answer can be
 * told in a toast. A check in the frame update keeps the pause between donations current and
 * closes the layer once the technology takes no more points.
 */
#include <cmath>

#include "common/Alliances.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "src/app/data/CDMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/alliance/Technology.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Prices.h"
#include "src/app/util/Toast.h"
#include "src/app/util/WorkTexts.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

/// Gives to a technology of the alliance, for one of three prices. It closes when the research can start, whoever gave
/// the last point.
class UnionTechDonate : public BasicLayer {
public:
  // known() settles the id first, because technology() looks it up with at(), which throws on a
  // missing key.
  explicit UnionTechDonate(int technology) : _id(known(technology)) {
    initUI("res/ui/Layer/alliance_tech_donate.xml");
    onRelease("Panel_donate_bg", [this] { close(); });
    for (int tier = 1; tier <= GANG_GONGXIANBUTTON_NUM; tier++) onRelease(button(tier), [this, tier] { donate(tier); });
    auto& about = *this->technology().row;
    ui<Text>(panel(), "Panel_title/Text_name").setText(utils::capitals(about.Name));
    ui<Text>(panel(), "Text_des").setText(about.TechInfo);
    ui<Image>(panel(), "Panel_icon/Image_icon").setFrame(about.icon + ".png");
    auto &stars = ui(panel(), "Panel_star"), &first = ui(stars, "Panel_singlestar");
    // Only the first star is placed, so that the whole row is centred: with a width of 400, a step
    // of 50 and 5 stars, it stands at (400 - 200) / 2 = 100 and the fifth falls on 300.
    first.pos.x = (stars.size.x - alliance::starStep * float(about.Star - 1)) / 2;
    listen(GET_DETAIL, [this] { show(); });
    listen(REFRESH_UNION_BASIC_INFO, [this] { show(); });
    // The answer itself is not read: the amounts come from _given, which donate() has stored.
    listen(onSCTechGongxianResp, [this] {
      utils::toast(texts::Alliancedonate_result(_given.nPlayerGet, _given.nGangGet), "", NoticeKind::helpedTips);
    });
    setUpdate([this](float) {
      if (leaving) return;
      if (!isDone()) return showPause();
      shield(*parent());  // the second tap of the last donation would open a row of the list below
      close();
    });
  }

private:
  /// One that the table lacks stands for the first.
  static int known(int technology) {
    // The table must hold at least one technology, because the fallback reads its first entry.
    auto& all = unionMgr->_stTechInfo;
    return all.contains(technology) ? technology : all.begin()->first;
  }
  const alliance::Technology& technology() const { return unionMgr->_stTechInfo.at(_id); }
  Widget& panel() { return ui("Panel_donate"); }
  Widget& button(int tier) { return ui(panel(), "Button_donate_" + std::to_string(tier)); }

  bool isDone() const {
    return !alliance::nextLevel(technology()) || alliance::isReady(technology()) || alliance::isStudied(technology());
  }

  void onEnter() override {
    // Until the answer comes, offer() yields the null type, so the first drawing shows closed
    // cards with question marks.
    networkManager->send2Socket(CSGangTechDetailReq{.UnitID = _id});
    show();
  }
  void show() {
    auto& now = technology();
    // This is null when no level is left. isDone() tests that very case, so the lines after the
    // early return may use it freely.
    auto* next = alliance::nextLevel(now);
    if (isDone()) return;  // until the next frame: what the last donation has brought is still to be told
    int level = now.netdata.nLevel;
    auto effect = [&](int level) { return utils::tellEffect(next->BffType, alliances::effect(_id, level)); };
    ui<Text>(panel(), "Text_lv").setText(texts::AttkLevelTips() + std::to_string(level));
    ui<Text>(panel(), "Panel_effect/Image_current/Text_value").setText(level ? effect(level) : "0");
    ui<Text>(panel(), "Panel_effect/Image_next/Text_value").setText(effect(level + 1));
    alliance::showStars(ui(panel(), "Panel_star"), now);
    // Stars are counted from 1: with nStar = 2 only the second child shows its arrow.
    for (int i = 1; auto& star : ui(panel(), "Panel_star").children())
      utils::find(*star, "Image_arrow").visible = i++ == now.netdata.nStar;
    auto& track = ui(panel(), "Image_countingbar_bg");
    int points = now.netdata.nCurGongxian;
    ui<Text>(track, "Text_count").setText(utils::toDiamondChar(points) + "/" + utils::toDiamondChar(next->Points));
    // The floor of 1 keeps a level that costs no points from dividing by zero; 30 points of 120
    // give 25.
    ui<Bar>(track, "Image_bar").percent = 100 * float(points) / float(std::max(next->Points, 1));
    for (int tier = 1; tier <= GANG_GONGXIANBUTTON_NUM; tier++) showTier(tier);
    showPause();
  }

  // Tiers count from 1 and the list from 0: tier 3 needs at least three offers and reads index 2.
  GangTechGongXianItem offer(int tier) const {
    auto& offers = technology().detail.vGongxianRes;
    if (offers.size() < size_t(tier)) return {.nResType = GAME_RESOURCE_TYPE_NULL};  // the server has not told yet
    return offers[size_t(tier - 1)];
  }
  void showTier(int tier) {
    auto offer = this->offer(tier);
    _shown[size_t(tier - 1)].show(offer);
    // This range check also guards the index into ResIconArray below.
    bool open = offer.nResType >= 0 && offer.nResType < GAME_RESOURCE_TYPE_NUM;
    auto& card = button(tier);
    card.enable(open);
    ui(card, "Image_gold_0").visible = open;
    if (open) ui<Image>(card, "Image_gold_0").setFrame(uiConfig::ResIconArray[offer.nResType]);
    auto& price = ui<Text>(card, "num_gold");
    price.setText(open ? utils::toDiamondChar(offer.nValue) : "????");
    // This centres text that starts at the left edge of a box anchored in its middle: card 200,
    // box 100 and text 60 give 120, so the text runs from 70 to 130.
    if (!open) price.pos.x = (card.size.x - price.measured().x + price.size.x) / 2;  // no picture stands beside it
    ui<Text>(card, "Image_infobg/num_score").setText(open ? utils::toDiamondChar(offer.nPlayerGet) : "???");
    ui<Text>(card, "Image_infobg/num_honor").setText(open ? utils::toDiamondChar(offer.nGangGet) : "????");
  }

  static const Countdown* pause() { return cdMgr().getCDByID(unionMgr->_ganginfo.nTechGongxianCDID); }
  // A running pause blocks donations only while the flag is 1. With 90 seconds left and the flag
  // at 0, the time is shown in green and donate() goes on; with the flag at 1 it is red and a tap
  // leads to endPause().
  static bool mustWait() { return pause() && pause()->nLeftTime > 0 && unionMgr->_ganginfo.nTechGongxianCDRed == 1; }
  void showPause() {
    auto* left = pause();
    auto& line = ui(panel(), "Image_cdbg");
    line.visible = left && left->nLeftTime > 0;
    if (!line.visible) return;
    auto& time = ui<Text>(line, "time_cd");
    // Rounded up, so that 0.4 seconds count as 1 and a visible line does not read as zero.
    time.setText(GetTime(std::ceil(left->nLeftTime)));
    time.setColor(mustWait() ? Color{255, 0, 0} : Color{144, 233, 144});
  }

  void donate(int tier) {
    if (mustWait()) return endPause();
    if (!_shown[size_t(tier - 1)]) return;
    if (networkManager->ordered<CSGangTechDetailReq>()) return;  // a gift to another technology has changed the prices
    // _given changes only if the request went out; a failed send leaves the earlier record alone.
    if (networkManager->send2Socket(CSTechGongxianReq{.UnitID = _id, .nPos = tier})) _given = offer(tier);
  }
  void endPause() {
    // donate() comes here only after mustWait() has found a countdown, so pause() is not null. The
    // id is copied, since the player may confirm when another countdown is current.
    int id = pause()->_id;
    auto paid = own([id] { utils::finishCountdown(id); });
    utils::createView1<BuyConfirmSwishingView>(paid, utils::offerToEnd(id, alliances::priceOfPause),
                                               texts::buyClearBuildingCD());
  }

  const int _id;
  GangTechGongXianItem _given;  // as it was offered
  std::array<SeenOffer<GangTechGongXianItem>, GANG_GONGXIANBUTTON_NUM> _shown;
};
OPENS(UnionTechDonate);
