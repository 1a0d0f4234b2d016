"""map_monster_map_monster and map_monster_map_monster_appearence: the aliens of the star map and the waves of the siege."""
from table import write

# Levels 1 to 30: name, and what they say when a Commander looks at them.
BANDS = [
    ("Lost Drifters", "Your cargo or your engines. We are not picky."),
    ("Dust Pirates", "We were here first. Probably."),
    ("Tin Smugglers", "You have not seen us. We will make sure of it."),
    ("Moon Jackals", "We can smell your fuel from here."),
    ("Grim Salvagers", "Hold still. It is easier to take you apart."),
    ("Comet Riders", "Catch us, if your engines are up to it."),
    ("Black Lanterns", "Follow the light, Commander. A little closer."),
    ("Iron Widows", "The last Commander left us a lovely ship."),
    ("Void Brokers", "Everything has its price. Yours is low today."),
    ("Hull Eaters", "You bring the ships, we bring the appetite."),
    ("Exiled Marines", "We have lost one war. We will not lose the next."),
    ("Night Admirals", "Surrender, and you may keep your hat."),
    ("Fever Crew", "Do come aboard. Everybody catches something."),
    ("Gunmetal Monks", "Peace will come. We are loading it now."),
    ("Storm Callers", "Listen. That was your last quiet minute."),
    ("First Swarm", "We are many. You are lunch."),
    ("Glass Hunters", "You see us when we wish it."),
    ("Mind Thieves", "You were about to attack. Thank you for the plan."),
    ("Ember Knights", "Burn well, small one."),
    ("Thread Cutters", "Every life is a thread. We have brought scissors."),
    ("Pale Giants", "Something small is standing on our moon."),
    ("Hollow Fleet", "Join us. There is plenty of room inside."),
    ("Sun Drinkers", "Yours is a young star. Those are the sweetest."),
    ("Gravity Lords", "Everyone falls. We decide where."),
    ("Silent Judges", "Guilty."),
    ("World Carvers", "We shall make something pretty out of your Base."),
    ("Frost Singers", "Sleep now. We will sing."),
    ("Star Breakers", "It took a billion years to shine. Watch this."),
    ("Heralds of Zero", "Count down with us, Commander."),
    ("The Last Legion", "We have beaten everyone else on the list."),
]
WAVES = [
    ("Feelers", "We only want to know where your walls are."), ("Outriders", "Too slow, Commander."),
    ("Skirmishers", "We shoot first and count later."), ("Raid Party", "Which way to the Depot?"),
    ("Vanguard", "We are the first who mean it."), ("Spearhead", "All of us, and one small hole in your shield."),
    ("Boarders", "Would you open the door, please?"), ("Siege Line", "We have brought chairs."),
    ("Hammer Wing", "We knock. We do not wait."), ("Breach Fleet", "Mind the gap, Commander."),
    ("Ash Column", "Nothing behind us needs a guard."), ("Black Tide", "We come in. We do not go out."),
    ("Burrowers", "Have you looked under the floor?"), ("Shield Crackers", "A fine shield. We have read all about it."),
    ("Screamers", "Turn your radio up."), ("Iron Rain", "You will need a larger umbrella."),
    ("Gate Rammers", "We were never good at stopping."), ("Elder Guard", "We remember better sieges, and better food."),
    ("Moon Haulers", "Yes, this is a moon. Catch."), ("Sky Closers", "Say goodbye to your stars."),
    ("Pale Host", "We do not blink."), ("Crown Fleet", "Somebody important is watching. Fall nicely."),
    ("Last Reserve", "We had hoped to stay at home."), ("Doom Wing", "The name was not our idea."),
    ("Mother Ship", "You have hurt my children."),
]
AWARDS = (12000, 15000, 34000, 20000, 240000, 25000, 27000, 59000, 32000, 373000, 80000, 130000, 680000, 110000, 180000,
          800000, 140000, 220000, 920000, 170000, 270000, 1000000, 200000, 310000, 1200000)


def numbers(first, doubled, levels):
    """Twice as many at each level up to a hundred thousand, then a tenth more."""
    found = [first] * doubled
    while len(found) < levels:
        found.append(found[-1] * 2 if found[-1] < 102400 else found[-1] * 11 // 10)
    return found


if __name__ == "__main__":
    kinds, looks = [], []
    for level, count in enumerate(numbers(200, 2, 30), 1):
        kinds.append([10000 + level, level, 6 if level <= 10 else 0, *[1001] * 6, count, round(1000 * 1.4 ** (level - 1)),
                      [level], 400000 + level, 410000 + level])
    for wave, count in enumerate(numbers(100, 1, 25), 1):
        kinds.append([20000 + wave, -1, -1, 1000 + wave, 1000 + wave, 2000 + wave, 3000 + wave, 3000 + wave, 4000 + wave,
                      count, -1, [], AWARDS[wave - 1], -1])
    counts = {row[0]: row[9] for row in kinds}
    for first, texts in ((10001, BANDS), (20001, WAVES)):
        for place, (name, line) in enumerate(texts):
            look = place % 8 + 1
            looks.append([first + place, name, f"#starmap_alien{look}.png", (128, 74),
                          f"headicon_big_Command{look}#headicon_big", f"SmallCommand{look}#headicon_small", f'"{line}" They have {counts[first + place]:,} small ships.',
                          100 * 1.7 ** place, 4, 11208, 104, 5])
    write("map_monster_map_monster", "id:int map_monsterlv:int map_monsterdensity:int "
          + " ".join(f"map_monster{n}:int" for n in range(1, 7)) + " map_monsterNum:int map_monsterpower:int "
          "map_monsterappearance:ints map_monsteraward:int map_firstkillaward:int", kinds)
    write("map_monster_map_monster_appearence", "id:int map_monstername:text map_monsterappearance:text "
          "map_monsteroffset:ints map_monster_bighead:text map_monster_smallhead:text map_monster_dialogue:text "
          "map_monster_power:float map_monster_drop1:int map_monster_drop2:int map_monster_drop3:int map_monster_drop4:int", looks)
