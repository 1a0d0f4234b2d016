"""Makes typed C++ of the data tables' first lines and of the texts' placeholders: tables.py OUTDIR TABLE.csv..."""
import csv, os, re, sys

KINDS = {
    "int": ("whole", "int {} = 0;"), "float": ("number", "float {} = 0;"), "text": ("text", "std::string {};"),
    "key": ("text", "std::string {};"), "ints": ("wholes", "std::vector<int> {};"), "pairs": ("pairs", "std::vector<Pair> {};"),
    "texts": ("texts", "std::vector<std::string> {};"),
}
PLACEHOLDERS = {"s": "Word", "d": "Whole", "f": "Real"}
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
    names.append(table)
addresses = ", ".join("&" + name for name in names)
write("Tables.h", ["#pragma once", "// All tables, for whoever handles any of them.",
                   *(f'#include "gen/tables/{name}.h"' for name in names)])
write("TableList.h", ["namespace tables {", *objects, "const std::vector<AnyTable*>& all() {",
                      f"  static const std::vector<AnyTable*> tables{{{addresses}}};", "  return tables;", "}", "}"])

functions = []
for file in files:
    if os.path.basename(file) != "text_en.csv": continue
    with open(file, encoding="utf-8", newline="") as lines:
        for key, text in list(csv.reader(lines))[1:]:
            if not re.fullmatch(r"[A-Za-z]\w*", key): continue          # "4.0": asked for with getText
            kinds = [PLACEHOLDERS[found[-1]] for found in re.findall(r"%s|%d|%0\dd|%\.\df", text)]
            given = [chr(ord("a") + i) for i in range(len(kinds))]
            comment = " ".join(text.split())
            functions += [f"/// {comment}", f"inline std::string {cppName(key)}({', '.join(map(' '.join, zip(kinds, given)))}) {{ "
                          f'return fill(getText("{key}"), {{{", ".join(given)}}}); }}']
write("Texts.h", ["#pragma once", '#include "common/Texts.h"', "namespace texts {", *functions, "}"])
