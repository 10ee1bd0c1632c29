#include "config/text_lines.h"

#include "config/csv_file.h"
#include "core/files.h"
#include "core/log.h"

std::vector<std::string> readTextLines(const Files& files, const char* name) {
    const std::optional<std::string> text = files.read(name);
    if (!text) logOnce(name, "{} is missing", name);
    std::vector<std::string> lines;
    eachItem(text.value_or(""), '\n', [&](std::string_view line) { lines.emplace_back(line); });
    return lines;
}
