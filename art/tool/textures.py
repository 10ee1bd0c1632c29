"""What surfaces are made of: how light each is at the places (u, v), measured in cells."""
import numpy as np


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


def leaves(u, v):
    """Small light tongues on dark."""
    return 0.72 + 0.3 * _grain(u, v, 7) + 0.26 * (_grain(u + 3, v * 1.4, 19) * 3 - 1.3).clip(0, 1)


TEXTURES = {"leaves": leaves, "thatch": thatch, "timber": timber, "rock": rock, "coins": coins, "stone": stone, "blocks": blocks, "planks": planks, "logs": logs, "tiles": tiles, "smooth": smooth,
            "metal": smooth, "glow": smooth}
