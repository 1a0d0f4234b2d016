#pragma once
#include <array>

#include "engine/core/Geometry.h"

namespace constConfig {
inline constexpr Vec2 zeroPoint{};
/// The sheets that the login loads ahead, after the tables, one a frame.
inline constexpr std::array pngList{
    "ui/Texture/world_map.png",
    "ui/Texture/main_city.png",
    "ui/Texture/citymap1.png",
    "ui/Texture/citymap2.png",
    "ui/Texture/citymap3.png",
    "ui/Texture/citymap4.png",
    "ui/Texture/citymap5.png",
    "ui/Texture/citymap6.png",
    "ui/Texture/citymap789.png",
    "ui/UI_anim/zhuchengjianzhudonghua0.png",
    "ui/Texture/national_flag.png",
    "ui/Texture/common2.png",
    "map/png/starmap.png",
    "map/png/starmap_bg.png",
    "ui/Texture/ship_big.png",
    "map/png/map_ship0.png",
};
}  // namespace constConfig
