"""The normal quests, which players see together in a list. Descriptions have at most 60 letters."""
from collections import namedtuple

import quest_aims as ask
from gifts import supplies
from names import BUILDINGS, Type
from starmap import BANDS
from quest_stages import FIRST_STEPS
from strength import opens

# The ranks of a base, from level 2 on.
RANKS = [
    ("Campsite", "Four walls and a flag. It will do for now."), ("Outpost", "Ships have begun to stop by."),
    ("Trading Post", "The first trader has asked for a discount."), ("Settlement", "Somebody has planted a tree. Indoors, but still."),
    ("Harbor", "The docks are busy, and the kettle never cools."), ("Garrison", "The guards know the password. Most of them."),
    ("Township", "There is a school now, and a queue at the bakery."), ("Shipyard", "The hammers stop at midnight. Usually."),
    ("Fortress", "Nobody has called it a small Base for weeks."), ("Colony", "Children grow up here who have never seen rain."),
    ("Free Port", "Every flag is welcome, every gun is counted."), ("Stronghold", "Raiders have marked it on their maps: keep away."),
    ("Market City", "You can buy anything here. Some of it works."), ("Citadel", "Its lights can be seen from the next star."),
    ("Star Harbor", "Captains wait a day for a berth, and do not mind."), ("Province", "Three moons send taxes. One sends cake."),
    ("Arsenal", "Every fifth gun in the sector was made here."), ("Great Port", "The harbor master needs an assistant. And a nap."),
    ("Capital", "Old maps are redrawn. You are in the middle now."), ("Dominion", "Envoys have started to bow. Tell them to stop."),
    ("Crown City", "The towers are taller than the ships below."), ("Star Fortress", "Sieges have been canceled at the sight of it."),
    ("League Seat", "Alliances meet here, because here they feel safe."), ("High Citadel", "The shield has a tone that people call home."),
    ("Realm", "It would take a year to visit every dock."), ("Lighthouse", "Lost ships set their course by your windows."),
    ("Star Capital", "There is a statue of you. The nose is wrong."), ("Wonder", "Scholars argue how it was built. You could tell them."),
    ("Galactic Heart", "Everything turns around you. Try to sit still."),
]

# Aliens by level, 1 to 20; their names stand with the star map.
ALIENS = [
    "They are lost, and they shoot. Help with one of the two.", "Pirates with more dust than pirate in them.",
    "Follow the smell of solder.", "They hunt in packs. Bring a bigger pack.", "They take ships apart. Return the favor.",
    "Fast, so do not let them choose the distance.", "Put out the lanterns, and the lanes are safe.",
    "Do not look at their collection.", "Make them an offer in torpedoes.", "They have eaten a freighter. It was full.",
    "Old soldiers, still in step.", "Too many admirals, and plenty of ships.", "Keep your hatches shut.",
    "Their vow of peace has an exception.", "Strike in the pause between two storms.", "The first that are not people at all.",
    "Aim at the place where nothing is.", "Think of something else while you attack.", "They burn, and they never burn out.",
    "Cut faster than they do."]

# Quests that come back with a higher aim: id, type, building, words, aims by step with the base level that opens them, lines.
LADDERS = [
    (21100, Type.Gather, "Crystal Mine", "Gather {:,} Crystal",
     ((10000, 4), (100000, 8), (1000000, 13), (10000000, 18), (100000000, 24)),
     ("Fleets with large holds go to the Crystal Mines.", "There is plenty out there, and nobody owns it.",
      "Leave a guard with the miners.", "Your captains know the way by heart.", "They have named a mine after you.")),
    (21200, Type.Gather, "Solar Plant", "Gather {:,} Electricity",
     ((10000, 4), (100000, 8), (1000000, 13), (10000000, 18), (100000000, 24)),
     ("The Solar Plants on the Star Map stand open.", "Free light, if you fetch it.", "Long cables, longer marches.",
      "Half the fleet is a battery by now.", "The stars have noticed.")),
    (21300, Type.Gather, "Gas Refinery", "Gather {:,} Gas",
     ((10000, 10), (100000, 13), (1000000, 18), (10000000, 24)),
     ("Asteroids full of Gas drift past your door.", "Bring tanks. Then bring more tanks.", "No open flames on the way home.",
      "Your convoys have their own weather.")),
    (21400, Type.Gather, "Antimatter Collector", "Gather {:,} Antimatter",
     ((2000, 15), (20000, 18), (200000, 22), (2000000, 26)),
     ("It is rare, so fly far.", "Carry it like an egg.", "Whole fleets for a handful of grains.",
      "Enough to move a moon. Do not move a moon.")),
    (22100, Type.Collect, "Crystal Mine", "Collect {:,} Crystal",
     ((5000, 2), (50000, 5), (500000, 9), (5000000, 15), (50000000, 22)),
     ("Touch a full Crystal Mine, and slide on over the others.", "The miners like it when you come by.", "One full store after the other.",
      "You could pave a moon with it.", "The mountain behind the Base has gone.")),
    (22200, Type.Collect, "Solar Plant", "Collect {:,} Electricity",
     ((5000, 2), (50000, 5), (500000, 9), (5000000, 15), (50000000, 22)),
     ("Tap the full Solar Plants in your Base.", "Daylight, neatly packed.", "Some of it makes your hair stand up.",
      "You could light a small planet.", "You could light a large one.")),
    (22300, Type.Collect, "Gas Refinery", "Collect {:,} Gas",
     ((10000, 10), (100000, 14), (1000000, 20), (10000000, 26)),
     ("The Gas Refineries fill up day and night.", "Hold your breath and tap.", "The pipes sing when the tanks are full.",
      "A whole nebula, in bottles.")),
    (22400, Type.Collect, "Antimatter Collector", "Collect {:,} Antimatter",
     ((2000, 15), (20000, 19), (200000, 24), (2000000, 28)),
     ("Grain by grain, out of the collectors.", "Steady hands, please.", "Nobody runs in this building.",
      "There is no insurance for this much.")),
    (24100, Type.HuntAny, None, "Defeat {:,} aliens",
     ((10, 3), (50, 5), (200, 8), (1000, 13), (5000, 20)),
     ("Any aliens on the Star Map will do.", "They keep coming. So do you.", "The lanes are getting safer.",
      "They tell their young about you.", "There were more of them once.")),
    (24200, Type.WinAttacks, None, "Win {:,} attacks",
     ((1, 7), (10, 9), (50, 14), (300, 20)),
     ("Attack the Base of another Commander and win.", "Scout first. It is only polite.", "Your name opens doors. And walls.",
      "They send flowers when you leave.")),
    (24300, Type.HoldBase, None, "Hold your Base {:,} times",
     ((1, 7), (10, 10), (50, 16)),
     ("Win when somebody attacks you.", "Let them come. Then let them regret it.", "The wall has stories to tell.")),
    (27200, Type.HelpAllies, None, "Help allies {:,} times",
     ((10, 4), (100, 7), (1000, 12), (10000, 20)),
     ("A tap in the help list saves them a minute.", "Good neighbors finish earlier.", "They ask for you by name.",
      "Somebody has made you a mug.")),
    (27300, Type.Donate, None, "Donate {:,} times",
     ((10, 5), (100, 9), (1000, 15)),
     ("Alliance research lives on donations.", "Small gifts, large science.", "Half of the library carries your name.")),
]

# Fleets: ship, aims with the base level that opens them, lines.
FLEETS = [
    ("Sparrowhawk", ((100, 2), (500, 3)), ("A sky full of wings.", "The hangar is full. Build another.")),
    ("Pike", ((100, 3), (500, 4)), ("A hundred torpedoes say good morning.", "The back row fills up.")),
    ("Kestrel", ((300, 5), (1000, 6)), ("Faster than the news of them.", "They turn on a coin. Keep coins ready.")),
    ("Barracuda", ((300, 5), (1000, 6)), ("All teeth.", "A school of them clears a lane.")),
    ("Longbow", ((300, 6), (1000, 7)), ("Far away is close enough.", "They darken the sun a little.")),
    ("Merlin", ((1000, 8), (3000, 10)), ("Somewhat magical, mostly engine.", "Three thousand wings, one order.")),
    ("Moray", ((1000, 8), (3000, 10)), ("They wait in the dark and bite.", "Keep your fingers inside.")),
    ("Corona", ((1000, 10), (3000, 11)), ("One beam, one problem less.", "Sunglasses for the crews, please.")),
    ("Harrier", ((3000, 12), (10000, 14)), ("They do not let go.", "Ten thousand pilots, one long breakfast.")),
    ("Ballista", ((3000, 12), (10000, 14)), ("Heavy, slow, final.", "The reload takes a while. It is worth it.")),
    ("Osprey", ((10000, 16), (30000, 18)), ("They fish for battleships.", "The largest flock ever counted.")),
    ("Pulsar", ((10000, 16), (30000, 18)), ("They tick before they fire.", "Set your watch by them.")),
    ("Hammerhead", ((20000, 20), (50000, 22)), ("Subtle they are not.", "They go through, not around.")),
    ("Peregrine", ((30000, 25), (100000, 27)), ("Nothing alive is faster.", "A hundred thousand reasons to surrender.")),
    ("Nova", ((30000, 25), (100000, 27)), ("They leave a light on.", "The night side has a day now.")),
]

# Research: study, level, base level, line.
RESEARCH = [
    ("Solar Sail I", 1, 2, "Catch a little more of the sun."), ("Crystal Refine I", 5, 4, "Finer dust, purer Crystal."),
    ("Solar Sail I", 5, 4, "Wider sails for the same sun."),
    ("Space Compression I", 1, 6, "Fold the boxes, and more of them fit."),
    ("Space Compression I", 5, 7, "The Depot is larger inside than outside."),
    ("Hyper Drill I", 1, 8, "A drill that likes its work."), ("Transfer Beams I", 1, 8, "Why carry it when you can beam it?"),
    ("Gas Purification I", 1, 10, "Less smell, more Gas."), ("Deep Exploitation I", 1, 12, "There is more Gas further down."),
    ("Hyper Drill I", 10, 13, "The drill has a name by now."),
    ("Transfer Beams I", 10, 13, "Nothing gets lost on the way. Nearly nothing."),
    ("Antimatter Generator I", 1, 16, "Make what you cannot find."),
    ("Anti-Field Probe I", 1, 18, "A probe that is not really there."),
    ("Bit Drone I", 1, 18, "Small drones, small coins, a large heap."),
    ("Crystal Refine II", 5, 21, "Old methods, with new mathematics."), ("Solar Sail II", 5, 21, "The sun has been informed."),
    ("Space Compression II", 5, 24, "The scientists have lost a colleague in there."),
    ("Hyper Drill II", 5, 26, "It goes through anything. Mind your feet."),
    ("Transfer Beams II", 5, 26, "The beam arrives before it is sent."),
    ("Flight School I", 1, 3, "Faster docks, and a way to a second fleet."),
    ("Second Fleet", 1, 4, "One gathers while the other fights.")]

# More of a kind, from the third to the fifth: building, base levels that have a place for them, lines.
MORE = [
    ("Crystal Mine", (4, 6, 8), ("Three of them make a team.", "The miners play cards in the tunnels between them.",
                                 "The set is complete. Admire it.")),
    ("Solar Plant", (3, 5, 7), ("One for the day, one for the night, one spare.", "From above it looks like a mirror.",
                                "There is no roof left without a panel.")),
    ("Gas Refinery", (11, 12, 13), ("Three chimneys, and not a cough.", "The tank farm has its own address.",
                                    "Fill them all, and nobody walks home.")),
    ("Antimatter Collector", (16, 17, 18), ("Put some distance between them.", "Nobody leans on the wall between them.",
                                            "Five jars of the rarest thing there is.")),
    ("Repair Station", (7, 9, 11), ("No ship should wait in line.", "The robots know each dent by now.",
                                    "You could lose a battle and keep the fleet."))]
SECOND_BEST = {
    "Crystal Mine": ("The second mine deserves a raise as well.", "Do not let the others fall behind.",
                     "A chain is as rich as its second link.", "Even the runner-up shines now.", "The miners race each other."),
    "Solar Plant": ("The spare plant is no longer a spare.", "Both sides of the roof, please.",
                    "Twice the panels, half the worry.", "The other sun-catcher.", "You hardly notice the clouds.")}

# `base` is the level that opens it, and `before` a quest that has to be done first. It pays as others of that level do, or of
# `level`. Those with the lowest `priority` stand above.
Listed = namedtuple("Listed", "id quest base share priority before credits level", defaults=(-1, 0, None))


def former(id, step):
    """Of several steps, each comes after the one before."""
    return id - 1 if step > 1 else -1


def ranks():
    """The first evening is the longest one: the levels that end it bring Energy for ten fights each."""
    for step, (rank, text) in enumerate(RANKS, 1):
        id, level = 20001 + step, 1 + step
        gift = ("Energy Tank", 1) if 7 <= level <= 10 else supplies(level, ("Supply Crate", 1), 3)
        quest = ask.Quest(f"Base Lv.{level}: {rank}", text, Type.GrowBase, "Command Center", level, gift)
        yield Listed(id, quest, -1, share=2, priority=0, before=former(id, step), credits=10 + 3 * level, level=level)


def ladders():
    once = {Type.WinAttacks: "Win an attack", Type.HoldBase: "Hold your Base"}
    for first, type, what, title, aims, lines in LADDERS:
        for step, ((count, base), text) in enumerate(zip(aims, lines), 1):
            gift = supplies(base, None, (1 + step) // 2)
            quest = ask.Quest(once[type] if count == 1 else title.format(count), text, type, what, count, gift)
            credits = 10 * step if type in (*once, Type.HuntAny) else 0
            yield Listed(first + step, quest, base, share=1.5, priority=3, before=former(first + step, step), credits=credits)


def fleets():
    for place, (ship, aims, lines) in enumerate(FLEETS):
        for step, ((count, base), text) in enumerate(zip(aims, lines), 1):
            id = 25000 + 10 * place + step
            gift = "Training Speed-Up 1 h", step
            yield Listed(id, ask.produce(ship, count, text, gift=gift), base, share=1.5, priority=2, before=former(id, step))


def hunts():
    """Each kind of aliens, but for those that the first recommended quests ask for."""
    asked = {step.what for step in FIRST_STEPS if isinstance(step, ask.Quest) and step.type == Type.Hunt}
    for level, text in enumerate(ALIENS, 1):
        name = BANDS[level - 1][0]
        if name not in asked:
            quest = ask.hunt(name, text, gift=supplies(opens(level), ("Speed-Up 15 min", 1)))
            yield Listed(23000 + level, quest, opens(level), share=1, priority=4)


def studies():
    for place, (study, level, base, text) in enumerate(RESEARCH, 1):
        gift = "Research Speed-Up 1 h", 1
        yield Listed(28000 + place, ask.research(study, text, level=level, gift=gift), base, share=1.5, priority=2)


def moreOfAKind():
    for place, (name, bases, lines) in enumerate(MORE, 1):
        for step, (word, base, text) in enumerate(zip(("Three", "Four", "Five"), bases, lines), 1):
            id, count = 29002 + 10 * place + step, 2 + step
            quest = ask.Quest(f"{word} {ask.many(name)}", text, Type.Build, name, count, None)
            yield Listed(id, quest, base, share=1, priority=1, before=former(id, step))


def secondBest():
    for name, lines in SECOND_BEST.items():
        for step, text in enumerate(lines, 1):
            id, level = 29100 + 10 * BUILDINGS[name] + step, 5 * step
            quest = ask.upgradeSecond(name, level, text, gift=supplies(level, ("Speed-Up 15 min", 1), 2))
            quest = quest._replace(title=f"Second {name} to Lv.{level}")
            yield Listed(id, quest, level, share=1.5, priority=2, before=former(id, step))


def alliance():
    quest = ask.Quest("Join an Alliance", "Company for the long nights. Or found one yourself.", Type.JoinAlliance, None, 1,
                      ("Peace Shield 24 h", 1))
    yield Listed(27101, quest, 2, share=2, priority=1, credits=50, level=3)


def normal():
    """All of them."""
    for section in ranks, ladders, fleets, hunts, studies, moreOfAKind, secondBest, alliance:
        yield from section()
