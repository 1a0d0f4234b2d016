#pragma once
#include "src/app/config/ringMenu.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/util/ScreenStack.h"

/// What the screens of the buildings show alike.
class BuildingLayer : public BasicLayer {
protected:
  static const Countdown* countdown(int id) { return store()._cdMgr.getCDByID(id); }

  /// The screen's own backdrop: the base zooms in on the building meanwhile.
  void fadeMask();
  /// Name and picture on top of a dialog.
  void showBuilding(Widget& dialog, const BuildingSlot&, int level);
  /// The building as it will look at that level.
  static std::string picture(int buildingType, int level);
  static std::string resourceName(int type);
  /// A value of a building's level: `building_para1` is the first. Whether it is a share, in tenths of a percent.
  static int para(const BuildingSlot::Level&, int number);
  static bool isShare(int buildingType, int number);
  /// Tenths of a percent: 125 is "12.5%".
  static std::string perMille(int);

  /// A row of a list of requirements, which is an Include of Node/need.xml. Its button helps while it is unmet; none
  /// for "".
  struct Need {
    const char* row;
    std::string icon, name, value;
    bool met;
    const char* button = "";
  };
  bool showNeed(Scroll& list, const Need&);  // whether it is met
  /// Stacks the rows that are shown, and makes the dialog as high as they need.
  void fit(Widget& dialog, Scroll& list);
  void makeRoom(Widget& dialog, const Widget& list, float wanted);  // as far as the stage allows

  /// A row of a shop, which is an Include of Node/shelf.xml: the item, how many, and what it does.
  void showShelf(Widget& row, int item, int count);

  /// An Include of Node/levels.xml. The first of `rows` holds the headings; `now`: the level that the player has.
  void showLevels(Widget& table, std::span<const uiConfig::Column>, const std::vector<std::vector<std::string>>& rows,
                  int now);
  static constexpr float levelStep = 43;  // from one row to the next
  static std::string cellText(uiConfig::Display, int value);

  /// An Include of Node/countdown.xml. True when its whole seconds have changed.
  bool showTime(Widget& bar, const Countdown&);
};
