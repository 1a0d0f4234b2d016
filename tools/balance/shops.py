"""The stores: products for money, and the pool from which the secret merchant draws."""
from table import read, write

items = read("items_Item")


def worth(id, count):
    return max(0, int(items[str(id)]["item_baseprice"])) * count


# Products: credits, price in cents, badge (value in per cent of the price), and what a bundle holds.
PACKS = [(1, 700, 499, 0), (2, 1600, 999, 800), (3, 3400, 1999, 600), (4, 9000, 4999, 6000), (5, 21000, 9999, 21000)]
BUNDLES = [
    (100, "Newbie Gift", 2000, 99, 1, 1, 43200, 5516, "A running start, for the price of a snack.",
     [(11603, 3), (12102, 5), (12201, 20), (12501, 20), (11202, 3), (11102, 3), (11109, 5), (11209, 5), (11901, 3)]),
    (101, "Arms Race", 1000, 499, 2, 5, 3600, 2583, "More ships, sooner, and angrier.",
     [(12502, 30), (12503, 10), (12402, 15), (12302, 10), (13041, 5), (13051, 5), (11901, 8), (14013, 2), (11503, 8),
      (11102, 8), (11202, 8), (31002, 5)]),
    (102, "Electricity Expert", 2000, 999, 2, 5, 7200, 2703, "Leave the lights on. All of them.",
     [(11204, 2), (11203, 6), (11202, 20), (11209, 20), (13011, 30), (13081, 10), (13013, 20), (11104, 1), (11103, 6),
      (11102, 10), (11109, 10), (11302, 6), (11303, 4), (11302, 4), (11301, 10), (12102, 20), (12103, 8), (12202, 20),
      (12203, 6), (12402, 10), (11501, 20), (11503, 10), (13091, 5), (31001, 20), (31002, 10)]),
    (103, "Space Fortress", 4000, 1999, 3, 5, 7200, 2802, "For Commanders who like to sleep at night.",
     [(13022, 6), (13023, 3), (13051, 10), (13061, 10), (13071, 10), (14009, 200), (14010, 300), (12202, 40),
      (12203, 20), (12204, 10), (12302, 20), (12303, 10), (12102, 30), (12103, 15), (12104, 4), (14006, 3), (11104, 1),
      (11204, 1), (11103, 5), (11203, 5), (11303, 10), (11302, 10), (13013, 20), (13011, 20), (11504, 10), (31002, 20),
      (35001, 10)]),
    (104, "New Order", 10000, 4999, 3, 5, 7200, 2742, "A better Base by tomorrow morning.",
     [(12105, 8), (12104, 16), (12103, 20), (12102, 50), (12204, 20), (12404, 20), (12504, 16), (11105, 1), (11205, 1),
      (11104, 8), (11204, 8), (11304, 4), (11303, 15), (11404, 4), (11403, 10), (14001, 2), (14006, 6), (13023, 4),
      (13032, 6), (13092, 10), (11604, 4), (11504, 20), (11803, 30), (31002, 40), (35001, 30)]),
    (105, "Legendary Army", 30000, 9999, 3, 3, 7200, 3388, "They will sing about it. Badly, but they will.",
     [(12105, 24), (12504, 70), (12503, 60), (12502, 100), (12304, 30), (12404, 30), (13032, 15), (13031, 20), (13041, 30),
      (13051, 30), (11106, 3), (11206, 3), (11305, 6), (11304, 10), (11405, 6), (11404, 10), (11606, 2), (11902, 40),
      (14013, 20), (11506, 30), (14001, 3), (35001, 60)]),
]

rows = []
for id, credits, price, plus in PACKS:
    rows.append([id, f"com.example.game.diamond.d{credits}", "-1", credits, price, 1, -1, plus, "-1", [], [],
                 f"C{credits}", -1, -1, "-1", "-1", "-1"])
for id, title, credits, price, kind, limit, time, ratio, tagline, content in BUNDLES:
    # The badge must be true at the price of the smallest credit pack.
    value = (credits + sum(worth(*entry) for entry in content)) * 499 / 700
    assert .9 < value / (price * ratio / 100) < 1.12, (title, value / (price * ratio / 100))
    picture = f"{id - 99:02}"
    rows.append([id, f"com.example.game.package.d{price}", title, credits, price, kind, limit, -1, tagline,
                 [entry[0] for entry in content], [entry[1] for entry in content], f"P{price}", time, ratio,
                 f"active_icon{picture}", f"active_bj{picture}", f"active_tkbj{picture}"])
write("productid_data", "id:int productid:text product_title:text credits:int price:int buytype:int buy_maxcount:int "
      "plus:int product_des:text idis:ints num:ints ItemID:text clientcd:int Ratio:int main_layer_icon:text "
      "product_list_image:text popup_image:text", rows)

# The merchant: item, count, how often a day, base levels, price in crystal, electricity or credits, quality, weight.
rows = []


def offer(id, count, often, levels, crystal=-1, electricity=-1, credits=-1, quality=2, weight=1):
    before = worth(id, count) if credits > 0 else -1
    assert before == -1 or credits < before, (id, credits, before)
    rows.append([len(rows) + 1, id, count, often, *levels, crystal, electricity, credits, before, quality, weight])


GROUPS = [(1, 4), (5, 9), (10, 14), (15, 30)]
for id, levels, price in zip(range(11110, 11114), GROUPS, (800, 1600, 2000, 3200)):
    offer(id, 1, 1, levels, electricity=price)
offer(11101, 2, 1, (1, 30), credits=35, quality=4)
offer(11101, 4, 1, (1, 30), credits=65, quality=4)
for id, levels, price in zip(range(11210, 11214), GROUPS, (800, 1600, 2000, 3200)):
    offer(id, 1, 1, levels, crystal=price)
SPEED_UPS = (12101, 12401, 12501, 12201, 12301)
for count, price, quality, ids in ((1, 5300, 2, SPEED_UPS), (2, 10500, 3, SPEED_UPS), (4, 21000, 4, SPEED_UPS[:3])):
    for id in ids:
        offer(id, count, 2, (1, 30), crystal=price, quality=quality)

ANY, GAS, ANTIMATTER = (6, 30), (10, 30), (15, 30)
for id, count, levels, price, quality in (
        (12102, 1, ANY, 70, 3), (12102, 3, ANY, 200, 4), (12103, 1, ANY, 190, 4), (12104, 1, GAS, 480, 4),
        (12202, 2, ANY, 130, 3), (12402, 2, ANY, 130, 3), (12502, 2, ANY, 130, 3), (12302, 2, ANY, 120, 3),
        (12204, 1, GAS, 420, 4), (12404, 1, GAS, 420, 4), (12504, 1, GAS, 420, 4),
        (11501, 3, ANY, 35, 2), (11503, 1, ANY, 45, 3), (11504, 1, GAS, 80, 4),
        (13013, 2, ANY, 30, 2), (13011, 2, ANY, 30, 2), (13012, 2, GAS, 55, 3), (13014, 2, ANTIMATTER, 75, 3),
        (13041, 1, ANY, 130, 3), (13051, 1, ANY, 130, 3), (13061, 1, ANY, 100, 3), (13091, 1, ANY, 50, 2),
        (13092, 1, ANY, 120, 3), (13021, 1, ANY, 130, 3), (13031, 1, ANTIMATTER, 250, 4),
        (11901, 2, ANY, 100, 3), (11902, 1, GAS, 100, 4), (14013, 1, ANY, 100, 3), (14002, 1, ANY, 250, 4),
        (14006, 1, ANY, 300, 4), (14009, 10, ANY, 75, 3), (14010, 30, ANY, 75, 3),
        (11102, 1, ANY, 80, 3), (11202, 1, ANY, 80, 3), (11103, 1, GAS, 200, 4), (11203, 1, GAS, 200, 4),
        (11302, 1, GAS, 80, 3), (11303, 1, ANTIMATTER, 200, 4), (11402, 1, ANTIMATTER, 80, 3),
        (31001, 3, ANY, 30, 2), (31002, 1, GAS, 45, 3), (35001, 1, GAS, 80, 4)):
    offer(id, count, 1, levels, credits=price, quality=quality)
for id, count, levels, crystal, electricity, quality in (
        (12102, 1, GAS, 60000, -1, 3), (12202, 1, GAS, -1, 55000, 3), (11501, 1, ANY, -1, 8000, 2),
        (11502, 1, GAS, 20000, -1, 3), (13013, 1, ANY, -1, 12000, 2), (13011, 1, ANY, 12000, -1, 2),
        (14009, 1, ANY, 6500, -1, 2), (14010, 3, ANY, -1, 6500, 2), (31001, 1, ANY, 9000, -1, 2),
        (11307, 4, GAS, -1, 8000, 2), (11408, 1, ANTIMATTER, 8000, -1, 2)):
    offer(id, count, 2, levels, crystal, electricity, quality=quality)
write("SM_Shop_data", "id:int ID1:int Cnt1:int Freq:int StartLevel:int EndLevel:int Cry:int Elec:int Price:int "
      "Price_origin:int Quanlity:int DrawQuanzhong:int", rows)
