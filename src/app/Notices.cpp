/*
 * Turns server messages and manager events into toasts, boxes and layers, whichever scene is
 * running. listenForNotices ties each event to its handler. News that must not disturb a battle or
 * the login goes through atHome, which keeps it in handOver.untold. Answers that would open a
 * layer are instead dropped during a battle, or when askedHere denies them.
 */
#include "src/app/Notices.h"

#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "gen/texts/login.h"
#include "gen/texts/map.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/scenes/Scenes.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Guide.h"
#include "src/app/util/Names.h"
#include "src/app/util/OnStage.h"
#include "src/app/util/Toast.h"
#include "src/app/util/WorkTexts.h"

namespace {

// Reads BaseScene::current directly, as comes does, so a scene must be running before a notice
// arrives.
bool fights() { return BaseScene::current->name == "BattleScene"; }
/// He has logged in, and does not see his base yet.
bool comes() { return BaseScene::current->name == "LoginScene" || BaseScene::current->name == "emptyScene"; }

/// The server ends the session. Whoever logged in again at once would throw out the device that took the account.
void sessionEnded() {
  // The flag is set before GotoScene, because that builds the login scene at once and the login
  // must already know that it has to wait.
  networkManager->close();
  handOver.sessionEnded = true;
  gApp->GotoScene<LoginScene>();
}

/// Whoever gave it to him may be far away.
void promoted(const MemberRank& change) {
  // The event can name any member; only a change of the player's own rank is told. The rank
  // GANG_RLEVEL_NUM is the leader's and has its own text.
  if (change.pid != player().pid) return;
  if (change.nR == GANG_RLEVEL_NUM) return utils::toast(texts::alliance::youLeadNow());
  utils::toast(texts::alliance::yourRankNow(change.nR));
}

void playerChanged(const SCPlayerInfoChange& push) {
  for (auto& [id, type, name] : push.vStrs) {
    // The four career types must follow one another without a gap: the range test relies on it,
    // and so does the subtraction below, which turns the first type into post 1 and the fourth
    // into post 4.
    bool appoints = type >= GALIANCE_CAREER_1_CHANGE && type <= GALIANCE_CAREER_4_CHANGE;
    // Both the alliance and the name must match, so an appointment of somebody else stays silent.
    if (appoints && id == player().nGangID && name == player().strName)
      utils::toast(texts::unionSetCareerNotice(name, utils::postName(type - GALIANCE_CAREER_1_CHANGE + 1)));
  }
  // Only arrivals are told here: at a mine, at a rally's meeting point or with the alliance. Other
  // changes of state pass silently, and the return home is told by the DEL_TROOP listener.
  for (auto& change : push.vTroop)
    if (int to = change.nChangeTo;
        change.nType == TROOP_CHANGE_STATE &&
        (to == TROOP_STATE_MINE || to == TROOP_STATE_RallyWaiting || to == TROOP_STATE_GangGivenOver))
      utils::toast(texts::armyDaoDa(), uiConfig::armyDaoDaIcon, NoticeKind::armyDaoda, 4);
}

/// A crate from the dock is seen first, then what was in it.
bool cargoShines() {
  // True while the layer is on the stage with its question still hidden. Without the layer it is
  // false, so the items appear without a wait.
  auto* question = utils::onStage("DailyRewardConfirmLayer/Panel_buyconfirm");
  return question && !question->visible;
}

/// An alliance member has shortened one of the player's countdowns.
void helped(const GangCDNotify& help) {
  auto& who = help.strName;
  // tellWork picks the one text that fits the kind of countdown. It may find none, and then the
  // toast falls back to a fixed word.
  auto text = utils::tellWork(
      help.nCDType, help.nPos,
      {.building = [&](auto& what, int level) { return texts::unionCDHelpedBuildingText(who, what, level); },
       .technology = [&](auto& what, int level) { return texts::unionCDHelpedTechText(who, what, level); },
       .ship = [&](auto& what) { return texts::unionCDHelpedProduceText(who, what); },
       .repair = [&] { return texts::unionCDHelpedRepairText(who); }});
  // The finished text is moved into the closure, since help may be gone by the time a postponed
  // notice runs.
  atHome([text = text.value_or("error")] { utils::toast(text, "", NoticeKind::helpedTips); });
}

/// The star map offers a place beside the alliance's leader.
void moveNearLeader(const SCGangBossPosResp& r) {
  if (fights() || !networkManager->askedHere()) return;
  MoveNear offer{.leader = TilePos(r.nBossPos), .place = TilePos(r.nPos)};
  // A closed star map is opened at the offered place and gets the offer along with it; an open one
  // is cleared of views and told by an event.
  if (!handOver.isInResMap) return utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = offer.place, .moveNear = offer});
  utils::clearViews();
  eventMgr->sendMessage(SHOW_BASE_MOVE, offer);
}

void unionChanged(const UnionChange& change) {
  // Clearing the views waits together with the toast, so leaving an alliance during a battle does
  // not close what the battle shows.
  if (change.how == UnionChange::left)
    return atHome([] {
      utils::clearViews();
      utils::toast(texts::unionConfirmText14());
    });
  if (change.how == UnionChange::other) return;
  // The alliance may not be known yet, and then the name stays empty. The text is made now, so the
  // postponed toast does not hold on to this pointer.
  auto* alliance = unionMgr->getUnionBasicData(change.id);
  atHome([text = change.how == UnionChange::founded
                     ? texts::createUnionSuccessText()
                     : texts::joinUnionSuccessText(alliance ? alliance->strName : "")] { utils::toast(text); });
  // During the login the toast waits, but the alliance is still asked for; only a battle holds
  // back the request.
  if (!fights()) unionMgr->getMyUnion();
}

void reinforce(const SCYuanJunInfoResp& r) {
  if (fights() || !networkManager->askedHere()) return;
  // This test comes first because 0 of 0 would also pass the next one and be reported as full.
  // With room for 5, 3 present opens the layer and 5 do not.
  if (r.nMax <= 0) return utils::toast(texts::noEmbassyTips());
  if (r.nCur >= r.nMax) return utils::toast(texts::alliance::noRoomForAid());
  utils::createView<UnionReinforceLayer>(r);
}

/// A social account is bound to this game now, or the player goes to the game that it has.
void accountBound(const SCBindChannelResp& r) {
  bool binds = r.nType == 1;
  if (r.nOk == 0) return utils::toast(r.strErr);
  // A binding is finished if it was forced or if no other game stands in the way. Only an unforced
  // one with nNotifyExist 1 goes on to the question.
  if (binds && (r.nForce != 0 || r.nNotifyExist != 1)) {
    store().foretell(&PlayerBasicInfo::channelID, r.channelID);
    utils::toast(r.nForce == 0 && r.nNotifyExist == 2 ? texts::FBAccountIsSelf() : texts::FBAccountIsBindSuccess());
    return eventMgr->sendMessage(ACCOUNT_SETTING);
  }
  if (!binds) {
    if (r.nForce == 1 && r.nNotifyExist == 1) return restart();  // as the other account: nothing of this one may stay
    // A forced switch ends here or in the restart above, so its answer cannot raise the question
    // again.
    if (r.nForce == 1 || r.nNotifyExist == 0) return utils::toast(texts::FBAccountIsNotExist());
    if (r.nNotifyExist == 2) return utils::toast(texts::FBAccountIsSelf());
  }
  // One of the two games will be lost: the player says so twice.
  auto question = binds ? texts::FBAccountExistBind(r.strOldSrv, r.strOldName, r.nOldLevel)
                        : texts::FBAccountExistSwitch(r.strOldSrv, r.strOldName, r.nOldLevel);
  // Both boxes outlive this message, so the closures copy the type and keep no reference to r.
  // Only the second yes calls bindChannel, with 1 as its second argument; declining either box
  // leaves both games as they are.
  utils::createView<WarningView>(
      question, Callback<>(sdkMgr.get(), [binds, type = r.nType] {
        auto sure = binds ? texts::FBAccountDoublecheckBind() : texts::FBAccountDoublecheckSwitch();
        utils::createView<WarningView>(sure, Callback<>(sdkMgr.get(), [type] { sdkMgr->bindChannel(type, 1); }));
      }));
}

}  // namespace

// Runs the notice at once unless a battle or the login is on; otherwise it joins the end of the
// queue, so the order is kept. As it may run much later, a caller must capture by value.
void atHome(std::function<void()> tell) {
  if (fights() || comes()) handOver.untold.push_back(std::move(tell));
  else tell();
}

void listenForNotices() {
  // Every listener here belongs to gApp and not to a screen, so gApp must exist before this call
  // and the notices outlast scene changes.
  auto on = [](auto event, auto handle) { eventMgr->addEventListener(event, gApp.get(), handle, "notices"); };
  on(onNotifyCloseClient, sessionEnded);
  on(onSCWeakLoginData, [](const SCWeakLoginData& r) {
    // Any difference counts, an older version as well as a newer one.
    if (r.ver != GlobalVar->Version) gApp->GotoScene<LoginScene>();
  });
  on(onSCErrorMsg, utils::keepRefused);
  on(onSCPlayerInfoChange, playerChanged);
  on(SHIELD_UP, [] { utils::toast(texts::openShieldSuccessTips()); });
  on(DEL_TROOP, [] { utils::toast(texts::armyGoHome(), uiConfig::armyGoHomeIcon, NoticeKind::armyDaoda, 4); });
  on(onSCPushAddTroop, [] {
    // A troop sent from outside the star map brings the player there, centred on his own base.
    if (!handOver.isInResMap && !fights() && networkManager->askedHere())
      utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = TilePos(player().nBasePos)});
  });
  on(onSCOtherCommanderInfoResp, [](const SCOtherCommanderInfoResp& r) {
    if (fights() || !networkManager->askedHere()) return;
    if (r.pid != player().pid) utils::pushLayer<CommanderOtherLayer>(r);
    else utils::createView1<CommanderInfoLayer>(r);
  });
  on(onSCUseItemResp, [](const SCUseItemResp& r) {
    if (r.nType != REWARD_TYPE_ITEM || r.vItems.empty()) return;
    atHome([items = r.vItems] {
      // The current scene is looked up inside the postponed call, so the wait runs on the scene
      // that is up by then and not on the battle that was left. One item gets a toast, several get
      // a layer.
      BaseScene::current->run(seq({eachFrame([](float) { return cargoShines(); }), call([items] {
                                     if (items.size() > 1) utils::createView<UseSuccessLayer>(items);
                                     else utils::gainToast(items[0]);
                                   })}));
    });
  });
  on(onCSGangCDNotify, [](const CSGangCDNotify& r) { helped(r.info); });
  on(onSCGangBossPosResp, moveNearLeader);
  on(onSCMoveCityResp, [](const SCMoveCityResp& r) {
    if (handOver.isInResMap) return;  // where it is seen
    auto tile = TilePos(r.nPos);
    utils::toast(texts::map::movedTo(tile.x, tile.y));
  });

  on(UNION_CHANGE, unionChanged);
  on(REFRESH_UNION_MEMBER_NR, promoted);
  on(onSCCreateGangResp, [](const SCCreateGangResp& r) {
    // Success is not told here, because UNION_CHANGE brings it as founded.
    if (r.nOK == 2) utils::toast(texts::alliance::nameExists());
  });
  on(onSCGangInvitedToToinResp, [](const SCGangInvitedToToinResp& r) {
    if (r.nOk == 1) utils::toast(texts::unionResultText1());
  });
  on(onSCOpenActivtyResp, [](const SCOpenActivtyResp& r) {
    if (r.nOK == 1) utils::toast(texts::alliance::siegeIsOpen());
  });
  on(onSCYuanJunInfoResp, reinforce);

  sdkMgr->billing.purchase = [](auto&) { utils::toast(texts::login::nothingForSale()); };
  sdkMgr->social.login = [] { utils::toast(texts::login::noSocialAccounts()); };
  on(onSCBindChannelResp, accountBound);
  on(onSCGooglePlayFahuoResp, [](const SCGooglePlayFahuoResp& r) {
    if (r.nOk == 2) return;  // it was told before
    // The box waits for home like other news, and the words are chosen now because r does not last
    // that long.
    atHome(
        [words = r.nOk == 1 ? GlobalVar->productbuySuccess : r.strErr] { utils::createView<MessageBoxView>(words); });
  });
}
