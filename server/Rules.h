#pragma once
#include "server/World.h"

/// What a feature brings: one file in server/rules/ with
///   static const Rules wall{
///     begins([](Player& player) { … }),                                       // what a new player has of it
///     answers([](Player& player, const CSRepairWallDefenceReq& request) { … return Fine; }),
///     ends(Fire, [](Player& player, const Countdown& fire) { … }),            // a countdown has run out
///   };
class RuleBook {
public:
  using Answer = std::function<Refusal(Player&, const void*)>;
  std::map<int, Answer> answers;                      // by command number
  std::map<int, std::function<void(Player&, Countdown)>> ends;   // by kind
  std::vector<std::function<void(Player&)>> begins, entered, derived;
  std::vector<std::function<void(Player&, SCUserData&)>> shown;
  static RuleBook& all();
};

struct Rules {
  Rules(std::initializer_list<std::function<void(RuleBook&)>> list) {
    for (auto& rule : list) rule(RuleBook::all());
  }
};

template <class R> auto answers(Refusal (*run)(Player&, const R&)) {
  return [run](RuleBook& book) { book.answers[R::method] = [run](Player& player, const void* r) { return run(player, *static_cast<const R*>(r)); }; };
}
template <class F> auto answers(F run) { return answers(+run); }
inline auto ends(CountdownKind kind, void (*run)(Player&, Countdown)) {
  return [=](RuleBook& book) { book.ends[kind] = run; };
}
/// A new player, before anything else is derived.
inline auto begins(void (*run)(Player&)) {
  return [=](RuleBook& book) { book.begins.push_back(run); };
}
/// The client has the snapshot: what it never asks for is sent now.
inline auto entered(void (*run)(Player&)) {
  return [=](RuleBook& book) { book.entered.push_back(run); };
}
/// After each turn: what follows from the rest of the state.
inline auto derives(void (*run)(Player&)) {
  return [=](RuleBook& book) { book.derived.push_back(run); };
}
/// What the snapshot tells in seconds from now.
inline auto shows(void (*run)(Player&, SCUserData&)) {
  return [=](RuleBook& book) { book.shown.push_back(run); };
}
