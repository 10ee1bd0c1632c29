"""What effects are painted on: soft dots and lines of light and smoke, y up."""
import math

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from .picture import Picture, rgb


class Canvas:
    """The origin is the middle, or lies lower or higher where `foot` says so (share of the height from above)."""

    def __init__(self, width, height, foot=0.5):
        self.width, self.height = int(width), int(height)
        self.x0, self.y0 = self.width / 2, self.height * foot
        self.colour = np.zeros((self.height, self.width, 3), np.float32)      # premultiplied
        self.alpha = np.zeros((self.height, self.width), np.float32)

    def lay(self, colour, cover, place=...):
        """Lays a colour over a part of the canvas; `cover` is its opacity at each pixel."""
        fresh = np.array(rgb(colour), np.float32) * cover[..., None]
        self.colour[place] = self.colour[place] * (1 - cover[..., None]) + fresh
        self.alpha[place] = self.alpha[place] * (1 - cover) + cover

    def dot(self, x, y, radius, colour, opacity=1.0, soft=1.0, flat=1.0):
        """A round spot; soft 0 has a sharp edge, 1 fades from its middle."""
        if radius <= 0.3 or opacity <= 0:
            return
        middle_x, middle_y = self.x0 + x, self.y0 - y
        left, right = max(0, int(middle_x - radius - 1)), min(self.width, int(middle_x + radius + 2))
        top, bottom = max(0, int(middle_y - radius * flat - 1)), min(self.height, int(middle_y + radius * flat + 2))
        if right <= left or bottom <= top:
            return
        row, column = np.mgrid[top:bottom, left:right] + 0.5
        distance = np.hypot(column - middle_x, (row - middle_y) / flat) / radius
        cover = ((1 - distance) / max(soft, 1.5 / radius)).clip(0, 1)
        cover = cover * cover * (3 - 2 * cover) * min(1, opacity)
        self.lay(colour, cover.astype(np.float32), (slice(top, bottom), slice(left, right)))

    def fire(self, x, y, radius, heat, opacity=1.0, colours=("#5a2410", "#e8501a", "#ffb02a", "#fff4c0")):
        """A spot that is the brighter the hotter: heat from 0 to 1."""
        for i, colour in enumerate(colours):
            part = heat * len(colours) - i
            if part > 0:
                self.dot(x, y, radius * (1 - 0.2 * i), colour, opacity * min(1, part), 0.8)

    def lines(self, strokes, blur=0.0):
        """strokes: (points, width, colour, opacity); without a width the points are the corners of a filled shape."""
        layer = Image.new("RGBA", (self.width * 2, self.height * 2))
        pen = ImageDraw.Draw(layer)
        for points, width, colour, opacity in strokes:
            places = [((self.x0 + x) * 2, (self.y0 - y) * 2) for x, y in points]
            fill = rgb(colour) + (int(255 * min(1, max(0, opacity))),)
            if width:
                pen.line(places, fill=fill, width=max(1, round(width * 2)), joint="curve")
            else:
                pen.polygon(places, fill=fill)
        if blur:
            layer = layer.filter(ImageFilter.GaussianBlur(blur * 2))
        drawn = np.asarray(layer.resize((self.width, self.height), Image.BOX)).astype(np.float32)
        cover = drawn[..., 3] / 255
        self.colour = self.colour * (1 - cover[..., None]) + drawn[..., :3] * cover[..., None]
        self.alpha = self.alpha * (1 - cover) + cover

    def picture(self):
        colour = self.colour / np.maximum(self.alpha, 1e-3)[..., None]
        pixels = np.concatenate([colour, self.alpha[..., None] * 255], -1).clip(0, 255).astype(np.uint8)
        return Picture(Image.fromarray(pixels), self.x0, self.y0)


def scattered(count, seed):
    """For each of `count` things its number, a direction that no other has, and two random numbers from 0 to 1."""
    random = np.random.default_rng(seed)
    return [(i, i * 2.39996, random.random(), random.random()) for i in range(count)]


def away(distance, angle, flat=1.0):
    """The place that lies so far from the origin; `flat` 0.5 is a circle on the ground."""
    return distance * math.cos(angle), distance * math.sin(angle) * flat


def circle(radius, flat=1.0, corners=48):
    return [away(radius, angle, flat) for angle in np.linspace(0, 2 * math.pi, corners + 1)]


def cross(x, y, reach, width, colour):
    """Two strokes of a twinkling star."""
    return [(((x - reach, y), (x + reach, y)), width, colour, 1), (((x, y - reach), (x, y + reach)), width, colour, 1)]


def star(x, y, size, turn):
    """The ten corners of a star."""
    corners = []
    for i in range(10):
        across, up = away(size * (0.48 if i % 2 else 1), turn + i * math.pi / 5)
        corners.append((x + across, y + up))
    return corners


def stroke(size, points, width, colour):
    """A line whose points and width are shares of `size`."""
    return [(size * x, size * y) for x, y in points], size * width, colour, 1
