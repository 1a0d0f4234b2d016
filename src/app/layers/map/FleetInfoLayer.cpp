/*
 * Shows where the player's ships and traps are: totals on top, and below them a folding section
 * for each place. The constructor runs it all once: show() gathers the counts from the fleets, the
 * reinforcements, the buildings and the player into Parts, and build() clones a head for each part
 * and a row for each group of ships that byTier() returns.
 */
#include "gen/texts/map.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/TroopInfoShips.h"
#include "src/app/util/Format.h"
#include "src/app/util/Lists.h"

using utils::toDiamondChar;

/// All the player's forces, by where they are, as he opens it. Each part unfolds to its ships.
class FleetInfoLayer : public BasicLayer {
public:
  FleetInfoLayer() {
    initUI("res/ui/Layer/fleet_info_details.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    // Must come before show(), which already adds sections to _folding.
    _folding.bind(list(), {.gap = 5, .single = true});
    show();
  }

private:
  // The order is shared with the list built in show() and with `looks`, so a new place needs an
  // entry at the same position in all three. `parts` comes last because it is their number.
  enum { home, marching, allies, hurt, traps, parts };
  struct Part {
    std::string count;
    std::map<int, int> ships;  // by type
  };
  using Parts = std::array<Part, parts>;

  Scroll& list() { return ui<Scroll>("Panel_details/ScrollView_details"); }

  void show() {
    auto forces = ownFleets().getForceTotalData();
    auto guests = battleDataMgr->getTotalReinfoceList();
    auto& basic = player();
    auto number = [&](const char* panel, const std::string& text) {
      ui<Text>(ui("Panel_details/Panel_fleetinfo"), std::string(panel) + "/Text_num").setText(text);
    };
    // Widened before adding, so the sum is made in 64 bits.
    number("Panel_total", toDiamondChar(int64_t(forces.alive) + forces.injured));
    number("Panel_march", std::to_string(ownFleets().nTroopdata.size()) + "/" + std::to_string(basic.nTroopOutNum));
    number("Panel_upkeep", toDiamondChar(playerDataMgr->getUpKeepNum()) + "/h");

    std::map<int, int> defences;
    // Brought into the same form as ships, type to count, so that a Part can hold them and
    // shipRows can list them.
    for (auto& [type, trap] : ownFleets().nTrapData) defences[type] = trap.nCnt;
    auto sum = [](auto& ships) { return shipRows::total(shipRows::of(ships)); };
    auto of = [](int64_t count, int64_t most) { return toDiamondChar(count) + "/" + toDiamondChar(most); };
    int64_t beds = int64_t(buildMgr().getRepairCount()) + basic.nRepairNumCorPara;
    // Opens the marching fleets only when they hold more ships than the base; on a tie, also when
    // both are empty, the base is opened.
    build({{{toDiamondChar(sum(forces.free)), forces.free},
            {toDiamondChar(sum(forces.marching)), forces.marching},
            {of(guests.total, basic.nYuanjunMax), guests.ships},
            {of(forces.injured, beds), forces.hurt},
            {of(forces.traps, basic.nTrapCapicy), defences}}},
          sum(forces.marching) > sum(forces.free) ? marching : home);
  }

  void build(const Parts& all, int opened) {
    static constexpr struct {
      std::string (*name)();
      const char* icon;
    } looks[parts] = {{texts::map::shipsAtBase, "menu_base.png"},
                      {texts::map::shipsOnMarches, "menu_fleets.png"},
                      {texts::map::shipsAtAllies, "menu_alliance.png"},
                      {texts::map::shipsDamaged, "techicon_repair.png"},
                      {texts::map::traps, "techicon_mine.png"}};
    // Both serve only as patterns for the clones, so they leave the list before it is filled.
    auto section = utils::takeOut(ui(list(), "Panel_section")),
         pattern = utils::takeOut(ui(list(), "Panel_infodetail"));
    for (int part = 0; part < parts; part++) {
      auto& [count, ships] = all[size_t(part)];
      auto& head = list().inner().add(section->clone());
      ui<Text>(head, "Text_name").setText(looks[part].name());
      ui<Image>(head, "Image_icon").setFrame(looks[part].icon);
      ui<Text>(head, "Text_num").setText(count);
      std::vector<Widget*> rows;
      // Rows of tiers 3, 3, 2 get a heading on the first and the third.
      int above = 0;  // the tier of the row before: a tier is headed once
      auto byClass = shipRows::of(ships);
      // Has to happen before byTier(), which takes the list over.
      std::ranges::sort(byClass, std::greater(), [](auto& some) { return some.type->Job; });
      for (auto& tierRow : shipRows::byTier(std::move(byClass))) {
        auto& row = *rows.emplace_back(&list().inner().add(pattern->clone()));
        auto& heading = ui(row, "Panel_tier");
        // The first type speaks for the whole row, so a row must not be empty.
        int tier = tierRow[0].type->ship_tier;
        ui<Text>(heading, "Text_title_tier").setText(uiConfig::luoMaNumber[tier]);
        heading.visible = tier != above;
        // Cuts off the strip of the hidden heading: a row 180 high whose heading begins at 140
        // becomes 140 high.
        if (!heading.visible) row.resize({row.size.x, heading.box().y});
        above = tier;
        shipRows::show(ui(row, "Panel_ships"), tierRow);
      }
      _folding.add(head, rows, part == opened);
    }
    _folding.arrange();
  }

  utils::FoldingList _folding;
};
OPENS(FleetInfoLayer);
