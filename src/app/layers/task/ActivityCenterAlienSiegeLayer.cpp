/*
 * Shows the time and damage of a siege and lets it be started. The event arrives as a copy, but
 * damage and whether it is open come from the server: onEnter() draws what is known and asks, and
 * the answer is kept in _siege and drawn. Until then the damage and the begin button are hidden
 * and the rewards button does nothing.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/tasks.h"
#include "gen/Texts.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/layers/task/Siege.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

/// The alien siege: when it is, and who may begin it.
class ActivityCenterAlienSiegeLayer : public BasicLayer {
public:
  explicit ActivityCenterAlienSiegeLayer(const GActivtyItem& event) : _event(event) {
    initUI("res/ui/Layer/activitycenter_alien_siege_defense.xml");
    onRelease(panel("Button_close"), [this] { close(); });
    onRelease(panel("Button_info"), [] { utils::createView1<ActivityCenterHelpInfoLayer>(); });
    onRelease(panel("Button_viewrewards"), [this] {
      if (_siege) utils::createView1<ActivityCenterAlienSiegeRewardLayer>(_event, *_siege);
    });
    onRelease(panel("Button_begin"), [] {
      constexpr int alienSiege = 1;
      unionMgr->openActivity(alienSiege);
      utils::clearViews();
    });
    listen(onSCAliensInvadeInfoResp, [this](const SCAliensInvadeInfoResp& r) {
      _siege = r;
      show();
    });
    // Draws again each second so that the countdown moves.
    every(1, [this] { show(); });
  }

private:
  void onEnter() override {
    show();
    networkManager->send2Socket(CSAliensInvadeInfoReq{.nOk = 1});
  }
  Widget& panel(const char* name) { return ui(ui("Panel_bg/Panel_aliensiege"), name); }
  void show() {
    ui<Text>(panel("Panel_info"), "Text_time").setText(siege::timeLeft(_event, texts::BeginInTips()));
    auto& begin = panel("Button_begin");
    // Needs the answer, a running event (nState 1) and a siege not yet opened. Once there is an
    // answer, the damage takes the place of the button in all other cases.
    begin.visible = _siege && _event.nState == 1 && !_siege->nOpened;
    auto& damage = panel("Panel_damage");
    damage.visible = _siege && !begin.visible;
    if (_siege)
      ui<Text>(damage, "Text_damage")
          .setText(texts::ActMyDamage() + utils::toDiamondChar(_siege->nPlayerDmg) + "\n" +
                   texts::ActMyAllianceDamage() + utils::toDiamondChar(_siege->nGangDmg));
  }
  const GActivtyItem _event;
  std::optional<SCAliensInvadeInfoResp> _siege;  // none until the server has told
};
OPENS(ActivityCenterAlienSiegeLayer);
