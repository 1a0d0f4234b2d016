#pragma once
#include "gen/protocol/map.h"
#include "server/Parameters.h"
#include "server/Sky.h"
#include "server/Strength.h"

namespace server {

/// Anything that flies from one tile of the star map to another, as its line shows it.
struct Flight {
  enum Kind { Fleet, Gatherer, Scout };
  enum Fight { None, Ahead, Lost, Won };
  int id = 0, kind = Fleet, fight = None;
  int from = 0, to = 0;                                              // positions
  int fromKind = RMAP_ITEM_TYPE_Ship, toKind = RMAP_ITEM_TYPE_Ship;  // what stands there
  int64_t begun = 0, ends = 0;                                       // Unix time
  int64_t hurried = 0;                                               // when it last got faster,
  int flown = 0;                                                     // and how much of the way it had done
  bool back = false;
  bool rests = false;  // nothing is to be seen of it
  int rows = 0;        // of ships that the line shows
  void fields(Fields& f) {
    f("id", id), f("kind", kind), f("fight", fight), f("from", from), f("to", to), f("fromKind", fromKind);
    f("toKind", toKind), f("begun", begun), f("ends", ends), f("hurried", hurried), f("flown", flown);
    f("back", back), f("rests", rests), f("rows", rows);
  }

  RMap_Line line(int64_t now) const;
  int done(int64_t now) const;  // hundred-thousandths of the way
  Tile where(int64_t now) const;
  void hurry(int64_t now, int percent);  // of what is still to fly
  bool crosses(int block) const;         // of the star map
};

/// One to three ships for each class of a fleet, behind its lead ship.
int rowsOf(const Ships&);

}  // namespace server
