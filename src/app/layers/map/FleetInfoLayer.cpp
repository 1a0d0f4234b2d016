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

/// All the player's forces, by where they are. Each part unfolds to its ships.
class FleetInfoLayer : public BasicLayer {
public:
  FleetInfoLayer() {
    initUI("res/ui/Layer/fleet_info_details.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    _head = utils::takeOut(ui(list(), "Panel_section")), _row = utils::takeOut(ui(list(), "Panel_infodetail"));
    _folding.bind(list(), {.gap = 8, .single = true});
    every(1, [this] { show(); });
  }

private:
  enum { home, marching, allies, hurt, traps, parts };
  struct Part {
    std::string count;
    std::map<int, int> ships;  // by type
    bool operator==(const Part&) const = default;
  };
  using Parts = std::array<Part, parts>;

  Scroll& list() { return ui<Scroll>("Panel_details/ScrollView_details"); }

  void onEnter() override { show(); }
  void show() {
    auto forces = ownFleets().getForceTotalData();
    auto guests = battleDataMgr->getTotalReinfoceList();
    auto& basic = player();
    auto number = [&](const char* panel, const std::string& text) {
      ui<Text>(ui("Panel_details/Panel_fleetinfo"), std::string(panel) + "/Text_num").setText(text);
    };
    number("Panel_total", toDiamondChar(int64_t(forces.alive) + forces.injured));
    number("Panel_march", std::to_string(ownFleets().nTroopdata.size()) + "/" + std::to_string(basic.nTroopOutNum));
    number("Panel_upkeep", toDiamondChar(playerDataMgr->getUpKeepNum()) + "/h");

    std::map<int, int> defences;
    for (auto& [type, trap] : ownFleets().nTrapData) defences[type] = trap.nCnt;
    auto sum = [](auto& ships) { return shipRows::total(shipRows::of(ships)); };
    auto of = [](int64_t count, int64_t most) { return toDiamondChar(count) + "/" + toDiamondChar(most); };
    int64_t beds = int64_t(buildMgr().getRepairCount()) + basic.nRepairNumCorPara;
    Parts now{{{toDiamondChar(sum(forces.free)), forces.free},
               {toDiamondChar(sum(forces.marching)), forces.marching},
               {of(guests.total, basic.nYuanjunMax), guests.ships},
               {of(forces.injured, beds), forces.hurt},
               {of(forces.traps, basic.nTrapCapicy), defences}}};
    if (now == _parts) return;
    int opened = -1;
    if (_heads.empty()) opened = sum(forces.marching) > sum(forces.free) ? marching : home;
    for (int part = 0; part < int(_heads.size()); part++)
      if (_folding.isOpen(*_heads[size_t(part)])) opened = part;
    _parts = std::move(now);
    build(opened);
  }

  void build(int opened) {
    static constexpr struct {
      std::string (*name)();
      const char* icon;
    } looks[parts] = {{texts::map::shipsAtBase, "nav_base.png"},
                      {texts::map::shipsOnMarches, "nav_fleet.png"},
                      {texts::map::shipsAtAllies, "nav_alliance.png"},
                      {texts::map::shipsDamaged, "techicon_repair.png"},
                      {texts::map::traps, "item_icon_DefenseBonus.png"}};
    _folding.clear();
    _heads.clear();
    for (int part = 0; part < parts; part++) {
      auto& head = list().inner().add(_head->clone());
      ui<Text>(head, "Text_name").setText(looks[part].name());
      ui<Image>(head, "Image_icon").setFrame(looks[part].icon);
      ui<Text>(head, "Text_num").setText(_parts[size_t(part)].count);
      std::vector<Widget*> rows;
      int above = 0;  // the tier of the row before: a tier is headed once
      for (auto& ships : shipRows::byTier(shipRows::of(_parts[size_t(part)].ships))) {
        auto& row = *rows.emplace_back(&list().inner().add(_row->clone()));
        auto& heading = ui(row, "Panel_tier");
        int tier = ships[0].type->ship_tier;
        ui<Text>(heading, "Text_title_tier").setText(uiConfig::luoMaNumber[tier]);
        heading.visible = tier != above;
        if (!heading.visible) row.resize({row.size.x, heading.box().y});
        above = tier;
        shipRows::show(ui(row, "Panel_ships"), ships);
      }
      _folding.add(head, rows, part == opened);
      _heads.push_back(&head);
    }
    _folding.arrange();
  }

  std::shared_ptr<Widget> _head, _row;  // patterns
  std::vector<Widget*> _heads;
  Parts _parts;  // as they are shown
  utils::FoldingList _folding;
};
OPENS(FleetInfoLayer);
