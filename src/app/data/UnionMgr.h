#pragma once
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "engine/core/Core.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/changes.h"
#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/tables/alliance_technology_index.h"
#include "src/app/Services.h"

/// The player's alliance, and others as far as they are known. Requests only ask: what they change, the server tells.
class UnionMgr : public Owner {
public:
  using Rights = tables::alliance_rank_rights_rightsRow;
  struct Technology {
    const tables::alliance_technology_indexRow* row = nullptr;
    GangTechItem netdata;       // level, stars, points towards the next level
    GangTechDetailItem detail;  // what a donation costs and gives, once it has been asked for
  };

  UnionMgr();
  std::map<int, AlianceMainInfo> _containers;  // all alliances that the server has told of
  GangGroupInfo _ganginfo;                     // the player's own; its _id is 0 until the server has told
  std::map<int, Technology> _stTechInfo;
  std::map<int, GangCDListItem> _gangCDLIst;       // whose countdowns ask for help
  std::optional<std::vector<GangShopItem>> stock;  // as the server tells it, new goods last; nothing until then
  int inStock(int row) const;
  std::set<int> invited;  // by the player, since he has come

  const AlianceMainInfo* getUnionBasicData(int id) const;  // null: never heard of it
  const AlianceMainInfo* mine() const;
  std::vector<AlianceMainInfo> getRecommndUnionList() const;  // those with room
  int getTotalNoticeNum() const;                              // requests for help, attacks, rallies

  // What the player's rank allows
  const Rights* rights() const;  // null without an alliance
  bool isCanBuyShopItem() const { return allows(&Rights::purchaseitems); }
  bool isCanChangeCareer() const { return allows(&Rights::changebanner); }
  bool isCanInvite() const { return allows(&Rights::sendallianceinvitation); }
  bool isCanKickOut(int pid) const;

  void getMyUnion() const;  // opens its page, or the search for one: UnionLayer.cpp
  void loginSuccess();      // the server may now send what the client never asks for

  void createUnion(const std::string& name, const std::string& declaration) const;
  void searchUnion(const std::string& text) const;
  void getUnion(int id) const;  // the detail of one's own
  void joinUnion(int id) const;
  void exitUnion() const;
  void getRecommndUnion() const;
  void getMemberList(int id) const;
  enum class Name { alliance, tag };
  void checkUnionName(const std::string& text, Name kind) const;  // whether it is free
  void getShopList() const;
  enum class PaidWith { alliancePoints, honor };
  void buyShop(int row, PaidWith, int count) const;
  void changeMemberNR(int pid, int rank) const;
  void changeMemberCareer(int pid, int post) const;
  void transformCommander(int pid) const;
  void kickOut(int pid) const;
  void invitePerson(int pid) const;
  void getRecommendJoinList(int count, int begin) const;
  void searchPlayer(const std::string& text, int count) const;
  void openActivity(int id) const;
  void getMemberInforceInfo(int pid) const;  // how many ships that member's base can still take in

private:
  void detail(const GangGroupInfo&);
  void detail(const GangTechDetailItem&);
  void helpChange(const SCGangCDListChange&);
  void stockChange(const SCGangShopBuyResp&);
  bool change(const ItemChangeItem&);  // true: it was about an alliance
  bool change(const StringChangeItem&);
  void moved(int id);
  void forget();  // what only members know
  bool allows(int Rights::*right) const;
  int _memberOf = 0;
  bool _isCreateNew = false, _isJoinNew = false;  // accepted; the new alliance's id is on its way
};
