"""What surfaces are made of."""
import numpy as np
from PIL import Image


def noise(height, width, cell, seed=1):
    """A field of smooth noise between -1 and 1; its details are about cell = (x, y) pixels large."""
    cell_x, cell_y = cell
    random = np.random.default_rng(seed)
    coarse = random.integers(0, 256, (int(height / cell_y) + 3, int(width / cell_x) + 3)).astype(np.uint8)
    size = int(coarse.shape[1] * cell_x), int(coarse.shape[0] * cell_y)
    fine = np.asarray(Image.fromarray(coarse).resize(size, Image.BICUBIC))[:height, :width]
    return fine.astype(np.float32) / 127.5 - 1


# ---- surfaces of solids: how light they are at the places (u, v), measured in cells ----------------------------------

def _chance(column, row, seed=0):
    """From 0 to 1, another for each place."""
    number = np.sin(column * 127.1 + row * 311.7 + seed * 74.7) * 43758.5453
    return number - np.floor(number)


def _split(place):
    """Its whole number and the rest."""
    whole = np.floor(place)
    return whole, place - whole


def _seam(place):
    """Which piece it lies in, and how far from the nearest end of that piece, in pieces."""
    whole = np.floor(place)
    return whole, np.minimum(place - whole, 1 - place + whole)


def _grain(u, v, fineness=9.0):
    """Smooth noise from 0 to 1."""
    (column, across), (row, down) = _split(u * fineness), _split(v * fineness)
    across, down = across * across * (3 - 2 * across), down * down * (3 - 2 * down)
    low = _chance(column, row) * (1 - across) + _chance(column + 1, row) * across
    high = _chance(column, row + 1) * (1 - across) + _chance(column + 1, row + 1) * across
    return low * (1 - down) + high * down


def _masonry(u, v, width, height, joint, spread):
    row, from_level_joint = _seam(v / height)
    u = u / width + (row % 2) * 0.5 + _chance(row, row) * 0.3
    column, from_upright_joint = _seam(u)
    edge = np.minimum(from_upright_joint * width, from_level_joint * height) / joint
    block = 1 + (_chance(column, row) - 0.5) * spread
    return block * (0.62 + 0.38 * edge.clip(0, 1)) * (0.86 + 0.28 * _grain(u * width, v, 22))


def stone(u, v):
    return _masonry(u, v, 0.27, 0.15, 0.022, 0.34)


def blocks(u, v):
    return _masonry(u, v, 0.42, 0.24, 0.02, 0.16)


def planks(u, v):
    board, from_joint = _seam(u / 0.13)
    grain = 0.84 + 0.32 * _grain(u * 6, v * 0.7, 10)
    return (0.82 + 0.36 * _chance(board, 3)) * (0.5 + 0.5 * (from_joint / 0.14).clip(0, 1)) * grain


def logs(u, v):
    log, across = _split(u / 0.16)
    bulge = 0.45 + 0.75 * np.sin(across * np.pi) ** 0.7
    return (0.85 + 0.3 * _chance(log, 5)) * bulge * (0.86 + 0.28 * _grain(u * 5, v, 8))


def tiles(u, v):
    row, down = _split(v / 0.11)
    column, across = _split(u / 0.1 + (row % 2) * 0.5)
    from_middle = np.abs(across - 0.5) * 2
    return (0.86 + 0.28 * _chance(column, row)) * (1.08 - 0.45 * from_middle ** 3) * (0.72 + 0.4 * down)


def smooth(u, v):
    return 0.95 + 0.1 * _grain(u, v, 7)


def thatch(u, v):
    return (0.78 + 0.44 * _grain(u * 7, v * 0.9, 9)) * (0.8 + 0.25 * _split(v / 0.2)[1])


def timber(u, v):
    """Plaster between dark beams: the only texture with two colours."""
    (column, across), (row, up) = _split(u / 0.36), _split(v / 0.42)
    braced = _chance(column, row, 2) > 0.5
    slant = np.abs(across - np.where(_chance(column, row, 4) > 0.5, up, 1 - up)) < 0.1
    beam = (across < 0.15) | (up < 0.14) | (braced & slant)
    plaster = (0.93 + 0.12 * _grain(u, v, 8))[:, None] * np.ones(3)
    wood = (0.75 + 0.4 * _grain(u * 2, v * 2, 12))[:, None] * np.array([0.42, 0.30, 0.21])
    return np.where(beam[:, None], wood, plaster)


def rock(u, v):
    return (0.62 + 0.5 * _grain(u, v, 5)) * (0.85 + 0.3 * _grain(u, v, 17))


def coins(u, v):
    """A heap of coins: bright discs, dark gaps."""
    row, up = _split(v / 0.05)
    column, across = _split(u / 0.085 + (row % 2) * 0.5)
    disc = 1 - ((across - 0.5) ** 2 + (up - 0.5) ** 2) * 2.6
    return (0.8 + 0.45 * _chance(column, row)) * disc.clip(0.35, 1.1)


def leaves(u, v):
    """Small light tongues on dark."""
    return 0.72 + 0.3 * _grain(u, v, 7) + 0.26 * (_grain(u + 3, v * 1.4, 19) * 3 - 1.3).clip(0, 1)


TEXTURES = {"stone": stone, "blocks": blocks, "planks": planks, "logs": logs, "tiles": tiles, "thatch": thatch,
            "timber": timber, "rock": rock, "coins": coins, "leaves": leaves, "smooth": smooth, "metal": smooth,
            "glow": smooth}
