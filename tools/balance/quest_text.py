"""What the quests say. Titles have at most 30 characters, descriptions 60."""

# The first hours, in this order: title, description, kind, X, Y, and a gift. The Crystal Mine has its own list below.
# "base", "solar" and "mine" stand for the Command Center, a Solar Plant and a Crystal Mine at that level.
FIRST_STEPS = [
    ("mine", 1),
    ("Build the Interceptor Dock", "No fleet, no future. This dock builds the quick ones.", 2, 8, 1, (12501, 2)),
    ("Build 10 Sparrowhawks", "Small, fast, and all yours.", 3, 90000001, 10, (12101, 1)),
    ("Build a Solar Plant", "Ships run on Electricity. So do the lights.", 2, 2, 1, (12201, 1)),
    ("Build the Supply Depot", "It packs lunch for larger fleets.", 2, 12, 1, (12201, 1)),
    ("Beat the Rust Pups", "The Star Gate leads to the Orion Nebula. Say hello.", 20, 110101, 1, (11501, 2)),
    ("base", 2), ("mine", 2),
    ("Solar Plant to level 2", "The last minutes of any work are free. Tap the clock.", 1, 2, 2, (12201, 1)),
    ("Build a second Crystal Mine", "The first one was getting lonely.", 2, 1, 2, (12201, 1)),
    ("Build the Radar Station", "It tells you who is coming, and how annoyed they are.", 2, 13, 1, (12201, 1)),
    ("Build the Frigate Dock", "Frigates carry torpedoes. You will want torpedoes.", 2, 9, 1, (12501, 2)),
    ("Build 10 Pikes", "Put them in the back row. They reach far.", 3, 90000002, 10, (12101, 1)),
    ("Beat the Toll Takers", "Mixed fleets fight better. Yours is mixed now.", 20, 110102, 1, (11501, 2)),
    ("Build the Academy", "Your scientists have asked for a roof.", 2, 20, 1, (12401, 6)),
    ("Research Crystal Refine I", "More Crystal from every mine, for good.", 16, 101, 1, (12401, 6)),
    ("base", 3), ("mine", 3),
    ("Interceptor Dock to level 2", "A better dock builds better ships.", 1, 8, 2, (12501, 2)),
    ("Beat the Lost Drifters", "Aliens of level 1, on the Star Map near your Base.", 9, 1, 1, (11501, 2)),
    ("Gather 1,000 Crystal", "Five minutes at a Crystal Mine will do. Then call them home.", 14, 1, 1000, (11901, 1)),
    ("Land on Bramble", "Orion Nebula, level 4. Planets take more Energy.", 20, 110104, 1, (31001, 2)),
    ("base", 4), ("solar", 4),
    ("Campaign: Fence and Sons", "Orion Nebula, level 5. Half of their stock is yours.", 20, 110105, 1, (11501, 2)),
    ("mine", 4),
    ("Campaign: Bone Collectors", "Orion Nebula, level 6. They like your bones best.", 20, 110106, 1, (11501, 2)),
    ("Supply Depot to level 4", "More ships in one fleet. The campaign gets rougher.", 1, 12, 4, (12201, 3)),
    ("Campaign: Old Faithful", "Orion Nebula, level 7. It always comes back. So do you.", 20, 110107, 1, (11501, 2)),
    ("Interceptor Dock to level 4", "It opens the Kestrel, and the Kestrel is worth it.", 1, 8, 4, (12501, 4)),
    ("Build 20 Kestrels", "Like Sparrowhawks, but they hold a grudge.", 3, 90000011, 20, (12502, 1)),
    ("Land on Lockup", "They fly in single file. Send Pikes, and nobody else.", 20, 110108, 1, (31001, 3)),
    ("Build the Defense Center", "Traps work while you sleep.", 2, 19, 1, (12201, 3)),
    ("Embassy to level 2", "Allies knock here first. Join an Alliance you like.", 1, 18, 2, (12202, 1)),
    ("Campaign: Whistle Gang", "Orion Nebula, level 9. You will hear them coming.", 20, 110109, 1, (11501, 2)),
    ("base", 5),
    ("Build the Cruiser Dock", "Cruisers hit every enemy at the same time.", 2, 10, 1, (12502, 1)),
    ("Academy to level 3", "New fields of research open here.", 1, 20, 3, (12201, 3)),
    ("Campaign: The Quiet Hound", "Orion Nebula, level 10. One ship answers. Count again.", 20, 110110, 1, (11501, 2)),
    ("solar", 5),
    ("Build 10 Slingers", "Nobody ducks ten salvos at once.", 3, 90000003, 10, (12502, 1)),
    ("Depot to level 3", "Resources in here are not for raiders.", 1, 7, 3, (12201, 3)),
    ("Campaign: Last Litter", "Orion Nebula, level 11. All the Hounds that are left.", 20, 110111, 1, (11501, 2)),
    ("mine", 5),
    ("Beat the Tin Smugglers", "Aliens of level 3. They have not seen you either.", 9, 3, 1, (11502, 1)),
    ("Repair Station to level 3", "The more it holds, the more ships come back.", 1, 5, 3, (12302, 1)),
    ("Land on Kennel", "Six packs at once. Send Slingers and Embers, no others.", 20, 110112, 1, (31002, 1)),
]

# Planets where it depends on the ships.
LANDINGS = {
    110204: "Pikes and Slingers crack it. Others only feed the fire.", 110208: "Slingers alone get the pledges back.",
    110212: "This one takes every ship you have.", 110304: "Torpedoes and missiles find their own way in the dark.",
    110308: "Knock with torpedoes, and with nothing else."}

# What a new level of the base has room for: type, title, line.
NEW_BUILDINGS = {
    6: [(15, "Build the Market", "Allies trade here, and the scales are honest.")],
    7: [(23, "Build the Airdrop Platform", "Free supplies, every day. Mind your head."),
        (16, "Build the Hall of War", "A table for all your allies. Bring snacks."),
        (14, "Build a Defense Turret", "It waves at friends. It does not wave twice.")],
    8: [(2, "Build a second Solar Plant", "Twice the light, and nobody has to share.", 2),
        (11, "Build the Destroyer Dock", "The heavy ships come from here."),
        (27, "Build a Dock Add-on", "More ships in every order.")],
    9: [(27, "Build a second Dock Add-on", "Another crane, and larger orders at every dock.", 2)],
    10: [(3, "Build a Gas Refinery", "Better engines drink Gas."),
         (3, "Build a second Gas Refinery", "The next Command Center drinks Gas, too.", 2),
         (27, "Build a third Dock Add-on", "Fewer orders, more ships.", 3)],
    11: [(27, "Build the last Dock Add-on", "Now all docks have one.", 4),
         (3, "Build a third Gas Refinery", "Repairs drink Gas as well.", 3)],
    12: [(3, "Build a fourth Gas Refinery", "Somebody has found more pipes.", 4)],
    13: [(3, "Build the last Gas Refinery", "The sky above them has a color of its own.", 5)],
    15: [(4, "Build an Antimatter Collector", "Grain by grain. Wash your hands.")]}
# Something else between fights of the campaign and buildings, as above.
ERRANDS = {
    6: [("Build 10 Scout Funnels", "The Defense Center makes traps. These are the first.", 3, 90000005, 10, (12601, 1))],
    7: [("Chase the Dust Pirates", "2 fleets of level 2 or above. They have your mail.", 9, 2, 2, (12502, 1)),
        ("Gather 5,000 Electricity", "The Solar Plants on the Star Map stand open.", 14, 2, 5000, (12113, 3))],
    8: [("Chase the Tin Smugglers", "2 fleets of level 3 or above. Now they have seen you.", 9, 3, 2, (11501, 2)),
        ("Build 20 Embers", "The first of the heavy ships. They glow a little.", 3, 90000004, 20, (12502, 1)),
        ("Crystal Refine I, level 2", "The Academy has read the second chapter.", 16, 101, 2, (12402, 1)),
        ("Gather 6,000 Crystal", "A few ships will do. The others can fight meanwhile.", 14, 1, 6000, (12113, 3)),
        ("Scare the Moon Jackals", "A fleet of level 4 or above. Bring a torch.", 9, 4, 1, (12502, 1)),
        ("Solar Sail I, level 2", "The sun has a second page, too.", 16, 102, 2, (12402, 1))],
    9: [("Research Builder Drones I", "The robots have asked for company.", 16, 201, 1, (12402, 1)),
        ("Gather 12,000 Electricity", "Long cables, and somebody to hold the other end.", 14, 2, 12000, (12113, 4)),
        ("Flight School I, level 2", "Now with landings.", 16, 301, 2, (12402, 1)),
        ("Research Shared Notes I", "Two scientists, one notebook.", 16, 202, 1, (12402, 1))],
    10: [("Research Spare Bays I", "There is always one more ship to repair.", 16, 203, 1, (12402, 3)),
         ("Gather 15,000 Crystal", "Large holds, please. And a broom.", 14, 1, 15000, (12113, 4)),
         ("Research Cargo Nets I", "What falls off is lost. So nothing falls off.", 16, 204, 1, (12402, 3))]}
NEW_SHIPS = ("The next planet is better defended.", "Old ships, old scars. These are new.", "Fill the dock before you go to sleep.",
             "Mixed fleets fight better.")
TRAPS = ("Raiders come at night. These do not sleep.", "What they catch can't hurt your ships.", "There is room behind the shield.")
# What the Academy teaches captains, in the order in which one leads to another.
SCHOOL = [
    (301, "Ships are ready sooner when their pilots are."), (302, "One hunts while the other fights."),
    (303, "They see where they shoot. It helps."), (304, "The mechanics have removed a squeak. And a brake."),
    (305, "Heavier, and much harder to send back."), (306, "More ships fit into a fleet that keeps its elbows in."),
    (307, "They ask no questions. They know the way."), (308, "You will need a third color for your flags."),
    (309, "All the light, in one place."), (310, "Know them better than they would like."),
    (311, "The best armor is to be somewhere else."), (312, "Another layer where it hurts."),
    (313, "It shoots at what was shot at you."), (314, "Everything comes back to them."),
    (315, "Four flags, four courses, one plan."), (316, "The old pilots teach the new ones all their tricks."),
    (317, "The squeak was back. Now it is gone for good."), (318, "No more drafts. Much more courage."),
    (319, "A ship inside a ship."), (320, "Every sailor carries a hammer now."), (321, "For the day when the first ones fail."),
    (322, "Wing to wing, and nobody sneezes."), (323, "Nobody has ever sent more.")]
# What is said of a campaign's levels between the planets, in their order.
CAMPAIGN = ("The way to {}.", "{} is near.", "{} comes next.")

HUNTS = ("Look around the Base.", "They are close.", "Scout first.")
HUNT_WORDS = ("Hunt", "Surprise", "Outfly", "Corner", "Scatter", "Ambush", "Wake", "Follow", "Outwit", "Visit")

CRYSTAL_MINE = {
    1: "Everything out here is made of Crystal. Begin with that.", 2: "A deeper shaft, a fuller store.",
    3: "It fills up while you do other things. Tap it.", 4: "Crystal for the fleet, Crystal for the walls.",
    5: "The drill sings a little higher now.", 6: "Nobody ever had too much Crystal.",
    7: "There is a rumble below. It is only money.", 8: "New lamps, new rails, new songs.",
    9: "The old hands say the best layer is the next one.", 10: "The shaft now has a shaft of its own."}
SECOND_MINE = ("One shaft alone can't feed the Base.", "The other miners have asked for lamps as well.",
               "Two good mines are better than a great one.")
SOLAR_PLANT = (
    "More panels, same sun.", "Half the Base hums along.", "Somebody has to polish all of this.",
    "Electricity pays the upkeep of your fleets.", "The sun does not charge for it. Yet.", "Brighter days, on order.")

# What a level of the Command Center brings; the other levels take one of the lines below.
COMMAND_CENTER = {
    2: "It opens the Academy and another Crystal Mine.", 3: "It opens another Solar Plant.",
    4: "It opens another mine. That is worth the wait.", 5: "It opens the Cruiser Dock.",
    6: "It opens the Market, and founding an Alliance is free.", 7: "It opens the Hall of War, a turret and air supplies.",
    8: "It opens the Destroyer Dock.", 9: "It opens another Repair Station.",
    10: "It opens the Gas Refineries and a second turret.", 11: "It opens another Gas Refinery.",
    12: "It opens another Gas Refinery.", 13: "It opens the last Gas Refinery.",
    15: "It opens the Antimatter Collectors. Wash your hands.", 16: "It opens another Antimatter Collector.",
    17: "It opens another Antimatter Collector.", 18: "It opens the last Antimatter Collector."}
COMMAND_CENTER_LATER = (
    "No building can outgrow it, so it has to grow.", "A higher tower, a wider view.", "The elevator needs a second elevator.",
    "Everything waits for this one.", "Your office gets a window. Then a balcony.")

# The other buildings, in turn: type, short name, base level from which they take part, lines.
BUILDINGS = [
    (8, "Interceptor Dock", 5, ("New ships wait behind the next door.", "The test pilots are bored. Help them.",
                                "Fast ships need a large gate.", "The dock crew has outgrown its canteen.")),
    (9, "Frigate Dock", 5, ("A longer slipway for longer ships.", "Torpedo tubes by the dozen.",
                            "The paint here is always wet.", "Good frigates start with good cranes.")),
    (12, "Supply Depot", 5, ("More rations, more ships, one march.", "Every fleet takes a packed lunch.",
                             "Fleets end where the food does.", "Larger fleets need larger lunch boxes.")),
    (20, "Academy", 5, ("Cleverer questions, longer answers.", "The library has run out of ladders.",
                        "New fields of research open here.", "The students have built something. Go and look.")),
    (7, "Depot", 5, ("No raider gets at the resources in here.", "Your resources sleep behind thicker doors.",
                     "The safest room for your resources.", "Resources under two keys, three guards and one cat.")),
    (5, "Repair Station", 5, ("Dented today, flying tomorrow.", "Every bed taken is a ship saved.", "More arms for the robots.",
                              "If it has a hull, they can mend it.")),
    (13, "Radar Station", 6, ("See them before they see you.", "The dish hears a whisper at ten light years.",
                              "Know how many, and of what.", "No more surprises before breakfast.")),
    (22, "Energy Shield", 6, ("The last wall should be the best one.", "It hums louder when danger is near.",
                              "Room for more traps behind it.", "Raiders have begun to go around.")),
    (10, "Cruiser Dock", 7, ("Missiles need tall doors.", "Steady ships from steady hands.", "One salvo, every target.",
                             "The neighbors have complained about the tests.")),
    (19, "Defense Center", 7, ("Better traps for bolder guests.", "They think of everything. It is unsettling.",
                               "A welcome that nobody forgets.", "What you build here never sleeps.")),
    (18, "Embassy", 7, ("Friends need somewhere to park.", "More helping hands for every task.", "The good chairs are for allies.",
                        "It holds the ships that allies send you.")),
    (15, "Market", 8, ("More goods in a trip, less tax.", "An ally in need is an ally soon in debt.",
                       "The scales have been checked. Twice.", "Everything has its price, and yours improves.")),
    (16, "Hall of War", 9, ("More ships can join your rally.", "A larger table for larger plans.",
                            "Alone you win battles, together wars.", "The map room needs a bigger map.")),
    (23, "Airdrop Platform", 9, ("More free supplies every day.", "A wider target for the pilots.",
                                 "Things fall from the sky here. Good things.", "They have promised to aim.")),
    (11, "Destroyer Dock", 10, ("The heaviest guns need the deepest dock.", "Half of it is engine, half is opinion.",
                                "Nobody argues with what leaves this gate.", "Bring ear protection.")),
    (14, "Defense Turret", 10, ("One more reason to stay away.", "It has never missed a deadline.",
                                "It turns toward trouble by itself.", "Polite in peace, quick in war.")),
    (3, "Gas Refinery", 12, ("Better engines drink more Gas.", "The smell means money.", "Keep the valves happy.",
                             "It boils, it drips, it pays.")),
    (4, "Antimatter Collector", 17, ("It comes in grains, and each one counts.", "Do not touch the jar.",
                                     "The magnets have been double-checked.", "The rarest harvest there is.")),
    (27, "Dock Add-on", 8, ("More ships in every order.", "An extra pair of robot hands.", "The docks work faster beside it.",
                            "Small building, large difference.")),
]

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

# Quests that come back with a higher aim: id, kind, X, word, aims by step with the base level that opens them, lines.
LADDERS = [
    (21100, 14, 1, "Gather {:,} Crystal", ((10000, 4), (100000, 8), (1000000, 13), (10000000, 18), (100000000, 24)),
     ("Fleets with large holds go to the Crystal Mines.", "There is plenty out there, and nobody owns it.",
      "Leave a guard with the miners.", "Your captains know the way by heart.", "They have named a mine after you.")),
    (21200, 14, 2, "Gather {:,} Electricity", ((10000, 4), (100000, 8), (1000000, 13), (10000000, 18), (100000000, 24)),
     ("The Solar Plants on the Star Map stand open.", "Free light, if you fetch it.", "Long cables, longer marches.",
      "Half the fleet is a battery by now.", "The stars have noticed.")),
    (21300, 14, 3, "Gather {:,} Gas", ((10000, 10), (100000, 13), (1000000, 18), (10000000, 24)),
     ("Asteroids full of Gas drift past your door.", "Bring tanks. Then bring more tanks.", "No open flames on the way home.",
      "Your convoys have their own weather.")),
    (21400, 14, 4, "Gather {:,} Antimatter", ((2000, 15), (20000, 18), (200000, 22), (2000000, 26)),
     ("It is rare, so fly far.", "Carry it like an egg.", "Whole fleets for a handful of grains.",
      "Enough to move a moon. Do not move a moon.")),
    (22100, 5, 1, "Collect {:,} Crystal", ((5000, 2), (50000, 5), (500000, 9), (5000000, 15), (50000000, 22)),
     ("Tap the full Crystal Mines in your Base.", "The miners like it when you come by.", "One full store after the other.",
      "You could pave a moon with it.", "The mountain behind the Base has gone.")),
    (22200, 5, 2, "Collect {:,} Electricity", ((5000, 2), (50000, 5), (500000, 9), (5000000, 15), (50000000, 22)),
     ("Tap the full Solar Plants in your Base.", "Daylight, neatly packed.", "Some of it makes your hair stand up.",
      "You could light a small planet.", "You could light a large one.")),
    (22300, 5, 3, "Collect {:,} Gas", ((10000, 10), (100000, 14), (1000000, 20), (10000000, 26)),
     ("The Gas Refineries fill up day and night.", "Hold your breath and tap.", "The pipes sing when the tanks are full.",
      "A whole nebula, in bottles.")),
    (22400, 5, 4, "Collect {:,} Antimatter", ((2000, 15), (20000, 19), (200000, 24), (2000000, 28)),
     ("Grain by grain, out of the collectors.", "Steady hands, please.", "Nobody runs in this building.",
      "There is no insurance for this much.")),
    (24100, 8, -1, "Defeat {:,} aliens", ((10, 3), (50, 5), (200, 8), (1000, 13), (5000, 20)),
     ("Any aliens on the Star Map will do.", "They keep coming. So do you.", "The lanes are getting safer.",
      "They tell their young about you.", "There were more of them once.")),
    (24200, 4, -1, "Win {:,} attacks", ((1, 7), (10, 9), (50, 14), (300, 20)),
     ("Attack the Base of another Commander and win.", "Scout first. It is only polite.", "Your name opens doors. And walls.",
      "They send flowers when you leave.")),
    (24300, 7, -1, "Hold your Base {:,} times", ((1, 7), (10, 10), (50, 16)),
     ("Win when somebody attacks you.", "Let them come. Then let them regret it.", "The wall has stories to tell.")),
    (27200, 11, -1, "Help allies {:,} times", ((10, 4), (100, 7), (1000, 12), (10000, 20)),
     ("A tap in the help list saves them a minute.", "Good neighbors finish earlier.", "They ask for you by name.",
      "Somebody has made you a mug.")),
    (27300, 12, -1, "Donate {:,} times", ((10, 5), (100, 9), (1000, 15)),
     ("Alliance research lives on donations.", "Small gifts, large science.", "Half of the library carries your name.")),
]

# Fleets: ship, title, aims with the base level that opens them, lines.
FLEETS = [
    (90000001, "Sparrowhawks", ((100, 2), (500, 3)), ("A sky full of wings.", "The hangar is full. Build another.")),
    (90000002, "Pikes", ((100, 3), (500, 4)), ("A hundred torpedoes say good morning.", "The back row fills up.")),
    (90000011, "Kestrels", ((300, 5), (1000, 6)), ("Faster than the news of them.", "They turn on a coin. Keep coins ready.")),
    (90000012, "Barracudas", ((300, 5), (1000, 6)), ("All teeth.", "A school of them clears a lane.")),
    (90000013, "Longbows", ((300, 6), (1000, 7)), ("Far away is close enough.", "They darken the sun a little.")),
    (90000021, "Merlins", ((1000, 8), (3000, 10)), ("Somewhat magical, mostly engine.", "Three thousand wings, one order.")),
    (90000022, "Morays", ((1000, 8), (3000, 10)), ("They wait in the dark and bite.", "Keep your fingers inside.")),
    (90000024, "Coronas", ((1000, 10), (3000, 11)), ("One beam, one problem less.", "Sunglasses for the crews, please.")),
    (90000031, "Harriers", ((3000, 12), (10000, 14)), ("They do not let go.", "Ten thousand pilots, one long breakfast.")),
    (90000033, "Ballistas", ((3000, 12), (10000, 14)), ("Heavy, slow, final.", "The reload takes a while. It is worth it.")),
    (90000041, "Ospreys", ((10000, 16), (30000, 18)), ("They fish for battleships.", "The largest flock ever counted.")),
    (90000044, "Pulsars", ((10000, 16), (30000, 18)), ("They tick before they fire.", "Set your watch by them.")),
    (90000052, "Hammerheads", ((20000, 20), (50000, 22)), ("Subtle they are not.", "They go through, not around.")),
    (90000061, "Peregrines", ((30000, 25), (100000, 27)), ("Nothing alive is faster.", "A hundred thousand reasons to surrender.")),
    (90000064, "Novas", ((30000, 25), (100000, 27)), ("They leave a light on.", "The night side has a day now.")),
]

# Research: unit, level, base level, line.
RESEARCH = [
    (102, 1, 2, "Catch a little more of the sun."), (101, 5, 4, "Finer dust, purer Crystal."), (102, 5, 4, "Wider sails for the same sun."),
    (103, 1, 6, "Fold the boxes, and more of them fit."), (103, 5, 7, "The Depot is larger inside than outside."),
    (104, 1, 8, "A drill that likes its work."), (105, 1, 8, "Why carry it when you can beam it?"),
    (106, 1, 10, "Less smell, more Gas."), (107, 1, 12, "There is more Gas further down."), (104, 10, 13, "The drill has a name by now."),
    (105, 10, 13, "Nothing gets lost on the way. Nearly nothing."), (108, 1, 16, "Make what you cannot find."),
    (109, 1, 18, "A probe that is not really there."), (110, 1, 18, "Small drones, small coins, a large heap."),
    (111, 5, 21, "Old methods, with new mathematics."), (112, 5, 21, "The sun has been informed."),
    (113, 5, 24, "The scientists have lost a colleague in there."), (114, 5, 26, "It goes through anything. Mind your feet."),
    (115, 5, 26, "The beam arrives before it is sent."),
    (301, 1, 3, "Faster docks, and a way to a second fleet."), (302, 1, 4, "One gathers while the other fights.")]

# More of a kind, from the third to the fifth: type, word for many, base levels that have a place for them, lines.
MORE = [
    (1, "Crystal Mines", (4, 6, 8), ("Three of them make a team.", "The miners play cards in the tunnels between them.",
                                     "The set is complete. Admire it.")),
    (2, "Solar Plants", (3, 5, 7), ("One for the day, one for the night, one spare.", "From above it looks like a mirror.",
                                    "There is no roof left without a panel.")),
    (3, "Gas Refineries", (11, 12, 13), ("Three chimneys, and not a cough.", "The tank farm has its own address.",
                                         "Fill them all, and nobody walks home.")),
    (4, "Antimatter Collectors", (16, 17, 18), ("Put some distance between them.", "Nobody leans on the wall between them.",
                                                "Five jars of the rarest thing there is.")),
    (5, "Repair Stations", (7, 9, 11), ("No ship should wait in line.", "The robots know each dent by now.",
                                        "You could lose a battle and keep the fleet."))]
SECOND_BEST = {
    1: ("The second mine deserves a raise as well.", "Do not let the others fall behind.", "A chain is as rich as its second link.",
        "Even the runner-up shines now.", "The miners race each other."),
    2: ("The spare plant is no longer a spare.", "Both sides of the roof, please.", "Twice the panels, half the worry.",
        "The other sun-catcher.", "You hardly notice the clouds.")}
