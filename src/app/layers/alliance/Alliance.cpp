/*
 * Holds what the alliance screens have in common: filling the panels for an alliance or a player,
 * naming ranks, reading the two balances, and checking a name as it is entered. A NameField has to
 * be bound first, since its other methods use the widgets found there. After that, check() asks
 * the server, mark() shows what is known locally, and answered() shows the reply.
 */
#include "src/app/layers/alliance/Alliance.h"

#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/data/Player.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"
#include "src/framework/Widgets.h"

using utils::find;

namespace alliance {

void show(Widget& panel, const GangSearchItem& a) {
  utils::doUnionIcon(find<Image>(panel, "img_icon"), a.nIcon);
  find<Text>(panel, "Text_alliancename").setText(a.strName);
  find<Text>(panel, "Text_commander").setText(a.strLeader);
  find<Text>(panel, "num_power").setText(utils::toDiamondChar(a.nFP));
  find<Text>(panel, "num_member").setText(std::to_string(a.nMemNum) + "/" + std::to_string(a.nMemMax));
}

void showPlayer(Widget& card, const std::string& name, int portrait, int power) {
  utils::loadPlayerIcon(find<Image>(card, "Image_head"), portrait);
  find<Text>(card, "Text_username").setText(name);
  find<Text>(card, "num_power").setText(utils::toDiamondChar(power));
}

std::string rankName(int alliance, int rank) {
  auto* known = unionMgr->getUnionBasicData(alliance);
  // Ranks count from 1 and the names from 0, so rank 2 reads vRame[1]. Rank 0, or one beyond the
  // alliance's own names, falls through to the table.
  if (known && rank >= 1 && size_t(rank) <= known->stGangName.vRame.size())
    return known->stGangName.vRame[size_t(rank - 1)].strName;
  return tables::alliance_rank_rights_rights[rank].Name;
}

void refuse(const std::string& why) { utils::toast(why, uiConfig::dungeonNoticeIcon); }

int balance(UnionMgr::PaidWith means) {
  return means == UnionMgr::PaidWith::honor ? player().nGangHonor : unionMgr->_ganginfo.nGangPoint;
}
const char* iconOf(UnionMgr::PaidWith means) {
  return means == UnionMgr::PaidWith::honor ? "item_icon_honor.png" : "item_icon_DefenseBonus.png";
}

void NameField::bind(Widget& panel, UnionMgr::Name kind) {
  _field = &find<Edit>(panel, "TextField_1");
  _valid = &find(panel, "Image_valid");
  _invalid = &find(panel, "Image_invalid");
  _kind = kind;
}

// Wiping the text leaves it empty, so a mark() that follows hides both marks.
void NameField::check() {
  if (utils::checkStr(text()) == utils::validName) unionMgr->checkUnionName(text(), _kind);
  else clear();
}

// This never lights the valid mark, because only the server knows whether a name is taken.
void NameField::mark() {
  if (text().empty()) _valid->visible = false;
  _invalid->visible = !text().empty() && utils::judgeName(text()) != utils::validName;
}

void NameField::answered(const SCGangCheckDunNameResp& r) {
  // Names and tags share one kind of reply, so a reply for the other kind must not touch these
  // marks.
  if (r.nType != int(_kind)) return;
  bool free = _valid->visible = r.nOK == 1;
  _invalid->visible = !free;
  if (free) return;
  utils::toast(_kind == UnionMgr::Name::tag ? texts::unionNickNameExitstsText() : texts::unionNameExistsText());
}

}  // namespace alliance
