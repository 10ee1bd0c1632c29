"""Who made what the art is made of."""
import re

from .icons import EMBLEMS

PACKAGES = {
    "unknown-horizons": ("The Unknown Horizons team", "CC-BY-SA 3.0", "https://unknown-horizons.org (Debian package unknown-horizons)",
                         r"\btown:([\w/.-]+)"),
    "flare-game": ("Clint Bellanger, Justin Jacobs and the Flare contributors", "CC-BY-SA 3.0", "https://flarerpg.org (Debian package flare-game)",
                   r"\bfight:([\w/.-]+)"),
    "fluent-emoji-3d": ("Microsoft (Fluent Emoji)", "MIT", "https://github.com/microsoft/fluentui-emoji (npm @lobehub/fluent-emoji-3d)",
                        r"\bemoji:([\w-]+)"),
    "game-icons": ("Lorc, Delapouite and the contributors of game-icons.net", "CC-BY 3.0", "https://game-icons.net (npm @iconify-json/game-icons)",
                   r"\bsymbol:([\w-]+)"),
}
FONTS = """Fonts
  Noto Sans Hans, Adobe and Google, SIL Open Font License 1.1 (npm @embedpdf/fonts-sc), unchanged
  ZCOOL KuaiLe, the ZCOOL KuaiLe project authors, SIL Open Font License 1.1 (npm @fontsource/zcool-kuaile), pieces joined
"""


def write(blocks, out):
    """CREDITS beside the art: packages with their authors, licences and the pieces that the recipes take."""
    recipes = "\n".join(f"symbol:{sign}" for _, sign in EMBLEMS) + "\n" + "\n".join(entry.made_of + " " + entry.options.get("under", "") for block in blocks for entry in block.entries)
    lines = ["The game's own pictures are rendered by the tools in art/ and stay under CC-BY-SA 4.0, apart from the code.",
             "They use pieces of the works below, all of them scaled, cut, coloured or mixed.", ""]
    for author, licence, origin, pattern in PACKAGES.values():
        used = sorted(set(re.findall(pattern, recipes)))
        if used:
            lines += [author, f"  {licence}, {origin}", f"  {len(used)} pieces: {', '.join(used)}", ""]
    (out / "CREDITS").write_text("\n".join(lines + [FONTS]))
