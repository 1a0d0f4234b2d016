"""Writes every table that has a script, in the order in which they read one another."""
import subprocess
import sys
from pathlib import Path

for name in ("ships", "buildings", "research", "alliance", "items", "shops", "commander", "rewards", "starmap", "campaign",
             "quests", "parameters", "texts"):
    # Each anew: what one has read may be old when the next one comes.
    subprocess.run([sys.executable, Path(__file__).with_name(name + ".py")], check=True)
    print("wrote", name, flush=True)
