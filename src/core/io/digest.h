#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

struct FileDigest {
    std::uint64_t size = 0;
    std::string sha256;  // 64 small hexadecimal digits
};

// The digest of a file of any size; none when it can't be read.
std::optional<FileDigest> digestOfFile(const std::filesystem::path& path);
