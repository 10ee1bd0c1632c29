#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// All bytes of a file; none when it is missing or unreadable.
std::optional<std::string> readWholeFile(const std::filesystem::path& path);

// Writes beside the old file, flushes, then takes its place: whoever reads finds the old bytes or the new ones, never
// a part, whatever crashes. Makes missing folders. False, with a log line, when the disk refuses.
bool writeWholeFile(const std::filesystem::path& path, std::string_view bytes);

// Renames a damaged file to NAME.damaged, so that nobody loses what may still be mended.
void keepAside(const std::filesystem::path& path);
