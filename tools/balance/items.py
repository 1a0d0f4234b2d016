"""items_Item: everything a player can own, and the reward codes.

`item_paratype` says what an item does and `para_changenum` how much:
  1, 3, 4, 5   electricity, gas, crystal, antimatter: the amount
  21 to 26     speed-ups (any, building, repair, research, training, traps): seconds
  27           march speed-up: per cent of the time left
  31, 33 to 35 production boosts (electricity, gas, crystal, antimatter): seconds
  36, 38 to 43, 45  base buffs, the kinds of city_buff_sheet: seconds
  51           recall of a fleet
  52           the second build robot: seconds of rent
  53 to 55     random, free and alliance relocation of the base
  57, 58       new name, new portrait
  59           material for building levels
  60 to 63     credits, commander experience, energy, honor: the amount
  64           a crate: the drop_data list it is filled from
  65           a crate with what the Base lacks most: thousandths of what is missing
Boosts and buffs name their effect in `enhance` (Enhance_data) and `enhance_value` (tenths of a per cent).
"""
from table import write

HOT, RESOURCES, WAR, BUFFS, OTHER, NOT_SOLD = 1, 2, 3, 4, 5, -1
NO, COUNT, ONE = -1, 1, 2  # used from the bag: not at all, as many as chosen, one at once
MINUTE, HOUR, DAY = 60, 3600, 86400

rows = []


def item(id, name, quality, text, icon, use, kind, amount=1, price=-1, tab=NOT_SOLD, effect=(-1, -1)):
    assert len(name) <= 24, name
    assert len(text) <= 90, text
    rows.append([id, name, quality, text, icon, use, kind, amount, -1, *effect, price, tab])


# Reward codes: resources, credits and experience in reward lists. Never in the bag.
item(0, "Antimatter", 4, "Rare, costly and not to be dropped.", "item_icon_antimatter", NO, 5)
item(1, "Crystal", 1, "What ships and buildings are made of.", "item_icon_crystal", NO, 4)
item(2, "Electricity", 1, "It keeps the lights on and the fleets flying.", "item_icon_electricity", NO, 1)
item(3, "Gas", 2, "Fuel for the better engines.", "item_icon_gas", NO, 3)
item(4, "Credits", 4, "The one money that every port accepts.", "item_icon_credits", NO, 60)
item(5, "Honor", 3, "A good name. Alliance stores take it as payment.", "item_icon_honor", NO, 63)
item(100, "Credits", 4, "The one money that every port accepts.", "item_icon_credits", NO, 60)
item(102, "Experience", 2, "Earned by building. It takes your Commander to the next level.", "item_icon_experience", NO, 61)
item(104, "Commander Experience", 2, "Earned by deeds. It takes your Commander to the next level.", "item_icon_experience", NO, 61)

# Resource packs: amount, quality, price, tab. The six that are sold cost what the shortage of a resource costs.
RICH = [(10000, 1, 40, 2), (50000, 3, 160, 2), (150000, 4, 400, 2), (500000, 5, 1200, 2), (1500000, 6, 3300, 2),
        (5000000, 6, 10000, 2), (100, 1, 0, -1), (1000, 1, 4, -1), (30000, 2, 100, -1), (2000, 2, 8, -1),
        (4000, 2, 16, -1), (5000, 2, 20, -1), (8000, 2, 32, -1), (1000000, 5, 2400, -1)]
GAS = [(1700, 1, 40, 2), (8300, 3, 160, 2), (25000, 4, 400, 2), (83000, 5, 1200, 2), (250000, 6, 3300, 2),
       (830000, 6, 10000, 2), (200, 1, 5, -1), (800, 1, 19, -1), (170000, 5, 2400, -1)]
ANTIMATTER = [(420, 1, 40, 2), (2100, 3, 160, 2), (6300, 4, 400, 2), (21000, 5, 1200, 2), (63000, 6, 3300, 2),
              (210000, 6, 10000, 2), (50, 1, 5, -1), (200, 1, 19, -1), (43000, 5, 2400, -1)]
for first, word, icon, kind, packs in ((11101, "Crystal", "crys", 4, RICH), (11201, "Electricity", "elec", 1, RICH),
                                       (11301, "Gas", "gas", 3, GAS), (11401, "Antimatter", "anti", 5, ANTIMATTER)):
    for place, (amount, quality, price, tab) in enumerate(packs):
        name = f"{amount:,} {word}"
        item(first + place, name, quality, f"Use this to get {name}.", f"item_icon_rexbox_{icon}", COUNT, kind, amount,
             price, tab)

# Energy, experience, honor, crates
for id, name, quality, amount, price, tab, text in (
        (11501, "Energy Cell", 1, 10, 50, OTHER, "Restores 10 Energy. Enough for two small battles."),
        (11502, "Energy Pack", 2, 25, 115, OTHER, "Restores 25 Energy. Handle with gloves."),
        (11503, "Energy Tank", 3, 50, 215, OTHER, "Restores 50 Energy. Keep it away from the galley stove."),
        (11504, "Energy Core", 4, 100, 400, OTHER, "Restores 100 Energy. A good evening of campaigning."),
        (11506, "Fusion Core", 5, 200, 750, NOT_SOLD, "Restores 200 Energy. It hums in a friendly way.")):
    item(id, name, quality, text, f"item_icon_energy{id - 11500}", COUNT, 62, amount, price, tab)
for id, name, quality, amount, price, text in (
        (11601, "Flight Log", 1, 500, 40, "500 Commander Experience, in clear handwriting."),
        (11602, "Patrol Log", 2, 2000, 150, "2,000 Commander Experience. Nothing happened, in detail."),
        (11603, "Battle Log", 3, 10000, 680, "10,000 Commander Experience. Some pages are singed."),
        (11604, "Campaign Log", 4, 30000, 1900, "30,000 Commander Experience in three heavy volumes."),
        (11606, "Admiral Log", 6, 300000, 17000, "300,000 Commander Experience: the work of a lifetime.")):
    item(id, name, quality, text, f"item_icon_log{id - 11600}", COUNT, 61, amount, price)
for id, name, quality, amount, price, text in (
        (11801, "Honor Pin", 1, 500, 3, "500 Honor to spend in the Alliance store."),
        (11802, "Honor Medal", 2, 1000, 5, "1,000 Honor to spend in the Alliance store."),
        (11803, "Honor Star", 3, 3000, 15, "3,000 Honor to spend in the Alliance store.")):
    item(id, name, quality, text, f"item_icon_medal{id - 11800}", COUNT, 63, amount, price)
item(31001, "Supply Crate", 2, "Resources, a speed-up or a surprise. The label came off.", "item_icon_crate1", COUNT, 64, 310001, 20)
item(31002, "Heavy Supply Crate", 3, "Takes two to carry. Resources, a long speed-up or a surprise.", "item_icon_crate2", COUNT, 64,
     310002, 90)
item(35001, "Commander Crate", 4, "Sealed for your eyes only. Credits, Energy or something rare.", "item_icon_crate3",
     COUNT, 64, 350001, 150)
item(31003, "Quartermaster Crate", 3, "What your Base lacks most for its next Command Center, or time to build it.", "item_icon_crate4",
     COUNT, 65, 80)

# Marches
item(11901, "Afterburner", 2, "Cuts the time a march still needs by 25%.", "item_icon_march25", NO, 27, 25, 100, WAR)
item(11902, "Jump Drive", 4, "Cuts the time a march still needs by half.", "item_icon_march50", NO, 27, 50, 200, WAR)
item(14013, "Recall Beacon", 3, "Calls a fleet home before it has reached its target.", "item_icon_recall", NO, 51, 1,
     200, WAR)

# Speed-ups cost a little less than the same time bought on the spot.
for first, kind, icon, word, use in (
        (12101, 21, "any", "", "any work in your Base"), (12201, 22, "build", "Build ", "the work on a building"),
        (12301, 23, "repair", "Repair ", "the repair of ships"), (12401, 24, "research", "Research ", "research"),
        (12501, 25, "train", "Training ", "the building of ships")):
    for place, quality, time, text, price, own, tab in (
            (0, 1, 5 * MINUTE, "5 minutes", 12, 10, 1), (1, 2, HOUR, "1 hour", 140, 125, 1),
            (2, 3, 3 * HOUR, "3 hours", 380, 340, 1), (3, 4, 8 * HOUR, "8 hours", 950, 850, 1),
            (4, 5, DAY, "1 day", 2800, 0, 1), (11, 1, MINUTE, "1 minute", 3, 0, -1),
            (12, 2, 15 * MINUTE, "15 minutes", 35, 0, -1)):
        if kind != 21 and place > 3:
            continue
        short = text.replace("minutes", "min").replace("minute", "min").replace("hours", "h").replace("hour", "h")
        tab = tab if kind == 21 else WAR if kind in (23, 25) else OTHER
        item(first + place, f"{word}Speed-Up {short}", quality, f"Takes {text} off {use}.", f"item_icon_speed_{icon}_{short.replace(' ', '')}", NO, kind, time,
             price if kind == 21 else own, tab)
item(12601, "Trap Speed-Up 5 min", 1, "Takes 5 minutes off the building of traps.", "item_icon_speed_trap_5min", NO, 26,
     5 * MINUTE, 10)

# Production boosts
for id, kind, name, building, price, effect, icon in (
        (13011, 31, "Solar Plant Boost", "Solar Plant", 30, 9002, "elec"),
        (13012, 33, "Gas Refinery Boost", "Gas Refinery", 50, 9003, "gas"),
        (13013, 34, "Crystal Mine Boost", "Crystal Mine", 30, 9001, "crys"),
        (13014, 35, "Antimatter Boost", "Antimatter Collector", 70, 9004, "anti")):
    item(id, name, 2, f"One {building} yields 50% more for 24 hours.", f"item_icon_boost_{icon}", NO, kind, DAY, price,
         BUFFS, (effect, 500))

# Base buffs
SHIELD = "Nobody can scout or attack your Base for {}. It falls if you scout or attack one."
item(13021, "Peace Shield 8 h", 2, SHIELD.format("8 hours"), "item_icon_Peace_Shield", ONE, 38, 8 * HOUR, 250, HOT)
item(13022, "Peace Shield 24 h", 4, SHIELD.format("24 hours"), "item_icon_Peace_Shield", ONE, 38, DAY, 600, HOT)
item(13023, "Peace Shield 3 days", 5, SHIELD.format("3 days"), "item_icon_Peace_Shield", ONE, 38, 3 * DAY, 1500, BUFFS)
MARCH = "Marches can take 25% more ships for {}."
item(13031, "Grand Fleet 4 h", 4, MARCH.format("4 hours"), "item_icon_25% Max_March_Boost", ONE, 42, 4 * HOUR, 500,
     BUFFS, (9010, 250))
item(13032, "Grand Fleet 12 h", 5, MARCH.format("12 hours"), "item_icon_25% Max_March_Boost", ONE, 42, 12 * HOUR, 1200,
     BUFFS, (9010, 250))
item(13041, "Attack Bonus 24 h", 3, "Your fleets hit 20% harder on the Star Map for 24 hours.", "item_icon_AttackBonus", ONE, 39, DAY,
     250, BUFFS, (9008, 200))
item(13051, "Defense Bonus 24 h", 3, "Your fleets take hits 20% better on the Star Map for 24 hours.", "item_icon_DefenseBonus", ONE,
     40, DAY, 250, BUFFS, (9009, 200))
item(13061, "Scout Jammer 24 h", 3, "Scouts see nothing but noise for 24 hours.", "item_icon_AntiScout", ONE, 41, DAY,
     200, BUFFS)
item(13071, "Decoy Fleet 24 h", 3, "Scouts count every ship twice for 24 hours.", "item_icon_False_Army", ONE, 43, DAY,
     200, BUFFS)
item(13081, "Saving Module 24 h", 3, "Your fleets use half the Electricity for 24 hours.",
     "item_icon_energy_recovery_module", ONE, 45, DAY, 200, BUFFS, (9007, 500))
item(13091, "Gathering Bonus 8 h", 2, "Your fleets gather 50% faster for 8 hours.", "item_icon_Gather_Bonus", ONE, 36,
     8 * HOUR, 100, BUFFS, (9006, 500))
item(13092, "Gathering Bonus 24 h", 3, "Your fleets gather 50% faster for 24 hours.", "item_icon_Gather_Bonus", ONE, 36,
     DAY, 250, BUFFS, (9006, 500))

# The rest
item(14001, "Base Relocation", 5, "Move your Base to a free place of your choice on the Star Map.", "item_icon_move_free",
     NO, 54, 1, 2000, HOT)
item(14002, "Blind Jump", 4, "Moves your Base to a random free place. Mind the neighbors.", "item_icon_move_random", ONE,
     53, 1, 500, OTHER)
item(14003, "Alliance Relocation", 4, "Move your Base close to the leader of your Alliance.",
     "item_icon_move_alliance", ONE, 55, 1, 1000, OTHER)
item(14004, "New Name", 3, "Take a new name. The old one keeps its debts.", "item_icon_rename", COUNT, 57, 1, 100, OTHER)
item(14006, "Build Robot 4 days", 4, "Hires the second build robot for 4 more days.", "item_icon_robot", ONE, 52,
     4 * DAY, 500, OTHER)
item(14007, "New Portrait", 3, "Change your portrait. Smiling is optional.", "item_icon_portrait", COUNT, 58, 1, 400,
     OTHER)
item(14009, "Turret Linking Node", 3, "Ties a Defense Turret into the grid. Higher levels need more.",
     "item_icon_node_turret", NO, 59, 1, 15)
item(14010, "Hall Linking Node", 3, "Ties the Hall of War to your allies. Higher levels need more.",
     "item_icon_node_hall", NO, 59, 1, 5)

write("items_Item", "id:int name:text quality_color:int Desc:text item_icon:text item_useable_mark:int item_paratype:int "
      "para_changenum:int para_att:int enhance:int enhance_value:int item_baseprice:int item_lable:int",
      sorted(rows))
