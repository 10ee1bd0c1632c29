#pragma once

#include <cstdint>
#include <string>

// A .wav file that nobody hears.
inline std::string silence(double seconds) {
    constexpr std::uint32_t kRate = 44100;
    const auto size = static_cast<std::uint32_t>(seconds * kRate) * 2;
    std::string file;
    const auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> (8 * i));
    };
    file += "RIFF", number(36 + size, 4), file += "WAVEfmt ";
    number(16, 4), number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
    file += "data", number(size, 4);
    return file.append(size, '\0');
}
