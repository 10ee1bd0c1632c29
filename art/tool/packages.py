"""Fetches the free packages that the art is made of, once, into the cache."""
import concurrent.futures
import functools
import pathlib
import shutil
import subprocess
import tempfile

from .cache import CACHE

LIST = pathlib.Path(__file__).resolve().parents[2] / "tools/packages-art.txt"


def listed():
    """The packages of tools/packages-art.txt as (way, name, version)."""
    for line in LIST.read_text().splitlines():
        words = line.partition("#")[0].split()
        if words:
            way, name, *version = words
            yield way, name, version[0] if version else ""


def folder(name):
    return CACHE / "packages" / name.replace("/", "_").strip("@")


def find(name, path):
    """A place in a package; "*" stands for what differs from release to release."""
    return next(folder(name).glob(path), folder(name) / path)


def fetch_all():
    """Unpacks the packages that are not there yet."""
    lacking = [(way, name, version) for way, name, version in listed() if way in FETCH and not folder(name).exists()]
    for number, (way, name, version) in enumerate(lacking, 1):
        print(f"art: fetching package {number} of {len(lacking)}, {name}", flush=True)
        try:
            _unpack_whole(folder(name), lambda target: FETCH[way](name, version, target))
        except (OSError, subprocess.CalledProcessError) as fault:
            print(f"art: no package {name}, what is made of it will lack: {fault}", flush=True)


def _unpack_whole(target, fetch):
    """A package is there whole or not at all."""
    target.parent.mkdir(parents=True, exist_ok=True)
    with tempfile.TemporaryDirectory(dir=target.parent) as work:
        fetch(pathlib.Path(work))
        (pathlib.Path(work) / "content").rename(target)


def _fetch_debian(name, _, work):
    """Only the data: nothing is installed and no dependency is followed."""
    _apt_get("download", name, cwd=work)
    _unpack_debian(work, next(work.glob("*.deb")))


def _fetch_npm(name, version, work):
    once_more = "--fetch-retries=1", "--fetch-retry-mintimeout=1000"         # else it takes minutes without a network
    subprocess.run([*_npm(), "pack", "--silent", *once_more, f"{name}@{version}" if version else name],
                   cwd=work, check=True, stdout=subprocess.DEVNULL)
    (work / "content").mkdir()
    subprocess.run(["tar", "-xzf", next(work.glob("*.tgz")), "-C", work / "content"], check=True)


def _npm():
    """The command. Debian's needs 350 packages more: to install them takes minutes, to unpack them seconds."""
    if shutil.which("npm"):
        return ["npm"]
    if not folder("npm").exists():
        _unpack_whole(folder("npm"), _fetch_npm_itself)
    modules = folder("npm") / "usr/share/nodejs"
    return ["env", f"NODE_PATH={modules}", "node", modules / "npm/bin/npm-cli.js"]


def _fetch_npm_itself(work):
    (work / "partial").mkdir()
    _apt_get("install", "--no-install-recommends", "--download-only", "-y", "-o", f"Dir::Cache::archives={work}", "npm")
    with concurrent.futures.ThreadPoolExecutor() as pool:
        list(pool.map(functools.partial(_unpack_debian, work), work.glob("*.deb")))


def _apt_get(*arguments, **options):
    """As anybody: it installs nothing. It complains of each of hundreds of packages; one line will do."""
    command = ["apt-get", "-q", "-o", "APT::Sandbox::User=root", "-o", "Debug::NoLocking=yes", *arguments]
    done = subprocess.run(command, capture_output=True, text=True, **options)
    if done.returncode:
        raise OSError(done.stderr.strip().rpartition("\n")[2])


def _unpack_debian(work, archive):
    subprocess.run(["dpkg-deb", "-x", archive, work / "content"], check=True)


FETCH = {"debian": _fetch_debian, "npm": _fetch_npm}
