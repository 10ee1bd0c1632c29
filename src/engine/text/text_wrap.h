#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Broken bytes become U+FFFD, so that text from outside can always be shown.
std::u32string decodeUtf8(std::string_view text);
std::string encodeUtf8(std::u32string_view text);

struct TextLine {
    std::size_t from = 0, to = 0;  // characters of the text, without the blanks at the end of a wrapped line
    float width = 0;
};

// Cuts a text into lines: at every line break and, with a width above 0, wherever the next piece would not fit.
// Chinese breaks between any two characters but never before closing punctuation or after an opening bracket;
// numbers and Latin words stay whole unless they alone are too wide.
std::vector<TextLine> wrapText(std::u32string_view text, float width, const std::function<float(char32_t)>& advance);
