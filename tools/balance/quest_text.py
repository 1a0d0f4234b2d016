"""What the quests say and ask for. Titles have at most 31 letters, descriptions 60."""
from names import Type
from quest_lines import build, gather, hunt, produce, research, upgrade, win

# The first hours, in this order. A building alone is the next quest about it: that takes its text from the building's own list below.
FIRST_STEPS = [
    ("Crystal Mine", 1),
    build("Interceptor Dock", "No fleet, no future. This dock builds the quick ones.", gift=("Training Speed-Up 5 min", 2)),
    produce("Sparrowhawk", 10, "Small, fast, and all yours.", gift=("Speed-Up 5 min", 1)),
    build("Solar Plant", "Ships run on Electricity. So do the lights.", gift=("Build Speed-Up 5 min", 1)),
    build("Supply Depot", "It packs lunch for larger fleets.", gift=("Build Speed-Up 5 min", 1)),
    win("Rust Pups", "The Star Gate leads to the Orion Nebula. Say hello.", gift=("Energy Cell", 2), word="Beat the"),
    ("Command Center", 2),
    ("Crystal Mine", 2),
    upgrade("Solar Plant", 2, "The last minutes of any work are free. Tap the clock.", gift=("Build Speed-Up 5 min", 1)),
    build("Crystal Mine", "The first one was getting lonely.", count=2, gift=("Build Speed-Up 5 min", 1)),
    build("Radar Station", "It tells you who is coming, and how annoyed they are.", gift=("Build Speed-Up 5 min", 1)),
    build("Frigate Dock", "Frigates carry torpedoes. You will want torpedoes.", gift=("Training Speed-Up 5 min", 2)),
    produce("Pike", 10, "Put them in the back row. They reach far.", gift=("Speed-Up 5 min", 1)),
    win("Toll Takers", "Mixed fleets fight better. Yours is mixed now.", gift=("Energy Cell", 2), word="Beat the"),
    build("Academy", "Your scientists have asked for a roof.", gift=("Research Speed-Up 5 min", 6)),
    research("Crystal Refine I", "More Crystal from every mine, for good.", gift=("Research Speed-Up 5 min", 6)),
    ("Command Center", 3),
    ("Crystal Mine", 3),
    upgrade("Interceptor Dock", 2, "A better dock builds better ships.", gift=("Training Speed-Up 5 min", 2)),
    hunt("Lost Drifters", "Aliens of level 1, on the Star Map near your Base.", gift=("Energy Cell", 2)),
    gather("Crystal", 1000, "Five minutes at a Crystal Mine will do. Then call them home.", gift=("Afterburner", 1)),
    win("Bramble", "Orion Nebula, level 4. Planets take more Energy.", gift=("Supply Crate", 2)),
    ("Command Center", 4),
    ("Solar Plant", 4),
    win("Fence and Sons", "Orion Nebula, level 5. Half of their stock is yours.", gift=("Energy Cell", 2)),
    ("Crystal Mine", 4),
    win("Bone Collectors", "Orion Nebula, level 6. They like your bones best.", gift=("Energy Cell", 2)),
    upgrade("Supply Depot", 4, "More ships in one fleet. The campaign gets rougher.", gift=("Build Speed-Up 5 min", 3)),
    win("Old Faithful", "Orion Nebula, level 7. It always comes back. So do you.", gift=("Energy Cell", 2)),
    upgrade("Interceptor Dock", 4, "It opens the Kestrel, and the Kestrel is worth it.", gift=("Training Speed-Up 5 min", 4)),
    produce("Kestrel", 20, "Like Sparrowhawks, but they hold a grudge.", gift=("Training Speed-Up 1 h", 1)),
    win("Lockup", "Leave your Sparrowhawks at home, and send all the others.", gift=("Supply Crate", 3)),
    build("Defense Center", "Traps work while you sleep.", gift=("Build Speed-Up 5 min", 3)),
    upgrade("Embassy", 2, "Allies knock here first. Join an Alliance you like.", gift=("Build Speed-Up 1 h", 1)),
    win("Whistle Gang", "Orion Nebula, level 9. You will hear them coming.", gift=("Energy Cell", 2)),
    ("Command Center", 5),
    build("Cruiser Dock", "Cruisers hit every enemy at the same time.", gift=("Training Speed-Up 1 h", 1)),
    upgrade("Academy", 3, "New fields of research open here.", gift=("Build Speed-Up 5 min", 3)),
    win("The Quiet Hound", "Orion Nebula, level 10. One ship answers. Count again.", gift=("Energy Cell", 2)),
    ("Solar Plant", 5),
    produce("Slinger", 10, "Nobody ducks ten salvos at once.", gift=("Training Speed-Up 1 h", 1)),
    upgrade("Depot", 3, "Resources in here are not for raiders.", gift=("Build Speed-Up 5 min", 3)),
    win("Last Litter", "Orion Nebula, level 11. All the Hounds that are left.", gift=("Energy Cell", 2)),
    ("Crystal Mine", 5),
    hunt("Tin Smugglers", "Aliens of level 3. They have not seen you either.", gift=("Energy Pack", 1)),
    upgrade("Repair Station", 3, "The more it holds, the more ships come back.", gift=("Repair Speed-Up 1 h", 1)),
    win("Kennel", "Six packs at once. Send Slingers and Embers, no others.", gift=("Heavy Supply Crate", 1)),
]

# Planets where it depends on the ships.
LANDINGS = {
    "Anvil": "Pikes and Slingers crack it. Others only feed the fire.", "Pawnshop": "Only Slingers and Embers get it back.",
    "Scrapheart": "This one takes every ship you have.", "Umber": "It is dark. Leave interceptors and frigates at home.",
    "Stables": "Interceptors would wake them. Leave yours at home."}

# What a new level of the base has room for.
NEW_BUILDINGS = {
    6: [build("Market", "Allies trade here, and the scales are honest.")],
    7: [build("Airdrop Platform", "Free supplies, every day. Mind your head."),
        build("Hall of War", "A table for all your allies. Bring snacks."),
        build("Defense Turret", "It waves at friends. It does not wave twice.")],
    8: [build("Solar Plant", "Twice the light, and nobody has to share.", count=2),
        build("Destroyer Dock", "The heavy ships come from here."),
        build("Dock Add-on", "More ships in every order.")],
    9: [build("Dock Add-on", "Another crane, and larger orders at every dock.", count=2)],
    10: [build("Gas Refinery", "Better engines drink Gas."),
         build("Gas Refinery", "The next Command Center drinks Gas, too.", count=2),
         build("Dock Add-on", "Fewer orders, more ships.", count=3)],
    11: [build("Dock Add-on", "Now all docks have one.", count=4),
         build("Gas Refinery", "Repairs drink Gas as well.", count=3)],
    12: [build("Gas Refinery", "Somebody has found more pipes.", count=4)],
    13: [build("Gas Refinery", "The sky above them has a color of its own.", count=5)],
    15: [build("Antimatter Collector", "Grain by grain. Wash your hands.")]}
# More of the same, for next to nothing: at the beginning of a level, so that no place stays empty for days.
AT_ONCE = {
    8: [build("Crystal Mine", "It costs next to nothing, and digs all night.", count=3),
        build("Repair Station", "Somebody has to look after all those dents.", count=3)],
    9: [build("Solar Plant", "There is a free roof, and the sun is out.", count=3),
        build("Crystal Mine", "There is room for five in all. They bring their own lamps.", count=5)],
    10: [build("Solar Plant", "Five of them, and the whole hill shines.", count=5),
         build("Defense Turret", "The first one has asked for company.", count=2)],
    11: [build("Repair Station", "After this one, no ship has to wait outside.", count=5)],
    16: [build("Antimatter Collector", "Put some distance between them.", count=3)],
    17: [build("Antimatter Collector", "Nobody leans on the wall between them.", count=4)],
    18: [build("Antimatter Collector", "Five jars of the rarest thing there is.", count=5)]}
# Something else between fights of the campaign and buildings, as above.
ERRANDS = {
    6: [produce("Scout Funnel", 10, "The Defense Center makes traps. These are the first.", gift=("Trap Speed-Up 5 min", 1))],
    7: [hunt("Dust Pirates", "2 fleets of level 2 or above. They have your mail.", fleets=2, gift=("Training Speed-Up 1 h", 1),
             word="Chase"),
        gather("Electricity", 5000, "The Solar Plants on the Star Map stand open.", gift=("Speed-Up 15 min", 3))],
    8: [hunt("Tin Smugglers", "2 fleets of level 3 or above. Now they have seen you.", fleets=2, gift=("Energy Cell", 2), word="Chase"),
        produce("Ember", 20, "The first of the heavy ships. They glow a little.", gift=("Training Speed-Up 1 h", 1)),
        research("Crystal Refine I", "The Academy has read the second chapter.", level=2, gift=("Research Speed-Up 1 h", 1)),
        gather("Crystal", 6000, "A few ships will do. The others can fight meanwhile.", gift=("Speed-Up 15 min", 3)),
        hunt("Moon Jackals", "A fleet of level 4 or above. Bring a torch.", gift=("Training Speed-Up 1 h", 1), word="Scare"),
        research("Solar Sail I", "The sun has a second page, too.", level=2, gift=("Research Speed-Up 1 h", 1))],
    9: [research("Builder Drones I", "The robots have asked for company.", gift=("Research Speed-Up 1 h", 1)),
        gather("Electricity", 12000, "Long cables, and somebody to hold the other end.", gift=("Speed-Up 15 min", 4)),
        research("Flight School I", "Now with landings.", level=2, gift=("Research Speed-Up 1 h", 1)),
        research("Shared Notes I", "Two scientists, one notebook.", gift=("Research Speed-Up 1 h", 1))],
    10: [research("Spare Bays I", "There is always one more ship to repair.", gift=("Research Speed-Up 1 h", 3)),
         gather("Crystal", 15000, "Large holds, please. And a broom.", gift=("Speed-Up 15 min", 4)),
         research("Cargo Nets I", "What falls off is lost. So nothing falls off.", gift=("Research Speed-Up 1 h", 3))]}
NEW_SHIPS = ("The next planet is better defended.", "Old ships, old scars. These are new.", "Fill the dock before you go to sleep.",
             "Mixed fleets fight better.")
TRAPS = ("Raiders come at night. These do not sleep.", "What they catch can't hurt your ships.", "There is room behind the shield.")
# What the Academy teaches captains, in the order in which one leads to another.
SCHOOL = [
    ("Flight School I", "Ships are ready sooner when their pilots are."), ("Second Fleet", "One hunts while the other fights."),
    ("Tracer Rounds", "They see where they shoot. It helps."),
    ("Tuned Engines I", "The mechanics have removed a squeak. And a brake."),
    ("Heavy Torpedoes", "Heavier, and much harder to send back."),
    ("Close Formation I", "More ships fit into a fleet that keeps its elbows in."),
    ("Smart Missiles", "They ask no questions. They know the way."),
    ("Third Fleet", "You will need a third color for your flags."), ("Focused Lasers", "All the light, in one place."),
    ("Alien Studies", "Know them better than they would like."), ("Evasive Flight", "The best armor is to be somewhere else."),
    ("Frigate Plating", "Another layer where it hurts."), ("Point Defense", "It shoots at what was shot at you."),
    ("Mirror Armor", "Everything comes back to them."), ("Fourth Fleet", "Four flags, four courses, one plan."),
    ("Flight School II", "The old pilots teach the new ones all their tricks."),
    ("Tuned Engines II", "The squeak was back. Now it is gone for good."),
    ("Sealed Cockpits", "No more drafts. Much more courage."), ("Double Hulls", "A ship inside a ship."),
    ("Damage Control", "Every sailor carries a hammer now."), ("Reserve Shields", "For the day when the first ones fail."),
    ("Close Formation II", "Wing to wing, and nobody sneezes."), ("Fifth Fleet", "Nobody has ever sent more.")]
# What is said of a campaign's levels between the planets, in their order.
CAMPAIGN = ("The way to {}.", "{} is near.", "{} comes next.")

HUNTS = ("Look around the Base.", "They are close.", "Take your best ships.")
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

# The other buildings, in turn: name, base level from which they take part, lines.
BUILDINGS = [
    ("Interceptor Dock", 5, ("New ships wait behind the next door.", "The test pilots are bored. Help them.",
                             "Fast ships need a large gate.", "The dock crew has outgrown its canteen.")),
    ("Frigate Dock", 5, ("A longer slipway for longer ships.", "Torpedo tubes by the dozen.", "The paint here is always wet.",
                         "Good frigates start with good cranes.")),
    ("Supply Depot", 5, ("More rations, more ships, one march.", "Every fleet takes a packed lunch.",
                         "Fleets end where the food does.", "Larger fleets need larger lunch boxes.")),
    ("Academy", 5, ("Cleverer questions, longer answers.", "The library has run out of ladders.",
                    "New fields of research open here.", "The students have built something. Go and look.")),
    ("Depot", 5, ("No raider gets at the resources in here.", "Your resources sleep behind thicker doors.",
                  "The safest room for your resources.", "Resources under two keys, three guards and one cat.")),
    ("Repair Station", 5, ("Dented today, flying tomorrow.", "Every bed taken is a ship saved.", "More arms for the robots.",
                           "If it has a hull, they can mend it.")),
    ("Radar Station", 6, ("See them before they see you.", "The dish hears a whisper at ten light years.",
                          "Know how many, and of what.", "No more surprises before breakfast.")),
    ("Energy Shield", 6, ("The last wall should be the best one.", "It hums louder when danger is near.",
                          "Room for more traps behind it.", "Raiders have begun to go around.")),
    ("Cruiser Dock", 7, ("Missiles need tall doors.", "Steady ships from steady hands.", "One salvo, every target.",
                         "The neighbors have complained about the tests.")),
    ("Defense Center", 7, ("Better traps for bolder guests.", "They think of everything. It is unsettling.",
                           "A welcome that nobody forgets.", "What you build here never sleeps.")),
    ("Embassy", 7, ("Friends need somewhere to park.", "More helping hands for every task.", "The good chairs are for allies.",
                    "It holds the ships that allies send you.")),
    ("Market", 8, ("More goods in a trip, less tax.", "An ally in need is an ally soon in debt.",
                   "The scales have been checked. Twice.", "Everything has its price, and yours improves.")),
    ("Hall of War", 9, ("More ships can join your rally.", "A larger table for larger plans.",
                        "Alone you win battles, together wars.", "The map room needs a bigger map.")),
    ("Airdrop Platform", 9, ("More free supplies every day.", "A wider target for the pilots.",
                             "Things fall from the sky here. Good things.", "They have promised to aim.")),
    ("Destroyer Dock", 10, ("The heaviest guns need the deepest dock.", "Half of it is engine, half is opinion.",
                            "Nobody argues with what leaves this gate.", "Bring ear protection.")),
    ("Defense Turret", 10, ("One more reason to stay away.", "It has never missed a deadline.",
                            "It turns toward trouble by itself.", "Polite in peace, quick in war.")),
    ("Gas Refinery", 12, ("Better engines drink more Gas.", "The smell means money.", "Keep the valves happy.",
                          "It boils, it drips, it pays.")),
    ("Antimatter Collector", 17, ("It comes in grains, and each one counts.", "Do not touch the jar.",
                                  "The magnets have been double-checked.", "The rarest harvest there is.")),
    ("Dock Add-on", 8, ("More ships in every order.", "An extra pair of robot hands.", "The docks work faster beside it.",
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
     ("Tap the full Crystal Mines in your Base.", "The miners like it when you come by.", "One full store after the other.",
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
