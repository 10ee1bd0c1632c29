#include "config/csv_cell.h"

#include <cmath>
#include <limits>

namespace {

template <class Number>
bool parseNumber(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

char meaningOf(char escaped) {
    switch (escaped) {
        case 'n': return '\n';
        case 't': return '\t';
        case '\\':
        case '\'': return escaped;
        default: return 0;
    }
}

}  // namespace

bool isNumeral(std::string_view text) {
    double number = 0;
    return text.find_first_not_of("0123456789") == text.npos ? !text.empty()
                                                             : parseNumber(text, number) && std::isfinite(number);
}

bool parseCell(std::string_view cell, int& value) {
    if (parseNumber(cell, value)) return true;
    double number = 0;  // 1e5, 20.0
    if (!parseNumber(cell, number) || number != std::floor(number)) return false;
    if (std::abs(number) > std::numeric_limits<int>::max()) return false;
    value = static_cast<int>(number);
    return true;
}

bool parseCell(std::string_view cell, double& value) { return parseNumber(cell, value) && std::isfinite(value); }

bool parseCell(std::string_view cell, std::string& value) {
    value = cell;
    for (std::size_t at = value.find('\\'); at != value.npos && at + 1 < value.size(); at = value.find('\\', at + 1))
        if (const char meaning = meaningOf(value[at + 1])) value.replace(at, 2, 1, meaning);
    return true;
}
