"""Writes technology_index and technology_data: the research units of the Academy and their levels.

Groups 4 and 5 are not open yet and have no units. A unit's place in its group is also the number of its node in the tree.
"""
from itertools import accumulate

from mines import ANTIMATTER, GAS
from table import along, neat, write

# What the first level costs in all, counted in crystal, takes, and adds in power, by the Academy level it needs. Only these few are
# cheap. All others are an aim: they cost as much as a building of their time, and one notices what they bring.
CHEAP = {101: (600, 1800), 102: (600, 1800), 103: (6000, 10800), 104: (16200, 9000), 105: (16200, 9000)}
COST = {1: 4000, 3: 10000, 5: 30000, 7: 70000, 10: 150000, 15: 600000, 20: 1600000, 25: 2800000, 30: 4500000}
TIME = {1: 1800, 5: 7200, 10: 14400, 20: 36000, 30: 72000}
POWER = {1: 4, 5: 40, 7: 200, 10: 300, 20: 1200, 30: 3500}
# How much more each level costs and takes than the first. Not by sum(): since Python 3.12 that rounds in another way.
COST_GROWTH = [*accumulate([0, .3, .4, .5, .5, .6, .6, .7, .7, .8, .8, .9, .9, 1, 1])]
TIME_GROWTH = [*accumulate([0, .1, .2, .2, .2, .2, .3, .3, .3, .3, .4, .4, .4, .5, .5])]

# name, levels, Academy level, units of the group that come before, description, icon, effect kind, its value per level
UNITS = {
    1: [
        ("Crystal Refine I", 5, 1, [], "Increase Crystal Income", "techicon_temp_40_64_10", 4001, 20),
        ("Solar Sail I", 5, 1, [], "Increase Electricity Income", "techicon_temp_12_64_6", 4003, 20),
        ("Space Compression I", 5, 5, [1, 2], "Increase Protected Resources In Depot", "techicon_temp_3_64_16", 4010, 2000),
        ("Hyper Drill I", 15, 7, [3], "Increase Crystal Gathering Speed", "techicon_temp_12_64_8", 4002, 10),
        ("Transfer Beams I", 15, 7, [3], "Increase Electricity Gathering Speed", "techicon_temp_76_64_13", 4004, 10),
        ("Gas Purification I", 5, 10, [4, 5], "Increase Gas Income", "techicon_temp_16_64_13", 4005, 50),
        ("Deep Exploitation I", 15, 11, [6], "Increase Gas Gathering Speed", "techicon_temp_97_64_15", 4006, 20),
        ("Antimatter Generator I", 5, 15, [7], "Increase Antimatter Income", "techicon_temp_48_64_14", 4007, 50),
        ("Anti-Field Probe I", 15, 16, [8], "Increase Antimatter Gathering Speed", "techicon_temp_84_64_4", 4008, 20),
        ("Bit Drone I", 5, 16, [8], "Increase Credit Gathering Speed", "techicon_temp_99_64_2", 4009, 50),
        ("Crystal Refine II", 15, 17, [9, 10], "Increase Crystal Income", "techicon_temp_40_64_10", 4001, 30),
        ("Solar Sail II", 15, 17, [9, 10], "Increase Electricity Income", "techicon_temp_12_64_6", 4003, 30),
        ("Space Compression II", 10, 18, [11, 12], "Increase Protected Resources In Depot", "techicon_temp_3_64_16", 4010, 20000),
        ("Hyper Drill II", 15, 20, [13], "Increase Crystal Gathering Speed", "techicon_temp_12_64_8", 4002, 20),
        ("Transfer Beams II", 15, 20, [13], "Increase Electricity Gathering Speed", "techicon_temp_76_64_13", 4004, 20),
        ("Gas Purification II", 15, 22, [14, 15], "Increase Gas Income", "techicon_temp_16_64_13", 4005, 30),
        ("Deep Exploitation II", 15, 24, [16], "Increase Gas Gathering Speed", "techicon_temp_97_64_15", 4006, 20),
        ("Antimatter Generator II", 15, 26, [17], "Increase Antimatter Income", "techicon_temp_48_64_14", 4007, 30),
        ("Anti-Field Probe II", 15, 28, [18], "Increase Antimatter Gathering Speed", "techicon_temp_84_64_4", 4008, 20),
        ("Bit Drone II", 10, 28, [18], "Increase Credit Gathering Speed", "techicon_temp_99_64_2", 4009, 30),
    ],
    2: [
        ("Builder Drones I", 5, 1, [], "Increase Construction Speed", "techicon_builder", 3001, 30),
        ("Shared Notes I", 5, 2, [1], "Increase Research Speed", "techicon_research", 3002, 40),
        ("Spare Bays I", 5, 3, [1], "Increase Repair Capacity", "techicon_bays", 3006, 100),
        ("Cargo Nets I", 10, 5, [2], "Increase Cargo Of Every Ship", "techicon_cargo", 3005, 30),
        ("Welding Arms I", 10, 5, [3], "Increase Repair Speed", "techicon_repair", 3008, 50),
        ("Lean Reactors I", 10, 7, [4, 5], "Reduce Fleet Upkeep", "techicon_upkeep", 3004, 30),
        ("Rapid Chargers", 5, 9, [6], "Increase Energy Recovery", "techicon_energy", 3012, 50),
        ("Salvaged Parts I", 10, 9, [6], "Reduce Repair Costs", "techicon_parts", 3009, 30),
        ("Layered Vaults", 10, 12, [7, 8], "Increase Depot Capacity", "techicon_temp_3_64_16", 4011, 50),
        ("Builder Drones II", 15, 14, [9], "Increase Construction Speed", "techicon_builder", 3001, 15),
        ("Shared Notes II", 15, 14, [9], "Increase Research Speed", "techicon_research", 3002, 20),
        ("Spare Bays II", 15, 17, [10], "Increase Repair Capacity", "techicon_bays", 3006, 500),
        ("Cargo Nets II", 15, 17, [11], "Increase Cargo Of Every Ship", "techicon_cargo", 3005, 20),
        ("Welding Arms II", 15, 20, [12, 13], "Increase Repair Speed", "techicon_repair", 3008, 30),
        ("Lean Reactors II", 15, 23, [14], "Reduce Fleet Upkeep", "techicon_upkeep", 3004, 20),
        ("Salvaged Parts II", 15, 23, [14], "Reduce Repair Costs", "techicon_parts", 3009, 20),
    ],
    3: [
        ("Flight School I", 5, 1, [], "Increase Ship Training Speed", "techicon_training", 1004, 50),
        ("Second Fleet", 1, 3, [1], "Increase The Number Of Marches", "techicon_fleet", 1002, 1),
        ("Tracer Rounds", 10, 4, [1], "Increase Interceptor Attack", "techicon_attack1", 1009, 30),
        ("Tuned Engines I", 10, 5, [2, 3], "Increase March Speed", "techicon_engine", 1006, 30),
        ("Heavy Torpedoes", 10, 6, [4], "Increase Frigate Attack", "techicon_attack2", 1010, 30),
        ("Close Formation I", 5, 6, [4], "Increase March Size", "techicon_formation", 1001, 100),
        ("Smart Missiles", 10, 8, [5], "Increase Cruiser Attack", "techicon_attack3", 1011, 30),
        ("Third Fleet", 1, 9, [6], "Increase The Number Of Marches", "techicon_fleet", 1002, 1),
        ("Focused Lasers", 10, 10, [7], "Increase Destroyer Attack", "techicon_attack4", 1012, 30),
        ("Alien Studies", 10, 10, [8], "Increase Attack Against Aliens", "techicon_alien", 3011, 50),
        ("Evasive Flight", 10, 12, [9, 10], "Increase Interceptor Defense", "techicon_defense1", 1013, 20),
        ("Frigate Plating", 10, 12, [9, 10], "Increase Frigate Defense", "techicon_defense2", 1014, 20),
        ("Point Defense", 10, 14, [11], "Increase Cruiser Defense", "techicon_defense3", 1015, 20),
        ("Mirror Armor", 10, 14, [12], "Increase Destroyer Defense", "techicon_defense4", 1016, 20),
        ("Fourth Fleet", 1, 16, [13, 14], "Increase The Number Of Marches", "techicon_fleet", 1002, 1),
        ("Flight School II", 15, 17, [15], "Increase Ship Training Speed", "techicon_training", 1004, 30),
        ("Tuned Engines II", 15, 17, [15], "Increase March Speed", "techicon_engine", 1006, 20),
        ("Sealed Cockpits", 15, 19, [16], "Increase Interceptor Life", "techicon_life1", 1017, 10),
        ("Double Hulls", 15, 19, [17], "Increase Frigate Life", "techicon_life2", 1018, 10),
        ("Damage Control", 15, 21, [18], "Increase Cruiser Life", "techicon_life3", 1019, 10),
        ("Reserve Shields", 15, 21, [19], "Increase Destroyer Life", "techicon_life4", 1020, 10),
        ("Close Formation II", 15, 23, [20, 21], "Increase March Size", "techicon_formation", 1001, 1000),
        ("Fifth Fleet", 1, 25, [22], "Increase The Number Of Marches", "techicon_fleet", 1002, 1),
        ("Mass Production", 15, 25, [22], "Reduce Ship Training Costs", "techicon_costs", 1005, 20),
    ],
    6: [
        ("Thick Walls I", 5, 2, [], "Increase Base Defense", "techicon_wall", 2001, 200),
        ("Trap Workshop", 10, 3, [1], "Increase Trap Building Speed", "techicon_workshop", 2003, 50),
        ("Hidden Depots", 10, 5, [1], "Increase Trap Capacity", "techicon_traps", 2004, 50),
        ("Funnel Pilots", 10, 6, [2], "Increase Funnel Attack", "techicon_funnel", 2006, 30),
        ("Phaser Coils", 10, 8, [3], "Increase Phaser Attack", "techicon_phaser", 2007, 30),
        ("Turret Loaders", 10, 9, [4, 5], "Increase Turret Fire Rate", "techicon_turret", 2021, 30),
        ("Blaster Arrays", 10, 11, [6], "Increase Blaster Attack", "techicon_blaster", 2008, 30),
        ("Proximity Fuses", 10, 11, [6], "Increase Mine Attack", "techicon_mine", 2009, 30),
        ("Home Advantage", 10, 14, [7, 8], "Increase Attack Of Defending Ships", "techicon_home", 2010, 30),
        ("Thick Walls II", 15, 16, [9], "Increase Base Defense", "techicon_wall", 2001, 2000),
        ("Turret Calibers", 15, 16, [9], "Increase Turret Attack", "techicon_turret", 2020, 30),
        ("Ring of Steel", 15, 19, [10, 11], "Increase Defense Of Defending Ships", "techicon_ring", 2011, 20),
        ("Open Hangars", 10, 22, [12], "Increase Room For Reinforcements", "techicon_hangar", 2018, 2000),
        ("Field Medics", 10, 22, [12], "Save More Ships When Your Base Is Attacked", "techicon_medic", 2022, 20),
    ],
}


def shares(unit, academy):
    """Of crystal, electricity, gas and antimatter. A unit that is about one of the first two is paid mostly in it."""
    if unit in (101, 102): return (1, 0, 0, 0) if unit == 101 else (0, 1, 0, 0)
    gas, antimatter = 0.15 * (academy > 10), 0.1 * (academy > 15)
    crystal = {104: 7 / 9, 105: 2 / 9, 111: 7 / 9, 112: 2 / 9, 114: 7 / 9, 115: 2 / 9}.get(unit, 0.6)
    return crystal * (1 - gas - antimatter), (1 - crystal) * (1 - gas - antimatter), gas / GAS, antimatter / ANTIMATTER


index, data = [], []
for group, units in UNITS.items():
    for number, (name, levels, academy, before, text, icon, effect, value) in enumerate(units, 1):
        unit = group * 100 + number
        former = [group * 100 + other for other in before] + [-1] * (4 - len(before))
        index.append([unit, name, levels, group, *former, f"FileNode_{number}", text, icon])
        cost, time = CHEAP.get(unit) or (neat(along(COST, academy), 3), neat(along(TIME, academy), 3))
        power = neat(along(POWER, academy))
        if levels == 1:                                                        # a whole fleet more; the second one on the first day
            cost, time, power = 4 * cost, (3 if academy > 3 else 1) * time, 5 * power
        for level in range(1, levels + 1):
            price = cost * (1 + COST_GROWTH[level - 1])
            data.append([unit * 100 + level, level, round(time * (1 + TIME_GROWTH[level - 1])),
                         *(neat(price * share, 4) for share in shares(unit, academy)), effect, value * level, academy, power * level])
write("technology_index", """id:int Name:text MaxLevel:int Group:int former1:int former2:int former3:int former4:int Display_node:text
    ThechInfo:text icon:text""", index)
write("technology_data", """id:int Level:int Time:int Crys:int Solar:int Gas:int Am:int BffType:int BuffValue:int DependLvevl:int
    Power:int""", data)
