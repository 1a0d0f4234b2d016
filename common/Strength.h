#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <map>

/// How many of each row of ship_ship. Traps stand there too.
using Ships = std::map<int, int>;

/// How strong fleets are. On the star map it decides who wins.
namespace fleets {

int64_t count(const Ships&);
/// As players read it.
int64_t power(const Ships&);

/// Who is sent to fight out of those at home unless the player chooses himself: the best types, and as many ships as
/// there is room for. Of too many kinds those stay that count least.
Ships best(const Ships& home, int64_t room, size_t kinds);

/// Thousandths by which ships fight better, by their job; 5 to 8 are traps.
using Bonuses = std::array<int64_t, 9>;
enum class Against { Aliens, Base, Point, Attackers };
Bonuses bonuses(Against, const std::function<int64_t(int)>& sumOf /*an effect*/);

/// One number decides a fight on the star map: strength, counted in aliens of its lowest kind.
double strength(const Ships&, const Bonuses&, const Ships& against);
Ships aliens(int row);                                       // of map_monster_map_monster
constexpr int alienRow(int level) { return 10000 + level; }  // of those on the star map

}  // namespace fleets
