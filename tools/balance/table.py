"""Writes the data tables in res/bin whose rows follow rules.

The scripts beside this one hold the rules and the prose; the csv files they write are committed.
Change the script, run it, commit both. Tables without a script are written by hand.

`python3 tools/balance/NAME.py` writes the tables of one script, `python3 tools/balance/all.py` all of them.
"""
import csv
import pathlib

ROOT = pathlib.Path(__file__).resolve().parents[2]


def _cell(value, kind):
    if isinstance(value, str):
        return value
    if kind == "pairs":
        return ",".join(f"{a}*{b}" for a, b in value)
    if kind == "ints":
        return ",".join(str(int(v)) for v in value)
    if kind == "int":
        return str(int(value))
    if kind == "float":
        return f"{value:.10g}"
    return value


def write(name, columns, rows):
    """columns: "id:int name:text ...". rows: lists of as many cells."""
    heads = columns.split()
    kinds = [head.split(":")[1] for head in heads]
    path = ROOT / "res/bin" / f"{name}.csv"
    with path.open("w", newline="", encoding="utf-8") as out:
        writer = csv.writer(out, lineterminator="\n")
        writer.writerow(heads)
        seen = set()
        for row in rows:
            if len(row) != len(heads):
                raise ValueError(f"{name}: {len(row)} cells instead of {len(heads)}: {row}")
            if row[0] in seen:
                raise ValueError(f"{name}: {row[0]} twice")
            seen.add(row[0])
            writer.writerow([_cell(value, kind) for value, kind in zip(row, kinds)])


def read(name):
    """Rows by first column, as dictionaries of text."""
    with (ROOT / "res/bin" / f"{name}.csv").open(newline="", encoding="utf-8") as file:
        rows = list(csv.reader(file))
    heads = [head.split(":")[0] for head in rows[0]]
    return {row[0]: dict(zip(heads, row)) for row in rows[1:]}


def neat(value, digits=2):
    """Rounded to so many leading digits: 12345 -> 12000."""
    if value <= 0:
        return 0
    step = 10 ** max(0, len(str(int(value))) - digits)
    return int(value / step + 0.5) * step


def along(points, x):
    """The value at x between the nearest of the given points, growing evenly by factor."""
    below, above = max(p for p in points if p <= x), min(p for p in points if p >= x)
    return points[below] * (points[above] / points[below]) ** ((x - below) / (above - below or 1))
