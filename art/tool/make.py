"""Makes everything that the recipes name."""
import argparse
import collections
import concurrent.futures
import functools
import hashlib
import inspect
import json
import math
import os
import pathlib
import pickle
import re
import signal
import sys
import time

from PIL import Image

from . import credits, fonts, missing, packages, sounds
from .models import MODELS
from .recipes import RecipeError, read_recipes
from .sheets import LARGEST, Frame, write_sheets
from .sources import FILTERS, SOURCES, pictures_of

HOME = pathlib.Path(__file__).resolve().parents[1]
SHEETS = "sheets.json"                                      # beside the art: what each sheet was made of
SMALL_PAGE = 1024                                           # the game gathers such sheets on one page of the graphics device


# ---- pictures, made once each ----------------------------------------------------------------------------------------

@functools.lru_cache(None)
def _files_behind(path):
    """A file of the tool with those that it imports from: what a picture made by it depends on."""
    found = {path}
    for dots, name in re.findall(r"^from (\.+)(\w+) import", path.read_text(), re.M):
        if name != "packages":                              # where files come from changes no picture
            found |= _files_behind(path.parents[len(dots) - 1] / f"{name}.py")
    return frozenset(found)


@functools.lru_cache(None)
def _file_of(function):
    return pathlib.Path(inspect.getsourcefile(function)).resolve()


def _files_for(made_of):
    """The files of the sources, models and filters that a recipe names."""
    if "scenery:land" in made_of or "front:" in made_of:    # they plant trees and stones by themselves
        made_of += " solid:tree"
    used = [SOURCES[word] for word in re.findall(r"(?:^| )(\w+):", made_of) if word in SOURCES]
    used += [FILTERS[word] for word in re.findall(r" (\w+)=", made_of) if word in FILTERS]
    models = [MODELS[name] for name in re.findall(r"solid:(\w+)", made_of) if name in MODELS]
    files = {HOME / "tool/rasterise.c"} if models else set()
    return frozenset(files.union(*(_files_behind(_file_of(function)) for function in used + models)))


@functools.lru_cache(None)
def _version(files):
    """Changes with the files, so that a change makes only those pictures anew that it touches."""
    return hashlib.sha1(b"".join(f.read_bytes() for f in sorted(files))).hexdigest()


class Studio:
    """Keeps each made picture under a hash of its recipe line."""

    def __init__(self):
        self.folder = packages.CACHE / "made"
        self.folder.mkdir(parents=True, exist_ok=True)

    def path(self, made_of):
        return self.folder / hashlib.sha1((_version(_files_for(made_of)) + made_of).encode()).hexdigest()

    def make_all(self, wanted, workers):
        """wanted: recipe text -> where it stands. Makes what is missing, on several cores; answers what failed and why."""
        missing = {made_of: place for made_of, place in wanted.items() if not self.path(made_of).exists()}
        faults = {}
        pool = concurrent.futures.ProcessPoolExecutor(workers)
        try:
            jobs = {pool.submit(_make_one, made_of, str(self.path(made_of))): made_of for made_of in missing}
            for done, job in enumerate(concurrent.futures.as_completed(jobs), 1):
                if job.exception():
                    faults[jobs[job]] = f"{missing[jobs[job]]}: {type(job.exception()).__name__}: {job.exception()}"
                if len(jobs) >= 100 and done * 20 // len(jobs) > (done - 1) * 20 // len(jobs):
                    print(f"art: {100 * done // len(jobs)} % of {len(jobs)} pictures drawn", flush=True)
        finally:
            pool.shutdown(cancel_futures=True)
        return faults

    def frames(self, made_of):
        return pickle.loads(self.path(made_of).read_bytes())


def _make_one(made_of, path):
    made = []
    for picture in pictures_of(made_of):
        made.append((picture.image.size, picture.image.tobytes(), picture.x, picture.y))
    part = pathlib.Path(path + ".part")
    part.write_bytes(pickle.dumps(made))
    part.rename(path)


# ---- blocks of recipes to files -----------------------------------------------------------------------------------------

class Workshop:
    def __init__(self, studio, out):
        self.studio, self.out = studio, out
        self.sheets = collections.defaultdict(list)         # sheet name -> frames, in the order of the recipes
        self.frame_of_picture = {}                          # (sheet, bytes) -> frame, so that equal pictures are kept once
        self.page_side = {}                                 # of the sheets whose pages are smaller than usual
        self.figure_files = {}
        self.parts = {}
        self.sheet_of_frame = {}

    def pictures(self, made_of):
        return [(Image.frombytes("RGBA", size, data), x, y) for size, data, x, y in self.studio.frames(made_of)]

    # a sheet: each entry is a frame
    def add_sheet(self, block):
        for entry in block.entries:
            image, x, y = self.pictures(entry.made_of)[0]
            if block.options.get("foot") == "yes":
                image = _on_its_foot(image, x, y)
            self._add_frame(block.name, entry.name, image, entry.options.get("trim", block.options.get("trim", "yes")) == "yes")
            self.sheets[block.name][-1].scale = float(block.options.get("scale", 1))
            if "inset" in entry.options:
                inset = [int(n) for n in entry.options["inset"].split(",")]
                self.parts[entry.name.removeprefix("ui_").removesuffix(".png")] = {"frame": entry.name, "inset": (inset * 4)[:4]}

    def _add_frame(self, sheet, name, image, trim=True):
        left = top = 0
        small = image
        if trim:
            box = _visible_box(image)
            left, top = box[:2]
            small = image.crop(box)
        self.sheets[sheet].append(Frame(name, small, image.size, left, top))

    # loose pictures
    def add_pictures(self, block):
        for entry in block.entries:
            image, _, _ = self.pictures(entry.made_of)[0]
            path = self.out / block.name / entry.name
            path.parent.mkdir(parents=True, exist_ok=True)
            if path.suffix == ".jpg":
                image.convert("RGB").save(path, quality=92)
            else:
                image.save(path, compress_level=4)

    # a figure: each entry is a movement
    def add_figure(self, block):
        path = block.options["file"] if "file" in block.options else f"{block.options['in']}/{block.name}"
        document = self.figure_files.setdefault(path, {"scale": float(block.options.get("scale", 1)), "figures": {}})
        figure = document["figures"].setdefault(block.name, {"size": [0, 0], "movements": {}})
        above = 0
        for entry in block.entries:
            if "mirror" in entry.options:
                figure["movements"][entry.name] = {"mirror": entry.options["mirror"]}
                continue
            sheet = _sheet_of(block, entry)
            if block.options.get("split") == "yes":
                self.page_side[sheet] = SMALL_PAGE
            movement, height = self._movement(block.name, sheet, entry)
            figure["movements"][entry.name] = movement
            above = max(above, round(height * document["scale"]))
        if "size" in block.options:
            figure["size"] = [int(n) for n in block.options["size"].split("x")]
        elif "cells" in block.options:
            figure["size"] = [64 * int(block.options["cells"]), max(above, figure["size"][1])]
        else:
            figure["size"] = [max(above, figure["size"][0]), max(above, figure["size"][1])]

    def _movement(self, figure, sheet, entry):
        pictures = self.pictures(entry.made_of)
        if "under" in entry.options:                       # a picture that is drawn below every frame
            pictures += self.pictures(entry.options["under"])[:1]
        half = max(max(x, image.width - x) for image, x, _ in pictures)
        above = math.ceil(max(y for _, _, y in pictures))
        below = math.ceil(max(image.height - y for image, _, y in pictures))
        size = (2 * math.ceil(half), above + below)
        prefix = entry.name if entry.name.startswith(figure) else f"{figure}_{entry.name}"
        names = [self._figure_frame(sheet, f"{prefix}_{number:02}", image, size, size[0] / 2 - x, above - y)
                 for number, (image, x, y) in enumerate(pictures)]
        under = names.pop() if "under" in entry.options else None
        if "order" in entry.options:                       # plays the pictures in another order
            names = [names[int(n) % len(names)] for n in entry.options["order"].split(",")]
        movement = {"fps": float(entry.options.get("fps", 10)), "loop": entry.options.get("loop", "yes") == "yes", "frames": names}
        if under:
            movement["under"] = under
        if below:
            movement["at"] = [[0, -below]]
        if "event" in entry.options:                       # event=ActEnd@3, counted from 0; without a number at the last frame
            movement["events"] = {}
            for event in entry.options["event"].split(","):
                name, _, frame = event.partition("@")
                movement["events"][frame or str(len(names) - 1)] = name
        return movement, above

    def _figure_frame(self, sheet, name, image, size, left, top):
        box = _visible_box(image)
        small = image.crop(box)
        key = (sheet, size, round(left) + box[0], round(top) + box[1], small.tobytes())
        if key not in self.frame_of_picture:
            self.frame_of_picture[key] = name
            self.sheets[sheet].append(Frame(name, small, size, round(left) + box[0], round(top) + box[1]))
        return self.frame_of_picture[key]

    # what is left when all blocks are in; with `partly` the other recipes' frames and parts stay listed
    def write(self, partly):
        self._write_sheets(partly)
        for path, document in self.figure_files.items():
            shown = [movement.get("frames", []) + [movement.get("under")] for figure in document["figures"].values()
                     for movement in figure["movements"].values()]
            used = {self.sheet_of_frame[frame] for frames in shown for frame in frames if frame}
            write_json(self.out / f"{path}.ExportJson", document | {"sheets": sorted(used)})
        for path, value in (("res/frames.json", self.sheet_of_frame), ("res/ui/parts.json", self.parts)):
            write_json(self.out / path, (read_json(self.out / path) if partly else {}) | value)

    def _write_sheets(self, partly):
        """Only those whose frames are others than last time. Pages that nothing lies on any more are removed."""
        known = read_json(self.out / SHEETS)
        old_pages = {page for sheet in known.values() for page in sheet["pages"]}
        if not partly:
            known = {name: sheet for name, sheet in known.items() if name in self.sheets}
        for name, frames in self.sheets.items():
            version = hashlib.sha1(_version(_files_behind(HOME / "tool/sheets.py")).encode())
            for frame in frames:
                version.update(f"{frame.name} {frame.source_size} {frame.left} {frame.top} {frame.scale} {frame.image.size}".encode() + frame.image.tobytes())
            before = known.get(name, {})
            if before.get("version") != version.hexdigest() or not all((self.out / f"{page}.png").exists() for page in before["pages"]):
                written = write_sheets(self.out / name, frames, self.page_side.get(name, LARGEST))
                pages = {str(pathlib.Path(path).relative_to(self.out)): [frame.name for frame in page] for path, page in written.items()}
                known[name] = {"version": version.hexdigest(), "pages": pages}
            self.sheet_of_frame |= {frame: page for page, names in known[name]["pages"].items() for frame in names}
        for page in old_pages - {page for sheet in known.values() for page in sheet["pages"]}:
            for ending in ("png", "plist"):
                (self.out / f"{page}.{ending}").unlink(missing_ok=True)
        write_json(self.out / SHEETS, known)


def _sheet_of(block, entry):
    """With split=yes each level of the figure has a sheet of its own: a village holds only the levels that stand in it."""
    if block.options.get("split") != "yes":
        return block.options["sheet"]
    return f"{block.options['sheet']}/{block.name}_{int(entry.items[0]) if entry.items else 0}"


def _visible_box(image):
    return image.getchannel("A").point(lambda a: 255 if a > 2 else 0).getbbox() or (0, 0, 1, 1)


def _on_its_foot(image, x, y):
    """The middle of the lower edge becomes the foot; what lies below it is cut off."""
    half, above = math.ceil(max(x, image.width - x)), math.ceil(y)
    canvas = Image.new("RGBA", (2 * half, above))
    canvas.paste(image, (round(half - x), round(above - y)))
    return canvas


def read_json(path):
    return json.loads(path.read_text()) if path.exists() else {}


def write_json(path, value):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(value, ensure_ascii=False, separators=(",", ":")) + "\n")


def read_options():
    options = argparse.ArgumentParser(description="Makes the game's art from free packages by the recipes in art/recipes.")
    options.add_argument("--out", type=pathlib.Path, default=HOME.parent / "build/art")
    options.add_argument("--only", default="", help="recipe files to read, by the start of their names, with commas")
    options.add_argument("-j", type=int, default=max(1, (os.cpu_count() or 2) // 2), help="how many cores to use")
    options.add_argument("--missing", action="store_true", help="make nothing; list the names in code and data that have no art")
    return options.parse_args()


def main():
    options = read_options()
    if options.missing:
        return missing.report(options.out)
    files = sorted(f for f in HOME.rglob("*") if f.suffix in (".txt", ".py", ".c")) + [packages.LIST]
    version, stamp = _version(tuple(files)), options.out / "made"
    if not options.only and stamp.exists() and stamp.read_text() == version:
        return None
    signal.signal(signal.SIGTERM, lambda *_: sys.exit("art: stopped"))      # so that its workers end with it
    os.nice(5)                                              # whoever builds beside it comes first
    packages.fetch_all()
    faults = make(options)
    if faults:
        sys.exit("\n".join(["art: these recipes failed:"] + faults))
    if not options.only:
        stamp.write_text(version)


def make(options):
    """Answers what failed. It leaves a stand-in; all the rest is there."""
    started = time.time()
    paths = [p for p in (HOME / "recipes").glob("*.txt") if any(p.name.startswith(o) for o in options.only.split(","))]
    try:
        blocks = read_recipes(paths)
    except RecipeError as fault:
        return [str(fault)]
    heard, drawn = [b for b in blocks if b.kind == "sounds"], [b for b in blocks if b.kind != "sounds"]
    studio = Studio()
    faults = studio.make_all(_wanted(drawn), options.j)
    print("art: packing sheets, mixing sounds", flush=True)
    workshop = Workshop(studio, options.out)
    add = {"sheet": workshop.add_sheet, "figure": workshop.add_figure, "pictures": workshop.add_pictures}
    for block in drawn:
        block.entries = [e for e in block.entries if e.made_of not in faults and e.options.get("under") not in faults]
        add[block.kind](block)
    workshop.write(partly=bool(options.only))
    told = sorted(set(faults.values())) + sounds.make_all(heard, options.out, options.j)
    if not options.only:
        fonts.make_all(options.out)
        credits.write(blocks, options.out)
    print(f"art: {sum(len(b.entries) for b in blocks)} recipes in {time.time() - started:.0f} s, in {options.out}")
    return told


def _wanted(blocks):
    """All pictures to be made, with the place of their recipe."""
    wanted = {}
    for entry in (e for block in blocks for e in block.entries if "mirror" not in e.options):
        for made_of in (entry.made_of, entry.options.get("under")):
            if made_of:
                wanted[made_of] = entry.place
    return wanted
