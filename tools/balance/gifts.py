"""What quests and boxes give beside their pay."""
from table import read

FIRST_CRATE = 9                                                      # the level of the Base
levels = read("building_data_building_data")


def supplies(base, early, crates=1):
    """In the first days speed-ups, mostly. Then whatever holds up the player: server/Supplies.cpp sees what that is."""
    return early if base < FIRST_CRATE else ("Quartermaster Crate", crates)


def nextCenter(base):
    """Crystal for the next Command Center. It costs as much Electricity."""
    return int(levels[str(6000 + min(30, base + 1))]["build_crystalcost"])
