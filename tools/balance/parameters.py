"""Writes para_para: the numbers by which the server runs the game. What the client shows stands in para_client_client."""
from names import ITEMS, SHIPS
from table import read, write


def pairs(numbers, counts): return ",".join(f"{numbers[name]}*{count}" for name, count in counts.items())


shared = read("para_client_client")                     # the same rule under the same number
free = {"Value": -1, "Vector": ""}
RULES = {
    1: 1800,        # seconds between two repairs of the wall
    2: 200,         # durability that a repair restores, per mille
    3: 1800,        # seconds that a lost attack leaves the wall burning
    4: 10,          # durability that a fire takes every minute, per mille
    5: 300,         # the last seconds of an upgrade, which are free
    6: 20000,       # crystal of a new base
    7: 20000,       # electricity of a new base
    8: 400,         # credits of a new player
    9: 100,         # most energy
    10: 600,        # seconds until a unit of energy is back
    11: 259200,     # seconds for which a new base is shielded
    12: 1,          # fleets that a new base can send at once
    13: 1000,       # ships in a fleet without a Supply Depot
    14: 100,        # ships in a training order of the lowest docks, without Dock Add-ons
    15: 100,        # traps in a building order
    16: 200,        # traps that a base holds without an Energy Shield
    17: 125,        # credits for a day of the second builder robot
    18: 2,          # fewest days for which it is hired
    19: 5,          # rescue missions a day
    20: 200,        # paid supplies a day
    21: 10,         # credits for the first paid supply of a day
    22: 2,          # credits by which each further one is dearer
    23: 100,        # credits for a new merchant's stock
    24: 28800,      # seconds until the merchant brings a new one by himself
    25: 500,        # ships that come back damaged of those that fall away from home, per mille
    26: 700,        # the same for those that fall in defense of their base
    27: 500,        # share of its unprotected resources that a beaten base loses, per mille
    29: 40,         # seconds that a fleet of speed 1 takes for a tile of the star map
    30: 3,          # how much faster a scout is than an interceptor
    31: 5,          # energy for an attack on aliens
    32: 3600,       # seconds after which beaten aliens are replaced
    33: 7200,       # seconds after which an empty resource point is replaced
    36: 50,         # members of a new alliance
    38: 10,         # donations in a row before the pause
    39: 1800,       # seconds that each donation adds to the pause
    40: "Galaxy [%d]",
    41: 100,        # lines of chat that are kept for each channel
    42: 200,        # mails that are kept for each player
    43: 2592000,    # seconds for which a mail is kept
    # ships of a new base, and items of a new player
    71: pairs(SHIPS, {"Sparrowhawk": 300, "Pike": 300, "Slinger": 300, "Ember": 100}),
    72: pairs(ITEMS, {"Speed-Up 5 min": 3, "Speed-Up 1 h": 1, "New Name": 1, "New Portrait": 1}),
    73: 100,        # credits for renaming a commander
    75: 172800,     # seconds for which a new player has the second builder robot
    77: 14400,      # seconds until the next round of online rewards
    78: 60,         # seconds that a player may be gone without counting as offline
    79: pairs(ITEMS, {"10,000 Crystal": 3, "10,000 Electricity": 3, "Speed-Up 5 min": 5}),  # in a new player's first mail
}

rows = []
for key in [*range(1, 28), *range(29, 81)]:
    value = RULES.get(key)
    same = shared.get(str(key), free)
    if value is None: rows.append([key, same["Value"], same["Vector"], "-1"])
    elif key == 40: rows.append([key, -1, "", value])
    elif isinstance(value, str): rows.append([key, -1, value, "-1"])
    else: rows.append([key, value, "", "-1"])
write("para_para", "id:int Value:int Vector:pairs String:text", rows)
