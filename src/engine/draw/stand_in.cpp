#include "engine/draw/stand_in.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <functional>

namespace {
// Three by five dots for each letter and digit, row by row from the top, so that a name can be read without a font.
constexpr std::array<std::uint16_t, 36> letters{
    0b010101111101101, 0b110101110101110, 0b011100100100011, 0b110101101101110, 0b111100110100111, 0b111100110100100,
    0b011100101101011, 0b101101111101101, 0b111010010010111, 0b001001001101010, 0b101101110101101, 0b100100100100111,
    0b101111111101101, 0b110101101101101, 0b010101101101010, 0b110101110100100, 0b010101101110011, 0b110101110101101,
    0b011100010001110, 0b111010010010010, 0b101101101101111, 0b101101101101010, 0b101101111111101, 0b101101010101101,
    0b101101010010010, 0b111001010100111, 0b111101101101111, 0b010110010010111, 0b110001010100111, 0b110001010001110,
    0b101101111001001, 0b111100110001110, 0b011100111101111, 0b111001010010010, 0b111101111101111, 0b111101111001110};

int dotsOf(char character) {
    // Digits follow the 26 letters, so '7' reads entry 33. The casts matter because the character
    // functions are undefined for negative values.
    if (std::isdigit(static_cast<unsigned char>(character))) return letters[26 + character - '0'];
    const int letter = std::tolower(static_cast<unsigned char>(character)) - 'a';
    // Upper and lower case look alike. An underscore fills the lowest row, and other characters
    // stay blank but still take up a cell.
    return letter >= 0 && letter < 26 ? letters[letter] : character == '_' ? 0b111 : 0;
}

void write(SDL_Surface& surface, std::string_view name, int dot, std::uint32_t color) {
    // A cell is four dots wide, three and a gap. A surface 100 wide with dots of 2 takes (100 - 4)
    // / 8 = 12 characters to a line. At least 1, as the loop divides by it.
    const int perLine = std::max((surface.w - 2 * dot) / (4 * dot), 1);
    for (int i = 0; i < static_cast<int>(name.size()); ++i) {
        const int left = dot * (2 + 4 * (i % perLine)), top = dot * (2 + 7 * (i / perLine));
        for (int bit = 0; bit < 15; ++bit) {
            // The first dot is the highest of 15 bits: bit 4 is read by a shift of 10 and lies in
            // column 1 of row 1.
            if (!(dotsOf(name[i]) >> (14 - bit) & 1)) continue;
            const SDL_Rect place{left + dot * (bit % 3), top + dot * (bit / 3), dot, dot};
            SDL_FillRect(&surface, &place, color);
        }
    }
}
}  // namespace

Surface standInPicture(Size size, std::string_view name) {
    // The result can differ from the size asked for: zero becomes 1, and more than 2048 is cut.
    const int width = std::clamp(static_cast<int>(size.width), 1, 2048),
              height = std::clamp(static_cast<int>(size.height), 1, 2048);
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32));
    const auto shade = std::hash<std::string_view>{}(name);  // the same name always has the same colour
    // Each part falls between 90 and 189, so white letters stay readable on it.
    const auto part = [&](int shift) { return static_cast<unsigned char>(90 + (shade >> shift) % 100); };
    const SDL_PixelFormat* format = surface->format;
    SDL_FillRect(surface.get(), nullptr, SDL_MapRGBA(format, 40, 30, 20, 220));
    const SDL_Rect inside{2, 2, width - 4, height - 4};
    // Up to 4 pixels wide or high, the frame leaves no inside.
    if (inside.w > 0 && inside.h > 0)
        SDL_FillRect(surface.get(), &inside, SDL_MapRGBA(format, part(0), part(8), part(16), 220));
    write(*surface, name, width >= 96 ? 2 : 1, SDL_MapRGBA(format, 255, 255, 255, 255));
    return surface;
}
