"""task_task: the quests.

Ids that begin with 1 are the recommended line, in the order of `Propity`: the player sees one at a time, of the next
ones the first that he can go on with. All others are normal quests, shown together. A quest opens when the quests in
`UnlockTask1` and `UnlockTask2` have reached their aims (-1: none); 200LL is the rank of base level LL. 99999 ends the
list: it is never offered.

`Type`, with X and Y:
   1 the best building of type X has level Y       9 Y aliens of level X or above defeated
   2 Y buildings of type X stand                  10 member of an Alliance
   3 Y ships of kind X built                      11 allies helped Y times
   4 Y attacks on bases won                       12 Y donations to the Alliance
   5 Y collected from resource buildings of type X 14 Y gathered on the star map (X 1 crystal, 2 electricity,
   6 the base has level Y                            3 gas, 4 antimatter)
   7 Y attacks on the own base beaten back        15 the second best building of type X has level Y
   8 Y aliens defeated                            16 research unit X has level Y
                                                  20 campaign level X won
                                                  21 most damaged ships repaired
"""
import itertools
import math

from campaign import baseLevel
from campaign_text import CHAPTERS
from commander import experience
from quest_text import (ALIENS, BUILDINGS, CAMPAIGN, COMMAND_CENTER, COMMAND_CENTER_LATER, CRYSTAL_MINE, ERRANDS, FIRST_STEPS,
                        FLEETS, HUNT_WORDS, HUNTS, LADDERS, LANDINGS, MORE, NEW_BUILDINGS, NEW_SHIPS, RANKS, RESEARCH, SCHOOL,
                        SECOND_BEST, SECOND_MINE, SOLAR_PLANT, TRAPS)
from starmap import BANDS
from strength import ALIENS as ALIENS_IN_FLEET, TIERS, opens
from table import neat, read, write

quests = {}
# Crystal for a quest on the first levels: two thirds of what it leads to. Mines, fights and fleets that gather bring the rest.
PAY = [500, 500, 550, 650, 1100, 1800, 2500, 2600, 3300, 4600, 9500, 15000]
levels, SHIPS = read("building_data_building_data"), read("ship_ship")


def march(level): return int(levels[str(12000 + level)]["building_para1"])
def power(ship): return int(SHIPS[str(ship)]["Pow"]) / 1000


def quest(id, title, text, kind, x, y, level, share=1.0, gift=None, priority=5, base=-1, before=-1, credits=0,
          fuel=None, more=1.0):
    """`level` is the base level whose pay it earns, `base` the one that opens it. `fuel` comes in place of Electricity, and there is
    `more` of it and of Crystal."""
    assert id not in quests and len(title) <= 31 and len(text) <= 60, (id, title, text)
    mine = levels[str(1000 + level)]
    tenth = (int(mine["build_crystalcost"]) + int(mine["build_elecost"])) / 10  # of the next mine: that means something at any level
    crystal = 800 if id == 1001 else neat((PAY[level - 1] if level <= len(PAY) else max(1000 * 1.25 ** (level - 1), tenth)) * share * more)
    electricity = neat(crystal * (1.5 if id == 1001 or level > len(PAY) else 1.2))     # a new base has plenty
    if level > 12:                                                   # what is built now costs more Crystal than Electricity
        crystal = electricity
    rewards = [(104, max(10, neat(experience(level) * .02 * share))), (1, crystal), fuel or (2, electricity)]
    if credits:
        rewards.insert(0, (100, credits))
    rewards += [gift] if gift else []
    rewards += [(-1, 0)] * (5 - len(rewards))
    quests[id] = [id, title, 1, 20000 + base if base > 1 else -1, before, priority, text, kind, x, y,
                  *(cell for reward in rewards for cell in reward)]


# The recommended line
step, last, stage = 0, -1, 1
# A quest keeps the number that it has: players are in the middle of some, and done with others.
former = {int(id): row for id, row in read("task_task").items() if id[0] == "1"}
numbers = {tuple(int(row[cell]) for cell in ("Type", "X", "Y")): id for id, row in former.items()}
free = itertools.count(max(numbers.values()) + 1)
hunted = []                                                          # levels of the aliens that the line has asked for
beaten, later = {}, []                                               # so many on the first day, and each one after it
built = {kind: [] for kind, *_ in BUILDINGS}                         # the levels that the line has asked for


def inLine(*words, **more):
    """The next quest of the line."""
    global step
    step += 1
    quest(*words, priority=step, **more)


def another(lines):
    """Not what the quest before says."""
    return lines[(step + 1) % len(lines)]


def recommend(title, text, kind, x, y, gift=None, share=1.0, credits=0, fuel=None):
    global last
    if kind == 9:
        hunted.append(x)
        if stage < 11:
            beaten[x] = y
    id = numbers[kind, x, y] = numbers.get((kind, x, y)) or next(free)
    inLine(id, title, text, kind, x, y, stage, share, gift, before=last, credits=credits, fuel=fuel)
    last = id


def speedUps(kind):
    """Worth a part of the work at this stage: minutes, quarters of an hour, then hours."""
    if stage < 8: return 12001 + 100 * kind, max(2, stage - 1)
    return 12002 + 100 * kind, 2 if stage < 11 else 3 if stage < 13 else 2 if stage < 15 else 1


def fuel(mine, share=1.2):
    """Gas or Antimatter: the next Command Center asks for more than a new mine brings in a day."""
    code, cost = {3: (3, "build_gascost"), 4: (0, "build_anticost")}.get(mine, (None, None))
    return (code, neat(int(levels[str(6000 + min(30, stage + 1))][cost]) * share)) if cost else None


def building(kind, level):
    """Another building, with a new line each time."""
    name, lines = next((name, lines) for other, name, _, lines in BUILDINGS if other == kind)
    title = f"{name} to level {level}"
    recommend(title if len(title) <= 30 else f"{name} to Lv.{level}", lines[len(built[kind]) % len(lines)], 1, kind, level,
              speedUps(2), fuel=fuel(kind))
    built[kind].append(level)


def commandCenter(level):
    needed = levels[str(6000 + level)]
    kind, wanted = int(needed["upgrade_requestbuilding"]), int(needed["upgrade_requestbuildinglv"])
    has = max(built[kind], default=1) if kind in built else wanted   # the best mine has been asked for in any case
    for grown in range(has + 1, wanted + 1) if stage > 11 else [wanted] if wanted > has else []:
        building(kind, grown)
        if stage > 8:
            hunt()
    text = COMMAND_CENTER.get(level) or COMMAND_CENTER_LATER[level % len(COMMAND_CENTER_LATER)]
    recommend(f"Command Center to level {level}", text, 1, 6, level, speedUps(2))


def solarPlant(level):
    recommend(f"Solar Plant to level {level}", SOLAR_PLANT[level % len(SOLAR_PLANT)], 1, 2, level, speedUps(2))


def secondMine(kind, level):
    name = ("Crystal Mine", "Solar Plant", "Gas Refinery")[kind - 1]
    short = kind if kind > 2 or stage < 16 else 3 + level % 2         # later on Gas and Antimatter run out first
    recommend(f"A second {name} to Lv.{level}", another(SECOND_MINE), 15, kind, level, speedUps(2), fuel=fuel(short))


def crystalMine(level):
    if level == 1:
        inLine(1001, "Build a Crystal Mine", CRYSTAL_MINE[1], 2, 1, 1, 1)
    else:
        inLine(1000 + level, f"Upgrade Crystal Mine to level {level}" if level < 10 else f"Crystal Mine to level {level}",
              CRYSTAL_MINE[(level - 2) % 9 + 2], 1, 1, level, level, base=level, more=1.6 if level < 6 else 1,
              before=999 + level if level > 2 else -1, gift=speedUps(2) if level > 6 else None)


for entry in FIRST_STEPS:
    if len(entry) > 2:
        recommend(*entry)
        if entry[2] == 1 and entry[3] in built:
            built[entry[3]].append(entry[4])
        continue
    word, level = entry
    if word == "base":
        stage = level
    {"base": commandCenter, "solar": solarPlant, "mine": crystalMine}[word](level)


def fight(id):
    """A level of the campaign. Each is asked for, so that the way there always leads to the one that is open."""
    chapter, place = id // 100 % 100, id % 100
    nebula, _, _, texts = CHAPTERS[chapter - 1]
    if place % 4:
        planet = texts[(place + 3) // 4 * 4 - 1][0]
        recommend(f"Campaign: {texts[place - 1][0]}", f"{nebula}, level {place}. {CAMPAIGN[place % 4 - 1].format(planet)}", 20, id, 1,
                  (11501, 1), .3)
    else:
        text = LANDINGS.get(id, f"The {('first', 'second', 'last')[place // 4 - 1]} planet of the {nebula}.")
        recommend(f"Land on {texts[place - 1][0]}", text, 20, id, 1, ((11502, 1 + stage // 10), (31002, 1), (35001, 1))[place // 4 - 1], credits=10 * chapter if place > 4 else 0)


def order():
    """What a dock makes at a time."""
    return int(read("para_para")["14"]["Value"]) + addOns * int(levels["27001"]["building_para1"])


def ships(dock):
    """As many of a dock's best as keep up with the campaign. On the first day, when an order lasts an hour: one full one, or more."""
    tier = max(tier for opens, tier in TIERS.items() if opens <= max(built[dock]))
    ship = 90000001 + 10 * (tier - 1) + dock - 8
    more = neat(march(stage) / (12 if stage < 8 else 8))
    if stage < 11:
        more = int(order() * (1 if stage < 8 else 2.5))
    row, fleet[ship] = SHIPS[str(ship)], fleet.get(ship, 0) + more
    hours = more * int(row["building_time"]) / 3600
    recommend(f"Build {fleet[ship]:,} {row['ship_name']}s", another(NEW_SHIPS), 3, ship, fleet[ship],
              (12202, 2) if stage < 11 else (12502, max(1 + stage // 6, round(1.3 * hours))))  # at first buildings hold up more


def traps():
    """A twelfth of what finds room: there must be some left, also for whoever has built others."""
    kinds = [int(levels[str(19000 + level)]["building_para1"]) for level in range(1, max(built[19], default=1) + 1)]
    trap = max(kinds)                                                # the newest
    more = neat(int(levels[str(22000 + built[22][-1])]["building_para2"]) / 12, 1)
    fleet[trap] = fleet.get(trap, 0) + more
    recommend(f"Build {fleet[trap]:,} {SHIPS[str(trap)]['ship_name']}s", another(TRAPS), 3, trap, fleet[trap],
              (12601, max(2, round(more * int(SHIPS[str(trap)]["building_time"]) / 300))))


def lesson():
    """What the Academy can teach next, and the speed-ups for the lesson after it."""
    if not school or int(studies[str(school[0][0] * 100 + 1)]["DependLvevl"]) > max(built[20], default=1):
        return
    unit, text = school.pop(0)
    seconds = int(studies[str(school[0][0] * 100 + 1)]["Time"]) if school else 0
    recommend(f"Research {read('technology_index')[str(unit)]['Name']}", text, 16, unit, 1, (12402, max(1, math.ceil(seconds / 3600))))


def newBuilding(kind, title, text, count=1):
    global addOns
    addOns = count if kind == 27 else addOns
    recommend(title, text, 2, kind, count, (12201, 2) if stage < 8 else (12202, 1))


def errand(*entry):
    """A quest as it stands in the list, for a small pay."""
    recommend(*entry, .3)


def ours():
    """Strength of the best fleet out of what the line has asked for."""
    room, all = march(max(built[12], default=1)), 0
    for ship in sorted((ship for ship in fleet if ship % 10 < 5), key=power, reverse=True):
        count = min(room, fleet[ship])
        room -= count
        all += count * power(ship) ** 2
    return all


def hunt():
    """Aliens that hardly scratch this fleet, or some that are weaker: those that were left alone for the longest time. On the first day
    people play on and wait for each flight: there it is one at a time, and one for several quests."""
    times, more = (3, 1) if stage < 11 else (4, 2)
    known = max([*hunted, 9])                                        # beyond level 10 each comes after the one before was beaten
    strongest = max(level for level, count in enumerate(ALIENS_IN_FLEET[:known + 1], 1) if times * count <= ours() or level == 1)
    last = {level: place for place, level in enumerate(hunted)}
    alien = min(range(strongest, max(1, strongest - 3), -1), key=lambda level: last.get(level, -1))
    if stage > 10:
        later.extend([alien] * more)
    # The stronger ones count as well.
    count = max(beaten.get(level, 0) for level in range(alien, 31)) + (sum(level >= alien for level in later) or more)
    name, word = BANDS[alien - 1][0].removeprefix("The "), HUNT_WORDS[hunted.count(alien) % len(HUNT_WORDS)]
    recommend(f"{word} the {name}", f"{count} fleet{'s' * (count > 1)} of level {alien} or above. {another(HUNTS)}", 9, alien,
              count, (11502, 1), .3 if stage < 12 else .12, fuel=fuel(3, .02) if stage > 14 else None)  # repairs drink Gas


def subject(work):
    """What a player would call the same again."""
    ask, *what = work
    if ask in (fight, newBuilding):
        return work
    if ask in (solarPlant, crystalMine, secondMine):
        return ask, what[0] if ask == secondMine else 0
    return ask if ask in (hunt, lesson, traps) else what[0]   # a dock and its ships are one


def apart(works, distance):
    """In their order, but for what has just come up: that waits for others."""
    works = [*works]
    while works:
        work = next((work for work in works if subject(work) not in recent[-distance:]), works[0])
        works.remove(work)
        recent.append(subject(work))
        yield work


def mixed(works, others):
    """The others come evenly between the works, and end the list."""
    for place, work in enumerate(works):
        yield work
        yield from others[place * len(others) // len(works):(place + 1) * len(others) // len(works)]


LATER = {14, 15, 16, 18, 23, 27}                                     # buildings that grow half as fast in the end
# On the first day the docks grow by a level at a time, since they are busy most of it. The third nebula is too much for Kestrels.
DOCKS = {6: [(8, 5), (9, 4)], 7: [(8, 6), (9, 5), (8, 7)], 8: [(10, 4), (9, 6), (19, 3), (8, 8)], 9: [(9, 7), (11, 4), (10, 5)],
         10: [(10, 6), (19, 5), (10, 7)]}
school, studies = [*SCHOOL], read("technology_data")
recent = []                                                          # subjects, in the order of the line
fleet = {entry[3]: entry[4] for entry in FIRST_STEPS if len(entry) > 2 and entry[2] == 3}  # ships asked for, all in all
addOns = 0                                                           # Dock Add-ons that the line has asked for
campaign = {stage: [] for stage in range(6, 31)}                     # by the level of the base that asks for it
for planet in (110000 + 100 * chapter + place for chapter in range(2, 17) for place in (4, 8, 12)):
    campaign[min(29, math.ceil(baseLevel(planet) + .75))] += [(fight, id) for id in range(planet - 3, planet + 1)]
for stage, fights in campaign.items():
    commandCenter(stage)
    if stage > 8:
        hunt()
    works = [(newBuilding, *new) for new in NEW_BUILDINGS.get(stage, [])]
    for kind, first in (3, 10), (4, 15):  # the next Command Center needs what these make
        works += [(building, kind, level) for level in {first: (3, 6), first + 1: (8,), first + 2: (10,)}.get(stage, ())]
    works += [(building, *dock) for dock in DOCKS.get(stage, ())]
    works += [(solarPlant, stage), (crystalMine, stage)]
    # One mine alone can't pay for the Base for long.
    second = {6: [(1, 3)], 7: [(1, 4)], 8: [(1, 6), (2, 3)], 9: [(2, 6), (1, 8)], 10: [(1, 9)], 11: [(2, 10)]}
    works += [(secondMine, *mine) for mine in second.get(stage, [(1 + stage % 2, stage - 2), (1 + stage % 2, stage - 1)])]
    works += [(secondMine, 3, level) for level in {11: (3, 6), 12: (8,), 13: (10,), 14: (12,)}.get(stage, ())]
    # Every building comes up again after four levels. Later a work of many hours is an aim of its own.
    again = []  # before that, others come between two aims for the same building
    for place, (kind, _, first, _) in enumerate(BUILDINGS):
        if stage > first and (place + stage) % 4 == 0 and (stage > 10 or kind not in range(8, 12)):
            has = max(built[kind], default=1)
            steps = (2,) if stage < 11 else (2, 4) if stage < 12 else (1, 2) if kind in LATER else (1, 2, 3, 4)
            aims = [(building, kind, level) for level in sorted({min(stage, has + more) for more in steps})]
            now = 1 if stage < 11 else len(aims)
            works, again = works + aims[:now], again + aims[now:]
    if stage < 11:  # half of what the next Command Center asks for, in good time
        kind, wanted = (int(levels[str(6001 + stage)][cell]) for cell in ("upgrade_requestbuilding", "upgrade_requestbuildinglv"))
        if kind in built and not any(work[:2] == (building, kind) for work in works):
            works += [(building, kind, level) for level in range(max(built[kind], default=1) + 2, wanted, 2)]
    works += again
    docks = [(ships, kind) for kind in range(8, 12) if max(built[kind], default=1) >= 4  # that make more than the first ships
             and (stage, kind) not in ((9, 8), (10, 9))]                                 # and have not just done so
    if stage > 7:
        docks += [(traps,)]
    docks.insert(1, (lesson,))
    # Most works last until the next visit: each of those shall begin with a fight. Later two visits pass until a robot is free.
    hunts = [(hunt,)] * int(max(0, len(works) * (.6 if stage < 11 else 1 if stage < 12 else 2) - len(fights))) if stage > 8 else []
    works = [*mixed(works, [(errand, *entry) for entry in ERRANDS.get(stage, [])])]  # some go on while robots and docks are busy
    for ask, *what in apart(mixed(works, [*mixed([*mixed(fights, hunts)], docks)]), 5 if stage < 12 else 1):
        ask(*what)

# Whose fleet is too damaged to go on is asked for this, as often as it takes. It stands behind the line, and leads nobody there.
repair = numbers.get((21, -1, 1)) or next(free)
quest(repair, "Repair your fleet", "The Repair Station makes damaged ships fly again.", 21, -1, 1, 1, .3, (12301, 3), priority=step + 1)

# Players may be in the middle of one that the line does without: it stays, behind one that asks for as much or more. So it is done
# when the line comes there. Without such a one it stands at the end.
line = sorted((row for row in quests.values() if row[0] != repair), key=lambda row: row[5])
for id, row in former.items():
    if id not in quests:
        kind, x, y = (int(row[cell]) for cell in ("Type", "X", "Y"))
        more = next((other for other in line
                     if other[7] == kind and other[9] >= y and (other[8] == x or kind == 9 and other[8] > x)), line[-1])
        quests[id] = [int(cell) if cell.lstrip("-").isdigit() else cell for cell in row.values()]
        quests[id][4:6] = more[0], more[5] + 1

# Normal quests
for level, (rank, text) in enumerate(RANKS, 2):
    quest(20000 + level, f"Base Lv.{level}: {rank}", text, 6, 6, level, level, 2, (31001 if level < 10 else 31002 if level < 20 else 35001, 1),
          0, before=19999 + level if level > 2 else -1, credits=20 + 10 * level)
for first, kind, x, title, aims, lines in LADDERS:
    for place, ((aim, base), text) in enumerate(zip(aims, lines)):
        word = title.format(aim)
        if aim == 1:
            word = {4: "Win an attack", 7: "Hold your Base"}[kind]
        quest(first + place + 1, word, text, kind, x, aim, base, 1.5, (12101 if base < 10 else 12102, 2 + place), 3, base,
              first + place if place else -1, credits=20 * (place + 1) if kind in (4, 7, 8) else 0)
for place, (ship, name, aims, lines) in enumerate(FLEETS):
    for number, ((aim, base), text) in enumerate(zip(aims, lines)):
        id = 25000 + 10 * place + number + 1
        quest(id, f"Build {aim:,} {name}", text, 3, ship, aim, base, 1.5, (12501 if base < 6 else 12502, 3 + number), 2, base,
              id - 1 if number else -1)
asked = {entry[3] for entry in FIRST_STEPS if len(entry) > 2 and entry[2] == 9}
for level, text in enumerate(ALIENS, 1):
    if level not in asked:
        quest(23000 + level, f"Beat the {BANDS[level - 1][0]}", text, 9, level, 1, opens(level), 1,
              (11501 if level < 10 else 11502, 1), 4, opens(level))
for place, (unit, goal, base, text) in enumerate(RESEARCH, 1):
    name = read("technology_index")[str(unit)]["Name"]
    quest(28000 + place, f"{name}, level {goal}" if goal > 1 or len(name) > 21 else f"Research {name}", text, 16, unit, goal, base, 1.5,
          (12401 if base < 8 else 12402, 3), 2, base)
for place, (kind, name, bases, lines) in enumerate(MORE, 1):
    for number, (base, text) in enumerate(zip(bases, lines), 3):
        id = 29000 + 10 * place + number
        quest(id, f"{'Three Four Five'.split()[number - 3]} {name}", text, 2, kind, number, base, 1, (12201, 2), 1, base,
              id - 1 if number > 3 else -1)
for kind, lines in SECOND_BEST.items():
    for place, text in enumerate(lines, 1):
        quest(29100 + 10 * kind + place, f"Second {MORE[kind - 1][1][:-1]} to Lv.{5 * place}", text, 15, kind, 5 * place, 5 * place, 1.5,
              (12202, 6) if place > 1 else (12201, 3), 2, 5 * place, 29099 + 10 * kind + place if place > 1 else -1)
quest(27101, "Join an Alliance", "Company for the long nights. Or found one yourself.", 10, -1, 1, 3, 2, (13022, 1), 1, 2, credits=100)
quests[99999] = [99999, "LockMain", 1, 20030, -1, 99999, "-1", 1, 1, 31, *[-1, 0] * 5]

# All ships of a kind that were ever built count: who has some should not read it as so many more.
for row in quests.values():
    if row[7] == 3 and row[9] > min(other[9] for other in quests.values() if other[7:9] == row[7:9]):
        row[1] = f"Build {row[9]:,} {SHIPS[str(row[8])]['ship_name']}s in all"
        row[1] = row[1] if len(row[1]) <= 31 else row[1].removeprefix("Build ")

write("task_task", "id:int Title:text TypeMain:int UnlockTask1:int UnlockTask2:int Propity:int Desc:text Type:int X:int Y:int "
      + " ".join(f"RewardType{n}:int RewardQuantity{n}:int" for n in range(1, 6)), sorted(quests.values()))
