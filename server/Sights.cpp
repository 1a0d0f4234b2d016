/*
 * Works out what each viewer of the star map has to hear after a turn. `changes` takes a fresh
 * picture of a region with `see`, and `difference` sets it against the one shown last. The results
 * are merged per viewer and become packets. Only then do the looks of this turn take effect, so a
 * new viewer hears of later changes only.
 */
#include "server/Sights.h"

#include "server/Rules.h"

namespace server {

namespace {

constexpr int64_t pause = 10;  // seconds after which all that is looked at is compared

/// What a client has to hear of a region, or of several.
struct Change {
  SCRMapDelete gone;
  RMap_LoadInfo added, other;
  std::vector<RMap_Ship> landed;
  std::vector<BtResutInfo> fought;

  // Merges the regions of one viewer. Things with a place are simply appended, while lines and
  // fights are checked for duplicates.
  void add(const Change& more) {
    auto append = [](auto& to, auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(gone.vMon, more.gone.vMon), append(landed, more.landed);
    append(added.vMons, more.added.vMons), append(added.vRes, more.added.vRes);
    append(other.vMons, more.other.vMons), append(other.vRes, more.other.vRes), append(other.vShip, more.other.vShip);
    // A line crosses several regions.
    for (auto& line : more.gone.vLine)
      if (std::ranges::find(gone.vLine, line) == gone.vLine.end()) gone.vLine.push_back(line);
    for (auto& fight : more.fought)
      if (std::ranges::find(fought, fight) == fought.end()) fought.push_back(fight);
    for (auto& line : more.added.vLine)
      if (std::ranges::find(added.vLine, line.nID, &RMap_Line::nID) == added.vLine.end()) added.vLine.push_back(line);
  }
};

// Matches entries by the member `id` points to: new ones go to `added`, those with the same id but
// other content to `other`, and missing ones leave their id in `gone`.
template <class R>
void compare(const std::vector<R>& before, const std::vector<R>& after, int32_t R::*id, std::vector<R>& added,
             std::vector<R>& other, std::vector<RMapDeleteChangeItem>& gone) {
  for (auto& is : after) {
    auto was = std::ranges::find(before, is.*id, id);
    if (was == before.end()) added.push_back(is);
    else if (*was != is) other.push_back(is);
  }
  for (auto& was : before)
    if (std::ranges::find(after, was.*id, id) == after.end()) gone.push_back({was.*id});
}

Change difference(const RMap_LoadInfo& before, const RMap_LoadInfo& after) {
  Change all;
  compare(before.vMons, after.vMons, &RMap_Monster::nPos, all.added.vMons, all.other.vMons, all.gone.vMon);
  compare(before.vRes, after.vRes, &RMap_Res::nPos, all.added.vRes, all.other.vRes, all.gone.vMon);
  // New bases go to `landed`, not `added`, because they are sent with a data type of their own.
  // Monsters, resources and bases share `gone.vMon`, all being known by `nPos`.
  compare(before.vShip, after.vShip, &RMap_Ship::nPos, all.landed, all.other.vShip, all.gone.vMon);
  std::vector<RMap_Line> turned;
  compare(before.vLine, after.vLine, &RMap_Line::nID, all.added.vLine, turned, all.gone.vLine);
  for (auto& line : turned) {
    // A turned line was in `before` too, so the search finds it. Only the step from no result to a
    // first one counts as a fight.
    bool fought = std::ranges::find(before.vLine, line.nID, &RMap_Line::nID)->vResult.empty() && !line.vResult.empty();
    if (fought) all.fought.push_back(line.vResult[0]);  // the client shows it, and turns the line then
    else all.gone.vLine.push_back({line.nID}), all.added.vLine.push_back(line);  // it never changes one otherwise
  }
  return all;
}

/// A line's time stands still here: it tells when it began.
RMap_LoadInfo see(const World& world, int region) {
  auto& sees = RuleBook::all().sees;
  auto all = sees ? sees(world, region) : RMap_LoadInfo();
  // Turns seconds elapsed into a start time, or every moving line would differ at each comparison.
  // At 1000 with 40 elapsed it is 960, and at 1010 with 50 still 960; `packets` turns it back.
  for (auto& line : all.vLine) line.nCurTime = int32_t(world.now() - line.nCurTime);
  return all;
}

std::vector<Packet> packets(Change change, int64_t now) {
  enum { Added = 1, Other, Landed };
  std::vector<Packet> all;
  for (auto& line : change.added.vLine) line.nCurTime = int32_t(now - line.nCurTime);
  for (auto& fight : change.fought) all.emplace_back(SCPushBatRelt{.stInfo = std::move(fight)});
  // Must go out before what is added: a line that has changed is in both under the same id, and is
  // deleted and then drawn anew.
  if (change.gone != SCRMapDelete()) all.emplace_back(change.gone);
  if (change.added != RMap_LoadInfo()) all.emplace_back(SCLoadRMapResp{.nDataType = Added, .stInfo = change.added});
  if (change.other != RMap_LoadInfo()) all.emplace_back(SCLoadRMapResp{.nDataType = Other, .stInfo = change.other});
  if (!change.landed.empty()) all.emplace_back(SCLoadRMapResp{.nDataType = Landed, .stInfo = {.vShip = change.landed}});
  return all;
}

}  // namespace

// Regions and their pictures stay, since they change only in `changes`, at the end of a turn.
void Sights::undo() {
  _looks.clear();
  _stirred.clear();
}

std::map<int, std::vector<Packet>> Sights::changes(const World& world) {
  bool all = world.now() >= _all + pause;
  if (all) _all = world.now();
  std::map<int, Change> heard;
  for (auto& [number, region] : _regions) {
    if (!all && !_stirred.contains(number)) continue;
    auto now = see(world, number);
    if (now == region.shown) continue;
    auto change = difference(region.shown, now);
    region.shown = std::move(now);
    // The picture claims status 0 for a base just landed, so that a real status differs at the
    // next comparison and is sent then as `Other`.
    for (auto& base : region.shown.vShip)  // a fire or a shield is shown only when clients hear of the base again
      if (std::ranges::find(change.landed, base.nPos, &RMap_Ship::nPos) != change.landed.end()) base.nStatus = 0;
    for (int viewer : region.viewers) heard[viewer].add(change);
  }
  _stirred.clear();

  // A look replaces all earlier regions of its viewer, and an empty list ends his looking.
  for (auto& [viewer, regions] : std::exchange(_looks, {})) {
    for (auto& [number, region] : _regions) region.viewers.erase(viewer);
    for (int number : regions) {
      // A region already looked at keeps its picture, as its other viewers' next changes are
      // measured against it.
      auto [region, isNew] = _regions.try_emplace(number);
      if (isNew) region->second.shown = see(world, number);
      region->second.viewers.insert(viewer);
    }
    std::erase_if(_regions, [](auto& entry) { return entry.second.viewers.empty(); });
  }

  std::map<int, std::vector<Packet>> told;
  for (auto& [viewer, change] : heard) told[viewer] = packets(std::move(change), world.now());
  return told;
}

}  // namespace server
