/*
 * Keeps values in memory and merges changes into a JSON file. read() turns the file into a flat
 * object or a fault, and load() fills values_ from it. set() and remove() change values_, note the
 * key in unwritten_ and call flush(), which reads the file again under the folder's lock, lays
 * just the noted keys over it and writes it back. What other programs did to other keys stays in
 * the file, and reaches values_ with the next load().
 */
#include "core/settings.h"

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "core/log.h"

namespace {

using Json = nlohmann::ordered_json;  // keeps the order in which the player has written his file

int lineOf(std::string_view text, std::size_t place) {
    return 1 + static_cast<int>(std::ranges::count(text.substr(0, place), '\n'));
}

// The file's text, or why it can't be used.
std::variant<Json, FileFault> read(const std::filesystem::path& file) {
    const auto text = readWholeFile(file);
    std::error_code error;
    // A missing file is no fault and reads as an empty object; one that exists but gives no text
    // is a fault.
    if (!text && std::filesystem::exists(file, error)) return FileFault{file};
    try {
        Json all = text ? Json::parse(*text) : Json::object();
        if (!all.is_object()) return FileFault{file, 1};
        for (const auto& [key, value] : all.items())
            if (!value.is_string() && !value.is_number() && !value.is_boolean())
                return FileFault{file, lineOf(*text, text->find('"' + key + '"'))};
        return all;
    } catch (const Json::parse_error& fault) {
        // The library counts bytes from 1, lineOf() from 0.
        return FileFault{file, lineOf(*text, fault.byte ? fault.byte - 1 : 0)};
    } catch (const Json::out_of_range&) {  // a number that is too large; the library doesn't say where it stands
        return FileFault{file, 1};
    }
}

}  // namespace

std::optional<std::string> environmentOfProcess(const char* variable) {
    const char* value = std::getenv(variable);
    return value ? std::optional<std::string>(value) : std::nullopt;
}

Settings::Settings(std::filesystem::path file) : file_(std::move(file)) { load(); }

void Settings::load() {
    const auto found = read(file_);
    fault_.reset();
    // A change that isn't in the file yet outlives the reload. For the same reason the loop below
    // skips such keys, or a removed one would come back.
    std::erase_if(values_, [&](const auto& each) { return !unwritten_.contains(each.first); });
    if (const auto* fault = std::get_if<FileFault>(&found)) {
        devLog("{} can't be read, line {}: the defaults hold", file_.string(), fault->line);
        fault_ = *fault;
        return;
    }
    for (const auto& [key, value] : std::get<Json>(found).items()) {
        if (unwritten_.contains(key)) continue;
        if (value.is_boolean())
            values_[key] = value.get<bool>();
        else if (value.is_number_integer())
            values_[key] = value.get<std::int64_t>();
        else if (value.is_number())
            values_[key] = value.get<double>();
        else
            values_[key] = value.get<std::string>();
    }
}

// Null for an absent key; std::get_if() takes a null pointer, so the getters need no check of
// their own.
const Settings::Value* Settings::find(std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &found->second;
}

bool Settings::getBool(std::string_view key, bool absent) const {
    const auto* value = std::get_if<bool>(find(key));
    return value ? *value : absent;
}

// Strict about the kind: 5.0 in the file is held as a double and gives the default here.
std::int64_t Settings::getInteger(std::string_view key, std::int64_t absent) const {
    const auto* value = std::get_if<std::int64_t>(find(key));
    return value ? *value : absent;
}

// A whole number counts too, so 2 in the file reads as 2.0.
double Settings::getDouble(std::string_view key, double absent) const {
    const Value* value = find(key);
    if (const auto* whole = std::get_if<std::int64_t>(value)) return static_cast<double>(*whole);
    const auto* number = std::get_if<double>(value);
    return number ? *number : absent;
}

std::string Settings::getString(std::string_view key, std::string_view absent) const {
    const Value* value = find(key);
    if (const auto* whole = std::get_if<std::int64_t>(value)) return std::to_string(*whole);
    const auto* text = std::get_if<std::string>(value);
    return text ? *text : std::string(absent);
}

std::string Settings::named(const std::optional<std::string>& variable, std::string_view key,
                            std::string_view absent) const {
    std::string value = variable.value_or("");
    if (value.empty()) value = getString(key);
    return value.empty() ? std::string(absent) : value;
}

void Settings::set(std::string_view key, Value value) {
    values_.insert_or_assign(std::string(key), std::move(value));
    unwritten_.emplace(key);
    flush();
}

void Settings::remove(std::string_view key) {
    if (const auto found = values_.find(key); found != values_.end()) values_.erase(found);
    // Noted even if values_ lacks the key, as another program may have put it into the file
    // meanwhile.
    unwritten_.emplace(key);
    flush();
}

void Settings::flush() {
    if (unwritten_.empty()) return;
    // Held until the return, so that no other holder can write between the reading and the
    // writing.
    const FolderLock lock(file_.parent_path());
    const auto found = read(file_);
    if (!std::holds_alternative<Json>(found)) return devLog("{} is damaged, and left as it is", file_.string());
    Json all = std::get<Json>(found);
    for (const std::string& key : unwritten_) {
        if (const Value* value = find(key))
            std::visit([&](const auto& held) { all[key] = held; }, *value);
        else
            all.erase(key);
    }
    // An unchanged object needs no write. Text that isn't UTF-8 gets replacement characters, where
    // dump() would otherwise throw. Keys are forgotten only once the file holds them; after a
    // failure the next flush() tries them again.
    if (all == std::get<Json>(found) || writeWholeFile(file_, all.dump(2, ' ', false, Json::error_handler_t::replace)))
        unwritten_.clear();
}
