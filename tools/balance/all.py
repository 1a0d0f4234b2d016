"""Writes every table that has a script, in the order in which they read one another."""
import runpy
from pathlib import Path

for name in ("ships", "buildings", "research", "alliance", "items", "shops", "commander", "rewards", "starmap", "campaign",
             "quests", "parameters", "texts"):
    runpy.run_path(str(Path(__file__).with_name(name + ".py")), run_name="__main__")
    print("wrote", name)
