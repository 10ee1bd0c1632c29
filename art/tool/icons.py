"""Signs, emblems and letters."""
import functools
import glob
import io
import json
import re
import subprocess

import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont

from .fonts import text_face, title_face
from .packages import folder
from .picture import Picture, centred, load, rgb, stacked
from .plates import reduce


def emoji(argument):
    """emoji:1f48e, a glossy picture of 256 px by its code point."""
    found = sorted(glob.glob(str(folder("@lobehub/fluent-emoji-3d") / "**" / f"{argument}.webp"), recursive=True))
    if not found:
        raise ValueError(f"no emoji {argument}")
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
        raise ValueError(f"no symbol {argument}")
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
