"""Reads the recipes: text files that say which picture is made of what (the format is described in art/README.md)."""
import itertools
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
    items: tuple = ()             # what its name was expanded with: the level, the facing


@dataclass
class Block:
    """A header line and the entries under it."""
    kind: str                     # one of HEADERS
    name: str
    options: dict
    place: str
    entries: list = field(default_factory=list)


HEADERS = {"sheet", "figure", "pictures", "sounds"}


def read_recipes(paths):
    blocks, names, templates = [], {}, {}
    for path in sorted(paths):
        _read_file(path, path.read_text().splitlines(), blocks, names, templates)
    _check_names(blocks)
    return blocks


def _check_names(blocks):
    """A frame's name belongs to one line: pictures are found by it alone."""
    places = {}
    for entry in (e for block in blocks if block.kind == "sheet" for e in block.entries):
        if entry.name in places:
            raise RecipeError(f"{entry.place}: {entry.name} is already made by {places[entry.name]}")
        places[entry.name] = entry.place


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
        else:
            _read_line(line, place, blocks, names, templates)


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


def _read_line(line, place, blocks, names, templates):
    line = _filled(line, names, place)
    word, _, rest = line.strip().partition(" ")
    if word == "use":                                   # use unit body=goblin look="tint=red"
        name, *arguments = shlex.split(rest)
        parameters, body = templates[name]
        given = {p: "" for p in parameters} | dict(a.partition("=")[::2] for a in arguments)
        for inner in body:
            _read_line(inner, place, blocks, names | given, templates)
        return
    if word in HEADERS:
        name, *options = shlex.split(rest)
        blocks.append(Block(word, name, dict(o.partition("=")[::2] for o in options), place))
        return
    name, equals, rest = line.strip().partition(" = ")
    if not equals or not blocks:
        raise RecipeError(f"{place}: neither a header nor NAME = ...: {line.strip()}")
    made_of, _, options = rest.partition(" ; ")
    for one_name, items in _expanded(name.strip()):
        blocks[-1].entries.append(Entry(
            one_name, _with_items(made_of.strip(), items),
            dict(o.partition("=")[::2] for o in shlex.split(_with_items(options, items))), place, items))


def _filled(text, names, place):
    def value(match):
        if match[1] not in names:
            raise RecipeError(f"{place}: <{match[1]}> is not known")
        return names[match[1]]
    return re.sub(r"<(\w+)>", value, text)


def _expanded(name):
    """"run{1-8}" gives run1 to run8, "btn_{red,blue}" one for each word, and with each the words that stand for it."""
    groups = re.findall(r"\{([^}]*)\}", name)
    for items in itertools.product(*map(_items, groups)):
        filled = iter(items)
        yield re.sub(r"\{[^}]*\}", lambda _: next(filled), name), items


def _items(text):
    ends = re.fullmatch(r"(\d+)-(\d+)", text)
    if not ends:
        return text.split(",")
    return [str(number).zfill(len(ends[1])) for number in range(int(ends[1]), int(ends[2]) + 1)]


def _with_items(text, items):
    """Fills "{}" with the first item, "{2}" with the second; "{+1}" and "{2+1}" add to a number."""
    def value(match):
        item = items[int(match[1] or 1) - 1]
        return str(int(item) + int(match[2])) if match[2] else item
    return re.sub(r"\{(\d*)([+-]\d+)?\}", value, text) if items else text
