/*
 * Lists the items of a box and offers a button for them. With a claim the button runs it and
 * closes, and the update handler enables the button according to claimable(). Without one the
 * constructor plays a sound and starts fireworks(), which schedules its bursts and then itself.
 */
#include "engine/core/Clock.h"
#include "gen/protocol/player.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Fireworks.h"
#include "src/framework/audio.h"

/// What a box holds. Opened without a claim it has just been granted, and fireworks go up until it is closed.
class RewardBoxLayer : public BasicLayer {
public:
  RewardBoxLayer(std::vector<itemData> items, std::optional<Callback<>> claim, std::function<bool()> claimable) {
    initUI("res/ui/Layer/reward_box.xml");
    std::erase_if(items, [](auto& item) { return item.nCnt <= 0; });
    utils::fillItemList(ui("Panel_reward"), items, "X ");
    onRelease("Image_bg", [this] { close(); });
    // The claim is copied and not moved, because the constructor still tests it below.
    onRelease("Panel_reward/Button_reward", [this, claim] {
      if (claim) (*claim)();
      close();
    });
    if (claim) {
      auto& button = ui("Panel_reward/Button_reward");
      setUpdate([&button, claimable = std::move(claimable)](float) { button.enable(claimable()); });
      return;
    }
    audio::playSound("sound/city_taskcomplete.mp3");
    fireworks();
  }

private:
  void fireworks() {
    for (auto& work : paramsConfig::fireWorksArray) after(work.time, [this, &work] { burst(work); });
    // The last entry's time serves as the length of a round. An entry with a later time further up
    // in the array would burst during the next round.
    after(std::end(paramsConfig::fireWorksArray)[-1].time, [this] { fireworks(); });
  }
  void burst(const paramsConfig::FireWork& work) {
    // A random spot up to w to either side and h up or down: posx 300 with w 50 gives an x between
    // 250 and 350.
    Vec2 at{work.posx + float(gameRandom().whole(-work.w, work.w)),
            work.posy + float(gameRandom().whole(-work.h, work.h))};
    utils::firework(*this, at);
  }
};
OPENS(RewardBoxLayer);
