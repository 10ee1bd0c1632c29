#include "common/word_filter.h"

#include <algorithm>

WordFilter::WordFilter(std::string_view file) {
    file.remove_prefix(std::min(file.find_first_not_of("\r\n"), file.size()));
    std::string_view line = file.substr(0, file.find_first_of("\r\n"));
    while (!line.empty()) {
        const auto word = line.substr(0, line.find('|'));
        if (!word.empty()) words_.emplace_back(word);
        line.remove_prefix(std::min(word.size() + 1, line.size()));
    }
}

bool WordFilter::isClean(std::string_view text) const {
    return std::ranges::none_of(words_, [&](const auto& word) { return text.find(word) != text.npos; });
}

WordFilter::Checked WordFilter::checkWord(std::string_view text) const {
    Checked checked{std::string(text), isClean(text)};
    if (checked.clean) return checked;
    for (const auto& word : words_)
        // A mask can't make a new word of the original text, so words are only looked for after it.
        for (auto at = checked.text.find(word); at != std::string::npos; at = checked.text.find(word, at + 1))
            checked.text.replace(at, word.size(), "*");
    return checked;
}
