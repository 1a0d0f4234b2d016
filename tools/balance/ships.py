"""Writes ship_ship and monster_monster: what flies, what lies in wait, and what they meet.

The interceptor is the measure. The other classes have its strength in another shape: what a class hits at once it hits less hard
(interceptors reach three stacks, frigates two, cruisers all, destroyers one), and the later its dock, the dearer and stronger it is.
"""
from table import write

TIERS = range(1, 9)
#             crystal, electricity, gas, antimatter of an interceptor, in thousandths
COSTS = [(24000, 36000, 0, 0), (40000, 60000, 0, 0), (0, 150000, 0, 0), (42000, 105000, 10500, 0), (56000, 140000, 14000, 0),
         (0, 252000, 18000, 0), (90000, 135000, 18750, 3750), (110000, 165000, 22900, 4600)]
CARGO = [9, 9, 10, 10, 11, 11, 12, 12]                  # the other classes' holds grow with their tiers
REPAIR = [11399, 15600, 21000, 27599, 35400, 44400, 54600, 66000]

# class: names by tier, figure, worth (cost, time, power), attack, defense, hit points, speed, cargo, range
CLASSES = [
    ("Interceptor", "self_gun1", 1, 1, 1, 1, 8, 1, 6,
     ["Sparrowhawk", "Kestrel", "Merlin", "Harrier", "Osprey", "Goshawk", "Peregrine", "Gyrfalcon"]),
    ("Frigate", "self_tropedo1", 1.1, 1.4, 1.1, 1.2, 7, 1.3, 9,
     ["Pike", "Barracuda", "Moray", "Marlin", "Mako", "Hammerhead", "Orca", "Leviathan"]),
    ("Cruiser", "self_missile1", 1.25, 0.7, 1.2, 1.3, 6, 1.6, 14,
     ["Slinger", "Longbow", "Arbalest", "Ballista", "Onager", "Mangonel", "Trebuchet", "Siegebreaker"]),
    ("Destroyer", "self_laser1", 1.4, 2.8, 1.2, 1.2, 5, 2, 18,
     ["Ember", "Flare", "Corona", "Zenith", "Pulsar", "Quasar", "Nova", "Hypernova"]),
]
# Critical hits and dodged shots by class, per mille. The interceptor, the measure, knows neither.
LUCK = {1: (0, 0), 2: (50, 60), 3: (80, 0), 4: (100, 30)}
# A trap is cheap, has no upkeep and never leaves.
TRAPS = [
    ("Funnel", 0.8, 0.6, 0.5, ["Scout Funnel", "Guard Funnel", "Lancer Funnel", "Sovereign Funnel"]),
    ("Phaser", 1.1, 0.7, 0.6, ["Meson Spark", "Meson Phaser", "Meson Lance", "Meson Storm"]),
    ("Blaster", 1.4, 0.8, 0.7, ["Electron Blaster", "Electron Scatter", "Electron Cascade", "Electron Tempest"]),
    ("Mine", 2, 0.4, 0.3, ["Drift Mine", "Cluster Mine", "Gravity Mine", "Void Mine"]),
]


def attack(tier): return 2000 + 800 * (tier - 1) + 100 * (tier - 1) * (tier - 2)
def key(tier, job): return 90000001 + 10 * (tier - 1) + job - 1
def even(value): return round(value / 10) * 10          # thousandths: the last digit would show nowhere


rows = []
for tier in TIERS:
    for job, (name, figure, worth, hits, shield, hull, speed, cargo, reach, names) in enumerate(CLASSES, 1):
        crystal, electricity, gas, antimatter = (round(cost * worth) for cost in COSTS[tier - 1])
        if job in (2, 4): crystal, electricity = electricity, crystal
        rows.append([
            key(tier, job), names[tier - 1], job, tier, round(REPAIR[tier - 1] * 0.0015 * worth), crystal, electricity, gas, antimatter,
            even(625 / 3 * tier * worth), round(REPAIR[tier - 1] * worth), crystal // 2, electricity // 2, gas * 3, antimatter * 12,
            even(attack(tier) * hits), even(4 * attack(tier) * shield), even(10 * attack(tier) * hull), speed,
            round(CARGO[tier - 1] * cargo * (1 if job == 1 else (tier + 1) / 2)), reach, even(attack(tier) / 2 * worth), job * 100 + 10000, f"{name} Lv.{tier}",
            "gobattle.wav", "dead.wav", f"{name}_shipbig_Ship{tier}", "-1", figure, *LUCK[job]])
for tier in range(1, 5):
    strength = attack(2 * tier - 1)                     # a trap's tier is worth two of a ship's
    for job, (name, hits, shield, hull, names) in enumerate(TRAPS, 5):
        cost = even(5 * strength * (hits + shield + hull))
        gas = even(cost / 40) if tier > 2 else 0
        rows.append([
            key(tier, job), names[tier - 1], job, tier, (8, 14, 24, 38)[tier - 1], cost, cost // 2, gas, 0, 0, 0, 0, 0, 0, 0,
            even(strength * hits), even(4 * strength * shield), even(10 * strength * hull), 0, 0, (8, 12, 10, 2)[job - 5],
            even(strength * 0.4), -1, f"{name} Lv.{tier}", "-1", "-1", f"Trap_shipbig_{name}{tier}", "-1", "-1", 0, 0])
# The two turrets of the base. Their strength is that of their building, so only their name and picture count here.
for tier, name in ((1, "Port Turret"), (2, "Starboard Turret")):
    rows.append([key(tier, 9), name, 9, tier, *[0] * 18, -1, name, "-1", "-1", f"Trap_shipbig_Turret{tier}", "-1", "-1", 0, 0])
write("ship_ship", """id:int ship_name:text Job:int ship_tier:int building_time:int crystal_cost:int elec_cost:int gas_cost:int
    am_cost:int upkeep:int repair_time:int crystal_recost:int elec_recost:int gas_recost:int am_recost:int Atk:int Shield:int Hp:int
    MoveSpeed:int ResWeight:int Range:int Pow:int attackskillid:int Desc:text gobattle_sfx:text dead_sfx:text img_resource:text
    icon_resource:text Animation:text base_cri:int base_dog:int""", sorted(rows))

# Enemies. The first twelve interceptors are built like the player's, and so are those that a new player meets. All others have more
# guns than hull: a battle between equals is over within a minute. Snipers are nearly nothing but guns: who fires first wins, so no
# shot at them goes astray by chance.
SOLID, SWIFT, SNIPER = (1, 1, 1), (6.5, .2, .28), (48, .2, .04)      # attack, defense, hit points
KINDS = {level: (level, SWIFT) for level in range(1, 31)}
KINDS |= {30 + level: (level, SWIFT) for level in range(1, 13)}      # what the first interceptors would be like
KINDS |= {100 + level: (level, SNIPER) for level in range(1, 31)}
rows = []
for job, (name, _, _, hits, shield, hull, *_) in enumerate(CLASSES, 1):
    for row, (level, build) in KINDS.items():
        points, shape = 16000 + 3000 * (level - 1), ("", "2", "3", "4")[(level - 1) % 4]
        if job == 1 and row <= 12:
            points, build, shape = 16000 + 6660 * (level - 1) + 180 * (level - 1) * (level - 2), SOLID, ""
        critical, dodged = LUCK[job]
        rage, skin, life = (1.3 + 1 / 12, 1 / 1.2, .75) if job > 1 and row == 1 else build
        rows.append([
            job * 1000 + row, f"{name}{row}", "-1", "-1", job, even(points / 10 * hits * rage),
            even(points * 0.4 * shield * skin), even(points * hull * life), critical, 0 if build == SNIPER else dodged, job * 100 + 1,
            "enemy_" + ("gun", "tropedo", "missile", "laser")[job - 1] + shape, 35, 95, "dead.wav", "hurt.wav"])
write("monster_monster", """id:int Name:text Describe:text Resource:text Job:int Atk_value:int Pd:int Hp:int base_cri:int base_dog:int
    Attack:int Animation:text Offset_Y:int Offset_Bar:int dead_sfx:text hurt_sfx:text""", rows)
