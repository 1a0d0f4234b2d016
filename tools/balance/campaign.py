"""chapter_Sheet1, dungeon_dungeon and drop_data: the campaign, its enemies and its loot.

The size of an enemy fleet follows from the fleet that should just beat it; the first five levels are fixed. The game's own
rules find it, so `levels` must be built (`ninja -C build/dev levels`). Run alone, that program plays all levels and says
whether they are as they should be.
`LogicDropID` names the loot of a level in drop_data. A drop list with weights gives one of its entries, one without weights
gives all of them.
"""
import random
import subprocess
import sys

import mines
from campaign_text import ADVICE, CHAPTERS
from table import ROOT, along, neat, read, write

# What flies in slots 1 to 6 (1 interceptor, 2 frigate, 3 cruiser, 4 destroyer, - nothing). Before each planet come scouts, a
# larger fleet, and guards. Each kind takes its formations in turn.
SCOUTS = ("11-11-", "2-2-1-", "-3131-", "22--1-", "1-414-", "-11333", "4-1-1-", "212---", "3-31-1", "-2-222", "11-4-1")
GUARDS = ("212343", "121343", "322223", "414414", "133231", "242424", "313443", "123412", "444333", "141414", "234432")
PLANETS = ("242343", "232323", "414343", "131343", "324143", "434343", "313343")
# Levels whose text tells how the enemy stands
ROWS, WALL, FILE, GIANT, HULKS = "222111", "222222", "1--1--", "3--3--", "444---"
SHAPES = {
    6: "121212", 14: ROWS, 22: GIANT, 30: WALL,
    38: "222333", 42: GIANT, 44: "222333", 46: "1-11-1", 50: ROWS, 52: HULKS, 54: "3--4--", 58: HULKS, 62: "1-11-1", 66: "3--4--",
    68: "-3--3-", 70: ROWS, 74: GIANT, 78: "1-11-1", 82: HULKS, 84: WALL, 86: "--1--1", 88: HULKS, 90: WALL, 92: "3--4--",
    94: "3--3--", 98: WALL, 100: HULKS, 102: GIANT, 106: FILE, 110: HULKS, 112: "111111", 114: ROWS, 118: "-1--1-", 122: FILE,
    126: HULKS, 130: WALL, 134: "1-11-1", 136: "222333", 138: ROWS, 142: "3--4--", 146: FILE, 150: GIANT, 154: "222333",
    158: "3--4--", 162: WALL, 166: HULKS, 170: "--1--1", 174: WALL, 176: "111111", 178: "3--3--", 182: GIANT, 186: HULKS,
    188: "222333", 190: "343434"}
FLAGSHIPS = {7: "11-241"}                                            # levels that are called after one ship
FIRST = {  # types, count of each, crystal, electricity
    1: ((1001, 1001, 1001, 1001, 1001, 1001), 55, 400, 600), 2: ((1001, 1001, 1001, 2001, -1, 2001), 40, 580, 580),
    3: ((1001, 2001, 1001, 3001, 2001, 3001), 55, 400, 930), 4: ((2001, 1001, 2001, 4001, 3001, 4001), 75, 750, 1200),
    5: ((2001, 1001, 2001, 4001, 3001, 4001), 70, 670, 1000)}
WAY = (100, 550, 200, 450, 90)                                       # where the first levels stand
SECOND_LOOT = (11501, 11501, 12101, 12201, 12501, 11502, 12401, 12113, 12301, 11502, 12102, 12202, 12502, 11503, 12402, 12103)
SCENES = ("metal_border", "asteroid__border", "steel_border")


def secondLoot(chapter, place):
    """What the nebula before, this one and the next are known for, in turn."""
    return SECOND_LOOT[min(max(chapter - 2 + place % 3, 0), len(SECOND_LOOT) - 1)]


def baseLevel(id):
    """The level of the base at which a player should reach a campaign level."""
    number = (int(id) // 100 % 100 - 1) * 12 + int(id) % 100
    return 1 + 29 * (number / 192) ** .8


def strength(number):
    """The level of the enemy's commander, and of his ships."""
    return 1 if number <= 5 else round(1 + 29 * ((number - 1) / 191) ** 1.15)


def enemy(job, level, series=0):
    """What flies in a slot. The first interceptors are solid, and a battle against many good ones would never end: their swift
    kin stand behind the others."""
    if job == "-":
        return -1
    return int(job) * 1000 + (series or 30 * (job == "1" and level <= 12)) + max(2, level)


# How many ships of tier 4, a quarter of each class, just beat a level. Each planet is the peak of a climb. Scouts are easily beaten;
# the others take most of the fleet that players have by then.
NEEDED = {6: 224, 7: 200, 11: 226, 14: 252, 19: 244, 22: 236, 24: 250, 27: 278, 31: 314, 36: 312, 38: 490, 40: 650, 44: 890, 48: 1240,
          52: 1540, 56: 2200, 60: 2650, 72: 3900, 84: 4900, 96: 6700, 108: 9200, 114: 11500, 120: 16000, 132: 22000, 144: 24500,
          147: 26500, 156: 44000, 168: 53000, 180: 57000, 192: 62000}
# Places that snipers hold: what flies there, and how many in each slot. The first shots decide there, so it matters who fires them:
# those that the place's text asks for win well, and all ships together lose. Whoever comes here has ships of the first tiers; later on
# fleets differ too much for it.
SNIPERS = 100
AMBUSHES = {8: ("223332", 230), 10: ("2--3--", 175), 12: ("221334", 230), 16: ("243321", 205), 18: ("4--3--", 150), 20: ("4-4333", 205),
            26: ("44131-", 180), 28: ("24-341", 178), 32: ("4--3--", 115), 34: ("44-313", 160)}
CLIMB = (.875, 1.05, 1.2, 1.25)                                       # scouts, fleets, guards, planets
INCOME = (.9, 1, 1.1, 1.4)
FAR = {1: (1, 1), 2: (1, .7), 4: (2, 1.5), 7: (4, 2.6)}  # what fights take and bring from a nebula on: few large ones later
# The Power of a Base whose ships just win there. Others win with more, so it says rather too little: a battle that is lost costs little.
POWER = {6: 2120, 11: 2230, 12: 2400, 15: 2650, 19: 3050, 23: 3700, 31: 5300, 35: 5500, 36: 5700, 39: 8400, 44: 13400, 48: 20000,
         52: 26000, 56: 36500, 60: 43000, 64: 53000, 68: 64000, 72: 70000, 76: 73000, 80: 77000, 90: 88000, 96: 112000, 108: 190000,
         120: 240000, 126: 330000, 132: 400000, 144: 480000, 151: 600000, 168: 1050000, 193: 1700000}
SHIPS = {1: 1, 37: 2, 45: 3, 64: 4, 101: 5, 125: 6, 169: 7}          # of this tier players have enough, from a level on


def formation(number):
    kind = (SCOUTS, SCOUTS, GUARDS, PLANETS)[(number - 1) % 4]
    return FLAGSHIPS.get(number) or SHAPES.get(number) or kind[number // 4 % len(kind)]


def ask(what, lines):
    """Lets the game fight: a line of numbers for each question, and a number for each answer."""
    built = list(ROOT.glob("build/*/levels"))
    if not built:
        sys.exit("campaign.py lets the game fight. Build that first: cmake --preset dev && cmake --build --preset dev --target levels")
    program = max(built, key=lambda file: file.stat().st_mtime)
    text = "\n".join(" ".join(map(str, line)) for line in lines)
    answer = subprocess.run([program, what], cwd=ROOT, input=text, capture_output=True, text=True, check=True).stdout
    return [float(number) for number in answer.split()]


def pairs(types, numbers):
    return [number for pair in zip(types, numbers) for number in pair]


def enemies(wanted):
    """Sizes of fleets for pairs of how many ships it should take to beat them, and what flies in their six slots."""
    weights = [[0 if kind == -1 else 2 if boss and slot == 4 else 1 for slot, kind in enumerate(types)]
               for _, types, boss in wanted]
    units = ask("fit", [[ships, *pairs(types, weight)] for (ships, types, _), weight in zip(wanted, weights)])
    return [[neat(unit * part) for part in weight] for unit, weight in zip(units, weights)]


def advice(fights):
    """How the texts of levels end: with ships that win there, and a few more than it takes. At first fleets are mixed in many ways."""
    tiers = {number: max(tier for first, tier in SHIPS.items() if first <= number)
             for number in fights if number not in FIRST and number not in AMBUSHES}
    answers = ask("need", [[tier, *pairs(*fights[number])] for number, tier in tiers.items()])
    names = read("ship_ship")
    for (number, tier), ship, needed in zip(tiers.items(), answers[::2], answers[1::2]):
        ships, more = ("ships", 1.2) if tier == 1 else (f"{names[str(int(ship))]['ship_name']}s or others as good", 1.05)
        yield number, " " + ADVICE[number % len(ADVICE)].format(f"{neat(more * needed):,} {ships}")


def called(number):
    """What players read as "Power needed", and compare with the Power that their Base shows."""
    return 100 + 500 * (number - 1) if number in FIRST else neat(along(POWER, number), 3)


if __name__ == "__main__":
    write("chapter_Sheet1", "id:int Des:text UI_icon:text Story:text",
          [[n, name, f"xg_galaxy{(n - 1) % 8 + 1:02}", story] for n, (name, _, story, _) in enumerate(CHAPTERS, 1)])

    fleets = {}
    for number in range(1, 193):
        chapter, place = (number - 1) // 12 + 1, (number - 1) % 12 + 1
        boss = place % 4 == 0
        if number not in FIRST:
            needed = along(NEEDED, number) * CLIMB[(number - 1) % 4]
            flies, series = (AMBUSHES[number][0], SNIPERS) if number in AMBUSHES else (formation(number), 0)
            types = [enemy(job, strength(number), series) for job in flies]
            fleets[number] = (needed, types, (boss or number in FLAGSHIPS) and not series)
    fights = {number: (types, [count] * 6) for number, (types, count, _, _) in FIRST.items()}
    for (number, (_, types, _)), sizes in zip(fleets.items(), enemies(list(fleets.values()))):
        fights[number] = types, [size and AMBUSHES[number][1] for size in sizes] if number in AMBUSHES else sizes

    endings = dict(advice(fights))

    levels, drops = [], []
    for chapter, (_, band, _, texts) in enumerate(CHAPTERS, 1):
        chance = random.Random(chapter)
        for place, (title, text) in enumerate(texts, 1):
            number = (chapter - 1) * 12 + place
            id = 110000 + chapter * 100 + place
            boss = place % 4 == 0
            takes, brings = FAR[max(first for first in FAR if first <= chapter)]
            base = baseLevel(id)
            types, counts = fights[number]
            if number in FIRST:
                crystal, electricity = FIRST[number][2:]
            else:
                income = brings * mines.income(base) * (1.5 + 30 * (number / 192) ** 1.15) * INCOME[(number - 1) % 4]
                share = (.5, .4, .55, .45, .35)[number % 5]
                crystal, electricity = neat(income * share), neat(income * (1 - share))
            gas = neat((crystal + electricity) / 12) if base >= 10 else 0
            antimatter = neat((crystal + electricity) / 48) if base >= 15 else 0
            if number <= len(WAY):
                x = WAY[number - 1]
            else:
                left = (place + chapter) % 2 == 0
                x = 10 * (chance.randint(9, 22) if left else chance.randint(42, 55))

            crate = 31001 if chapter < 6 else 31002
            if boss and place > 4:
                crate = 31002 if chapter < 6 else 35001
            loot = (4, secondLoot(chapter, place), crate, 5)
            drop = 510000 + id % 10000
            drops.append([drop, loot, (2 + chapter if not boss else 10 + 2 * chapter, 2 if boss else 1, 1, neat(20 * number ** .8)),
                          (1, 1, 1, 1), (40, 25, 15, 20)])
            levels.append([id, title, f"xg_star{(chapter - 1) % 8 + 1:02}{'abc'[place // 4 - 1]}" if boss else "-1", band,
                           strength(number), f"SmallCommand{(place - 1 + 5 * (chapter - 1)) % 19 + 1}#headicon_small", x, *types,
                           *counts, int(boss), (10 if boss else 5) * takes,
                           called(number), -1, id, *loot, drop, crystal,
                           electricity, gas, antimatter, text + endings.get(number, ""), SCENES[(place + chapter - 2) % 3],
                           f"battle_bgm{3 if boss else 1 + (place > 8)}.mp3"])
    write("dungeon_dungeon", "id:int LevelName:text lv_icon:text Moster_name:text Moster_lv:int Monster_icon:text xoffset:int "
          + " ".join(f"Monster_type{n}:int" for n in range(1, 7)) + " " + " ".join(f"Monster_num{n}:int" for n in range(1, 7))
          + " Starshow:int Energy_cost:int level_cp:int NormalMayorExp:int Monster_wave:int DupDrop1:int DupDrop2:int "
          "DupDrop3:int DupDrop4:int LogicDropID:int _drop_crystal:int _drop_elec:int _drop_gas:int _drop_antimatter:int "
          "Des:text Scene_bg:text Bgm_index:text", levels)

    # Supplies, and the crates by their items
    supplies = [[210101, (1, 2, 1, 2), (1680, 2520, 2730, 2730), (1, 1, 1, 1), ()]]
    for n in range(2, 20):
        amount = 1540 + (21580 - 1540) * (n - 1) / 18
        supplies.append([210100 + n, (1, 2, 1, 2), [neat(amount * part, 3) if part < 1 else int(amount) for part in (.6, .8, .9, 1)],
                         (1, 1, 1, 1), ()])
    crates = [
        [310001, (11110, 11210, 12101, 11501, 12113, 13013), (1, 1, 1, 1, 1, 1), (1,) * 6, (30, 30, 20, 5, 10, 5)],
        [310002, (11101, 11201, 12102, 11502, 12103, 13041), (3, 3, 1, 1, 1, 1), (1,) * 6, (30, 30, 20, 5, 10, 5)],
        [350001, (100, 11503, 12103, 13022, 14002, 14001), (50, 1, 1, 1, 1, 1), (1,) * 6, (50, 10, 30, 6, 3, 1)]]
    write("drop_data", "id:int items:ints num:ints freq:ints iDrawQuanzhong:ints", supplies + crates + drops)
