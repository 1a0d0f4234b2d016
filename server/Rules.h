#pragma once
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "server/World.h"

namespace server {

/// All rules of the game, by what calls them.
class RuleBook {
public:
  std::map<int, std::function<Refusal(Player&, const void* request)>> answers;  // by command number
  std::map<int, std::function<void(Player&, Countdown)>> ends;                  // by kind of countdown
  std::map<int, std::function<void(World&, Countdown)>> happens;                // by kind of countdown
  std::vector<std::pair<std::string, std::function<void(Player&)>>> begins;     // by feature
  std::vector<std::pair<std::string, std::function<void(World&)>>> worldBegins;
  std::vector<std::function<void(Player&)>> comes, enters, goes, days, derives;
  std::function<RMap_LoadInfo(const World&, int region)> sees;
  std::vector<std::function<void(const Player&, SCUserData&)>> shows;
  std::vector<std::function<int64_t(const Player&, int)>> effects;
  std::vector<std::function<void(Player&, Deed, int, int64_t)>> deeds;
  static RuleBook& all();
};

int64_t deeds(const Player&, Deed, int what);  // all that a player ever did of it
int64_t deeds(const Player&, Deed);            // whatever it was done to

/// A feature brings one file in server/rules/ with
///   static const Rules wall{
///       answers([](Player& player, const CSWallOutFireReq& request) { … return Fine; }),
///       ends(Fire, [](Player& player, Countdown fire) { … }),
///   };
struct Rules {
  Rules(std::initializer_list<std::function<void(RuleBook&)>> list) {
    for (auto& rule : list) rule(RuleBook::all());
  }
};

template <class R>
auto answer(Refusal (*run)(Player&, const R&)) {
  return [run](RuleBook& book) {
    book.answers[R::method] = [run](Player& player, const void* request) {
      return run(player, *static_cast<const R*>(request));
    };
  };
}
/// A request. Refused, nothing of what the rule has done stays.
template <class F>
auto answers(F run) {
  return answer(+run);
}
/// A countdown has run out. Whoever does not keep it for later stops it.
template <class F>
auto ends(CountdownKind kind, F run) {
  return [=](RuleBook& book) { book.ends[kind] = run; };
}
/// A countdown of the world's own has run out, and is gone.
template <class F>
auto happens(CountdownKind kind, F run) {
  return [=](RuleBook& book) { book.happens[kind] = run; };
}
/// The feature begins for a player: for a new one, whose records are there, or at the next login of one who has played
/// before there was such a feature. Or for the world, once, when `run` takes one. The name is kept in the file.
template <class F>
auto begins(const char* feature, F run) {
  return [=](RuleBook& book) {
    if constexpr (std::invocable<F, World&>) book.worldBegins.emplace_back(feature, run);
    else book.begins.emplace_back(feature, run);
  };
}
/// A client logs in; its snapshot follows.
template <class F>
auto comes(F run) {
  return [=](RuleBook& book) { book.comes.push_back(run); };
}
/// The client has its snapshot. What it never asks for is sent now.
template <class F>
auto enters(F run) {
  return [=](RuleBook& book) { book.enters.push_back(run); };
}
/// The client has gone.
template <class F>
auto goes(F run) {
  return [=](RuleBook& book) { book.goes.push_back(run); };
}
/// A new day.
template <class F>
auto days(F run) {
  return [=](RuleBook& book) { book.days.push_back(run); };
}
/// After every turn that touches the player: what follows from the rest of the state.
template <class F>
auto derives(F run) {
  return [=](RuleBook& book) { book.derives.push_back(run); };
}
/// Puts into the snapshot what it tells in seconds from now.
template <class F>
auto shows(F run) {
  return [=](RuleBook& book) { book.shows.push_back(run); };
}
/// What stands in a region of the star map now. Whoever looks there is told what becomes another (World::look).
template <class F>
auto sees(F run) {
  return [=](RuleBook& book) { book.sees = run; };
}
/// A source of effects: (player, effect) -> how much.
template <class F>
auto effects(F run) {
  return [=](RuleBook& book) { book.effects.push_back(run); };
}
/// Takes note of what players do.
template <class F>
auto counts(F run) {
  return [=](RuleBook& book) { book.deeds.push_back(run); };
}

}  // namespace server
