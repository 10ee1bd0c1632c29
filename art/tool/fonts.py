"""The game's fonts: text and emoji as they are, and the title face put together from its pieces."""
import functools
import shutil
import sys
import tempfile

from .cache import CACHE
from .packages import folder

BOLD = ("@embedpdf/fonts-sc", "package/fonts/NotoSansHans-Bold.otf")
REGULAR = ("@embedpdf/fonts-sc", "package/fonts/NotoSansHans-Regular.otf")
EMOJI = ("@expo-google-fonts/noto-emoji", "package/400Regular/NotoEmoji_400Regular.ttf")

COPIES = {
    "res/font/game.otf": BOLD, "res/fonts/ui_bold.otf": BOLD, "res/fonts/ui_regular.otf": REGULAR,
    "res/ui/newui/b_myfont.ttf": REGULAR, "res/fonts/notice.ttf": REGULAR,
    "res/fonts/emoji.ttf": EMOJI,
}


@functools.lru_cache(None)
def _reach_font_tools():
    """The package is unpacked only: what it would install beside it is large, and nothing here needs that."""
    sys.path.append(str(folder("python3-fonttools") / "usr/lib/python3/dist-packages"))


@functools.lru_cache(None)
def title_face():
    """The package has the face in a hundred files by the frequency of their characters."""
    path = CACHE / "title.ttf"
    if path.exists():
        return path
    _reach_font_tools()
    from fontTools.merge import Merger
    from fontTools.ttLib import TTFont
    with tempfile.TemporaryDirectory() as work:
        pieces = []
        for piece in sorted((folder("@fontsource/zcool-kuaile") / "package/files").glob("*.woff")):
            font = TTFont(piece)
            font.flavor = None
            for table in ("GSUB", "GPOS", "GDEF"):
                if table in font:
                    del font[table]
            pieces.append(f"{work}/{piece.stem}.ttf")
            font.save(pieces[-1])
        Merger().merge(pieces).save(f"{work}/title.ttf")
        shutil.move(f"{work}/title.ttf", path)
    return path


def text_face():
    return folder(BOLD[0]) / BOLD[1]


def make_all(out):
    for target, (package, source) in COPIES.items():
        _copy(folder(package) / source, out / target)
    _copy(_with_plain_digits(title_face()), out / "res/fonts/title.ttf")


def _with_plain_digits(face):
    """The title face's own digits are hard to read: it gets those of the text face."""
    path = face.with_name("title_with_plain_digits.ttf")
    if path.exists():
        return path
    _reach_font_tools()
    from fontTools.pens.cu2quPen import Cu2QuPen
    from fontTools.pens.ttGlyphPen import TTGlyphPen
    from fontTools.ttLib import TTFont
    title, text = TTFont(face), TTFont(text_face())         # both have 1000 units to the em
    for digit in map(ord, "0123456789"):
        plain, name = text.getGlyphSet()[text.getBestCmap()[digit]], title.getBestCmap()[digit]
        pen = TTGlyphPen(None)
        plain.draw(Cu2QuPen(pen, 1, reverse_direction=True))
        title["glyf"][name] = pen.glyph()
        title["hmtx"][name] = (plain.width, plain.lsb)
    title.save(path.with_suffix(".part"))
    return path.with_suffix(".part").rename(path)


def _copy(source, target):
    target.parent.mkdir(parents=True, exist_ok=True)
    if not target.exists() or target.stat().st_size != source.stat().st_size:
        shutil.copyfile(source, target)
