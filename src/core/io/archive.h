#pragma once

#include <cstdint>
#include <filesystem>

// Unpacks a .zip or .tar.gz into a folder of its own, which must not exist yet. Archives come from outside: links,
// names that leave the folder, special files, and more bytes than allowed end it. On any fault the folder is gone
// again and the answer false, with one log line. May run beside the main thread.
bool unpackArchive(const std::filesystem::path& archive, const std::filesystem::path& newFolder,
                   std::uint64_t mostBytes = std::uint64_t{1} << 30);
