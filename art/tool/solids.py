"""Shapes that the models are built of; camera.py draws them.

World: one unit is a cell's side; x runs to the lower right, y to the lower left, z up. The foot is the origin.
"""
import contextlib

import numpy as np

from . import camera


def _rounder(sides, least):
    """What is drawn large needs more sides to look round; what has few is meant to have corners."""
    return sides * 2 if camera.zoom >= 2.5 and sides >= least else sides


def _ring(sides):
    """Angles all around, with their cosines and sines."""
    angles = np.linspace(0, 2 * np.pi, sides + 1)
    return angles, np.cos(angles), np.sin(angles)


def spot(radius, angle):
    """x and y of a place around the middle, the angle in radians."""
    return radius * np.cos(angle), radius * np.sin(angle)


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

    @contextlib.contextmanager
    def turned(self, angle=0, at=(0, 0, 0), pitch=0, size=1.0, wide=1.0):
        """With it, everything is sized, tipped up, turned around the upright axis (0 points along +x) and moved.
        `wide` sizes it without changing its height."""
        angle, pitch = np.radians(angle), np.radians(pitch)
        turn = np.array([[np.cos(angle), -np.sin(angle), 0], [np.sin(angle), np.cos(angle), 0], [0, 0, 1]])
        tip = np.array([[np.cos(pitch), 0, -np.sin(pitch)], [0, 1, 0], [np.sin(pitch), 0, np.cos(pitch)]])
        matrix = np.eye(4)
        matrix[:3, :3] = turn @ tip * (size * np.array([wide, wide, 1]))
        matrix[:3, 3] = at
        self.turns.append(self.turns[-1] @ matrix)
        yield
        self.turns.pop()

    @contextlib.contextmanager
    def towards(self, start, end):
        """With it, the start is the origin and +x points to the end; gives how far away that is."""
        x, y, z = np.subtract(end, start)
        length = np.linalg.norm((x, y, z))
        with self.turned(np.degrees(np.arctan2(y, x)), start, np.degrees(np.arcsin(z / length))):
            yield length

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
        foot = [(x1, y0), (x1, y1), (x0, y1), (x0, y0)]
        for along, start, end in zip((1, 0, 1, 0), foot, foot[1:] + foot[:1]):
            corners = [(*start, z0), (*end, z0), (*end, z1), (*start, z1)]
            self.face(corners, [(corner[along], corner[2]) for corner in corners], material)
        corners = [(x0, y0), (x1, y0), (x1, y1), (x0, y1)]
        self.face([(*corner, z1) for corner in corners], corners, top or material)

    def block(self, half, z0, z1, material, top=None):
        """A box in the middle."""
        self.box(-half, half, -half, half, z0, z1, material, top)

    def tube(self, z0, z1, r0, r1, material, top=None, sides=24):
        """An upright cylinder or cone."""
        angles, cos, sin = _ring(_rounder(sides, 10))
        radius, z = np.array([[r0], [r1]], float), np.array([[z0], [z1]], float)
        lean = (r0 - r1) / max(z1 - z0, 1e-6)
        uv = _points(angles * max(r0, r1), z)
        self._net(_points(radius * cos, radius * sin, z), _points(cos, sin, lean), uv, material)
        if r1 > 0.001:
            disc = _points(np.outer([0, r1], cos), np.outer([0, r1], sin), z1)
            self._net(disc, (0, 0, 1), disc[..., :2], top or material)

    def barrel(self, x0, x1, r0, r1, material, mouth=None, sides=14):
        """A cylinder lying along x."""
        angles, cos, sin = _ring(_rounder(sides, 7))
        radius, x = np.array([[r0], [r1]], float), np.array([[x0], [x1]], float)
        self._net(_points(x, radius * cos, radius * sin), _points(0, cos, sin), _points(x, angles * r0), material)
        for radius, end, out, lid in ((r1, x1, 1, mouth or material), (r0, x0, -1, material)):
            disc = _points(end, np.outer([0, radius], cos), np.outer([0, radius], sin))
            self._net(disc, (out, 0, 0), disc[..., 1:], lid)

    def ball(self, centre, radius, material, steps=12, flat=1.0):
        steps = _rounder(steps, 7)
        angles, cos, sin = _ring(steps)
        rows = np.linspace(-np.pi / 2, np.pi / 2, steps // 2 + 1)[:, None]
        normals = _points(np.cos(rows) * cos, np.cos(rows) * sin, np.sin(rows))
        corners = centre + normals * (radius, radius, radius * flat)
        self._net(corners, normals, _points(angles * radius, rows * radius), material)

    def roof(self, half, z0, z1, material, overhang=0.0):
        """A pyramid."""
        half = half + overhang
        corners = [(half, -half), (half, half), (-half, half), (-half, -half)]
        uv = [(0, 0), (2 * half, 0), (half, np.hypot(half, z1 - z0))]
        for start, end in zip(corners, corners[1:] + corners[:1]):
            self.face([(*start, z0), (*end, z0), (0, 0, z1)], uv, material)

    def gable(self, half_x, half_y, z0, z1, material, wall, overhang=0.1):
        """A roof whose ridge runs along x, with its two pointed walls."""
        out_x, out_y, low = half_x + overhang, half_y + overhang, z0 - overhang * (z1 - z0) / half_y
        slope = np.hypot(out_y, z1 - low)
        uv = [(0, 0), (2 * out_x, 0), (2 * out_x, slope), (0, slope)]
        for side in (1, -1):
            eaves = [(-out_x, side * out_y, low), (out_x, side * out_y, low)]
            corners = eaves + [(out_x, 0, z1), (-out_x, 0, z1)]
            self.face(corners[::side], uv[::side], material, [(0, side * (z1 - low) / slope, out_y / slope)] * 4)
            self._board(*eaves, "smooth:#3a2616", (0, side, 0))
        for side in (1, -1):
            self.face([(side * half_x, -half_y, z0), (side * half_x, half_y, z0), (side * half_x, 0, z1 - 0.03)],
                      [(-half_y, z0), (half_y, z0), (0, z1)], wall, [(side, 0, 0)] * 3)
            for end in (1, -1):
                self._board((side * out_x, end * out_y, low), (side * out_x, 0, z1), "smooth:#6b4a2c", (side, 0, 0))

    def _board(self, start, end, material, normal):
        """Along the edge of a roof."""
        (x0, y0, z0), (x1, y1, z1) = start, end
        self.face([(x0, y0, z0 - 0.05), (x1, y1, z1 - 0.05), end, start], [(0, 0)] * 4, material, [normal] * 4)

    def hip(self, half_x, half_y, z0, z1, material, ridge=0.4, overhang=0.1):
        """A roof that slopes to all four sides; `ridge` is half the length of its top."""
        out_x, out_y, high = half_x + overhang, half_y + overhang, z1 - z0
        long, short = np.hypot(out_y, high), np.hypot(out_x - ridge, high)
        long_uv = [(0, 0), (2 * out_x, 0), (out_x + ridge, long), (out_x - ridge, long)]
        short_uv = [(0, 0), (2 * out_y, 0), (out_y, short)]
        for side in (1, -1):
            x, y, top = side * out_x, side * out_y, side * ridge
            self.face([(-x, y, z0), (x, y, z0), (top, 0, z1), (-top, 0, z1)], long_uv, material,
                      [(0, side * high / long, out_y / long)] * 4)
            self.face([(x, y, z0), (x, -y, z0), (top, 0, z1)], short_uv, material,
                      [(side * high / short, 0, (out_x - ridge) / short)] * 3)
        self.box(-out_x, out_x, -out_y, out_y, z0 - 0.05, z0 - 0.001, "smooth:#4a3220")

    def window(self, side, along, z, width=0.16, height=0.24, pane="glow:#ffca6a", frame="smooth:#4a3220"):
        """On the wall at distance `side`: positive faces x (lower right), negative faces y (lower left)."""
        out_of_middle = abs(side)
        for grow, material, out in ((0.03, frame, 0.02), (0, pane, 0.03)):
            start, end, low, high = along - width / 2 - grow, along + width / 2 + grow, z - grow, z + height + grow
            if side > 0:
                self.box(out_of_middle, out_of_middle + out, start, end, low, high, material)
            else:
                self.box(start, end, out_of_middle, out_of_middle + out, low, high, material)

    def door(self, side, along, z, width=0.26, height=0.42, material="planks:#6b4426", frame="smooth:#3a2616"):
        self.window(side, along, z, width, height, material, frame)

    def chimney(self, x, y, z0, z1, material="stone:#8d857a", size=0.1):
        with self.turned(0, (x, y, 0)):
            self.block(size, z0, z1, material, "smooth:#1c1612")
            self.block(size + 0.025, z1 - 0.07, z1 - 0.01, material, "smooth:#1c1612")

    def stone(self, centre, size, material="rock:#8b8880", seed=1, flat=0.8):
        """A boulder with flat sides."""
        radius = size * (0.78 + 0.4 * np.random.default_rng(seed).random((5, 8)))
        radius[:, -1] = radius[:, 0]
        radius[-1] = radius[-1, 0]
        up, (_, cos, sin) = np.linspace(-1.2, np.pi / 2, 5)[:, None], _ring(7)
        net = _points(np.cos(up) * cos, np.cos(up) * sin, np.sin(up) * flat)
        corners = _in_threes(centre + radius[..., None] * net)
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
            dx, dy = spot(0 if i == 0 else size * 0.35, i * 2.4 + 0.4)
            high = size * (1.5 if i == 0 else 0.8) * (0.8 + 0.3 * np.sin(2 * np.pi * phase + i * 2.1))
            self.crystal((x + dx, y + dy, z + size * 0.2), size * 0.3, size * 0.2, high,
                         ("glow:#ffd24a", "glow:#ff8a1a", "glow:#ffa82a")[i % 3])

    def smoke(self, x, y, z, phase, size=0.1, colour="#c9c4bc"):
        """Puffs that rise and fade with the phase; drawn as pale balls that grow smaller."""
        for i in range(4):
            age = (phase + i / 4) % 1
            place = x + 0.12 * age - 0.05 * np.sin(6 * age + i), y - 0.12 * age, z + age * size * 7
            self.ball(place, size * (0.5 + 0.7 * age) * (1 - age) ** 0.4, f"glow:{colour}", 8)

    def crystal(self, centre, radius, low, high, material):
        x, y, z = centre
        ring = [(x + radius * np.cos(angle), y + radius * np.sin(angle), z)
                for angle in np.linspace(0.3, 0.3 + 2 * np.pi, 7)]
        for start, end in zip(ring[:-1], ring[1:]):
            self.face([start, end, (x, y, z + high)], [(0, 0), (.1, 0), (.05, .2)], material)
            self.face([end, start, (x, y, z - low)], [(0, 0), (.1, 0), (.05, .2)], material)

    def merlons(self, half, z, height, material, count=3, thick=0.13):
        """Battlements along the four sides."""
        places = np.linspace(-half, half, 2 * count)
        for start, end in zip(places[::2], places[1::2]):
            for side in (-half, half - thick):
                self.box(start, end, side, side + thick, z, z + height, material)
                self.box(side, side + thick, start, end, z, z + height, material)

    def banner(self, x, y, z, colour, height=0.9):
        """A pole with a cloth that is seen from the front."""
        with self.turned(0, (x, y, z)):
            self.tube(0, height, 0.025, 0.02, "smooth:#5a3a20", sides=6)
            self.ball((0, 0, height), 0.045, "metal:#e8b33a", 6)
            top, low = height - 0.06, height - 0.42
            for start, sag, end, end_sag, wave in ((0, 0, 0.2, 0.03, -0.1), (0.2, 0.03, 0.4, 0.01, 0.25)):   # two folds
                corners = [(start, top - sag), (end, top - end_sag), (end, low - end_sag), (start, low - sag)]
                normal = np.array([0.6 + wave, 0.6 - wave, 0.3])
                self.face([(along * .72, -along * .72, up) for along, up in corners],
                          [(start, top - sag), (end, top - end_sag), (end, low), (start, low)], f"smooth:{colour}",
                          [normal / np.linalg.norm(normal)] * 4)
