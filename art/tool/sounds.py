"""Sounds and music: every file at the game's rate."""


def make_all(blocks, out, workers):
    return []
