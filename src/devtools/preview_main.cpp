#include <cstdlib>
#include <cstring>
#include <iostream>

#include "devtools/showroom.h"
#include "engine/tools/preview.h"

// preview FILE OUT.png [WIDTHxHEIGHT]: draws a layout with its samples, a figure or a map without a screen.
// preview PAGE OUT.png [WIDTHxHEIGHT] SCALE: draws buildings and units as maps show them, see devtools/showroom.h.
int main(int count, char** words) try {
    if (count < 3) {
        std::cerr << "usage: preview FILE OUT.png [WIDTHxHEIGHT] [SCALE]\n";
        return 2;
    }
    Size pixels{1280, 720};
    if (count > 3) {
        const char* by = std::strchr(words[3], 'x');
        pixels = {static_cast<float>(std::atoi(words[3])), by ? static_cast<float>(std::atoi(by + 1)) : 0};
    }
    const bool drawn = count > 4 ? drawShowroom(words[1], words[2], pixels, static_cast<float>(std::atof(words[4])))
                                 : drawPreview(words[1], words[2], pixels);
    return drawn ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << words[1] << " can't be drawn: " << error.what() << '\n';
    return 1;
}
