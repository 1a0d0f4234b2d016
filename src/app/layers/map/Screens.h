#pragma once
#include "src/app/modules/map/MapTile.h"
#include "src/framework/ScreenStack.h"

struct Formation;
struct RMap_Monster;

SCREEN(LoadingLayer, MapEntry);  // the curtain before the star map
SCREEN(ResMapLayer, MapEntry);
SCREEN(MiniMapView, Vec2 /*where the map stands*/, Vec2 /*its size*/, Vec2 /*the player's base on it*/,
       Callback<TilePos> /*go there*/);
SCREEN(MapPosInputLayer, TilePos);
SCREEN(WorldMapLayer);
enum class March { gather, battle, mass, reInforce, massSelf, other };
using SendFleet = Callback<int /*position*/, const Formation&, bool /*with the commander*/>;
SCREEN(BattlePrepareLayer, SendFleet, int /*position*/, March, MapTile, int /*most ships, 0: the march size*/,
       int /*level of the campaign*/);
SCREEN(MarchnumLayer, std::string /*text*/, Callback<> /*confirmed*/, std::string /*label*/,
       std::string /*second text*/);
SCREEN(BattleRecallLayer, MarchLine);
SCREEN(BattleSpeedUpLayer, MarchLine);
SCREEN(MassChoiceTimeLayer, int /*position*/);
SCREEN(MassDetailLayer, int /*rally*/);
SCREEN(ResStationLayer);
SCREEN(BeAttackingListLayer);
SCREEN(FleetInfoLayer);
SCREEN(MonsterInfoLayer, RMap_Monster, Callback<const Formation&> /*attack*/, Callback<> /*closed*/, int /*position*/);
SCREEN(ResInstrictLayer, int /*resource type*/);
SCREEN(YiJiInfoView, MapTile, Callback<int> /*chosen difficulty*/);
SCREEN(TroopInfoLayer, int /*troop*/);
SCREEN(TroopInfoResLayer, MapTile, int /*troop*/);
SCREEN(WormholeExploreLayer, int /*troop*/);
