#pragma once
#include "common/Buildings.h"
#include "gen/protocol/player.h"

/// A player's base. The client and the server each answer from their own records; what follows from these is decided
/// here, so that one never sends a player elsewhere than the other expects him.
class BaseView {
public:
  virtual ~BaseView() = default;
  virtual int levelAt(int place) const = 0;          // 0 for what is not built
  virtual int stateAt(int place) const = 0;          // BUILIDSTATE_...
  virtual int knownLevel(int technology) const = 0;  // 0 for what is not known
  virtual const PlayerBasicInfo& basic() const = 0;  // who has the robots
  struct Work {
    int countdown = 0, place = 0;
    double left = 0;  // seconds
  };
  virtual Work workOf(int countdown) const = 0;  // at place 0 when there is none
};

namespace buildings {

// Places of a type. 0: there is none.
int highest(const BaseView&, int type);  // of equal ones the first
int secondHighest(const BaseView&, int type);
int firstVacant(const BaseView&, int type);

int bestLevel(const BaseView&, int type);
/// Whether a building stands that something else needs: its type and level. What needs none has it.
bool stands(const BaseView&, tables::Pair needed);
/// Where one can work now so that the building of a place grows, or comes: there, or at what it waits for.
int firstStep(const BaseView&, int place);
/// While no robot is free, the upgrade that ends first; else no countdown.
BaseView::Work robotsBusyWith(const BaseView&);

}  // namespace buildings
