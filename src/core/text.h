#pragma once

#include <fmt/format.h>

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

bool isUtf8(std::string_view text);

// Tables and notices may come in the code page of the machine they were written on (GB18030). Text that is UTF-8
// already stays as it is, without its byte order mark; what neither reads becomes "?".
std::string toUtf8(std::string_view text);

// The characters of a text, a broken byte as one of its own.
std::vector<std::string_view> characters(std::string_view text);

// The width by which names are limited: 1 for an ASCII character, 2 for any other.
int utf8_strlen(std::string_view text);

// The pieces between any of the separators, without the empty ones.
std::vector<std::string_view> split(std::string_view text, std::string_view separators);

// The pieces between a separator, with the empty ones.
std::vector<std::string_view> getStrTableByString(std::string_view text, char separator);

// Without white space at both ends.
std::string_view trimmed(std::string_view text);

// For comparisons of names: Latin letters become small ones, all else stays.
std::string lowerCase(std::string_view text);

// A text of at most `mostBytes` as it is; of a longer one the whole characters that fit, followed by "...".
std::string shortened(std::string_view text, std::size_t mostBytes);

// Digits that fit 64 bits, with a minus or without; none for anything else.
std::optional<std::int64_t> wholeNumberOf(std::string_view text);

std::string fillWith(std::string_view text, const std::string* values, std::size_t count);

// Puts the values, in order, in place of "%s" and "%d" of a design text; "%%" is a percent sign, and all else stands.
// A text from outside can't do harm here, whatever it holds. Fractions are cut off.
template <class... Values>
std::string fillText(std::string_view text, const Values&... values) {
    const auto asText = []<class Value>(const Value& value) {
        if constexpr (std::floating_point<Value>)
            return fmt::to_string(static_cast<long long>(value));
        else
            return fmt::to_string(value);
    };
    const std::array<std::string, sizeof...(Values)> texts{asText(values)...};
    return fillWith(text, texts.data(), texts.size());
}
