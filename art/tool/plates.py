"""Frames, buttons and bars for windows: rounded plates built from bands that follow the edge."""
import numpy as np

from .picture import as_image, centred, reduced, rgb
from .textures import noise

FINE = 3                                        # a plate is drawn so many times as large, then reduced
LIGHT = np.array([-0.45, -0.9])                 # from the upper left


class Edge:
    """For each pixel of a rounded rectangle: where its next edge faces, and how far inside a band it lies."""

    def __init__(self, width, height, radius):
        self.width, self.height = width, height
        self.y, x = np.mgrid[0:height, 0:width].astype(np.float32) + 0.5
        from_middle_x, from_middle_y = x - width / 2, self.y - height / 2
        past_x = np.abs(from_middle_x) - (width / 2 - radius)           # above 0 beside the rounded corners
        past_y = np.abs(from_middle_y) - (height / 2 - radius)
        corner = np.hypot(np.maximum(past_x, 0), np.maximum(past_y, 0))
        self.from_edge = radius - corner - np.minimum(np.maximum(past_x, past_y), 0)
        out_x = np.where((past_x > 0) | (past_x > past_y), np.maximum(past_x, 0.01), 0) * np.sign(from_middle_x)
        out_y = np.where((past_y > 0) | (past_y >= past_x), np.maximum(past_y, 0.01), 0) * np.sign(from_middle_y)
        length = np.maximum(np.hypot(out_x, out_y), 1e-3)
        self.facing = (out_x * LIGHT[0] + out_y * LIGHT[1]) / length    # 1 towards the light, -1 away from it
        self.sideways = np.abs(out_x) > np.abs(out_y)

    def enter(self, start, thickness):
        """From now on it is about the band that starts so far inside."""
        self.inside = self.from_edge - start                            # in pixels
        self.depth = (self.inside / min(thickness, min(self.width, self.height) / 2)).clip(0, 1)

    def fading(self, pixels):
        """1 at the outer side of the band, less and less inwards."""
        return np.exp(-self.inside / (pixels * FINE))

    def noise(self, width, height, seed):
        return noise(self.height, self.width, (width * FINE, height * FINE), seed)


def _shade(colour, light):
    """A colour made lighter (light > 0) or darker; very light parts turn warm white."""
    light = np.asarray(light)[..., None]
    brighter = colour + (np.array([255, 247, 222]) - colour) * light.clip(0, 1)
    return np.where(light > 0, brighter, colour * (1 + light.clip(-1, 0)))


# ---- materials: the colours of the band that the edge is at ----------------------------------------------------------

def metal(colour, edge):
    """A rounded rim that catches the light."""
    bulge = np.cos(edge.depth * np.pi)                                  # outwards at first, then inwards
    return _shade(colour, edge.facing * bulge * 0.62 + np.sin(edge.depth * np.pi) * 0.22 - 0.08)


def flat(colour, edge):
    return np.broadcast_to(colour, edge.depth.shape + (3,))


def wood(colour, edge):
    """Boards whose grain runs along the edge and meets in mitred corners."""
    level = edge.noise(60, 1.6, 3) * 0.6 + edge.noise(25, 3.5, 4) * 0.4
    upright = edge.noise(1.6, 60, 5) * 0.6 + edge.noise(3.5, 25, 6) * 0.4
    grain = np.where(edge.sideways, upright, level)
    bulge = np.sin(edge.depth * np.pi)
    return _shade(colour, grain * 0.17 + edge.facing * (1 - edge.depth) * 0.16 - 0.05 + bulge * 0.06)


def paper(colour, edge):
    """Parchment: mottled, darker towards the edge, calm enough to be stretched."""
    mottle = edge.noise(90, 90, 7) * 0.035 + edge.noise(34, 34, 8) * 0.018
    shade = -0.16 * edge.fading(6) - 0.06 * edge.fading(28)
    warm = np.array([0.75, 1.0, 1.35], np.float32)                      # shadows on parchment are brown, not grey
    return colour * (1 + (mottle + shade)[..., None] * warm)


def boards(colour, edge):
    """A calm wooden surface with level grain."""
    grain = edge.noise(150, 2.2, 9) * 0.5 + edge.noise(70, 6, 10) * 0.5
    return _shade(colour, grain * 0.085 - 0.25 * edge.fading(7) + 0.05 * (0.5 - edge.y / edge.height))


def glossy(colour, edge):
    """The body of a button: lighter above, a soft gleam in the upper half, a darker lip below."""
    down = edge.y / edge.height
    light = 0.26 * (1 - down) - 0.24 * down
    light = light + 0.15 * (1 - down) / (1 + np.exp((down - 0.46) * 45))
    light = light + 0.22 * edge.fading(1.3) * np.maximum(edge.facing, 0)
    return _shade(colour, light - 0.30 * edge.fading(2.6) * np.maximum(-edge.facing, 0))


def hollow(colour, edge):
    """A recess: shadow below its upper edge, a little light at the lower one."""
    shade = -0.5 * edge.fading(4) * np.maximum(edge.facing, 0.15)
    return _shade(colour, shade + 0.10 * edge.fading(2) * np.maximum(-edge.facing, 0))


def bar(colour, edge):
    """The liquid of a bar: a bright stripe in the upper third."""
    down = edge.y / edge.height
    stripe = 0.42 * np.exp(-((down - 0.3) / 0.13) ** 2)
    return _shade(colour, stripe + 0.12 * (1 - down) - 0.34 * np.maximum(down - 0.55, 0) / 0.45)


MATERIALS = {"metal": metal, "flat": flat, "wood": wood, "paper": paper, "boards": boards, "glossy": glossy,
             "hollow": hollow, "bar": bar}


def plate(argument, r="10", bands=""):
    """plate:WIDTHxHEIGHT r=RADIUS bands=material:colour@opacity/width,... from the outside in.

    The last band, without a width, fills the rest. "none/width" leaves the plate transparent there, "clear" keeps its
    middle open.
    """
    width, height = (int(number) * FINE for number in argument.split("x"))
    edge = Edge(width, height, float(r) * FINE)
    pixels = np.zeros((height, width, 4), np.float32)
    start = 0.0
    for band in bands.split(","):
        look, _, thickness = band.partition("/")
        thickness = float(thickness or 1e4) * FINE
        edge.enter(start, thickness)
        _add_band(pixels, edge, look)
        start += thickness
    return [centred(reduced(as_image(pixels), FINE))]


def _add_band(pixels, edge, look):
    """Covers all that lies inside the band's outer line."""
    material, _, colour = look.partition(":")
    cover = (edge.inside + 0.5).clip(0, 1)
    if material in ("none", "clear"):
        pixels *= (1 - cover)[..., None]
        return
    colour, _, opacity = colour.partition("@")
    painted = MATERIALS[material](np.array(rgb(colour), np.float32), edge)
    pixels[..., :3] = pixels[..., :3] * (1 - cover[..., None]) + painted * cover[..., None]
    pixels[..., 3] = pixels[..., 3] * (1 - cover) + float(opacity or 1) * 255 * cover
    first = (cover > 0) & (pixels[..., 3] < 254)                        # nothing below shines through a soft edge
    pixels[..., :3] = np.where(first[..., None], painted, pixels[..., :3])
