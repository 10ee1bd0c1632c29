#include "common/user_config.h"

#include <algorithm>

namespace {
constexpr const char* formerKey = "PlayerAccountName";
}

bool isAccountName(std::string_view name) {
    constexpr std::size_t longest = 64;
    return !name.empty() && name.size() <= longest &&
           std::ranges::all_of(name, [](unsigned char letter) { return letter > ' ' && letter < 0x7f; });
}

std::string PlayerConfig::getAccountName() const {
    const auto names = readWholeFile(accountFile());
    if (names) return names->substr(0, names->find_first_of("\r\n"));
    return server_.empty() ? config_.getString(formerKey) : "";
}

bool PlayerConfig::setAccountName(std::string_view name, std::string_view inPlaceOf) {
    if (!store(name, inPlaceOf)) return false;
    if (server_.empty() && config_.getString(formerKey) == name) config_.remove(formerKey);
    return true;
}

bool PlayerConfig::store(std::string_view name, std::string_view inPlaceOf) {
    const FolderLock lock(accountFile().parent_path());
    if (fault() || getAccountName() != inPlaceOf) return false;
    const auto names = readWholeFile(accountFile());
    if (names && name == inPlaceOf) return true;
    return writeWholeFile(accountFile(), std::string(name) + '\n' + names.value_or(""));
}

std::optional<FileFault> PlayerConfig::fault() const {
    if (config_.fault()) return config_.fault();
    std::error_code error;
    if (!std::filesystem::exists(accountFile(), error)) return std::nullopt;
    if (!readWholeFile(accountFile())) return FileFault{accountFile()};
    return getAccountName().empty() ? std::optional(FileFault{accountFile(), 1}) : std::nullopt;
}
