"""Draws a solid as the map shows it: from 30 degrees above, in warm sun and cool shade, with an ink line."""
import ctypes
import functools
import hashlib
import os
import pathlib
import subprocess

import numpy as np
from PIL import Image, ImageFilter

from .cache import CACHE
from .picture import Picture, rgb
from .textures import TEXTURES

CELL_X, CELL_Y, CELL_Z = 32.0, 16.0, 39.2                   # a cell of 64 x 32 px
TO_LIGHT = np.array([0.22, 0.62, 0.75]) / np.linalg.norm([0.22, 0.62, 0.75])
TO_EYE = np.array([0.6124, 0.6124, 0.5])
SUN, SKY = np.float32([1, 0.92, 0.74]), np.float32([0.50, 0.52, 0.66])
INK = (44, 26, 14)
FAR = -1e9                                                  # the depth of a pixel that shows nothing

zoom, shadows = 1.0, 1.0                                    # of the next drawings


def _fineness():
    """A picture is drawn this many times as large, then reduced."""
    return 3 if zoom < 1.25 else 2


def _on_screen(points):
    return np.stack([(points[..., 0] - points[..., 1]) * CELL_X,
                     (points[..., 0] + points[..., 1]) * CELL_Y - points[..., 2] * CELL_Z], -1) * _fineness() * zoom


def _fallen(points):
    return points - TO_LIGHT * (points[..., 2:] / TO_LIGHT[2])


def draw(solid, shadow=0.42):
    """The solid as a picture whose foot is the origin, with its shadow on the ground."""
    shadow *= shadows
    fine = _fineness()
    corners, normals, uv, numbers, materials = solid.triangles()
    reach = _on_screen(np.concatenate([corners, _fallen(corners)]) if shadow else corners).reshape(-1, 2)
    low, high = np.floor(reach.min(0) / fine - 5) * fine, np.ceil(reach.max(0) / fine + 5) * fine
    width, height = (int(n) for n in high - low)
    depth = np.full((height, width), FAR)
    values = np.zeros((height, width, 7), np.float32)       # u, v, normal, height above the ground, material
    data = np.concatenate([uv, normals, corners[..., 2:]], -1)
    _fill(corners, low, depth.shape, depth=depth, values=values, data=data, numbers=numbers)
    image = _inked(_lit(depth, values, materials)).convert("RGBa").reduce(fine).convert("RGBA")
    if shadow:
        image = Image.alpha_composite(_shadow(corners, low, depth.shape, shadow), image)
    return Picture(image, -low[0] / fine, -low[1] / fine)


@functools.lru_cache(None)
def _filler():
    """The inner loop in C: a hundred times as fast."""
    source = pathlib.Path(__file__).with_name("rasterise.c")
    library = CACHE / f"rasterise-{hashlib.sha1(source.read_bytes()).hexdigest()[:12]}.so"
    if not library.exists():
        CACHE.mkdir(parents=True, exist_ok=True)
        part = library.with_suffix(f".{os.getpid()}")
        subprocess.run(["clang-19", "-O3", "-shared", "-fPIC", "-o", part, source], check=True)
        part.rename(library)
    return ctypes.CDLL(str(library)).fill


def _fill(corners, low, shape, depth=None, values=None, mask=None, data=None, numbers=None):
    places = np.concatenate([_on_screen(corners) - low, (corners @ TO_EYE)[..., None]], -1)
    pointers = [None if array is None else array.ctypes.data_as(ctypes.c_void_p)
                for array in (depth, values, mask, places, data, numbers)]
    _filler()(shape[1], shape[0], *pointers[:3], len(places), *pointers[3:])


def _lit(depth, values, materials):
    seen = depth > FAR
    u, v, *normal, above, material_of = values[seen].T
    normal = np.stack(normal, -1)
    normal /= np.maximum(np.sqrt((normal ** 2).sum(-1)), 1e-6)[:, None]
    direct = (normal @ TO_LIGHT.astype(np.float32)).clip(0, 1)
    near_ground = 0.82 + 0.18 * (above / 0.45).clip(0, 1)
    light = (SKY * 1.06 + 0.76 * SUN * direct[:, None]) * (near_ground * _relief(depth, seen))[:, None]
    colour = np.zeros((len(u), 3), np.float32)
    for number, material in enumerate(materials):
        here = np.flatnonzero(material_of == number)
        colour[here] = _surface(material, u[here], v[here], normal[here], direct[here], light[here])
    grey = colour.mean(1, keepdims=True)
    out = np.zeros(depth.shape + (4,), np.uint8)
    out[seen] = np.concatenate([(grey + (colour - grey) * 1.1).clip(0, 255), np.full_like(grey, 255)], 1)
    return out


def _surface(material, u, v, normal, direct, light):
    texture, _, name = material.partition(":")
    pattern = TEXTURES[texture](u, v)
    base = np.float32(rgb(name)) * (pattern if pattern.ndim == 2 else pattern[:, None])
    if texture == "glow":
        return base * (0.75 + 0.25 * direct[:, None]) + 72 * (normal @ TO_EYE).clip(0, 1)[:, None] ** 2
    if texture != "metal":
        return base * light
    half = TO_LIGHT + TO_EYE
    gleam = (normal @ (half / np.linalg.norm(half))).clip(0, 1)
    return base * light * 0.92 + (150 * gleam ** 18 + 26 * gleam ** 3)[:, None]


def _relief(depth, seen):
    """For each pixel seen: darker where something stands before it, with a line at that edge; lighter along creases."""
    unit = _fineness() * zoom                               # pixels for one of the map
    level = np.where(seen, depth, np.median(depth[seen])).astype(np.float32)
    coarse = Image.fromarray(level, "F").reduce(max(1, round(5 * unit)))
    around = np.asarray(coarse.resize(level.shape[::-1], Image.BICUBIC))
    hollow = ((around - level)[seen] * 1.6).clip(0, 0.36)
    step = max(1, round(min(0.7 * unit, 1.3 * _fineness())))
    rows, columns = np.nonzero(seen)
    here = depth[seen]
    steps = (step, 0), (-step, 0), (0, step), (0, -step)
    near = np.stack([depth[rows + down, columns + right] for down, right in steps]) - here
    behind_edge = ((near.max(0) - 0.14) / 0.12).clip(0, 1)
    bend = -near.sum(0) * 45 * unit / step                   # above 0 on a ridge
    crease = np.where(np.abs(near).max(0) < 0.1, (bend - 0.5).clip(0, 1), 0)
    return ((1 - hollow) * (1 - 0.55 * behind_edge) * (1 + 0.2 * crease)).astype(np.float32)


def _inked(pixels):
    """With a dark line around it."""
    seen = pixels[..., 3] > 0
    wide = seen.copy()
    for turn in range(round(min(1.1 * zoom, 1.6) * _fineness())):
        before = wide.copy()
        wide[1:] |= before[:-1]
        wide[:-1] |= before[1:]
        if turn % 2:                                        # every second turn takes the corners too, to round the line
            before = wide.copy()
        wide[:, 1:] |= before[:, :-1]
        wide[:, :-1] |= before[:, 1:]
    pixels[wide & ~seen] = INK + (225,)
    return Image.fromarray(pixels)


def _shadow(corners, low, shape, strength):
    mask = np.zeros(shape, np.uint8)
    _fill(_fallen(corners), low, shape, mask=mask)
    soft = Image.fromarray(mask).reduce(_fineness()).filter(ImageFilter.GaussianBlur(2))
    shade = Image.new("RGBA", soft.size, (14, 18, 26, 0))
    shade.putalpha(soft.point(lambda alpha: int(alpha * strength)))
    return shade
