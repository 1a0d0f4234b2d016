"""commander_lv_Sheet1: what each commander level asks for and gives."""
import math

from table import neat, write

# Fixed points, by level; the levels between lie on a smooth curve through them.
EXPERIENCE = {1: 300, 2: 800, 9: 44200, 29: 1310000, 49: 94000000}
POWER = {1: 28, 2: 76, 9: 2764, 29: 78484, 49: 367804}


def curve(points):
    """A rising curve through the points, smooth in the logarithms of both axes."""
    xs = [math.log(x) for x in points]
    ys = [math.log(y) for y in points.values()]
    slopes = [(ys[i + 1] - ys[i]) / (xs[i + 1] - xs[i]) for i in range(len(xs) - 1)]
    tangents = [slopes[0], *(2 * a * b / (a + b) for a, b in zip(slopes, slopes[1:])), slopes[-1]]

    def value(level):
        if level in points:
            return points[level]
        x = math.log(level)
        i = max(k for k in range(len(xs) - 1) if xs[k] < x)
        width = xs[i + 1] - xs[i]
        t = (x - xs[i]) / width
        y = (ys[i] * (1 + 2 * t) * (1 - t) ** 2 + ys[i + 1] * t * t * (3 - 2 * t)
             + width * (tangents[i] * t * (1 - t) ** 2 + tangents[i + 1] * t * t * (t - 1)))
        return neat(math.exp(y), 3)
    return value


experience, power = curve(EXPERIENCE), curve(POWER)

if __name__ == "__main__":
    from names import ITEMS

    # Two gifts a level that change; the rest grows with the level.
    GIFTS = {
        3: ("Build Speed-Up 5 min", "Supply Crate"), 4: ("Training Speed-Up 5 min", "Afterburner"), 5: ("Speed-Up 1 h", "Recall Beacon"),
        6: ("Research Speed-Up 5 min", "Commander Crate"), 7: ("Crystal Mine Boost", "Solar Plant Boost"),
        8: ("Build Speed-Up 1 h", "Heavy Supply Crate"),
        10: ("Peace Shield 8 h", "Commander Crate"), 11: ("Research Speed-Up 1 h", "Gathering Bonus 8 h"),
        12: ("Training Speed-Up 1 h", "Honor Star"), 13: ("Build Speed-Up 1 h", "Recall Beacon"),
        14: ("Attack Bonus 24 h", "Heavy Supply Crate"),
        15: ("Speed-Up 3 h", "Commander Crate"), 16: ("Defense Bonus 24 h", "Antimatter Boost"), 17: ("Build Speed-Up 3 h", "Jump Drive"),
        18: ("Research Speed-Up 3 h", "Heavy Supply Crate"), 19: ("Training Speed-Up 3 h", "Gas Refinery Boost"),
        20: ("Base Relocation", "Commander Crate"), 21: ("Gathering Bonus 24 h",), 22: ("Build Speed-Up 3 h",), 23: ("Jump Drive",),
        24: ("Research Speed-Up 3 h",), 25: ("Peace Shield 24 h",), 26: ("Training Speed-Up 3 h",), 27: ("Grand Fleet 4 h",),
        28: ("Speed-Up 8 h",), 30: ("Base Relocation",), 31: ("Attack Bonus 24 h",), 32: ("Build Speed-Up 8 h",),
        33: ("Defense Bonus 24 h",), 34: ("Research Speed-Up 8 h",), 35: ("Peace Shield 3 days",), 36: ("Training Speed-Up 8 h",),
        37: ("Jump Drive",), 38: ("Grand Fleet 4 h",), 39: ("Speed-Up 8 h",), 40: ("Base Relocation",), 41: ("Gathering Bonus 24 h",),
        42: ("Build Speed-Up 8 h",), 43: ("Attack Bonus 24 h",), 44: ("Research Speed-Up 8 h",),
        45: ("Peace Shield 3 days",), 46: ("Training Speed-Up 8 h",), 47: ("Defense Bonus 24 h",), 48: ("Speed-Up 1 day",)}
    FIXED = {
        1: [("1,000 Crystal", 1), ("1,000 Electricity", 1), ("Speed-Up 5 min", 2), ("Speed-Up 1 h", 1), ("Afterburner", 2),
            ("Energy Cell", 1)],
        2: [("Commander Crate", 1), ("10,000 Crystal", 1), ("10,000 Electricity", 1), ("Speed-Up 5 min", 2), ("Speed-Up 15 min", 1),
            ("Energy Cell", 1)],
        9: [("10,000 Crystal", 1), ("Afterburner", 1), ("1,700 Gas", 1), ("Heavy Supply Crate", 1), ("Honor Star", 1),
            ("Energy Pack", 1)],
        29: [("50,000 Crystal", 1), ("50,000 Electricity", 1), ("8,300 Gas", 1), ("2,100 Antimatter", 1), ("Honor Star", 1),
             ("Energy Tank", 1)],
        49: [("50,000 Crystal", 1), ("50,000 Electricity", 1), ("8,300 Gas", 1), ("2,100 Antimatter", 1), ("Grand Fleet 12 h", 1),
             ("Energy Tank", 1)]}

    rows = []
    for level in range(1, 50):
        if level in FIXED:
            gifts = FIXED[level]
        elif level < 9:
            gifts = [("10,000 Crystal", 1), ("10,000 Electricity", 1), ("Speed-Up 5 min", 1), *((name, 1) for name in GIFTS[level]),
                     ("Energy Cell", 1)]
        elif level <= 20:
            gifts = [("50,000 Crystal", 1), ("50,000 Electricity", 1), ("1,700 Gas", 2), *((name, 1) for name in GIFTS[level]),
                     ("Energy Pack", 1)]
        else:
            gifts = [("50,000 Crystal", 1), ("50,000 Electricity", 1), ("8,300 Gas", 1), ("2,100 Antimatter", 1),
                     *((name, 1) for name in GIFTS[level]), ("Energy Tank", 1)]
        rows.append([level, experience(level), power(level), *(cell for name, count in gifts for cell in (ITEMS[name], count))])
    write("commander_lv_Sheet1", "id:int lv_exp:int commanderlv_pow:int "
          + " ".join(f"lvup_bonus{n}:int lvup_num{n}:int" for n in range(1, 7)), rows)
