"""What is built of solids: "solid:NAME level=3 ..." in a recipe. Every model gets better with its level."""
import inspect

from .. import camera
from . import beasts, halls, people, props, stores, towers, traps, walls, weapons, workshops, yards

MODELS = {name: function
          for module in (beasts, halls, people, props, stores, towers, traps, walls, weapons, workshops, yards)
          for name, function in inspect.getmembers(module, inspect.isfunction)
          if function.__module__ == module.__name__ and not name.startswith("_")}


def solid(argument, frames="", zoom="1", cast="1", **options):
    """With frames=8 the model is drawn 8 times, its `phase` going from 0 to just below 1. zoom=2 draws it larger,
    cast=0 without its shadow.

    An option like recoil=0|1|0.5 gives a picture for each value.
    """
    if argument not in MODELS:
        raise ValueError(f"no model '{argument}'")
    camera.zoom, camera.shadows = float(zoom), float(cast)
    if frames:
        return [MODELS[argument](phase=i / int(frames), **options) for i in range(int(frames))]
    series = {name: value.split("|") for name, value in options.items() if "|" in value}
    length = max((len(values) for values in series.values()), default=1)
    return [MODELS[argument](**options | {name: values[i] for name, values in series.items()}) for i in range(length)]
