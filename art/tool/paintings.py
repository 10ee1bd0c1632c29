"""Painted faces, landscapes and icons from the packages, and the filters that cut them to size."""
import numpy as np
from PIL import Image, ImageChops, ImageDraw, ImageFilter

from .packages import find
from .picture import centred, f_colourful, load, rgb, scaled, trimmed

GAME = "usr/share/games/wesnoth/*"
MOST_ENLARGED = 1.25                                        # beyond it a portrait's brush strokes blur


def painting(argument):
    """painting:story/landscape-plain; "trow/..." is one of the campaign's."""
    package, images = "wesnoth-*-data", "data/core/images"
    if argument.startswith("trow/"):
        package, images = "wesnoth-*-trow", "data/campaigns/The_Rise_Of_Wesnoth/images"
    return [centred(load(find(package, f"{GAME}/{images}/{argument.removeprefix('trow/')}.*")))]


def portrait(argument):
    """portrait:dwarves/lord, brightened to stand beside the sunny map."""
    path = argument.replace("trow/", "trow/portraits/") if argument.startswith("trow/") else f"portraits/{argument}"
    return [f_colourful(f_gamma(painting(path)[0], "0.85"), "1.15")]


def tile(argument, ground="#3a2c22"):
    """tile:attacks/axe, a painted icon of 60 px as 96 px, without its own frame and with light behind the thing."""
    inner = painting(argument)[0].image.crop((4, 4, 56, 56))
    thing = f_gamma(scaled(centred(inner), 96 / 52), "0.78").image.convert("RGB")
    y, x = np.mgrid[-1:1:96j, -1:1:96j]
    light = np.array(rgb(ground)) * (1.25 - 0.6 * np.hypot(x, y))[..., None]
    lit = ImageChops.screen(thing, Image.fromarray(light.clip(0, 255).astype(np.uint8)))
    return [f_rounded(centred(lit.convert("RGBA")), "12")]


def clouds(argument):
    """clouds:360x720, an upright bank of cloud that hides the join of two landscapes."""
    width, height = map(int, argument.split("x"))
    random = np.random.default_rng(1)
    y, x = np.mgrid[0:height, 0:width]
    bank = Image.new("RGBA", (width, height), (226, 233, 244, 0))
    for middle in np.linspace(-30, height + 30, 70):
        radius = width * random.uniform(0.12, 0.24)
        across = (x - width / 2 - random.uniform(-0.17, 0.17) * width) / (radius * 1.3)
        down = (y - middle) / radius
        sunlit = (0.62 - 0.45 * down - 0.15 * across).clip(0, 1)[..., None]
        colour = np.array((186, 200, 224)) * (1 - sunlit) + np.array((255, 252, 244)) * sunlit
        cover = ((1 - np.hypot(across, down)) * 2.4).clip(0, 1) ** 1.5 * 255
        bank.alpha_composite(Image.fromarray(np.dstack([colour, cover]).astype(np.uint8)))
    return [centred(bank)]


# ---- filters ---------------------------------------------------------------------------------------------------------

def f_gamma(picture, value):
    """Below 1 it brightens the dark tones."""
    curve = [round(255 * (i / 255) ** float(value)) for i in range(256)]
    return picture.with_image(picture.image.point(curve * 3 + list(range(256))))


def f_head(picture, value):
    """X,Y,SIDE: the square around that point, as 124 px."""
    x, y, side = map(int, value.split(","))
    square = picture.image.crop((x - side // 2, y - side // 2, x + side // 2, y + side // 2))
    return centred(scaled(centred(square), 124 / square.width).image)


def f_stand(picture, value):
    """WIDTH,HEIGHT: as large as fits, standing on the lower edge."""
    width, height = map(int, value.split(","))
    picture = trimmed(picture)
    largest = min(width / picture.image.width, height / picture.image.height, MOST_ENLARGED)
    image = scaled(picture, largest).image
    canvas = Image.new("RGBA", (width, height))
    canvas.paste(image, ((width - image.width) // 2, height - image.height))
    return centred(canvas)


def f_cover(picture, value):
    """WIDTH,HEIGHT[,DOWN]: fills that size. DOWN says which part stays, from 0 (the top) to 1 (the bottom)."""
    width, height, down = ([float(number) for number in value.split(",")] + [0.5])[:3]
    image = scaled(picture, max(width / picture.image.width, height / picture.image.height)).image
    left, top = round((image.width - width) / 2), round((image.height - height) * down)
    return centred(image.crop((left, top, left + int(width), top + int(height))))


def f_blur(picture, value):
    return picture.with_image(picture.image.filter(ImageFilter.GaussianBlur(float(value))))


def f_haze(picture, value):
    """COLOUR:STRENGTH lays a veil of that colour over the picture."""
    name, _, strength = value.partition(":")
    veiled = Image.blend(picture.image, Image.new("RGBA", picture.image.size, rgb(name)), float(strength))
    veiled.putalpha(picture.image.getchannel("A"))
    return picture.with_image(veiled)


def f_rounded(picture, value):
    """Rounds the corners by that radius."""
    fine = 4
    mask = Image.new("L", (picture.image.width * fine, picture.image.height * fine))
    ImageDraw.Draw(mask).rounded_rectangle((0, 0, mask.width - 1, mask.height - 1), int(value) * fine, fill=255)
    image = picture.image.copy()
    image.putalpha(ImageChops.multiply(image.getchannel("A"), mask.reduce(fine)))
    return picture.with_image(image)
