"""reward_reward: all fixed reward lists, and rescuemission_rescuemission with its stories.

Reward lists name items and the codes 0 antimatter, 1 crystal, 2 electricity, 3 gas, 5 honor, 100 credits,
104 commander experience.
"""
import mines
from commander import experience
from gifts import supplies
from names import ITEMS
from strength import packs
from table import neat, read, write

rewards = []


def reward(id, *entries):
    entries = [(ITEMS.get(code, code), count) for code, count in entries if count > 0]
    rewards.append([id, [code for code, _ in entries], [count for _, count in entries], []])


def resources(level):
    """Crystal and electricity, gas and antimatter that mean something at a base level."""
    rich = 9700 + 800 * max(0, level - 5)
    # Gas opens at level 10, antimatter at 15.
    gas = 0 if level < 10 else 1500 + 100 * (level - 10) if level < 15 else 2000 + 90 * (level - 15)
    antimatter = 0 if level < 15 else 380 + 17 * (level - 15)
    return rich, gas, antimatter


def scaled(level, factor):
    """Crystal and Electricity grow half as fast: those are what mines are for."""
    rich, gas, antimatter = resources(level)
    if factor != 1:
        rich, gas, antimatter = neat(rich * (1 + factor) / 2, 3), neat(gas * factor, 3), neat(antimatter * factor, 3)
    return (1, rich), (2, rich), (3, gas), (0, antimatter)


def upgrade(level):
    """Half of one, in pieces of a quarter of an hour or an hour."""
    seconds = int(read("building_data_building_data")[str(1000 + level)]["building_time"]) / 2
    item, length = (12113, 900) if seconds < 3000 else (12202, 3600)
    return item, max(1, round(seconds / length))


# The eight boxes of the daily missions, the first with resources alone. A full day is worth a twentieth of a commander
# level.
for box, factor in enumerate((1, 1.2, 1.5, 2, 2.5, 3, 4, 6), 1):
    for level in range(1, 31):
        more = ()
        if box > 1:
            learned = neat(experience(level) * (box - 1) / 28 / 20)
            more = supplies(level, upgrade(level), (box + 2) // 3), (104, max(learned, 10 * (box - 1)))
        reward(100000 + box * 100 + level, *scaled(level, factor), *more)


def income(level, hours):
    """What five mines of a level bring in so many hours, and gas and antimatter as they are worth."""
    rich = 5 * mines.income(level) * hours
    return ((1, neat(rich)), (2, neat(rich)), (3, neat(rich / mines.GAS) if level >= 10 else 0),
            (0, neat(rich / mines.ANTIMATTER) if level >= 15 else 0))


# Rescue missions by class: seconds, weight, hours of income, a gift, and five stories. A new one every two levels.
CLASSES = [
    ("E", 600, 27, .5, None, (
        "A miner has locked himself out of his shuttle. Bring a key, or a hammer.",
        "A research probe sings off key. Find out why.",
        "Two traders argue over one parking orbit. Calm them down.",
        "A mail drone has lost its way, and eleven thousand letters with it.",
        "The cook on Outpost 9 is out of salt. He says it is an emergency.")),
    ("D", 1200, 30, .8, None, (
        "A survey team forgot to pack fuel for the way back.",
        "The lighthouse on a dark moon has gone out. Somebody has to change the bulb.",
        "A tour ship is stuck in a ring of ice. The guests still enjoy the view.",
        "Miners heard knocking from inside an asteroid. Go and knock back.",
        "A weather station reports rain. There is no air there.")),
    ("C", 2400, 28, 1.3, (12101, 1), (
        "A freighter drifts without power. Its crew is burning the furniture.",
        "A colony ship needs an escort past a nest of raiders.",
        "An old minefield lies across a trade route. Clear a lane.",
        "A doctor must reach a plague ship before the plague reaches a port.",
        "A young captain took a shortcut through a storm. Lead her out.")),
    ("B", 9600, 11, 3, (12102, 1), (
        "Raiders hold a mining station and its whole shift. Take both back.",
        "A scientist has found something old and will not leave it. Bring him, or bring it.",
        "A battleship went silent behind the third moon. Listen closely.",
        "A jump gate flickers with forty ships inside. Hold it open.",
        "The envoy of a lost colony asks for a safe way home.")),
    ("A", 19200, 3, 5, (12103, 1), (
        "An admiral of the old fleet is alive, and a prisoner. He would like to retire.",
        "Aliens are building something large in the dark. Look at it, then come back.",
        "A whole convoy vanished between two beacons. Follow the crumbs.",
        "A sun is about to flare. Three stations have not been told.",
        "Somebody sells our codes. Find the market and close it.")),
    ("S", 43200, 1, 9, (12104, 1), (
        "A ship left for the edge of the galaxy a hundred years ago. Today it called for help.",
        "The first star chart ever drawn has surfaced, and everybody wants it. Fetch it first.",
        "A city in the clouds of a gas giant is sinking. Fifty thousand people need a lift.",
        "An alien fleet wants to surrender. It must be a trap. It may not be.",
        "There is a door in the middle of empty space. It is open.")),
]
missions = []
for level in range(1, 31):
    for place, (letter, seconds, weight, hours, gift, stories) in enumerate(CLASSES, 1):
        id = 200000 + 100 * place + level
        reward(id, *income(level, hours), (104, max(10 * place, neat(experience(level) * hours / 200))),
               *([supplies(level, gift, place - 2)] if gift else []))
        missions.append([100000 + 10000 * level + place, level, place, seconds, f"Class {letter} Adventure Mission",
                         stories[(level - 1) // 2 % 5], id, weight])
write("rescuemission_rescuemission", "id:int cityhalllevel:int missioncolor:int missionduration:int missionname:text "
      "missiondescription:text rewardid:int Freq:int", missions)

# Aliens on the star map: every win, and the first win over a level.
FIRST_KILL = (12101, 12201, 12501, 11501, 31001, 12102, 11901, 14009, 13041, 35001)
for level in range(1, 31):
    reward(400000 + level, (100, 1 + level // 4), (11208, packs(level)), (104, neat(20 * level ** 1.8)), (5, 10 * level))
    reward(410000 + level, (100, 10 + 5 * level), (104, neat(100 * level ** 1.8)), (FIRST_KILL[level % 10], 1 + level // 5))

# The alien siege: damage rewards by level, then the places one to ten of the Alliances and of the Commanders.
for level in range(1, 26):
    rich = neat(12000 * 1.16 ** (level - 1))
    reward(811000 + level, (1, rich), (2, rich), (5, 100 * level), (12113, (level + 2) // 3), *([(31002, level // 5)] if level > 4 else []))
PLACES = (1, .7, .5, .35, .3, .25, .2, .16, .13, .1)
for place, share in enumerate(PLACES, 1):
    reward(812000 + place, (100, neat(1500 * share)), (12103, round(10 * share)), (5, neat(20000 * share)),
           (31002, round(20 * share)))
    reward(813000 + place, (100, neat(3000 * share)), (12104, round(10 * share)), (11603, round(10 * share)),
           (35001, round(20 * share)))

# Letters: a founded Alliance, a joined one, an update. Who has founded one leads it, and cannot move to its leader.
reward(790001, (100, 200), (13022, 1), (11102, 1), (11202, 1))
reward(790002, (100, 50), (14003, 1), (12102, 2))
reward(790004, (100, 100), (12102, 2), (35001, 1))
reward(790005, (35001, 1))                                           # for a nebula

write("reward_reward", "id:int dis:ints num:ints Drop:ints", sorted(rewards))
