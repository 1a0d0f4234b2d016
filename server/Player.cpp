/*
 * Keeps a player's resources, credits, items, ships and countdowns, and makes the basic changes
 * that rules build on. Gains are cut to what a record can hold, and payments are checked before
 * they are taken. Effects, deeds and what the client is shown run through lists in the RuleBook,
 * so features take part without being named here. Countdowns stay apart from `data` until
 * `snapshot` joins them in a copy.
 */
#include "server/Player.h"

#include "gen/tables/building_data_building_order.h"
#include "server/Rules.h"

namespace server {

// Sums are made in 64 bits and cut here to fit a 32-bit record: 2,147,483,000 + 1,000 stays at
// 2,147,483,647, and what falls below 0 becomes 0.
static int32_t whole(int64_t value) { return int32_t(std::clamp<int64_t>(value, 0, INT32_MAX)); }

int64_t Player::now() const { return world.now(); }

Player::Words& Player::words() const {
  world.hears(*this);
  return _words;
}

const BuildingItem* Player::building(int pos) const {
  auto& all = data.stData.stBuilding.vItem;
  return pos > 0 && pos < int(all.size()) ? &all[pos] : nullptr;
}
BuildingItem* Player::building(int pos) { return const_cast<BuildingItem*>(std::as_const(*this).building(pos)); }

int Player::levelAt(int pos) const {
  auto* here = building(pos);
  return here ? here->nLevel : 0;
}

int Player::stateAt(int pos) const {
  auto* here = building(pos);
  return here ? here->nState : BUILIDSTATE_NULL;
}

int Player::typeAt(int pos) const { return tables::building_data_building_order[pos].building_type; }

int Player::knownLevel(int technology) const {
  auto& all = data.stData.stTech.vTech;
  auto known = std::ranges::find(all, technology, &TechItem::nUnit);
  return known == all.end() ? 0 : known->nLevel;
}

BaseView::Work Player::workOf(int id) const {
  auto* work = countdown(id);
  return work ? Work{id, work->pos, double(work->end() - now())} : Work{id};
}

int64_t Player::has(int resource) const {
  if (resource == GAME_RESOURCE_TYPE_RMB) return data.stData.stBasic.nRMB;
  auto& all = data.stData.stResouce.vRes;
  return resource >= 0 && resource < int(all.size()) ? all[resource].nValue : 0;
}

// The whole price is checked before anything is taken, so a refusal leaves all as it was. A
// negative part is refused, since subtracting it would add.
Refusal Player::pay(const Amounts& price) {
  for (int type = 0; type < int(price.size()); type++) {
    if (price[type] < 0) return OutOfRange;
    if (price[type] > has(type)) return type == GAME_RESOURCE_TYPE_RMB ? NoCredits : NoResources;
  }
  // A resource that the list lacks counts as 0 in `has`, so only a price of 0 gets this far for
  // it, and that is skipped before the list is indexed.
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    if (price[type]) data.stData.stResouce.vRes[type].nValue -= int32_t(price[type]);
  basic().nRMB -= int32_t(price[GAME_RESOURCE_TYPE_RMB]);
  return Fine;
}

Refusal Player::payCredits(int64_t credits) {
  Amounts price{};
  price[GAME_RESOURCE_TYPE_RMB] = credits;
  return pay(price);
}

// Of 500 asked with 300 there, 300 go and 0 are left. Credits in the price are ignored.
void Player::takeWhatIsThere(const Amounts& price) {
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    data.stData.stResouce.vRes[type].nValue -= int32_t(std::min(price[type], has(type)));
}

void Player::gain(int resource, int64_t amount) {
  auto& all = data.stData.stResouce.vRes;
  if (resource == GAME_RESOURCE_TYPE_RMB) basic().nRMB = whole(basic().nRMB + amount);
  else if (resource >= 0 && resource < int(all.size())) all[resource].nValue = whole(all[resource].nValue + amount);
}

ForceUnit& Player::force(int ship) {
  auto& all = data.stData.stForce.vForce;
  auto found = std::ranges::find(all, ship, &ForceUnit::nExlID);
  return found == all.end() ? all.emplace_back(ForceUnit{.nExlID = ship}) : *found;
}

int Player::items(int item) const {
  for (auto& owned : data.stItem.vItems)
    if (owned.nItemID == item) return owned.nCnt;
  return 0;
}

// A count of 0 or less is refused, as a negative one would add items.
Refusal Player::takeItem(int item, int64_t count) {
  if (count <= 0) return OutOfRange;
  auto& all = data.stItem.vItems;
  auto found = std::ranges::find(all, item, &itemData::nItemID);
  if (found == all.end() || found->nCnt < count) return NoItem;
  found->nCnt -= int32_t(count);
  if (!found->nCnt) all.erase(found);
  return Fine;
}

void Player::addItem(int item, int64_t count) {
  auto& all = data.stItem.vItems;
  auto found = std::ranges::find(all, item, &itemData::nItemID);
  if (found == all.end()) found = all.insert(found, {.nItemID = item});
  found->nCnt = whole(found->nCnt + count);
}

// The reference points into a vector: the next `start` or `stop` can make it invalid, while the id
// stays good for a new search.
Countdown& Player::start(CountdownKind kind, int pos, int64_t seconds) {
  return countdowns.emplace_back(
      Countdown{.id = world.newId(), .kind = kind, .pos = pos, .start = now(), .seconds = whole(seconds)});
}

const Countdown* Player::countdown(int id) const {
  auto found = std::ranges::find(countdowns, id, &Countdown::id);
  return found == countdowns.end() ? nullptr : &*found;
}

const Countdown* Player::countdown(CountdownKind kind, int pos) const {
  auto found = std::ranges::find_if(countdowns, [&](auto& c) { return c.kind == kind && c.pos == pos; });
  return found == countdowns.end() ? nullptr : &*found;
}

Countdown* Player::countdown(int id) { return const_cast<Countdown*>(std::as_const(*this).countdown(id)); }
Countdown* Player::countdown(CountdownKind kind, int pos) {
  return const_cast<Countdown*>(std::as_const(*this).countdown(kind, pos));
}

// Moves the start back and keeps the length, but no further than to end now. With start 1000,
// length 600 and now 1200, 300 seconds give a start of 700; 500 would give 500, so it stops at
// 600.
void Player::speedUp(Countdown& countdown, int64_t seconds) {
  countdown.start = std::max(countdown.start - seconds, now() - countdown.seconds);
}

// The limit also keeps the new length within 32 bits.
Refusal Player::prolong(Countdown& countdown, int64_t seconds) {
  constexpr int64_t longest = 10 * 365 * day;
  if (seconds < 0 || countdown.seconds + seconds > longest) return OutOfRange;
  countdown.seconds += int32_t(seconds);
  return Fine;
}

void Player::stop(int id) {
  std::erase_if(countdowns, [&](auto& c) { return c.id == id; });
}

// Sources are added, not multiplied: 50 and 30 make 80.
int64_t Player::effect(int id) const {
  int64_t sum = 0;
  for (auto& source : RuleBook::all().effects) sum += source(*this, id);
  return sum;
}

void Player::did(Deed deed, int what, int64_t count) {
  for (auto& counts : RuleBook::all().deeds) counts(*this, deed, what, count);
}

// Works on a copy, since countdowns pushed into `data` itself would pile up with each call.
SCUserData Player::snapshot() const {
  auto all = data;
  all.stData.stBasic.nTimeStamp = int32_t(now());
  for (auto& show : RuleBook::all().shows) show(*this, all);
  for (auto& countdown : countdowns)
    if (countdown.kind < Hidden) all.stCD.vCDs.push_back(record(countdown, now()));
  return all;
}

}  // namespace server
