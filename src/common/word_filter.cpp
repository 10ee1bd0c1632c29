#include "common/word_filter.h"

#include <algorithm>

#include "core/text.h"

WordFilter::WordFilter(std::string_view file) {
    const std::string text = toUtf8(file);
    const auto lines = split(text, "\r\n");
    if (lines.empty()) return;
    for (const auto word : split(lines.front(), "|")) words_.emplace_back(word);
}

bool WordFilter::isClean(std::string_view text) const {
    return std::ranges::none_of(words_, [&](const auto& word) { return text.find(word) != text.npos; });
}

WordFilter::Checked WordFilter::checkWord(std::string_view text) const {
    Checked checked{std::string(text), isClean(text)};
    if (checked.clean) return checked;
    for (const auto& word : words_)
        for (auto at = checked.text.find(word); at != std::string::npos; at = checked.text.find(word, at + 1))
            checked.text.replace(at, word.size(), "*");
    return checked;
}
