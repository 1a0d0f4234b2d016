/*
 * Lets the player choose ships for a march and hands the fleet to the SendFleet callback it was
 * opened with. The choice lives in _fleet; sliders and step buttons change it through choose(),
 * and showCounts() then writes it back to the rows, the ship pictures and the totals. show() runs
 * on entering and on DEL_TROOP: it takes the ships at home anew, chooses a fleet unless a slider's
 * choice still holds, and rebuilds the rows before it fills them. Travel time and the tile's
 * detail come later from the server, so both are optional until then. march() checks the fleet
 * and, for two kinds, the energy before it sends.
 */
#include "common/Gathering.h"
#include "common/Parameters.h"
#include "gen/protocol/map.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/map_resource_data.h"
#include "gen/Texts.h"
#include "gen/texts/map.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/guide/GuidedLayer.h"
#include "src/app/layers/map/FleetChoice.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/MapRegion.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

using utils::toDiamondChar;

static constexpr size_t campaignKinds = 6;  // of ships, that a battle there has room for

// With a limit of 500, most 0 means no bound of its own and gives 500; 200 gives 200 and 900 gives
// 500.
static int marchSize(int most) {
  int limit = player().nFMUnitLimit;
  return most ? std::clamp(most, 0, limit) : limit;
}

/// Which ships leave the base, and how many: for a march, a rally, an ally and the campaign. It opens with a fleet that
/// is chosen already.
class BattlePrepareLayer : public GuidedLayer {
public:
  BattlePrepareLayer(SendFleet send, int position, March kind, const MapTile& tile, int most, int level)
      : GuidedLayer(player().nGuideID2 == guideConfig::MapGuide ? guideConfig::Map_march_prepare
                                                                : guideConfig::battlePrepareArray),
        _send(std::move(send)),
        _position(position),
        _kind(kind),
        _tile(tile),
        _level(tables::dungeon_dungeon.find(level)),
        _fleet(marchSize(most), kind == March::other ? campaignKinds : SIZE_MAX) {
    isFull = kind == March::other;
    initUI("res/ui/Layer/battle_prepare.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_commander", [this] {
      _commander = !_commander;
      showCommander();
    });
    onRelease("Panel_view/Panel_load/Button_info",
              [] { utils::createView<DailyRewardInfoLayer>(texts::gatherTips()); });
    onRelease("Panel_bottom/Button_quickselect", [this] { quickSelect(), showCounts(); });
    onRelease(
        "Panel_bottom/Button_march", [this] { march(); }, Click::silent);
    // The sample row is taken out of the list once; showRows clones it for each kind of ship.
    _pattern = utils::takeOut(ui(list(), "Panel_fleet"));
    if (kind == March::other) {  // no commander: the list takes his place
      auto& commander = ui("Panel_commander");
      commander.visible = false;
      // For a commander 100 high the list grows by 108 and shifts by 54, half of that.
      list().resize(list().size + Vec2{0, commander.size.y + 8});
      list().pos.y += (commander.size.y + 8) / 2;
    }
    ui<Text>("Panel_view/Panel_enegrycost/Text_num").setText(std::to_string(-needed()));
    showLoadIcon();
    listen(onSCForecastMoveNeedTimeResp, [this](const SCForecastMoveNeedTimeResp& r) {
      if (!_position) return;  // it was for a march given up a moment ago
      // Kept apart from the fleet's speed, so that showTotals can work out the time again after
      // each change without asking the server.
      _distance = r.nDistance;
      showTotals();
    });
    listen(onSCRMapResDetailResp, [this](const SCRMapResDetailResp& r) {  // the map has asked just before
      // The reply may be about another tile, hence the test of its position. The fleet already
      // chosen stays; the detail counts the next time quickSelect runs.
      if (isPoint() && r.stInfo.nPos == _position) _tile.detail = countedOn(r.stInfo, 0);
    });
    listen(DEL_TROOP, [this] { show(); });
    follow(*this, [this] { showEnergy(); });
    // Asked for after the listener above is in place. Without a position there is no route, and
    // the button shows no time.
    if (_position)
      networkManager->send2Socket(
          CSForecastMoveNeedTimeReq{.nBeginPos = player().nBasePos, .nEndPos = _position, .nMoveType = destination()});
  }

private:
  Scroll& list() { return ui<Scroll>("ScrollView_fleet"); }
  bool isBase() const { return _tile.resType == MapTile::Kind::base; }
  bool isPoint() const { return _tile.resType == MapTile::Kind::resource; }
  bool showsLoad() const { return _kind == March::gather || _kind == March::mass || isBase(); }
  // A campaign level sets its own cost; without one the general parameter holds, and
  // reinforcements cost nothing. march() compares this with the player's energy for the campaign
  // and for battles.
  int needed() const {
    if (_kind == March::reInforce) return 0;
    return _level ? _level->Energy_cost : parameter(para::FightEnergy);
  }

  void onEnter() override {
    show();
    guide();
  }
  int destination() const {
    switch (_kind) {
      case March::gather: return TroopMoveDest_COLLET_R;
      case March::reInforce: return TroopMoveDest_Reinforcement;
      case March::massSelf: return TroopMoveDest_Rally_GoAttk;
      default: return isBase() ? TroopMoveDest_Attack_P : TroopMoveDest_Attack_M;
    }
  }

  void showEnergy() { ui<Text>("Panel_view/Panel_enegrycost/Text_owned").setText(std::to_string(player().nTili)); }
  void show() {
    showEnergy();
    // When setHome returns true the player's own choice is dropped, and a new one is made below.
    if (_fleet.setHome(ownFleets().getForceData())) _touched = false;
    if (!_touched) {
      _fleet.clear();  // else the same choice would do so
      quickSelect();
    }
    // Rows come before counts: showCounts goes through _controls by index, and showRows has just
    // built them in the order of _fleet.rows().
    showRows();
    showCommander();
    showCounts();
  }
  void showRows() {
    list().inner().removeChildren();
    // The controls point into the row widgets removed above, so they must go with them.
    _controls.clear();
    for (size_t i = 0; i < _fleet.rows().size(); i++) showRow(list().inner().add(_pattern->clone()), i);
    list().stack(10);
    bool any = !_fleet.rows().empty() && _fleet.hasRoom();
    ui("Panel_bottom").visible = list().visible = any;
    // The notice covers two cases, no ships at home and no room in the fleet. The second puts its
    // own text in place of the layout's.
    ui("Text_notroop").visible = !any;
    if (!_fleet.hasRoom()) ui<Text>("Text_notroop").setText(texts::map::fleetIsFull());
  }
  void showRow(Widget& panel, size_t index) {
    auto& row = _fleet.rows()[index];
    ui<Image>(panel, "Panel_shipicon/Image_shipicon").setFrame(row.ship->img_resource + ".png");
    // Shown one lower than in the table: ship_tier 5 reads as 4.
    ui<Text>(panel, "Panel_tier/Text_tier").setText(std::to_string(row.ship->ship_tier - 1));
    ui<Image>(panel, "Image_job").setFrame(uiConfig::shipJobIcon[row.ship->Job]);
    ui<Text>(panel, "Text_shipname").setText(row.ship->ship_name);
    auto& slider = ui<Slider>(panel, "Slider_useitem");
    slider.onChange = [this, index](float percent) { slide(index, percent); };
    for (auto [name, step] : {std::pair{"Button_-", -1}, {"Button_+", 1}})
      utils::registerButtonCallBack(
          ui(panel, name),
          [this, index, step = step] {
            // A tap may bring the toast again, whereas a slide leaves _told alone and so does not
            // repeat it at every step.
            _told = false;
            // At either end this asks for one ship too few or too many, -1 for instance; keeping
            // within bounds is left to _fleet.choose.
            choose(index, _fleet.rows()[index].chosen + step);
            showCounts();
          },
          true);
    _controls.push_back({&slider, &ui<Text>(panel, "Panel_input/TextField_num")});
  }
  void showLoadIcon() {
    constexpr const char* icons[] = {"Image_anti", "Image_crystal", "Image_elec", "Image_gas", "Image_credit"};
    auto& load = ui("Panel_view/Panel_load");
    // resPng is the index into icons. At a resource point with a value outside 0 to 4 no icon is
    // shown.
    for (int type = 0; type < 5; type++) ui(load, icons[type]).visible = isPoint() && type == _tile.resPng;
    ui(load, "Image_loadicon").visible = !isPoint();
  }
  void showCommander() {
    ui<Text>("Panel_commander/Text_name").setText(player().strName);
    utils::loadPlayerIcon(ui<Image>("Panel_commander/Image_head"), player().nIconID);
    ui("Panel_commander/Image_confirm").visible = _commander;
  }

  void quickSelect() {
    constexpr double unknown = 99999999;  // as much as can be carried
    double left = _tile.detail ? _tile.detail->nAllLeft : unknown;
    // Carriers are chosen to fit what is left there. Before the detail has come, the large
    // stand-by amount is used; where nothing is left, and for the other kinds of march, the
    // strongest ships go.
    if ((_kind == March::gather || isBase()) && left > 0) _fleet.takeCarriers(left, weight());
    else _fleet.takeStrongest();
  }
  void choose(size_t index, int wanted) {
    _fleet.choose(index, wanted);
    // Refused means that ships were asked for, none were taken and the fleet admits no further
    // type. _told is set in that case alone, since the && stops before it otherwise.
    bool refused = wanted > 0 && !_fleet.rows()[index].chosen && _fleet.takesNoOtherType();
    if (refused && !std::exchange(_told, true)) utils::toast(texts::map::noOtherKindFits(_fleet.mostTypes()));
  }
  void slide(size_t index, float percent) {
    auto& row = _fleet.rows()[index];
    auto& control = _controls[index];
    // Rounded down: half of 37 ships is 18. The old percent is read here because showCounts
    // overwrites it.
    int before = control.percent, wanted = int(double(row.atHome) * double(percent) / 100);
    choose(index, wanted);
    _touched = true;
    showCounts();
    // showCounts has moved the slider to the true share, 18 of 37 or about 48.6 percent. Putting
    // back the finger's 50 keeps it from twitching under the finger; after a refusal it stays at
    // the true share.
    if (row.chosen == wanted) control.setPercent(percent);  // else it has jumped back
    if (control.percent != before) audio::playSound("sound/march_selectnum.wav");
  }
  /// Of one unit of what is gathered there.
  double weight() const { return isPoint() ? fleets::weightOf(_tile.resPng) : 1; }

  // Expects _controls to match the rows one to one, and rows with at least one ship at home, as
  // atHome is the divisor.
  void showCounts() {
    for (size_t i = 0; i < _controls.size(); i++) {
      auto& row = _fleet.rows()[i];
      _controls[i].setPercent(100.f * float(row.chosen) / float(row.atHome));
      _controls[i].number->setText(toDiamondChar(row.chosen));
    }
    showShips();
    showTotals();
  }
  // Four pictures at most; further kinds are left out, and places without a ship are hidden.
  void showShips() {  // the strongest ones lead
    constexpr int places = 4;
    int place = 0;
    for (auto& row : _fleet.rows())
      if (row.chosen && place < places)
        ui<Image>("Panel_view/Image_ship" + std::to_string(++place)).setFrame(row.ship->img_resource + ".png");
    for (int i = 1; i <= places; i++) ui("Panel_view/Image_ship" + std::to_string(i)).visible = i <= place;
  }
  void showTotals() {
    ui<Text>("Panel_view/Panel_total/Text_num")
        .setText(toDiamondChar(_fleet.chosen()) + "/" + toDiamondChar(player().nFMUnitLimit));
    bool halved = isBase() || _kind == March::mass;  // the rest stays behind
    auto& load = ui<Text>("Panel_view/Panel_load/Text_num");
    // At a resource point a cargo of 1000 with weight 5 shows 200. Against a base the weight is 1
    // and the half is shown, 500.
    load.setText(toDiamondChar(int64_t(double(fleets::cargo(_fleet.ships(), player())) / weight() / (halved ? 2 : 1))));
    // Placed after the text is set, since its measured width decides: a number 60 wide puts the
    // icons at 78.
    for (auto& icon : ui("Panel_view/Panel_load").children())
      if (icon->name.starts_with("Image_")) icon->pos.x = 138 - load.measured().x;  // before the number
    ui("Panel_view/Panel_load").visible = showsLoad();
    ui("Panel_view/Panel_enegrycost").visible = !showsLoad();

    int speed = _fleet.speed();
    auto& button = ui("Panel_bottom/Button_march");
    button.enable(speed > 0);
    // A speed of 0 disables the button and also keeps the division below from running. A distance
    // of 600 at speed 4 gives 150 seconds, and 159 for a battle.
    bool timed = speed > 0 && _distance;
    ui(button, "Image_clock").visible = ui(button, "Text_timeleft").visible = timed;
    ui(button, "Text_march").pos.y = timed ? 53 : button.size.y / 2 + 2;
    constexpr int fight = 9;  // seconds
    if (timed)
      ui<Text>(button, "Text_timeleft").setText(GetTime(*_distance / speed + (_kind == March::battle ? fight : 0)));
  }

  void march() {
    guideManager->endGuideManager(guideConfig::clickChuZhengEnd);
    Formation fleet;
    for (auto& row : _fleet.rows())
      if (row.chosen) fleet.vTroop.push_back({.nExlID = row.ship->id, .nCount = row.chosen});
    // An empty fleet ends it quietly, though the guide step above is over by then.
    if (fleet.vTroop.empty()) return;
    if ((_kind == March::other || _kind == March::battle) && player().nTili < needed()) {
      audio::playSound("sound/city_notenoughenegry.wav");
      return utils::toast(texts::battleNoTiLi());
    }
    // Sent before the screen closes, as the position, the fleet and the commander's flag are still
    // needed.
    _send(_position, fleet, _commander);
    audio::playSound("sound/map_selectmenu_troopsent.wav");
    if (_kind != March::other) close();  // the campaign closes all there is
  }

  const SendFleet _send;
  const int _position;  // 0: the march has no place of its own
  const March _kind;
  MapTile _tile;
  const tables::dungeon_dungeonRow* const _level;  // of the campaign
  FleetChoice _fleet;
  std::shared_ptr<Widget> _pattern;  // of the rows
  struct Controls {
    Slider* slider;
    Text* number;
    int percent = 0;  // where it stands; a finger's next step is heard
    // The percent is cut to a whole number, so slide() plays its sound when a whole step is
    // crossed and not at every small movement.
    void setPercent(float to) { slider->setPercent(to), percent = int(to); }
  };
  std::vector<Controls> _controls;            // one a row
  std::optional<int> _distance;               // seconds at speed 1
  bool _commander = false, _touched = false;  // touched: the player has chosen himself
  bool _told = false;                         // that another kind is too many
};
OPENS(BattlePrepareLayer);
