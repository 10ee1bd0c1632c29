"""The game's fonts: copied, and pieces of one face put together."""
import shutil

from .packages import folder

COPIES = {
    "res/fonts/ui_bold.otf": ("@embedpdf/fonts-sc", "package/fonts/NotoSansHans-Bold.otf"),
    "res/fonts/ui_regular.otf": ("@embedpdf/fonts-sc", "package/fonts/NotoSansHans-Regular.otf"),
}


def make_all(out):
    for target, (package, source) in COPIES.items():
        path = out / target
        path.parent.mkdir(parents=True, exist_ok=True)
        if not path.exists():
            shutil.copyfile(folder(package) / source, path)
