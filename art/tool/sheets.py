"""Packs frames into sheets: a PNG and a property list that says where each frame lies."""
import numpy as np
from PIL import Image

GAP = 2
LARGEST = 2048


class Frame:
    """A trimmed picture and where it lay in the untrimmed one."""

    def __init__(self, name, image, source_size, left, top):
        self.name, self.image, self.source_size, self.left, self.top = name, image, source_size, left, top
        self.x = self.y = 0
        self.scale = 1                                      # at which the game shows it

    def offset(self):
        return (self.left + self.image.width / 2 - self.source_size[0] / 2,
                self.source_size[1] / 2 - self.top - self.image.height / 2)


def write_sheets(base, frames, largest=LARGEST):
    """Writes BASE.png and .plist, or BASE_1, BASE_2 ... when one is too small. Returns sheet name -> its frames."""
    pages = _pages(frames, largest)
    written = {}
    for number, page in enumerate(pages, 1):
        name = base.name if len(pages) == 1 else f"{base.name}_{number}"
        path = base.with_name(name)
        path.parent.mkdir(parents=True, exist_ok=True)
        _drawn(page).save(path.with_suffix(".png") if "." not in name else str(path) + ".png", compress_level=4)
        (path.parent / (name + ".plist")).write_text(_plist(page))
        written[str(path)] = page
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
    for frame in sorted(page, key=lambda f: (-f.image.height, -f.image.width, f.name)):
        if x + frame.image.width + GAP > largest:
            x, y, shelf = GAP, y + shelf + GAP, 0
        frame.x, frame.y = x, y
        x += frame.image.width + GAP
        shelf = max(shelf, frame.image.height)
    return y + shelf + GAP <= largest


def _drawn(page):
    width = max(f.x + f.image.width for f in page) + GAP
    height = max(f.y + f.image.height for f in page) + GAP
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
    a = np.asarray(sheet).copy()
    colour = a[..., :3].astype(np.uint16)
    known = a[..., 3] > 0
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
    a[..., :3] = colour
    return Image.fromarray(a)


def _plist(page):
    rows = []
    for f in sorted(page, key=lambda f: f.name):
        dx, dy = f.offset()
        scale = f"<key>scale</key><real>{f.scale:g}</real>" if f.scale != 1 else ""
        rows.append(f"<key>{f.name}</key><dict>{scale}"
                    f"<key>frame</key><string>{{{{{f.x},{f.y}}},{{{f.image.width},{f.image.height}}}}}</string>"
                    f"<key>offset</key><string>{{{dx:g},{dy:g}}}</string>"
                    f"<key>sourceSize</key><string>{{{f.source_size[0]},{f.source_size[1]}}}</string></dict>\n")
    return ('<?xml version="1.0" encoding="UTF-8"?>\n<plist version="1.0"><dict><key>frames</key><dict>\n'
            + "".join(rows) + "</dict></dict></plist>\n")
