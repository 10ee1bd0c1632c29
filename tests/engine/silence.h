#pragma once

#include <cstdint>
#include <string>

// A .wav file that nobody hears.
inline std::string silence(double seconds) {
    constexpr std::uint32_t kRate = 44100;
    const auto size = static_cast<std::uint32_t>(seconds * kRate) * 2;
    const auto number = [](std::uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
        return text;
    };
    return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(kRate, 4) +
           number(kRate * 2, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4) + std::string(size, '\0');
}
