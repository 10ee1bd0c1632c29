/*
 * Turns a value in memory into JSON text and back, guided by a TypeLayout that gives the kind of
 * the value and the offsets of its fields. Writing appends straight to one string: writeJson picks
 * a writer by kind, and those for records, items and optionals call writeJson again for what they
 * hold. Reading first parses the whole text into a tree, then read and readRecord walk tree and
 * layout side by side. Both directions must agree on each form, such as hex objects for texts and
 * quoted numbers for map keys.
 */
#include "server/store/json.h"

#include <fmt/format.h>

#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/text.h"

namespace server {
namespace {

using Json = nlohmann::json;

void writeInteger(std::string& out, std::int64_t number) {
    const fmt::format_int digits(number);
    out.append(digits.data(), digits.size());
}

// JSON has no form for bytes that aren't UTF-8: they become {"hex": "..."}.
void writeText(std::string& out, const std::string& text) {
    // The dump adds the quotes and escapes. Other bytes become two hex digits each, high half
    // first: the bytes 0xff 0x0a give {"hex":"ff0a"}, which readText turns back.
    if (isUtf8(text)) {
        out += Json(text).dump(-1, ' ', false, Json::error_handler_t::replace);
        return;
    }
    out += R"({"hex":")";
    // The byte has to be unsigned: from a signed char, 0xff would shift to a negative index.
    for (const unsigned char byte : text) out += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    out += "\"}";
}

// Every member is followed by a comma: the last one gives way to the bracket.
void closeWith(std::string& out, char bracket) {
    // After an empty record or list the last character is still the opening bracket, so nothing is
    // removed: "[" becomes "[]", and "[1,2," becomes "[1,2]".
    if (out.back() == ',') out.pop_back();
    out += bracket;
}

void writeRecord(std::string& out, const TypeLayout& type, const void* value) {
    out += '{';
    for (const FieldLayout& field : type.fields) {
        out += '"';
        // The name goes out without escaping, so a field name can't hold quotes, backslashes or
        // control characters.
        out += field.name;
        out += "\":";
        writeJson(out, *field.type, static_cast<const std::byte*>(value) + field.offset);
        out += ',';
    }
    closeWith(out, '}');
}

void writeItems(std::string& out, const TypeLayout& type, const void* value) {
    out += type.kind == TypeLayout::Map ? '{' : '[';
    type.visit(value, [&](std::int64_t key, const void* item) {
        // JSON allows nothing but strings as member names, so the key 7 is written as "7", and
        // read turns it back with stoll. A list ignores the key.
        if (type.kind == TypeLayout::Map) {
            out += '"';
            writeInteger(out, key);
            out += "\":";
        }
        writeJson(out, *type.item, item);
        out += ',';
    });
    closeWith(out, type.kind == TypeLayout::Map ? '}' : ']');
}

void writeOptional(std::string& out, const TypeLayout& type, const void* value) {
    const std::size_t before = out.size();
    type.visit(value, [&](std::int64_t, const void* item) { writeJson(out, *type.item, item); });
    // Whatever writeJson writes takes at least one character, so an unchanged length means that
    // visit found no item.
    if (out.size() == before) out += "null";
}

std::string readText(const Json& json) {
    if (!json.is_object()) return json.get<std::string>();
    const auto& hex = json.at("hex").get_ref<const std::string&>();
    std::string bytes;
    // Two digits make one byte: "4142" gives "AB". A pair that doesn't begin with a number makes
    // stoi throw, and so the whole reading fails.
    for (std::size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(hex.substr(i, 2), nullptr, 16));
    return bytes;
}

// Declared ahead because read and readRecord call each other. Nested calls leave `other` at its
// empty default, which is why unknown members below the outermost object are dropped without a
// word.
void read(const Json& json, const TypeLayout& type, void* value, const OtherMember& other = {});

void readRecord(const Json& json, const TypeLayout& type, void* value, const OtherMember& other) {
    for (const auto& [name, member] : json.get_ref<const Json::object_t&>()) {
        const FieldLayout* known = nullptr;
        for (const FieldLayout& field : type.fields)
            if (name == field.name) known = &field;
        if (known)
            read(member, *known->type, static_cast<std::byte*>(value) + known->offset);
        else if (other)
            other(name, member.dump());
    }
}

void read(const Json& json, const TypeLayout& type, void* value, const OtherMember& other) {
    // Has to come before the switch: lists, maps and optionals are filled with add, so what they
    // held before would otherwise mix with what is read.
    if (type.clear) type.clear(value);
    switch (type.kind) {
        case TypeLayout::Bool: *static_cast<bool*>(value) = json.get<bool>(); break;
        case TypeLayout::Double: *static_cast<double*>(value) = json.get<double>(); break;
        case TypeLayout::Text: *static_cast<std::string*>(value) = readText(json); break;
        case TypeLayout::Record: readRecord(json, type, value, other); break;
        case TypeLayout::Optional:
            // A null adds nothing, which leaves the optional empty once it has been cleared.
            if (!json.is_null()) read(json, *type.item, type.add(value, 0));
            break;
        case TypeLayout::List:
            for (const Json& item : json.get_ref<const Json::array_t&>()) read(item, *type.item, type.add(value, 0));
            break;
        case TypeLayout::Map:
            for (const auto& [key, item] : json.get_ref<const Json::object_t&>())
                read(item, *type.item, type.add(value, std::stoll(key)));
            break;
        default:
            // Without this check get would quietly cut 2.5 down to 2. Even 2.0 is refused, since
            // the parser takes it for a floating-point number.
            if (!json.is_number_integer()) throw std::runtime_error("a whole number is none");
            setInteger(type, value, json.get<std::int64_t>());
    }
}

}  // namespace

// Written by hand, because every request does it: a tree of JSON values takes many times as long.
void writeJson(std::string& out, const TypeLayout& type, const void* value) {
    switch (type.kind) {
        case TypeLayout::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
        case TypeLayout::Double: {
            const double number = *static_cast<const double*>(value);
            // JSON has no NaN and no infinity, so these are saved as 0 and come back as 0.
            out += fmt::to_string(std::isfinite(number) ? number : 0);
            break;
        }
        case TypeLayout::Text: writeText(out, *static_cast<const std::string*>(value)); break;
        case TypeLayout::Record: writeRecord(out, type, value); break;
        case TypeLayout::Optional: writeOptional(out, type, value); break;
        case TypeLayout::List:
        case TypeLayout::Map: writeItems(out, type, value); break;
        default: writeInteger(out, integerAt(type, value));
    }
}

void readJson(std::string_view text, const TypeLayout& type, void* value, const OtherMember& other) {
    // Text that isn't JSON throws before the value is touched. A member of the wrong type throws
    // in the middle of the walk, when earlier members have already been replaced, so a caller
    // should drop the value then.
    read(Json::parse(text), type, value, other);
}

}  // namespace server
