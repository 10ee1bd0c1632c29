"""Draws what the recipes ask for. A picture is kept until its recipe's line or the code behind it changes."""
import concurrent.futures
import functools
import hashlib
import inspect
import pathlib
import pickle
import re

from PIL import Image

from .cache import kept
from .models import MODELS
from .picture import Picture
from .sources import FILTERS, SOURCES, pictures_of

WORKER = 660                                                # MB that a process takes at most
ONLY_FETCH = {"cache", "packages"}                          # where files come from changes no picture


@functools.lru_cache(None)
def files_behind(path):
    """A file of the tool with those that it imports from or compiles: what a picture made by it depends on."""
    text, found = path.read_text(), {path}
    for dots, name in re.findall(r"^from (\.+)(\w[\w.]*) import", text, re.M):
        if name not in ONLY_FETCH:
            found |= files_behind(path.parents[len(dots) - 1] / f"{name.replace('.', '/')}.py")
    return frozenset(found | {path.with_name(name) for name in re.findall(r'"(\w+\.c)"', text)})


@functools.lru_cache(None)
def version(files):
    """Changes with the files."""
    return hashlib.sha1(b"".join(file.read_bytes() for file in sorted(files))).hexdigest()


@functools.lru_cache(None)
def _files_of(function):
    return files_behind(pathlib.Path(inspect.getsourcefile(function)).resolve())


def _drawn_by(made_of):
    """The functions of the sources, models and filters that a recipe names."""
    for pattern, functions in ((r"(?:^| )(\w+):", SOURCES), (r" (\w+)=", FILTERS), (r"solid:(\w+)", MODELS)):
        yield from (functions[name] for name in re.findall(pattern, made_of) if name in functions)


def _that_fit(workers):
    """Half of the free memory is left to the compilers that run beside them."""
    free = int(re.search(r"MemAvailable: +(\d+)", pathlib.Path("/proc/meminfo").read_text())[1]) // 1024
    return max(1, min(workers, free // 2 // WORKER))


class Studio:
    def __init__(self):
        self.kept_at = {}                                   # recipe -> file

    def draw_all(self, wanted, workers):
        """wanted: recipe -> where it stands. Draws what is missing; answers which recipes failed, and why."""
        for made_of in wanted:
            files = frozenset().union(*map(_files_of, _drawn_by(made_of)))
            self.kept_at[made_of] = kept(version(files) + made_of)
        missing = [made_of for made_of in wanted if not self.kept_at[made_of].exists()]
        faults = {}
        pool = concurrent.futures.ProcessPoolExecutor(_that_fit(workers))
        try:
            jobs = {pool.submit(_draw, made_of, self.kept_at[made_of]): made_of for made_of in missing}
            for done, job in enumerate(concurrent.futures.as_completed(jobs), 1):
                if fault := job.exception():
                    faults[jobs[job]] = f"{wanted[jobs[job]]}: {type(fault).__name__}: {fault}"
                if len(jobs) >= 100 and done * 20 // len(jobs) > (done - 1) * 20 // len(jobs):
                    print(f"art: {100 * done // len(jobs)} % of {len(jobs)} pictures drawn", flush=True)
        finally:
            pool.shutdown(cancel_futures=True)
        return faults

    def pictures(self, made_of):
        """One for each frame."""
        drawn = pickle.loads(self.kept_at[made_of].read_bytes())
        return [Picture(Image.frombytes("RGBA", size, pixels), x, y) for size, pixels, x, y in drawn]


def _draw(made_of, path):
    drawn = [(picture.image.size, picture.image.tobytes(), picture.x, picture.y) for picture in pictures_of(made_of)]
    part = path.with_suffix(".part")
    part.write_bytes(pickle.dumps(drawn))
    part.rename(path)
