"""Names of pictures, figures and sounds in the game's code and data that the made art doesn't answer."""
import json
import pathlib
import re

HOME = pathlib.Path(__file__).resolve().parents[2]
NAME = re.compile(r"[\w./-]+\.(?:png|ExportJson|ogg|mp3|otf|ttf)\b")


def _names_asked_for():
    """name -> the files that ask for it."""
    asked = {}
    for pattern in ("src/**/*.cpp", "src/**/*.h", "res/data/*.csv", "res/ui/**/*.json", "res/ui/**/*.plist",
                    "res/config/*"):
        for file in HOME.glob(pattern):
            for name in NAME.findall(file.read_text(encoding="utf8", errors="ignore")):
                asked.setdefault(name, set()).add(str(file.relative_to(HOME)))
    return asked


def report(out):
    """Prints them. A name without its folder is enough: files and frames are found by it."""
    made = {file.name for folder in (out, HOME / "res") for file in folder.rglob("*")}
    made |= json.loads((out / "res/frames.json").read_text()).keys()
    lost = {name: places for name, places in _names_asked_for().items() if pathlib.PurePath(name).name not in made}
    for name, places in sorted(lost.items()):
        print(f"{name}   {', '.join(sorted(places)[:3])}")
    print(f"art: {len(lost)} names without art")
