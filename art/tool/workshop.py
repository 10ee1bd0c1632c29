"""Puts what is drawn into the files that the game reads: sheets, figures, loose pictures, and lists of them."""
import collections
import concurrent.futures
import hashlib
import json
import math
import pathlib

from PIL import Image

from .sheets import LARGEST, Frame, write_sheets
from .studio import files_behind, version

SHEETS = "sheets.json"                                      # beside the art: what each sheet was made of
SMALL_PAGE = 1024                                           # the game gathers such sheets on one page of the device


class Workshop:
    """Takes the blocks of the recipes one by one, then writes what all of them make."""

    def __init__(self, studio, out, workers):
        self.studio, self.out, self.workers = studio, out, workers
        self.sheets = collections.defaultdict(list)         # sheet name -> frames, in the order of the recipes
        self.page_sides = {}                                # of the sheets whose pages are smaller than usual
        self.frame_of_picture = {}                          # so that equal pictures of figures are kept once
        self.figures = {}                                   # path -> name, scale, size and movements
        self.parts = {}                                     # nine-patches
        self.sheet_of_frame = {}

    def add(self, block):
        {"sheet": self._add_sheet, "figure": self._add_figure, "pictures": self._add_pictures}[block.kind](block)

    def write(self, partly):
        """With `partly` the frames and parts of other recipes stay listed."""
        self._write_sheets(partly)
        for path, (name, scale, figure) in self.figures.items():
            pages = {self.sheet_of_frame[frame] for movement in figure["movements"].values()
                     for frame in (*movement["frames"], movement.get("under")) if frame}
            document = {"scale": scale, "figures": {name: figure}, "sheets": sorted(pages)}
            _write_json(self.out / f"{path}.ExportJson", document)
        for path, value in (("res/frames.json", self.sheet_of_frame), ("res/ui/parts.json", self.parts)):
            _write_json(self.out / path, (_read_json(self.out / path) if partly else {}) | value)

    def _add_pictures(self, block):
        """Each entry is a file."""
        def write(entry):
            image = self.studio.pictures(entry.made_of)[0].image
            path = self.out / block.name / entry.name
            path.parent.mkdir(parents=True, exist_ok=True)
            if path.suffix == ".jpg":
                image.convert("RGB").save(path, quality=92)
            else:
                image.save(path, compress_level=4)
        self._at_once(write, block.entries)

    def _add_sheet(self, block):
        """Each entry is a frame."""
        for entry in block.entries:
            picture = self.studio.pictures(entry.made_of)[0]
            image = _on_its_foot(picture) if block.options.get("foot") == "yes" else picture.image
            frame = Frame(entry.name, image, image.size)
            if block.options.get("trim", "yes") == "yes":
                frame.trim()
            frame.scale = float(block.options.get("scale", 1))
            self.sheets[block.name].append(frame)
            if "inset" in entry.options:
                part = entry.name.removeprefix("ui_").removesuffix(".png")
                inset = [int(number) for number in entry.options["inset"].split(",")]
                self.parts[part] = {"frame": entry.name, "inset": (inset * 4)[:4]}

    def _add_figure(self, block):
        """Each entry is a movement. Several blocks may add to one figure."""
        options, scale = block.options, float(block.options.get("scale", 1))
        movements, heights = {}, []
        for entry in block.entries:
            movements[entry.name], above = self._movement(block, entry)
            heights.append(round(above * scale))
        if "size" in options:
            size = [int(number) for number in options["size"].split("x")]
        else:
            size = [64 * int(options["cells"]), max(heights, default=0)]
        path, figure = f"{options['in']}/{block.name}", {"size": size, "movements": {}}
        self.figures.setdefault(path, (block.name, scale, figure))[2]["movements"].update(movements)

    def _movement(self, block, entry):
        """What the game reads of it, and how far it reaches above the foot."""
        options, pictures = entry.options, self.studio.pictures(entry.made_of)
        if "under" in options:
            pictures += self.studio.pictures(options["under"])[:1]
        half = math.ceil(max(max(picture.x, picture.image.width - picture.x) for picture in pictures))
        above = math.ceil(max(picture.y for picture in pictures))
        below = math.ceil(max(picture.image.height - picture.y for picture in pictures))
        sheet = self._sheet_of(block, entry)
        prefix = entry.name if entry.name.startswith(block.name) else f"{block.name}_{entry.name}"
        names = []
        for number, picture in enumerate(pictures):
            frame = Frame(f"{prefix}_{number:02}", picture.image, (2 * half, above + below),
                          round(half - picture.x), round(above - picture.y))
            names.append(self._shared(sheet, frame))
        movement = {"fps": float(options.get("fps", 10)), "loop": options.get("loop", "yes") == "yes", "frames": names}
        if "under" in options:
            movement["under"] = names.pop()
        if below:
            movement["at"] = [[0, -below]]
        if "event" in options:
            events = [event.partition("@") for event in options["event"].split(",")]
            movement["events"] = {frame or str(len(names) - 1): event for event, _, frame in events}
        return movement, above

    def _sheet_of(self, block, entry):
        """With split=yes each level has a sheet of its own: a village holds only those that stand in it."""
        if block.options.get("split") != "yes":
            return block.options["sheet"]
        sheet = f"{block.options['sheet']}/{block.name}_{int(entry.items[0]) if entry.items else 0}"
        self.page_sides[sheet] = SMALL_PAGE
        return sheet

    def _shared(self, sheet, frame):
        """Adds the frame unless the sheet has an equal one; answers the name under which it is found."""
        frame.trim()
        look = sheet, frame.source_size, frame.left, frame.top, frame.image.tobytes()
        if look not in self.frame_of_picture:
            self.frame_of_picture[look] = frame.name
            self.sheets[sheet].append(frame)
        return self.frame_of_picture[look]

    def _write_sheets(self, partly):
        """Only those whose frames or packing are others than last time. Pages that nothing lies on any more go."""
        known = _read_json(self.out / SHEETS)
        (self.out / SHEETS).unlink(missing_ok=True)         # if this is broken off, no sheet counts as written
        old_pages = _pages(known)
        if not partly:
            known = {name: sheet for name, sheet in known.items() if name in self.sheets}
        def write(name):
            frames = self.sheets[name]
            look = _look_of(frames)
            pages = known[name]["pages"] if name in known and known[name]["version"] == look else {}
            if not pages or not all((self.out / f"{page}.png").exists() for page in pages):
                written = write_sheets(self.out / name, frames, self.page_sides.get(name, LARGEST))
                pages = {str(path.relative_to(self.out)): [frame.name for frame in page]
                         for path, page in written.items()}
            return {"version": look, "pages": pages}
        known |= zip(self.sheets, self._at_once(write, self.sheets))
        for name in self.sheets:
            self.sheet_of_frame |= {frame: page for page, names in known[name]["pages"].items() for frame in names}
        for page in old_pages - _pages(known):
            for ending in ("png", "plist"):
                (self.out / f"{page}.{ending}").unlink(missing_ok=True)
        _write_json(self.out / SHEETS, known)

    def _at_once(self, work, items):
        """In threads: the interpreter lets others run while it compresses pictures."""
        with concurrent.futures.ThreadPoolExecutor(self.workers) as pool:
            return list(pool.map(work, items))


def _pages(known):
    return {page for sheet in known.values() for page in sheet["pages"]}


def _look_of(frames):
    """Changes with the frames and with the code that packs them."""
    look = hashlib.sha1(version(files_behind(pathlib.Path(__file__).with_name("sheets.py"))).encode())
    for frame in frames:
        place = frame.name, frame.source_size, frame.left, frame.top, frame.scale, frame.image.size
        look.update(repr(place).encode() + frame.image.tobytes())
    return look.hexdigest()


def _on_its_foot(picture):
    """The middle of the lower edge becomes the foot; what lies below it is cut off."""
    half, above = math.ceil(max(picture.x, picture.image.width - picture.x)), math.ceil(picture.y)
    canvas = Image.new("RGBA", (2 * half, above))
    canvas.paste(picture.image, (round(half - picture.x), round(above - picture.y)))
    return canvas


def _read_json(path):
    return json.loads(path.read_text()) if path.exists() else {}


def _write_json(path, value):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json.dumps(value, ensure_ascii=False, separators=(",", ":")) + "\n")
