"""Sounds and music: every file at the game's rate. "fight:NAME" and "town:NAME" are sound files of the two packages."""
import concurrent.futures
import pathlib
import re
import shlex
import shutil
import subprocess

from .cache import kept
from .packages import find, folder
from .paintings import GAME
from .studio import version

RATE = 44100
LOUDEST, MEAN = -1.5, -18.0                                 # dB: all files sound equally loud, none is clipped


def make_all(blocks, out, workers):
    """Answers what failed."""
    faults = []
    with concurrent.futures.ThreadPoolExecutor(workers) as pool:
        jobs = {pool.submit(_make, entry.made_of, out / block.name / entry.name): entry.place
                for block in blocks for entry in block.entries}
        for job in concurrent.futures.as_completed(jobs):
            if fault := job.exception():
                faults.append(f"{jobs[job]}: {getattr(fault, 'stderr', b'') or fault}")
    return faults


def _make(made_of, target):
    mixed = kept(version((pathlib.Path(__file__),)) + made_of)
    if not mixed.exists():
        plain, part = mixed.with_suffix(".sox"), mixed.with_suffix(".ogg")
        gain = _mix(made_of.split(" + "), plain)
        _sox(plain, "--comment", "", "-C", "3", part, "gain", gain)
        plain.unlink()
        part.rename(mixed)
    target.parent.mkdir(parents=True, exist_ok=True)
    if not target.exists() or target.stat().st_size != mixed.stat().st_size:
        shutil.copyfile(mixed, target)


def _mix(parts, target):
    """Plays all parts at once. Answers what brings them to the common loudness, in dB."""
    pipes = []
    for part in parts:
        name, *options = part.split()
        command = ["sox", _source(name), "-p", *_effects(dict(option.split("=") for option in options))]
        pipes += ["-v", 1, "|" + shlex.join(map(str, command))]
    told = _sox(*(["-m"] if len(parts) > 1 else []), *pipes, target, "stats")
    peak, mean = (float(re.search(rf"{name} lev dB +(\S+)", told)[1]) for name in ("Pk", "RMS"))
    return min(LOUDEST - peak, MEAN - mean)


def _sox(*arguments):
    return subprocess.run(["sox", *map(str, arguments)], check=True, capture_output=True, text=True).stderr


def _source(name):
    kind, _, path = name.partition(":")
    if kind == "town":
        game = find("wesnoth-*-data", GAME)
        places = [game / "sounds" / path, game / "data/core/sounds" / path]
    else:
        mods = folder("flare-game") / "usr/share/games/flare/mods"
        places = [mods / "fantasycore" / path, mods / "empyrean_campaign" / path]
    for place in places:
        if place.exists():
            return place
    raise FileNotFoundError(f"no sound {name}")


def _effects(options):
    """pitch=1.2 is higher and shorter; from, for: seconds; fade: seconds at the end; volume."""
    if "from" in options or "for" in options:
        yield from ("trim", options.get("from", 0), options.get("for", "-0"))
    yield from ("speed", options.get("pitch", 1), "rate", RATE, "channels", 2)
    yield from ("vol", float(options.get("volume", 1)) / 4)     # so that nothing is clipped before all is mixed
    if "fade" in options:
        yield from ("fade", "t", 0, "-0", options["fade"])
