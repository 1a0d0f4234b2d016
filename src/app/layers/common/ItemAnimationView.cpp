/*
 * Sends animated balls one after another from a point to the counter of a resource. The
 * constructor works out their number and schedules one fly() for each; fly() moves a ball along a
 * curve, removes it and pulses the counter.
 */
#include "engine/scene/Armature.h"
#include "src/app/config/uiConfig.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/ShipMotion.h"

/// Resources that fly to their counters in the top bar. Lies on the screen from which they come, and goes with it.
class ItemAnimationView : public BasicLayer {
public:
  ItemAnimationView(Vec2 from, int item, int count) {
    mask.opacity = 0;
    // One ball for each full per_greed_count, up to max_greed_anim: if these were 100 and 10, a
    // count of 250 would give 2 balls, and a count of 99 none.
    int kind = uiConfig::itemMapRes(item),
        balls = std::min(count / uiConfig::per_greed_count, uiConfig::max_greed_anim);
    std::string movement = uiConfig::res_play_anim_name[kind];
    auto target = handOver.resPos[size_t(kind)].lock();
    if (movement.empty() || !target) return;
    for (int i = 0; i < balls; i++)
      after(float(i) * uiConfig::res_delay_time,
            [this, from, kind, movement, flip = i % 2 == 0] { fly(from, kind, movement, flip); });
  }

private:
  void fly(Vec2 from, int kind, const std::string& movement, bool flip) {
    // Locked anew for each ball, because the counter is held weakly and may have gone since the
    // constructor looked.
    auto target = handOver.resPos[size_t(kind)].lock();
    if (!target) return;
    auto& ball = make<Armature>(0, uiConfig::res_anim_name);
    ball.play(movement);
    ball.pos = from;
    ball.make<Particles>(-1, "map/png/ui_par_power.plist");
    auto way = utils::computeRes(from, target->toWorld(target->size * target->anchor), flip);
    ball.run(seq({ease(Ease::circInOut, bezierBy(uiConfig::berizer_time, way.c1, way.c2, way.end)), call([kind, &ball] {
                    ball.remove();
                    utils::pulseCounter(kind);
                  })}));
  }
};
OPENS(ItemAnimationView);
