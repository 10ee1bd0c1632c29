#include "config/csv_export.h"

namespace {

// A text must not end before its closing quote.
void writeText(std::string_view text, std::string& out) {
    out += '\'';
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\\' && i + 1 < text.size())
            out += text[i++];
        else if (text[i] == '\'' || text[i] == '\\')
            out += '\\';
        out += text[i];
    }
    out += '\'';
}

void writeNumbers(std::string_view text, std::string& out) {
    out += '{';
    eachItem(text, '&', [&](std::string_view number) { (out += number) += ','; });
    out.back() = '}';
}

void writeCell(std::string_view cell, std::string_view type, std::string& out) {
    const auto write = [&](std::string_view item) {
        if (type == "dyadic")
            writeNumbers(item, out);
        else if (type == "number")
            out += item;
        else
            writeText(item, out);
    };
    int items = 0;
    eachItem(cell, '|', [&](std::string_view) { ++items; });
    if (items < 2 && type != "dyadic") return write(cell);

    out += '{';
    eachItem(cell, '|', [&](std::string_view item) {
        write(item);
        out += ',';
    });
    out.back() = '}';
}

}  // namespace

void exportTable(std::string_view key, const CsvFile& file, std::string& out) {
    (out += key) += "={";
    for (const CsvFile::Row& row : file.rows()) {
        out += '{';
        for (std::size_t i = 0; i < file.columns().size(); ++i) {
            (out += file.columns()[i]) += '=';
            writeCell(row.cells[i], file.types()[i], out);
            out += ',';
        }
        out.back() = '}';
        out += ",\n";
    }
    out += "},\n";
}
