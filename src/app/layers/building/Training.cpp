/*
 * Lets the player choose a unit and a count at one building and order them, for warships and for
 * traps alike. choose() sets the unit, its range and the count, and show() redraws it all; a new
 * count goes through showCosts(), which also keeps _price up to date. While the building works,
 * watchWork() shows that work in place of the choice. The subclasses supply times, limits and
 * texts through virtual methods, which cannot reach them from the base constructor, so the first
 * drawing waits for onEnter().
 */
#include <cmath>
#include <ranges>
#include <sstream>

#include "common/Costs.h"
#include "gen/protocol/buildings.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Offer.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Prices.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

using Ship = tables::ship_shipRow;
using utils::formatnumberCharE;

namespace {
constexpr int tourSeconds = 3;  // that every order seems to take during the guided tour

/// unit: what of the column makes one.
struct Attribute {
  const char* panel;
  // A pointer to the column, so that one loop can read them all: 2500 in a column with a unit of
  // 1000 stands for 2.5.
  int Ship::*value;
  int unit;
  bool ofTraps;
};
// showShip() reads uiConfig::shipDataMax by the same index, so a row moved or added here needs the
// same change there.
constexpr Attribute attributes[] = {
    {"Panel_att1_atk", &Ship::Atk, 1000, true},       {"Panel_att2_def", &Ship::Shield, 1000, false},
    {"Panel_att3_hull", &Ship::Hp, 1000, false},      {"Panel_att4_range", &Ship::Range, 1, true},
    {"Panel_att5_speed", &Ship::MoveSpeed, 1, false}, {"Panel_att6_load", &Ship::ResWeight, 1, false},
    {"Panel_att7_cost", &Ship::upkeep, 1000, false},  {"Panel_att8_power", &Ship::Pow, 1000, true}};
// The panels take their places in this order, and the type is the index into the amounts and
// balances.
constexpr std::pair<const char*, int> resources[] = {{"Image_crystal", GAME_RESOURCE_TYPE_CRYSTAL},
                                                     {"Image_elec", GAME_RESOURCE_TYPE_ELEC},
                                                     {"Image_gas", GAME_RESOURCE_TYPE_GAS},
                                                     {"Image_anti", GAME_RESOURCE_TYPE_ANTIMASTER}};
}  // namespace

/// Orders units of one building: which, how many, and what that costs. While it makes some, it shows them instead.
class TrainingLayer : public BuildingLayer {
protected:
  TrainingLayer(int slot, int firstJob, int lastJob) : _slot(slot) {
    noScaleAnim = true;
    initUI("res/ui/Layer/build_fleettrain_menu.xml");
    for (auto& ship : tables::ship_ship)
      if (ship.Job >= firstJob && ship.Job <= lastJob) _ships.push_back(&ship);
    // By tier first, then by id. chooseBest() relies on this order to find the highest open tier.
    std::ranges::sort(_ships, {}, [](auto* ship) { return std::pair(ship->ship_tier, ship->id); });
    auto* building = buildMgr().slot(slot);
    if (building && building->typeData) _building = building->typeData->building_name;
    ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(_building));

    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_upgrade", [this] { order(false); });
    onRelease("Panel_bottom/Button_upgradenow", [this] { utils::costDiamond(_price, own([this] { order(true); })); });
    onRelease("Panel_building/Button_upgradenow", [this] {
      if (auto* work = running()) utils::createView<BuyConfirmCDCreditLayer>(work->_id);
    });
    _picker.bind({&ui<Slider>("Panel_numselection/Slider_useitem"), &ui<Edit>("Panel_numselection/TextField_num"),
                  &ui("Panel_numselection/Button_-"), &ui("Panel_numselection/Button_+")},
                 [this] { showCosts(); });
    // Read before showCosts() moves the panels, and from then on the fixed places that they are
    // laid out on.
    for (auto& [name, type] : resources) _costPlaces.push_back(ui(ui("Panel_numselection"), name).pos);
    follow(*this, [this] {
      // If new data raises the price, the button that pays stays disabled for readingSeconds, so a
      // tap aimed at the old price does not pay the new one. Changing the count does not pass here
      // and brings no wait.
      int before = _price;
      show();
      if (_price > before) _unread = readingSeconds, showCosts();
    });
    ui("Panel_shipview/Image_ship")
        .run(forever(seq({ease(Ease::sineInOut, moveBy(1, {0, 10})), ease(Ease::sineInOut, moveBy(1, {0, -10}))})));
    list().draggable = false;  // a finger moves it by all that tells of the ship
    needSimpleGesture();
    setUpdate([this](float dt) {
      // Acts once, at the update in which the wait runs out, to enable the button again.
      if (_unread > 0 && (_unread -= dt) <= 0) showCosts();
      watchWork();
    });
  }

  virtual int costFactor() const { return 1000; }  // thousandths
  // Thousandths of a second for one unit: a building time of 60 with a speed value of 800 gives
  // 48000, that is 48 seconds.
  virtual int64_t unitMillis(const Ship&) const = 0;
  virtual int owned(const Ship&) const = 0;
  // The upper end of the picker. Zero or less means that none can be ordered.
  virtual int most(const Ship&) const { return atOnce(); }
  virtual std::string lockedText(int level) const = 0;
  virtual std::string whyNone() const { return {}; }   // can be ordered, though some are open
  virtual std::string capacity() const { return {}; }  // of all kinds together, and how much of it is taken
  virtual bool shows(const Attribute&) const { return true; }
  virtual std::string attributeText(float value) const { return formatnumberCharE(std::llround(std::ceil(value))); }
  /// The most that one order may hold.
  int atOnce() const {
    // Without a record of the slot the limit is 0, so nothing can be chosen.
    auto* made = buildMgr().getShipData(_slot);
    return made ? made->nPdMax : 0;
  }
  Amounts costs(const Ship& ship, int count) const {
    auto all = costsOf(ship);
    // Count and factor go in before whole() is applied, so rounding touches the sum and not each
    // unit: 3 units of 1500 at a factor of 900 pass on 4050000. The 64-bit count keeps the product
    // from overflowing an int.
    for (auto& cost : all) cost *= int64_t(count) * costFactor();
    return whole(all);
  }
  const std::string& building() const { return _building; }

private:
  void onEnter() override {
    // Coming back to the layer keeps the chosen unit and count; only the first entry picks the
    // best one.
    if (_ship) return show();
    showAttributes();
    chooseBest();
  }
  /// The chosen count stays as far as it can.
  void show() {
    utils::fillTopBar(widget());
    utils::fillCredits(ui("Panel_topbar"));
    list().refresh();
    // Stays null when the building has no units at all, and all that follows reads it.
    if (!_ship) return;
    showShip();
    setRange();
    showCosts();
    watchWork();
  }
  void onExit() override { eventMgr->sendMessage(GUIDE_END, guideConfig::CloseTrainingViewEnd); }

  /// Nobody can order the chosen one now, and why. Else empty.
  std::string whyNot() const {
    return open(*_ship) ? whyNone() : lockedText(buildMgr().shipUnlock(_ship->id).unLockLevel);
  }
  bool open(const Ship& ship) const { return buildMgr().shipUnlock(ship.id).unLockFlag; }

  /// Those that count for such units, without gaps.
  void showAttributes() {
    // All places are noted before the first row moves, since later rows take over those of earlier
    // ones.
    std::vector<Vec2> places;
    for (auto& attribute : attributes) places.push_back(ui(attribute.panel).pos);
    bool few = std::ranges::count_if(attributes, [this](auto& attribute) { return shows(attribute); }) <= 4;
    // Up to four rows fit from the third place on. Traps show three, which take places 2, 3 and 4,
    // counted from 0.
    size_t next = few ? 2 : 0;  // in the middle
    for (auto& attribute : attributes) {
      auto& row = ui(attribute.panel);
      row.visible = shows(attribute);
      if (row.visible) row.pos = places[next++];
    }
  }

  // Which

  List& list() { return ui<List>("ListView_ships"); }
  // Picks the last open unit in the sorted list, or the first one when none is open.
  void chooseBest() {
    size_t best = 0;
    for (size_t i = 0; i < _ships.size(); ++i)
      if (open(*_ships[i])) best = i;
    list().setRows(_ships.size(), [this](Widget& cell, size_t index) { showCell(cell, index); });
    if (!_ships.empty()) choose(best);
  }
  void showCell(Widget& cell, size_t index) {
    auto& ship = *_ships[index];
    bool locked = !open(ship);
    ui<Image>(cell, "Image_icon").setFrame(ship.img_resource + ".png");
    ui(cell, "Image_icon").grey = locked;
    auto& tier = ui<Text>(cell, "Text_tier");
    tier.setText(uiConfig::luoMaNumber[ship.ship_tier]);
    tier.setColor(themeText(locked ? "lack" : "label").color);
    ui(cell, "Panel_selection").visible = index == _index;
    onRelease(cell, [this, index] {
      choose(index);
      shield(*this);  // the list has moved another one there
    });
  }
  void choose(size_t index) {
    _index = index;
    _ship = _ships[index];
    // The list is scrolled in percent: the fourth of seven units lies at 100 * 3 / 6 = 50. The
    // max() keeps a single unit from dividing by zero.
    list().scrollTo({100 * float(index) / float(std::max<size_t>(1, _ships.size() - 1)), 0});
    brighten();
    // setRange() runs first and returns the limit, so a newly chosen unit starts with the largest
    // count allowed.
    _picker.set(setRange());
    show();
  }
  int setRange() {
    int limit = std::max(0, most(*_ship));
    // The range is 1 to the limit, or 0 to 0 when none can be ordered. A count of 0 therefore
    // means that there is nothing to order.
    _picker.setRange(std::min(1, limit), limit);
    return limit;
  }
  void showShip() {
    auto why = whyNot();
    ui<Image>("Panel_shipview/Image_ship").setFrame(_ship->img_resource + ".png");
    ui("Panel_shipview/Image_ship").grey = !open(*_ship);
    ui<Text>("Panel_shipview/Text_name").setText(_ship->ship_name);
    ui<Text>("Panel_shipview/Text_shipnum").setText(utils::toDiamondChar(owned(*_ship)));
    ui("Panel_shipview/Text_capacity").visible = !capacity().empty();
    ui<Text>("Panel_shipview/Text_capacity/Text_capacity_0").setText(capacity());
    for (size_t i = 0; i < std::size(attributes); ++i) {
      auto& row = ui(attributes[i].panel);
      float value = float(_ship->*attributes[i].value) / float(attributes[i].unit);
      ui<Text>(row, "Text_att").setText(attributeText(value));
      // The bar stops at full even when a value exceeds its maximum in shipDataMax.
      ui<Bar>(row, "Image_bar_bg/Image_bar").percent = std::min(100.f, 100 * value / uiConfig::shipDataMax[i]);
    }
    // When there is a reason not to order, it is shown and the controls for the count are hidden.
    for (auto* part : {"Slider_useitem", "Button_-", "Button_+", "TextField_num"})
      ui("Panel_numselection/" + std::string(part)).visible = why.empty();
    ui<Text>("Panel_numselection/Text_lockedunit").setText(why);
  }
  /// On all that tells of the ship: below it lie widgets that keep their touches.
  bool isCanTouchByPos(const Touch& touch) override {
    auto& view = ui("Panel_shipview");
    // The strip reaches from the lower edge of the list to the upper edge of the ship's view.
    return touch.at.y > list().toWorld({}).y && touch.at.y < view.toWorld(view.size).y;
  }
  void onTouchBegan() override {
    // pull() measures from this position, not from where the list lies at the moment, so its moves
    // do not add up.
    _from = list().percent().x;
    _pulled = false;
    ui("Panel_shipview/Image_ship").opacity = uiConfig::shipChoiceOpacity;
  }
  void moveLefting(float by) override { pull(by); }
  void moveRighting(float by) override { pull(by); }
  /// The list follows a third of the finger's way, and what comes into place is chosen.
  void pull(float by) {
    float room = list().inner().size.x - list().size.x;
    if (room <= 0 || _ships.empty()) return;
    // With 400 points of the list out of sight, a finger that went 60 to the right moves it back
    // by 60 / 3 * 100 / 400 = 5 percent.
    list().scrollTo({std::clamp(_from - by / 3 * 100 / room, 0.f, 100.f), 0});
    // Turns the position into a place counted from 1: with 8 units, 30 percent gives ceil(2.4) =
    // 3, so index 2. At 0 percent the max() keeps it on the first.
    auto place = std::max(1.f, std::ceil(list().percent().x * float(_ships.size()) / 100));
    // Sets the index and compares it with the old one in a single step. _ship stays as it was
    // until moveEnd() calls choose(), so during a drag the two may differ.
    if (std::exchange(_index, size_t(place) - 1) == _index) return;
    _pulled = true;
    list().refresh();
  }
  // A swipe steps by one unit unless the drag has already brought another. The condition adds 0 or
  // 1 and stops at the last unit, as moveRight() stops at the first.
  void moveLeft() override { _index += !_pulled && _index + 1 < _ships.size(); }
  void moveRight() override { _index -= !_pulled && _index > 0; }
  // A broken-off touch must end in choose() too: it brings _ship back in line with _index and
  // restores the dimmed picture.
  void moveCancel() override { moveEnd(); }
  void moveEnd() override {
    if (!_ships.empty()) choose(_index);
  }
  void brighten() { ui("Panel_shipview/Image_ship").run(fadeIn(uiConfig::shipChoiceFadeInTime)); }

  // How many

  void showCosts() {
    if (!_ship) return;
    bool none = !whyNot().empty();
    int count = _picker.count();
    auto each = costsOf(*_ship), all = costs(*_ship, count);
    auto balances = utils::balancesAfter(all);
    size_t shown = 0;
    // One or two kinds of resources fit in a single row, which then sits 26 points lower.
    bool oneRow = std::ranges::count_if(each, [](auto cost) { return cost > 0; }) <= 2;
    for (auto& [name, type] : resources) {
      auto& panel = ui(ui("Panel_numselection"), name);
      panel.visible = each[size_t(type)] > 0 && !none;
      // Places are handed out only to visible panels, so a unit that needs no crystal leaves no
      // gap at the front.
      if (panel.visible) panel.pos = _costPlaces[shown++] - Vec2{0, oneRow ? 26.f : 0.f};
      ui<Text>(panel, "num_need").setText(formatnumberCharE(all[size_t(type)]));
      // A negative balance means that the order takes more of this resource than there is.
      ui<Text>(panel, "num_need").setColor(themeText(balances[type] < 0 ? "lack" : "value").color);
    }
    // Rounded up to whole seconds: 3 units of 1500 thousandths make 4500, shown as 5 seconds.
    int seconds = guideManager->GuideOver() ? int((count * unitMillis(*_ship) + 999) / 1000) : tourSeconds;
    // The price depends on the time and on the balances after the order, so it is worked out anew
    // whenever either changes.
    _price = utils::computeImmDiamondNeed(seconds, balances);
    ui<Text>("Panel_bottom/Button_upgrade/Text_timeleft").setText(GetTime(seconds));
    ui<Text>("Panel_bottom/Button_upgradenow/Text_upgradenow_pricenum").setText(utils::toDiamondChar(_price));
    ui("Panel_bottom/Button_upgrade").enable(count > 0 || atOnce() < 1);
    ui("Panel_bottom/Button_upgradenow").enable(count > 0 && _unread <= 0);
  }

  void order(bool atOnce) {
    if (int count = _picker.count())
      networkManager->send2Socket(
          CSBdProduceReq{.nPos = _slot, .nForceType = _ship->id, .nProdValue = count, .bRMB = atOnce});
    audio::playSound("sound/city_shiptrain.wav");
    close();
  }

  // What is being made

  const Countdown* running() const {
    auto* work = playerDataMgr->productionCountdown(_slot);
    // A countdown that has reached 0 counts as no work.
    return work && work->nLeftTime > 0 ? work : nullptr;
  }
  void watchWork() {
    auto* work = running();
    // Closes only if work was seen earlier. A building that was idle from the start also has no
    // work, and there the player is still choosing.
    if (_worked && !work) return close();
    _worked = work;
    ui("Panel_building").visible = work;
    ui("Panel_numselection").visible = !work;
    // whyNot() reads _ship, so the test for null has to come first. A unit that cannot be ordered
    // gets no buttons.
    ui("Panel_bottom").visible = !work && (!_ship || whyNot().empty());
    if (!work || !utils::showTime(ui("Panel_building/Image_countingbar_bg"), *work)) return;
    if (auto* made = buildMgr().getShipData(_slot))
      if (auto* ship = tables::ship_ship.find(made->nPdExlID))
        ui<Text>("Panel_building/Text_shipname").setText(ship->ship_name + " " + utils::toDiamondChar(made->nPdNum));
    ui<Text>("Panel_building/Button_upgradenow/Text_upgradenow_pricenum")
        .setText(utils::toDiamondChar(int(prices::toSkip(work->nLeftTime))));
  }

  int _slot;
  std::string _building;
  std::vector<const Ship*> _ships;
  const Ship* _ship = nullptr;
  // The highlighted place in _ships, which runs ahead of _ship while a finger drags.
  size_t _index = 0;     // which ship
  float _from = 0;       // where the list lay when a finger came down, in percent
  bool _pulled = false;  // that finger has already brought another ship
  utils::CountPicker _picker;
  std::vector<Vec2> _costPlaces;
  int _price = 0;
  float _unread = 0;  // seconds until that may be paid
  // Whether the last watchWork() saw work, which tells an end from a building that was never busy.
  bool _worked = false;
};

/// Warships of one class, at their dock.
class BuildTraining : public TrainingLayer {
public:
  // The same job at both ends limits the list to one class. The count is bounded by atOnce()
  // alone, so an order beyond the resources can be picked and shows what is lacking.
  BuildTraining(int job, int slot) : TrainingLayer(slot, job, job) {}

private:
  int costFactor() const override { return player().nBuildForcesCorPara; }
  int64_t unitMillis(const Ship& ship) const override { return int64_t(ship.building_time) * player().nPrdSpeed; }
  int owned(const Ship& ship) const override { return ownFleets().getForceCount(ship.id); }
  std::string lockedText(int level) const override { return texts::BuldUpUnlockBattleShipTips(building(), level); }
};
OPENS(BuildTraining);

/// Traps, which defend the base.
class TrapProduceLayer : public TrainingLayer {
public:
  // Jobs 5 to 8 are the traps, which share one capacity.
  explicit TrapProduceLayer(int slot) : TrainingLayer(slot, 5, 8) {}

private:
  std::string capacity() const override {
    return utils::toDiamondChar(ownFleets().getAllMineCount()) + "/" + utils::toDiamondChar(player().nTrapCapicy);
  }
  int64_t unitMillis(const Ship& trap) const override { return int64_t(trap.building_time) * player().nTrapPduSpeed; }
  int owned(const Ship& trap) const override { return ownFleets().getMineCount(trap.id); }
  std::string lockedText(int level) const override { return texts::BaseShipUnlockTips(building(), level); }
  bool shows(const Attribute& attribute) const override { return attribute.ofTraps; }
  /// Many differ only behind the point.
  std::string attributeText(float value) const override {
    std::ostringstream text;
    // A stream writes up to six significant digits and no trailing zeros, so 2.5 stays "2.5" and 3
    // becomes "3". The base class would round 2.5 up to 3.
    text << value;
    return text.str();
  }
  // May be 0 or less when the base is full; whyNone() then gives the reason and most() returns 0.
  static int room() { return player().nTrapCapicy - ownFleets().getAllMineCount(); }
  std::string whyNone() const override { return room() > 0 ? "" : texts::trapRoomIsFull(); }
  /// As many as there is room for and the resources pay. One to see what is missing.
  int most(const Ship& trap) const override {
    int64_t all = std::min(atOnce(), room());
    auto each = costsOf(trap);
    // A trap without any cost cannot be ordered, and neither can one that has no room.
    if (each == Amounts() || all <= 0) return 0;
    for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
      if (auto cost = each[size_t(type)]; cost > 0) all = std::min(all, int64_t(stockOf(type)) * 1000 / cost);
    // Reached only when there is room, so the 1 stands for a trap that the resources do not pay
    // for.
    return std::max(1, int(all));
  }
};
OPENS(TrapProduceLayer);
