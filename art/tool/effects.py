"""Fire, smoke, light and lightning: short animations.

`time` runs from 0 to 1 through each, `size` is about its radius in pixels. Some repeat: their end fits their start.
"""
import math

import numpy as np
from PIL import Image

from .canvas import Canvas, away, circle, cross, scattered, star, stroke
from .icons import emoji
from .picture import Picture

TONES = {                                                   # from the dark edge to the bright middle
    "fire": ("#5a2410", "#e8501a", "#ffb02a", "#fff4c0"), "magic": ("#2a1050", "#7a3ae0", "#c08aff", "#ffffff"),
    "ice": ("#1c4a7a", "#4aa8e8", "#a8e4ff", "#ffffff"), "green": ("#1a4a1c", "#3fa83a", "#9aea6a", "#f4ffe0"),
    "gold": ("#6a4208", "#e09a1c", "#ffd75a", "#fffbe0"), "blue": ("#102a6a", "#3a7ae8", "#8ac8ff", "#ffffff"),
    "red": ("#4a0c0c", "#c8302a", "#ff7a5a", "#ffe8d8"), "white": ("#8a8f98", "#c4cad2", "#eef2f6", "#ffffff"),
}


def blast(time, size, colour="fire"):
    """A flash, a ball of fire, then smoke and sparks."""
    canvas, tones = Canvas(size * 2.4, size * 2.6, 0.62), TONES[colour]
    _blast_smoke(canvas, time, size)
    for _, angle, large, far in scattered(14, 5):
        x, y = away(size * 0.62 * time ** 0.45 * far, angle, 0.65)
        radius = size * (0.34 + 0.2 * large) * (0.5 + time ** 0.4) * (1 - time * 0.6)
        canvas.fire(x, y + size * 0.2 * time, radius, max(0, 1.3 - 1.2 * time), min(1, max(0, 2.1 - 3 * time)), tones)
    if time < 0.3:
        canvas.dot(0, 0, size * (0.5 + 1.2 * time), "#fffbe8", 1 - time * 3, 0.8)
    sparks = []
    for _, angle, far, _ in scattered(12, 7):
        trail = [away(size * (0.5 + 0.5 * far) * when ** 0.5, angle, 0.8) for when in (time, min(1, time + 0.12))]
        fallen = size * 0.3 * time * time
        sparks.append(([(x, y - fallen) for x, y in trail], size * 0.025 + 0.5, tones[2], 1.1 - time))
    canvas.lines(sparks)
    return canvas


def _blast_smoke(canvas, time, size):
    spread = time ** 0.5
    for i, angle, large, far in scattered(16, 3):
        x, y = away(size * 0.75 * spread * (0.35 + 0.65 * far), angle, 0.6)
        radius = size * (0.14 + 0.22 * large) * (0.6 + spread)
        canvas.dot(x, y + size * 0.55 * time * time, radius, "#6a625a" if i % 2 else "#968c80",
                   (0.75 - 0.75 * time) * min(1, time * 5), 0.7)


def puff(time, size, colour="white"):
    """Dust or smoke that spreads and goes."""
    canvas, tones = Canvas(size * 2, size * 2, 0.65), TONES[colour]
    for i, angle, large, far in scattered(12, 9):
        x, y = away(size * 0.55 * time ** 0.5 * (0.3 + 0.7 * far), angle, 0.45)
        radius = size * (0.16 + 0.16 * large) * (0.5 + time ** 0.5)
        canvas.dot(x, y + size * 0.45 * time * large, radius, tones[1 + i % 2],
                   (0.85 - 0.85 * time) * min(1, time * 6 + 0.3), 0.75)
    return canvas


def hit(time, size, colour="gold"):
    """A star of short rays."""
    canvas, tones = Canvas(size * 2, size * 2), TONES[colour]
    canvas.dot(0, 0, size * 0.55 * (1 - time), tones[2], 1 - time, 0.9)
    canvas.dot(0, 0, size * 0.3 * (1 - time), tones[3], 1 - time, 0.8)
    rays = []
    for i, angle, far, _ in scattered(11, 4):
        start, end = 0.12 + 0.6 * time, min(0.95, 0.3 + (0.35 + 0.35 * far) * time ** 0.4)
        ray = away(size * start, angle), away(size * end, angle)
        rays.append((ray, size * 0.07 * (1 - time) + 0.6, tones[2 + i % 2], 1.15 - time))
    canvas.lines(rays)
    return canvas


def ring(time, size, colour="blue"):
    """A circle on the ground that turns and breathes; repeats."""
    canvas, tones = Canvas(size * 2, size * 1.2), TONES[colour]
    canvas.dot(0, 0, size * 0.92, tones[1], 0.28 + 0.08 * math.sin(2 * math.pi * time), 0.9, 0.5)
    strokes = [(circle(size * radius, 0.5), width * size / 70, tones[2], opacity)
               for radius, width, opacity in ((0.9, 3, 0.95), (0.74, 1.5, 0.8), (0.42, 1.5, 0.7))]
    for arm in range(10):                                   # a whirl between the inner circles
        whirl = [away(size * (0.44 + 0.035 * step), 2 * math.pi * (arm + time) / 10 + 0.09 * step, 0.5)
                 for step in range(9)]
        strokes.append((whirl, size / 60, tones[3], 0.75))
    canvas.lines(strokes, 0.3)
    return canvas


def rise(time, size, colour="green"):
    """Lights that float up around somebody; repeats."""
    canvas, tones = Canvas(size * 1.4, size * 2, 0.85), TONES[colour]
    canvas.dot(0, 0, size * 0.55, tones[1], 0.35, 0.95, 0.45)
    for _, angle, start, large in scattered(12, 6):
        risen = (time + start) % 1
        bright = math.sin(math.pi * risen)
        x = size * 0.42 * math.cos(angle + risen * 1.5)
        y = size * (0.1 + 1.35 * risen) + size * 0.12 * math.sin(angle)
        radius = size * (0.05 + 0.05 * large) * bright + 0.5
        canvas.dot(x, y, radius * 1.9, tones[1], 0.5 * bright, 1)
        if colour == "green":
            canvas.lines(cross(x, y, radius, radius * 0.6, tones[3]))
        else:
            canvas.dot(x, y, radius, tones[3], 1, 0.5)
    return canvas


def bolt(time, size, colour="blue"):
    """Lightning from above that strikes the origin."""
    canvas, tones = Canvas(size * 1.1, size * 2.6, 0.9), TONES[colour]
    random = np.random.default_rng(int(time * 8) + 2)
    strength = max(0.0, 1 - abs(time - 0.35) * 1.7)
    high = size * 2.25
    path = [(0, 0)] + [(float(random.normal(0, size * 0.085)), high * (i + 1) / 9) for i in range(9)]
    strokes = [(path, size * 0.11 * strength + 1, tones[1], 0.5 * strength),
               (path, size * 0.05 * strength + 1, tones[2], strength)]
    for corner, side in ((3, -1), (5, 1), (7, -1)):
        x, y = path[corner]
        twig = [(x, y), (x + side * size * 0.16, y - size * 0.14), (x + side * size * 0.2, y - size * 0.32)]
        strokes.append((twig, 1.6, tones[2], strength * 0.9))
    canvas.lines(strokes, 0.8)
    canvas.lines([(path, size * 0.022 * strength + 0.8, tones[3], strength)])
    canvas.dot(0, 0, size * 0.45 * strength, tones[2], strength * 0.9, 1, 0.5)
    canvas.dot(0, 0, size * 0.2 * strength, tones[3], strength, 0.9, 0.5)
    return canvas


def frost(time, size, colour="ice"):
    """Spikes of ice that grow out of the ground and melt."""
    canvas, tones = Canvas(size * 2, size * 1.7, 0.72), TONES[colour]
    grown = min(1, time * 3.2) * min(1, (1 - time) * 3)
    canvas.dot(0, 0, size * 0.95 * min(1, time * 2.5), tones[2], 0.5 * min(1, (1 - time) * 2), 0.6, 0.5)
    feet = [(*away(size * 0.7 * math.sqrt((i + 0.5) / 13), angle, 0.5), tall) for i, angle, tall, _ in scattered(13, 8)]
    strokes = []
    for x, y, tall in sorted(feet, key=lambda foot: -foot[1]):
        high, lean = size * (0.3 + 0.4 * tall) * grown, x * 0.22
        strokes += [(((x, y), (x + lean * 0.5, y + high * 0.55)), size * 0.12, tones[1], 0.95),
                    (((x, y), (x + lean, y + high)), size * 0.06, tones[2], 1),
                    (((x - size * 0.015, y), (x + lean - size * 0.01, y + high * 0.95)), size * 0.018, tones[3], 1)]
    canvas.lines(strokes)
    return canvas


def beam(time, size, colour="blue"):
    """A discharge that hangs down from its upper end; the game stretches it."""
    canvas, tones = Canvas(size * 0.6, size * 2, 1.0), TONES[colour]
    random = np.random.default_rng(int(time * 10) + 5)
    for _ in range(3):
        strand = [(float(random.normal(0, size * 0.055)) * math.sin(math.pi * i / 10), size * 2 * i / 10)
                  for i in range(11)]
        canvas.lines([(strand, size * 0.09, tones[1], 0.4), (strand, size * 0.04, tones[2], 0.85),
                      (strand, size * 0.014 + 0.6, tones[3], 1)], 0.4)
    return canvas


def rays(time, size, colour="gold"):
    """Light that turns behind what is meant; repeats."""
    canvas, tones = Canvas(size * 2, size * 2), TONES[colour]
    canvas.dot(0, 0, size * 0.8, tones[2], 0.55, 1)
    y, x = np.mgrid[0:canvas.height, 0:canvas.width] + 0.5
    x, y = x - canvas.x0, y - canvas.y0
    distance, angle = np.hypot(x, y) / size, np.arctan2(y, x)
    light = (0.5 + 0.5 * np.cos(12 * (angle - 2 * np.pi * time / 12))) ** 2
    light = light * (1 - distance).clip(0, 1) ** 1.2 * (distance * 6).clip(0, 1)
    canvas.lay(tones[3], (light * 0.85).astype(np.float32))
    return canvas


def sparkle(time, size, colour="gold"):
    """Small stars that twinkle around a button; repeats."""
    canvas, tones = Canvas(size * 2, size * 2), TONES[colour]
    strokes = []
    for _, angle, start, large in scattered(9, 11):
        reach = size * (0.1 + 0.1 * large) * math.sin(math.pi * ((time + start) % 1))
        x, y = away(size * 0.72, angle)
        canvas.dot(x, y, reach, tones[2], 0.6, 1)
        strokes += cross(x, y, reach, reach * 0.16 + 0.4, tones[3])
    canvas.lines(strokes)
    return canvas


def frame_glow(time, size, colour="gold"):
    """Two lights that run around the square frame of an item; repeats."""
    canvas, tones, half = Canvas(size, size), TONES[colour], size * 0.42
    for start in (0, 0.5):
        for tail in range(16):
            way = ((time + start - tail * 0.012) % 1) * 4
            side, along = int(way), (way % 1) * 2 * half - half
            x, y = ((along, half), (half, -along), (-along, -half), (-half, along))[side]
            canvas.dot(x, y, size * 0.075 * (1 - tail / 20), tones[2 if tail > 3 else 3], 0.8 * (1 - tail / 16), 0.9)
    return canvas


def burst(time, size, colour="gold"):
    """Celebration: a ring of light and flying stars."""
    canvas, tones = Canvas(size * 2.2, size * 2.2), TONES[colour]
    canvas.dot(0, 0, size * (0.3 + 0.8 * time ** 0.5), tones[2], 0.75 * (1 - time), 1)
    light = circle(size * time ** 0.5), size * 0.05 * (1 - time) + 0.5, tones[3], 0.8 * (1 - time)
    canvas.lines([light], size * 0.02)
    stars = []
    for i, angle, far, large in scattered(22, 13):
        x, y = away(size * (0.35 + 0.7 * far) * time ** 0.55, angle)
        radius = size * (0.06 + 0.06 * large) * (1 - time) + 0.5
        corners = star(x, y - size * 0.35 * time * time, radius, angle + 2 * time)
        shade = ("#ffd75a", "#ffb02a", "#fff4c0")[i % 3] if colour == "gold" else tones[2 + i % 2]
        stars.append((corners, 0, shade, 1.2 - time))
    canvas.lines(stars)
    return canvas


def smoke(time, size):
    """A column of smoke above ruins; repeats."""
    canvas = Canvas(size * 1.5, size * 2.4, 0.9)
    for i, angle, _, _ in scattered(12, 21):
        age = (time + i / 12) % 1
        x = size * (0.16 * math.cos(angle) * (0.4 + age) + 0.25 * age * age)
        canvas.dot(x, size * 1.7 * age, size * (0.14 + 0.26 * age), ("#3a3632", "#57514a")[i % 2],
                   0.5 * min(1, age * 8) * (1 - age), 0.85)
    return canvas


def flames(time, size):
    """Tongues of fire; repeats."""
    canvas = Canvas(size * 1.4, size * 2, 0.82)
    tongues = [((time + i / 18) % 1, angle, tall) for i, angle, tall, _ in scattered(18, 23)]
    for colour, width, reach in (("#e8501a", 1, 1), ("#ffb02a", 0.72, 0.75), ("#fff4c0", 0.42, 0.42)):
        for age, angle, tall in tongues:
            x = size * 0.32 * width * math.cos(angle) * (1 - 0.6 * age)
            canvas.dot(x, size * (0.9 + 0.5 * tall) * age * reach, size * 0.3 * width * (1 - 0.8 * age), colour,
                       1 - age ** 3, 0.45, 1.4)
    return canvas


def shock(time, size, colour="white"):
    """A wave that runs over the ground."""
    canvas, tones = Canvas(size * 2, size * 1.1), TONES[colour]
    wave = circle(size * 0.92 * (0.15 + 0.85 * time ** 0.55), 0.5, 60)
    canvas.lines([(wave, size * 0.1 * (1.1 - time), tones[1], 0.8 * (1 - time))], size * 0.02)
    canvas.lines([(wave, size * 0.03 * (1.1 - time) + 0.5, tones[3], 1 - time * time)], 0.4)
    return canvas


def mist(time, size):
    """A bank of clouds."""
    canvas = Canvas(size * 1.6, size)
    for i, angle, large, _ in scattered(46, 17):
        far = math.sqrt((i + 0.5) / 46)
        x, y = size * 0.52 * far * math.cos(angle), size * 0.25 * far * math.sin(angle)
        canvas.dot(x, y, size * (0.15 + 0.1 * large), ("#dfe8ee", "#eef4f8", "#ffffff", "#cfdbe4")[i % 4],
                   0.62 * (1.15 - far), 0.95, 0.85)
    return canvas


def chip(time, size, colour="#9a948a"):
    """A splinter of stone or wood."""
    canvas = Canvas(size, size)
    for width, shade, lift in ((0.5, "#2c2018", 0), (0.36, colour, 0), (0.1, "#e8e0d0", 0.1)):
        canvas.lines([stroke(size, ((-0.26, lift - 0.08), (0, lift + 0.06), (0.28, lift)), width, shade)])
    return canvas


def finger(time, size):
    """A hand that taps; the finger's tip is the upper left corner."""
    hand = emoji("1f446")[0].image.rotate(38, Image.BICUBIC, expand=True)
    hand = hand.crop(hand.getbbox())
    scale = size / hand.width
    hand = hand.resize((round(hand.width * scale), round(hand.height * scale)), Image.LANCZOS)
    push = int(size * 0.14 * abs(math.sin(math.pi * time)))
    tapping = Image.new("RGBA", (hand.width + int(size * 0.2), hand.height + int(size * 0.2)))
    tapping.alpha_composite(hand, (push, push))
    return Picture(tapping, tapping.width / 2, tapping.height)


# ---- what flies, looking to the right --------------------------------------------------------------------------------

def shot(time, size, colour="fire", kind="ball"):
    """kind: ball, arrow, iron, rocket."""
    canvas = Canvas(size * 2, size)
    SHOTS[kind](canvas, size, math.sin(2 * math.pi * time), colour)
    return canvas


def _ball(canvas, size, wave, colour):
    """A bolt of fire or magic with its tail."""
    for i in range(9):
        canvas.fire(-size * 0.1 * i, wave * size * 0.02 * i, size * (0.3 - 0.026 * i), 0.95 - 0.09 * i, 0.95 - 0.1 * i,
                    TONES[colour])
    canvas.dot(size * 0.05, 0, size * 0.17, TONES[colour][3], 1, 0.6)


def _arrow(canvas, size, _, colour):
    shaft = [stroke(size, ((-0.75, 0), (0.6, 0)), 0.07, "#8a5a2c"),
             stroke(size, ((-0.75, 0.01), (0.6, 0.01)), 0.025, "#d8a868")]
    head = [stroke(size, ((0.52, 0), (0.9, 0)), 0.13, "#c4ced8"), stroke(size, ((0.7, 0), (0.96, 0)), 0.06, "#f0f4f8")]
    feathers = [stroke(size, ((-(0.55 + 0.1 * i), 0), (-(0.72 + 0.1 * i), side * 0.14)), 0.05,
                       "#f4ead8" if colour != "fire" else "#e8502a") for i in range(3) for side in (-1, 1)]
    canvas.lines(shaft + head + feathers)


def _iron(canvas, size, wave, _):
    """A cannon ball with a wisp of smoke."""
    for i in range(5):
        canvas.dot(-size * 0.16 * i - size * 0.1, wave * 2, size * (0.2 - 0.03 * i), "#b8b0a4", 0.35 - 0.06 * i, 1)
    canvas.dot(0, 0, size * 0.24, "#17181c", 1, 0.12)
    canvas.dot(-size * 0.02, size * 0.03, size * 0.19, "#3c4048", 1, 0.5)
    canvas.dot(-size * 0.07, size * 0.09, size * 0.07, "#aab2bc", 0.9, 0.9)


def _rocket(canvas, size, wave, _):
    for i in range(6):
        heat = 0.95 - 0.13 * i
        canvas.fire(-size * (0.45 + 0.09 * i), wave * size * 0.02 * i, size * (0.17 - 0.02 * i), heat, heat)
    canvas.lines([stroke(size, points, width, shade) for points, width, shade in (
        (((-0.4, 0), (0.3, 0)), 0.19, "#c43a2a"), (((-0.4, 0.04), (0.3, 0.04)), 0.05, "#f08a6a"),
        (((0.25, 0), (0.5, 0)), 0.13, "#e8dcc4"), (((0.4, 0), (0.62, 0)), 0.06, "#fffaf0"),
        (((-0.4, 0), (-0.52, 0.17)), 0.06, "#e2a832"), (((-0.4, 0), (-0.52, -0.17)), 0.06, "#e2a832"))])


SHOTS = {"ball": _ball, "arrow": _arrow, "iron": _iron, "rocket": _rocket}
EFFECTS = {function.__name__: function for function in (
    blast, puff, hit, ring, rise, bolt, frost, beam, rays, sparkle, frame_glow, burst, smoke, flames, shock, mist, chip,
    finger, shot)}


def effect(argument, frames="8", size="64", first="0", **options):
    """effect:blast size=64 colour=fire frames=9; `first` is the time of its first picture."""
    pictures = []
    for i in range(int(frames)):
        made = EFFECTS[argument](float(first) + i / int(frames), float(size), **options)
        pictures.append(made.picture() if isinstance(made, Canvas) else made)
    return pictures
