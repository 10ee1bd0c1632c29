"""Makes the pictures of a recipe line: sources, put on each other, with filters behind them."""
from . import icons, paintings, picture
from .effects import effect
from .fronts import front
from .models import solid
from .plates import plate
from .scenery import scenery

SOURCES = {
    "solid": solid, "effect": effect, "scenery": scenery, "front": front, "plate": plate, "emoji": icons.emoji,
    "symbol": icons.symbol, "emblem": icons.emblem, "text": icons.lettering, "corner": icons.corner,
    "colour": icons.colour, "painting": paintings.painting, "portrait": paintings.portrait, "tile": paintings.tile,
    "clouds": paintings.clouds,
}
FILTERS = {name[2:]: function for module in (picture, paintings) for name, function in vars(module).items()
           if name.startswith("f_")}


def pictures_of(made_of):
    """Makes the pictures (one a frame) of "layer + layer >> filters"."""
    layers, _, behind = made_of.partition(" >> ")
    made = [_layer(text.split()) for text in layers.split(" + ")]
    length = max(len(frames) for frames in made)
    frames = [picture.stacked([frames[i % len(frames)] for frames in made]) for i in range(length)]
    return _filtered(frames, behind.split())


def _layer(words):
    kind, _, argument = words[0].partition(":")
    if kind not in SOURCES:
        raise ValueError(f"no source '{kind}' in '{' '.join(words)}'")
    filters = [word for word in words[1:] if word.partition("=")[0] in FILTERS]
    own = dict(word.partition("=")[::2] for word in words[1:] if word not in filters)
    return _filtered(SOURCES[kind](argument, **own), filters)


def _filtered(frames, words):
    for word in words:
        name, _, value = word.partition("=")
        if name not in FILTERS:
            raise ValueError(f"no filter '{name}'")
        frames = [FILTERS[name](frame, value) for frame in frames]
    return frames
