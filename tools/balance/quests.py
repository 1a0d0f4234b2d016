"""task_task: the quests.

Ids that begin with 1 are the recommended line (quest_line.py), in the order of `Propity` and then of the ids: the player sees
one at a time, of the next ones the first that he can go on with. All others are normal quests (quest_list.py), shown together.
A quest opens when the quests in `UnlockTask1` and `UnlockTask2` have reached their aims (-1: none); 200LL is the rank of base
level LL. 99999 ends the list: it is never offered. `Type`, with X and Y, is told in common/Quests.h.

Players are in the middle of some quests, and done with others. So a quest of the line that asks for the same as before keeps
its id, its words and, where it can, its `Propity`, and a new one changes few rows beside its own.
"""
from itertools import count

import names
import quest_aims as ask
from names import Type
from quest_line import recommended
from quest_list import normal
from quest_pay import rewards
from table import read, write

REWARDS = [f"Reward{cell}{n}" for n in range(1, 6) for cell in ("Type", "Quantity")]
COLUMNS = ["id", "Title", "TypeMain", "UnlockTask1", "UnlockTask2", "Propity", "Desc", "Type", "X", "Y", *REWARDS]
TEXTS = "Title", "Desc"
END = 99999                                                          # it closes the list, and nobody reaches it
# Whose fleet is too damaged to go on is asked for this, as often as it takes. It stands behind the line, and leads nobody there.
REPAIR = ask.Quest("Repair your fleet", "The Repair Station makes damaged ships fly again.", Type.Repair, None, 1,
                   ("Repair Speed-Up 5 min", 3))


def aim(quest):
    """`Type`, X and Y."""
    return quest.type, names.ABOUT[quest.type][quest.what] if quest.what else -1, quest.count


def row(id, quest, base=-1, before=-1, priority=0, **pay):
    """`base` is the level that opens it; `pay` goes to rewards()."""
    assert len(quest.title) <= ask.LONGEST and len(quest.text) <= 60, quest
    given = [(names.ITEMS[item], count) for item, count in rewards(gift=quest.gift, **pay)]
    given += [(-1, 0)] * (5 - len(given))
    cells = id, quest.title, 1, 20000 + base if base > 1 else -1, before, priority, quest.text, *aim(quest)
    return dict(zip(COLUMNS, [*cells, *(cell for reward in given for cell in reward)]))


def line(former):
    """The recommended quests, and REPAIR behind them."""
    ids = {(quest["Type"], quest["X"], quest["Y"]): id for id, quest in former.items()}
    free = count(max(former) + 1)
    rows, last, lastAside = [], -1, -1
    for quest, level, aside, pay in recommended():
        id = ids.get(aim(quest)) or next(free)
        if not isinstance(quest.text, str):                          # a new one says something else than the quest before it
            had = former[id]["Desc"] if id in former else None
            quest = quest._replace(text=had if had in quest.text else quest.text[len(rows) % len(quest.text)])
        if aside:
            rows.append(row(id, quest, base=level, before=lastAside, priority=level, level=level, **pay))
            lastAside = id if level > 1 else -1
        else:
            rows.append(row(id, quest, before=last, priority=level, level=level, **pay))
            last = id
    return [*rows, row(ids.get(aim(REPAIR)) or next(free), REPAIR, priority=31, level=1, share=.3)]


def order(rows, former):
    """Makes a place in the line of the Base level in `Propity`. Each level has numbers of its own, with room for new quests between
    the others: these keep theirs."""
    levelRoom, room, last = 3000, 10, 0
    for quest in rows:
        first, kept = levelRoom * quest["Propity"], former.get(quest["id"], {}).get("Propity")
        last = max(last, first)
        last = kept if kept and last < kept < first + levelRoom else last + (room if kept else 1)
        quest["Propity"] = last


def left(rows, former):
    """Players may be done with a quest that the line does without now, and not have claimed it: it stays, and opens to nobody."""
    ids = {quest["id"] for quest in rows}
    return [{**quest, "UnlockTask1": END} for id, quest in former.items() if id not in ids]


def countAll(rows):
    """All ships of a kind that were ever built count: who has some should not read it as so many more."""
    called = {id: ship for ship, id in names.SHIPS.items()}
    fleets = [quest for quest in rows if quest["Type"] == Type.Produce]
    for quest in fleets:
        if quest["Y"] > min(other["Y"] for other in fleets if other["X"] == quest["X"]):
            title = f"Build {quest['Y']:,} {ask.many(called[quest['X']])} in all"
            quest["Title"] = title if len(title) <= ask.LONGEST else title.removeprefix("Build ")


def quests():
    former = {int(id): {name: cell if name in TEXTS else int(cell) for name, cell in quest.items()}
              for id, quest in read("task_task").items() if id[0] == "1"}
    rows = line(former)
    order(rows, former)
    rows += left(rows, former)
    for id, quest, base, share, priority, before, credits, level in normal():
        rows.append(row(id, quest, base, before, priority, share=share, credits=credits, level=level or base))
    countAll(rows)
    end = [END, "LockMain", 1, 20030, -1, 99999, "-1", Type.Upgrade, names.BUILDINGS["Crystal Mine"], 31, *[-1, 0] * 5]
    return sorted([*(list(quest.values()) for quest in rows), end])


write("task_task", " ".join(f"{name}:{'text' if name in TEXTS else 'int'}" for name in COLUMNS), quests())
