"""A rough copy of the campaign battle, and the fleet that a player has at a base level: enough to weigh levels.

`python3 tools/balance/battle.py` prints what each campaign level costs a player who arrives on time.
"""
from table import read

ships, monsters, buildings = read("ship_ship"), read("monster_monster"), read("building_data_building_data")
parameters = read("para_client_client")
SHIELD = int(parameters["44"]["Value"]) * int(parameters["45"]["Value"]) / 1e6
FACTORS = [[int(v) / 1000 for v in parameters[str(row)]["Vector"].split(",")] for row in range(46, 50)]
ROWS = ((1, 2, 3), (4, 5, 6))


def stack(job, attack, shield, points, count):
    return {"job": job, "attack": attack, "shield": shield, "points": points, "count": count, "left": points * count}


def marchSize(level):
    low = int(level)
    size = [int(buildings[str(12000 + min(30, n))]["building_para1"]) for n in (low, low + 1)]
    return size[0] + (size[1] - size[0]) * (level - low)


def shipStats(job, level):
    """Attack, shield and points of the ships a dock of this level builds, on their way from one tier to the next."""
    points = []
    for n in range(1, 31):
        id = buildings[str((job + 7) * 1000 + n)]["building_para1"]
        if id != "0":
            ship = ships[id]
            points.append((n, [int(ship[column]) / 1000 for column in ("Atk", "Shield", "Hp")]))
    for (n, a), (m, b) in zip(points, points[1:]):
        if n <= level < m:
            return [x + (y - x) * (level - n) / (m - n) for x, y in zip(a, b)]
    return points[0][1] if level < points[0][0] else points[-1][1]


def playerFleet(level, share=1):
    """Two stacks in front and four behind, of every job that is open."""
    jobs = (1, 2, 1, 2, 1, 2) if level < 5 else (1, 2, 1, 3, 2, 3) if level < 8 else (1, 2, 1, 4, 3, 2)
    count = marchSize(level) * share / 6
    return {slot: stack(job, *shipStats(job, level), count) for slot, job in enumerate(jobs, 1)}


def enemyFleet(types, counts):
    fleet = {}
    for slot, (id, count) in enumerate(zip(types, counts), 1):
        if id != -1:
            row = monsters[str(id)]
            fleet[slot] = stack(int(row["Job"]), *(int(row[c]) / 1000 for c in ("Atk_value", "Pd", "Hp")), count)
    return fleet


def alive(fleet, slots):
    return next((fleet[slot] for slot in slots if slot in fleet and fleet[slot]["left"] > 0), None)


def targets(job, fleet):
    if job == 1:                                                   # one in each column
        found = [alive(fleet, column) for column in ((1, 4), (2, 5), (3, 6))]
    elif job == 2:                                                 # one in each row
        found = [alive(fleet, row) for row in ROWS]
    elif job == 3:                                                 # all
        found = [ship if ship["left"] > 0 else None for ship in fleet.values()]
    else:                                                          # the first
        found = [alive(fleet, range(1, 7))]
    return [ship for ship in found if ship]


def fight(own, enemy):
    """The share of the player's ships that is lost, 1 for a defeat."""
    whole = sum(ship["count"] for ship in own.values())
    for _ in range(60):
        for slot in range(1, 7):
            for attackers, defenders in ((own, enemy), (enemy, own)):
                ship = attackers.get(slot)
                if not ship or ship["left"] <= 0:
                    continue
                for target in targets(ship["job"], defenders):
                    hit = ship["attack"] / (1 + SHIELD * target["shield"]) * FACTORS[ship["job"] - 1][target["job"] - 1]
                    target["left"] -= hit * ship["left"] / ship["points"]
        if not alive(enemy, range(1, 7)):
            return 1 - sum(max(0, ship["left"]) / ship["points"] for ship in own.values()) / whole
        if not alive(own, range(1, 7)):
            return 1
    return 1


if __name__ == "__main__":
    from campaign import baseLevel
    for id, row in read("dungeon_dungeon").items():
        types = [int(row[f"Monster_type{n}"]) for n in range(1, 7)]
        counts = [int(row[f"Monster_num{n}"]) for n in range(1, 7)]
        level = baseLevel(id)
        print(id, f"base {level:4.1f}  enemies {sum(counts):6}  losses {fight(playerFleet(level), enemyFleet(types, counts)):.0%}")
