#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

std::string sha256(std::string_view bytes);   // 64 small hexadecimal digits
std::uint32_t crc32(std::string_view bytes);  // as in zip files

struct FileDigest {
    std::uint64_t size = 0;
    std::uint32_t crc32 = 0;
    std::string sha256;
};

// Of a file of any size; none when it can't be read.
std::optional<FileDigest> digestOfFile(const std::filesystem::path& path);
