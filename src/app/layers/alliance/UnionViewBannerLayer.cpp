/*
 * Lets the player pick a badge and buy it for the alliance. _chosen follows the taps, while
 * _inForce keeps the badge that was set when the layer opened; a purchase needs the two to differ.
 * Sending the request does not close the layer: it stays until an alliance refresh shows a changed
 * badge.
 */
#include "common/Parameters.h"
#include "gen/protocol/alliance.h"
#include "gen/tables/alliance_badges_badges.h"
#include "gen/Texts.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"

/// Another badge for the alliance.
class UnionViewBannerLayer : public BasicLayer {
public:
  // badge() reads _alliance and _inForce copies _chosen, so the members must stay declared in this
  // order.
  explicit UnionViewBannerLayer(int alliance) : _alliance(alliance), _chosen(badge()), _inForce(_chosen) {
    initUI("res/ui/Layer/alliance_manage_viewbanner.xml");
    onRelease("Panel_badgeselect/Button_cancel", [this] { close(); });
    onRelease("Panel_badgeselect/Button_change", [this] { change(); });
    ui<Text>("Panel_badgeselect/Button_change/num_gold")
        .setText(utils::toDiamondChar(utils::getParaValue(para::AllianceBadgePrice)));
    utils::doUnionIcon(ui<Image>("Panel_badgeselect/FileNode_badge"), _inForce);
    // The ids are gathered before setRows(), which takes their number and later looks them up by
    // row.
    for (auto& row : tables::alliance_badges_badges) _badges.push_back(row.id);
    list().setRows(_badges.size(), [this](Widget& cell, size_t index) {
      int id = _badges[index];
      utils::doUnionIcon(ui<Image>(cell, "icon"), id);
      ui(cell, "Panel_hint").visible = id == _chosen;
      onRelease(cell, [this, id] { choose(id); });
    });
    choose(_chosen);
    listen(REFRESH_UNION_BASIC_INFO, [this] {
      // A refresh may concern other data of the alliance, so only a different badge counts as
      // success.
      if (badge() == _inForce) return;
      utils::toast(texts::unionResultText5());
      close();
    });
  }

private:
  List& list() { return ui<List>("Panel_badgeselect/ScrollView"); }
  int badge() const {
    auto* about = unionMgr->getUnionBasicData(_alliance);
    // An alliance unknown to the manager counts as having badge 0.
    return about ? about->nIcon : 0;
  }
  void choose(int id) {
    _chosen = id;
    list().refresh();
    ui("Panel_badgeselect/Button_change").grey = _chosen == _inForce;
  }
  void change() {
    if (_chosen == _inForce) return;
    utils::createView1<BuyConfirmCommonView>(texts::unionConfirmText10(), texts::unionConfirmText9(),
                                             utils::getParaValue(para::AllianceBadgePrice), own([this] {
                                               // _chosen is read when the player confirms, not when
                                               // the question is opened.
                                               networkManager->send2Socket(CSGangMgrModifyNoticeReq{
                                                   .nValue = _chosen, .nType = GangMgrModifyNotice_TYPE_Emblem});
                                             }));
  }

  const int _alliance;
  int _chosen, _inForce;
  std::vector<int> _badges;
};
OPENS(UnionViewBannerLayer);
