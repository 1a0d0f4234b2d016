#include "engine/scene/Armature.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/scenes/Scenes.h"
#include "src/framework/audio.h"

namespace {
constexpr const char* music = "sound/main_city.mp3";
constexpr const char* figures[] = {"map/png/city_ship.skel.xml", "anim/city_res_collect.skel.xml"};
constexpr const char* sheets[] = {"ui/Texture/common3.plist", "ui/Texture/tech.plist", "ui/Texture/alliance.plist",
                                  "png/common_uncompressed.plist"};
}  // namespace

/// What lies on a scene comes on the stage before the scene does, and this one first of all.
class Threshold : public Node {
public:
  explicit Threshold(std::function<void()> crossed) : _crossed(std::move(crossed)) {}

private:
  void onEnter() override { _crossed(); }
  const std::function<void()> _crossed;
};

/// Home: the base, and everything that is opened over it. While a battle runs it sleeps below.
class MainScene : public BaseScene {
public:
  MainScene() : BaseScene("MainScene") {
    for (auto* file : figures) armatures::load(file);
    GlobalVar->initParamsClient();
    make<Threshold>(-1, [this] { comeBack(); });
    screens.createLayer(utils::makeScreen<MainCityLayer>());
  }

private:
  void onEnter() override {
    BaseScene::onEnter();
    if (audio::musicFileName() != music) audio::playMusic(music);
    gApp->interrupted = true;
  }

  void onShown() override {
    for (auto& tell : std::exchange(handOver.untold, {})) tell();
  }

  /// Before any screen does: what they open as they come back belongs here, and stays.
  void comeBack() {
    current = this;
    if (!std::exchange(handOver.isBattleBack, false)) return;
    screens.clearViews();
    if (std::exchange(levelMgr->isNewChapter, false)) screens.popLayer();  // the old chapter's levels
    handOver.curDunID = 0;
  }

  void onCleanup() override {
    for (auto* file : figures) armatures::release(file);
    for (auto* sheet : sheets) pictures::release(sheet);
  }
};
OPENS(MainScene);
