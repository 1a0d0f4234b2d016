"""The numbers of what has a name: by the names that players read in its table, and of quests by those in common/Quests.h."""
import enum
import re

from campaign_text import CHAPTERS
from starmap import BANDS
from table import ROOT, read


def byName(table, column):
    return {row[column]: int(id) for id, row in read(table).items()}


def enumeration(header, name):
    """An enum of C++, as one of Python."""
    code = re.sub(r"//.*", "", (ROOT / "common" / header).read_text(encoding="utf-8"))
    values, value = {}, -1
    for entry in re.search(rf"enum {name}[ :a-z]* {{(.*?)}}", code, re.S)[1].split(","):
        if entry.strip():
            word, _, given = (part.strip() for part in entry.partition("="))
            value = int(given) if given else value + 1
            values[word] = value
    return enum.IntEnum(name, values)


BUILDINGS = byName("building_data_building_index", "building_name")
DOCKS = "Interceptor Dock", "Frigate Dock", "Cruiser Dock", "Destroyer Dock"  # in the order of the ships' classes
TIERS = {1: 1, 4: 2, 7: 3, 11: 4, 15: 5, 19: 6, 24: 7, 30: 8}        # of ships, by the level of a dock that opens them
SHIPS = byName("ship_ship", "ship_name")                             # and traps
STUDIES = byName("technology_index", "Name")
ITEMS = byName("items_Item", "name")                                 # and what else a quest can give
ALIENS = {name.removeprefix("The "): level for level, (name, _) in enumerate(BANDS, 1)}
CAMPAIGN = {title: 110000 + 100 * chapter + place for chapter, (*_, levels) in enumerate(CHAPTERS, 1)
            for place, (title, _) in enumerate(levels, 1)}
Type = enumeration("Quests.h", "Type")                               # of a quest

# What a quest of a type is about. Those that are not here are about nothing but a number.
ABOUT = {**dict.fromkeys((Type.Upgrade, Type.Build, Type.UpgradeSecond, Type.GrowBase, Type.Collect, Type.Gather), BUILDINGS),
         Type.Produce: SHIPS, Type.Research: STUDIES, Type.Hunt: ALIENS, Type.WinLevel: CAMPAIGN}
