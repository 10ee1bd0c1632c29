#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "core/io/whole_file.h"

std::optional<std::string> environmentOfProcess(const char* variable);  // none: it is not set

// What the device remembers between runs, in a file that players may edit. An absent key reads as its default. A setter
// writes its key into the file as it stands on the disk by then, so that changes made by others stay there. It returns
// when the file is written.
class Settings {
public:
    explicit Settings(std::filesystem::path file);

    bool getBool(std::string_view key, bool absent = false) const;
    std::int64_t getInteger(std::string_view key, std::int64_t absent = 0) const;
    double getDouble(std::string_view key, double absent = 0) const;
    std::string getString(std::string_view key, std::string_view absent = "") const;  // a whole number, too
    // A variable of the environment wins over the key. An empty variable or key counts as absent.
    std::string named(const std::optional<std::string>& variable, std::string_view key, std::string_view absent) const;

    void setBool(std::string_view key, bool value) { set(key, value); }
    void setInteger(std::string_view key, std::int64_t value) { set(key, value); }
    void setDouble(std::string_view key, double value) { set(key, value); }
    void setString(std::string_view key, std::string_view value) { set(key, std::string(value)); }
    void remove(std::string_view key);
    void flush();  // writes what the disk has refused until now

    void load();  // reads the file again, as other programs may have changed it
    // A file that can't be read is left as it is: the defaults hold, and changes wait until it is mended.
    const std::optional<FileFault>& fault() const { return fault_; }
    const std::filesystem::path& file() const { return file_; }

private:
    using Value = std::variant<bool, std::int64_t, double, std::string>;

    void set(std::string_view key, Value value);
    const Value* find(std::string_view key) const;

    std::filesystem::path file_;
    std::map<std::string, Value, std::less<>> values_;
    std::set<std::string, std::less<>> unwritten_;  // keys whose change isn't in the file yet
    std::optional<FileFault> fault_;
};
