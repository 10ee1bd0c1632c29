"""A small renderer for what the packages lack: towers, turning weapons, walls, traps.

World: one unit is a cell's side; x runs to the lower right, y to the lower left, z up. The foot is the origin.
"""
import ctypes
import functools
import hashlib
import os
import pathlib
import subprocess

import numpy as np
from PIL import Image, ImageFilter

from .packages import CACHE
from .picture import Picture, rgb
from .plates import reduce

SCALE = 3                                                   # drawn three times as large, then reduced
CELL_X, CELL_Y, CELL_Z = 32.0, 16.0, 39.2                   # a cell of 64 x 32 px seen from 30 degrees above
zoom, shadows = 1.0, 1.0                                    # of the next drawings
TO_LIGHT = np.array([0.22, 0.62, 0.75]) / np.linalg.norm([0.22, 0.62, 0.75])
TO_EYE = np.array([0.6124, 0.6124, 0.5])


# ---- materials: colour at places (u, v) of a surface, measured in cells -------------------------------------------------

def _hash(a, b, seed=0):
    n = np.sin(a * 127.1 + b * 311.7 + seed * 74.7) * 43758.5453
    return n - np.floor(n)


def _grain(u, v, fineness=9.0):
    """Smooth noise from 0 to 1."""
    u, v = u * fineness, v * fineness
    iu, iv = np.floor(u), np.floor(v)
    fu, fv = u - iu, v - iv
    fu, fv = fu * fu * (3 - 2 * fu), fv * fv * (3 - 2 * fv)
    low = _hash(iu, iv) * (1 - fu) + _hash(iu + 1, iv) * fu
    high = _hash(iu, iv + 1) * (1 - fu) + _hash(iu + 1, iv + 1) * fu
    return low * (1 - fv) + high * fv


def _masonry(u, v, width, height, joint, spread):
    row = np.floor(v / height)
    u = u / width + (row % 2) * 0.5 + _hash(row, row) * 0.3
    column = np.floor(u)
    near_u, near_v = np.minimum(u - column, 1 - u + column) * width, np.minimum(v / height - row, 1 - v / height + row) * height
    edge = np.minimum(near_u, near_v) / joint
    block = 1 + (_hash(column, row) - 0.5) * spread
    return block * (0.62 + 0.38 * edge.clip(0, 1)) * (0.86 + 0.28 * _grain(u * width, v, 22))


def stone(u, v):
    return _masonry(u, v, 0.27, 0.15, 0.022, 0.34)


def blocks(u, v):
    return _masonry(u, v, 0.42, 0.24, 0.02, 0.16)


def planks(u, v):
    board = np.floor(u / 0.13)
    near = np.minimum(u / 0.13 - board, 1 - u / 0.13 + board)
    return (0.82 + 0.36 * _hash(board, 3)) * (0.5 + 0.5 * (near / 0.14).clip(0, 1)) * (0.84 + 0.32 * _grain(u * 6, v * 0.7, 10))


def logs(u, v):
    log = np.floor(u / 0.16)
    across = u / 0.16 - log
    return (0.85 + 0.3 * _hash(log, 5)) * (0.45 + 0.75 * np.sin(across * np.pi) ** 0.7) * (0.86 + 0.28 * _grain(u * 5, v, 8))


def tiles(u, v):
    row = np.floor(v / 0.11)
    across = u / 0.1 + (row % 2) * 0.5
    inside = np.abs(across - np.floor(across) - 0.5) * 2
    down = v / 0.11 - row
    return (0.86 + 0.28 * _hash(np.floor(across), row)) * (1.08 - 0.45 * inside ** 3) * (0.72 + 0.4 * down)


def smooth(u, v):
    return 0.95 + 0.1 * _grain(u, v, 7)


def thatch(u, v):
    return (0.78 + 0.44 * _grain(u * 7, v * 0.9, 9)) * (0.8 + 0.25 * (v / 0.2 - np.floor(v / 0.2)))


def timber(u, v):
    """Plaster between dark beams: the only texture with two colours."""
    a, b = u / 0.36, v / 0.42
    fu, fv = a - np.floor(a), b - np.floor(b)
    braced = _hash(np.floor(a), np.floor(b), 2) > 0.5
    slant = np.abs(fu - np.where(_hash(np.floor(a), np.floor(b), 4) > 0.5, fv, 1 - fv)) < 0.1
    beam = (fu < 0.15) | (fv < 0.14) | (braced & slant)
    plaster = (0.93 + 0.12 * _grain(u, v, 8))[:, None] * np.ones(3)
    wood = (0.75 + 0.4 * _grain(u * 2, v * 2, 12))[:, None] * np.array([0.42, 0.30, 0.21])
    return np.where(beam[:, None], wood, plaster)


def rock(u, v):
    return (0.62 + 0.5 * _grain(u, v, 5)) * (0.85 + 0.3 * _grain(u, v, 17))


def coins(u, v):
    """A heap of coins: bright discs, dark gaps."""
    a, b = u / 0.085, v / 0.05
    a = a + (np.floor(b) % 2) * 0.5
    fu, fv = a - np.floor(a) - 0.5, b - np.floor(b) - 0.5
    round_ = 1 - (fu ** 2 + fv ** 2) * 2.6
    return (0.8 + 0.45 * _hash(np.floor(a), np.floor(b))) * round_.clip(0.35, 1.1)


TEXTURES = {"thatch": thatch, "timber": timber, "rock": rock, "coins": coins, "stone": stone, "blocks": blocks, "planks": planks, "logs": logs, "tiles": tiles, "smooth": smooth,
            "metal": smooth, "glow": smooth}


def _rounder(sides, least):
    """What is drawn large needs more sides to look round; what has few is meant to have corners."""
    return sides * 2 if zoom >= 2.5 and sides >= least else sides


# ---- shapes ------------------------------------------------------------------------------------------------------------------

class Solid:
    """Collects faces; `material` is "texture:colour"."""

    def __init__(self):
        self.faces = []                                     # (corners 3 or 4 x 3, normals, uv, material)
        self.turns = [np.eye(4)]

    def turned(self, angle=0, at=(0, 0, 0), pitch=0, size=1.0):
        """With it, everything is sized, tipped up, turned around the upright axis (0 points along +x) and moved."""
        return _Turned(self, angle, at, pitch, size)

    def face(self, corners, uv, material, normals=None):
        corners = np.asarray(corners, float)
        if normals is None:
            normal = np.cross(corners[1] - corners[0], corners[2] - corners[0])
            normals = np.repeat((normal / max(np.linalg.norm(normal), 1e-9))[None], len(corners), 0)
        matrix = self.turns[-1]
        self.faces.append((corners @ matrix[:3, :3].T + matrix[:3, 3], np.asarray(normals, float) @ matrix[:3, :3].T,
                           np.asarray(uv, float), material))

    def box(self, x0, x1, y0, y1, z0, z1, material, top=None):
        for corners, (u, v) in (
                ([(x1, y0, z0), (x1, y1, z0), (x1, y1, z1), (x1, y0, z1)], (1, 2)),
                ([(x1, y1, z0), (x0, y1, z0), (x0, y1, z1), (x1, y1, z1)], (0, 2)),
                ([(x0, y1, z0), (x0, y0, z0), (x0, y0, z1), (x0, y1, z1)], (1, 2)),
                ([(x0, y0, z0), (x1, y0, z0), (x1, y0, z1), (x0, y0, z1)], (0, 2)),
                ([(x0, y0, z1), (x1, y0, z1), (x1, y1, z1), (x0, y1, z1)], (0, 1))):
            is_top = (u, v) == (0, 1)
            self.face(corners, [(c[u], c[v]) for c in corners], top or material if is_top else material)

    def block(self, half, z0, z1, material, top=None, half_y=None):
        self.box(-half, half, -(half_y or half), half_y or half, z0, z1, material, top)

    def tube(self, z0, z1, r0, r1, material, top=None, sides=24, bottom=None):
        """An upright cylinder or cone."""
        sides = _rounder(sides, 10)
        angles = np.linspace(0, 2 * np.pi, sides + 1)
        lean = (r0 - r1) / max(z1 - z0, 1e-6)
        for a, b in zip(angles[:-1], angles[1:]):
            ca, sa, cb, sb = np.cos(a), np.sin(a), np.cos(b), np.sin(b)
            normals = np.array([(ca, sa, lean), (cb, sb, lean), (cb, sb, lean), (ca, sa, lean)])
            normals /= np.linalg.norm(normals, axis=1)[:, None]
            r = max(r0, r1)
            self.face([(r0 * ca, r0 * sa, z0), (r0 * cb, r0 * sb, z0), (r1 * cb, r1 * sb, z1), (r1 * ca, r1 * sa, z1)],
                      [(a * r, z0), (b * r, z0), (b * r, z1), (a * r, z1)], material, normals)
            if r1 > 0.001:
                self.face([(0, 0, z1), (r1 * ca, r1 * sa, z1), (r1 * cb, r1 * sb, z1)],
                          [(0, 0), (r1 * ca, r1 * sa), (r1 * cb, r1 * sb)], top or material)
            if bottom:
                self.face([(0, 0, z0), (r0 * cb, r0 * sb, z0), (r0 * ca, r0 * sa, z0)], [(0, 0), (0, .1), (.1, .1)], bottom)

    def barrel(self, x0, x1, r0, r1, material, mouth=None, sides=14):
        """A cylinder lying along x."""
        sides = _rounder(sides, 7)
        angles = np.linspace(0, 2 * np.pi, sides + 1)
        for a, b in zip(angles[:-1], angles[1:]):
            ring = [(np.cos(t), np.sin(t)) for t in (a, b)]
            (ca, sa), (cb, sb) = ring
            self.face([(x0, r0 * ca, r0 * sa), (x1, r1 * ca, r1 * sa), (x1, r1 * cb, r1 * sb), (x0, r0 * cb, r0 * sb)],
                      [(x0, a * r0), (x1, a * r0), (x1, b * r0), (x0, b * r0)], material,
                      [(0, ca, sa), (0, ca, sa), (0, cb, sb), (0, cb, sb)])
            self.face([(x1, 0, 0), (x1, r1 * ca, r1 * sa), (x1, r1 * cb, r1 * sb)], [(0, 0)] * 3, mouth or material)
            self.face([(x0, 0, 0), (x0, r0 * cb, r0 * sb), (x0, r0 * ca, r0 * sa)], [(0, 0)] * 3, material)

    def ball(self, centre, radius, material, steps=12, flat=1.0):
        steps = _rounder(steps, 7)
        cx, cy, cz = centre
        rows = np.linspace(-np.pi / 2, np.pi / 2, steps // 2 + 1)
        around = np.linspace(0, 2 * np.pi, steps + 1)
        for low, high in zip(rows[:-1], rows[1:]):
            for a, b in zip(around[:-1], around[1:]):
                normals = [(np.cos(r) * np.cos(t), np.cos(r) * np.sin(t), np.sin(r)) for r, t in ((low, a), (low, b), (high, b), (high, a))]
                self.face([(cx + n[0] * radius, cy + n[1] * radius, cz + n[2] * radius * flat) for n in normals],
                          [(t * radius, r * radius) for r, t in ((low, a), (low, b), (high, b), (high, a))], material, normals)

    def roof(self, half, z0, z1, material, overhang=0.0):
        """A pyramid."""
        h = half + overhang
        corners = [(h, -h), (h, h), (-h, h), (-h, -h)]
        for (ax, ay), (bx, by) in zip(corners, corners[1:] + corners[:1]):
            self.face([(ax, ay, z0), (bx, by, z0), (0, 0, z1)], [(0, 0), (2 * h, 0), (h, np.hypot(h, z1 - z0))], material)

    def gable(self, half_x, half_y, z0, z1, material, wall, overhang=0.1):
        """A roof whose ridge runs along x, with its two pointed walls."""
        hx, hy, low = half_x + overhang, half_y + overhang, z0 - overhang * (z1 - z0) / half_y
        slope = np.hypot(hy, z1 - low)
        for side in (1, -1):
            corners = [(-hx, side * hy, low), (hx, side * hy, low), (hx, 0, z1), (-hx, 0, z1)]
            self.face(corners if side > 0 else corners[::-1], [(0, 0), (2 * hx, 0), (2 * hx, slope), (0, slope)][::side],
                      material, [(0, side * (z1 - low) / slope, hy / slope)] * 4)
            self.face([(-hx, side * hy, low - 0.05), (hx, side * hy, low - 0.05), (hx, side * hy, low), (-hx, side * hy, low)],
                      [(0, 0)] * 4, "smooth:#3a2616", [(0, side, 0)] * 4)
        for side in (1, -1):
            self.face([(side * half_x, -half_y, z0), (side * half_x, half_y, z0), (side * half_x, 0, z1 - 0.03)],
                      [(-half_y, z0), (half_y, z0), (0, z1)], wall, [(side, 0, 0)] * 3)
            for end in (1, -1):                              # the edge of the roof as a board
                self.face([(side * hx, end * hy, low - 0.05), (side * hx, 0, z1 - 0.05), (side * hx, 0, z1), (side * hx, end * hy, low)],
                          [(0, 0)] * 4, "smooth:#6b4a2c", [(side, 0, 0)] * 4)

    def hip(self, half_x, half_y, z0, z1, material, ridge=0.4, overhang=0.1):
        """A roof that slopes to all four sides; `ridge` is half the length of its top."""
        hx, hy = half_x + overhang, half_y + overhang
        a, b = (-ridge, 0, z1), (ridge, 0, z1)
        high = z1 - z0
        long, short = np.hypot(hy, high), np.hypot(hx - ridge, high)
        self.face([(-hx, hy, z0), (hx, hy, z0), b, a], [(0, 0), (2 * hx, 0), (hx + ridge, long), (hx - ridge, long)], material, [(0, high / long, hy / long)] * 4)
        self.face([(hx, -hy, z0), (-hx, -hy, z0), a, b], [(0, 0), (2 * hx, 0), (hx + ridge, long), (hx - ridge, long)], material, [(0, -high / long, hy / long)] * 4)
        self.face([(hx, hy, z0), (hx, -hy, z0), b], [(0, 0), (2 * hy, 0), (hy, short)], material, [(high / short, 0, (hx - ridge) / short)] * 3)
        self.face([(-hx, -hy, z0), (-hx, hy, z0), a], [(0, 0), (2 * hy, 0), (hy, short)], material, [(-high / short, 0, (hx - ridge) / short)] * 3)
        self.box(-hx, hx, -hy, hy, z0 - 0.05, z0 - 0.001, "smooth:#4a3220")

    def window(self, side, along, z, width=0.16, height=0.24, pane="glow:#ffca6a", frame="smooth:#4a3220"):
        """On the wall at distance `side`: positive faces x (lower right), negative faces y (lower left)."""
        d = abs(side)
        for grow, material, out in ((0.03, frame, 0.02), (0, pane, 0.03)):
            a, b, low, high = along - width / 2 - grow, along + width / 2 + grow, z - grow, z + height + grow
            if side > 0:
                self.box(d, d + out, a, b, low, high, material)
            else:
                self.box(a, b, d, d + out, low, high, material)

    def door(self, side, along, z, width=0.26, height=0.42, material="planks:#6b4426", frame="smooth:#3a2616"):
        self.window(side, along, z, width, height, material, frame)

    def chimney(self, x, y, z0, z1, material="stone:#8d857a", size=0.1):
        with self.turned(0, (x, y, 0)):
            self.block(size, z0, z1, material, "smooth:#1c1612")
            self.block(size + 0.025, z1 - 0.07, z1 - 0.01, material, "smooth:#1c1612")

    def stone(self, centre, size, material="rock:#8b8880", seed=1, flat=0.8):
        """A boulder with flat sides."""
        random = np.random.default_rng(seed)
        rows, around = np.linspace(-1.2, np.pi / 2, 5), np.linspace(0, 2 * np.pi, 8)
        radius = size * (0.78 + 0.4 * random.random((5, 8)))
        radius[:, -1] = radius[:, 0]
        radius[-1] = radius[-1, 0]
        points = np.array([[[centre[0] + r * np.cos(p) * np.cos(a), centre[1] + r * np.cos(p) * np.sin(a), centre[2] + r * np.sin(p) * flat]
                            for r, a in zip(line, around)] for line, p in zip(radius, rows)])
        for i in range(4):
            for j in range(7):
                corners = [points[i, j], points[i, j + 1], points[i + 1, j + 1], points[i + 1, j]]
                for three in ((0, 1, 2), (0, 2, 3)):
                    picked = [corners[k] for k in three]
                    if np.linalg.norm(np.cross(picked[1] - picked[0], picked[2] - picked[0])) > 1e-6:
                        self.face(picked, [(p[0] - p[1], p[2] + p[1] * 0.5) for p in picked], material)

    def keg(self, x, y, z, size=0.12, material="planks:#a5713f", lid=None):
        with self.turned(0, (x, y, z)):
            self.tube(0, size, size * 0.8, size, material, lid, 12)
            self.tube(size, size * 2, size, size * 0.8, material, lid or "planks:#b98a54", 12)
            for band in (0.35, 1.5):
                self.tube(size * band, size * (band + 0.18), size * 0.99, size * 0.99, "metal:#5a5f68", lid, 12)

    def crate(self, x, y, z, size=0.13, material="planks:#b08a58", turn=20):
        with self.turned(turn, (x, y, z)):
            self.block(size, 0, size * 1.7, material)
            for edge in (0, size * 1.5):
                self.block(size + 0.012, edge, edge + size * 0.22, "planks:#7d5a36")

    def flame(self, x, y, z, size, phase=0.0):
        """A few tongues that dance with the phase."""
        for i in range(5):
            a = i * 2.4 + 0.4
            r = 0 if i == 0 else size * 0.35
            high = size * (1.5 if i == 0 else 0.8) * (0.8 + 0.3 * np.sin(2 * np.pi * phase + i * 2.1))
            self.crystal((x + r * np.cos(a), y + r * np.sin(a), z + size * 0.2), size * 0.3, size * 0.2, high,
                         ("glow:#ffd24a", "glow:#ff8a1a", "glow:#ffa82a")[i % 3])

    def smoke(self, x, y, z, phase, size=0.1, colour="#c9c4bc", count=4):
        """Puffs that rise and fade with the phase; drawn as pale balls that grow smaller."""
        for i in range(count):
            t = (phase + i / count) % 1
            self.ball((x + 0.12 * t - 0.05 * np.sin(6 * t + i), y - 0.12 * t, z + t * size * 7), size * (0.5 + 0.7 * t) * (1 - t) ** 0.4,
                      f"glow:{colour}", 8)

    def crystal(self, centre, radius, low, high, material):
        cx, cy, cz = centre
        ring = [(cx + radius * np.cos(a), cy + radius * np.sin(a), cz) for a in np.linspace(0.3, 0.3 + 2 * np.pi, 7)]
        for a, b in zip(ring[:-1], ring[1:]):
            self.face([a, b, (cx, cy, cz + high)], [(0, 0), (.1, 0), (.05, .2)], material)
            self.face([b, a, (cx, cy, cz - low)], [(0, 0), (.1, 0), (.05, .2)], material)

    def merlons(self, half, z, height, material, count=3, thick=0.13):
        """Battlements along the four sides."""
        places = np.linspace(-half, half, 2 * count)
        for a, b in zip(places[::2], places[1::2]):
            for side in (-half, half - thick):
                self.box(a, b, side, side + thick, z, z + height, material)
                self.box(side, side + thick, a, b, z, z + height, material)

    def banner(self, x, y, z, colour, height=0.9, pole="smooth:#5a3a20", facing=0):
        """A pole with a cloth that is seen from the front."""
        with self.turned(0, (x, y, z)):
            self.tube(0, height, 0.025, 0.02, pole, sides=6)
            self.ball((0, 0, height), 0.045, "metal:#e8b33a", 6)
            top, low = height - 0.06, height - 0.42
            points = [(0, top), (0.2, top - 0.03), (0.4, top - 0.01)]
            for (a, za), (b, zb) in zip(points[:-1], points[1:]):
                wave = 0.25 if a else -0.1
                normal = np.array([0.6 + wave, 0.6 - wave, 0.3])
                self.face([(a * .72, -a * .72, za), (b * .72, -b * .72, zb), (b * .72, -b * .72, low + (zb - top)), (a * .72, -a * .72, low + (za - top))],
                          [(a, za), (b, zb), (b, low), (a, low)], f"smooth:{colour}", [normal / np.linalg.norm(normal)] * 4)


class _Turned:
    def __init__(self, solid, angle, at, pitch, size):
        a, p = np.radians(angle), np.radians(pitch)
        turn = np.array([[np.cos(a), -np.sin(a), 0], [np.sin(a), np.cos(a), 0], [0, 0, 1]])
        tip = np.array([[np.cos(p), 0, -np.sin(p)], [0, 1, 0], [np.sin(p), 0, np.cos(p)]])
        self.solid, self.matrix = solid, np.eye(4)
        self.matrix[:3, :3] = turn @ tip * size
        self.matrix[:3, 3] = at

    def __enter__(self):
        self.solid.turns.append(self.solid.turns[-1] @ self.matrix)

    def __exit__(self, *_):
        self.solid.turns.pop()


# ---- drawing -------------------------------------------------------------------------------------------------------------------

def _on_screen(points):
    points = np.asarray(points)
    return np.stack([(points[..., 0] - points[..., 1]) * CELL_X,
                     (points[..., 0] + points[..., 1]) * CELL_Y - points[..., 2] * CELL_Z], -1) * SCALE * zoom


def draw(solid, shadow=0.42):
    """The solid as a picture whose foot is the origin, with its shadow on the ground."""
    shadow *= shadows
    points = np.concatenate([face[0] for face in solid.faces])
    screen = _on_screen(points)
    fallen = _on_screen(_fallen(points)) if shadow else screen
    low = np.floor(np.minimum(screen.min(0), fallen.min(0)) / SCALE - 4) * SCALE
    high = np.ceil(np.maximum(screen.max(0), fallen.max(0)) / SCALE + 4) * SCALE
    width, height = (high - low).astype(int)
    layers = _rasterised(solid.faces, low, width, height)
    colour = _lit(layers)
    image = Image.fromarray(colour)
    if shadow:
        ground = _shadow(solid.faces, low, width, height, shadow)
        ground.alpha_composite(image)
        image = ground
    image = reduce(image, SCALE)
    return Picture(image, -low[0] / SCALE, -low[1] / SCALE)


def _fallen(points):
    return points - TO_LIGHT * (points[..., 2:] / TO_LIGHT[2])


@functools.lru_cache(None)
def _filler():
    """The inner loop in C: a hundred times as fast."""
    source = pathlib.Path(__file__).with_name("rasterise.c")
    library = CACHE / f"rasterise-{hashlib.sha1(source.read_bytes()).hexdigest()[:12]}.so"
    if not library.exists():
        CACHE.mkdir(parents=True, exist_ok=True)
        part = library.with_suffix(f".{os.getpid()}")
        subprocess.run(["cc", "-O3", "-shared", "-fPIC", "-o", part, source], check=True)
        part.rename(library)
    return ctypes.CDLL(str(library)).fill


def _pointer(array):
    return array.ctypes.data_as(ctypes.c_void_p) if array is not None else None


def _triangles(faces, low, move=None):
    """All faces in threes: places on the screen with their depth, values to interpolate, materials."""
    threes = [(face, three) for face in faces for three in (((0, 1, 2), (0, 2, 3)) if len(face[0]) == 4 else ((0, 1, 2),))]
    index = {}
    materials = np.array([index.setdefault(face[3], len(index)) for face, _ in threes], np.int32)
    corners, normals, uv = (np.array([face[part][list(three)] for face, three in threes]) for part in range(3))
    shown = move(corners) if move else corners
    places = np.concatenate([_on_screen(shown) - low, (shown @ TO_EYE)[..., None]], -1)
    data = np.concatenate([uv, normals, corners[..., 2:]], -1)
    return np.ascontiguousarray(places), np.ascontiguousarray(data), materials, list(index)


def _rasterised(faces, low, width, height):
    """For each pixel its depth, u, v, normal, height above the ground and material."""
    depth = np.full((height, width), -1e9)
    values = np.zeros((height, width, 7), np.float32)
    places, data, numbers, materials = _triangles(faces, low)
    _filler()(int(width), int(height), _pointer(depth), _pointer(values), None, len(places), _pointer(places), _pointer(data), _pointer(numbers))
    return depth, values, materials


def _lit(layers):
    depth, values, materials = layers
    seen = depth > -1e8
    out = np.zeros(depth.shape + (4,), np.uint8)
    u, v, *normal, above, material_of = values[seen].T
    normal = np.stack(normal, -1)
    normal /= np.maximum(np.sqrt((normal ** 2).sum(-1)), 1e-6)[:, None]
    direct = (normal @ TO_LIGHT).clip(0, 1)
    light = (0.46 + 0.72 * direct) * (0.78 + 0.22 * (above / 0.5).clip(0, 1)) * _crevices(depth, seen)[seen]   # the ground takes light away
    half = TO_LIGHT + TO_EYE
    gleam = (normal @ (half / np.linalg.norm(half))).clip(0, 1)
    colour = np.zeros((len(u), 3))
    for number, material in enumerate(materials):
        here = material_of == number
        colour[here] = _surface(material, u[here], v[here], normal[here], direct[here], light[here], gleam[here])
    out[seen, :3] = colour.clip(0, 255)
    out[seen, 3] = 255
    return out


def _surface(material, u, v, normal, direct, light, gleam):
    texture, _, name = material.partition(":")
    pattern = TEXTURES[texture](u, v)
    base = np.array(rgb(name), float) * (pattern if pattern.ndim == 2 else pattern[:, None])
    if texture == "glow":
        return base * (0.75 + 0.25 * direct[:, None]) + 72 * (normal @ TO_EYE).clip(0, 1)[:, None] ** 2
    lit = base * light[:, None]
    return lit * 0.92 + (150 * gleam ** 18 + 26 * gleam ** 3)[:, None] if texture == "metal" else lit


def _crevices(depth, seen):
    """Darker where something near stands in front of or beside a place."""
    shallow = np.where(seen, depth, np.median(depth[seen]) if seen.any() else 0)
    grey = Image.fromarray(shallow.astype(np.float32), "F")
    coarse = grey.resize((max(1, grey.width // 14), max(1, grey.height // 14)), Image.BOX)
    around = np.asarray(coarse.resize(grey.size, Image.BICUBIC))
    return 1 - ((around - shallow) * 1.7).clip(0, 0.42)


def _shadow(faces, low, width, height, strength):
    mask = np.zeros((height, width), np.uint8)
    places, data, numbers, _ = _triangles(faces, low, _fallen)
    _filler()(int(width), int(height), None, None, _pointer(mask), len(places), _pointer(places), _pointer(data), _pointer(numbers))
    shade = Image.new("RGBA", (width, height), (14, 16, 8, 0))
    shade.putalpha(Image.fromarray(mask).filter(ImageFilter.GaussianBlur(2 * SCALE)).point(lambda a: int(a * strength)))
    return shade
