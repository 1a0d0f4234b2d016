"""Makes typed C++ of the data tables' first lines and of the texts' placeholders: tables.py OUTDIR TABLE.csv..."""
import csv, os, re, sys

KINDS = {
    "int": ("whole", "int {} = 0;"), "float": ("number", "float {} = 0;"), "text": ("text", "std::string {};"),
    "key": ("text", "std::string {};"), "ints": ("wholes", "std::vector<int> {};"), "pairs": ("pairs", "std::vector<Pair> {};"),
    "texts": ("texts", "std::vector<std::string> {};"),
}
PLACEHOLDERS = {"s": "Word", "d": "Whole", "f": "Real"}
SECTION = "texts_"                                    # texts_mail.csv has the rows of text_en, and is the namespace texts::mail
KEYWORDS = set("""and auto bool break case catch char class const continue default delete do double else enum explicit export extern
    false float for friend goto if inline int long mutable namespace new not operator or private protected public register return
    short signed sizeof static struct switch template this throw true try typename union unsigned using virtual void while""".split())

out, files = sys.argv[1], sys.argv[2:]


def cppName(name):
    """Blanks and signs become underscores, keywords end in one."""
    name = re.sub(r"\W", "_", name)
    return name + "_" if name in KEYWORDS or name[:1].isdigit() else name


def code(text): return [line for line in text.split("\n") if not line.startswith("//")]


def write(name, lines):
    """Only when its code has changed: whoever includes it is not built again because a number in a table has, or a text's words."""
    path, text = os.path.join(out, name), "\n".join(lines) + "\n"
    if not os.path.exists(path) or code(open(path, encoding="utf-8").read()) != code(text):
        open(path, "w", encoding="utf-8").write(text)


os.makedirs(os.path.join(out, "tables"), exist_ok=True)
objects, names = [], []
for file in files:
    table = os.path.basename(file)[:-4]
    names.append(table)
    if table.startswith(SECTION):
        objects.append(f'constinit Table<text_enRow> {table}{{"{table}"}};')
        continue
    with open(file, encoding="utf-8", newline="") as lines:
        columns = [column.partition(":")[::2] for column in next(csv.reader(lines))]
    for name, kind in columns:
        if kind not in KINDS: sys.exit(f"{file}:1: {name} has no kind that we know: {kind!r} is none of {', '.join(KINDS)}")
    members = [cppName(name) for name, _ in columns]
    key = "int" if columns[0][1] == "int" else "std::string_view"
    fields = [KINDS[kind][1].format(member) for member, (_, kind) in zip(members, columns)]
    write(f"tables/{table}.h", [
        "#pragma once", '#include "common/Table.h"', "namespace tables {", f"struct {table}Row {{", *("  " + field for field in fields),
        f"  using Key = {key};", f"  static const Column columns[{len(columns)}];", "};", f"extern Table<{table}Row> {table};", "}"])
    objects += [f"constinit const Column {table}Row::columns[]{{",
                *(f'    {{"{name}", Kind::{KINDS[kind][0]}, offsetof({table}Row, {member})}},'
                  for member, (name, kind) in zip(members, columns)),
                "};", f'constinit Table<{table}Row> {table}{{"{table}"}};']
addresses = ", ".join("&" + name for name in names)
write("Tables.h", ["#pragma once", "// All tables, for whoever handles any of them.",
                   *(f'#include "gen/tables/{name}.h"' for name in names if not name.startswith(SECTION))])
write("TableList.h", ["namespace tables {", *objects, "const std::vector<AnyTable*>& all() {",
                      f"  static const std::vector<AnyTable*> tables{{{addresses}}};", "  return tables;", "}", "}"])


def asked(text):
    """What a text is to be given. "%2$s" shows the second value, and of "{a ship|%d ships}" the last form counts."""
    text = re.sub(r"\{[^{}|]*\|([^{}]*)\}", r"\1", text)
    found = re.findall(r"%(?:(\d)\$)?('?d|s|0\dd|\.\df)", text)
    kinds = {int(place or at): PLACEHOLDERS[kind[-1]] for at, (place, kind) in enumerate(found, 1)}
    return [kinds.get(at, "Value") for at in range(1, max(kinds, default=0) + 1)]


def functions(file, table):
    """One for each text."""
    with open(file, encoding="utf-8", newline="") as lines:
        rows = list(csv.reader(lines))[1:]
    for key, text in rows:
        if not re.fullmatch(r"[A-Za-z]\w*", key): continue              # "4.0": asked for with getText
        kinds = asked(text)
        given = [chr(ord("a") + i) for i in range(len(kinds))]
        yield f"/// {' '.join(text.split())}"
        yield (f"inline std::string {cppName(key)}({', '.join(map(' '.join, zip(kinds, given)))}) {{ "
               f'return texts::say(tables::{table}, "{key}", {{{", ".join(given)}}}); }}')


os.makedirs(os.path.join(out, "texts"), exist_ok=True)
for file in files:
    table = os.path.basename(file)[:-4]
    section = table.removeprefix(SECTION)
    if table != "text_en" and section == table: continue
    header, space = ("Texts.h", "texts") if table == "text_en" else (f"texts/{section}.h", f"texts::{section}")
    write(header, ["#pragma once", '#include "common/Texts.h"', f"namespace tables {{ extern Table<text_enRow> {table}; }}",
                   f"namespace {space} {{", *functions(file, table), "}"])
