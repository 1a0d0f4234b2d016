"""The stores: products for money, and the pool from which the secret merchant draws."""
from names import ITEMS
from table import read, write

items = read("items_Item")


def worth(name, count):
    return max(0, int(items[str(ITEMS[name])]["item_baseprice"])) * count


# Products: credits, price in cents, badge (value in per cent of the price), and what a bundle holds.
PACKS = [(1, 700, 499, 0), (2, 1600, 999, 800), (3, 3400, 1999, 600), (4, 9000, 4999, 6000), (5, 21000, 9999, 21000)]
BUNDLES = [
    (100, "Newbie Gift", 2000, 99, 1, 1, 43200, 5516, "A running start, for the price of a snack.",
     [("Battle Log", 3), ("Speed-Up 1 h", 5), ("Build Speed-Up 5 min", 20), ("Training Speed-Up 5 min", 20), ("50,000 Electricity", 3),
      ("50,000 Crystal", 3), ("30,000 Crystal", 5), ("30,000 Electricity", 5), ("Afterburner", 3)]),
    (101, "Arms Race", 1000, 499, 2, 5, 3600, 2583, "More ships, sooner, and angrier.",
     [("Training Speed-Up 1 h", 30), ("Training Speed-Up 3 h", 10), ("Research Speed-Up 1 h", 15), ("Repair Speed-Up 1 h", 10),
      ("Attack Bonus 24 h", 5), ("Defense Bonus 24 h", 5), ("Afterburner", 8), ("Recall Beacon", 2), ("Energy Tank", 8),
      ("50,000 Crystal", 8), ("50,000 Electricity", 8), ("Heavy Supply Crate", 5)]),
    (102, "Electricity Expert", 2000, 999, 2, 5, 7200, 2703, "Leave the lights on. All of them.",
     [("500,000 Electricity", 2), ("150,000 Electricity", 6), ("50,000 Electricity", 20), ("30,000 Electricity", 20),
      ("Solar Plant Boost", 30), ("Saving Module 24 h", 10), ("Crystal Mine Boost", 20), ("500,000 Crystal", 1),
      ("150,000 Crystal", 6), ("50,000 Crystal", 10), ("30,000 Crystal", 10), ("8,300 Gas", 6), ("25,000 Gas", 4), ("8,300 Gas", 4),
      ("1,700 Gas", 10), ("Speed-Up 1 h", 20), ("Speed-Up 3 h", 8), ("Build Speed-Up 1 h", 20), ("Build Speed-Up 3 h", 6),
      ("Research Speed-Up 1 h", 10), ("Energy Cell", 20), ("Energy Tank", 10), ("Gathering Bonus 8 h", 5), ("Supply Crate", 20),
      ("Heavy Supply Crate", 10)]),
    (103, "Space Fortress", 4000, 1999, 3, 5, 7200, 2802, "For Commanders who like to sleep at night.",
     [("Peace Shield 24 h", 6), ("Peace Shield 3 days", 3), ("Defense Bonus 24 h", 10), ("Scout Jammer 24 h", 10), ("Decoy Fleet 24 h", 10),
      ("Turret Linking Node", 200), ("Hall Linking Node", 300), ("Build Speed-Up 1 h", 40), ("Build Speed-Up 3 h", 20),
      ("Build Speed-Up 8 h", 10), ("Repair Speed-Up 1 h", 20), ("Repair Speed-Up 3 h", 10), ("Speed-Up 1 h", 30),
      ("Speed-Up 3 h", 15), ("Speed-Up 8 h", 4), ("Build Robot 4 days", 3), ("500,000 Crystal", 1), ("500,000 Electricity", 1),
      ("150,000 Crystal", 5), ("150,000 Electricity", 5), ("25,000 Gas", 10), ("8,300 Gas", 10), ("Crystal Mine Boost", 20),
      ("Solar Plant Boost", 20), ("Energy Core", 10), ("Heavy Supply Crate", 20), ("Commander Crate", 10)]),
    (104, "New Order", 10000, 4999, 3, 5, 7200, 2742, "A better Base by tomorrow morning.",
     [("Speed-Up 1 day", 8), ("Speed-Up 8 h", 16), ("Speed-Up 3 h", 20), ("Speed-Up 1 h", 50), ("Build Speed-Up 8 h", 20),
      ("Research Speed-Up 8 h", 20), ("Training Speed-Up 8 h", 16), ("1,500,000 Crystal", 1), ("1,500,000 Electricity", 1),
      ("500,000 Crystal", 8), ("500,000 Electricity", 8), ("83,000 Gas", 4), ("25,000 Gas", 15), ("21,000 Antimatter", 4),
      ("6,300 Antimatter", 10), ("Base Relocation", 2), ("Build Robot 4 days", 6), ("Peace Shield 3 days", 4),
      ("Grand Fleet 12 h", 6), ("Gathering Bonus 24 h", 10), ("Campaign Log", 4), ("Energy Core", 20), ("Honor Star", 30),
      ("Heavy Supply Crate", 40), ("Commander Crate", 30)]),
    (105, "Legendary Army", 30000, 9999, 3, 3, 7200, 3388, "They will sing about it. Badly, but they will.",
     [("Speed-Up 1 day", 24), ("Training Speed-Up 8 h", 70), ("Training Speed-Up 3 h", 60), ("Training Speed-Up 1 h", 100),
      ("Repair Speed-Up 8 h", 30), ("Research Speed-Up 8 h", 30), ("Grand Fleet 12 h", 15), ("Grand Fleet 4 h", 20),
      ("Attack Bonus 24 h", 30), ("Defense Bonus 24 h", 30), ("5,000,000 Crystal", 3), ("5,000,000 Electricity", 3),
      ("250,000 Gas", 6), ("83,000 Gas", 10), ("63,000 Antimatter", 6), ("21,000 Antimatter", 10), ("Admiral Log", 2),
      ("Jump Drive", 40), ("Recall Beacon", 20), ("Fusion Core", 30), ("Base Relocation", 3), ("Commander Crate", 60)]),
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
                 [ITEMS[name] for name, _ in content], [count for _, count in content], f"P{price}", time, ratio,
                 f"active_icon{picture}", f"active_bj{picture}", f"active_tkbj{picture}"])
write("productid_data", "id:int productid:text product_title:text credits:int price:int buytype:int buy_maxcount:int "
      "plus:int product_des:text idis:ints num:ints ItemID:text clientcd:int Ratio:int main_layer_icon:text "
      "product_list_image:text popup_image:text", rows)

# The merchant: item, count, how often a day, base levels, price in crystal, electricity or credits, quality, weight.
rows = []


def offer(name, count, often, levels, crystal=-1, electricity=-1, credits=-1, quality=2, weight=1):
    before = worth(name, count) if credits > 0 else -1
    assert before == -1 or credits < before, (name, credits, before)
    rows.append([len(rows) + 1, ITEMS[name], count, often, *levels, crystal, electricity, credits, before, quality, weight])


GROUPS = [(1, 4), (5, 9), (10, 14), (15, 30)]
for amount, levels, price in zip(("2,000", "4,000", "5,000", "8,000"), GROUPS, (800, 1600, 2000, 3200)):
    offer(f"{amount} Crystal", 1, 1, levels, electricity=price)
offer("10,000 Crystal", 2, 1, (1, 30), credits=35, quality=4)
offer("10,000 Crystal", 4, 1, (1, 30), credits=65, quality=4)
for amount, levels, price in zip(("2,000", "4,000", "5,000", "8,000"), GROUPS, (800, 1600, 2000, 3200)):
    offer(f"{amount} Electricity", 1, 1, levels, crystal=price)
SPEED_UPS = ("Speed-Up 5 min", "Research Speed-Up 5 min", "Training Speed-Up 5 min", "Build Speed-Up 5 min", "Repair Speed-Up 5 min")
for count, price, quality, names in ((1, 5300, 2, SPEED_UPS), (2, 10500, 3, SPEED_UPS), (4, 21000, 4, SPEED_UPS[:3])):
    for name in names:
        offer(name, count, 2, (1, 30), crystal=price, quality=quality)

ANY, GAS, ANTIMATTER = (6, 30), (10, 30), (15, 30)
for name, count, levels, price, quality in (
        ("Speed-Up 1 h", 1, ANY, 70, 3), ("Speed-Up 1 h", 3, ANY, 200, 4), ("Speed-Up 3 h", 1, ANY, 190, 4),
        ("Speed-Up 8 h", 1, GAS, 480, 4), ("Build Speed-Up 1 h", 2, ANY, 130, 3), ("Research Speed-Up 1 h", 2, ANY, 130, 3),
        ("Training Speed-Up 1 h", 2, ANY, 130, 3), ("Repair Speed-Up 1 h", 2, ANY, 120, 3), ("Build Speed-Up 8 h", 1, GAS, 420, 4),
        ("Research Speed-Up 8 h", 1, GAS, 420, 4), ("Training Speed-Up 8 h", 1, GAS, 420, 4), ("Energy Cell", 3, ANY, 90, 2),
        ("Energy Tank", 1, ANY, 120, 3), ("Energy Core", 1, GAS, 200, 4), ("Crystal Mine Boost", 2, ANY, 30, 2),
        ("Solar Plant Boost", 2, ANY, 30, 2), ("Gas Refinery Boost", 2, GAS, 55, 3), ("Antimatter Boost", 2, ANTIMATTER, 75, 3),
        ("Attack Bonus 24 h", 1, ANY, 130, 3), ("Defense Bonus 24 h", 1, ANY, 130, 3), ("Scout Jammer 24 h", 1, ANY, 100, 3),
        ("Gathering Bonus 8 h", 1, ANY, 50, 2), ("Gathering Bonus 24 h", 1, ANY, 120, 3), ("Peace Shield 8 h", 1, ANY, 130, 3),
        ("Grand Fleet 4 h", 1, ANTIMATTER, 250, 4), ("Afterburner", 2, ANY, 100, 3), ("Jump Drive", 1, GAS, 100, 4),
        ("Recall Beacon", 1, ANY, 100, 3), ("Blind Jump", 1, ANY, 250, 4), ("Build Robot 4 days", 1, ANY, 300, 4),
        ("Turret Linking Node", 10, ANY, 75, 3), ("Hall Linking Node", 30, ANY, 75, 3), ("50,000 Crystal", 1, ANY, 80, 3),
        ("50,000 Electricity", 1, ANY, 80, 3), ("150,000 Crystal", 1, GAS, 200, 4), ("150,000 Electricity", 1, GAS, 200, 4),
        ("8,300 Gas", 1, GAS, 80, 3), ("25,000 Gas", 1, ANTIMATTER, 200, 4), ("2,100 Antimatter", 1, ANTIMATTER, 80, 3),
        ("Supply Crate", 3, ANY, 30, 2), ("Heavy Supply Crate", 1, GAS, 45, 3), ("Commander Crate", 1, GAS, 80, 4)):
    offer(name, count, 1, levels, credits=price, quality=quality)
for name, count, levels, crystal, electricity, quality in (
        ("Speed-Up 1 h", 1, GAS, 60000, -1, 3), ("Build Speed-Up 1 h", 1, GAS, -1, 55000, 3), ("Energy Cell", 1, (6, 14), -1, 12000, 2),
        ("Energy Pack", 1, (10, 14), 45000, -1, 3), ("Crystal Mine Boost", 1, ANY, -1, 12000, 2),
        ("Solar Plant Boost", 1, ANY, 12000, -1, 2), ("Turret Linking Node", 1, ANY, 6500, -1, 2),
        ("Hall Linking Node", 3, ANY, -1, 6500, 2), ("Supply Crate", 1, ANY, 9000, -1, 2), ("200 Gas", 4, GAS, -1, 8000, 2),
        ("200 Antimatter", 1, ANTIMATTER, 8000, -1, 2), ("Energy Cell", 1, ANTIMATTER, -1, 45000, 2),
        ("Energy Pack", 1, ANTIMATTER, 100000, -1, 3)):
    offer(name, count, 2, levels, crystal, electricity, quality=quality)
write("SM_Shop_data", "id:int ID1:int Cnt1:int Freq:int StartLevel:int EndLevel:int Cry:int Elec:int Price:int "
      "Price_origin:int Quanlity:int DrawQuanzhong:int", rows)
