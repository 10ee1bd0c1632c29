"""Reads the recipes: text files that say which picture is made of what (the format is described in art/README.md)."""
import re
import shlex
from dataclasses import dataclass, field


class RecipeError(Exception):
    pass


@dataclass
class Entry:
    """One line: a name, what it is made of, and options."""
    name: str
    made_of: str
    options: dict
    place: str


@dataclass
class Block:
    """A header line and the entries under it."""
    kind: str                     # sheet, figure, pictures, parts, sounds, particles
    name: str
    options: dict
    place: str
    entries: list = field(default_factory=list)


HEADERS = {"sheet", "figure", "pictures", "sounds", "particles"}


def read_recipes(paths):
    blocks, names, templates = [], {}, {}
    for path in sorted(paths):
        _read_file(path, path.read_text().splitlines(), blocks, names, templates)
    return blocks


def _read_file(path, lines, blocks, names, templates):
    template = None
    for place, line in _whole_lines(path, lines):
        indented = line[0].isspace()
        word, _, rest = line.strip().partition(" ")
        if template is not None and indented:
            templates[template][1].append(line)
            continue
        template = None
        if word == "template":                          # template unit(body, look)
            name, parameters = re.fullmatch(r"(\w+)\((.*)\)", rest.strip()).groups()
            templates[name] = ([p.strip() for p in parameters.split(",") if p.strip()], [])
            template = name
        elif word == "set":                             # set gold = metal:#e0a93b
            name, _, text = rest.partition("=")
            names[name.strip()] = _filled(text.strip(), names, place)
        elif word == "use":                             # use unit body=goblin look="tint=red"
            name, *arguments = shlex.split(_filled(rest, names, place))
            parameters, body = templates[name]
            given = {p: "" for p in parameters} | dict(a.partition("=")[::2] for a in arguments)
            for inner in body:
                _read_line(inner, place, blocks, names | given)
        else:
            _read_line(line, place, blocks, names)


def _whole_lines(path, lines):
    """Lines without comments; one that ends with a backslash goes on in the next."""
    held = ""
    for number, line in enumerate(lines, 1):
        line = re.sub(r"(^|\s)#(\s.*)?$", "", line).rstrip()
        if line.endswith("\\"):
            held += (line[:-1] if not held else line[:-1].strip()) + " "
            continue
        line = held + (line.strip() if held else line)
        held = ""
        if line.strip():
            yield f"{path.name}:{number}", line


def _read_line(line, place, blocks, names):
    line = _filled(line, names, place)
    word, _, rest = line.strip().partition(" ")
    if word in HEADERS:
        name, *options = shlex.split(rest)
        blocks.append(Block(word, name, dict(o.partition("=")[::2] for o in options), place))
        return
    name, equals, rest = line.strip().partition(" = ")
    if not equals or not blocks:
        raise RecipeError(f"{place}: neither a header nor NAME = ...: {line.strip()}")
    made_of, _, options = rest.partition(" ; ")
    for one_name, item in _expanded(name.strip()):
        blocks[-1].entries.append(Entry(
            one_name, made_of.strip().replace("{}", item),
            dict(o.partition("=")[::2] for o in shlex.split(options.replace("{}", item))), place))


def _filled(text, names, place):
    def value(match):
        if match[1] not in names:
            raise RecipeError(f"{place}: <{match[1]}> is not known")
        return names[match[1]]
    return re.sub(r"<(\w+)>", value, text)


def _expanded(name):
    """"run{1-8}" gives run1 to run8, "btn_{red,blue}" one for each word; the item fills "{}" in the rest."""
    match = re.search(r"\{([^}]*)\}", name)
    if not match:
        return [(name, "")]
    text = match[1]
    numbers = re.fullmatch(r"(\d+)-(\d+)", text)
    items = [str(n).zfill(len(numbers[1])) for n in range(int(numbers[1]), int(numbers[2]) + 1)] if numbers else text.split(",")
    return [(name[:match.start()] + item + name[match.end():], item) for item in items]
