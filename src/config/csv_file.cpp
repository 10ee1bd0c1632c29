#include "config/csv_file.h"

#include "config/csv_cell.h"
#include "core/text.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

bool holdsNumerals(std::string_view cell, std::string_view type) {
    bool sound = true;
    eachItem(cell, '|', [&](std::string_view item) {
        if (type == "dyadic")
            eachItem(item, '&', [&](std::string_view number) { sound = sound && isNumeral(number); });
        else
            sound = sound && isNumeral(item);
    });
    return sound;
}

// Lines end in LF, CR LF or CR. Spreadsheets may add empty cells to all of them.
std::string_view takeLine(std::string_view& rest) {
    const auto end = std::ranges::find_if(rest, [](char c) { return c == '\n' || c == '\r'; });
    const std::string_view line(rest.begin(), end);
    rest.remove_prefix(line.size());
    if (rest.starts_with("\r\n"))
        rest.remove_prefix(2);
    else if (!rest.empty())
        rest.remove_prefix(1);
    return line.substr(0, line.find_last_not_of(',') + 1);
}

}  // namespace

CsvFile::CsvFile(std::string name, std::string_view text) : name_(std::move(name)), text_(toUtf8(text)) {
    std::string_view rest = text_;
    for (int line = 1; !rest.empty(); ++line) {
        const std::string_view content = takeLine(rest);
        if (content.empty()) continue;
        if (columns_.empty())
            columns_ = getStrTableByString(content, ',');
        else if (types_.empty())
            types_ = getStrTableByString(content, ',');
        else
            addRow(line, content);
    }
    if (types_.size() < columns_.size() || columns_.empty()) {
        report(1, "needs a line of column names and a line with a type for each");
        rows_.clear();
    }
}

void CsvFile::report(int line, std::string_view what) {
    problems_.push_back(fmt::format("{}, line {}: {}", name_, line, what));
}

void CsvFile::addRow(int line, std::string_view text) {
    Row row{line, getStrTableByString(text, ',')};
    if (const std::string fault = faultOf(row); fault.empty())
        rows_.push_back(std::move(row));
    else
        report(line, fault);
}

std::string CsvFile::faultOf(const Row& row) const {
    for (std::size_t i = 0; i < columns_.size(); ++i) {
        if (i >= row.cells.size() || row.cells[i].empty()) return fmt::format("nothing in column {}", columns_[i]);
        const bool numbers = i < types_.size() && (types_[i] == "number" || types_[i] == "dyadic");
        if ((numbers || columns_[i] == "id") && !holdsNumerals(row.cells[i], numbers ? types_[i] : "number"))
            return fmt::format("\"{}\" in column {} is no number", row.cells[i], columns_[i]);
    }
    return {};
}
