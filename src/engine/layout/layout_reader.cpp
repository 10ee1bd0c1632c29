/*
 * Layout JSON becomes a tree of `Element`s, without places yet. `element` calls itself for
 * children; a source with "use" is first merged with its shared part by `withPart`, as plain JSON,
 * and the result is read like any other element. For the rest, `kindOf` settles the kind,
 * `stylesOf` collects the matching theme styles, and `ElementKeys` answers from both while the
 * fields are filled in. Parsed parts are kept in `parts_` and copied for each use. Errors travel
 * up as exceptions, and each named element on the way puts its name in front.
 */
#include "engine/layout/layout_reader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <sstream>

#include "core/io/files.h"
#include "core/text.h"
#include "engine/layout/element_keys.h"
#include "engine/layout/theme.h"

using nlohmann::json;

namespace {

// `readChildren` pairs these with its `flows` by position, so both lists must keep the same order
// and length.
constexpr const char* flowKeys[] = {"row", "column", "grid", "stack", "cells"};
// When a part has a slot, these keys of its user go there; other keys that match no inner name go
// to the part's root.
constexpr const char* contentKeys[] = {"row",  "column", "grid", "stack", "cells", "repeat",
                                       "each", "from",   "gap",  "pad",   "align", "items"};

// `word` is what a layout writes, `style` the base name under which the theme's styles are looked
// up.
struct KindName {
    std::string_view word, style;
    ElementKind kind;
};
// The words are in lower case, as the lookups lower theirs first. "panel", "image" and "label"
// must stay, because `kindOf` uses their entries without a null check.
constexpr KindName kindNames[] = {
    {"panel", "panel", ElementKind::Panel},
    {"image", "image", ElementKind::Image},
    {"img", "image", ElementKind::Image},
    {"icon", "image", ElementKind::Image},
    {"logo", "image", ElementKind::Image},
    {"label", "label", ElementKind::Label},
    {"lable", "label", ElementKind::Label},
    {"lbl", "label", ElementKind::Label},
    {"atlaslabel", "label", ElementKind::Label},
    {"digits", "label", ElementKind::Label},
    {"rich", "rich", ElementKind::Label},
    {"button", "button", ElementKind::Button},
    {"btn", "button", ElementKind::Button},
    {"checkbox", "check", ElementKind::Check},
    {"check", "check", ElementKind::Check},
    {"textfield", "field", ElementKind::Field},
    {"field", "field", ElementKind::Field},
    {"progressbar", "progress", ElementKind::Progress},
    {"progress", "progress", ElementKind::Progress},
    {"pbar", "progress", ElementKind::Progress},
    {"listview", "list", ElementKind::List},
    {"list", "list", ElementKind::List},
    {"scrollview", "scroll", ElementKind::Scroll},
    {"scroll", "scroll", ElementKind::Scroll},
    {"pageview", "page", ElementKind::Page},
    {"page", "page", ElementKind::Page},
};

const KindName* kindCalled(std::string_view word) {
    const auto found = std::ranges::find(kindNames, word, &KindName::word);
    // Points into the constant table, so the result stays valid; null means that the word is
    // unknown.
    return found == std::end(kindNames) ? nullptr : &*found;
}

// "btn_close", "BTN_close" and "btnShop1" are buttons.
const KindName* kindOfName(std::string_view name) {
    const auto isEnd = [](char c) {
        return c == '_' || c == ' ' || c == '#' || std::isdigit(static_cast<unsigned char>(c));
    };
    // The first try cuts at a separator or digit: "BTN_close" gives "btn". "btnShop1" gives
    // "btnshop", which is no kind, so the second try below cuts at the first character that is not
    // a small letter and finds "btn". Starting at 1 lets "BtnShop" pass as well. A kind word
    // further back, as in "close_btn", does not count.
    const auto end = std::ranges::find_if(name, isEnd) - name.begin();
    if (const KindName* kind = kindCalled(lowerCase(name.substr(0, end)))) return kind;
    std::size_t word = 1;
    while (word < name.size() && std::islower(static_cast<unsigned char>(name[word]))) ++word;
    return kindCalled(lowerCase(name.substr(0, word)));
}

bool isPicture(std::string_view text) {
    return text.ends_with(".png") || text.ends_with(".jpg") || text.ends_with(".webp");
}

const KindName& kindOf(const json& source, const Theme& theme) {
    // The order decides: a written type wins and must be known, then the name, then a flow key,
    // then a picture, then text. What is left is a panel.
    if (const auto type = source.find("type"); type != source.end()) {
        std::string word = lowerCase(type->get<std::string>());
        std::erase(word, ' ');
        if (const KindName* kind = kindCalled(word)) return *kind;
        throw std::runtime_error(fmt::format("there is no type \"{}\"", type->get<std::string>()));
    }
    if (const auto name = source.find("name"); name != source.end())
        if (const KindName* kind = kindOfName(name->get<std::string>())) return *kind;
    for (const char* key : flowKeys)
        if (source.contains(key)) return *kindCalled("panel");
    const auto sample = source.find("sample");
    // The sample can also be a number, as for a list's rows, so it is checked before it is read as
    // a string.
    const bool samplePicture = sample != source.end() && sample->is_string() &&
                               (isPicture(sample->get<std::string>()) || theme.isIcon(sample->get<std::string>()));
    if (source.contains("image") || samplePicture) return *kindCalled("image");
    return *kindCalled(source.contains("text") || source.contains("sample") ? "label" : "panel");
}

// Puts the number of a repeated element in place of '#', in names only: colours are written with a '#', too.
void numberNames(json& source, const std::string& number) {
    if (source.is_array()) {
        for (auto& item : source) numberNames(item, number);
        return;
    }
    if (!source.is_object()) return;
    const auto fill = [&](json& value) {
        if (!value.is_string()) return;
        auto text = value.get<std::string>();
        // Goes on behind the inserted number, so each '#' in the name is replaced once.
        for (auto at = text.find('#'); at != std::string::npos; at = text.find('#', at + number.size()))
            text.replace(at, 1, number);
        value = text;
    };
    // "each" is left alone because a repeated element inside this one puts in its own numbers
    // later. In "names" the new names are filled, not the keys. A tag of exactly "#" becomes a
    // number.
    for (auto& [key, value] : source.items()) {
        if (key == "name")
            fill(value);
        else if (key == "tag" && value == "#")
            value = std::stoi(number);
        else if (key == "names")
            for (auto& name : value) fill(name);
        else if (key != "each")
            numberNames(value, number);
    }
}

// The element with this name anywhere in a part. `holder` becomes the list that it stands in.
json* findNamed(json& source, const std::string& name, json** holder = nullptr, json* above = nullptr) {
    // The element itself comes before what is below it, and the first match ends the search.
    if (source.is_object() && source.value("name", "") == name) {
        if (holder) *holder = above;
        return &source;
    }
    if (!source.is_structured()) return nullptr;
    for (auto& item : source)
        if (json* found = findNamed(item, name, holder, source.is_array() ? &source : above)) return found;
    return nullptr;
}

json* findSlot(json& source) {
    if (source.is_object() && source.contains("slot")) return &source;
    if (!source.is_structured()) return nullptr;
    for (auto& item : source)
        if (json* found = findSlot(item)) return found;
    return nullptr;
}

void fillIn(json& inner, const json& content, const Theme& theme) {
    // Merges key by key: what the content gives replaces the part's value, and other keys stay.
    // Content that is no object becomes the picture or the text, depending on the kind.
    if (content.is_object()) return inner.update(content);
    inner.erase("sample");
    inner[kindOf(inner, theme).kind == ElementKind::Image ? "image" : "text"] = content;
}

void applyNames(json& part, const json& names) {
    // The entries work one after the other on the same part, so a name given by one can be found
    // by a later one. Null takes the element out of its list.
    for (const auto& [inner, name] : names.items()) {
        json* holder = nullptr;
        json* found = findNamed(part, inner, &holder);
        if (!found) throw std::runtime_error(fmt::format("the part has no \"{}\"", inner));
        if (!name.is_null())
            (*found)["name"] = name;
        else if (holder)
            holder->erase(holder->begin() + (found - &holder->front()));
    }
}

std::vector<const json*> stylesOf(const json& source, const KindName& kind, const Theme& theme) {
    std::vector<const json*> styles;
    const std::string base(kind.style);
    // The theme may lack the base style or "label.number", and nulls are dropped at the end. A
    // style that the layout asks for by name must exist.
    if (const json* style = theme.style(base)) styles.push_back(style);
    if (kind.word == "atlaslabel" || kind.word == "digits") styles.push_back(theme.style("label.number"));
    std::istringstream words(source.value("style", ""));
    for (std::string word; words >> word;) {
        // For a label, "big" and "label.big" both mean "label.big".
        const json* style = theme.style(word.starts_with(base + ".") ? word : base + "." + word);
        if (!style) throw std::runtime_error(fmt::format("the theme has no style \"{}\" for a {}", word, base));
        styles.push_back(style);
    }
    std::erase(styles, nullptr);
    return styles;
}

}  // namespace

LayoutReader::LayoutReader(const Files& files, const Theme& theme) : files_(files), theme_(theme) {}
LayoutReader::~LayoutReader() = default;

Element LayoutReader::readFile(std::string_view name) {
    const auto text = files_.read(name);
    if (!text) throw std::runtime_error("there is no such file");
    return readText(*text);
}

Element LayoutReader::readText(std::string_view text) {
    try {
        // The last argument lets layouts contain comments.
        return element(json::parse(text, nullptr, true, true));
    } catch (const json::exception& error) {
        // `json::exception` is no `runtime_error`, so it is turned into one for the callers.
        throw std::runtime_error(error.what());
    }
}

Element LayoutReader::element(const json& source) {
    if (source.is_string()) {
        const auto word = source.get<std::string>();
        // A bare string is short for an icon of 36 by 36 or a label. It goes through `element`
        // again, so the styles apply to it as well.
        if (theme_.isIcon(word)) return element({{"type", "image"}, {"image", word}, {"size", {36, 36}}});
        return element({{"type", "label"}, {"text", word}});
    }
    if (!source.is_object()) throw std::runtime_error("an element is an object or a text, not " + source.dump());
    // If the part's root has a "use" of its own, the merged result still has it and is expanded in
    // the next call.
    if (source.contains("use")) return element(withPart(source));

    Element result;
    result.name = source.value("name", "");
    try {
        if (const auto key = unknownKey(source); !key.empty())
            throw std::runtime_error(fmt::format("nobody knows the key \"{}\"", key));
        const KindName& kind = kindOf(source, theme_);
        result.kind = kind.kind;
        result.tag = source.value("tag", -1);
        // `keys` holds a reference to `source` and pointers to the styles, so it must not outlive
        // them.
        const ElementKeys keys(source, stylesOf(source, kind, theme_), theme_);
        readPlace(result, keys);
        readLook(result, keys, theme_);
        readTextKeys(result, keys);
        result.value = keys.number("value", 0);
        result.checked = keys.flag("checked");
        result.across = keys.flag("across");
        readChildren(result, keys);
    } catch (const std::exception& error) {
        if (result.name.empty()) throw;
        // An error in "close" inside "shop" reads "shop: close: ...". Elements without a name pass
        // it on unchanged.
        throw std::runtime_error(fmt::format("{}: {}", result.name, error.what()));
    }
    return result;
}

void LayoutReader::readChildren(Element& result, const ElementKeys& keys) {
    constexpr Flow flows[] = {Flow::Row, Flow::Column, Flow::Grid, Flow::Stack, Flow::Grid};
    const json& source = keys.own();
    // Children come from the element's own keys, not from its styles. Several flow keys may stand
    // together: "grid" with [4, 2] sets columns and rows, and "cells" brings the children.
    for (std::size_t i = 0; i < std::size(flowKeys); ++i) {
        const auto found = source.find(flowKeys[i]);
        if (found == source.end()) continue;
        result.flow = flows[i];
        // A number asks for that many copies of "each".
        if (found->is_number())
            addRepeated(result, keys, found->get<int>());
        else if (std::string_view(flowKeys[i]) == "grid") {
            // At least 1, because the arrangement divides by it. Rows may be left out and count as
            // 1.
            result.columns = std::max(1, found->at(0).get<int>());
            result.rows = found->size() > 1 ? found->at(1).get<int>() : 1;
        } else
            for (const auto& child : *found) result.children.push_back(element(child));
    }
    // Checked before the row model, so a list with "repeat" gets real children instead.
    if (const auto count = source.find("repeat"); count != source.end())
        addRepeated(result, keys, count->get<int>());
    else if (result.kind == ElementKind::List && source.contains("each")) {
        // Read once and without numbering, so a '#' in its names stays.
        result.rowModel = std::make_shared<Element>(element(source["each"]));
        result.sampleRows = static_cast<int>(keys.number("sample", 3));
    }
    // The content of a button stands in its middle and stays there when a price gets longer.
    const bool centred = result.kind == ElementKind::Button && !keys.find("align");
    if (centred) result.align = Align::Center;
    // Only a row can pack. "pack" decides if it is given; otherwise a button without "align"
    // packs.
    result.pack = result.flow == Flow::Row && (keys.find("pack") ? keys.flag("pack") : centred);
}

void LayoutReader::addRepeated(Element& result, const ElementKeys& keys, int count) {
    const int from = static_cast<int>(keys.number("from", 1));
    for (int i = 0; i < count; ++i) {
        // Numbering changes the JSON in place, so each round needs a fresh copy. With "from" 5 and
        // a count of 3 the numbers are 5, 6 and 7. A count of 0 adds nothing and needs no "each".
        json copy = keys.own().at("each");
        numberNames(copy, std::to_string(from + i));
        result.children.push_back(element(copy));
    }
}

// A shared part with the names, texts and content that its user gives it.
json LayoutReader::withPart(const json& user) {
    const auto name = user.at("use").get<std::string>();
    // A copy, so that the changes below do not reach the stored part.
    json result = part(name);
    json* slot = findSlot(result);
    for (const auto& [key, value] : user.items()) {
        if (key == "use" || key == "names" || key == "name") continue;
        // Inner names go before ordinary keys: if the part has an element named "text", the user's
        // "text" fills that one and not the root.
        json* inner = findNamed(result, key);
        const bool isContent = std::ranges::find(contentKeys, key) != std::end(contentKeys);
        if (inner && value.is_null())
            applyNames(result, {{key, nullptr}});
        else if (inner)
            fillIn(*inner, value, theme_);
        else
            (isContent && slot ? *slot : result)[key] = value;
    }
    // Renaming waits until the loop is done, because the user's keys go by the part's own names.
    // The root gets its new name last for the same reason.
    if (user.contains("names")) applyNames(result, user["names"]);
    if (user.contains("name")) result["name"] = user["name"];
    return result;
}

const json& LayoutReader::part(const std::string& name) {
    // Makes an empty entry if there is none. If reading or parsing fails, it stays empty and the
    // next request tries again.
    auto& known = parts_[name];
    if (!known) {
        const auto text = files_.read("res/ui/parts/" + name + ".json");
        if (!text) throw std::runtime_error(fmt::format("there is no part \"{}\"", name));
        known = std::make_unique<json>(json::parse(*text, nullptr, true, true));
    }
    return *known;
}
