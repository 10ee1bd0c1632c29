#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

// What the device remembers between runs. An absent key, or one of another type, reads as its default; every change is
// on the disk when the setter returns. A damaged file is kept aside, and the defaults hold.
class Settings {
public:
    explicit Settings(std::filesystem::path file);

    bool getBool(std::string_view key, bool absent = false) const;
    std::int64_t getInteger(std::string_view key, std::int64_t absent = 0) const;
    double getDouble(std::string_view key, double absent = 0) const;
    std::string getString(std::string_view key, std::string_view absent = "") const;

    void setBool(std::string_view key, bool value) { set(key, value); }
    void setInteger(std::string_view key, std::int64_t value) { set(key, value); }
    void setDouble(std::string_view key, double value) { set(key, value); }
    void setString(std::string_view key, std::string_view value) { set(key, std::string(value)); }
    void flush() const;

private:
    using Value = std::variant<bool, std::int64_t, double, std::string>;

    void load();
    void set(std::string_view key, Value value);
    const Value* find(std::string_view key) const;

    std::filesystem::path file_;
    std::map<std::string, Value, std::less<>> values_;
};
