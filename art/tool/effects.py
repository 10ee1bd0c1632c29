"""Fire, smoke, light and lightning: short animations painted with soft dots and lines."""
import math

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from .picture import Picture, rgb


class Canvas:
    """Collects light and smoke; the origin is the middle, or where `foot` says (share of the height from above)."""

    def __init__(self, width, height, foot=0.5):
        self.width, self.height = int(width), int(height)
        self.x0, self.y0 = self.width / 2, self.height * foot
        self.colour = np.zeros((self.height, self.width, 3), np.float32)      # premultiplied
        self.alpha = np.zeros((self.height, self.width), np.float32)

    def _over(self, place, colour, cover):
        self.colour[place] = self.colour[place] * (1 - cover[..., None]) + np.array(rgb(colour) if isinstance(colour, str) else colour, np.float32) * cover[..., None]
        self.alpha[place] = self.alpha[place] * (1 - cover) + cover

    def dot(self, x, y, radius, colour, opacity=1.0, soft=1.0, flat=1.0):
        """A round spot, y up; soft 0 has a sharp edge, 1 fades from its middle."""
        if radius <= 0.3 or opacity <= 0:
            return
        cx, cy = self.x0 + x, self.y0 - y
        left, right = max(0, int(cx - radius - 1)), min(self.width, int(cx + radius + 2))
        top, bottom = max(0, int(cy - radius * flat - 1)), min(self.height, int(cy + radius * flat + 2))
        if right <= left or bottom <= top:
            return
        py, px = np.mgrid[top:bottom, left:right] + 0.5
        r = np.hypot(px - cx, (py - cy) / flat) / radius
        cover = ((1 - r) / max(soft, 1.5 / radius)).clip(0, 1)
        cover = cover * cover * (3 - 2 * cover) * min(1, opacity)
        self._over((slice(top, bottom), slice(left, right)), colour, cover.astype(np.float32))

    def fire(self, x, y, radius, heat, opacity=1.0, flat=1.0, colours=("#5a2410", "#e8501a", "#ffb02a", "#fff4c0")):
        """A spot that is the brighter the hotter: heat from 0 to 1."""
        for i, colour in enumerate(colours):
            part = heat * len(colours) - i
            if part > 0:
                self.dot(x, y, radius * (1 - 0.2 * i), colour, opacity * min(1, part), 0.8, flat)

    def lines(self, strokes, blur=0.0):
        """strokes: (points, width, colour, opacity); without a width the points are the corners of a filled shape."""
        layer = Image.new("RGBA", (self.width * 2, self.height * 2))
        pen = ImageDraw.Draw(layer)
        for points, width, colour, opacity in strokes:
            places, fill = [((self.x0 + x) * 2, (self.y0 - y) * 2) for x, y in points], rgb(colour) + (int(255 * min(1, max(0, opacity))),)
            if width:
                pen.line(places, fill=fill, width=max(1, round(width * 2)), joint="curve")
            else:
                pen.polygon(places, fill=fill)
        if blur:
            layer = layer.filter(ImageFilter.GaussianBlur(blur * 2))
        a = np.asarray(layer.resize((self.width, self.height), Image.BOX)).astype(np.float32)
        cover = a[..., 3] / 255
        self.colour = self.colour * (1 - cover[..., None]) + a[..., :3] * cover[..., None]
        self.alpha = self.alpha * (1 - cover) + cover

    def picture(self):
        colour = self.colour / np.maximum(self.alpha, 1e-3)[..., None]
        out = np.concatenate([colour, self.alpha[..., None] * 255], -1).clip(0, 255).astype(np.uint8)
        return Picture(Image.fromarray(out), self.x0, self.y0)


def _seeds(count, seed=1):
    random = np.random.default_rng(seed)
    return [(i, i * 2.39996, random.random(), random.random()) for i in range(count)]


def blast(t, s, colour="fire"):
    """A flash, a ball of fire, then smoke and sparks."""
    c = Canvas(s * 2.4, s * 2.6, 0.62)
    hot = COLOURS[colour]
    for i, a, p, q in _seeds(16, 3):                                    # smoke
        grow = t ** 0.5
        r = s * (0.14 + 0.22 * p) * (0.6 + grow)
        d = s * 0.75 * grow * (0.35 + 0.65 * q)
        c.dot(d * math.cos(a), d * math.sin(a) * 0.6 + s * 0.55 * t * t, r, "#6a625a" if i % 2 else "#968c80", (0.75 - 0.75 * t) * min(1, t * 5), 0.7)
    for i, a, p, q in _seeds(14, 5):
        d = s * 0.62 * t ** 0.45 * q
        c.fire(d * math.cos(a), d * math.sin(a) * 0.65 + s * 0.2 * t, s * (0.34 + 0.2 * p) * (0.5 + t ** 0.4) * (1 - t * 0.6), max(0, 1.3 - 1.2 * t), min(1, max(0, 2.1 - 3 * t)), colours=hot)
    if t < 0.3:
        c.dot(0, 0, s * (0.5 + 1.2 * t), "#fffbe8", 1 - t * 3, 0.8)
    strokes = []
    for i, a, p, q in _seeds(12, 7):
        d0, d1 = s * (0.5 + 0.5 * p) * t ** 0.5, s * (0.5 + 0.5 * p) * min(1, t + 0.12) ** 0.5
        strokes.append((((d0 * math.cos(a), d0 * math.sin(a) * 0.8 - s * 0.3 * t * t), (d1 * math.cos(a), d1 * math.sin(a) * 0.8 - s * 0.3 * t * t)), s * 0.025 + 0.5, hot[2], 1.1 - t))
    c.lines(strokes)
    return c


COLOURS = {
    "fire": ("#5a2410", "#e8501a", "#ffb02a", "#fff4c0"), "magic": ("#2a1050", "#7a3ae0", "#c08aff", "#ffffff"),
    "ice": ("#1c4a7a", "#4aa8e8", "#a8e4ff", "#ffffff"), "green": ("#1a4a1c", "#3fa83a", "#9aea6a", "#f4ffe0"),
    "gold": ("#6a4208", "#e09a1c", "#ffd75a", "#fffbe0"), "blue": ("#102a6a", "#3a7ae8", "#8ac8ff", "#ffffff"),
    "red": ("#4a0c0c", "#c8302a", "#ff7a5a", "#ffe8d8"), "white": ("#8a8f98", "#c4cad2", "#eef2f6", "#ffffff"),
}


def puff(t, s, colour="white"):
    """Dust or smoke that spreads and goes."""
    c = Canvas(s * 2, s * 2, 0.65)
    tone = COLOURS[colour]
    for i, a, p, q in _seeds(12, 9):
        d = s * 0.55 * t ** 0.5 * (0.3 + 0.7 * q)
        c.dot(d * math.cos(a), d * math.sin(a) * 0.45 + s * 0.45 * t * p, s * (0.16 + 0.16 * p) * (0.5 + t ** 0.5), tone[1 + i % 2], (0.85 - 0.85 * t) * min(1, t * 6 + 0.3), 0.75)
    return c


def hit(t, s, colour="gold"):
    """A star of short rays."""
    c = Canvas(s * 2, s * 2)
    tone = COLOURS[colour]
    c.dot(0, 0, s * 0.55 * (1 - t), tone[2], 1 - t, 0.9)
    c.dot(0, 0, s * 0.3 * (1 - t), tone[3], 1 - t, 0.8)
    c.lines([(((s * r0 * math.cos(a), s * r0 * math.sin(a)), (s * r1 * math.cos(a), s * r1 * math.sin(a))), s * 0.07 * (1 - t) + 0.6, tone[2 + i % 2], 1.15 - t)
             for i, a, p, q in _seeds(11, 4) for r0, r1 in [(0.12 + 0.6 * t, min(0.95, 0.3 + (0.35 + 0.35 * p) * t ** 0.4))]])
    return c


def ring(t, s, colour="blue"):
    """A circle on the ground that turns and breathes; repeats."""
    c = Canvas(s * 2, s * 1.2)
    tone = COLOURS[colour]
    c.dot(0, 0, s * 0.92, tone[1], 0.28 + 0.08 * math.sin(2 * math.pi * t), 0.9, 0.5)
    strokes = []
    for r, width, opacity in ((0.9, 3, 0.95), (0.74, 1.5, 0.8), (0.42, 1.5, 0.7)):
        circle = [(s * r * math.cos(a), s * r * math.sin(a) * 0.5) for a in np.linspace(0, 2 * math.pi, 49)]
        strokes.append((circle, width * s / 70, tone[2], opacity))
    for k in range(10):                                                 # a whirl between the inner circles
        whirl = [(0.44 + 0.035 * step, 2 * math.pi * (k + t) / 10 + 0.09 * step) for step in range(9)]
        strokes.append(([(s * r * math.cos(a), s * r * math.sin(a) * 0.5) for r, a in whirl], s / 60, tone[3], 0.75))
    c.lines(strokes, 0.3)
    return c


def rise(t, s, colour="green"):
    """Lights that float up around somebody; repeats."""
    c = Canvas(s * 1.4, s * 2, 0.85)
    tone = COLOURS[colour]
    c.dot(0, 0, s * 0.55, tone[1], 0.35, 0.95, 0.45)
    for i, a, p, q in _seeds(12, 6):
        u = (t + p) % 1
        x, y = s * 0.42 * math.cos(a + u * 1.5), s * (0.1 + 1.35 * u) + s * 0.12 * math.sin(a)
        size = s * (0.05 + 0.05 * q) * math.sin(math.pi * u) + 0.5
        c.dot(x, y, size * 1.9, tone[1], 0.5 * math.sin(math.pi * u), 1)
        if colour == "green":
            c.lines([(((x - size, y), (x + size, y)), size * 0.6, tone[3], 1), (((x, y - size), (x, y + size)), size * 0.6, tone[3], 1)])
        else:
            c.dot(x, y, size, tone[3], 1, 0.5)
    return c


def bolt(t, s, colour="blue"):
    """Lightning from above that strikes the origin."""
    c = Canvas(s * 1.1, s * 2.6, 0.9)
    tone = COLOURS[colour]
    random = np.random.default_rng(int(t * 8) + 2)
    strength = max(0.0, 1 - abs(t - 0.35) * 1.7)
    high = s * 2.25
    points = [(0, 0)] + [(float(random.normal(0, s * 0.085)), high * (i + 1) / 9) for i in range(9)]
    strokes = [(points, s * 0.11 * strength + 1, tone[1], 0.5 * strength), (points, s * 0.05 * strength + 1, tone[2], strength)]
    for k in (3, 5, 7):
        x, y = points[k]
        side = 1 if k % 4 == 1 else -1
        twig = [(x, y), (x + side * s * 0.16, y - s * 0.14), (x + side * s * 0.2, y - s * 0.32)]
        strokes.append((twig, 1.6, tone[2], strength * 0.9))
    c.lines(strokes, 0.8)
    c.lines([(points, s * 0.022 * strength + 0.8, tone[3], strength)])
    c.dot(0, 0, s * 0.45 * strength, tone[2], strength * 0.9, 1, 0.5)
    c.dot(0, 0, s * 0.2 * strength, tone[3], strength, 0.9, 0.5)
    return c


def frost(t, s, colour="ice"):
    """Spikes of ice that grow out of the ground and melt."""
    c = Canvas(s * 2, s * 1.7, 0.72)
    tone = COLOURS[colour]
    grown = min(1, t * 3.2) * min(1, (1 - t) * 3)
    c.dot(0, 0, s * 0.95 * min(1, t * 2.5), tone[2], 0.5 * min(1, (1 - t) * 2), 0.6, 0.5)
    spikes = sorted(((s * 0.7 * math.sqrt((i + 0.5) / 13) * math.cos(a), s * 0.35 * math.sqrt((i + 0.5) / 13) * math.sin(a), p) for i, a, p, q in _seeds(13, 8)), key=lambda k: -k[1])
    strokes = []
    for x, y, p in spikes:
        high, lean = s * (0.3 + 0.4 * p) * grown, x * 0.22
        strokes += [(((x, y), (x + lean * 0.5, y + high * 0.55)), s * 0.12, tone[1], 0.95), (((x, y), (x + lean, y + high)), s * 0.06, tone[2], 1),
                    (((x - s * 0.015, y), (x + lean - s * 0.01, y + high * 0.95)), s * 0.018, tone[3], 1)]
    c.lines(strokes)
    return c


def beam(t, s, colour="blue"):
    """A discharge that hangs down from its upper end; the game stretches it."""
    c = Canvas(s * 0.6, s * 2, 1.0)
    tone = COLOURS[colour]
    random = np.random.default_rng(int(t * 10) + 5)
    for strand in range(3):
        points = [(float(random.normal(0, s * 0.055)) * math.sin(math.pi * i / 10), s * 2 * i / 10) for i in range(11)]
        c.lines([(points, s * 0.09, tone[1], 0.4), (points, s * 0.04, tone[2], 0.85), (points, s * 0.014 + 0.6, tone[3], 1)], 0.4)
    return c


def rays(t, s, colour="gold"):
    """Light that turns behind what is meant; repeats."""
    c = Canvas(s * 2, s * 2)
    tone = COLOURS[colour]
    c.dot(0, 0, s * 0.8, tone[2], 0.55, 1)
    y, x = np.mgrid[0:c.height, 0:c.width] + 0.5
    x, y = x - c.x0, y - c.y0
    r, a = np.hypot(x, y) / s, np.arctan2(y, x)
    light = (0.5 + 0.5 * np.cos(12 * (a - 2 * np.pi * t / 12))) ** 2 * (1 - r).clip(0, 1) ** 1.2 * (r * 6).clip(0, 1)
    c._over((slice(None), slice(None)), tone[3], (light * 0.85).astype(np.float32))
    return c


def sparkle(t, s, colour="gold"):
    """Small stars that twinkle around a button; repeats."""
    c = Canvas(s * 2, s * 2)
    tone = COLOURS[colour]
    strokes = []
    for i, a, p, q in _seeds(9, 11):
        u = (t + p) % 1
        size = s * (0.1 + 0.1 * q) * math.sin(math.pi * u)
        x, y = s * 0.72 * math.cos(a), s * 0.72 * math.sin(a)
        c.dot(x, y, size, tone[2], 0.6, 1)
        strokes += [(((x - size, y), (x + size, y)), size * 0.16 + 0.4, tone[3], 1), (((x, y - size), (x, y + size)), size * 0.16 + 0.4, tone[3], 1)]
    c.lines(strokes)
    return c


def frame_glow(t, s, colour="gold"):
    """Two lights that run around the square frame of an item; repeats."""
    c = Canvas(s, s)
    tone, h = COLOURS[colour], s * 0.42
    for start in (0, 0.5):
        for k in range(16):
            u = ((t + start - k * 0.012) % 1) * 4
            side, along = int(u), (u % 1) * 2 * h - h
            x, y = ((along, h), (h, -along), (-along, -h), (-h, along))[side]
            c.dot(x, y, s * 0.075 * (1 - k / 20), tone[2 if k > 3 else 3], 0.8 * (1 - k / 16), 0.9)
    return c


def burst(t, s, colour="gold"):
    """Celebration: a ring of light and flying stars."""
    c = Canvas(s * 2.2, s * 2.2)
    tone = COLOURS[colour]
    c.dot(0, 0, s * (0.3 + 0.8 * t ** 0.5), tone[2], 0.75 * (1 - t), 1)
    circle = [(s * t ** 0.5 * math.cos(a), s * t ** 0.5 * math.sin(a)) for a in np.linspace(0, 2 * math.pi, 49)]
    c.lines([(circle, s * 0.05 * (1 - t) + 0.5, tone[3], 0.8 * (1 - t))], s * 0.02)
    stars = []
    for i, a, p, q in _seeds(22, 13):
        d = s * (0.35 + 0.7 * p) * t ** 0.55
        x, y, size = d * math.cos(a), d * math.sin(a) - s * 0.35 * t * t, s * (0.06 + 0.06 * q) * (1 - t) + 0.5
        shade = ("#ffd75a", "#ffb02a", "#fff4c0")[i % 3] if colour == "gold" else tone[2 + i % 2]
        stars.append((_star(x, y, size, a + 2 * t), 0, shade, 1.2 - t))
    c.lines(stars)
    return c


def _star(x, y, size, turn):
    """The ten corners of a star."""
    return [(x + r * math.cos(turn + i * math.pi / 5), y + r * math.sin(turn + i * math.pi / 5))
            for i in range(10) for r in [size * (0.48 if i % 2 else 1)]]


def smoke(t, s):
    """A column of smoke above ruins; repeats."""
    c = Canvas(s * 1.5, s * 2.4, 0.9)
    for i, a, p, q in _seeds(12, 21):
        age = (t + i / 12) % 1
        x = s * (0.16 * math.cos(a) * (0.4 + age) + 0.25 * age * age)
        c.dot(x, s * 1.7 * age, s * (0.14 + 0.26 * age), ("#3a3632", "#57514a")[i % 2], 0.5 * min(1, age * 8) * (1 - age), 0.85)
    return c


def flames(t, s):
    """Tongues of fire; repeats."""
    c = Canvas(s * 1.4, s * 2, 0.82)
    sparks = [((t + i / 18) % 1, a, p) for i, a, p, q in _seeds(18, 23)]
    for colour, width, reach in (("#e8501a", 1, 1), ("#ffb02a", 0.72, 0.75), ("#fff4c0", 0.42, 0.42)):
        for age, a, p in sparks:
            x = s * 0.32 * width * math.cos(a) * (1 - 0.6 * age)
            c.dot(x, s * (0.9 + 0.5 * p) * age * reach, s * 0.3 * width * (1 - 0.8 * age), colour, 1 - age ** 3, 0.45, 1.4)
    return c


def shock(t, s, colour="white"):
    """A wave that runs over the ground."""
    c = Canvas(s * 2, s * 1.1)
    tone, r = COLOURS[colour], s * 0.92 * (0.15 + 0.85 * t ** 0.55)
    circle = [(r * math.cos(a), r * math.sin(a) * 0.5) for a in np.linspace(0, 2 * math.pi, 61)]
    c.lines([(circle, s * 0.1 * (1.1 - t), tone[1], 0.8 * (1 - t))], s * 0.02)
    c.lines([(circle, s * 0.03 * (1.1 - t) + 0.5, tone[3], 1 - t * t)], 0.4)
    return c


def chip(t, s, colour="#9a948a"):
    """A splinter of stone or wood."""
    c = Canvas(s, s)
    for width, tone, lift in ((0.5, "#2c2018", 0), (0.36, colour, 0), (0.1, "#e8e0d0", 0.1)):
        c.lines([(((-s * 0.26, s * (lift - 0.08)), (0, s * (lift + 0.06)), (s * 0.28, s * lift)), s * width, tone, 1)])
    return c


# ---- what flies, looking to the right ------------------------------------------------------------------------------------------

def shot(t, s, colour="fire", kind="ball"):
    c = Canvas(s * 2, s)
    tone = COLOURS[colour]
    wave = math.sin(2 * math.pi * t)
    if kind == "ball":                                                   # a bolt of fire or magic with its tail
        for k in range(9):
            c.fire(-s * 0.1 * k, wave * s * 0.02 * k, s * (0.3 - 0.026 * k), 0.95 - 0.09 * k, 0.95 - 0.1 * k, colours=tone)
        c.dot(s * 0.05, 0, s * 0.17, tone[3], 1, 0.6)
    elif kind == "arrow":
        c.lines([(((-s * 0.75, 0), (s * 0.6, 0)), s * 0.07, "#8a5a2c", 1), (((-s * 0.75, s * 0.01), (s * 0.6, s * 0.01)), s * 0.025, "#d8a868", 1),
                 (((s * 0.52, 0), (s * 0.9, 0)), s * 0.13, "#c4ced8", 1), (((s * 0.7, 0), (s * 0.96, 0)), s * 0.06, "#f0f4f8", 1)]
                + [(((-s * (0.55 + 0.1 * k), 0), (-s * (0.72 + 0.1 * k), side * s * 0.14)), s * 0.05, "#f4ead8" if colour != "fire" else "#e8502a", 1) for k in range(3) for side in (-1, 1)])
    elif kind == "iron":                                                 # a cannon ball with a wisp of smoke
        for k in range(5):
            c.dot(-s * 0.16 * k - s * 0.1, wave * 2, s * (0.2 - 0.03 * k), "#b8b0a4", 0.35 - 0.06 * k, 1)
        c.dot(0, 0, s * 0.24, "#17181c", 1, 0.12)
        c.dot(-s * 0.02, s * 0.03, s * 0.19, "#3c4048", 1, 0.5)
        c.dot(-s * 0.07, s * 0.09, s * 0.07, "#aab2bc", 0.9, 0.9)
    elif kind == "rocket":
        for k in range(6):
            c.fire(-s * (0.45 + 0.09 * k), wave * s * 0.02 * k, s * (0.17 - 0.02 * k), 0.95 - 0.13 * k, 0.95 - 0.13 * k)
        c.lines([(((-s * 0.4, 0), (s * 0.3, 0)), s * 0.19, "#c43a2a", 1), (((-s * 0.4, s * 0.04), (s * 0.3, s * 0.04)), s * 0.05, "#f08a6a", 1),
                 (((s * 0.25, 0), (s * 0.5, 0)), s * 0.13, "#e8dcc4", 1), (((s * 0.4, 0), (s * 0.62, 0)), s * 0.06, "#fffaf0", 1),
                 (((-s * 0.4, 0), (-s * 0.52, s * 0.17)), s * 0.06, "#e2a832", 1), (((-s * 0.4, 0), (-s * 0.52, -s * 0.17)), s * 0.06, "#e2a832", 1)])
    return c


def finger(t, s):
    """A hand that taps; the finger's tip is the upper left corner."""
    from .icons import emoji
    hand = emoji("1f446")[0].image.rotate(38, Image.BICUBIC, expand=True)
    hand = hand.crop(hand.getbbox())
    scale = s / hand.width
    hand = hand.resize((round(hand.width * scale), round(hand.height * scale)), Image.LANCZOS)
    push = int(s * 0.14 * abs(math.sin(math.pi * t)))
    canvas = Image.new("RGBA", (hand.width + int(s * 0.2), hand.height + int(s * 0.2)))
    canvas.alpha_composite(hand, (push, push))
    return Picture(canvas, canvas.width / 2, canvas.height)


def mist(t, s):
    """A bank of clouds."""
    c = Canvas(s * 1.6, s)
    for i, a, p, q in _seeds(46, 17):
        r = math.sqrt((i + 0.5) / 46)
        c.dot(s * 0.52 * r * math.cos(a), s * 0.25 * r * math.sin(a), s * (0.15 + 0.1 * p), ("#dfe8ee", "#eef4f8", "#ffffff", "#cfdbe4")[i % 4], 0.62 * (1.15 - r), 0.95, 0.85)
    return c


KINDS = {name: function for name, function in list(globals().items())
         if getattr(function, "__module__", "") == __name__ and callable(function) and not name.startswith("_") and name != "Canvas"}


def effect(argument, frames="8", size="64", first="0", **options):
    """effect:blast size=64 colour=fire frames=9."""
    pictures = []
    for i in range(int(frames)):
        made = KINDS[argument](float(first) + i / int(frames), float(size), **options)
        pictures.append(made.picture() if isinstance(made, Canvas) else made)
    return pictures
