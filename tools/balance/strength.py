"""The fight on the star map, as far as tables follow from it. Strength is counted in aliens, of which a fleet has `map_monsterNum`."""
from names import TIERS
from starmap import numbers
from table import read

ALIENS = numbers(200, 2, 30)                                         # in a fleet of level 1 to 30
ships, buildings = read("ship_ship"), read("building_data_building_data")


def worth(tier):
    """A ship of the tier, as the four classes have it in a mixed fleet: attack and hit points both grow with power."""
    return sum((int(ships[str(90000000 + 10 * (tier - 1) + job)]["Pow"]) / 1000) ** 2 for job in range(1, 5)) / 4


def march(level):
    """A full march of a base: half of the new tier as soon as it opens, then more, and what the Academy adds by then."""
    opened = max(first for first in TIERS if first <= level)
    tier, new = TIERS[opened], min(1, .5 + .25 * (level - opened)) if opened > 1 else 1
    each = new * worth(tier) + (1 - new) * worth(max(1, tier - 1))
    return int(buildings[str(12000 + level)]["building_para1"]) * each * (1 + max(0, min(.5, (level - 4) * .02)))


def opens(alien):
    """The base level whose full march beats a level of aliens and loses a fifteenth at the most."""
    return max(min(30, alien + 2), next(base for base in range(1, 31) if march(base) >= 1.25 * ALIENS[alien - 1]))


def packs(alien):
    """How many packs of 1,000 Electricity a beaten fleet leaves. From the fifth level on they have to stand beside a whole Base."""
    return round(ALIENS[alien - 1] ** .5 / 5 * min(3, 1 + max(0, alien - 4) / 2))
