"""Writes alliance_technology_index and alliance_technology_data: what an alliance researches together.

A level takes a steady amount of contribution more than the one before. Groups open with the total of all levels, see
alliance_technology_group: each needs fewer than the groups before it can give. Effects 3001, 5001 and 5003 say what a
level adds, the others what all levels give together: common/Alliances.h.
"""
from table import write

DONATION = {1: 3000, 2: 5000, 3: 8000, 4: 12000, 5: 20000}
# name, levels, stars, description, icon, effect kind, its value at the first level, what each level adds,
# contribution for the first level, what each level adds
TECHNOLOGIES = {
    1: [
        ("Grand Alliance 1", 4, 3, "Increase max Alliance Members.", "alliancesciencetb_06", 5001, 5, 0, 8000, 12000),
        ("Alliance Guild 1", 10, 5, "Reduce construction and building upgrade time.", "alliancesciencetb_05", 3001, 5, 0, 64000, 32000),
        ("Troop Expansion", 5, 2, "Add empty slots for team attacks.", "alliancesciencetb_02", 5002, 5, 5, 40000, 38000),
        ("Colossal Legion", 14, 2, "Increase the max Rallied Troops in the Hall of War.", "alliancesciencetb_03", 5003, 10000, 0, 60000, 20000),
        ("City Defense Construction 1", 5, 4, "Speed up Trap building for Alliance Members.", "alliancesciencetb_04", 5018, 20, 20, 30000, 20000),
        ("Alliance Defense", 5, 3, "Decrease trap losses.", "alliancesciencetb_01", 5004, 20, 20, 40000, 25000),
        ("Precious Friendship 1", 1, 1, "Increase time reduction from Alliance Help", "_0011_Assembly70", 5005, 30, 0, 50000, 0),
    ],
    2: [
        ("Interceptor Elite", 20, 5, "Increase Interceptor damage for all Alliance Members.", "_0001_Assembly73", 5006, 5, 5, 80000, 20000),
        ("Frigate Elite", 20, 5, "Increase Frigate damage for all Alliance Members.", "_0006_Assembly63", 5007, 5, 5, 80000, 20000),
        ("Cruiser Elite", 20, 5, "Increase Cruiser damage for all Alliance Members.", "_0004_Assembly60", 5008, 5, 5, 80000, 20000),
        ("Destroyer Elite", 20, 5, "Increase Destroyer damage for all Alliance Members.", "alliancesciencetb_07", 5009, 5, 5, 80000, 20000),
        ("Common Course", 10, 4, "Increase the speed of rallied fleets.", "alliancesciencetb_08", 5011, 10, 10, 90000, 30000),
    ],
    3: [
        ("Grand Alliance 2", 5, 4, "Increase max Alliance Members.", "alliancesciencetb_06", 5001, 5, 0, 200000, 60000),
        ("Alliance Guild 2", 10, 5, "Reduce construction and building upgrade time.", "alliancesciencetb_05", 3001, 10, 0, 220000, 50000),
        ("Shared Freight", 10, 4, "Send more goods to Alliance Members at once.", "alliancesciencetb_09", 5013, 20000, 20000, 160000, 40000),
        ("Trade Lanes", 10, 4, "Goods reach Alliance Members sooner.", "alliancesciencetb_10", 5014, 20, 20, 160000, 40000),
        ("Open Gates", 10, 5, "Make room for more reinforcements in every Base.", "alliancesciencetb_11", 5015, 2000, 2000, 200000, 45000),
        ("Alliance Academy", 10, 5, "Increase the research speed of all Alliance Members.", "alliancesciencetb_12", 5010, 10, 10, 220000, 50000),
    ],
    4: [
        ("Many Hands", 5, 4, "Every task can be helped more often.", "_0011_Assembly70", 5016, 1, 1, 300000, 100000),
        ("Alliance Vault", 10, 4, "Protect more resources in the Depots of all Alliance Members.", "alliancesciencetb_13", 5012, 20000, 20000, 260000, 60000),
        ("City Defense Construction 2", 10, 5, "Speed up Trap building for Alliance Members.", "alliancesciencetb_04", 5018, 20, 20, 280000, 60000),
        ("Allied Shields", 10, 5, "Reinforcements take less damage.", "alliancesciencetb_14", 5021, 10, 10, 320000, 70000),
        ("United Front", 10, 5, "Rallied fleets hit harder.", "alliancesciencetb_15", 5023, 10, 10, 360000, 80000),
    ],
    5: [
        ("Grand Alliance 3", 5, 5, "Increase max Alliance Members.", "alliancesciencetb_06", 5001, 5, 0, 600000, 200000),
        ("Colossal Legion 2", 10, 5, "Increase the max Rallied Troops in the Hall of War.", "alliancesciencetb_03", 5003, 20000, 0, 500000, 120000),
        ("Rapid Relief", 10, 5, "Reinforcements arrive sooner.", "alliancesciencetb_16", 5022, 20, 20, 480000, 110000),
        ("Open Purses", 10, 4, "Every donation counts for more.", "alliancesciencetb_17", 5020, 20, 20, 450000, 100000),
        ("Twin Studies", 10, 5, "A donation may count twice.", "alliancesciencetb_18", 5019, 10, 10, 550000, 130000),
    ],
}

index, data = [], []
for group, technologies in TECHNOLOGIES.items():
    for number, (name, levels, stars, text, icon, effect, value, more, points, step) in enumerate(technologies, 1):
        technology, donation = group * 100 + number, (1, DONATION[group])
        index.append([technology, name, levels, group, stars, *donation, *donation, 20, 10, 30, *donation, 15, 10, 30, text, icon])
        for level in range(1, levels + 1 + (technology == 104)):       # the legion has a level more than its list says
            time = 60600 + 1400 * (level - 1) + 400 * (level - 1) * (level - 2)
            data.append([technology * 100 + level, level, time, points + step * (level - 1), effect, value + more * (level - 1)])
write("alliance_technology_index", """id:int Name:text MaxLevel:int Group:int Star:int Res1:int Cost1:int Res2:int Cost2:int Chance2:int
    Gems2:int GemsChance2:int Res3:int Cost3:int Chance3:int Gems3:int GemsChance3:int TechInfo:text icon:text""", index)
write("alliance_technology_data", "id:int Level:int Time:int Points:int BffType:int BuffValue:int", data)
