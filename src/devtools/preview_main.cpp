/*
 * Draws one picture to a file and ends. The number of words decides what is drawn: with a fourth,
 * the scale, the first word is a page of the showroom, otherwise a file for the preview.
 * Exceptions from anywhere in `main` become a message and exit code 1.
 */
#include <cstdlib>
#include <cstring>
#include <iostream>

#include "core/command_line.h"
#include "devtools/showroom.h"
#include "engine/tools/preview.h"

constexpr std::string_view usage =
    "usage: preview FILE OUT.png [WIDTHxHEIGHT]\n"
    "Draws a layout with its samples, a figure or a map of the project.\n"
    "       preview PAGE OUT.png WIDTHxHEIGHT SCALE\n"
    "Draws what stands on maps as they show it. PAGE is village, \"buildings 3 9\" (types from, to), states, units or "
    "heroes.\n";

int main(int count, char** arguments) try {
    const std::vector<std::string> words = wordsOfCall(count, arguments, usage);
    if (words.size() < 2 || words.size() > 4) endWithUsage(usage);
    Size pixels{1280, 720};
    if (words.size() > 2) {
        const char* by = std::strchr(words[2].c_str(), 'x');
        // `atoi` stops at the "x", so "1280x720" gives 1280 and then 720; without an "x" the
        // height is 0.
        pixels = {static_cast<float>(std::atoi(words[2].c_str())), by ? static_cast<float>(std::atoi(by + 1)) : 0};
    }
    const bool drawn = words.size() > 3
                           ? drawShowroom(words[0], words[1], pixels, static_cast<float>(std::atof(words[3].c_str())))
                           : drawPreview(words[0], words[1], pixels);
    return drawn ? 0 : 1;
} catch (const std::exception& error) {
    // `words` is out of scope in this handler, so the name comes from the raw arguments.
    std::cerr << arguments[1] << " can't be drawn: " << error.what() << '\n';
    return 1;
}
