#include "core/command_line.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>

void endWithUsage(std::string_view usage) {
    std::cerr << usage;
    std::exit(2);
}

std::vector<std::string> wordsOfCall(int count, char** words, std::string_view usage,
                                     std::initializer_list<std::string_view> options) {
    const std::vector<std::string> given(words + std::min(count, 1), words + count);
    for (const std::string& word : given) {
        if (word == "--help" || word == "-h") {
            std::cout << usage;
            std::exit(0);
        }
        if (!word.starts_with('-') || std::ranges::find(options, word) != options.end()) continue;
        std::cerr << word << " is no option\n";
        endWithUsage(usage);
    }
    return given;
}
