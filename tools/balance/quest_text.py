"""What the recommended quests say when a rule makes them. Descriptions have at most 60 letters."""

# Planets where it depends on the ships.
LANDINGS = {
    "Anvil": "Slingers crack it. Others only feed the fire.", "Pawnshop": "Only cruisers get it back.",
    "Scrapheart": "This one takes every ship you have.", "Umber": "It is dark. Only cruisers find their way.",
    "Stables": "Only frigates come in quietly."}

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
HUNTS = ("Look around the Base.", "They are close.", "Take your best ships.")
HUNT_WORDS = ("Hunt", "Surprise", "Outfly", "Corner", "Scatter", "Ambush", "Wake", "Follow", "Outwit", "Visit")

FIRST_MINE = "Everything out here is made of Crystal. Begin with that."
SECOND_MINE = ("One shaft alone can't feed the Base.", "The other miners have asked for lamps as well.",
               "Two good mines are better than a great one.")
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

# What is said when a building grows, in turn.
BUILDINGS = {
    "Crystal Mine": ("A deeper shaft, a fuller store.", "It fills up by itself. Touch it, and slide on to the next.",
                     "Crystal for the fleet, Crystal for the walls.", "The drill sings a little higher now.",
                     "Nobody ever had too much Crystal.", "There is a rumble below. It is only money.",
                     "New lamps, new rails, new songs.", "The old hands say the best layer is the next one.",
                     "The shaft now has a shaft of its own."),
    "Solar Plant": ("Electricity pays the upkeep of your fleets.", "The sun does not charge for it. Yet.", "Brighter days, on order.",
                    "More panels, same sun.", "Half the Base hums along.", "Somebody has to polish all of this."),
    "Interceptor Dock": ("New ships wait behind the next door.", "The test pilots are bored. Help them.",
                         "Fast ships need a large gate.", "The dock crew has outgrown its canteen."),
    "Frigate Dock": ("A longer slipway for longer ships.", "Torpedo tubes by the dozen.", "The paint here is always wet.",
                     "Good frigates start with good cranes."),
    "Supply Depot": ("More rations, more ships, one march.", "Every fleet takes a packed lunch.", "Fleets end where the food does.",
                     "Larger fleets need larger lunch boxes."),
    "Academy": ("Cleverer questions, longer answers.", "The library has run out of ladders.", "New fields of research open here.",
                "The students have built something. Go and look."),
    "Depot": ("No raider gets at the resources in here.", "Your resources sleep behind thicker doors.",
              "The safest room for your resources.", "Resources under two keys, three guards and one cat."),
    "Repair Station": ("Dented today, flying tomorrow.", "Every bed taken is a ship saved.", "More arms for the robots.",
                       "If it has a hull, they can mend it."),
    "Radar Station": ("See them before they see you.", "The dish hears a whisper at ten light years.",
                      "Know how many, and of what.", "No more surprises before breakfast."),
    "Energy Shield": ("The last wall should be the best one.", "It hums louder when danger is near.",
                      "Room for more traps behind it.", "Raiders have begun to go around."),
    "Cruiser Dock": ("Missiles need tall doors.", "Steady ships from steady hands.", "One salvo, every target.",
                     "The neighbors have complained about the tests."),
    "Defense Center": ("Better traps for bolder guests.", "They think of everything. It is unsettling.",
                       "A welcome that nobody forgets.", "What you build here never sleeps."),
    "Embassy": ("Friends need somewhere to park.", "More helping hands for every task.", "The good chairs are for allies.",
                "It holds the ships that allies send you."),
    "Market": ("More goods in a trip, less tax.", "An ally in need is an ally soon in debt.",
               "The scales have been checked. Twice.", "Everything has its price, and yours improves."),
    "Hall of War": ("More ships can join your rally.", "A larger table for larger plans.", "Alone you win battles, together wars.",
                    "The map room needs a bigger map."),
    "Airdrop Platform": ("More free supplies every day.", "A wider target for the pilots.",
                         "Things fall from the sky here. Good things.", "They have promised to aim."),
    "Destroyer Dock": ("The heaviest guns need the deepest dock.", "Half of it is engine, half is opinion.",
                       "Nobody argues with what leaves this gate.", "Bring ear protection."),
    "Defense Turret": ("One more reason to stay away.", "It has never missed a deadline.", "It turns toward trouble by itself.",
                       "Polite in peace, quick in war."),
    "Gas Refinery": ("Better engines drink more Gas.", "The smell means money.", "Keep the valves happy.",
                     "It boils, it drips, it pays."),
    "Antimatter Collector": ("It comes in grains, and each one counts.", "Do not touch the jar.",
                             "The magnets have been double-checked.", "The rarest harvest there is."),
    "Dock Add-on": ("More ships in every order.", "An extra pair of robot hands.", "The docks work faster beside it.",
                    "Small building, large difference."),
}
