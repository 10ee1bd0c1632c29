"""What is kept outside the build, for all copies of this tree: packages, and whatever was made of them."""
import contextlib
import hashlib
import os
import pathlib
import time

CACHE = pathlib.Path(os.environ.get("VILLAGE_ART_CACHE", pathlib.Path.home() / ".cache/village-art"))
MADE = CACHE / "made"
A_WEEK = 7 * 24 * 3600


def kept(made_of):
    """Where the thing lies, or will lie, that this text describes whole."""
    MADE.mkdir(parents=True, exist_ok=True)
    path = MADE / hashlib.sha1(made_of.encode()).hexdigest()
    with contextlib.suppress(FileNotFoundError):
        os.utime(path)                                      # it is still needed
    return path


def forget_unused():
    """Removes what nobody has needed for a week: a change of the drawing code can leave a gigabyte behind."""
    for path in MADE.iterdir():
        with contextlib.suppress(FileNotFoundError):        # another run was quicker
            if path.stat().st_mtime < time.time() - A_WEEK:
                path.unlink()
