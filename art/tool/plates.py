"""Frames, buttons and bars for windows: rounded plates built from bands that follow the edge."""
import numpy as np
from PIL import Image

from .picture import centred, rgb

OVERSAMPLE = 3
LIGHT = np.array([-0.45, -0.9])                # from the upper left


def noise(height, width, cell, seed=1):
    """Smooth noise between -1 and 1 with details of about `cell` pixels; cell may differ by axis (x, y)."""
    cell_x, cell_y = cell if isinstance(cell, tuple) else (cell, cell)
    random = np.random.default_rng(seed)
    coarse = random.integers(0, 256, (int(height / cell_y) + 3, int(width / cell_x) + 3)).astype(np.uint8)
    big = Image.fromarray(coarse).resize((int(coarse.shape[1] * cell_x), int(coarse.shape[0] * cell_y)), Image.BICUBIC)
    return np.asarray(big)[:height, :width].astype(np.float32) / 127.5 - 1


class Edge:
    """For each pixel of a rounded rectangle: how far inside it lies and where its next edge faces."""

    def __init__(self, width, height, radius):
        y, x = np.mgrid[0:height, 0:width].astype(np.float32) + 0.5
        px, py = x - width / 2, y - height / 2
        qx, qy = np.abs(px) - (width / 2 - radius), np.abs(py) - (height / 2 - radius)
        corner = np.hypot(np.maximum(qx, 0), np.maximum(qy, 0))
        self.inside = radius - corner - np.minimum(np.maximum(qx, qy), 0)
        nx = np.where((qx > 0) | (qx > qy), np.maximum(qx, 0.01), 0) * np.sign(px)
        ny = np.where((qy > 0) | (qy >= qx), np.maximum(qy, 0.01), 0) * np.sign(py)
        length = np.maximum(np.hypot(nx, ny), 1e-3)
        self.facing = (nx * LIGHT[0] + ny * LIGHT[1]) / length       # 1 towards the light, -1 away from it
        self.sideways = np.abs(nx) > np.abs(ny)
        self.x, self.y, self.width, self.height = x, y, width, height


def _shade(colour, light):
    """A colour made lighter (light > 0) or darker; very light parts turn warm white."""
    colour = np.array(colour, np.float32)
    light = np.asarray(light)[..., None]
    return np.where(light > 0, colour + (np.array([255, 247, 222]) - colour) * light.clip(0, 1), colour * (1 + light.clip(-1, 0)))


def metal(colour):
    """A rounded rim that catches the light."""
    def paint(edge, depth, _):
        bulge = np.cos(depth * np.pi)                                # outwards at the outer side, inwards at the inner
        return _shade(rgb(colour), edge.facing * bulge * 0.62 + np.sin(depth * np.pi) * 0.22 - 0.08)
    return paint


def flat(colour):
    return lambda edge, depth, _: np.broadcast_to(np.array(rgb(colour), np.float32), depth.shape + (3,))


def wood(colour):
    """Boards whose grain runs along the edge and meets in mitred corners."""
    def paint(edge, depth, scale):
        h, w = edge.height, edge.width
        along = noise(h, w, (60 * scale, 1.6 * scale), 3) * 0.6 + noise(h, w, (25 * scale, 3.5 * scale), 4) * 0.4
        upright = noise(h, w, (1.6 * scale, 60 * scale), 5) * 0.6 + noise(h, w, (3.5 * scale, 25 * scale), 6) * 0.4
        grain = np.where(edge.sideways, upright, along)
        return _shade(rgb(colour), grain * 0.17 + edge.facing * (1 - depth) * 0.16 - 0.05 + np.sin(depth * np.pi) * 0.06)
    return paint


def paper(colour):
    """Parchment: mottled, darker towards the edge, calm enough to be stretched."""
    def paint(edge, depth, scale):
        h, w = edge.height, edge.width
        mottle = noise(h, w, 90 * scale, 7) * 0.035 + noise(h, w, 34 * scale, 8) * 0.018
        shade = -0.16 * np.exp(-edge.band_inside / (6 * scale)) - 0.06 * np.exp(-edge.band_inside / (28 * scale))
        warm = np.array([0.75, 1.0, 1.35], np.float32)              # shadows on parchment are brown, not grey
        return np.array(rgb(colour), np.float32) * (1 + (mottle + shade)[..., None] * warm)
    return paint


def boards(colour):
    """A calm wooden surface with level grain."""
    def paint(edge, depth, scale):
        h, w = edge.height, edge.width
        grain = noise(h, w, (150 * scale, 2.2 * scale), 9) * 0.5 + noise(h, w, (70 * scale, 6 * scale), 10) * 0.5
        rim = -0.25 * np.exp(-edge.band_inside / (7 * scale))
        return _shade(rgb(colour), grain * 0.085 + rim + 0.05 * (0.5 - edge.y / edge.height))
    return paint


def glossy(colour):
    """The body of a button: lighter above, a soft gleam in the upper half, a darker lip below."""
    def paint(edge, depth, scale):
        v = edge.y / edge.height
        light = 0.26 * (1 - v) - 0.24 * v
        light = light + 0.15 * (1 - v) / (1 + np.exp((v - 0.46) * 45))
        light = light + 0.22 * np.exp(-edge.band_inside / (1.3 * scale)) * np.maximum(edge.facing, 0)
        light = light - 0.30 * np.exp(-edge.band_inside / (2.6 * scale)) * np.maximum(-edge.facing, 0)
        return _shade(rgb(colour), light)
    return paint


def hollow(colour):
    """A recess: shadow below its upper edge, a little light at the lower one."""
    def paint(edge, depth, scale):
        shade = -0.5 * np.exp(-edge.band_inside / (4 * scale)) * np.maximum(edge.facing, 0.15)
        gleam = 0.10 * np.exp(-edge.band_inside / (2 * scale)) * np.maximum(-edge.facing, 0)
        return _shade(rgb(colour), shade + gleam)
    return paint


def bar(colour):
    """The liquid of a bar: a bright stripe in the upper third."""
    def paint(edge, depth, scale):
        v = edge.y / edge.height
        light = 0.42 * np.exp(-((v - 0.3) / 0.13) ** 2) + 0.12 * (1 - v) - 0.34 * np.maximum(v - 0.55, 0) / 0.45
        return _shade(rgb(colour), light)
    return paint


MATERIALS = {"metal": metal, "flat": flat, "wood": wood, "paper": paper, "boards": boards, "glossy": glossy, "hollow": hollow, "bar": bar}


def plate(size, radius, bands):
    """`bands` from the outside in: "material:colour/width", the last one without width fills the rest.

    A band "none/width" leaves the plate transparent there, "clear" keeps its middle open.
    """
    width, height = size
    scale = OVERSAMPLE
    edge = Edge(width * scale, height * scale, radius * scale)
    out = np.zeros((height * scale, width * scale, 4), np.float32)
    start = 0.0
    for band in bands.split(","):
        look, _, thickness = band.partition("/")
        thickness = float(thickness or 1e4) * scale
        material, _, colour = look.partition(":")
        edge.band_inside = edge.inside - start
        coverage = ((edge.inside - start) + 0.5).clip(0, 1)
        if material in ("none", "clear"):
            out *= (1 - coverage)[..., None]
        else:
            colour, _, opacity = colour.partition("@")
            depth = (edge.band_inside / min(thickness, min(edge.width, edge.height) / 2)).clip(0, 1)
            painted = MATERIALS[material](colour)(edge, depth, scale)
            alpha = float(opacity or 1) * 255
            out[..., :3] = out[..., :3] * (1 - coverage[..., None]) + painted * coverage[..., None]
            out[..., 3] = out[..., 3] * (1 - coverage) + alpha * coverage
            visible = coverage > 0
            first = out[..., 3] < 254
            out[..., :3] = np.where((visible & first)[..., None], painted, out[..., :3])
        start += thickness
    big = Image.fromarray(out.clip(0, 255).astype(np.uint8))
    return centred(reduce(big, scale))


def reduce(image, scale):
    """Makes an oversampled picture small without dark fringes."""
    a = np.asarray(image).astype(np.float32)
    h, w = a.shape[0] // scale, a.shape[1] // scale
    a = a[:h * scale, :w * scale]
    alpha = a[..., 3:]
    summed = np.concatenate([a[..., :3] * alpha, alpha], -1).reshape(h, scale, w, scale, 4).sum((1, 3))
    colour = summed[..., :3] / np.maximum(summed[..., 3:], 1)
    return Image.fromarray(np.concatenate([colour, summed[..., 3:] / scale ** 2], -1).clip(0, 255).round().astype(np.uint8))


def drawn_plate(argument, r="10", bands=""):
    """plate:WIDTHxHEIGHT r=RADIUS bands=material:colour/width,..."""
    width, height = map(int, argument.split("x"))
    return [plate((width, height), float(r), bands)]
