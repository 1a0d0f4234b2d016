// What the player asks of alliances.
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/net/NetworkManager.h"

// Turns each call into one request record and hands it to the socket. The template deduces the
// record's type, so a new request needs only its struct and one line. The methods are const and
// return nothing: they leave the manager's own lists alone, and no caller learns here whether the
// request was granted. The initializers name the fields they set, and a field left out keeps its
// default.
template <class R>
static void send(const R& request) {
  networkManager->send2Socket(request);
}

void UnionMgr::createUnion(const std::string& name, const std::string& declaration) const {
  send(CSCreateGangReq{.sName = name, .strDeclare = declaration});
}
void UnionMgr::searchUnion(const std::string& text) const { send(CSSearchGangReq{.nStartPos = -1, .sName = text}); }
void UnionMgr::getUnion(int id) const { send(CSGetGangInfoReq{.nGangID = id}); }
void UnionMgr::joinUnion(int id) const { send(CSJoinGangReq{.nGangID = id}); }
void UnionMgr::exitUnion() const { send(CSQuitGangReq{.nOK = 1}); }
void UnionMgr::getRecommndUnion() const { send(CSRecommendGangReq{.nOk = 1}); }
void UnionMgr::getMemberList(int id) const { send(CSGetGangMemReq{.nGangID = id}); }
void UnionMgr::checkUnionName(const std::string& text, Name kind) const {
  // The enumerator's place goes over the wire, alliance as 0 and tag as 1, so reordering `Name`
  // would change what is asked.
  send(CSGangCheckDunNameReq{.nType = int(kind), .strName = text});
}
void UnionMgr::getShopList() const { send(CSGangShopListReq{.nOK = 1}); }
void UnionMgr::buyShop(int row, PaidWith means, int count) const {
  // `PaidWith` is sent by its place too: alliancePoints is 0, honor is 1.
  send(CSGangShopBuyReq{.nXlsID = row, .nBuyType = int(means), .nBuyCnt = count});
}
void UnionMgr::changeMemberNR(int pid, int rank) const { send(CSGangRankOperReq{.pid = pid, .nR = rank}); }
void UnionMgr::changeMemberCareer(int pid, int post) const {
  send(CSSetGangCareerReq{.pid = pid, .nCareerType = post});
}
void UnionMgr::transformCommander(int pid) const { send(CSGangMgrTtransferReq{.nPid = pid}); }
void UnionMgr::kickOut(int pid) const { send(CSGangMgrKickingReq{.nPid = pid}); }
void UnionMgr::invitePerson(int pid) const { send(CSGangInvitedToToinReq{.nPid = pid}); }
void UnionMgr::getRecommendJoinList(int count, int begin) const {
  // Both arguments are plain ints, count before begin, so a swapped call would still compile.
  send(CSRecommendPlayerToGangReq{.nCnt = count, .nBeginPs = begin});
}
void UnionMgr::searchPlayer(const std::string& text, int count) const {
  send(CSSearchPlayerReq{.strName = text, .nSearchCnt = count});
}
void UnionMgr::openActivity(int id) const { send(CSOpenActivtyReq{.nID = id}); }
void UnionMgr::getMemberInforceInfo(int pid) const { send(CSYuanJunInfoReq{.nPid = pid}); }
