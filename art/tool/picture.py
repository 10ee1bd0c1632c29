"""A picture with the pixel that stands on the ground, and what can be done to it.

The filters, "name=value" behind a source in a recipe, are the functions that start with f_.
"""
from dataclasses import dataclass

import numpy as np
from PIL import Image, ImageChops, ImageEnhance, ImageFilter

COLOURS = {
    "red": "#c8372d", "blue": "#3f74c9", "green": "#4f9a3a", "gold": "#e8b33a", "purple": "#8a4fc0",
    "orange": "#e07a2a", "white": "#f4efe2", "black": "#191410", "grey": "#8b8b90", "teal": "#2f9a94", "ice": "#9fd8ff",
}
BRIGHTNESS = np.array([0.3, 0.59, 0.11], np.float32)        # what red, green and blue add to it


def rgb(name):
    """A colour by its name here or as #rrggbb, as three numbers from 0 to 255."""
    text = COLOURS.get(name, name).lstrip("#")
    return tuple(int(text[i:i + 2], 16) for i in (0, 2, 4))


def hexed(colour):
    """Three numbers as #rrggbb."""
    return "#{:02x}{:02x}{:02x}".format(*colour)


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


def as_image(pixels):
    """Of an array of numbers around 0 to 255."""
    return Image.fromarray(pixels.clip(0, 255).astype(np.uint8))


def mixed(below, above, share):
    """Of colours: those below where `share` is 0, those above where it is 1."""
    return below * (1 - share[..., None]) + above * share[..., None]


def visible_box(image, breath=3):
    """Left, top, right and bottom of all whose alpha is above `breath`; of an empty picture its first pixel."""
    return image.getchannel("A").point(lambda alpha: 255 if alpha > breath else 0).getbbox() or (0, 0, 1, 1)


def trimmed(picture):
    box = visible_box(picture.image)
    return Picture(picture.image.crop(box), picture.x - box[0], picture.y - box[1])


def padded(picture, edge):
    canvas = Image.new("RGBA", (picture.image.width + 2 * edge, picture.image.height + 2 * edge))
    canvas.paste(picture.image, (edge, edge))
    return Picture(canvas, picture.x + edge, picture.y + edge)


def stacked(layers):
    """Puts pictures on each other, foot on foot."""
    if len(layers) == 1:
        return layers[0]
    left = max(layer.x for layer in layers)
    top = max(layer.y for layer in layers)
    right = max(layer.image.width - layer.x for layer in layers)
    bottom = max(layer.image.height - layer.y for layer in layers)
    canvas = Image.new("RGBA", (int(np.ceil(left + right)), int(np.ceil(top + bottom))))
    for layer in layers:
        canvas.alpha_composite(layer.image, (max(0, round(left - layer.x)), max(0, round(top - layer.y))))
    return Picture(canvas, left, top)


def scaled(picture, factor_x, factor_y=None):
    old = picture.image
    size = (max(1, round(old.width * factor_x)), max(1, round(old.height * (factor_y or factor_x))))
    image = Image.fromarray(_unmultiply(np.asarray(Image.fromarray(_premultiply(old)).resize(size, Image.LANCZOS))))
    if factor_x > 1.15:                                     # an enlarged picture needs its edges back
        image = _with_alpha_of(image, image.filter(ImageFilter.UnsharpMask(1.2, 70, 2)))
    return Picture(image, picture.x * size[0] / old.width, picture.y * size[1] / old.height)


def _premultiply(image):
    pixels = np.asarray(image).astype(np.float32)
    pixels[..., :3] *= pixels[..., 3:] / 255
    return pixels.round().astype(np.uint8)


def _unmultiply(pixels):
    pixels = pixels.astype(np.float32)
    alpha = pixels[..., 3:]
    pixels[..., :3] = np.where(alpha > 0, pixels[..., :3] * 255 / np.maximum(alpha, 1), 0)
    return pixels.clip(0, 255).round().astype(np.uint8)


def reduced(image, times):
    """Makes a picture small that was drawn so many times as large, without dark fringes."""
    pixels = np.asarray(image).astype(np.float32)
    height, width = pixels.shape[0] // times, pixels.shape[1] // times
    pixels = pixels[:height * times, :width * times]
    alpha = pixels[..., 3:]
    premultiplied = np.concatenate([pixels[..., :3] * alpha, alpha], -1)
    summed = premultiplied.reshape(height, times, width, times, 4).sum((1, 3))
    colour = summed[..., :3] / np.maximum(summed[..., 3:], 1)
    return as_image(np.concatenate([colour, summed[..., 3:] / times ** 2], -1).round())


def _with_alpha_of(old, new):
    new.putalpha(old.getchannel("A"))
    return new


def _on_ground(picture, colour, alpha):
    """Lays the picture on a colour that shows as far as `alpha` says."""
    ground = Image.new("RGBA", picture.image.size, colour + (0,))
    ground.putalpha(alpha)
    ground.alpha_composite(picture.image)
    return picture.with_image(ground)


# ---- filters: place and size -----------------------------------------------------------------------------------------

def _numbers(value):
    return [float(number) for number in value.split(",")]


def f_scale(picture, value):
    return scaled(picture, *_numbers(value))


def f_fit(picture, value):
    """Makes the visible part as large as fits into W,H, and centres it there."""
    width, height = (_numbers(value) * 2)[:2]
    picture = trimmed(picture)
    image = scaled(picture, min(width / picture.image.width, height / picture.image.height)).image
    canvas = Image.new("RGBA", (round(width), round(height)))
    left, top = round((width - image.width) / 2), round((height - image.height) / 2)
    canvas.alpha_composite(image, (max(0, left), max(0, top)))
    return centred(canvas)


def f_icon(picture, value):
    """A square icon of SIZE px with a thin dark line and a little shadow, so that it reads on any ground."""
    size = int(value)
    picture = f_fit(picture, str(round(size * 0.88)))
    picture = f_outline(picture, f"{max(1, size // 64)}:#2a180c")
    image = f_shadow(picture, f"0,{max(1, size // 40)},{size / 60:.1f}").image
    left, top = (image.width - size) // 2, (image.height - size) // 2
    return centred(image.crop((left, top, left + size, top + size)))


def f_at(picture, value):
    """Moves the picture by pixels, y up."""
    x, y = _numbers(value)
    return Picture(picture.image, picture.x - x, picture.y + y)


def f_flip(picture, _):
    image = picture.image
    return Picture(image.transpose(Image.FLIP_LEFT_RIGHT), image.width - picture.x, picture.y)


def f_turn(picture, value):
    """Turns around the middle, degrees counter-clockwise."""
    return centred(picture.image.rotate(float(value), Image.BICUBIC, expand=True))


def f_crop(picture, value):
    """Keeps LEFT,TOP,RIGHT,BOTTOM of the picture; the foot stays where it was."""
    box = [int(number) for number in _numbers(value)]
    return Picture(picture.image.crop(box), picture.x - box[0], picture.y - box[1])


def f_window(picture, value):
    """WIDTH,HEIGHT: keeps what lies around the foot as its middle."""
    width, height = (int(number) for number in _numbers(value))
    canvas = Image.new("RGBA", (width, height))
    canvas.paste(picture.image, (round(width / 2 - picture.x), round(height / 2 - picture.y)))
    return centred(canvas)


# ---- filters: colour -------------------------------------------------------------------------------------------------

def f_tint(picture, value):
    """COLOUR:STRENGTH mixes the picture's brightness in that colour into it."""
    name, _, strength = value.partition(":")
    strength = float(strength or 0.5)
    pixels = np.asarray(picture.image).astype(np.float32)
    colour = np.array(rgb(name), np.float32)
    dyed = (pixels[..., :3] @ BRIGHTNESS)[..., None] * colour / max(colour @ BRIGHTNESS, 30)
    pixels[..., :3] = pixels[..., :3] * (1 - strength) + dyed * strength
    return picture.with_image(as_image(pixels))


def f_bright(picture, value):
    image = picture.image
    return picture.with_image(_with_alpha_of(image, ImageEnhance.Brightness(image).enhance(float(value))))


def f_colourful(picture, value):
    image = picture.image
    return picture.with_image(_with_alpha_of(image, ImageEnhance.Color(image).enhance(float(value))))


def f_grey(picture, _):
    return f_colourful(picture, "0.05")


def f_opacity(picture, value):
    image = picture.image.copy()
    image.putalpha(image.getchannel("A").point(lambda alpha: int(alpha * float(value))))
    return picture.with_image(image)


def f_solid(picture, value):
    """LEAST: takes away what is less opaque (0 to 255), such as the ground that somebody stands on."""
    least = int(value)
    image = picture.image.copy()
    image.putalpha(image.getchannel("A").point(lambda alpha: max(0, alpha - least) * 255 // (255 - least)))
    return picture.with_image(image)


# ---- filters: what lies around it ------------------------------------------------------------------------------------

def f_outline(picture, value):
    """WIDTH[:COLOUR] draws a soft line around the picture."""
    width, _, colour = value.partition(":")
    width = int(float(width or 2))
    picture = padded(picture, width + 2)
    wide = picture.image.getchannel("A").filter(ImageFilter.MaxFilter(2 * width + 1))
    return _on_ground(picture, rgb(colour or "#20140c"), wide.filter(ImageFilter.GaussianBlur(0.7)))


def f_glow(picture, value):
    """WIDTH[:COLOUR] lets light shine around the picture."""
    width, _, colour = value.partition(":")
    width = float(width or 6)
    picture = padded(picture, int(width * 2))
    soft = picture.image.getchannel("A").filter(ImageFilter.MaxFilter(3)).filter(ImageFilter.GaussianBlur(width))
    return _on_ground(picture, rgb(colour or "gold"), soft.point(lambda alpha: min(255, int(alpha * 1.6))))


def f_shadow(picture, value):
    """DX,DY[,BLUR] throws a soft shadow, y down."""
    dx, dy, blur = (_numbers(value or "0,3,2") + [2])[:3]
    picture = padded(picture, int(abs(dx) + abs(dy) + blur * 2) + 1)
    fallen = ImageChops.offset(picture.image.getchannel("A"), int(dx), int(dy)).filter(ImageFilter.GaussianBlur(blur))
    return _on_ground(picture, (10, 6, 2), fallen.point(lambda alpha: int(alpha * 0.55)))
