"""Makes everything that the recipes name."""
import argparse
import fcntl
import os
import pathlib
import signal
import sys
import time

from . import cache, credits, fonts, missing, packages, sounds
from .recipes import RecipeError, read_recipes
from .studio import Studio, version
from .workshop import Workshop

HOME = pathlib.Path(__file__).resolve().parents[1]


def main():
    options = _read_options()
    if options.missing:
        return missing.report(options.out)
    cache.CACHE.mkdir(parents=True, exist_ok=True)
    lock = open(cache.CACHE / "lock", "w")                  # two at once would write the same files
    try:
        fcntl.lockf(lock, fcntl.LOCK_EX | fcntl.LOCK_NB)
    except OSError:
        print("art: waiting until another run has finished", flush=True)
        fcntl.lockf(lock, fcntl.LOCK_EX)
    files = sorted(file for file in HOME.rglob("*") if file.suffix in (".txt", ".py", ".c")) + [packages.LIST]
    now, stamp = version(tuple(files)), options.out / "made"
    if not options.only and stamp.exists() and stamp.read_text() == now:
        return None
    signal.signal(signal.SIGTERM, lambda *_: sys.exit("art: stopped"))      # so that its workers end with it
    packages.fetch_all()
    os.nice(5)                                              # whoever builds beside it comes first
    stamp.unlink(missing_ok=True)                           # what is broken off or fails doesn't count as made
    faults = _make(options)
    if faults:
        sys.exit("\n".join(["art: these recipes failed:"] + faults))
    if not options.only:
        stamp.write_text(now)
        cache.forget_unused()


def _read_options():
    options = argparse.ArgumentParser(description="Makes the game's art by the recipes in art/recipes.")
    options.add_argument("--out", type=pathlib.Path, default=HOME.parent / "build/art")
    options.add_argument("--only", default="", help="recipe files to read, by the start of their names, with commas")
    options.add_argument("-j", type=int, default=os.cpu_count() or 1, help="how many cores to use")
    options.add_argument("--missing", action="store_true", help="list names in code and data without art")
    return options.parse_args()


def _make(options):
    """Answers what failed. It leaves a stand-in; all the rest is there."""
    started, wanted_files = time.time(), tuple(options.only.split(","))
    try:
        blocks = read_recipes(path for path in HOME.glob("recipes/*.txt") if path.name.startswith(wanted_files))
    except RecipeError as fault:
        return [str(fault)]
    heard = [block for block in blocks if block.kind == "sounds"]
    drawn = [block for block in blocks if block.kind != "sounds"]
    studio = Studio()
    faults = studio.draw_all(_wanted(drawn), options.j)
    print("art: packing sheets, mixing sounds", flush=True)
    workshop = Workshop(studio, options.out, options.j)
    for block in drawn:
        block.entries = [entry for entry in block.entries if faults.keys().isdisjoint(_recipes_of(entry))]
        workshop.add(block)
    workshop.write(partly=bool(options.only))
    told = sorted(set(faults.values())) + sounds.make_all(heard, options.out, options.j)
    if not options.only:
        fonts.make_all(options.out)
        credits.write(blocks, options.out)
    count = sum(len(block.entries) for block in blocks)
    print(f"art: {count} recipes in {time.time() - started:.0f} s, in {options.out}")
    return told


def _wanted(blocks):
    """All that is to be drawn, with the place of its recipe."""
    return {made_of: entry.place for block in blocks for entry in block.entries for made_of in _recipes_of(entry)}


def _recipes_of(entry):
    return [entry.made_of] + [text for name, text in entry.options.items() if name == "under"]
