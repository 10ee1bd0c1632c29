"""Sounds and music: every file at the game's rate. "fight:NAME" and "town:NAME" are sound files of the two packages."""
import concurrent.futures
import re
import shutil
import subprocess

from .cache import kept
from .packages import find, folder
from .paintings import GAME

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
    mixed = kept(made_of + str(MEAN))
    if not mixed.exists():
        plain, part = mixed.with_suffix(".wav"), mixed.with_suffix(".ogg")
        _mix(made_of.split(" + "), plain)
        _ffmpeg("-i", plain, "-af", f"volume={_gain(plain):.1f}dB", "-map_metadata", "-1",
                "-c:a", "libvorbis", "-q:a", "3", part)
        plain.unlink()
        part.rename(mixed)
    target.parent.mkdir(parents=True, exist_ok=True)
    if not target.exists() or target.stat().st_size != mixed.stat().st_size:
        shutil.copyfile(mixed, target)


def _mix(parts, target):
    """Plays all parts at once."""
    inputs, graph = [], []
    for i, part in enumerate(parts):
        name, *options = part.split()
        inputs += ["-i", _source(name)]
        graph.append(f"[{i}:a]{_filters(dict(option.split('=') for option in options))}[part{i}]")
    names = "".join(f"[part{i}]" for i in range(len(parts)))
    graph.append(f"{names}amix=inputs={len(parts)}:duration=longest:normalize=0[out]")
    _ffmpeg(*inputs, "-filter_complex", ";".join(graph), "-map", "[out]", target)


def _ffmpeg(*arguments):
    subprocess.run(["ffmpeg", "-v", "error", "-y", *arguments], check=True, capture_output=True)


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


def _filters(options):
    """pitch=1.2 is higher and shorter; from, for: seconds; fade: seconds at the end; volume."""
    chain = []
    if "from" in options or "for" in options:
        start, length = float(options.get("from", 0)), float(options.get("for", 600))
        chain.append(f"atrim={start}:{start + length},asetpts=PTS-STARTPTS")
    if "pitch" in options:
        chain.append(f"aresample={RATE},asetrate={RATE * float(options['pitch']):.0f}")
    if "volume" in options:
        chain.append(f"volume={options['volume']}")
    if "fade" in options:
        length = float(options["for"]) / float(options.get("pitch", 1))
        chain.append(f"afade=t=out:st={max(0, length - float(options['fade'])):.2f}:d={options['fade']}")
    return ",".join(chain + [f"aresample={RATE}"])


def _gain(file):
    """What brings a file to the common loudness, in dB."""
    command = ["ffmpeg", "-i", file, "-af", "volumedetect", "-f", "null", "-"]
    told = subprocess.run(command, capture_output=True, text=True, check=True).stderr
    measured = {name: float(value) for name, value in re.findall(r"(max|mean)_volume: (-?[\d.]+) dB", told)}
    return min(LOUDEST - measured["max"], MEAN - measured["mean"])
