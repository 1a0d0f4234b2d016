/*
 * Decides which guide step starts, records how far each guide has come and tells the server. The
 * current guide is the player's nGuideID2; the step within a guide is in _seq. judgeGuideManager()
 * puts a matching step into _start, endStep() ends the one in _open and moves the guide on, and
 * _told keeps the highest guide the server was told of. That number may run ahead of the current
 * guide.
 */
#include "src/app/data/GuideManager.h"

#include "gen/protocol/commander.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/SavedTable.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/net/NetworkManager.h"

using guideConfig::Step;

static int guideID() { return player().nGuideID2; }
// Changes the number on this side; the server hears of it separately, through toServer().
static void goTo(int guide) { store().foretell(&PlayerBasicInfo::nGuideID2, guide); }
static const std::vector<Step>& steps(int guide) {
  static const std::vector<Step> none;
  // Guides count from 1. A number outside the array gives an empty list, so past the last guide no
  // step is found.
  return guide > 0 && guide <= int(guideConfig::guideArray.size()) ? guideConfig::guideArray[size_t(guide - 1)] : none;
}

void GuideManager::toServer(int guide) {
  _told = std::max(_told, guide);
  networkManager->send2Socket(CSSetGuideReq2{.nGuideID = guide});
}

int GuideManager::seqCount(int guide) const {
  auto found = _seq.find(guide);
  // A guide without an entry is at its first step, so erasing the entry is how a guide begins
  // anew.
  return found == _seq.end() ? 1 : found->second;
}
const Step* GuideManager::nextInDialogue(int guide) {
  int step = seqCount(guide) + 1;
  // At the last step this returns null and leaves the count alone, so the guide can still be ended
  // from there.
  if (step > int(steps(guide).size())) return nullptr;
  _seq[guide] = step;
  return &steps(guide)[size_t(step - 1)];
}
bool GuideManager::isFirstGuide() const { return guideID() == 1 && seqCount(1) == 1; }
bool GuideManager::GuideOver() const {
  return GlobalVar->checkGuideFlag || guideID() > int(guideConfig::guideArray.size());
}
bool GuideManager::GuideOverFree() const { return GuideOver() || guideID() > guideConfig::back2CityGuide2; }
bool GuideManager::guideIsStart() const { return GlobalVar->checkGuideFlag || guideID() > 1; }

static void tellAnalytics(int guide, int step) {
  char name[32];
  std::snprintf(name, sizeof name, "%02d_%02d", guide, step);
  // The name of the running mission is taken out as it is ended, so it can't be ended twice.
  if (!GlobalVar->strFormat.empty()) analyticsMgr->endMission(std::exchange(GlobalVar->strFormat, {}));
  // Holds the highest step reported for this guide, so a guide that begins anew doesn't report its
  // steps again.
  if (GameData->Seq >= step) return;
  analyticsMgr->onEvent("guide", {{"GuidData", name}, {"GuidData" + GlobalVar->CountryCode, name}});
  analyticsMgr->beginMission(name);
  GlobalVar->strFormat = name;
  GameData->Seq = step;
  GameData->save();
}

static bool isDone(const guideConfig::Work& work) {
  if (work.done == guideConfig::Work::fleetOut) return !ownFleets().nTroopdata.empty();
  auto* slot = buildMgr().slot(work.place);
  if (!slot) return false;
  int level = slot->netData.nLevel, state = slot->netData.nState;
  if (work.done == guideConfig::Work::busy) return state == BUILIDSTATE_PROD;
  if (work.done == guideConfig::Work::finished) return state != BUILIDSTATE_UPING && level > 1;
  // Work under way counts as done. Otherwise the comparison adds one level for `upgraded`: a
  // building at level 1 passes for being built, but not for an upgrade, which needs level 2.
  return state == BUILIDSTATE_UPING || level > (work.done == guideConfig::Work::upgraded);
}

void GuideManager::passWhatIsDone() {
  // Several guides may pass in a row, but one that has got beyond its first step is left to run.
  for (auto work = guideConfig::works.find(guideID());
       work != guideConfig::works.end() && seqCount(guideID()) == 1 && isDone(work->second);
       work = guideConfig::works.find(guideID())) {
    // Has to come before finish(), which moves guideID() on: from guide 4 the server is told 5,
    // and afterwards it would be 6.
    toServer(guideID() + 1);
    finish();
  }
}

void GuideManager::finish() {
  // The next guide's steps start at 1 again, and a higher number kept here would silence their
  // reports.
  GameData->Seq = 0;
  GameData->save();
  goTo(guideID() + 1);
}

const Step* GuideManager::judgeGuideManager(const GuideTriggers& triggers, Host host) {
  if (GlobalVar->checkGuideFlag) return nullptr;
  // May change the current guide, so it runs before the number is read.
  passWhatIsDone();
  int guide = guideID(), step = seqCount(guide);
  auto& all = steps(guide);
  if (step > int(all.size()) || !matching(triggers, guide)) return nullptr;
  host.before();
  tellAnalytics(guide, step);
  networkManager->send2Socket(CSSaveSeqReq{.nSeq = -1, .nStartSeq = step, .nGuideID3 = -1, .nStartGuideID3 = guide});
  _start = {guide, step, std::move(host)};
  // Drops what an earlier screen has left; the asking screen sets its own after this call.
  endCamera = {};
  return &all[size_t(step - 1)];
}

/// Of the step that the guide is at.
const GuideTrigger* GuideManager::matching(const GuideTriggers& triggers, int guide) const {
  auto found = std::ranges::find_if(triggers, [&](auto& t) { return t.id == guide && t.seq == seqCount(guide); });
  return found == triggers.end() ? nullptr : &*found;
}
float GuideManager::getGuideWait(const GuideTriggers& triggers) const {
  // While a step is open its guide decides, even if the current guide is another.
  auto* trigger = matching(triggers, _open ? _open->guide : guideID());
  return trigger ? trigger->wait.value_or(0) : 0;
}

GuideManager::Ended GuideManager::endStep(const GuideTriggers& triggers) {
  auto* trigger = _open ? matching(triggers, _open->guide) : nullptr;
  if (!trigger) return {};
  Ended ended{true, trigger->returnFlag};
  int guide = trigger->id, step = seqCount(guide);
  _seq[guide] = step + 1;
  networkManager->send2Socket(
      CSSaveSeqReq{.nSeq = step + 1, .nStartSeq = -1, .nGuideID3 = guide, .nStartGuideID3 = -1});
  auto& all = steps(guide);
  bool last = step >= int(all.size());
  // A step with endflag tells the server early while the remaining steps go on here. With five
  // steps and the flag on the third, it is told after the third and again after the fifth.
  if (guideID() != guideConfig::mainCityStartArray && (last || all[size_t(step - 1)].endflag)) toServer(guideID() + 1);
  if (last) finish();
  return ended;
}

void GuideManager::giveUp() {
  int guide = guideID();
  auto& all = steps(guide);
  if (all.empty()) return;
  int last = int(all.size());
  bool isReward = guideConfig::stepOf(guide, seqCount(guide)).guideViewRes == "guide_claim";
  bool isOut = handOver.isInResMap && all.back().guideViewRes == "guide_back" && seqCount(guide) < last;
  if (isOut) toServer(guide + 1);
  // When out on the map, a guide of six steps is set to step 5, so that ending it leaves the
  // sixth, the way back. Elsewhere it is set to the last step itself.
  if (!isReward) _seq[guide] = isOut ? last - 1 : last;
  eventMgr->sendMessage(GUIDE_END, {{.id = guide, .seq = seqCount(guide)}});
}
void GuideManager::refused(int place) {
  int guide = guideID();
  // The refusal may arrive after the guide has already moved on.
  bool hasEnded = guide == guideConfig::MapGuide && seqCount(guide) == 1;  // the one before, with its order
  if (hasEnded) guide = guideConfig::mainCityStartArray10;
  auto work = guideConfig::works.find(guide);
  bool isItsWork = work != guideConfig::works.end() && work->second.place == place && !isDone(work->second);
  // The guide is noted as refused only if the work is its own, so an unrelated refusal doesn't use
  // up its one new beginning.
  if (!isItsWork || !_refused.insert(guide).second) return;
  _seq.erase(guide);
  goTo(guide);
  closeOverlay();
}
void GuideManager::comeBack() {
  // Nothing to do if the guide hasn't got beyond its first step, or if its current step starts on
  // the base anyway.
  if (seqCount(guideID()) == 1 || matching(guideConfig::mainCityLayerArray, guideID())) return;
  _seq.erase(guideID());
  // If guide 7 was told as done, _told is 8 and the player goes on with 8; otherwise 7 starts
  // over.
  goTo(std::max(guideID(), _told));
}

void GuideManager::endLevelGuideManager() {
  // Like the two methods below, this moves only the server's number; the current guide goes on
  // here.
  if (guideID() == guideConfig::mainCityStartArray)
    toServer(seqCount(guideID()) > 2 ? guideConfig::mainCityStartArray8 : guideConfig::mainCityStartArray);
}
void GuideManager::endBuiledGuideManager() {
  if (std::ranges::count(guideConfig::buildEndArray, guideID()) && seqCount(guideID()) > 2) toServer(guideID() + 1);
}
void GuideManager::endLevelGuideManagerTroopout() {
  if (guideID() == guideConfig::MapGuide && seqCount(guideID()) > 3) toServer(guideConfig::back2CityGuide);
}
