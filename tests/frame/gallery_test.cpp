/*
 * Opens dialogs one after another over the home layout and takes a picture of each under its own
 * name. A test calls show, which creates the view and hands over to picture; picture lets time
 * run, shoots and clears the views, so the next dialog starts over the bare layout. Where
 * something is opened by another call, or has to be used before it is shot, the test calls picture
 * itself.
 */
#include "tests/Gallery.h"
#include "gen/protocol/items.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Toast.h"
#include "src/app/util/Waiting.h"
#include "src/framework/Widgets.h"

class GalleryDialogs : public Gallery {
protected:
  void SetUp() override {
    Gallery::SetUp();
    // A skip in the base SetUp returns from that function alone, so it has to be asked about here
    // before the stage is touched.
    if (!IsSkipped()) stage().add(utils::loadWidget("docs/layouts/home.xml"), -1);
  }
  // The arguments are deduced and forwarded, so a braced value must name its type: Vec2{} works
  // where a bare {} would not compile.
  template <class T, class... A>
  void show(const std::string& name, A&&... args) {
    utils::createView<T>(std::forward<A>(args)...);
    picture(name);
  }
  void picture(const std::string& name) {
    // Time has to pass before the shot and the clearing has to come after it; cleared first, the
    // picture would show the home layout alone.
    play(.6f);
    shot(name);
    utils::clearViews();
  }
};

TEST_F(GalleryDialogs, common) {
  show<MessageBoxView>("messageBox", GlobalVar->netWorkErrorText);
  show<CommonConfirmView>("confirm", "Not enough Credits. Visit the store for more?", Callback<>(), "Visit the store");
  show<DailyRewardInfoLayer>("info");
  show<DailyRewardInfoLayer>(
      "infoLong",
      "Ships carry home what they gather. The more room they have, the more they bring.\n\n"
      "A fleet that is beaten on its way loses all of its load. Send a strong escort with a rich one.");
  utils::toast("You've received 12,345,678 Crystal", "items_tb03.png");
  picture("toast");
  show<NoticeLayer>("toastLong", "hint_upgrade_disabl.png",
                    "This building has to wait until the Command Center has reached level 12", Vec2{},
                    NoticeKind::notUpgraded);
  // The entry goes in under 8, the same number the ship notice is given in the next line, so it
  // has to be there before that notice is created.
  store()._buildMgr->proBuildInfo[8] = {.nPdExlID = 90000002, .nPdNum = 12000};
  show<NoticeLayerShip>("ships", Vec2{}, 8);
  show<ServerErrorView>("serverError", "There are not enough resources");
  show<MerchantLock>("merchant", Locked::merchant);
  show<MerchantLock>("comingSoon", Locked::comingSoon);
  show<UpdateNoticeLayer>("newVersion");
  // This layer is opened and taken away by its own pair of calls, hence no show; popped before the
  // picture, it would be missing from it.
  utils::createLoadingLayer();
  picture("waiting");
  utils::popLoadingLayer();
}

TEST_F(GalleryDialogs, purchases) {
  GlobalVar->initParamsClient();
  show<BuyConfirmCommonView>("payCommon", "Research this at once, and know it now?", "Research now", 12600);
  show<BuyConfirmSwishingView>("payText", Callback<>(), 250,
                               "Hire the second build robot for 48 hours? Two buildings go up at once.");
  show<BuyConfirmCDCreditLayer>("payTime", 0, Callback<>(), [] { return Terms{1600, 93784}; });
  show<BuyConfirmAgainView>("payAgain", 14001, 12);
  show<BuyConfirmLayer>("purchase", 14001, Vec2{500, 60});
  // Opened without show, which would clear the dialog before it could be tapped. The tap and the
  // server's yes have to come first, since the picture is of what the dialog looks like after
  // them.
  utils::createView1<BuyConfirmLayer>(14001, Vec2{500, 60});
  tap({320, 424});
  networkManager->receive(SCShoppingResp{.nOk = 1});
  picture("purchased");
}
