"""task_task: the quests.

Ids that begin with 1 are the recommended line, in the order of `Propity`: the player sees one at a time, of the next
ones the first that he can go on with. All others are normal quests, shown together. A quest opens when the quests in
`UnlockTask1` and `UnlockTask2` have reached their aims (-1: none); 200LL is the rank of base level LL. 99999 ends the
list: it is never offered.

`Type`, with X and Y, is told in common/Quests.h. Here and in quest_text.py all of them have names.
"""
import itertools
import math

import names
import quest_lines as ask
from campaign import baseLevel
from campaign_text import CHAPTERS
from commander import experience
from gifts import nextCenter, supplies
from names import DOCKS, Type
from quest_text import (ALIENS, AT_ONCE, BUILDINGS, CAMPAIGN, COMMAND_CENTER, COMMAND_CENTER_LATER, CRYSTAL_MINE, ERRANDS,
                        FIRST_STEPS, FLEETS, HUNTS, HUNT_WORDS, LADDERS, LANDINGS, MORE, NEW_BUILDINGS, NEW_SHIPS, RANKS,
                        RESEARCH, SCHOOL, SECOND_BEST, SECOND_MINE, SOLAR_PLANT, TRAPS)
from starmap import BANDS
from strength import ALIENS as ALIENS_IN_FLEET, TIERS, opens
from table import neat, read, write

quests = {}                                                          # rows of the table, by id
ID, TITLE, BEFORE, PLACE, TYPE, X, Y, REWARDS = 0, 1, 4, 5, 7, 8, 9, 10  # some of their cells
# Crystal for a quest on the first levels: two thirds of what it leads to. Mines, fights and fleets that gather bring the rest. Later it
# is a part of what the next Command Center costs, so that it means something at any level.
PAY, PART = [500, 500, 550, 650, 1100, 1800, 2500, 2600], 1 / 36
MINES = "Crystal Mine", "Solar Plant", "Gas Refinery", "Antimatter Collector"
levels, studies = read("building_data_building_data"), read("technology_data")
SHIPS = {row["ship_name"]: row for row in read("ship_ship").values()}


def at(building, level): return levels[str(names.BUILDINGS[building] * 1000 + level)]
def march(level): return int(at("Supply Depot", level)["building_para1"])
def power(ship): return int(SHIPS[ship]["Pow"]) / 1000


def quest(id, asked, level, share=1.0, priority=5, base=-1, before=-1, credits=0, fuel=None, more=1.0):
    """`level` is the base level whose pay it earns, `base` the one that opens it. `fuel` comes in place of Electricity, and there is
    `more` of it and of Crystal."""
    assert id not in quests and len(asked.title) <= ask.LONGEST and len(asked.text) <= 60, (id, asked)
    pay = PAY[level - 1] if level <= len(PAY) else max(PAY[-1], PART * nextCenter(level))
    crystal = 800 if id == 1001 else neat(pay * share * more)
    electricity = neat(crystal * (1.5 if id == 1001 or level > len(PAY) else 1.2))     # a new base has plenty
    if level > 12:                                                   # what is built now costs more Crystal than Electricity
        crystal = electricity
    rewards = [("Commander Experience", max(10, neat(experience(level) * .02 * share))), ("Crystal", crystal),
               fuel or ("Electricity", electricity)]
    rewards += [asked.gift] if asked.gift else []
    if credits:
        rewards.insert(0, ("Credits", credits))
    if len(rewards) == 5:                                            # screens show four of them: experience is no surprise
        rewards.append(rewards.pop(1))
    rewards = [(names.ITEMS[item], count) for item, count in rewards] + [(-1, 0)] * (5 - len(rewards))
    quests[id] = [id, asked.title, 1, 20000 + base if base > 1 else -1, before, priority, asked.text, *aim(asked),
                  *(cell for reward in rewards for cell in reward)]


def aim(asked):
    """`Type`, X and Y."""
    return asked.type, names.ABOUT[asked.type][asked.what] if asked.what else -1, asked.count


# The recommended line
step, last, stage = 0, -1, 1
# A quest keeps the number that it has: players are in the middle of some, and done with others.
former = {int(id): row for id, row in read("task_task").items() if id[0] == "1"}
numbers = {tuple(int(row[cell]) for cell in ("Type", "X", "Y")): id for id, row in former.items()}
free = itertools.count(max(numbers.values()) + 1)
hunted = []                                                          # levels of the aliens that the line has asked for
beaten, later = {}, []                                               # so many on the first day, and each one after it
built = {name: [] for name, *_ in BUILDINGS}                         # the levels that the line has asked for


def inLine(id, asked, level, **more):
    """The next quest of the line."""
    global step
    step += 1
    quest(id, asked, level, priority=step, **more)


def wording(id, lines):
    """One of the lines: that which the quest has now, so that a new quest before it changes nothing. A new one says something else
    than the quest before it."""
    now = former[id]["Desc"] if id in former else None
    return now if now in lines else lines[(step + 1) % len(lines)]


def recommend(asked, share=1.0, credits=0, fuel=None):
    """The text may be a list of lines to choose from."""
    global last
    type, level, count = aim(asked)
    if type == Type.Hunt:
        hunted.append(level)
        if stage < 11:
            beaten[level] = count
    id = numbers[aim(asked)] = numbers.get(aim(asked)) or next(free)
    if not isinstance(asked.text, str):
        asked = asked._replace(text=wording(id, asked.text))
    inLine(id, asked, stage, share=share, before=last, credits=credits, fuel=fuel)
    last = id


def hurry(minutes):
    """Speed-ups: for robots at first, and for any work once docks keep players waiting as well."""
    work = "Build Speed-Up" if stage < 6 else "Speed-Up"
    return supplies(stage, (f"{work} 5 min", minutes // 5) if minutes < 60 else (f"{work} 1 h", minutes // 60))


def speedUps():
    """Worth a part of the work at this stage."""
    return hurry(5 * max(2, stage - 1) if stage < 8 else 60)


def fuel(mine, share=1.2):
    """Gas or Antimatter: the next Command Center asks for more than a new mine brings in a day."""
    made = {"Gas Refinery": ("Gas", "build_gascost"), "Antimatter Collector": ("Antimatter", "build_anticost")}
    if mine in made:
        item, cost = made[mine]
        return item, neat(int(at("Command Center", min(30, stage + 1))[cost]) * share)


def building(name, level):
    """Another building, with a new line each time."""
    lines = next(lines for other, _, lines in BUILDINGS if other == name)
    recommend(ask.upgrade(name, level, lines[len(built[name]) % len(lines)], gift=speedUps()), fuel=fuel(name))
    built[name].append(level)


def neededFor(commandCenter):
    """The building that has to grow first, and its level."""
    row = at("Command Center", commandCenter)
    number = int(row["upgrade_requestbuilding"])
    return next((name for name in names.BUILDINGS if names.BUILDINGS[name] == number), None), int(row["upgrade_requestbuildinglv"])


def commandCenter(level):
    name, wanted = neededFor(level)
    has = max(built[name], default=1) if name in built else wanted   # the best mine has been asked for in any case
    for grown in range(has + 1, wanted + 1) if stage > 11 else [wanted] if wanted > has else []:
        building(name, grown)
        if stage > 8:
            hunt()
    text = COMMAND_CENTER.get(level) or COMMAND_CENTER_LATER[level % len(COMMAND_CENTER_LATER)]
    recommend(ask.upgrade("Command Center", level, text, gift=speedUps()))


def solarPlant(level):
    recommend(ask.upgrade("Solar Plant", level, SOLAR_PLANT[level % len(SOLAR_PLANT)], gift=speedUps()))


def secondMine(name, level):
    short = name if name == "Gas Refinery" or stage < 16 else MINES[2 + level % 2]  # later on Gas and Antimatter run out first
    recommend(ask.upgradeSecond(name, level, SECOND_MINE, gift=speedUps()), fuel=fuel(short))


def crystalMine(level):
    if level == 1:
        inLine(1001, ask.build("Crystal Mine", CRYSTAL_MINE[1]), 1)
    else:
        asked = ask.upgrade("Crystal Mine", level, CRYSTAL_MINE[(level - 2) % 9 + 2], gift=speedUps() if level > 6 else None)
        inLine(1000 + level, asked._replace(title="Upgrade " + asked.title) if level < 10 else asked, level, base=level,
               more=1.6 if level < 6 else 1, before=999 + level if level > 2 else -1)


for entry in FIRST_STEPS:
    if isinstance(entry, ask.Quest):
        recommend(entry)
        if entry.type == Type.Upgrade and entry.what in built:
            built[entry.what].append(entry.count)
        continue
    name, level = entry
    if name == "Command Center":
        stage = level
    {"Command Center": commandCenter, "Solar Plant": solarPlant, "Crystal Mine": crystalMine}[name](level)


def fight(id):
    """A level of the campaign. Each is asked for, so that the way there always leads to the one that is open."""
    chapter, place = id // 100 % 100, id % 100
    nebula, _, _, texts = CHAPTERS[chapter - 1]
    name = texts[place - 1][0]
    if place % 4:
        planet = texts[(place + 3) // 4 * 4 - 1][0]
        recommend(ask.win(name, f"{nebula}, level {place}. {CAMPAIGN[place % 4 - 1].format(planet)}", gift=("Energy Cell", 1)), .3)
    else:
        text = LANDINGS.get(name, f"The {('first', 'second', 'last')[place // 4 - 1]} planet of the {nebula}.")
        gift = (("Energy Pack", 1 + stage // 10), ("Heavy Supply Crate", 1), ("Commander Crate", 1))[place // 4 - 1]
        recommend(ask.win(name, text, gift=gift), credits=10 * chapter if place > 4 else 0)


def order():
    """What a dock makes at a time."""
    return int(read("para_para")["14"]["Value"]) + addOns * int(at("Dock Add-on", 1)["building_para1"])


def ships(dock):
    """As many of a dock's best as keep up with the campaign. On the first day, when an order lasts an hour: one full one, or more."""
    tier = max(tier for opens, tier in TIERS.items() if opens <= max(built[dock]))
    best = str(DOCKS.index(dock) + 1), str(tier)
    ship, row = next((name, row) for name, row in SHIPS.items() if (row["Job"], row["ship_tier"]) == best)
    more = neat(march(stage) / (12 if stage < 8 else 8))
    if stage < 11:
        more = int(order() * (1 if stage < 8 else 2.5))
    fleet[ship] = fleet.get(ship, 0) + more
    recommend(ask.produce(ship, fleet[ship], NEW_SHIPS, gift=supplies(stage, ("Training Speed-Up 1 h", 2))))


def traps():
    """A twelfth of what finds room: there must be some left, also for whoever has built others."""
    kinds = {at("Defense Center", level)["building_para1"] for level in range(1, max(built["Defense Center"], default=1) + 1)}
    trap, row = max(((name, row) for name, row in SHIPS.items() if row["id"] in kinds), key=lambda ship: int(ship[1]["id"]))  # the newest
    more = neat(int(at("Energy Shield", built["Energy Shield"][-1])["building_para2"]) / 12, 1)
    fleet[trap] = fleet.get(trap, 0) + more
    gift = "Trap Speed-Up 5 min", max(2, round(more * int(row["building_time"]) / 300))
    recommend(ask.produce(trap, fleet[trap], TRAPS, gift=gift))


def firstLevel(study): return studies[str(names.STUDIES[study] * 100 + 1)]


def lesson():
    """What the Academy can teach next, and the speed-ups for the lesson after it."""
    if not school or int(firstLevel(school[0][0])["DependLvevl"]) > max(built["Academy"], default=1):
        return
    study, text = school.pop(0)
    seconds = int(firstLevel(school[0][0])["Time"]) if school else 0
    recommend(ask.research(study, text, gift=("Research Speed-Up 1 h", max(1, math.ceil(seconds / 3600)))))


def newBuilding(asked):
    global addOns
    addOns = asked.count if asked.what == "Dock Add-on" else addOns
    recommend(asked._replace(gift=hurry(10 if stage < 8 else 60)))


def errand(asked):
    """A quest as it stands in the list, for a small pay."""
    recommend(asked, .3)


def ours():
    """Strength of the best fleet out of what the line has asked for."""
    room, all = march(max(built["Supply Depot"], default=1)), 0
    for ship in sorted((ship for ship in fleet if int(SHIPS[ship]["Job"]) <= len(DOCKS)), key=power, reverse=True):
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
    texts = [f"{count} fleet{'s' * (count > 1)} of level {alien} or above. {line}" for line in HUNTS]
    recommend(ask.hunt(name, texts, fleets=count, gift=("Energy Pack", 1), word=word), .3 if stage < 12 else .12,
              fuel=fuel("Gas Refinery", .02) if stage > 14 else None)  # repairs drink Gas


def subject(work):
    """What a player would call the same again."""
    kind, *what = work
    if kind in (fight, newBuilding):
        return work
    if kind in (solarPlant, crystalMine, secondMine):
        return kind, what[0] if kind == secondMine else 0
    return kind if kind in (hunt, lesson, traps) else what[0]   # a dock and its ships are one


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


# Buildings that grow half as fast in the end.
LATER = {"Defense Turret", "Market", "Hall of War", "Embassy", "Airdrop Platform", "Dock Add-on"}
# On the first day the docks grow by a level at a time, since they are busy most of it. The third nebula is too much for Kestrels.
FIRST_DAY = {6: [("Interceptor Dock", 5), ("Frigate Dock", 4)],
             7: [("Interceptor Dock", 6), ("Frigate Dock", 5), ("Interceptor Dock", 7)],
             8: [("Cruiser Dock", 4), ("Frigate Dock", 6), ("Defense Center", 3), ("Interceptor Dock", 8)],
             9: [("Frigate Dock", 7), ("Destroyer Dock", 4), ("Cruiser Dock", 5)],
             10: [("Cruiser Dock", 6), ("Defense Center", 5), ("Cruiser Dock", 7)]}
# One mine alone can't pay for the Base for long.
SECOND_MINES = {6: [("Crystal Mine", 3)], 7: [("Crystal Mine", 4)], 8: [("Crystal Mine", 6), ("Solar Plant", 3)],
                9: [("Solar Plant", 6), ("Crystal Mine", 8)], 10: [("Crystal Mine", 9)], 11: [("Solar Plant", 10)]}
school = [*SCHOOL]
recent = []                                                          # subjects, in the order of the line
firstQuests = [entry for entry in FIRST_STEPS if isinstance(entry, ask.Quest)]
fleet = {entry.what: entry.count for entry in firstQuests if entry.type == Type.Produce}  # ships asked for, all in all
addOns = 0                                                           # Dock Add-ons that the line has asked for
campaign = {stage: [] for stage in range(6, 31)}                     # by the level of the base that asks for it
for planet in (110000 + 100 * chapter + place for chapter in range(2, 17) for place in (4, 8, 12)):
    campaign[min(29, math.ceil(baseLevel(planet) + .75))] += [(fight, id) for id in range(planet - 3, planet + 1)]
for stage, fights in campaign.items():
    commandCenter(stage)
    for more in AT_ONCE.get(stage, []):
        errand(more)
    if stage > 8:
        hunt()
    works = [(newBuilding, new) for new in NEW_BUILDINGS.get(stage, [])]
    for mine, first in ("Gas Refinery", 10), ("Antimatter Collector", 15):  # the next Command Center needs what these make
        works += [(building, mine, level) for level in {first: (3, 6), first + 1: (8,), first + 2: (10,)}.get(stage, ())]
    works += [(building, *dock) for dock in FIRST_DAY.get(stage, ())]
    works += [(solarPlant, stage), (crystalMine, stage)]
    works += [(secondMine, *mine) for mine in SECOND_MINES.get(stage, [(MINES[stage % 2], stage - 2), (MINES[stage % 2], stage - 1)])]
    works += [(secondMine, "Gas Refinery", level) for level in {11: (3, 6), 12: (8,), 13: (10,), 14: (12,)}.get(stage, ())]
    # Every building comes up again after four levels. Later a work of many hours is an aim of its own.
    again = []  # before that, others come between two aims for the same building
    for place, (name, first, _) in enumerate(BUILDINGS):
        if stage > first and (place + stage) % 4 == 0 and (stage > 10 or name not in DOCKS):
            has = max(built[name], default=1)
            steps = (2,) if stage < 11 else (2, 4) if stage < 12 else (1, 2) if name in LATER else (1, 2, 3, 4)
            aims = [(building, name, level) for level in sorted({min(stage, has + more) for more in steps})]
            now = 1 if stage < 11 else len(aims)
            works, again = works + aims[:now], again + aims[now:]
    if stage < 11:  # half of what the next Command Center asks for, in good time
        name, wanted = neededFor(stage + 1)
        if name in built and not any(work[:2] == (building, name) for work in works):
            works += [(building, name, level) for level in range(max(built[name], default=1) + 2, wanted, 2)]
    works += again
    docks = [(ships, dock) for dock in DOCKS if max(built[dock], default=1) >= 4        # that make more than the first ships
             and (stage, dock) not in ((9, "Interceptor Dock"), (10, "Frigate Dock"))]  # and have not just done so
    if stage > 7:
        docks += [(traps,)]
    docks.insert(1, (lesson,))
    # Most works last until the next visit: each of those shall begin with a fight. Later two visits pass until a robot is free.
    hunts = [(hunt,)] * int(max(0, len(works) * (.6 if stage < 11 else 1 if stage < 12 else 2) - len(fights))) if stage > 8 else []
    works = [*mixed(works, [(errand, asked) for asked in ERRANDS.get(stage, [])])]  # some go on while robots and docks are busy
    for work, *what in apart(mixed(works, [*mixed([*mixed(fights, hunts)], docks)]), 5 if stage < 12 else 1):
        work(*what)

# Whose fleet is too damaged to go on is asked for this, as often as it takes. It stands behind the line, and leads nobody there.
repair = ask.Quest("Repair your fleet", "The Repair Station makes damaged ships fly again.", Type.Repair, None, 1,
                   ("Repair Speed-Up 5 min", 3))
repairId = numbers.get(aim(repair)) or next(free)
quest(repairId, repair, 1, .3, priority=step + 1)

# Players may be in the middle of one that the line does without: it stays, behind one that asks for as much or more. So it is done
# when the line comes there. Without such a one it stands at the end.
line = sorted((row for row in quests.values() if row[ID] != repairId), key=lambda row: row[PLACE])
for id, row in former.items():
    if id not in quests:
        kind, x, y = (int(row[cell]) for cell in ("Type", "X", "Y"))
        more = next((other for other in line
                     if other[TYPE] == kind and other[Y] >= y and (other[X] == x or kind == Type.Hunt and other[X] > x)), line[-1])
        quests[id] = [int(cell) if cell.lstrip("-").isdigit() else cell for cell in row.values()]
        quests[id][BEFORE], quests[id][PLACE] = more[ID], more[PLACE] + 1
        quests[id][REWARDS:] = more[REWARDS:]

# Normal quests
for level, (rank, text) in enumerate(RANKS, 2):
    gift = supplies(level, ("Supply Crate", 1), 3)
    quest(20000 + level, ask.Quest(f"Base Lv.{level}: {rank}", text, Type.GrowBase, "Command Center", level, gift), level, 2, 0,
          before=19999 + level if level > 2 else -1, credits=20 + 10 * level)
for first, type, what, title, aims, lines in LADDERS:
    for place, ((count, base), text) in enumerate(zip(aims, lines)):
        word = title.format(count)
        if count == 1:
            word = {Type.WinAttacks: "Win an attack", Type.HoldBase: "Hold your Base"}[type]
        gift = supplies(base, ("Speed-Up 5 min", 2 + place), 1 + place // 2)
        quest(first + place + 1, ask.Quest(word, text, type, what, count, gift), base, 1.5, 3, base, first + place if place else -1,
              credits=20 * (place + 1) if type in (Type.WinAttacks, Type.HoldBase, Type.HuntAny) else 0)
for place, (ship, aims, lines) in enumerate(FLEETS):
    for number, ((count, base), text) in enumerate(zip(aims, lines)):
        id = 25000 + 10 * place + number + 1
        gift = "Training Speed-Up 5 min" if base < 6 else "Training Speed-Up 1 h", 3 + number
        quest(id, ask.produce(ship, count, text, gift=gift), base, 1.5, 2, base, id - 1 if number else -1)
asked = {entry.what for entry in firstQuests if entry.type == Type.Hunt}
for level, text in enumerate(ALIENS, 1):
    name = BANDS[level - 1][0]
    if name not in asked:
        gift = "Energy Cell" if level < 10 else "Energy Pack", 1
        quest(23000 + level, ask.hunt(name, text, gift=gift), opens(level), 1, 4, opens(level))
for place, (study, level, base, text) in enumerate(RESEARCH, 1):
    gift = "Research Speed-Up 5 min" if base < 8 else "Research Speed-Up 1 h", 3
    quest(28000 + place, ask.research(study, text, level=level, gift=gift), base, 1.5, 2, base)
for place, (name, bases, lines) in enumerate(MORE, 1):
    for count, (base, text) in enumerate(zip(bases, lines), 3):
        id, title = 29000 + 10 * place + count, f"{'Three Four Five'.split()[count - 3]} {ask.many(name)}"
        quest(id, ask.Quest(title, text, Type.Build, name, count, ("Build Speed-Up 5 min", 2)), base, 1, 1, base,
              id - 1 if count > 3 else -1)
for name, lines in SECOND_BEST.items():
    for place, text in enumerate(lines, 1):
        id, level = 29100 + 10 * names.BUILDINGS[name] + place, 5 * place
        gift = supplies(level, ("Build Speed-Up 5 min", 3), 2)
        quest(id, ask.upgradeSecond(name, level, text, gift=gift)._replace(title=f"Second {name} to Lv.{level}"), level, 1.5, 2, level,
              id - 1 if place > 1 else -1)
quest(27101, ask.Quest("Join an Alliance", "Company for the long nights. Or found one yourself.", Type.JoinAlliance, None, 1,
                       ("Peace Shield 24 h", 1)), 3, 2, 1, 2, credits=100)
quests[99999] = [99999, "LockMain", 1, 20030, -1, 99999, "-1", Type.Upgrade, names.BUILDINGS["Crystal Mine"], 31, *[-1, 0] * 5]

# All ships of a kind that were ever built count: who has some should not read it as so many more.
called = {id: ship for ship, id in names.SHIPS.items()}
for row in quests.values():
    if row[TYPE] == Type.Produce and row[Y] > min(other[Y] for other in quests.values() if (other[TYPE], other[X]) == (row[TYPE], row[X])):
        title = f"Build {row[Y]:,} {ask.many(called[row[X]])} in all"
        row[TITLE] = title if len(title) <= ask.LONGEST else title.removeprefix("Build ")

write("task_task", "id:int Title:text TypeMain:int UnlockTask1:int UnlockTask2:int Propity:int Desc:text Type:int X:int Y:int "
      + " ".join(f"RewardType{n}:int RewardQuantity{n}:int" for n in range(1, 6)), sorted(quests.values()))
