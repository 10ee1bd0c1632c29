"""Packs frames into sheets: a PNG and a property list that says where each frame lies."""
import pathlib
from dataclasses import dataclass

import numpy as np
from PIL import Image

from .picture import visible_box

GAP = 2
LARGEST = 2048


@dataclass
class Frame:
    name: str
    image: Image.Image
    source_size: tuple              # of the whole frame, in which the image begins at left and top
    left: int = 0
    top: int = 0
    scale: float = 1                # at which the game shows it
    x: int = 0                      # where it lies on its page
    y: int = 0

    def trim(self):
        """Cuts off its empty edges."""
        box = visible_box(self.image, breath=2)
        self.image, self.left, self.top = self.image.crop(box), self.left + box[0], self.top + box[1]

    def offset(self):
        """From the middle of the whole frame to that of the image, y up."""
        return (self.left + self.image.width / 2 - self.source_size[0] / 2,
                self.source_size[1] / 2 - self.top - self.image.height / 2)


def write_sheets(base, frames, largest=LARGEST):
    """Writes BASE.png and .plist, or BASE_1, BASE_2 ... when one is too small. Returns path -> its frames."""
    base.parent.mkdir(parents=True, exist_ok=True)
    pages = _pages(frames, largest)
    written = {}
    for number, page in enumerate(pages, 1):
        path = base if len(pages) == 1 else base.with_name(f"{base.name}_{number}")
        _drawn(page).save(f"{path}.png", compress_level=4)
        pathlib.Path(f"{path}.plist").write_text(_plist(page))
        written[path] = page
    return written


def _pages(frames, largest):
    """Fills page after page in the given order, so that what is drawn together lies together."""
    pages, rest = [], list(frames)
    while rest:
        taken = 0
        area = 0
        while taken < len(rest) and area < 0.97 * largest ** 2:
            area += _area(rest[taken])
            taken += 1
        while not _laid_out(rest[:taken], largest):
            taken -= max(1, taken // 50)
        pages.append(rest[:taken])
        rest = rest[taken:]
    return pages


def _area(frame):
    return (frame.image.width + GAP) * (frame.image.height + GAP)


def _laid_out(page, largest):
    """Gives each frame its place; False when they don't fit."""
    x = y = GAP
    shelf = 0
    for frame in sorted(page, key=lambda frame: (-frame.image.height, -frame.image.width, frame.name)):
        if x + frame.image.width + GAP > largest:
            x, y, shelf = GAP, y + shelf + GAP, 0
        frame.x, frame.y = x, y
        x += frame.image.width + GAP
        shelf = max(shelf, frame.image.height)
    return y + shelf + GAP <= largest


def _drawn(page):
    width = max(frame.x + frame.image.width for frame in page) + GAP
    height = max(frame.y + frame.image.height for frame in page) + GAP
    sheet = Image.new("RGBA", (width, height))
    for frame in page:
        _bleed_edges(sheet, frame)
        sheet.paste(frame.image, (frame.x, frame.y))
    return _without_dark_fringes(sheet)


def _bleed_edges(sheet, frame):
    """Repeats the outermost pixels, so that scaling never draws in the neighbour or nothing."""
    image, x, y = frame.image, frame.x, frame.y
    right, bottom = image.width, image.height
    sheet.paste(image.crop((0, 0, right, 1)), (x, y - 1))
    sheet.paste(image.crop((0, bottom - 1, right, bottom)), (x, y + bottom))
    sheet.paste(image.crop((0, 0, 1, bottom)), (x - 1, y))
    sheet.paste(image.crop((right - 1, 0, right, bottom)), (x + right, y))


def _without_dark_fringes(sheet):
    """Gives transparent pixels the colour of their neighbours; filtering mixes it in at the edges."""
    pixels = np.asarray(sheet).copy()
    colour = pixels[..., :3].astype(np.uint16)
    known = pixels[..., 3] > 0
    for _ in range(2):
        total = np.zeros_like(colour)
        count = np.zeros(known.shape, np.uint16)
        for axis, step in ((0, 1), (0, -1), (1, 1), (1, -1)):
            near = np.roll(known, step, axis)
            total += np.roll(colour, step, axis) * near[..., None]
            count += near
        new = ~known & (count > 0)
        colour[new] = total[new] // count[new][:, None]
        known |= new
    pixels[..., :3] = colour
    return Image.fromarray(pixels)


def _plist(page):
    rows = []
    for frame in sorted(page, key=lambda frame: frame.name):
        (width, height), (whole_width, whole_height), (dx, dy) = frame.image.size, frame.source_size, frame.offset()
        scale = f"<key>scale</key><real>{frame.scale:g}</real>" if frame.scale != 1 else ""
        rows.append(f"<key>{frame.name}</key><dict>{scale}"
                    f"<key>frame</key><string>{{{{{frame.x},{frame.y}}},{{{width},{height}}}}}</string>"
                    f"<key>offset</key><string>{{{dx:g},{dy:g}}}</string>"
                    f"<key>sourceSize</key><string>{{{whole_width},{whole_height}}}</string></dict>\n")
    return ('<?xml version="1.0" encoding="UTF-8"?>\n<plist version="1.0"><dict><key>frames</key><dict>\n'
            + "".join(rows) + "</dict></dict></plist>\n")
