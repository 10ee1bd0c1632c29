"""Shapes that the models are built of; camera.py draws them.

World: one unit is a cell's side; x runs to the lower right, y to the lower left, z up. The foot is the origin.
"""
import numpy as np

from . import camera


def _rounder(sides, least):
    """What is drawn large needs more sides to look round; what has few is meant to have corners."""
    return sides * 2 if camera.zoom >= 2.5 and sides >= least else sides


def _ring(sides):
    """Angles all around, with their cosines and sines."""
    angles = np.linspace(0, 2 * np.pi, sides + 1)
    return angles, np.cos(angles), np.sin(angles)


def _points(*parts):
    """x, y and z, or u and v, as numbers or arrays, joined to an array of points."""
    return np.stack(np.broadcast_arrays(*parts), -1)


def _in_threes(net):
    """The corners of the two triangles of each mesh in a net of rows and columns."""
    a, b, c, d = net[:-1, :-1], net[:-1, 1:], net[1:, 1:], net[1:, :-1]
    return np.stack([a, b, c, a, c, d], 2).reshape(-1, 3, net.shape[-1])


class Solid:
    """Collects faces; `material` is "texture:colour"."""

    def __init__(self):
        self.pieces = []                                    # (corners, normals, uv) of triangles, and their material
        self.turns = [np.eye(4)]

    def turned(self, angle=0, at=(0, 0, 0), pitch=0, size=1.0, wide=1.0):
        """With it, everything is sized, tipped up, turned around the upright axis (0 points along +x) and moved.
        `wide` sizes it without changing its height."""
        return _Turned(self, angle, at, pitch, size * np.array([wide, wide, 1]))

    def triangles(self):
        """Corners, normals and uv of all, the number of each one's material, and the materials."""
        materials = {}
        numbers = [materials.setdefault(piece[3], len(materials)) for piece in self.pieces]
        numbers = np.repeat(np.int32(numbers), [len(piece[0]) for piece in self.pieces])
        return *(np.concatenate([piece[part] for piece in self.pieces]) for part in range(3)), numbers, list(materials)

    def _add(self, corners, normals, uv, material):
        matrix = self.turns[-1]
        self.pieces.append((corners @ matrix[:3, :3].T + matrix[:3, 3], normals @ matrix[:3, :3].T, uv, material))

    def _net(self, corners, normals, uv, material):
        """A surface through rows and columns of points."""
        whole = _in_threes(np.concatenate([corners, np.broadcast_to(normals, corners.shape), uv], -1))
        self._add(whole[..., :3], whole[..., 3:6], whole[..., 6:], material)

    def face(self, corners, uv, material, normals=None):
        """Three or four corners."""
        corners = np.asarray(corners, float)
        if normals is None:
            (ax, ay, az), (bx, by, bz) = (corners[1:3] - corners[0]).tolist()
            normal = np.array([ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx])
            normals = [normal / max(np.sqrt(normal @ normal), 1e-9)] * len(corners)
        threes = np.array([(0, 1, 2), (0, 2, 3)][:len(corners) - 2])
        self._add(corners[threes], np.asarray(normals, float)[threes], np.asarray(uv, float)[threes], material)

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
        angles, cos, sin = _ring(_rounder(sides, 10))
        r, z = np.array([[r0], [r1]], float), np.array([[z0], [z1]], float)
        lean = (r0 - r1) / max(z1 - z0, 1e-6)
        self._net(_points(r * cos, r * sin, z), _points(cos, sin, lean), _points(angles * max(r0, r1), z), material)
        for radius, height, up, lid in ((r1, z1, 1, top or material), (r0, z0, -1, bottom)):
            if radius > 0.001 and lid:
                disc = _points(np.outer([0, radius], cos), np.outer([0, radius], sin), height)
                self._net(disc, (0, 0, up), disc[..., :2], lid)

    def barrel(self, x0, x1, r0, r1, material, mouth=None, sides=14):
        """A cylinder lying along x."""
        angles, cos, sin = _ring(_rounder(sides, 7))
        r, x = np.array([[r0], [r1]], float), np.array([[x0], [x1]], float)
        self._net(_points(x, r * cos, r * sin), _points(0, cos, sin), _points(x, angles * r0), material)
        for radius, end, out, lid in ((r1, x1, 1, mouth or material), (r0, x0, -1, material)):
            disc = _points(end, np.outer([0, radius], cos), np.outer([0, radius], sin))
            self._net(disc, (out, 0, 0), disc[..., 1:], lid)

    def ball(self, centre, radius, material, steps=12, flat=1.0):
        steps = _rounder(steps, 7)
        angles, cos, sin = _ring(steps)
        rows = np.linspace(-np.pi / 2, np.pi / 2, steps // 2 + 1)[:, None]
        normals = _points(np.cos(rows) * cos, np.cos(rows) * sin, np.sin(rows))
        self._net(centre + normals * (radius, radius, radius * flat), normals, _points(angles * radius, rows * radius), material)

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
        rows = rows[:, None]
        corners = _in_threes(centre + radius[..., None] * _points(np.cos(rows) * np.cos(around), np.cos(rows) * np.sin(around), np.sin(rows) * flat))
        normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        x, y, z = corners.transpose(2, 0, 1)
        self._add(corners, np.repeat(normals[:, None], 3, 1), _points(x - y, z + y * 0.5), material)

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
