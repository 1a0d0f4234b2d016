#include "engine/draw/Armature.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/MyApp.h"
#include "src/framework/audio.h"

namespace {
constexpr const char* music = "sound/main_city.mp3";
constexpr const char* figures[] = {"map/png/city_ship.skel.xml", "anim/city_res_collect.skel.xml"};
constexpr const char* sheets[] = {"ui/Texture/common3.plist", "ui/Texture/tech.plist", "ui/Texture/alliance.plist",
                                  "png/common_uncompressed.plist"};
}  // namespace

/// Home: the base, and everything that is opened over it. While a battle runs it sleeps below.
class MainScene : public BaseScene {
public:
  MainScene() : BaseScene("MainScene") {
    for (auto* file : figures) armatures::load(file);
    GlobalVar->initParamsClient();
    screens.createLayer(utils::makeScreen<MainCityLayer>());
  }

private:
  void onEnter() override {
    BaseScene::onEnter();
    if (std::exchange(handOver.isBattleBack, false)) backFromBattle();
    if (audio::musicFileName() != music) audio::playMusic(music);
    gApp->interrupted = true;
  }

  void backFromBattle() {
    screens.clearViews();
    if (std::exchange(levelMgr->isNewChapter, false)) screens.popLayer();  // the old chapter's levels
    handOver.curDunID = 0;
    eventMgr->sendMessage(REFRESH_LEVEL_LIST);
  }

  void onCleanup() override {
    for (auto* file : figures) armatures::release(file);
    for (auto* sheet : sheets) pictures::release(sheet);
  }
};
OPENS(MainScene);
