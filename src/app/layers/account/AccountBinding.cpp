#include "src/app/data/SdkMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/account/Screens.h"

/// Leads to the social login: to bind this game to that account, or to go on with the game that is bound to it.
class AccountBinding : public BasicLayer {
public:
  explicit AccountBinding(Account wanted) : _type(wanted == Account::bind ? 1 : 2) {
    initUI(_type == 1 ? "res/ui/Layer/setting_account_bind.xml" : "res/ui/Layer/setting_account_switch.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Button_bindfb", [] { sdkMgr->loginFaceBook(); });
  }

private:
  void onEnter() override { GlobalVar->bindType = _type; }
  void onExit() override { GlobalVar->bindType = -1; }  // a login that comes later is none of ours
  const int _type;                                      // see bindType
};
OPENS(AccountBinding);
