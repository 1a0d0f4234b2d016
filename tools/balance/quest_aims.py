"""What a quest can ask for: each function makes one, with a title that follows from it. `gift` is an item and how many.

    upgrade("Depot", 3, "Resources in here are not for raiders.", gift=("Build Speed-Up 5 min", 3))
"""
import re
from collections import Counter, namedtuple

from names import BUILDINGS, CAMPAIGN, Type
from table import read

LONGEST = 31                                                         # letters of a title: so many find room
PLACES = Counter(int(row["building_type"]) for row in read("building_data_building_order").values())
Quest = namedtuple("Quest", "title text type what count gift")


def many(name):
    return re.sub(r"([^aeiou])y$", r"\1ie", name) + "s"


def upgrade(building, level, text, gift=None):
    """The best one that stands."""
    title = f"{building} to level {level}"
    return Quest(title if len(title) < LONGEST else f"{building} to Lv.{level}", text, Type.Upgrade, building, level, gift)


def upgradeSecond(building, level, text, gift=None):
    return Quest(f"A second {building} to Lv.{level}", text, Type.UpgradeSecond, building, level, gift)


def build(building, text, count=1, gift=None):
    """So many of them."""
    places = PLACES[BUILDINGS[building]]
    which = "the" if places == 1 else "the last" if count == places else \
        ("an" if building[0] in "AEIOU" else "a", "a second", "a third", "a fourth")[count - 1]
    title = f"Build all {many(building)}" if count == places > 2 else f"Build {which} {building}"
    return Quest(title if len(title) <= LONGEST else f"{which[0].upper()}{which[1:]} {building}", text, Type.Build, building, count, gift)


def produce(ship, count, text, gift=None):
    """Ships or traps; all that were ever made count."""
    return Quest(f"Build {count:,} {many(ship)}", text, Type.Produce, ship, count, gift)


def research(study, text, level=1, gift=None):
    title = f"Research {study}"
    return Quest(title if level == 1 and len(title) < LONGEST else f"{study}, level {level}", text, Type.Research, study, level, gift)


def gather(resource, amount, text, gift=None):
    """On the star map."""
    mine = {"Crystal": "Crystal Mine", "Electricity": "Solar Plant", "Gas": "Gas Refinery", "Antimatter": "Antimatter Collector"}
    return Quest(f"Gather {amount:,} {resource}", text, Type.Gather, mine[resource], amount, gift)


def hunt(aliens, text, fleets=1, gift=None, word="Beat"):
    """On the star map; stronger ones count as well."""
    return Quest(f"{word} the {aliens}", text, Type.Hunt, aliens, fleets, gift)


def win(level, text, gift=None, word="Campaign:"):
    """A level of the campaign."""
    return Quest(f"{'Land on' if CAMPAIGN[level] % 100 % 4 == 0 else word} {level}", text, Type.WinLevel, level, 1, gift)
