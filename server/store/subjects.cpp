/*
 * Saves and restores the values that features keep with an account, without knowing their types.
 * Each type is introduced under a name with functions that give its layout, a new value and the
 * address of the value inside a std::any. write adds the values as marked members to the account's
 * JSON object, and read takes such members back one at a time. Members of unknown name are held as
 * text and written out again.
 */
#include "server/store/subjects.h"

#include <stdexcept>

#include "server/store/dates.h"

namespace server {
namespace {

constexpr char mark = '+';  // before a subject's name, so that it never meets a field of the account

std::map<std::string_view, Subjects::Type>& types() {
    static std::map<std::string_view, Subjects::Type> types;
    return types;
}

std::string textOf(const Subjects::Type& type, const std::any& value) {
    std::string text;
    writeJson(text, type.layout(), type.valueIn(value));
    return text;
}

void writeMember(std::string& out, std::string_view name, const std::string& json) {
    // Starts with a comma, so `out` must be an open object that has a member already; the caller
    // closes it. The name "pets" with the text {} adds ,"+pets":{}.
    out += ',' + toJson(mark + std::string(name)) + ':';
    out += json;
}

}  // namespace

bool Subjects::introduce(std::string_view name, Type type) {
    if (!types().emplace(name, type).second) throw std::logic_error("two subjects are saved as " + std::string(name));
    return true;
}

// A subject that is still as new is left out: otherwise merely reading it would count as a change.
void Subjects::write(std::string& out) const {
    for (const auto& [name, value] : values_) {
        const Type& type = types().at(name);
        const std::string text = textOf(type, value);
        if (text != textOf(type, type.make())) writeMember(out, name, text);
    }
    for (const auto& [name, text] : unknown_) writeMember(out, name, text);
}

void Subjects::read(const std::string& name, const std::string& json) {
    if (!name.starts_with(mark)) return;
    const auto found = types().find(std::string_view(name).substr(1));
    if (found == types().end()) {
        unknown_[name.substr(1)] = json;
        return;
    }
    const Type& type = found->second;
    // The key is the introduced name, since the map keeps a mere view and `name` belongs to the
    // caller. Starting from a new value gives members that the text lacks their defaults.
    std::any& value = values_[found->first] = type.make();
    readJson(json, type.layout(), const_cast<void*>(type.valueIn(value)));
}

void Subjects::moveDates(std::int64_t after, std::int64_t seconds) {
    for (auto& [name, value] : values_) {
        const Type& type = types().at(name);
        // Needs `server::`, because the member function hides the free one of the same name.
        server::moveDates(type.layout(), const_cast<void*>(type.valueIn(value)), after, seconds);
    }
}

}  // namespace server
