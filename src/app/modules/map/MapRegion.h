#pragma once
#include <map>
#include <set>

#include "engine/core/Core.h"
#include "gen/protocol/map.h"
#include "src/app/modules/map/MapTile.h"

/// Whose something on the star map is, to the player.
enum class Whose { own, ally, enemy, nobody };

/// What the server has told of the star map around the camera. It listens as long as it lives, also below other
/// screens.
class MapRegion : public Owner {
public:
  MapRegion();

  std::map<int, RMap_Ship> bases;  // by position, as all but the marches
  std::map<int, RMap_Res> points;  // resource points and wormholes
  std::map<int, RMap_Monster> monsters;
  std::map<int, RMap_Line> lines;  // marches, by id
  int version = 0;                 // another one after each change
  std::set<int> staged;  // marches and aliens that only the guided tour shows: the server knows nothing of them

  std::function<void(const RMap_Ship&)> baseLeaves, baseArrives;  // by teleport

  /// Asks for what lies around that tile: once, and again when no answer comes.
  void look(TilePos middle, float dt);
  bool knows(TilePos middle) const;                     // what lies around it
  void clear();                                         // and asks anew
  void lookAgain() { _asked.reset(), _missed = true; }  // something may have been missed

  MapTile at(TilePos) const;                  // what stands on it, if anything
  const RMap_Ship* base(int position) const;  // also one that is just leaving; null: there is none
  bool wasChanged(int position) const { return _changed.contains(position); }  // since it is known
  bool isFree(TilePos tile) const { return at(tile).resType == MapTile::Kind::empty; }
  Whose whose(const RMap_Ship&) const;
  Whose whose(const RMap_Res&) const;  // who gathers there

private:
  enum { all, more, changed, teleported };  // kinds of news
  void loaded(const SCLoadRMapResp&);
  template <class Record>
  void take(std::map<int, Record>& known, const std::vector<Record>& told, int type);
  void deleted(const SCRMapDelete&);
  struct Told {
    RMap_ResDetail detail;
    double time = 0;  // the server's
  };
  std::map<int, Told> _details;
  std::set<int> _changed;
  struct Leaving {
    RMap_Ship base;
    float until = 0;
  };
  std::map<int, Leaving> _leaving;
  std::optional<TilePos> _asked;
  float _pause = 0;  // seconds since then
  float _time = 0;   // that the map has been seen
  bool _answered = false, _missed = false;
};

/// The map shows the player's own star zone, not another one.
bool isOwnZone();
/// What is known of a resource point that told this so many seconds ago.
MapTile::Detail countedOn(const RMap_ResDetail&, double seconds);
