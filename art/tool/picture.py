"""A picture with the pixel that stands on the ground, and what can be done to it."""
from dataclasses import dataclass

import numpy as np
from PIL import Image, ImageChops, ImageEnhance, ImageFilter

COLOURS = {
    "red": "#c8372d", "blue": "#3f74c9", "green": "#4f9a3a", "gold": "#e8b33a", "purple": "#8a4fc0",
    "orange": "#e07a2a", "white": "#f4efe2", "black": "#191410", "grey": "#8b8b90", "brown": "#7a5230",
    "teal": "#2f9a94", "pink": "#e07ab0", "ice": "#9fd8ff", "night": "#26304a", "steel": "#aab4c2",
}


def rgb(name):
    """A colour by its name here or as #rrggbb, as three numbers from 0 to 255."""
    text = COLOURS.get(name, name).lstrip("#")
    return tuple(int(text[i:i + 2], 16) for i in (0, 2, 4))


@dataclass
class Picture:
    image: Image.Image
    x: float = 0.0          # the foot, in pixels from the upper left
    y: float = 0.0

    def with_image(self, image):
        return Picture(image, self.x, self.y)


def load(path):
    return Image.open(path).convert("RGBA")


def centred(image):
    return Picture(image, image.width / 2, image.height / 2)


def trimmed(picture):
    box = picture.image.getchannel("A").point(lambda a: 255 if a > 3 else 0).getbbox() or (0, 0, 1, 1)
    return Picture(picture.image.crop(box), picture.x - box[0], picture.y - box[1])


def stacked(layers):
    """Puts pictures on each other, foot on foot."""
    if len(layers) == 1:
        return layers[0]
    left = max(p.x for p in layers)
    top = max(p.y for p in layers)
    right = max(p.image.width - p.x for p in layers)
    bottom = max(p.image.height - p.y for p in layers)
    canvas = Image.new("RGBA", (int(np.ceil(left + right)), int(np.ceil(top + bottom))))
    for p in layers:
        canvas.alpha_composite(p.image, (max(0, round(left - p.x)), max(0, round(top - p.y))))
    return Picture(canvas, left, top)


def scaled(picture, factor_x, factor_y=None):
    factor_y = factor_y or factor_x
    image = picture.image
    size = (max(1, round(image.width * factor_x)), max(1, round(image.height * factor_y)))
    premultiplied = Image.fromarray(_premultiply(image))
    image = Image.fromarray(_unmultiply(np.asarray(premultiplied.resize(size, Image.LANCZOS))))
    if factor_x > 1.15:                                   # an enlarged picture needs its edges back
        alpha = image.getchannel("A")
        image = image.filter(ImageFilter.UnsharpMask(1.2, 70, 2))
        image.putalpha(alpha)
    return Picture(image, picture.x * size[0] / picture.image.width, picture.y * size[1] / picture.image.height)


def _premultiply(image):
    a = np.asarray(image).astype(np.float32)
    a[..., :3] *= a[..., 3:] / 255
    return a.round().astype(np.uint8)


def _unmultiply(a):
    a = a.astype(np.float32)
    a[..., :3] = np.where(a[..., 3:] > 0, a[..., :3] * 255 / np.maximum(a[..., 3:], 1), 0)
    return a.clip(0, 255).round().astype(np.uint8)


def padded(picture, edge):
    canvas = Image.new("RGBA", (picture.image.width + 2 * edge, picture.image.height + 2 * edge))
    canvas.paste(picture.image, (edge, edge))
    return Picture(canvas, picture.x + edge, picture.y + edge)


# ---- filters: "name=value" behind a source in a recipe --------------------------------------------------------------

def _numbers(value):
    return [float(v) for v in value.split(",")]


def f_scale(p, value):
    return scaled(p, *_numbers(value))


def f_fit(p, value):
    """Makes the visible part as large as fits into W,H, and centres it there."""
    width, height = (_numbers(value) * 2)[:2]
    p = trimmed(p)
    p = scaled(p, min(width / p.image.width, height / p.image.height))
    canvas = Image.new("RGBA", (round(width), round(height)))
    canvas.alpha_composite(p.image, (max(0, round((width - p.image.width) / 2)), max(0, round((height - p.image.height) / 2))))
    return centred(canvas)


def f_icon(p, value):
    """A square icon of SIZE px with a thin dark line and a little shadow, so that it reads on any ground."""
    size = int(value)
    p = f_fit(p, str(round(size * 0.88)))
    p = f_outline(p, f"{max(1, size // 64)}:#2a180c")
    p = f_shadow(p, f"0,{max(1, size // 40)},{size / 60:.1f}")
    left, top = (p.image.width - size) // 2, (p.image.height - size) // 2
    return centred(p.image.crop((left, top, left + size, top + size)))


def f_at(p, value):
    """Moves the picture by pixels, y up."""
    x, y = _numbers(value)
    return Picture(p.image, p.x - x, p.y + y)


def f_cell(p, value):
    """Moves the foot by cells: the first number counts to the upper right, the second to the upper left."""
    right, left = _numbers(value)
    return Picture(p.image, p.x - 32 * (right - left), p.y + 16 * (right + left))


def f_flip(p, _):
    return Picture(p.image.transpose(Image.FLIP_LEFT_RIGHT), p.image.width - p.x, p.y)


def f_turn(p, value):
    """Turns around the middle, degrees counter-clockwise."""
    return centred(p.image.rotate(float(value), Image.BICUBIC, expand=True))


def f_crop(p, value):
    """Keeps LEFT,TOP,RIGHT,BOTTOM of the picture; the foot stays where it was."""
    box = [int(v) for v in _numbers(value)]
    return Picture(p.image.crop(box), p.x - box[0], p.y - box[1])


def f_crop_top(p, value):
    """Keeps the upper part of what is visible, 0 to 1: a head and shoulders."""
    p = trimmed(p)
    height = max(1, round(p.image.height * float(value)))
    return Picture(p.image.crop((0, 0, p.image.width, height)), p.x, p.y)


def f_window(p, value):
    """WIDTH,HEIGHT: keeps what lies around the foot as its middle."""
    width, height = (int(v) for v in _numbers(value))
    canvas = Image.new("RGBA", (width, height))
    canvas.paste(p.image, (round(width / 2 - p.x), round(height / 2 - p.y)))
    return centred(canvas)


def f_mirror(p, _):
    """Puts the picture's mirror image beside it: both ends then fit each other."""
    canvas = Image.new("RGBA", (p.image.width * 2, p.image.height))
    canvas.paste(p.image, (0, 0))
    canvas.paste(p.image.transpose(Image.FLIP_LEFT_RIGHT), (p.image.width, 0))
    return centred(canvas)


def f_shade(p, value):
    """Darkens towards the edges, 0 to 1."""
    h, w = p.image.height, p.image.width
    y, x = np.mgrid[0:h, 0:w]
    r = np.hypot((x - w / 2) / (w / 2), (y - h / 2) / (h / 2))
    a = np.asarray(p.image).astype(np.float32)
    a[..., :3] *= (1 - float(value) * ((r - 0.45) / 0.9).clip(0, 1) ** 1.5)[..., None]
    return p.with_image(Image.fromarray(a.clip(0, 255).astype(np.uint8)))


def f_tint(p, value):
    """COLOUR:STRENGTH mixes the picture's brightness in that colour into it."""
    name, _, strength = value.partition(":")
    strength = float(strength or 0.5)
    a = np.asarray(p.image).astype(np.float32)
    light = a[..., :3] @ np.array([0.3, 0.59, 0.11], np.float32)
    colour = np.array(rgb(name), np.float32)
    mean = max(colour @ np.array([0.3, 0.59, 0.11], np.float32), 30)
    dyed = light[..., None] * colour / mean
    a[..., :3] = a[..., :3] * (1 - strength) + dyed * strength
    return p.with_image(Image.fromarray(a.clip(0, 255).astype(np.uint8)))


def f_bright(p, value):
    return p.with_image(_keep_alpha(p.image, ImageEnhance.Brightness(p.image).enhance(float(value))))


def f_colourful(p, value):
    return p.with_image(_keep_alpha(p.image, ImageEnhance.Color(p.image).enhance(float(value))))


def _keep_alpha(old, new):
    new.putalpha(old.getchannel("A"))
    return new


def f_opacity(p, value):
    image = p.image.copy()
    image.putalpha(image.getchannel("A").point(lambda a: int(a * float(value))))
    return p.with_image(image)


def f_outline(p, value):
    """WIDTH[:COLOUR] draws a soft line around the picture."""
    width, _, colour = value.partition(":")
    width = float(width or 2)
    p = padded(p, int(width) + 2)
    alpha = p.image.getchannel("A")
    wide = alpha.filter(ImageFilter.MaxFilter(2 * int(width) + 1)).filter(ImageFilter.GaussianBlur(0.7))
    line = Image.new("RGBA", p.image.size, rgb(colour or "#20140c") + (0,))
    line.putalpha(wide)
    line.alpha_composite(p.image)
    return p.with_image(line)


def f_glow(p, value):
    """WIDTH[:COLOUR] lets light shine around the picture."""
    width, _, colour = value.partition(":")
    width = float(width or 6)
    p = padded(p, int(width * 2))
    alpha = p.image.getchannel("A").filter(ImageFilter.MaxFilter(3)).filter(ImageFilter.GaussianBlur(width))
    light = Image.new("RGBA", p.image.size, rgb(colour or "gold") + (0,))
    light.putalpha(alpha.point(lambda a: min(255, int(a * 1.6))))
    light.alpha_composite(p.image)
    return p.with_image(light)


def f_shadow(p, value):
    """DX,DY[,BLUR] throws a soft shadow, y down."""
    dx, dy, blur = (_numbers(value or "0,3,2") + [2])[:3]
    edge = int(abs(dx) + abs(dy) + blur * 2) + 1
    p = padded(p, edge)
    alpha = ImageChops.offset(p.image.getchannel("A"), int(dx), int(dy)).filter(ImageFilter.GaussianBlur(blur))
    shade = Image.new("RGBA", p.image.size, (10, 6, 2, 0))
    shade.putalpha(alpha.point(lambda a: int(a * 0.55)))
    shade.alpha_composite(p.image)
    return p.with_image(shade)


def f_grey(p, _):
    return f_colourful(p, "0.05")


FILTERS = {name[2:]: function for name, function in list(globals().items()) if name.startswith("f_")}
