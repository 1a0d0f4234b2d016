#pragma once
#include "common/battle/Timing.h"
#include "src/app/config/uiConfig.h"
// The look and the pace of the campaign's battles. What decides them stands in common/battle. The star map, the story
// and the pools go by some of it too.
namespace battleConfig {

// Where the fleets stand, where they come from and where they leave to. The enemy's is the player's, turned by half a
// turn about the middle of the screen.
constexpr Vec2 placeOf(battle::Side side, Vec2 fromCentre) {
  return display::centre + fromCentre * (side == battle::Side::own ? 1.f : -1.f);
}
constexpr Vec2 home(battle::Side side, int slot) { return display::centre + battle::home(side, slot); }
constexpr Vec2 start(battle::Side side, int slot) {
  constexpr Vec2 places[] = {{-510, -1050}, {70, -1055}, {930, -1020}, {-610, -1215}, {170, -1230}, {1030, -1085}};
  return placeOf(side, places[slot - 1]);
}
constexpr Vec2 exit(battle::Side side, int slot) {
  constexpr Vec2 moveOffset{0, 1100};
  return placeOf(side, battle::home(battle::Side::own, slot) + moveOffset);
}
/// Seconds before the first, second, … stack of a side sets off.
inline constexpr float startDelay[battle::slots] = {1.2f, .6f, 0, 1.5f, .9f, .3f};
inline constexpr float endPlayTIme = 1.2f;  // the sound of an arrival begins so long before it

// Ships
namespace actor_cfg {
inline constexpr float move_speed = .0015f;                                // seconds a point
inline constexpr float whiteScale_hurtEffect = 5;                          // a hit lets them flash
inline constexpr float Missle_Begin_Angle = 250, Missle_Fire_Start = .4f;  // degrees; until the trail starts
}  // namespace actor_cfg
namespace actor_anim_tag {
inline constexpr int move = 100001, attack = 100002;
}
inline constexpr int shakeTag = 100003, MoveRandomActionTag = 12345;
inline constexpr Vec2 Idle_Range{0, -5};
inline constexpr float Idle_Time = 1;
inline constexpr uiConfig::Range MoveRandomXOffset{-15, 15}, MoveRandomYOffset{-15, 15}, MoveRandomTimeOffset{1, 3};
inline constexpr float MoveDropYOffset = -300, MoveDropYTime = 3;  // a wreck
inline constexpr float MoveDropFadeOutTime = 2.5f, MoveDropScaleSmall = .5f;
inline constexpr float laserFadeOutTime = .3f;
inline constexpr float deadShakeTime = 1.2f, deadShakeX = 5, deadShakeY = 5;

// Ship count and hit points
inline constexpr uiConfig::Name shipCountFont = "battle/font/ig_troopnum.fnt";
inline constexpr Vec2 barSize{104, 13}, BarOffset{0, 75};                     // towards the enemy
inline constexpr Vec2 shipCountFontPos{20, 50}, enemyCountFontPos{-90, -60};  // from the ship
inline constexpr float shipCountFadeInTime = .5f, dt_blood_bar = 5;
inline constexpr float dt_blood_change = .75f;  // what a hit has taken drains away

// Numbers and words over a ship that is hit
inline constexpr Vec2 numberOffset{0, -20}, wordOffset{0, 20}, criticalWordOffset{5, 20};  // from the ship
inline constexpr float numberStayTime = .5f, criticalStayTime = .7f, numberRiseTime = 1;
inline constexpr Vec2 numberRise{0, 130};
inline constexpr float critScale = 1.5f;  // the size of its letters

// The scene
inline constexpr float seneceStartScaleSize = 2, seneceStartScaleTime = 1, seneceStartEndScaleSize = 1;
inline constexpr float delayJieSuanTime = battle::end;

// The backdrop
struct Light {
  float r, g, b;
};
struct Cloud {
  float alphaTime, alphaWait, colorWaitTime, colorchangeTime, moveSpeed, scale;
  Light colorArray[3];
};
inline constexpr Cloud frontMapColor{5, 1, 6, 3, 40, 3.5f, {{1, 0, 1}, {0, 1, 1}, {1, 1, 0}}};
inline constexpr Cloud backMapColor{3, 1, 8, 4, 10, 2, {{1, .5f, 0}, {0, 1, .5f}, {.5f, 0, 1}}};
struct Stars {
  float moveSpeed, scale;
};
inline constexpr Stars starMapColor{2, 2}, star2MapColor{2, 1};
inline constexpr float moveSpeedPercent = .67f;  // of the diagonal drift goes down
/// Speeds of a side strip: while the fleets come, while they fight, while they leave; and how long a change takes.
struct Strip {
  float cruise, start, startTime, end, endTime;
};
inline constexpr Strip nearStrip{500, 5000, 6, 5000, 6}, farStrip{150, 1500, 3, 1500, 3};
inline constexpr uiConfig::Range mapDecorateOffsetY{0, 500};

struct Between {
  float from, to;
};
struct Decoration {
  uiConfig::Name resName, animName;  // with a movement it is an armature, else a frame
  int displayLevel;
  Between posBeginX, posBeginY, speedRandomX, ScaleRandom, delayTime, randomStartTime, rotRandom;
  bool blendMode;  // it glows
};
inline constexpr Decoration MapdecorateArray[] = {
    {"battle_bg_obj", "battle_bg_obj01", 3, {100, 450}, {600, 1750}, {20, 30}, {1, 1.5f}, {5, 15}, {0, 10}, {}, false},
    {"battle_bg_nebula00.png", "", 4, {100, 400}, {550, 1650}, {5, 15}, {1, 3}, {5, 15}, {5, 15}, {10, 15}, true},
    {"battle_bg_nebula01.png", "", 5, {100, 350}, {500, 1600}, {5, 15}, {.5f, 2}, {5, 15}, {10, 20}, {}, true},
    {"battle_bg_nebula02.png", "", 6, {100, 500}, {450, 1550}, {5, 15}, {.75f, 1.5f}, {5, 15}, {15, 25}, {}, true},
    {"battle_bg_nebula03.png", "", 7, {100, 300}, {300, 1100}, {5, 15}, {.75f, 1.25f}, {5, 15}, {20, 30}, {}, true},
    {"battle_bg_nebula04.png", "", 9, {200, 300}, {400, 1500}, {5, 15}, {.75f, 2}, {5, 15}, {25, 35}, {}, false},
    {"battle_bg_nebula05.png", "", 8, {100, 200}, {350, 1450}, {5, 15}, {1, 3}, {5, 15}, {30, 40}, {10, 20}, true},
};

}  // namespace battleConfig
