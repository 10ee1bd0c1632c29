"""Sounds and music: every file at the game's rate. "fight:NAME" and "town:NAME" are the sound files of the two packages."""
import concurrent.futures
import hashlib
import re
import shutil
import subprocess

from .packages import CACHE, find, folder
from .paintings import GAME

RATE = 44100


def source(name):
    kind, _, path = name.partition(":")
    if kind == "town":
        game = find("wesnoth-*-data", GAME)
        return game / "sounds" / path if (game / "sounds" / path).exists() else game / "data/core/sounds" / path
    for mod in ("fantasycore", "empyrean_campaign"):
        found = folder("flare-game") / "usr/share/games/flare/mods" / mod / path
        if found.exists():
            return found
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


LOUDEST, MEAN = -1.5, -18.0                             # dB: all files sound equally loud, none is clipped


def _gain(file):
    """What brings a file to the common loudness, in dB."""
    told = subprocess.run(["ffmpeg", "-i", file, "-af", "volumedetect", "-f", "null", "-"], capture_output=True, text=True, check=True).stderr
    measured = {name: float(value) for name, value in re.findall(r"(max|mean)_volume: (-?[\d.]+) dB", told)}
    return min(LOUDEST - measured["max"], MEAN - measured["mean"])


def _make(made_of, target):
    """"a + b" plays both at once."""
    kept = CACHE / "made" / hashlib.sha1((made_of + str(MEAN)).encode()).hexdigest()
    if not kept.exists():
        command, graph, parts = ["ffmpeg", "-v", "error", "-y"], [], made_of.split(" + ")
        for i, part in enumerate(parts):
            name, *words = part.split()
            command += ["-i", str(source(name))]
            graph.append(f"[{i}:a]{_filters(dict(w.split('=') for w in words))}[s{i}]")
        mixed = "".join(f"[s{i}]" for i in range(len(parts)))
        graph.append(f"{mixed}amix=inputs={len(parts)}:duration=longest:normalize=0[out]")
        plain, part_file = kept.with_suffix(".wav"), kept.with_suffix(".ogg")
        subprocess.run(command + ["-filter_complex", ";".join(graph), "-map", "[out]", str(plain)], check=True, capture_output=True)
        subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", plain, "-af", f"volume={_gain(plain):.1f}dB", "-map_metadata", "-1",
                        "-c:a", "libvorbis", "-q:a", "3", part_file], check=True, capture_output=True)
        plain.unlink()
        part_file.rename(kept)
    target.parent.mkdir(parents=True, exist_ok=True)
    if not target.exists() or target.stat().st_size != kept.stat().st_size:
        shutil.copyfile(kept, target)


def make_all(blocks, out, workers):
    faults = []
    with concurrent.futures.ThreadPoolExecutor(workers) as pool:
        jobs = {pool.submit(_make, entry.made_of, out / block.name / entry.name): entry.place for block in blocks for entry in block.entries}
        for job in concurrent.futures.as_completed(jobs):
            fault = job.exception()
            if fault:
                faults.append(f"{jobs[job]}: {getattr(fault, 'stderr', b'') or fault}")
    return faults
