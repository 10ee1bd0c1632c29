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
    reader = _Reader()
    for path in sorted(paths):
        reader.read(path)
    _check_names(reader.blocks)
    return reader.blocks


def _check_names(blocks):
    """A frame's name belongs to one line: pictures are found by it alone."""
    places = {}
    for entry in (entry for block in blocks if block.kind == "sheet" for entry in block.entries):
        if entry.name in places:
            raise RecipeError(f"{entry.place}: {entry.name} is already made by {places[entry.name]}")
        places[entry.name] = entry.place


class _Reader:
    def __init__(self):
        self.blocks = []
        self.names = {}               # what "set" names
        self.templates = {}           # name -> parameters and lines

    def read(self, path):
        body = None                   # of the template that is being read
        for place, line in _whole_lines(path, path.read_text().splitlines()):
            word, _, rest = line.strip().partition(" ")
            if body is not None and line[0].isspace():
                body.append(line)
                continue
            body = None
            if word == "template":                          # template unit(name, look)
                name, parameters = re.fullmatch(r"(\w+)\((.*)\)", rest.strip()).groups()
                body = []
                self.templates[name] = re.findall(r"\w+", parameters), body
            elif word == "set":                             # set gold = metal:#e0a93b
                name, _, text = rest.partition("=")
                self.names[name.strip()] = _filled(text.strip(), self.names, place)
            else:
                self._read_line(line, place, self.names)

    def _read_line(self, line, place, names):
        line = _filled(line, names, place).strip()
        word, _, rest = line.partition(" ")
        if word == "use":                                   # use unit name=goblin look="tint=red"
            name, *arguments = shlex.split(rest)
            parameters, body = self.templates[name]
            for inner in body:
                self._read_line(inner, place, names | dict.fromkeys(parameters, "") | _options(arguments))
        elif word in HEADERS:
            name, *options = shlex.split(rest)
            self.blocks.append(Block(word, name, _options(options), place))
        else:
            self._read_entries(line, place)

    def _read_entries(self, line, place):
        names, equals, rest = line.partition(" = ")
        if not equals or not self.blocks:
            raise RecipeError(f"{place}: neither a header nor NAME = ...: {line}")
        made_of, _, options = rest.partition(" ; ")
        for name, items in _expanded(names.strip()):
            own_options = _options(shlex.split(_with_items(options, items)))
            self.blocks[-1].entries.append(Entry(name, _with_items(made_of.strip(), items), own_options, place, items))


def _options(words):
    return dict(word.partition("=")[::2] for word in words)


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
