/*
 * Paints a menu of alliance actions in which the player's rights decide what is offered. The
 * constructor ties the buttons to other screens or to quit(), and show() does the painting: on
 * entering, through refreshCallback and on REFRESH_UNION_BASIC_INFO, so a changed rank hides or
 * reveals buttons while the menu is open. Rights, rank and member count are read afresh at each
 * call and not kept here. Leaving has one question for a member and another for a leader who is
 * alone, and quit() makes sure at the confirmation that the right one was asked.
 */
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Navigation.h"

/// What a member may do with the alliance: his rank decides, and it may change while he looks.
class UnionManagerLayer : public BasicLayer {
public:
  explicit UnionManagerLayer(int alliance) {
    initUI("res/ui/Layer/alliance_manage.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_menu/Button_alliance setting",
              [alliance] { utils::createView1<UnionManageChangeInfoLayer>(alliance); });
    onRelease("Panel_menu/Button_viewbanner", [alliance] { utils::createView1<UnionViewBannerLayer>(alliance); });
    onRelease("Panel_menu/Button_otheralliance", [] { utils::createView1<SearchUnionLayer>(); });
    onRelease("Panel_menu/Button_viewalliance", [alliance] { utils::createView1<ViewUnionLayer>(alliance, false); });
    onRelease("Panel_menu/Button_donateranking", [alliance] { utils::createView1<UnionDonateRankLayer>(alliance); });
    onRelease("Panel_menu/Button_unlockmessage", [] { utils::createView<MerchantLock>(Locked::comingSoon); });
    onRelease("Panel_menu/Button_quit", [this] { quit(); });
    listen(REFRESH_UNION_BASIC_INFO, [this] { show(); });
    refreshCallback = [this] { show(); };
  }

private:
  void onEnter() override { show(); }
  void show() {
    using Rights = UnionMgr::Rights;
    auto* rights = unionMgr->rights();
    // Each button is paired with a pointer to the right that governs it, so several buttons can
    // hang on the same right. If rights() gives null they are all hidden; otherwise a right counts
    // only when its value is exactly 1.
    for (auto& [button, right] : {std::pair{"Button_alliance setting", &Rights::editannouncement},
                                  {"Button_viewbanner", &Rights::changebanner},
                                  {"Button_otheralliance", &Rights::mailall},
                                  {"Button_viewalliance", &Rights::mailall},
                                  {"Button_donateranking", &Rights::mailall},
                                  {"Button_unlockmessage", &Rights::changebanner},
                                  {"Button_quit", &Rights::mailall}})
      ui(ui("Panel_menu"), button).visible = rights && rights->*right == 1;
    ui<Scroll>("Panel_menu").stack(8);
    int rank = player().nGangRLevel;
    ui<Text>("Panel_badge/Text_rank")
        .setText("R" + std::to_string(rank) + "  " + alliance::rankName(player().nGangID, rank));
    auto* mine = unionMgr->mine();
    // Without alliance data the icon and the quit button's title keep what they had, while rank
    // and buttons are already up to date.
    if (!mine) return;
    utils::doUnionIcon(ui<Image>("Panel_badge/icon"), mine->nIcon);
    ui<Text>("Panel_menu/Button_quit/Text_title")
        .setText(isLast() ? texts::UnionManageTips() : texts::alliance::leaveAlliance());
  }
  static bool leads() { return player().nGangRLevel == 5; }
  static bool isLast() { return leads() && unionMgr->mine() && unionMgr->mine()->nMemNum == 1; }
  void quit() {
    // A leader with others still in the alliance is turned away before a question is asked: at
    // rank 5 with nMemNum 3, leads() is true and isLast() false.
    if (leads() && !isLast()) return alliance::refuse(texts::unionResultText8());
    bool ends = isLast();
    utils::createView<CommonConfirmView>(ends ? texts::unionConfirmText5() : texts::unionConfirmText4(),
                                         own([this, ends] {  // others come and go, and hand over the command
                                           // Both tests must still match the question that was
                                           // shown. A member asked with ends false who has since
                                           // become leader has leads() true, so he goes through
                                           // quit() again instead of leaving. A lone leader who
                                           // was joined by a second member has isLast() false
                                           // against ends true, and quit() then refuses him.
                                           bool asAsked = leads() == ends && isLast() == ends;
                                           asAsked ? unionMgr->exitUnion() : quit();
                                         }));
  }
};
OPENS(UnionManagerLayer);
