"""Signs, emblems and letters."""
import functools
import io
import json
import subprocess

import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont

from .fonts import text_face, title_face
from .packages import folder
from .picture import Picture, as_image, centred, load, reduced, rgb, stacked

RELIEF = {                                               # light, middle, dark, line
    "gold": ("#fff2b8", "#f0b432", "#a8630f", "#3d1f06"), "silver": ("#ffffff", "#b9c4d2", "#66727f", "#20262e"),
    "red": ("#ffc2a8", "#dd4530", "#8a1a12", "#360806"), "blue": ("#d6f0ff", "#4a9be8", "#1c4f9a", "#081f42"),
    "green": ("#e4ffc0", "#6cc23a", "#2f7a18", "#0f3006"), "purple": ("#f2d8ff", "#a864e0", "#5a2596", "#240a42"),
    "white": ("#ffffff", "#f3ead6", "#cdbb98", "#3a2a18"), "dark": ("#8a6a48", "#5a3c22", "#3a2412", "#140a04"),
    "black": ("#8a93a4", "#4a5260", "#252a34", "#0c0e12"), "teal": ("#d8fff4", "#3fb8a4", "#17665a", "#06302a"),
    "orange": ("#ffe6b8", "#f28a2a", "#a8480c", "#3d1a04"), "ice": ("#ffffff", "#9fdcf5", "#3f93c0", "#0c3550"),
}


def emoji(argument):
    """emoji:1f48e, a glossy picture of 256 px by its code point."""
    found = sorted(folder("@lobehub/fluent-emoji-3d").rglob(f"{argument}.webp"))
    if not found:
        raise ValueError(f"no emoji {argument}")
    return [centred(load(found[0]))]


@functools.lru_cache(None)
def _symbols():
    return json.loads(next(folder("@iconify-json/game-icons").rglob("icons.json")).read_text())["icons"]


def symbol(argument, relief="gold", size="128"):
    """symbol:crossed-swords relief=gold: a fantasy sign as coloured relief with a dark line."""
    if argument not in _symbols():
        raise ValueError(f"no symbol {argument}")
    light, middle, dark, line = RELIEF[relief]
    body = _symbols()[argument]["body"].replace('fill="currentColor"', "")
    svg = f'''<svg xmlns="http://www.w3.org/2000/svg" viewBox="-26 -26 564 564">
      <defs><linearGradient id="g" gradientUnits="userSpaceOnUse" x1="150" y1="0" x2="300" y2="512">
        <stop offset="0" stop-color="{light}"/><stop offset=".45" stop-color="{middle}"/>
        <stop offset="1" stop-color="{dark}"/>
      </linearGradient></defs>
      <g fill="{line}" stroke="{line}" stroke-width="40" stroke-linejoin="round" transform="translate(0 8)">{body}</g>
      <g fill="{light}" transform="translate(0 -5)">{body}</g>
      <g fill="{dark}" transform="translate(0 5)">{body}</g>
      <g fill="url(#g)">{body}</g></svg>'''
    command = ["rsvg-convert", "-w", size, "-h", size]
    png = subprocess.run(command, input=svg.encode(), capture_output=True, check=True).stdout
    return [centred(load(io.BytesIO(png)))]


EMBLEMS = [
    ("red", "lion"), ("blue", "eagle-emblem"), ("green", "oak-leaf"), ("purple", "dragon-head"), ("gold", "sun"),
    ("dark", "wolf-head"), ("teal", "sea-dragon"), ("white", "fleur-de-lys"), ("red", "crossed-swords"),
    ("blue", "anchor"), ("green", "stag-head"), ("purple", "moon"), ("orange", "flame"), ("black", "crown"),
    ("ice", "snowflake-1"), ("gold", "horse-head"), ("red", "bull-horns"), ("blue", "castle"), ("green", "clover"),
    ("purple", "raven"), ("teal", "turtle"), ("dark", "bear-head"), ("white", "rose"), ("black", "lightning-trio"),
]


def emblem(argument, size="128"):
    """emblem:1 to emblem:24, a shield in a colour with its sign."""
    ground, sign = EMBLEMS[int(argument) - 1]
    shield = symbol("shield", ground, size)[0]
    relief = "dark" if ground in ("white", "gold", "ice") else "white" if ground == "orange" else "gold"
    badge = symbol(sign, relief, str(int(int(size) * 0.56)))[0]
    return [stacked([shield, Picture(badge.image, badge.x, badge.y + int(size) * 0.03)])]


def lettering(argument, size="64", face="title", fill="gold", width="0.09"):
    """text:黑铁王国 size=120 fill=gold: words as raised letters. fill: a relief, as for symbols; width: the line's."""
    fine = 2
    size, words = int(size) * fine, argument.replace("_", " ")
    font = ImageFont.truetype(str(title_face() if face == "title" else text_face()), size)
    line = max(1, round(size * float(width)))
    left, top, right, bottom = font.getbbox(words, stroke_width=line)

    def written(**options):
        shape = Image.new("L", (right - left + 8, bottom - top + 8))
        ImageDraw.Draw(shape).text((4 - left, 4 - top), words, font=font, fill=255, **options)
        return shape

    letters, around = written(), written(stroke_width=line)
    inside = (np.asarray(letters, float) / 255)[..., None]
    colour = np.array(rgb("#3a1a08")) * (1 - inside) + _raised(letters, size * 0.028, RELIEF[fill]) * inside
    return [centred(reduced(as_image(np.dstack([colour, around])), fine))]


def _raised(letters, rounding, relief):
    """The colours of letters that are lighter above, with light on their upper edges and shade on the lower ones."""
    light, middle, dark, _ = (np.array(rgb(shade), float) for shade in relief)
    soft = np.asarray(letters.filter(ImageFilter.GaussianBlur(rounding)), float) / 255
    edges = (np.roll(soft, -2, 0) - np.roll(soft, 2, 0)) * 2.2
    down = np.linspace(0, 1, letters.height)[:, None, None]
    colour = np.where(down < 0.5, light + (middle - light) * down * 2, middle + (dark - middle) * (down - 0.5) * 1.6)
    return colour + edges[..., None] * 90


def corner(argument):
    """The left corner of a frame around what is chosen, upper or lower."""
    fine = 4
    size = 52 * fine
    image = Image.new("RGBA", (size, size))
    pen = ImageDraw.Draw(image)
    near, far = size * 0.14, size * 0.9
    for width, shade in ((11 * fine, "#3a2408"), (6 * fine, "#ffe27a")):
        points = [(far, near), (near, near), (near, far)]
        pen.line(points, fill=rgb(shade) + (255,), width=width, joint="curve")
        for x, y in points:                                 # round ends
            pen.ellipse([x - width / 2, y - width / 2, x + width / 2, y + width / 2], fill=rgb(shade) + (255,))
    image = reduced(image, fine)
    return [centred(image if argument == "upper" else image.transpose(Image.FLIP_TOP_BOTTOM))]


def colour(argument, size="8x8"):
    """colour:#ffffff@0.5: nothing but a colour, with its opacity."""
    name, _, opacity = argument.partition("@")
    return [centred(Image.new("RGBA", tuple(map(int, size.split("x"))), rgb(name) + (int(255 * float(opacity or 1)),)))]
