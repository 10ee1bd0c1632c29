#include <cstdlib>
#include <cstring>
#include <iostream>

#include "engine/preview.h"

// preview FILE OUT.png [WIDTHxHEIGHT]: draws a layout with its samples, a figure or a map without a screen.
int main(int count, char** words) {
    if (count < 3) {
        std::cerr << "usage: preview FILE OUT.png [WIDTHxHEIGHT]\n";
        return 2;
    }
    Size pixels{1280, 720};
    if (count > 3) {
        const char* by = std::strchr(words[3], 'x');
        pixels = {static_cast<float>(std::atoi(words[3])), by ? static_cast<float>(std::atoi(by + 1)) : 0};
    }
    return drawPreview(words[1], words[2], pixels) ? 0 : 1;
}
