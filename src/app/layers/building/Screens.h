#pragma once
#include "src/framework/ScreenStack.h"

SCREEN(BuildingUpgradeMenuView, int /*slot*/, Callback<> /*opened*/, Callback<> /*closed*/,
       Callback<int> /*show that slot*/);
SCREEN(BuildingInfoMenuView, int /*slot*/, Callback<> /*opened*/, Callback<> /*closed*/);
SCREEN(BuildingInfoView, int /*slot*/);
SCREEN(UpgradeMaterialBuyLayer, int /*item*/, int /*needed*/);
SCREEN(BuildTraining, int /*ship class, 1 to 4*/, int /*slot*/);
SCREEN(TrapProduceLayer, int /*slot*/);
SCREEN(BuildingRepairLayer, int /*slot*/);
enum class SpeedUp;  // config/paramsConfig.h
SCREEN(AccerateView, SpeedUp, int /*countdown*/);
SCREEN(ResearchInstituteLayer);
SCREEN(ResearchUnitLayer, int /*research group*/);
SCREEN(ResearchDataLayer, int /*technology*/);
SCREEN(ResearchDataLayerUping, int /*technology*/);
SCREEN(ResearchDataLayerMax, int /*technology*/);
SCREEN(ResearchTechInfoView, int /*technology*/);
SCREEN(CityBuffLayer);
SCREEN(CityBuffListLayer, int /*buff*/);
SCREEN(CommandcenterBaseinfo);
SCREEN(WallLayer);
SCREEN(WishingLayer);
SCREEN(RescueStationLayer);
SCREEN(TelePortLockLayer);
