/*
 * Loads a text file and cuts it at carriage returns and line feeds.
 */
#include "config/text_lines.h"

#include "core/io/files.h"
#include "core/log.h"
#include "core/text.h"

std::vector<std::string> readTextLines(const Files& files, const char* name) {
    const std::optional<std::string> text = files.read(name);
    if (!text) logOnce(name, "{} is missing", name);
    const auto lines = split(text ? *text : std::string_view(), "\r\n");
    // Copies the lines, so they outlive the local text.
    return {lines.begin(), lines.end()};
}
