/*
 * Holds what the client knows of alliances: the basic data of many, and the details, technologies,
 * store stock and help timers of the player's own. Replies replace whole parts, while pushed
 * changes alter single values; both then tell the screens by events. _memberOf remembers whose
 * details are held, so that a change of alliance, seen in a push or at a login, throws the old
 * ones away. The basic data in _containers outlive such a change and are cleared when new user
 * data arrive.
 */
#include "src/app/data/UnionMgr.h"

#include <algorithm>

#include "common/Changes.h"
#include "common/Sums.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"

// Every technology of the table gets its entry here, and later code only fills entries in, so an
// id that is not found is not in the table. The entries point at table rows, which must stay
// loaded as long as they are used.
UnionMgr::UnionMgr() {
  for (auto& row : tables::alliance_technology_index)
    _stTechInfo[row.id] = {.row = &row, .netdata = {.UnitID = row.id}};

  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "UNION_MGR"); };
  // A success is remembered until moved uses it to tell why the alliance changed. A later refusal
  // does not wipe it out.
  on(onSCCreateGangResp, [this](const SCCreateGangResp& r) { _isCreateNew = _isCreateNew || r.nOK == 1; });
  on(onSCJoinGangResp, [this](const SCJoinGangResp& r) { _isJoinNew = _isJoinNew || r.nOK == 1; });
  on(onSCGAlianInfoResp, [this](const SCGAlianInfoResp& r) {
    for (auto& alliance : r.galianceInfo.vAliances) _containers[alliance._id] = alliance;
    eventMgr->sendMessage(REFRESH_UNION_BASIC_INFO);
  });
  on(onSCGetGangInfoResp, [this](const SCGetGangInfoResp& r) {
    detail(r.info);
    eventMgr->sendMessage(REFRESH_UNION_BASIC_INFO);
  });
  on(onSCGangTechDetailResp, [this](const SCGangTechDetailResp& r) { detail(r.stInfo); });
  on(onSCTechGongxianResp, [this](const SCTechGongxianResp& r) { detail(r.stInfo); });
  on(onSCGangShopListResp, [this](const SCGangShopListResp& r) {
    stock = r.stShop.vItem;
    // Rows that are sold out are dropped, so the stock lists only what can be bought.
    std::erase_if(*stock, [](auto& item) { return item.nCnt <= 0; });
    eventMgr->sendMessage(REFRESH_UNION_STORE);
  });
  on(onSCGangShopBuyResp, [this](const SCGangShopBuyResp& r) { stockChange(r); });
  on(onSCPushGangCDList, [this](const SCPushGangCDList& r) {
    _gangCDLIst.clear();
    for (auto& item : r.list.vCD) _gangCDLIst[item.cdid] = item;
    eventMgr->sendMessage(GET_UNION_CD);
  });
  on(onSCGangCDListChange, [this](const SCGangCDListChange& r) { helpChange(r); });
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) {
    bool told = false;
    // Each item is applied, but the whole push causes at most one refresh of the basic data.
    changes::each(push, [&](const ItemChangeItem& item) { told |= change(item); });
    for (auto& text : push.vStrs) told |= change(text);
    if (told) eventMgr->sendMessage(REFRESH_UNION_BASIC_INFO);
  });
  on(onSCUserData, [this] { _containers.clear(); });  // some may be gone, and the server tells of all
  on(onSCWeakLoginData, [this](const SCWeakLoginData& r) {
    if (r.ver != GlobalVar->Version) return;  // the client logs in anew
    // moved comes before loginSuccess: it announces the change and sets _memberOf, so that
    // loginSuccess finds no difference and does not forget a second time.
    if (int id = player().nGangID; id != _memberOf) moved(id);
    loginSuccess();  // nobody has told what happened while the line was broken
    eventMgr->sendMessage(REFRESH_UNION_BASIC_INFO);
  });
}

// Details survive a new login if the alliance is still the same. The request goes out in either
// case.
void UnionMgr::loginSuccess() {
  if (std::exchange(_memberOf, player().nGangID) != player().nGangID) forget();
  networkManager->send2Socket(CSPlayerLoginEndReq{.nOk = 1});
}

// Empty details also set the technologies back. The stock becomes unknown rather than empty, so
// stockChange leaves it alone until a new list comes.
void UnionMgr::forget() {
  detail(GangGroupInfo());
  _gangCDLIst.clear();
  stock.reset();
  invited.clear();
}

void UnionMgr::detail(const GangGroupInfo& info) {
  _ganginfo = info;
  // All are set back first, because the server's list may lack some, and those would otherwise
  // keep the former values.
  for (auto& [id, technology] : _stTechInfo) technology.netdata = {.UnitID = id};
  for (auto& item : info.stTech.vTech)
    if (auto known = _stTechInfo.find(item.UnitID); known != _stTechInfo.end()) known->second.netdata = item;
}

// The event is sent even when the technology is unknown.
void UnionMgr::detail(const GangTechDetailItem& info) {
  if (auto known = _stTechInfo.find(info.xlsid); known != _stTechInfo.end()) known->second.detail = info;
  eventMgr->sendMessage(GET_DETAIL);
}

void UnionMgr::stockChange(const SCGangShopBuyResp& r) {
  // Without a list there is nothing to correct, and a single row would pass for the whole stock.
  if (!stock) return;
  auto found = std::ranges::find(*stock, r.nXlsID, &GangShopItem::xlsID);
  if (found != stock->end()) found->nCnt = r.nCntChangeTo;
  else stock->push_back({r.nXlsID, r.nCntChangeTo});
  std::erase_if(*stock, [](auto& item) { return item.nCnt <= 0; });
  eventMgr->sendMessage(REFRESH_UNION_STORE);
}
// Gives 0 both for a row that is sold out and for a stock that is not known yet.
int UnionMgr::inStock(int row) const {
  if (!stock) return 0;
  auto found = std::ranges::find(*stock, row, &GangShopItem::xlsID);
  return found == stock->end() ? 0 : found->nCnt;
}

// Deletions come first, so an id that is deleted and added in one message remains. Of a changed
// timer only the number of helps is taken over, and changes to unknown timers are not announced.
// Each event carries the ids concerned and follows the update of the map.
void UnionMgr::helpChange(const SCGangCDListChange& r) {
  for (int id : r.vDels) _gangCDLIst.erase(id);
  if (!r.vDels.empty()) eventMgr->sendMessage(DEL_UNION_CD, r.vDels);
  std::vector<int> added, changed;
  for (auto& item : r.vAdds) {
    _gangCDLIst[item.cdid] = item;
    added.push_back(item.cdid);
  }
  for (auto& item : r.vChange)
    if (auto known = _gangCDLIst.find(item.cdid); known != _gangCDLIst.end()) {
      known->second.nHelpNum = item.nHelpNum;
      changed.push_back(item.cdid);
    }
  if (!added.empty()) eventMgr->sendMessage(ADD_UNION_CD, added);
  if (!changed.empty()) eventMgr->sendMessage(CHANGE_UNION_COUNT, changed);
}

// Tells whether the change was one for alliances, which makes the caller refresh the basic data.
// That holds even if the alliance concerned is not known here.
bool UnionMgr::change(const ItemChangeItem& change) {
  int type = change.nType, id = change.nID, to = change.nChangeTo;
  switch (type) {
    case GANGID_CHANGE: return moved(to), true;
    case CHANG_GANG_MEM_DEL: return eventMgr->sendMessage(REFRESH_UNION_DELETE, {id}), true;
    case CHANG_GANG_R: return eventMgr->sendMessage(REFRESH_UNION_MEMBER_NR, {id, to}), true;
    // This change concerns the player's own alliance, so it is looked up by his membership and not
    // by the id of the change.
    case CHANG_GANG_MEM_NUM:
      if (auto own = _containers.find(player().nGangID); own != _containers.end()) own->second.nMemNum = to;
      return true;
    case GALIANCE_MEMEBER_DEL_CHANGE: return _containers.erase(id), true;
  }
  if (isAllianceChange(type)) {
    if (auto known = _containers.find(id); known != _containers.end())
      changes::apply(changes::allianceValues, known->second, type, to);
    return true;
  }
  if (!isGangChange(type)) return false;
  // One change may concern the group as well as a technology, so it is applied to the group first,
  // and then to the technology if its id is known.
  changes::apply(changes::groupValues, _ganginfo, type, to);
  if (auto known = _stTechInfo.find(id); known != _stTechInfo.end())
    changes::apply(changes::allianceTechnologyValues, known->second.netdata, type, to);
  // The store of the alliance takes both. The player store keeps the honor.
  if (type == GANG_Honor || type == GANGTECH_GangPoint) eventMgr->sendMessage(REFRESH_UNION_STORE);
  return true;
}

// Handles texts as the other overload handles numbers, and likewise returns true for an alliance
// that is not known.
bool UnionMgr::change(const StringChangeItem& change) {
  int type = change.nType;
  if (!isAllianceChange(type)) return false;
  auto known = _containers.find(change.nId);
  if (known == _containers.end()) return true;
  auto& alliance = known->second;
  changes::apply(changes::allianceTexts, alliance, type, change.sChangeTo);
  // The four types stand for the posts 1 to 4: GALIANCE_CAREER_1_CHANGE + 2 is post 3. The post is
  // searched by its number, as its place in the list may differ.
  if (type >= GALIANCE_CAREER_1_CHANGE && type <= GALIANCE_CAREER_4_CHANGE) {
    auto& posts = alliance.careerInfos.vCareers;
    auto post = std::ranges::find(posts, type - GALIANCE_CAREER_1_CHANGE + 1, &AlianceCareerItemInfo::nCareerType);
    if (post != posts.end()) post->strName = change.sChangeTo;
  }
  auto& ranks = alliance.stGangName.vRame;
  // Ranks are found by position, counted from 0: GALIANCE_RNAME_1_CHANGE is ranks[0]. The size of
  // the list is the upper limit, so a type beyond it changes no rank.
  if (size_t rank = size_t(type - GALIANCE_RNAME_1_CHANGE); type >= GALIANCE_RNAME_1_CHANGE && rank < ranks.size())
    ranks[rank].strName = change.sChangeTo;
  return true;
}

/// The player belongs to another alliance, and what was known of the former one is no longer his.
void UnionMgr::moved(int id) {
  // The order matters: an id of 0 or less means left, whatever the flags say, and joined goes
  // before founded if both are set.
  auto how = id <= 0        ? UnionChange::left
             : _isJoinNew   ? UnionChange::joined
             : _isCreateNew ? UnionChange::founded
                            : UnionChange::other;
  // Cleared at each move, so that an old success does not explain the next change.
  _isJoinNew = _isCreateNew = false;
  _memberOf = id;
  // Forgotten before the event, so that listeners no longer find the details of the former
  // alliance.
  forget();
  eventMgr->sendMessage(UNION_CHANGE, {how, id});
}

// The pointer leads into _containers and must not be kept: new user data or the deletion of the
// alliance make it invalid.
const AlianceMainInfo* UnionMgr::getUnionBasicData(int id) const {
  auto found = _containers.find(id);
  return found == _containers.end() ? nullptr : &found->second;
}
const AlianceMainInfo* UnionMgr::mine() const { return getUnionBasicData(player().nGangID); }

// Leaves out full alliances: 49 of 50 members is open, 50 of 50 is not.
std::vector<AlianceMainInfo> UnionMgr::getRecommndUnionList() const {
  std::vector<AlianceMainInfo> open;
  for (auto& [id, alliance] : _containers)
    if (alliance.nMemNum < alliance.nMemMax) open.push_back(alliance);
  return open;
}

// The unseen entries of battleDataMgr count only for a member of an alliance, nNeedGangHelp in any
// case.
int UnionMgr::getTotalNoticeNum() const {
  int all = player().nNeedGangHelp;
  if (player().nGangID > 0) addTo(all, battleDataMgr->unseen());
  return all;
}

// Null without an alliance, and also when the table has no row for the player's rank.
const UnionMgr::Rights* UnionMgr::rights() const {
  return player().nGangID > 0 ? tables::alliance_rank_rights_rights.find(player().nGangRLevel) : nullptr;
}
// The column is passed as a pointer to member, so one check serves all rights. Only the value 1
// grants, and without a row nothing is allowed.
bool UnionMgr::allows(int Rights::*right) const {
  auto* mine = rights();
  return mine && mine->*right == 1;
}
// The player himself is excluded, whatever his rank allows.
bool UnionMgr::isCanKickOut(int pid) const { return allows(&Rights::kickout) && pid != player().pid; }
