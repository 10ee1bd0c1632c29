"""Where pictures come from: "kind:argument" at the start of a layer in a recipe."""
import functools
import glob
import io
import json
import re
import subprocess

import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont

from .effects import effect
from .fonts import text_face, title_face
from .packages import folder
from .picture import FILTERS, Picture, centred, load, rgb, stacked, standing, trimmed
from .models import solid
from .plates import plate, reduce
from .scenery import scenery

FACINGS = 8


class SourceError(Exception):
    pass


def pictures_of(made_of):
    """Makes the pictures (one a frame) of "layer + layer >> filters"."""
    layers, _, behind = made_of.partition(" >> ")
    made = [_layer(text.split()) for text in layers.split(" + ")]
    length = max(len(frames) for frames in made)
    frames = [stacked([frames[i % len(frames)] for frames in made]) for i in range(length)]
    return _filtered(frames, behind.split())


def _layer(words):
    kind, _, argument = words[0].partition(":")
    if kind not in SOURCES:
        raise SourceError(f"no source '{kind}' in '{' '.join(words)}'")
    own = {}
    filters = []
    for word in words[1:]:
        name, _, value = word.partition("=")
        if name in FILTERS:
            filters.append(word)
        else:
            own[name] = value                            # an option of the source itself
    return _filtered(SOURCES[kind](argument, **own), filters)


def _filtered(frames, words):
    for word in words:
        name, _, value = word.partition("=")
        if name not in FILTERS:
            raise SourceError(f"no filter '{name}'")
        frames = [FILTERS[name](frame, value) for frame in frames]
    return frames


# ---- buildings, trees and ground -------------------------------------------------------------------------------------

def town(argument, frames=""):
    """town:settlers/barracks/as_barracks0/idle, all pictures of its animation; frames=0,4,8 takes some."""
    base = folder("unknown-horizons") / "usr/share/unknown-horizons/content"
    path = base / "gfx" / argument
    if path.with_suffix(".png").exists():
        return [standing(load(path.with_suffix(".png")))]
    found = sorted(glob.glob(str(path / "45" / "*.png"))) or sorted(glob.glob(str(path / "*.png")))
    if not found:
        raise SourceError(f"no picture in {path}")
    if frames:
        found = [found[int(n) % len(found)] for n in frames.split(",")]
    return [standing(load(f)) for f in found]


def town_image(argument):
    """A single picture of the town package by its file name."""
    return [centred(load(folder("unknown-horizons") / "usr/share/unknown-horizons/content" / argument))]


# ---- creatures and people ----------------------------------------------------------------------------------------------

MODS = ("fantasycore", "empyrean_campaign")


def _mod_file(name):
    for mod in MODS:
        path = folder("flare-game") / "usr/share/games/flare/mods" / mod / name
        if path.exists():
            return path
    raise SourceError(f"no file {name}")


@functools.lru_cache(None)
def _sheet(name):
    return load(_mod_file(name))


@functools.lru_cache(None)
def _animation(name):
    """The movements of a creature: movement -> facing -> rectangles with the foot."""
    image, movement, found = None, None, {}
    for line in _mod_file(f"animations/{name}.txt").read_text().splitlines():
        key, _, value = line.partition("=")
        if key == "image":
            image = value
        elif line.startswith("["):
            movement = found.setdefault(line.strip("[]"), {})
        elif key == "frame":
            index, facing, *rectangle = map(int, value.split(","))
            movement.setdefault(facing, {})[index] = rectangle
    return image, found


def creature(argument, frames="", image=""):
    """creature:enemies/goblin/run/3: the movement in one of 8 facings, 1 left, 3 up, 5 right, 7 down."""
    name, movement, facing = argument.rsplit("/", 2)
    own_image, movements = _animation(name)
    if movement not in movements:
        raise SourceError(f"{name} has no movement {movement}, only {', '.join(movements)}")
    drawn = movements[movement].get(int(facing) - 1) or movements[movement][0]
    order = [int(n) for n in frames.split(",")] if frames else sorted(drawn)
    sheet = _sheet(image or own_image)
    pictures = []
    for index in order:
        x, y, width, height, foot_x, foot_y = drawn[index % len(drawn)]
        pictures.append(Picture(sheet.crop((x, y, x + width, y + height)), foot_x, foot_y))
    return pictures


BACK_TO_FRONT = {                                       # by facing: what is drawn first
    1: "main feet legs hands chest head off", 2: "main feet legs hands chest head off",
    3: "off feet legs hands chest head main", 4: "off feet legs hands chest head main",
    5: "off feet legs hands chest head main", 6: "feet legs hands chest head off main",
    7: "main feet legs hands chest head off", 8: "main feet legs hands chest head off",
}


def person(argument, frames="", body="male", main="", off="", head="", chest="default_chest", legs="default_legs",
           feet="default_feet", hands="default_hands", dye=""):
    """person:run/3 chest=plate_cuirass main=longsword ...: a man or woman in what he or she wears and holds.

    dye=COLOUR:STRENGTH dyes the clothes, not the skin and the weapon.
    """
    worn = {"main": main, "off": off, "head": head, "chest": chest, "legs": legs, "feet": feet, "hands": hands}
    movement, facing = argument.split("/")
    layers = []
    for part in BACK_TO_FRONT[int(facing)].split():
        if worn[part]:
            drawn = creature(f"avatar/{body}/{worn[part]}/{movement}/{facing}", frames)
            if dye and part in ("chest", "legs", "hands", "head") and not worn[part].startswith(("default", "head_")):
                drawn = [FILTERS["tint"](picture, dye) for picture in drawn]
            layers.append(drawn)
    return [stacked([layer[i] for layer in layers]) for i in range(len(layers[0]))]


def portrait(argument):
    return [centred(load(_mod_file(f"images/portraits/{argument}.png")))]


def tile(argument, size="64x64"):
    """tile:IMAGE/X,Y size=WxH cuts a piece out of one of the creatures' package's pictures."""
    name, place = argument.rsplit("/", 1)
    x, y = map(int, place.split(","))
    width, height = map(int, size.split("x"))
    return [standing(_sheet(f"images/{name}.png").crop((x, y, x + width, y + height)))]


def strip(argument, size, frames="1", row="0"):
    """strip:powers/blast size=WxH frames=8: an effect whose pictures stand side by side."""
    width, height = map(int, size.split("x"))
    sheet = _sheet(f"images/{argument}.png")
    order = [int(n) for n in frames.split(",")] if "," in frames else range(int(frames))
    top = int(row) * height
    return [centred(sheet.crop((i * width, top, i * width + width, top + height))) for i in order]


# ---- icons ---------------------------------------------------------------------------------------------------------------

def emoji(argument):
    """emoji:1f48e, a glossy picture of 256 px by its code point."""
    found = sorted(glob.glob(str(folder("@lobehub/fluent-emoji-3d") / "**" / f"{argument}.webp"), recursive=True))
    if not found:
        raise SourceError(f"no emoji {argument}")
    return [centred(load(found[0]))]


@functools.lru_cache(None)
def _symbols():
    found = glob.glob(str(folder("@iconify-json/game-icons") / "**" / "icons.json"), recursive=True)
    return json.load(open(found[0]))["icons"]


RELIEF = {                                               # light, middle, dark, line
    "gold": ("#fff2b8", "#f0b432", "#a8630f", "#3d1f06"), "silver": ("#ffffff", "#b9c4d2", "#66727f", "#20262e"),
    "red": ("#ffc2a8", "#dd4530", "#8a1a12", "#360806"), "blue": ("#d6f0ff", "#4a9be8", "#1c4f9a", "#081f42"),
    "green": ("#e4ffc0", "#6cc23a", "#2f7a18", "#0f3006"), "purple": ("#f2d8ff", "#a864e0", "#5a2596", "#240a42"),
    "white": ("#ffffff", "#f3ead6", "#cdbb98", "#3a2a18"), "dark": ("#8a6a48", "#5a3c22", "#3a2412", "#140a04"),
    "black": ("#8a93a4", "#4a5260", "#252a34", "#0c0e12"), "teal": ("#d8fff4", "#3fb8a4", "#17665a", "#06302a"),
    "orange": ("#ffe6b8", "#f28a2a", "#a8480c", "#3d1a04"), "ice": ("#ffffff", "#9fdcf5", "#3f93c0", "#0c3550"),
}


def symbol(argument, relief="gold", size="128"):
    """symbol:crossed-swords relief=gold: a fantasy sign as coloured relief with a dark line."""
    icons = _symbols()
    if argument not in icons:
        raise SourceError(f"no symbol {argument}")
    light, middle, dark, line = RELIEF[relief]
    body = re.sub(r'fill="currentColor"', "", icons[argument]["body"])
    svg = f'''<svg xmlns="http://www.w3.org/2000/svg" viewBox="-26 -26 564 564">
      <defs><linearGradient id="g" gradientUnits="userSpaceOnUse" x1="150" y1="0" x2="300" y2="512">
        <stop offset="0" stop-color="{light}"/><stop offset=".45" stop-color="{middle}"/><stop offset="1" stop-color="{dark}"/>
      </linearGradient></defs>
      <g fill="{line}" stroke="{line}" stroke-width="40" stroke-linejoin="round" transform="translate(0 8)">{body}</g>
      <g fill="{light}" transform="translate(0 -5)">{body}</g>
      <g fill="{dark}" transform="translate(0 5)">{body}</g>
      <g fill="url(#g)">{body}</g></svg>'''
    png = subprocess.run(["rsvg-convert", "-w", size, "-h", size], input=svg.encode(), capture_output=True, check=True).stdout
    return [centred(Image.open(io.BytesIO(png)).convert("RGBA"))]


EMBLEMS = [("red", "lion"), ("blue", "eagle-emblem"), ("green", "oak-leaf"), ("purple", "dragon-head"), ("gold", "sun"), ("dark", "wolf-head"),
           ("teal", "sea-dragon"), ("white", "fleur-de-lys"), ("red", "crossed-swords"), ("blue", "anchor"), ("green", "stag-head"), ("purple", "moon"),
           ("orange", "flame"), ("black", "crown"), ("ice", "snowflake-1"), ("gold", "horse-head"), ("red", "bull-horns"), ("blue", "castle"),
           ("green", "clover"), ("purple", "raven"), ("teal", "turtle"), ("dark", "bear-head"), ("white", "rose"), ("black", "lightning-trio")]


def emblem(argument, size="128"):
    """emblem:1 to emblem:24, a shield in a colour with its sign."""
    ground, sign = EMBLEMS[int(argument) - 1]
    shield = symbol("shield", ground, size)[0]
    light = "dark" if ground in ("white", "gold", "ice") else "gold" if ground != "orange" else "white"
    badge = symbol(sign, light, str(int(int(size) * 0.56)))[0]
    return [stacked([shield, Picture(badge.image, badge.x, badge.y + int(size) * 0.03)])]


def lettering(argument, size="64", face="title", fill="gold", line="#3a1a08", width="0.09"):
    """text:黑铁王国 size=120 fill=gold: words as raised letters; fill is a relief of the symbols above."""
    light, middle, dark, _ = (np.array(rgb(c), float) for c in RELIEF[fill])
    size, scale = int(size), 2
    font = ImageFont.truetype(str(title_face() if face == "title" else text_face()), size * scale)
    stroke = max(1, round(size * scale * float(width)))
    words = argument.replace("_", " ")
    left, top, right, bottom = font.getbbox(words, stroke_width=stroke)
    box, at = (right - left + 8, bottom - top + 8), (4 - left, 4 - top)
    shape, around = Image.new("L", box), Image.new("L", box)
    ImageDraw.Draw(shape).text(at, words, font=font, fill=255)
    ImageDraw.Draw(around).text(at, words, font=font, fill=255, stroke_width=stroke)
    inside = np.asarray(shape, float) / 255
    soft = np.asarray(shape.filter(ImageFilter.GaussianBlur(size * scale * 0.028)), float) / 255
    raised = (np.roll(soft, -2, 0) - np.roll(soft, 2, 0)) * 2.2               # light on upper edges, shade on lower ones
    v = np.linspace(0, 1, box[1])[:, None, None]
    colour = np.where(v < 0.5, light + (middle - light) * v * 2, middle + (dark - middle) * (v - 0.5) * 1.6) + raised[..., None] * 90
    out = np.zeros((box[1], box[0], 4))
    out[..., :3] = np.array(rgb(line)) * (1 - inside[..., None]) + colour * inside[..., None]
    out[..., 3] = np.asarray(around)
    return [centred(reduce(Image.fromarray(out.clip(0, 255).astype(np.uint8)), scale))]


# ---- drawn here ------------------------------------------------------------------------------------------------------------

def drawn_plate(argument, r="10", bands=""):
    """plate:WIDTHxHEIGHT r=RADIUS bands=material:colour/width,...: see tool/plates.py."""
    width, height = map(int, argument.split("x"))
    return [plate((width, height), float(r), bands)]


def corner(argument, size="52"):
    """The left corner of a frame around what is chosen, upper or lower."""
    s = int(size)
    scale = 4
    image = Image.new("RGBA", (s * scale, s * scale))
    pen = ImageDraw.Draw(image)
    for width, shade in ((11, "#3a2408"), (6, "#ffe27a")):
        points = [(s * scale * 0.9, s * scale * 0.14), (s * scale * 0.14, s * scale * 0.14), (s * scale * 0.14, s * scale * 0.9)]
        pen.line(points, fill=rgb(shade) + (255,), width=width * scale, joint="curve")
        for x, y in points:
            r = width * scale / 2
            pen.ellipse([x - r, y - r, x + r, y + r], fill=rgb(shade) + (255,))
    picture = centred(reduce(image, scale))
    return [picture if argument == "upper" else picture.with_image(picture.image.transpose(Image.FLIP_TOP_BOTTOM))]


def colour(argument, size="8x8"):
    width, height = map(int, size.split("x"))
    name, _, opacity = argument.partition("@")
    return [centred(Image.new("RGBA", (width, height), rgb(name) + (int(255 * float(opacity or 1)),)))]


SOURCES = {
    "town": town, "image": town_image, "creature": creature, "person": person, "portrait": portrait, "tile": tile,
    "strip": strip, "emoji": emoji, "symbol": symbol, "plate": drawn_plate, "colour": colour, "solid": solid, "scenery": scenery, "text": lettering, "emblem": emblem, "effect": effect, "corner": corner,
}
