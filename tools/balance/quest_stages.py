"""What the recommended quests ask for, by the level of the Command Center: the table to change.

A quest is a line with its words and its gift; quest_aims.py says what there is to ask for. Buildings that only have to grow are
told in short: "Depot 11-12, second Solar Plant 3". Rules in quest_line.py put the campaign, hunts and ships between all this.
"""
from collections import namedtuple

from quest_aims import build, gather, hunt, produce, research, upgrade, win

# The first five levels, in this order.
FIRST_STEPS = [
    "Crystal Mine 1",
    build("Interceptor Dock", "No fleet, no future. This dock builds the quick ones.", gift=("Training Speed-Up 5 min", 2)),
    produce("Sparrowhawk", 10, "Small, fast, and all yours.", gift=("Speed-Up 5 min", 1)),
    build("Solar Plant", "Ships run on Electricity. So do the lights.", gift=("Build Speed-Up 5 min", 1)),
    build("Supply Depot", "It packs lunch for larger fleets.", gift=("Build Speed-Up 5 min", 1)),
    win("Rust Pups", "The Star Gate leads to the Orion Nebula. Say hello.", gift=("Energy Cell", 2), word="Beat the"),
    "Command Center 2",
    "Crystal Mine 2",
    upgrade("Solar Plant", 2, "The last minutes of any work are free. Tap the clock.", gift=("Build Speed-Up 5 min", 1)),
    build("Crystal Mine", "The first one was getting lonely.", count=2, gift=("Build Speed-Up 5 min", 1)),
    build("Radar Station", "It tells you who is coming, and how annoyed they are.", gift=("Build Speed-Up 5 min", 1)),
    build("Frigate Dock", "Frigates carry torpedoes. You will want torpedoes.", gift=("Training Speed-Up 5 min", 2)),
    produce("Pike", 10, "Put them in the back row. They reach far.", gift=("Speed-Up 5 min", 1)),
    win("Toll Takers", "Mixed fleets fight better. Yours is mixed now.", gift=("Energy Cell", 2), word="Beat the"),
    build("Academy", "Your scientists have asked for a roof.", gift=("Research Speed-Up 5 min", 6)),
    research("Crystal Refine I", "More Crystal from every mine, for good.", gift=("Research Speed-Up 5 min", 6)),
    "Command Center 3",
    "Crystal Mine 3",
    upgrade("Interceptor Dock", 2, "A better dock builds better ships.", gift=("Training Speed-Up 5 min", 2)),
    hunt("Lost Drifters", "Aliens of level 1, on the Star Map near your Base.", gift=("Energy Cell", 2)),
    gather("Crystal", 1000, "Five minutes at a Crystal Mine will do. Then call them home.", gift=("Afterburner", 1)),
    win("Bramble", "Orion Nebula, level 4. Planets take more Energy.", gift=("Supply Crate", 2)),
    "Command Center 4",
    "Solar Plant 4",
    win("Fence and Sons", "Orion Nebula, level 5. Half of their stock is yours."),
    "Crystal Mine 4",
    win("Bone Collectors", "Orion Nebula, level 6. They like your bones best."),
    upgrade("Supply Depot", 4, "More ships in one fleet. The campaign gets rougher.", gift=("Speed-Up 15 min", 1)),
    win("Old Faithful", "Orion Nebula, level 7. It always comes back. So do you."),
    upgrade("Interceptor Dock", 4, "It opens the Kestrel, and the Kestrel is worth it.", gift=("Speed-Up 15 min", 1)),
    produce("Kestrel", 20, "Like Sparrowhawks, but they hold a grudge.", gift=("Training Speed-Up 1 h", 1)),
    win("Lockup", "Only missiles reach the second row. Send Slingers alone.", gift=("Supply Crate", 3)),
    build("Defense Center", "Traps work while you sleep."),
    upgrade("Embassy", 2, "Allies knock here first. Join an Alliance you like.", gift=("Speed-Up 15 min", 1)),
    win("Whistle Gang", "Orion Nebula, level 9. You will hear them coming."),
    "Command Center 5",
    build("Cruiser Dock", "Cruisers hit every enemy at the same time.", gift=("Training Speed-Up 1 h", 1)),
    upgrade("Academy", 3, "New fields of research open here."),
    win("The Quiet Hound", "Orion Nebula, level 10. One ship answers. Count again."),
    "Solar Plant 5",
    produce("Slinger", 10, "Nobody ducks ten salvos at once.", gift=("Training Speed-Up 1 h", 1)),
    upgrade("Depot", 3, "Resources in here are not for raiders."),
    win("Last Litter", "Orion Nebula, level 11. All the Hounds that are left."),
    "Crystal Mine 5",
    hunt("Tin Smugglers", "Aliens of level 3. They have not seen you either."),
    upgrade("Repair Station", 3, "The more it holds, the more ships come back.", gift=("Repair Speed-Up 1 h", 1)),
    win("Kennel", "Six packs at once. Send Slingers, no others.", gift=("Heavy Supply Crate", 1)),
]

# What works beside the robots: at ships, lessons and traps.
MAKERS = "Interceptor Dock", "Academy", "Frigate Dock", "Cruiser Dock", "Destroyer Dock", "Defense Center"
Stage = namedtuple("Stage", "atOnce new grow errands hunts makers", defaults=((), (), "", (), 0, MAKERS))
# atOnce   more of the same for next to nothing, so that no place stays empty for days
# new      the buildings that this level opens
# grow     buildings, in this order: few, for each is a long work. On the first day docks grow by a level at a time, since they are
#          busy most of it. From level 12 on each building comes up again after four levels. Docks grow by as many then, others
#          by one to three. Supply Depot and Energy Shield come with the Command Center, which needs them.
# errands  something else between these, for a small pay
# hunts    beside the fights of the campaign. Each visit shall begin with a fight: that makes two for each building from level 12
#          on, when robots are busy for longer.
STAGES = {
    6: Stage(
        new=[build("Market", "Allies trade here, and the scales are honest.")],
        grow="Interceptor Dock 5, Crystal Mine 6",
        errands=[
            produce("Scout Funnel", 10, "The Defense Center makes traps. These are the first.", gift=("Trap Speed-Up 5 min", 1))],
        makers=["Interceptor Dock", "Academy"]),
    7: Stage(
        new=[build("Airdrop Platform", "Free supplies, every day. Mind your head."),
             build("Defense Turret", "It waves at friends. It does not wave twice.")],
        grow="Frigate Dock 5, Interceptor Dock 7, Solar Plant 7",
        errands=[
            hunt("Dust Pirates", "2 fleets of level 2 or above. They have your mail.", fleets=2, gift=("Training Speed-Up 1 h", 1),
                 word="Chase"),
            gather("Electricity", 5000, "The Solar Plants on the Star Map stand open.", gift=("Speed-Up 15 min", 1))],
        makers=["Interceptor Dock", "Academy", "Frigate Dock"]),
    8: Stage(
        atOnce=[build("Crystal Mine", "There is room for five in all. They bring their own lamps.", count=5)],
        new=[build("Destroyer Dock", "The heavy ships come from here."),
             build("Dock Add-on", "More ships in every order.")],
        grow="Frigate Dock 6, Crystal Mine 8, Cruiser Dock 5",
        errands=[
            hunt("Tin Smugglers", "2 fleets of level 3 or above. Now they have seen you.", fleets=2, gift=("Energy Cell", 2), word="Chase"),
            produce("Ember", 20, "The first of the heavy ships. They glow a little.", gift=("Training Speed-Up 1 h", 1)),
            gather("Crystal", 6000, "A few ships will do. The others can fight meanwhile.", gift=("Speed-Up 15 min", 2)),
            research("Crystal Refine I", "The Academy has read the second chapter.", level=2, gift=("Research Speed-Up 1 h", 1))],
        makers=["Interceptor Dock", "Frigate Dock"]),
    9: Stage(
        atOnce=[build("Solar Plant", "Five of them, and the whole hill shines.", count=5)],
        grow="Destroyer Dock 4, Academy 5, Solar Plant 9",
        errands=[
            research("Builder Drones I", "The robots have asked for company.", gift=("Research Speed-Up 1 h", 1)),
            gather("Electricity", 12000, "Long cables, and somebody to hold the other end.", gift=("Speed-Up 1 h", 1)),
            research("Flight School I", "Now with landings.", level=2, gift=("Research Speed-Up 1 h", 1))],
        hunts=1, makers=["Frigate Dock", "Cruiser Dock"]),
    10: Stage(
        new=[build("Gas Refinery", "Better engines drink Gas."),
             build("Gas Refinery", "The next Command Center drinks Gas, too.", count=2),
             build("Dock Add-on", "Fewer orders, more ships.", count=3)],
        grow="Gas Refinery 6, Cruiser Dock 7, Defense Center 5, Crystal Mine 10, Depot 8",
        errands=[
            research("Spare Bays I", "There is always one more ship to repair.", gift=("Research Speed-Up 1 h", 3)),
            gather("Crystal", 15000, "Large holds, please. And a broom.", gift=("Speed-Up 1 h", 1))],
        hunts=2, makers=["Interceptor Dock", "Academy", "Cruiser Dock", "Destroyer Dock"]),
    11: Stage(
        atOnce=[build("Repair Station", "After this one, no ship has to wait outside.", count=5)],
        new=[build("Gas Refinery", "Repairs drink Gas as well.", count=3)],
        grow="Gas Refinery 8, Frigate Dock 9, Solar Plant 11, Frigate Dock 11, Defense Center 7, Airdrop Platform 3",
        hunts=3, makers=["Frigate Dock", "Academy", "Cruiser Dock", "Destroyer Dock"]),
    12: Stage(
        new=[build("Gas Refinery", "Somebody has found more pipes.", count=4)],
        grow="Gas Refinery 10, Solar Plant 12, Crystal Mine 12, Interceptor Dock 8-11, Depot 9-10, Hall of War 2, "
             "Repair Station 8-9",
        hunts=11),
    13: Stage(
        new=[build("Gas Refinery", "The sky above them has a color of its own.", count=5)],
        grow="Solar Plant 13, Crystal Mine 13, Cruiser Dock 8-11, Academy 6-9, Market 2",
        hunts=12),
    14: Stage(
        grow="Solar Plant 14, Crystal Mine 14, Destroyer Dock 5-8, Radar Station 4-6, Embassy 3, Dock Add-on 4-5",
        hunts=10),
    15: Stage(
        new=[build("Antimatter Collector", "Grain by grain. Wash your hands.")],
        grow="Antimatter Collector 3, Antimatter Collector 6, Solar Plant 15, Crystal Mine 15, Frigate Dock 12-15, "
             "Defense Center 8-9, Airdrop Platform 4, Defense Turret 2",
        hunts=11),
    16: Stage(
        atOnce=[build("Antimatter Collector", "Put some distance between them.", count=3)],
        grow="Antimatter Collector 8, Solar Plant 16, Crystal Mine 16, Interceptor Dock 12-15, Depot 11-12, Hall of War 3, "
             "Repair Station 10-11, Gas Refinery 11-13",
        hunts=16),
    17: Stage(
        atOnce=[build("Antimatter Collector", "Nobody leans on the wall between them.", count=4)],
        grow="Antimatter Collector 10, Solar Plant 17, Crystal Mine 17, Cruiser Dock 12-15, Academy 10-13, Market 3",
        hunts=10),
    18: Stage(
        atOnce=[build("Antimatter Collector", "Five jars of the rarest thing there is.", count=5)],
        grow="Solar Plant 18, Crystal Mine 18, Destroyer Dock 9-12, Radar Station 7-9, Embassy 4, Dock Add-on 6-7, "
             "Antimatter Collector 11-13",
        hunts=13),
    19: Stage(
        grow="Solar Plant 19, Crystal Mine 19, Frigate Dock 16-19, Defense Center 10-11, Airdrop Platform 5, Defense Turret 3",
        hunts=7),
    20: Stage(
        grow="Solar Plant 20, Crystal Mine 20, Interceptor Dock 16-19, Depot 13-14, Hall of War 4, Repair Station 12-13, "
             "Gas Refinery 14-16",
        hunts=14),
    21: Stage(
        grow="Solar Plant 21, Crystal Mine 21, Cruiser Dock 16-19, Academy 14-17, Market 4",
        hunts=8),
    22: Stage(
        grow="Solar Plant 22, Crystal Mine 22, Destroyer Dock 13-16, Radar Station 10-12, Embassy 5, Dock Add-on 8-9, "
             "Antimatter Collector 14-16",
        hunts=13),
    23: Stage(
        grow="Solar Plant 23, Crystal Mine 23, Frigate Dock 20-23, Defense Center 12-13, Airdrop Platform 6, Defense Turret 4",
        hunts=7),
    24: Stage(
        grow="Solar Plant 24, Crystal Mine 24, Interceptor Dock 20-23, Depot 15-16, Hall of War 5, Repair Station 14-15, "
             "Gas Refinery 17-19",
        hunts=12),
    25: Stage(
        grow="Solar Plant 25, Crystal Mine 25, Cruiser Dock 20-23, Academy 18-21, Market 5",
        hunts=8),
    26: Stage(
        grow="Solar Plant 26, Crystal Mine 26, Destroyer Dock 17-20, Radar Station 13-15, Embassy 6, Dock Add-on 10-11, "
             "Antimatter Collector 17-19",
        hunts=13),
    27: Stage(
        grow="Solar Plant 27, Crystal Mine 27, Frigate Dock 24-27, Defense Center 14-15, Airdrop Platform 7, Defense Turret 5",
        hunts=7),
    28: Stage(
        grow="Solar Plant 28, Crystal Mine 28, Interceptor Dock 24-27, Depot 17-18, Hall of War 6, Repair Station 16-17, "
             "Gas Refinery 20-22",
        hunts=12),
    29: Stage(
        grow="Solar Plant 29, Crystal Mine 29, Cruiser Dock 24-27, Academy 22-25, Market 6",
        hunts=2),
    30: Stage(
        grow="Solar Plant 30, Crystal Mine 30, Destroyer Dock 21-24, Radar Station 16-18, Embassy 7, Dock Add-on 12-13, "
             "Antimatter Collector 20-22",
        makers=())}
