#include "server/role/names.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "config/tables.h"
#include "core/text.h"

namespace server {
namespace {

// The characters that may stand in a name, in ranges. Comparing their bytes is enough: UTF-8 sorts as its characters
// do.
constexpr std::array<std::pair<std::string_view, std::string_view>, 13> allowed{{
    {" ", "~"},
    {"·", "·"},
    {"À", "ɏ"},  // Latin
    {"Α", "ω"},  // Greek
    {"Ё", "џ"},  // Cyrillic
    {"■", "♯"},  // stars, hearts and the like
    {"、", "】"},
    {"ぁ", "ゖ"},  // kana
    {"ァ", "ー"},
    {"\u3400", "\u4DB5"},  // Han
    {"\u4E00", "\u9FD5"},
    {"가", "힣"},  // Hangul
    {"！", "～"},  // full-width forms
}};

bool shows(std::string_view character) {
    return std::ranges::any_of(
        allowed, [&](const auto& range) { return character >= range.first && character <= range.second; });
}

// Whose name begins so, whatever signs stand between, seems to speak for the game.
constexpr std::array<std::string_view, 2> official{"系统", "管理员"};

bool isOfficial(std::string_view name) {
    std::string han;
    for (const std::string_view character : characters(name))
        if (character >= "\u3400" && character <= "\u9FD5") han += character;
    return std::ranges::any_of(official, [&](const auto& word) { return han.starts_with(word); });
}

}  // namespace

bool isFitName(std::string_view name) {
    const bool spaced = name == trimmed(name) && name.find("  ") == std::string_view::npos;
    return !name.empty() && spaced && isUtf8(name) && std::ranges::all_of(characters(name), shows) &&
           !isOfficial(name) && g_WordFilter.isClean(name);
}

}  // namespace server
