#pragma once

#include <string>
#include <string_view>
#include <vector>

// Finds forbidden words and masks them.
class WordFilter {
public:
    WordFilter() = default;
    explicit WordFilter(std::string_view file);  // only its first line is read: words with "|" between them

    struct Checked {
        std::string text;
        bool clean = true;
    };
    Checked checkWord(std::string_view text) const;  // each forbidden word becomes one "*"
    bool isClean(std::string_view text) const;

private:
    std::vector<std::string> words_;
};
