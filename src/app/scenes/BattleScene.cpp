#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/actor_battle_skill.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/Texts.h"
#include "gen/texts/battle.h"
#include "src/app/config/battleConfig.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/HandOver.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/modules/battle/BattleFleets.h"
#include "src/app/modules/battle/battleMap.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/scenes/Scenes.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ResLoader.h"
#include "src/app/util/Waiting.h"

namespace {
constexpr const char* resources = "BattleScene";
constexpr float askAgain = 8, patience = 16;  // seconds without an outcome
}  // namespace

/// A level of the campaign is fought. The server has its outcome, and the player what it brings, as soon as it is
/// opened: here it is shown, or skipped, and then told. Whatever becomes of the connection, the player gets home.
class BattleScene : public BaseScene {
public:
  explicit BattleScene(const Formation& fleet)
      : BaseScene("BattleScene"),
        _level(handOver.curDunID),
        _row(tables::dungeon_dungeon.find(_level)),
        _formationMgr(battle::campaign(player().pid, fleet, _level, player().nFMUnitLimit)) {
    load();
    _field.scale = {battleConfig::seneceStartScaleSize, battleConfig::seneceStartScaleSize};
    doPanelTopBar();
    _formationMgr.doAttack = [this](const battle::Turn& turn) { _fleets.doAttack(turn); };
    _formationMgr.battleEnd = [this] { battleEnd(); };
    eventMgr->addEventListener(onSCErrorMsg, this, [this](const SCErrorMsg& error) {
      bool mine = networkManager->refused<CSOpenDungeonReq>() || networkManager->refused<CSDunResultReq>();
      _refused |= mine && error.nErrorCode != NetworkManager::noAnswer;  // then it is asked again
    });
    gApp->interrupted = false;  // a lost connection is mended without a word
  }

private:
  void load() {
    for (auto& picture : battleMap::pictures(border())) ResLoaderMgr->addPlistRes(picture, resources);
    for (auto* sheet : {"battle/ship/ships.plist", "ui/Texture/blast.plist", "battle/skill/ray.plist"})
      ResLoaderMgr->addPlistRes(sheet, resources);
    for (auto* figures : {"ui/UI_anim/common_effect.skel.xml", "battle/ship/self_missile1.skel.xml"})
      ResLoaderMgr->addAnimRes(figures, resources);
    for (auto& skill : tables::actor_battle_skill)
      for (auto& sound : {skill.Skill_cast_sfx, skill.Skill_atk_sfx, skill.Hurt_sfx})
        ResLoaderMgr->addSoundRes(sound, resources);
    ResLoaderMgr->loadExcute(resources);
  }

  std::string border() const { return _row ? _row->Scene_bg : "metal_border"; }

  void doPanelTopBar() {
    auto& bar = utils::find(_ui, "Panel_topbar");
    utils::find<Text>(bar, "Text_self_id").setText(player().strName);
    auto level = [](int number) { return texts::AttkLevelTips() + std::to_string(number); };
    auto text = [&bar](const char* path) -> Text& { return utils::find<Text>(bar, path); };
    text("Panel_self_lv/Text_self_lv").setText(level(store().getLevelInfo(LEVEUP_TYPE_LEVEL).nLevel));
    utils::loadPlayerIcon(utils::find<Image>(bar, "Image_self_head"), player().nIconID);
    if (_row) {
      text("Text_enemy_id").setText(_row->Moster_name);
      text("Panel_enemy_lv/Text_enemy_lv").setText(level(_row->Moster_lv));
      auto& icon = _row->Monster_icon;
      utils::find<Image>(bar, "Image_enemy_head").setFrame(icon.substr(0, icon.find('#')) + ".png");
    }
    utils::registerButtonCallBack(_skip, [this] { skipBattle(); });
    _skip.visible = guideManager->GuideOver();
  }

  void onEnter() override {
    BaseScene::onEnter();
    levelMgr->enterLevelSData(_level);
    analyticsMgr->beginMission(std::to_string(_level));
    after(.2f, [this] { _ui.play("start"); });
  }
  void onShown() override {
    using namespace battleConfig;
    _field.run(scaleTo(seneceStartScaleTime, seneceStartEndScaleSize));
    _fleets.startMove([this] { _allStand = true; });
    _map.playBGM();
    setUpdate([this](float dt) { update(dt); });
  }
  void onExit() override { analyticsMgr->endMission(std::to_string(_level)); }
  void onCleanup() override {
    ResLoaderMgr->releaseExcute(resources);
    poolManager->clear();
  }

  // The battle
  void update(float dt) {
    if (_reported) {
      if (!screens.top()) leave();  // whatever has closed the result
      return;
    }
    if (_refused && !outcome() && !screens.top()) return goHome();  // the server has said why, and that was read
    if (_waitFlag) return awaitOutcome(dt);
    if (_wantsSkip && networkManager->isConnected()) {
      if (!outcome()) levelMgr->sendFightResult(_level);
      return skip();
    }
    if (_allStand) _formationMgr.update(dt);
  }
  void shipDead() {
    _field.shake();
    analyticsMgr->onEvent(
        "guide", {{"dungeon_Ship_die", std::to_string(_level) + "_dieCounter_" + std::to_string(_diecounter++)}});
  }
  void battleEnd() {
    _skip.visible = false;
    _map.battleEnd();
    _fleets.EndMove();
    after(battleConfig::delayJieSuanTime, [this] {
      if (_waitFlag) return;
      _dunWin = _formationMgr.isWin(battle::Side::enemy);
      if (!outcome()) levelMgr->sendFightResult(_level);
      wait();
    });
  }

  void skipBattle() {
    if (networkManager->isConnected()) return skip();
    _wantsSkip = true;  // as soon as the line is mended
    networkManager->reconnect();
  }
  /// What is on its way flies on, and nobody fires any more.
  void skip() {
    _skip.visible = false;
    wait();
  }

  // Its outcome
  const DunResultInfo* outcome() const {
    auto& told = levelMgr->run.dunData;
    return told && told->nDunID == _level ? &*told : nullptr;  // one that was late may be of another battle
  }
  void wait() {
    levelMgr->endBattleTData(_level);
    _waitFlag = true;
    if (!outcome())
      utils::createLoadingLayer(
          [this, alive = life()] { return alive.expired() || _reported || outcome() || screens.top(); });
  }
  void awaitOutcome(float dt) {
    if (!_allStand) return;
    if (screens.top()) return;  // the connection is lost, and the player is asked what to do
    if (auto* told = outcome()) return report(*told);
    float before = std::exchange(_waited, _waited + dt);
    if (before < askAgain && _waited >= askAgain) levelMgr->sendFightResult(_level);
    if (_waited < patience) return;
    goHome();
    utils::createView<NoticeLayer>("", texts::battle::noReport());
  }
  void report(DunResultInfo result) {
    _reported = true;
    result.nSrvWin = _dunWin.value_or(result.nSrvWin == 1);
    if (!result.nSrvWin) result.stReword.vReward.clear();
    levelMgr->endRun(_level, result.nSrvWin);
    battle::Battle whole = _formationMgr;  // also when it was skipped
    whole.playOut();
    utils::createView1<BattleResultLayer>(result, battle::losses(whole));
  }
  void goHome() {
    _reported = true;
    levelMgr->endRun(_level, {});
    leave();
  }
  static void leave() {
    handOver.isBattleBack = true;
    gApp->PopScene();
  }

  const int _level;
  const LevelMgr::Level* const _row;
  FormationMgr _formationMgr;
  BattleField& _field = make<BattleField>(0);
  battleMap& _map = _field.make<battleMap>(1, border());
  BattleFleets _fleets{_field, _formationMgr, [this] { shipDead(); }};
  Widget& _ui = add(utils::loadWidget("res/ui/Layer/battle_top_bar.xml"), 10);
  Widget& _skip = utils::find(_ui, "Button_skip");

  int _diecounter = 1;
  bool _allStand = false;       // the fleets have arrived
  bool _wantsSkip = false;      // but there is no connection
  bool _waitFlag = false;       // it is over here, and its outcome may still be under way
  bool _refused = false;        // the server has said no to it
  bool _reported = false;       // the player has its result, or is on the way home
  float _waited = 0;            // for the outcome
  std::optional<bool> _dunWin;  // as it was seen; none: it was skipped
};
OPENS(BattleScene);

void LevelMgr::openDun(int level, const std::map<int, int>& troops) {
  Formation fleet;
  for (auto& [ship, count] : troops) fleet.vTroop.push_back({ship, count});
  if (!networkManager->send2Socket(CSOpenDungeonReq{.stFM = fleet, .nDunID = level, .nStar = -1}) &&
      networkManager->isConnected())
    return;  // it is under way
  run = {.stFM = fleet};
  analyticsMgr->onEvent("guide", {{"dungeon_startLevel", std::to_string(level)}});
  handOver.curDunID = level;
  gApp->PushScene<BattleScene>(fleet);
  sendFightResult(level);
}
