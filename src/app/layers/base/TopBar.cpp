/*
 * Shows stocks, credits, stamina, power and level, and animates what changes in them. onEnter()
 * writes the present values at once and leaves the widgets in handOver, where place() finds the
 * targets of the flights. From then on events drive it: UPDATE_RES has the counters compared with
 * the stock, while gains fly in as sparks and are added by addPower() and addExp() when they land.
 * _powerEnd, _level and _exp hold what has been counted so far, and catchUp() measures against
 * them what no flight has brought. onExit() ends the animations and forgets the labels that they
 * used.
 */
#include "src/app/layers/base/TopBar.h"

#include "common/Items.h"
#include "common/Sums.h"
#include "engine/core/Clock.h"
#include "engine/scene/Armature.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/HandOver.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ShipMotion.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

namespace {
// 30 of 120 gives .25, and more than the most gives 1. A most of 0, as before any data has come,
// gives 0 instead of a division by zero.
float share(int value, int most) { return most > 0 ? std::clamp(float(value) / float(most), 0.f, 1.f) : 0; }
// The scales are absolute, so beats that are cut short and begun again do not add up.
Action beats(std::span<const uiConfig::Beat> all) {
  std::vector<Action> steps;
  for (auto [seconds, scale] : all) steps.push_back(scaleTo(seconds, scale));
  return seq(std::move(steps));
}
}  // namespace

// The middle of the widget in world coordinates. It is the zero point when onEnter() has not yet
// filled the entry or the widget is gone.
Vec2 TopBar::place(int kind) {
  auto counter = handOver.resPos[size_t(kind)].lock();
  return counter ? counter->toWorld(counter->size * .5f) : Vec2{};
}

TopBar::TopBar(BasicLayer& screen)
    : _screen(screen),
      _panel(utils::find(screen.widget(), "Panel_top")),
      _icons(make<Node>(0)),
      _changes(make<Node>(1)),
      _sparks(make<Node>(2)) {
  struct {
    int type, kind;
    std::string name;
  } all[] = {{GAME_RESOURCE_TYPE_GAS, gas, "gas"},
             {GAME_RESOURCE_TYPE_CRYSTAL, crystal, "crystal"},
             {GAME_RESOURCE_TYPE_ELEC, elec, "elec"},
             {GAME_RESOURCE_TYPE_ANTIMASTER, antimatter, "antimatter"}};
  auto& strip = utils::find(_panel, "Panel_property_bar");
  for (auto& [type, kind, name] : all)
    _counters.push_back({type, kind, &utils::find(strip, "Image_" + name), &utils::find<Text>(strip, "num_" + name)});

  auto tap = [this](const char* name, auto f, bool silent = false) {
    utils::registerButtonCallBack(utils::find(_panel, name), f, silent);
  };
  tap("Panel_head", [] { utils::pushLayer<CommanderLayer>(); });
  tap(
      "Panel_property_bar/Panel_openbuymenu", [] { utils::pushLayer<ResStationLayer>(); }, true);

  auto listen = [this](auto event, auto f) { eventMgr->addEventListener(event, this, f); };
  listen(UPDATE_RES, [this] { fillTopBar1(); });
  listen(ADD_POWER_EXP, [this](const std::vector<Gain>& gains) {
    for (auto& gain : gains) flyGain(gain);
  });
  listen(ADD_TASK_REWARD, [this](const RewardFlight& flight) {
    int kind = flight.itemID <= rewards::Credits ? uiConfig::itemMapRes(flight.itemID) : 0;
    // A kind whose movement name is empty has no figure that could fly, and 0 means that the item
    // is no resource.
    if (kind && *uiConfig::res_play_anim_name[kind]) fly(flight.scrPos, kind, flight.count);
  });
  listen(TASK_FLY_ITEM, [this] {
    auto& now = store().getLevelInfo(LEVEUP_TYPE_LEVEL);
    bounceHead();
    addExp(now.nLevel, now.nValue, now.nMax);
  });
  listen(REFRESH_PLAYER_ICON, [this] { showHead(); });
}

void TopBar::showHead() {
  utils::loadPlayerIcon(utils::find<Image>(_panel, "Panel_head/Image_head"), player().nIconID);
}

void TopBar::onEnter() {
  showHead();
  // This has to come before fillTopBar1(): the counters then equal the stock, and entering does
  // not float the whole stock as a gain.
  for (auto& counter : _counters) show(counter, stockOf(counter.type));
  showCredits();
  fillTopBar1();
  auto& now = store().getLevelInfo(LEVEUP_TYPE_LEVEL);
  _level = now.nLevel;
  _exp = now.nValue;
  // Both start equal. Later _powerEnd is the goal, and _power what the number shows on its way
  // there.
  _power = float(_powerEnd = player().nFP);
  utils::find<Text>(_panel, "Image_lvbg/Text_lv").setText(std::to_string(_level));
  utils::find<Text>(_panel, "power_num").setText(utils::toDiamondChar(_powerEnd));
  showExp(share(now.nValue, now.nMax));

  for (auto& counter : _counters) handOver.resPos[size_t(counter.kind)] = counter.icon->hold();
  handOver.resPos[gold] = utils::find(_panel, "Image_gold/Image_icon").hold();
  handOver.resPos[power] = utils::find(_panel, "power_num").hold();
  handOver.resPos[exp] = utils::find(_panel, "Panel_head").hold();
  // place() reads the entry that was set on the line before.
  handOver.HeadPos = place(exp);
  auto& bag = utils::find(_screen.widget(), "Panel_bottom/Button_item");
  handOver.PackagePos = bag.toWorld(bag.size * .5f);
}

void TopBar::onExit() {
  for (auto* flying : {&_icons, &_changes, &_sparks}) flying->removeChildren();
  // These point to labels that have just been removed; a change soon after coming back would write
  // into one.
  for (auto& counter : _counters) counter.last = {};
  for (auto* name : {"Panel_head/Image_head", "Image_power", "power_num"}) {
    auto& widget = utils::find(_panel, name);
    // A beat that is stopped halfway would leave the widget enlarged, so its scale is put back as
    // well.
    widget.stopActions();
    widget.scale = {1, 1};
  }
  utils::find(_panel, "Image_expbg").stopActions();
}

// The amount kept here is what the next change is measured against.
void TopBar::show(Counter& counter, int amount) {
  counter.num = amount;
  counter.numText->setText(utils::formatnumberCharE(amount));
}

void TopBar::fillTopBar1() {
  for (auto& counter : _counters) showChange(counter);
  showCredits();
  utils::find<Bar>(_panel, "Image_stabg/Image_stabar_bg/Image_stabar").percent =
      100 * share(player().nTili, player().nTiliMax);
  auto& strip = utils::find(_panel, "Panel_property_bar");
  utils::judgeTopBarDisplay(strip);
  utils::find(strip, "Image_gasbg").visible = utils::canSeeGas();
  utils::find(strip, "Image_antimatterbg").visible = utils::canSeeAni();
  catchUp();
}

void TopBar::showChange(Counter& counter) {
  // The difference is taken in 64 bits, because two ints can lie further apart than an int can
  // tell.
  int amount = stockOf(counter.type), change = onWire(int64_t(amount) - counter.num);
  if (change == 0) return;
  show(counter, amount);
  // Without a visible icon the number is still right, but nothing floats.
  if (counter.icon->visible) floatChange(counter, change);
}

void TopBar::showCredits() {
  // The credits are laid out again just when their number has changed.
  if (int now = player().nRMB; std::exchange(_gold, now) != now) utils::fillCredits(_panel);
}

/// Most power and experience flies in from where it was won. What comes without a flight is counted when none can be
/// under way any more.
void TopBar::catchUp() {
  constexpr int late = 73;  // tag
  constexpr float longestFlight = 4;
  // A new refresh starts the wait over, so this runs four seconds after the last one and not in
  // the middle of a series.
  _panel.stopActions(late);
  _panel.run(seq({delay(longestFlight), call([this] {
                    // With 1500 in the store and 1200 counted, 300 are added. A loss of power has
                    // no flight and comes this way too, as a negative number.
                    if (int missing = onWire(int64_t(player().nFP) - _powerEnd)) addPower(missing);
                    auto& now = store().getLevelInfo(LEVEUP_TYPE_LEVEL);
                    addExp(now.nLevel, now.nValue, now.nMax);
                  })}),
             late);
}

/// What comes rises into its icon, what goes sinks out of it. What follows closely would cover it, and joins it.
void TopBar::floatChange(Counter& counter, int change) {
  // This must stay shorter than resBar_move_time: the label removes itself then, while last.text
  // still points to it.
  constexpr double close = .55;  // seconds
  auto words = [](int change) { return (change > 0 ? "+" : "") + utils::toDiamondChar(change); };
  auto& last = counter.last;
  double now = gameClock().seconds();
  // +100 and +50 within .3 seconds become one +150, but a loss never joins a gain. The time counts
  // from when the label was made and joining does not renew it, so a steady stream gets a new
  // label about every .55 seconds.
  if (last.text && now - last.since < close && (change > 0) == (last.change > 0)) {
    addTo(last.change, change);
    return last.text->setText(words(last.change));
  }
  auto style = themeText("label");
  style.size = uiConfig::fontSize;
  style.color = change > 0 ? uiConfig::fontColorPlus : uiConfig::fontColorSub;
  auto& text = poolManager->label(_changes, words(change), style);
  last = {&text, now, change};
  text.anchor = {.5f, .5f};
  Vec2 icon = place(counter.kind), below{0, uiConfig::resBar_move_distance};
  // A gain starts below and ends on the icon; a loss starts on it and ends below.
  text.pos = change > 0 ? icon + below : icon;
  float wait = uiConfig::resBar_alpha_wait_time, all = uiConfig::resBar_move_time;
  // The fade takes what is left after the wait, so it ends together with the move: with 1 second
  // in all and a wait of .4 it lasts .6.
  text.run(seq({together({moveBy(all, change > 0 ? below * -1.f : below), seq({delay(wait), fadeOut(all - wait)})}),
                removeSelf()}));
}

void TopBar::fly(Vec2 from, int kind, int count) {
  // Rounded up: at 100 for each icon, 250 make 3 and 1 makes 1, while 0 makes none. Large counts
  // stop at max_greed_anim.
  int icons = std::min((count + uiConfig::per_greed_count - 1) / uiConfig::per_greed_count, uiConfig::max_greed_anim);
  Vec2 to = place(kind);
  for (int i = 0; i < icons; i++) {
    auto& icon = poolManager->figure(_icons, uiConfig::res_anim_name, uiConfig::res_play_anim_name[kind]);
    icon.pos = from;
    icon.visible = false;
    // Even and odd icons bend to different sides, which spreads the swarm.
    auto way = utils::computeRes(from, to, i % 2 == 0);
    // Each icon waits unseen for its turn. The :: is needed, since a plain show would mean the
    // member that writes a counter.
    icon.run(seq({delay(float(i) * uiConfig::res_delay_time), ::show(),
                  ease(Ease::circInOut, bezierBy(uiConfig::berizer_time, way.c1, way.c2, way.end)), call([&icon, kind] {
                    icon.remove();
                    utils::pulseCounter(kind);
                  })}));
  }
}

/// Sparks carry it to the bar.
void TopBar::flyGain(const Gain& gain) {
  bool isPower = gain.type == Gain::Type::power;
  auto& sparks = poolManager->sparks(_sparks, gain.res, gain.pos);
  sparks.free = true;  // they leave a trail
  // The gain is copied, because the event's list need not live until the sparks arrive. The
  // numbers change on arrival, not when the event comes.
  sparks.run(seq({moveTo(uiConfig::powerMoveTime, place(isPower ? power : exp)), call([this, &sparks, gain, isPower] {
                    // No new sparks are made from here; the second that follows lets the last ones
                    // burn out before the node goes.
                    sparks.stopEmission();
                    if (isPower) {
                      audio::playSound("sound/city_pow_expup_changenum.wav");
                      addPower(gain.num);
                    } else {
                      bounceHead();
                      addExp(gain.expLv, gain.expNow, gain.expMax);
                    }
                  }),
                  delay(1), removeSelf()}));
}

void TopBar::bounceHead() {
  auto& head = utils::find(_panel, "Panel_head/Image_head");
  head.stopActions();
  head.run(beats(uiConfig::expScaleArray));
}

/// A gain that comes while an earlier one still counts joins it.
void TopBar::addPower(int gain) {
  auto& icon = utils::find(_panel, "Image_power");
  icon.stopActions();
  icon.run(beats(uiConfig::powerScaleArray));
  addTo(_powerEnd, gain);
  // The setting is a rate: 2 gives half a second. Counting starts from what is shown: if 300 has
  // become the goal while the number stands at 250, a further 100 counts from 250 to 400.
  float seconds = 1 / uiConfig::powerupdateNumTime, from = _power;
  auto& number = utils::find<Text>(_panel, "power_num");
  number.stopActions();
  auto [grows, most] = uiConfig::powerNumStartScale;
  // It grows as far as its box allows: 120 wide with a text of 100 gives 1.2, unless most is less.
  // It never shrinks, and an empty text does not divide by zero.
  float big = std::clamp(number.size.x / std::max(1.f, number.measured().x), 1.f, most);  // resources stand beside it
  number.run(seq({scaleTo(grows, big), eachFrame([=, this, &number, time = 0.f](float dt) mutable {
                    time = std::min(time + dt, seconds);
                    _power = from + (float(_powerEnd) - from) * time / seconds;
                    // The last step writes the integer itself, since a float cannot hold every
                    // large number exactly.
                    number.setText(utils::toDiamondChar(time < seconds ? std::lround(_power) : _powerEnd));
                    return time < seconds;
                  }),
                  scaleTo(uiConfig::powerNumEndScaleTime, 1)}));
}

void TopBar::showExp(float share) {
  utils::find<Bar>(_panel, "Image_expbg/Image_expbar_bg/Image_expbar").percent = 100 * share;
}

/// Once to the end for each level gained, and then to where it stands.
void TopBar::addExp(int level, int value, int most) {
  // What is already counted, or older, is dropped. So a flight, a task and catchUp() can all
  // report the same state, in any order, and the bar runs once and never back.
  if (level < _level || (level == _level && value <= _exp)) return;
  auto& bar = utils::find<Bar>(_panel, "Image_expbg/Image_expbar_bg/Image_expbar");
  int before = std::exchange(_level, level), gained = level - before;
  // From level 5 at .6 to level 7 at .2, gained is 2 and the way goes from .6 to 2.2. At 1.5 one
  // level has passed: the bar stands at half and the text says 6.
  float from = bar.percent / 100, to = float(gained) + share(value, most);
  _exp = value;
  auto& place = utils::find(_panel, "Image_expbg");
  place.stopActions();
  place.run(eachFrame([=, this, time = 0.f](float dt) mutable {
    time = std::min(time + dt, uiConfig::exp_bar_anim_time);
    float at = from + (to - from) * time / uiConfig::exp_bar_anim_time;
    // A full bar makes the way end at gained + 1. Without the limit it would then jump to empty
    // and show a level too many.
    int passed = std::min(int(at), gained);  // at the last level the bar stays full
    showExp(at - float(passed));
    utils::find<Text>(_panel, "Image_lvbg/Text_lv").setText(std::to_string(before + passed));
    return time < uiConfig::exp_bar_anim_time;
  }));
}
