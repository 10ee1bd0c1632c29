#include "core/settings.h"

#include <nlohmann/json.hpp>

#include "core/io/whole_file.h"
#include "core/log.h"

using Json = nlohmann::json;

Settings::Settings(std::filesystem::path file) : file_(std::move(file)) {
    try {
        load();
    } catch (const Json::exception& error) {
        devLog("the settings are damaged, the defaults hold: {}", error.what());
        values_.clear();
        keepAside(file_);
    }
}

void Settings::load() {
    const auto text = readWholeFile(file_);
    if (!text) return;
    for (const auto& [key, value] : Json::parse(*text).get<Json::object_t>()) {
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

const Settings::Value* Settings::find(std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &found->second;
}

bool Settings::getBool(std::string_view key, bool absent) const {
    const auto* value = std::get_if<bool>(find(key));
    return value ? *value : absent;
}

std::int64_t Settings::getInteger(std::string_view key, std::int64_t absent) const {
    const auto* value = std::get_if<std::int64_t>(find(key));
    return value ? *value : absent;
}

double Settings::getDouble(std::string_view key, double absent) const {
    const Value* value = find(key);
    if (const auto* whole = std::get_if<std::int64_t>(value)) return static_cast<double>(*whole);
    const auto* number = std::get_if<double>(value);
    return number ? *number : absent;
}

std::string Settings::getString(std::string_view key, std::string_view absent) const {
    const auto* value = std::get_if<std::string>(find(key));
    return value ? *value : std::string(absent);
}

void Settings::set(std::string_view key, Value value) {
    if (const Value* old = find(key); old && *old == value) return;
    values_.insert_or_assign(std::string(key), std::move(value));
    flush();
}

void Settings::flush() const {
    Json all = Json::object();
    for (const auto& [key, value] : values_) std::visit([&](const auto& held) { all[key] = held; }, value);
    writeWholeFile(file_, all.dump(2, ' ', false, Json::error_handler_t::replace));
}
