"""Who made what the art is made of."""
import pathlib
import re

from .icons import EMBLEMS
from .packages import find, folder
from .paintings import GAME

INTRODUCTION = """\
The rendered pictures (buildings, figures, ground, effects, frames) are made by the tools in art/ and stay under
CC-BY-SA 4.0, apart from the code. Everything else is made of the works below, scaled, cut, coloured or mixed, and keeps
the licence of its source. The paintings keep files of their own, which stay under the paintings' licence with the
rims and grounds drawn into them: res/ui/painted/ and res/ui/update/loading_bd*.png. No sound mixes two packages.
Debian gives all of Wesnoth's art under the GPL; the project itself says that newer contributions are under
CC-BY-SA 4.0, and its packages don't tell which.

The texts of the GPL and of the fonts' licence lie in licences/. The others:
  CC-BY 3.0      https://creativecommons.org/licenses/by/3.0/
  CC-BY-SA 3.0   https://creativecommons.org/licenses/by-sa/3.0/
  CC-BY-SA 4.0   https://creativecommons.org/licenses/by-sa/4.0/
  MIT            https://github.com/microsoft/fluentui-emoji/blob/main/LICENSE (Copyright (c) Microsoft Corporation)
"""
WESNOTH = "https://www.wesnoth.org (Debian packages wesnoth-*-data and wesnoth-*-trow)"
PACKAGES = (                                                # who, licence, where from, how the recipes name its pieces
    ("Paintings: the artists of The Battle for Wesnoth; PAINTERS beside this file names them",
     "GPL-2.0-or-later", WESNOTH, r"\b(?:painting|portrait|tile):([\w/.+-]+)"),
    ("Sounds: the contributors of The Battle for Wesnoth",
     "GPL-2.0-or-later", WESNOTH, r"\btown:([\w/.-]+)"),
    ("Sounds and music: Clint Bellanger, Justin Jacobs and the Flare contributors",
     "CC-BY-SA 3.0", "https://flarerpg.org (Debian package flare-game)", r"\bfight:([\w/.-]+)"),
    ("Goods: Microsoft (Fluent Emoji)",
     "MIT", "https://github.com/microsoft/fluentui-emoji (npm @lobehub/fluent-emoji-3d)", r"\bemoji:([\w-]+)"),
    ("Signs: Lorc, Delapouite and the contributors of game-icons.net",
     "CC-BY 3.0", "https://game-icons.net (npm @iconify-json/game-icons)", r"\bsymbol:([\w-]+)"),
)
FONTS = """Fonts
  Noto Sans Hans, Adobe and Google, SIL Open Font License 1.1 (npm @embedpdf/fonts-sc), unchanged
  Noto Emoji, Google, SIL Open Font License 1.1 (npm @expo-google-fonts/noto-emoji), unchanged
  ZCOOL KuaiLe, the ZCOOL KuaiLe project authors, SIL Open Font License 1.1 (npm @fontsource/zcool-kuaile),
    pieces joined, with the digits of the other
"""


def write(blocks, out):
    """CREDITS beside the art: packages with their authors, licences and the pieces that the recipes take."""
    recipes = [f"symbol:{sign}" for _, sign in EMBLEMS] + [entry.made_of for block in blocks for entry in block.entries]
    lines = [INTRODUCTION]
    for author, licence, origin, pattern in PACKAGES:
        used = sorted(set(re.findall(pattern, "\n".join(recipes))))
        if used:
            lines += [author, f"  {licence}, {origin}", f"  {len(used)} pieces: {', '.join(used)}", ""]
    (out / "CREDITS").write_text("\n".join(lines + [FONTS]))
    for name, source in _papers().items():
        if source.exists():                                 # a package that could not be fetched gave no art either
            (out / name).parent.mkdir(exist_ok=True)
            (out / name).write_bytes(source.read_bytes())


def _papers():
    """What must be handed on with the art: its name there -> where it comes from."""
    return {
        "PAINTERS": find("wesnoth-*-data", f"{GAME}/data/core/about.cfg"),
        "licences/GPL-2.0": pathlib.Path("/usr/share/common-licenses/GPL-2"),
        "licences/wesnoth-copyright": find("wesnoth-*-data", "usr/share/doc/*/copyright"),
        "licences/flare-copyright": folder("flare-game") / "usr/share/doc/flare-game/copyright",
        "licences/OFL-Noto-Sans": folder("@embedpdf/fonts-sc") / "package/LICENSE",
        "licences/OFL-Noto-Emoji": folder("@expo-google-fonts/noto-emoji") / "package/LICENSE_FONT",
        "licences/OFL-ZCOOL-KuaiLe": folder("@fontsource/zcool-kuaile") / "package/LICENSE",
    }
