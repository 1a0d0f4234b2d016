"""Writes building_data_building_data: what each level of each building costs, takes, needs and gives.

Every building follows the curve of the Crystal Mine, with factors of its own. The rules behind the numbers:
- The last 300 seconds of an upgrade are free: mines and the Command Center show it. All else has its first three levels in seconds.
- No building outgrows the Command Center, and that needs one of the others at its own last level: see NEEDS and CENTER_NEEDS.
- Gas is paid from level 11 and antimatter from level 16, one level after a base can have them.
"""
from mines import ANTIMATTER, GAS, income
from names import BUILDINGS, DOCKS, TIERS
from table import neat, read, write

LEVELS = range(1, 31)
CENTER = "Command Center"
FIRST = "Crystal Mine", "Solar Plant"
MINES = *FIRST, "Gas Refinery", "Antimatter Collector"
STANDS = 80                                                          # Power for each that stands, as the first levels of the campaign ask for it

# The Crystal Mine up to level 14. From there its time and its cost grow ever more slowly, its power gain by a fifth a level.
TIME = [2, 300, 325, 450, 960, 1240, 1620, 2600, 4160, 5400, 6480, 7780, 9340, 11200]
COST = [100, 280, 400, 580, 940, 1700, 3200, 6400, 12800, 26000, 52000, 102000, 196000, 360000]
POWER = [2, 4, 10, 20, 38, 68, 116, 180, 254, 344, 448, 576, 730, 922]
# Crystal Mines and Solar Plants are cheap, and pay for the rest. All else costs more on the first levels: resources shall matter
# from the first hour on, not from the tenth level on.
PRICE = [100, 1000, 3000, 9500, 19000, 27000, 36000, 45000, 56000, 78000, 120000, 190000, 290000, 420000]
# And its time grows evenly, from minutes to hours: nobody comes to a wall on the first evening. So does that of Solar Plants.
SOON = [2, 300, 325, 450, 750, 960, 1200, 1500, 1900, 2400, 3100, 4300, 6300, 9000, 12600, 17500]
AT_ONCE, FREE = [2, 10, 20], 300
# The Command Center takes a night from the end of the first evening on: whoever leaves has something for the robots to do.
NIGHT = {8: 1.5, 9: 2.5, 10: 3, 11: 2.7, 12: 2.2, 13: 1.8, 14: 1.4}
for level in LEVELS[14:]:
    TIME.append(neat(TIME[-1] * (1 + 0.3 * 0.96 ** (level - 15)), 3))
    COST.append(neat(COST[-1] * (1 + 0.25 * 0.85 ** (level - 14)), 3))  # paid with one resource alone
    PRICE.append(neat(PRICE[-1] * (1 + 0.21 * 0.93 ** (level - 15)), 3))
    POWER.append(POWER[-1] + round((POWER[-1] - POWER[-2]) * 1.2))


def march(level): return neat(1000 * 100 ** ((level - 1) / 29))
def between(first, last): return lambda level: round(first + (last - first) * (level - 1) / 29)
def growing(first, last): return lambda level: neat(first * (last / first) ** ((level - 1) / 29))
def supply(level): return neat(6 * income(level + 3))
def depot(level): return neat(24 * income(level) * (1 + 4 * (level - 1) / 29), 3)
def material(level): return 0 if level < 11 else round(5 * (level - 10) ** 1.2)


# What a level unlocks: a ship class's tiers at its dock, and the traps, four kinds of four tiers.
SHIPS = {int(key): row["ship_name"] for key, row in read("ship_ship").items()}


def ship(tier, job): return 90000001 + 10 * (tier - 1) + job - 1


UNLOCKS = {dock: {level: ship(tier, job) for level, tier in TIERS.items()} for job, dock in enumerate(DOCKS, 1)}
UNLOCKS["Defense Center"] = {min(30, 1 + 2 * i): ship(1 + i // 4, 5 + i % 4) for i in range(16)}
RADAR = {
    1: "Warns you of fleets on their way to your Base.",
    2: "Scouts report the resources they see.",
    3: "Tells who attacks you, and from where.",
    4: "Scouts count the defending fleets.",
    9: "Scouts report the durability of a Base.",
    12: "Tells how many ships are coming.",
    18: "Tells what kinds of ships are coming.",
    21: "Scouts count the reinforcements.",
    25: "Scouts report the defense facilities.",
    30: "Sees through disguised fleets.",
}

# type: cost, time and power against the Crystal Mine; the crystal share of what is paid; then building_para1 and so on
PLAIN = {
    "Crystal Mine": (1, 1, 1, 0, income, lambda level: 10 * income(level)),
    "Solar Plant": (1, 1, 1, 1, income, lambda level: 10 * income(level)),
    "Gas Refinery": (1.5, 1.3, 1.2, 0.5, lambda level: income(level) // GAS, lambda level: 10 * (income(level) // GAS)),
    "Antimatter Collector": (2, 1.4, 1.4, 0.5, lambda level: income(level) // ANTIMATTER, lambda level: 10 * (income(level) // ANTIMATTER)),
    "Repair Station": (0.8, 1.2, 1, 0.5, lambda level: neat(march(level) / 10)),
    # How far gathering stays below the full speed of 54000 an hour, of crystal and of electricity.
    "Command Center": (2.8, 2.5, 4, 0.5, *[lambda level: 1200 * (30 - level)] * 2),
    "Depot": (1.2, 1.4, 1, 0.6, depot, depot, lambda level: neat(depot(level) / GAS, 3), lambda level: neat(depot(level) / ANTIMATTER, 3)),
    "Interceptor Dock": (1.4, 1.8, 2, 0.4),
    "Frigate Dock": (1.5, 1.8, 2, 0.6),
    "Cruiser Dock": (1.6, 1.9, 2.2, 0.4),
    "Destroyer Dock": (1.8, 2, 2.4, 0.6),
    "Supply Depot": (1.5, 2.5, 2, 0.5, march),
    "Radar Station": (0.9, 1.4, 1.2, 0.3),
    "Defense Turret": (1.2, 1.6, 2.5, 0.7, growing(200, 40000), between(10, 300), lambda level: material(level)),
    "Market": (1, 1.4, 1, 0.5, growing(5000, 2000000), between(300, 40)),
    "Hall of War": (1.5, 1.8, 2, 0.5, lambda level: 3 * march(level), lambda level: 3 * material(level)),
    "Embassy": (1, 1.4, 1, 0.5, between(5, 30), between(60, 350), lambda level: 2 * march(level)),
    "Defense Center": (1.2, 1.6, 1.5, 0.7),
    "Academy": (2, 2.2, 2.5, 0.5),
    "Energy Shield": (1.5, 2.5, 2.5, 0.8, growing(1000, 100000), growing(200, 20000)),
    "Airdrop Platform": (0.8, 1.4, 1, 0.5, supply, supply, lambda level: neat(supply(level) / GAS),
                         lambda level: neat(supply(level) / ANTIMATTER),
                         lambda level: 0, lambda level: 3 + (level - 1) // 3),
    "Dock Add-on": (0.7, 1.4, 0.8, 0.5, growing(20, 2500), between(10, 300)),
}
# A building needs another one at the same level, and all of those lead to the Command Center.
NEEDS = {
    "Crystal Mine": "Solar Plant", "Gas Refinery": "Crystal Mine", "Antimatter Collector": "Gas Refinery",
    "Frigate Dock": "Supply Depot", "Cruiser Dock": "Supply Depot", "Destroyer Dock": "Supply Depot",
    "Defense Turret": "Energy Shield", "Market": "Depot", "Hall of War": "Embassy", "Defense Center": "Energy Shield",
    "Airdrop Platform": "Depot", "Dock Add-on": "Interceptor Dock"}
# The Command Center needs one of two buildings at its own present level, in turn, so each has to grow twice then: a few long steps
# to a level, and whoever has a robot free chooses what else to build. Neither has other work, which would be in the way.
FIRST_NEEDS = {2: "Interceptor Dock", 3: "Supply Depot", 4: "Radar Station"}
CENTER_NEEDS = "Supply Depot", "Energy Shield"


def needs(kind, level):
    """The building that has to stand first, and its level."""
    if kind == CENTER and level == 1: return None, -1
    if kind == CENTER: return FIRST_NEEDS.get(level, CENTER_NEEDS[level % 2]), level - 1
    if kind == "Crystal Mine" and level < 4: return CENTER, level    # the first mine comes before the first Solar Plant
    return NEEDS.get(kind, CENTER), level


rows = []
for kind, (cost, time, power, crystal, *values) in PLAIN.items():
    for level in LEVELS:
        grown = min(1, (level - 1) / 9)                 # the factors set in by and by, so that a new base is quick to build
        prices = COST if kind in FIRST else PRICE
        times = TIME if kind == "Crystal Mine" else SOON + TIME[len(SOON):]
        if kind not in MINES and kind != CENTER:
            times = AT_ONCE + times[len(AT_ONCE):]
        price, seconds = prices[level - 1] * (1 + (cost - 1) * grown), times[level - 1] * (1 + (time - 1) * grown)
        if level < 4 and kind != "Crystal Mine": seconds = min(seconds, FREE)
        if kind == CENTER: seconds *= NIGHT.get(level, 1)
        gas, antimatter = (0.15 * (level > 10), 0.1 * (level > 15)) if kind not in FIRST else (0, 0)
        plain = price * (1 - gas - antimatter)
        unlocks = UNLOCKS.get(kind, {}).get(level, 0)
        cells = [value(level) for value in values] or [unlocks or int(kind == "Radar Station" and level in RADAR)]
        text = SHIPS.get(unlocks, "") if kind in UNLOCKS else RADAR.get(level, "") if kind == "Radar Station" else "-1"
        before, beforeLevel = needs(kind, level)
        rows.append([
            BUILDINGS[kind] * 1000 + level, level, BUILDINGS[kind], neat(seconds, 3),
            neat(plain * crystal, 3), neat(plain * (1 - crystal), 3), neat(price * gas / GAS), neat(price * antimatter / ANTIMATTER),
            *cells, *[0] * (6 - len(cells)), 4 * level * level - 4 if level > 2 else (50, 16)[level - 1],
            round(POWER[level - 1] * (1 + (power - 1) * grown)) + (0 if kind in MINES else STANDS), BUILDINGS.get(before, -1), beforeLevel,
            text])
write("building_data_building_data", """id:int building_lv:int building_type:int building_time:int build_crystalcost:int build_elecost:int
    build_gascost:int build_anticost:int building_para1:int building_para2:int building_para3:int building_para4:int building_para5:int
    building_para6:int building_exp:int building_power:int upgrade_requestbuilding:int upgrade_requestbuildinglv:int
    building_des1:text""", rows)
