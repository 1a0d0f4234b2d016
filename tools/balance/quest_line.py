"""The line of recommended quests.

quest_stages.py has what each level of the Command Center asks for. Between these works come fights of the campaign, hunts,
ships, traps and lessons, so that each visit has something to do. What they ask for follows from all that the line has asked
for before.
"""
import math
from collections import defaultdict, namedtuple

import names
import quest_aims as ask
from campaign import baseLevel
from campaign_text import CHAPTERS
from gifts import levels, supplies
from names import DOCKS, TIERS, Type
from quest_pay import energy, fuel, speedUps
from quest_stages import FIRST_STEPS, STAGES
from quest_text import (BUILDINGS, COMMAND_CENTER, COMMAND_CENTER_LATER, FIRST_MINE, HUNTS, HUNT_WORDS, LANDINGS,
                        NEW_SHIPS, SCHOOL, SECOND_MINE, TRAPS)
from starmap import BANDS
from strength import ALIENS
from table import neat, read

# `level` is that of the Command Center. What stands `aside` is opened by that level, and no other quest waits for it. `pay` goes
# to quest_pay.rewards().
Step = namedtuple("Step", "quest level aside pay")
ORDER = int(read("para_para")["14"]["Value"])                        # ships that a low dock makes at a time
STUDIES = read("technology_data")
SHIPS = {row["ship_name"]: row for row in read("ship_ship").values()}


def at(building, level): return levels[str(names.BUILDINGS[building] * 1000 + level)]
def march(level): return int(at("Supply Depot", level)["building_para1"])
def power(ship): return int(SHIPS[ship]["Pow"]) / 1000
def firstLesson(study): return STUDIES[str(names.STUDIES[study] * 100 + 1)]


def growth(text):
    """The steps in "Depot 11-12, second Solar Plant 3"."""
    for work in text.split(", "):
        building, _, aims = work.rpartition(" ")
        first, _, last = aims.partition("-")
        for level in range(int(first), int(last or first) + 1):
            yield building, level


def mixed(works, others):
    """The others come evenly between the works, and end the list."""
    placed = [((place / len(works), 1), work) for place, work in enumerate(works)]
    placed += [((place / len(others), 0), work) for place, work in enumerate(others, 1)]
    return [work for _, work in sorted(placed, key=lambda pair: pair[0])]


def campaign(base):
    """Chapter and place of the levels that a base should fight through at this level, up to a planet: every second one, so that
    the way there leads to where the open one is in view."""
    for chapter in range(2, len(CHAPTERS) + 1):
        for planet in 4, 8, 12:
            if min(29, math.ceil(baseLevel(100 * chapter + planet) + .75)) == base:
                yield from ((chapter, planet - 2), (chapter, planet))


class Line:
    """The steps so far, and a rule for each kind of step."""

    def __init__(self):
        self.steps = []
        self.counts = defaultdict(list)                              # that they have asked for, by type and what it is about
        self.level = 1                                               # of the Command Center
        self.subjects = []                                           # of the works, in their order

    def add(self, quest, aside=False, **pay):
        if quest.count in self.counts[quest.type, quest.what]:
            raise ValueError(f"The line asks twice for this: {quest.title}")
        self.steps.append(Step(quest, self.level, aside, pay))
        self.counts[quest.type, quest.what].append(quest.count)

    def errand(self, quest):
        self.add(quest, share=.3)

    # What it has asked for

    def best(self, building): return max(self.counts[Type.Upgrade, building], default=1)
    def built(self, ship): return max(self.counts[Type.Produce, ship], default=0)

    def strength(self):
        """Of the best fleet out of the ships that it has asked for."""
        room, all = march(self.best("Supply Depot")), 0
        for ship in sorted((ship for ship in SHIPS if int(SHIPS[ship]["Job"]) <= len(DOCKS)), key=power, reverse=True):
            count = min(room, self.built(ship))
            room -= count
            all += count * power(ship) ** 2
        return all

    # Buildings

    def new(self, quest):
        self.add(quest._replace(gift=speedUps(self.level)))

    def grow(self, building, level):
        if building == "Command Center":
            self.growCenter(level)
        elif building == "Crystal Mine":
            self.growMine(level)
        elif building.startswith("second "):
            self.growSecond(building.removeprefix("second "), level)
        else:
            quest = ask.upgrade(building, level, BUILDINGS[building], gift=speedUps(self.level))
            self.add(quest, fuel=fuel(building, self.level))

    def growCenter(self, level):
        """After the building that it needs."""
        self.level = level
        row = at("Command Center", level)
        needed = next(name for name, id in names.BUILDINGS.items() if str(id) == row["upgrade_requestbuilding"])
        steps = range(self.best(needed) + 1, int(row["upgrade_requestbuildinglv"]) + 1)
        for step in steps if level > 11 else steps[-1:]:
            self.grow(needed, step)
            if level > 8:
                self.hunt()
        text = COMMAND_CENTER.get(level, COMMAND_CENTER_LATER)
        self.add(ask.upgrade("Command Center", level, text, gift=speedUps(level, center=True)))

    def growMine(self, level):
        """The best one. It pays more at first, so that nobody forgets it."""
        if level == 1:
            return self.add(ask.build("Crystal Mine", FIRST_MINE), more=1.6, fuel=("Electricity", 1200), aside=True)
        quest = ask.upgrade("Crystal Mine", level, BUILDINGS["Crystal Mine"], gift=speedUps(level) if level > 6 else None)
        self.add(quest._replace(title="Upgrade " + quest.title) if level < 10 else quest, more=1.6 if level < 6 else 1,
                 aside=True)

    def growSecond(self, building, level):
        """From level 16 on Gas and Antimatter run out first."""
        mine = building if self.level < 16 else ("Gas Refinery", "Antimatter Collector")[level % 2]
        self.add(ask.upgradeSecond(building, level, SECOND_MINE, gift=speedUps(self.level)), fuel=fuel(mine, self.level))

    # What else can be made

    def make(self, maker):
        {"Academy": self.lesson, "Defense Center": self.traps}.get(maker, self.ships)(maker)

    def ships(self, dock):
        """As many of a dock's best as keep up with the campaign. On the first day, when an order lasts an hour: one full one,
        or more."""
        best = str(DOCKS.index(dock) + 1), str(max(tier for opens, tier in TIERS.items() if opens <= self.best(dock)))
        ship = next(name for name, row in SHIPS.items() if (row["Job"], row["ship_tier"]) == best)
        order = ORDER + max(self.counts[Type.Build, "Dock Add-on"], default=0) * int(at("Dock Add-on", 1)["building_para1"])
        more = int(order * (1 if self.level < 8 else 2.5)) if self.level < 11 else neat(march(self.level) / 8)
        self.add(ask.produce(ship, self.built(ship) + more, NEW_SHIPS, gift=supplies(self.level, ("Training Speed-Up 1 h", 1))))

    def traps(self, center):
        """A twelfth of what finds room: there must be some left, also for whoever has built others."""
        kinds = {at(center, level)["building_para1"] for level in range(1, self.best(center) + 1)}
        trap = max((name for name, row in SHIPS.items() if row["id"] in kinds), key=names.SHIPS.get)  # the newest
        more = neat(int(at("Energy Shield", self.best("Energy Shield"))["building_para2"]) / 12, 1)
        gift = "Trap Speed-Up 5 min", max(2, round(more * int(SHIPS[trap]["building_time"]) / 300))
        self.add(ask.produce(trap, self.built(trap) + more, TRAPS, gift=gift))

    def lesson(self, academy):
        """What can be taught next, and the speed-ups for the lesson after it."""
        left = [(study, text) for study, text in SCHOOL if not self.counts[Type.Research, study]]
        if left and int(firstLesson(left[0][0])["DependLvevl"]) <= self.best(academy):
            seconds = int(firstLesson(left[1][0])["Time"]) if left[1:] else 0
            self.add(ask.research(*left[0], gift=("Research Speed-Up 1 h", max(1, math.ceil(seconds / 3600)))))

    # Fights

    def fight(self, chapter, place):
        nebula, _, _, texts = CHAPTERS[chapter - 1]
        name = texts[place - 1][0]
        if place % 4:
            return self.add(ask.win(name, f"{nebula}, level {place}. {texts[place + 1][0]} is near."), share=.6)
        text = LANDINGS.get(name, f"The {('first', 'second', 'last')[place // 4 - 1]} planet of the {nebula}.")
        gift = (("Energy Pack", 1 + self.level // 10), ("Heavy Supply Crate", 1), ("Commander Crate", 1))[place // 4 - 1]
        self.add(ask.win(name, text, gift=gift), share=1.3, credits=5 * chapter if place > 4 else 0)

    def hunt(self):
        """Aliens that hardly scratch this fleet, or some that are weaker: those that were left alone for the longest time. On the
        first day people play on and wait for each flight: there it is one at a time, and one for several quests."""
        times, more = (3, 1) if self.level < 11 else (4, 2)
        hunts = [(names.ALIENS[quest.what], quest.count, level) for quest, level, *_ in self.steps if quest.type == Type.Hunt]
        hunted = [alien for alien, *_ in hunts]
        known = max([*hunted, 9])                                    # beyond level 10 each comes after the one before was beaten
        weak = self.strength() / times
        strongest = max(alien for alien, count in enumerate(ALIENS[:known + 1], 1) if count <= weak or alien == 1)
        last = {alien: place for place, alien in enumerate(hunted)}
        alien = min(range(strongest, max(1, strongest - 3), -1), key=lambda alien: last.get(alien, -1))
        before = [(count, level) for other, count, level in hunts if other >= alien]  # the stronger ones count as well
        firstDay = max((count for count, level in before if level < 11), default=0)
        count = firstDay + more * (1 + sum(level > 10 for _, level in before))
        name, word = BANDS[alien - 1][0].removeprefix("The "), HUNT_WORDS[hunted.count(alien) % len(HUNT_WORDS)]
        texts = [f"{count} fleet{'s' * (count > 1)} of level {alien} or above. {line}" for line in HUNTS]
        self.add(ask.hunt(name, texts, fleets=count, gift=energy(self.level), word=word), share=.3 if self.level < 12 else .12,
                 fuel=fuel("Gas Refinery", self.level, .02) if self.level > 14 else None)  # repairs drink Gas

    # The order

    def go(self, level, stage):
        """Through all that a level of the Command Center asks for. A work is what players would call the same again, if there is
        such a thing, a rule, and what that takes."""
        self.grow("Command Center", level)
        for quest in stage.atOnce:
            self.errand(quest)
        if level > 8:
            self.hunt()
        buildings = [(None, self.new, quest) for quest in stage.new]
        buildings += [(building, self.grow, building, aim) for building, aim in growth(stage.grow)]
        errands = [(None, self.errand, quest) for quest in stage.errands]
        fights = [(None, self.fight, *place) for place in campaign(level)]
        hunts = [("hunt", self.hunt)] * stage.hunts
        makers = [(maker if maker in DOCKS else f"{maker}: work", self.make, maker) for maker in stage.makers]
        # Some go on while robots and docks are busy.
        works = mixed(mixed(buildings, errands), mixed(mixed(hunts, fights), makers))
        for _, rule, *what in self.apart(works, 5 if level < 12 else 1):
            rule(*what)

    def apart(self, works, distance):
        """In their order, but for what has just come up: that waits for others."""
        while works:
            work = next((work for work in works if not work[0] or work[0] not in self.subjects[-distance:]), works[0])
            works.remove(work)
            self.subjects.append(work[0])
            yield work


def recommended():
    """All steps, in their order."""
    line = Line()
    for step in FIRST_STEPS:
        if isinstance(step, str):
            line.grow(*next(growth(step)))
        else:
            line.add(step)
    for level, stage in STAGES.items():
        line.go(level, stage)
    return line.steps
