#pragma once

#include <cstdint>
#include <filesystem>

// Unpacks a .zip or .tar.gz into a folder of its own, which must not exist yet. Archives come from outside: links,
// names that leave the folder, special files and more than `mostBytes` are faults. A fault costs one log line, removes
// the folder again and answers false. May run beside the main thread.
bool unpackArchive(const std::filesystem::path& archive, const std::filesystem::path& newFolder,
                   std::uint64_t mostBytes = std::uint64_t{1} << 30);
