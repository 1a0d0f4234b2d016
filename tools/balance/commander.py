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
    # Two gifts a level that change; the rest grows with the level.
    GIFTS = {
        3: (12201, 31001), 4: (12501, 11901), 5: (12102, 14013), 6: (12401, 35001), 7: (13013, 13011), 8: (12202, 31002),
        10: (13021, 35001), 11: (12402, 13091), 12: (12502, 11803), 13: (12202, 14013), 14: (13041, 31002),
        15: (12103, 35001), 16: (13051, 13014), 17: (12203, 11902), 18: (12403, 31002), 19: (12503, 13012),
        20: (14001, 35001), 21: (13092,), 22: (12203,), 23: (11902,), 24: (12403,), 25: (13022,), 26: (12503,), 27: (13031,),
        28: (12104,), 30: (14001,), 31: (13041,), 32: (12204,), 33: (13051,), 34: (12404,), 35: (13023,), 36: (12504,),
        37: (11902,), 38: (13031,), 39: (12104,), 40: (14001,), 41: (13092,), 42: (12204,), 43: (13041,), 44: (12404,),
        45: (13023,), 46: (12504,), 47: (13051,), 48: (12105,)}
    FIXED = {
        1: [(11108, 1), (11208, 1), (12101, 2), (12102, 1), (11901, 2), (11501, 1)],
        2: [(35001, 1), (11101, 1), (11201, 1), (12101, 2), (12113, 1), (11501, 1)],
        9: [(11101, 1), (11901, 1), (11301, 1), (31002, 1), (11803, 1), (11502, 1)],
        29: [(11102, 1), (11202, 1), (11302, 1), (11402, 1), (11803, 1), (11503, 1)],
        49: [(11102, 1), (11202, 1), (11302, 1), (11402, 1), (13032, 1), (11503, 1)]}

    rows = []
    for level in range(1, 50):
        if level in FIXED:
            gifts = FIXED[level]
        elif level < 9:
            gifts = [(11101, 1), (11201, 1), (12101, 2), *((id, 1) for id in GIFTS[level]), (11501, 1)]
        elif level <= 20:
            gifts = [(11102, 1), (11202, 1), (11301, 2), *((id, 1) for id in GIFTS[level]), (11502, 1)]
        else:
            gifts = [(11102, 1), (11202, 1), (11302, 1), (11402, 1), *((id, 1) for id in GIFTS[level]), (11503, 1)]
        rows.append([level, experience(level), power(level), *(cell for gift in gifts for cell in gift)])
    write("commander_lv_Sheet1", "id:int lv_exp:int commanderlv_pow:int "
          + " ".join(f"lvup_bonus{n}:int lvup_num{n}:int" for n in range(1, 7)), rows)
