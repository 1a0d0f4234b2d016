"""What quests pay: resources by the level of the base, and what helps with the work that comes next."""
from commander import experience
from gifts import levels, nextCenter, supplies
from names import BUILDINGS
from table import neat

# Crystal for a quest on the first levels: two thirds of what it leads to. Mines, fights and fleets that gather bring the rest.
# It is most from level 7 to 10, where few quests lead far: the first evening ends there.
FIRST_LEVELS = [500, 500, 550, 650, 950, 1800, 6000, 10500, 9500, 7000, 5000]
PART = 1 / 75                                                        # of the next Command Center: so it means something at any level


def rewards(level, gift=None, share=1.0, more=1.0, credits=0, fuel=None):
    """Items and how many. `fuel` comes in place of Electricity, and there is `more` of it and of Crystal."""
    isNew = level <= len(FIRST_LEVELS)
    pay = FIRST_LEVELS[level - 1] if isNew else PART * nextCenter(level)
    crystal = neat(pay * share * more)
    electricity = neat(crystal * (.9 if isNew else 1.2))             # a new base has plenty
    if level > 12:                                                   # what is built now costs more Crystal than Electricity
        crystal = electricity
    given = [("Commander Experience", max(10, neat(experience(level) * .02 * share))), ("Crystal", crystal),
             fuel or ("Electricity", electricity)]
    given += [gift] if gift else []
    if credits:
        given.insert(0, ("Credits", credits))
    if len(given) == 5:                                              # screens show four of them: experience is no surprise
        given.append(given.pop(1))
    return given


def speedUps(level, center=False):
    """Small ones for the first works. Then a few larger ones, with the Command Center: who has one chooses what it is for."""
    first = ("Build Speed-Up 5 min", max(2, level - 1)) if level < 5 else ("Speed-Up 15 min", 4) if center else None
    return supplies(level, first)


def energy(level):
    """What fights take is paid back on the first day. Later on it is for the player to say what he spends his Energy on."""
    return ("Energy Cell", 1) if level < 6 else None


def fuel(mine, level, share=1.2):
    """Gas or Antimatter: the next Command Center asks for more than a new mine brings in a day. Other mines give none."""
    made = {"Gas Refinery": ("Gas", "build_gascost"), "Antimatter Collector": ("Antimatter", "build_anticost")}
    if mine not in made:
        return None
    item, cost = made[mine]
    center = levels[str(BUILDINGS["Command Center"] * 1000 + min(30, level + 1))]
    return item, neat(int(center[cost]) * share)
