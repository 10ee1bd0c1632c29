"""Names of pictures, figures and sounds in the game's code and data that the made art doesn't answer."""
import json
import pathlib
import re

HOME = pathlib.Path(__file__).resolve().parents[2]
NAME = re.compile(r"[\w./-]+\.(?:png|ExportJson|ogg|mp3|otf|ttf)\b")


def names():
    """name -> the files that ask for it."""
    asked = {}
    for pattern in ("src/**/*.cpp", "src/**/*.h", "res/data/*.csv", "res/ui/**/*.json", "res/ui/**/*.plist", "res/config/*"):
        for file in HOME.glob(pattern):
            for name in NAME.findall(file.read_text(encoding="utf8", errors="ignore")):
                asked.setdefault(name, set()).add(str(file.relative_to(HOME)))
    return asked


def report(out):
    frames = json.loads((out / "res/frames.json").read_text())
    files = {str(f.relative_to(out)) for f in out.rglob("*") if f.is_file()} | {str(f.relative_to(HOME)) for f in HOME.glob("res/**/*") if f.is_file()}
    by_name = {pathlib.PurePath(f).name for f in files} | set(frames)
    lost = {name: places for name, places in names().items()
            if pathlib.PurePath(name).name not in by_name and not pathlib.PurePath(name).name.startswith(".")}
    for name, places in sorted(lost.items()):
        print(f"{name}   {', '.join(sorted(places)[:3])}")
    print(f"art: {len(lost)} names without art")
