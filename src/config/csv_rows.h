#pragma once
#include "config/csv_cell.h"
#include "config/csv_file.h"

// Hands the cells of one row after the other to the fields of a row struct, by column name.
class ColumnReader {
public:
    explicit ColumnReader(CsvFile& file) : file_(file) {}

    template <class Field>
    ColumnReader& operator()(const char* name, Field& field) {
        const int place = placeOf(name);
        if (place < 0) return *this;
        const std::string_view cell = row_->cells[place];
        if (!parseCell(cell, field)) refuse(cell, name);
        return *this;
    }

    // False when the row was refused; it has been reported then.
    template <class Row>
    bool read(const CsvFile::Row& from, Row& row) {
        row_ = &from;
        step_ = 0;
        sound_ = true;
        row.read(*this);
        return sound_;
    }

private:
    int placeOf(const char* name);
    void refuse(std::string_view cell, const char* column);

    CsvFile& file_;
    const CsvFile::Row* row_ = nullptr;
    std::vector<int> places_;  // a struct names its columns in the same order for every row
    std::size_t step_ = 0;
    bool sound_ = true;
};

// The rows of a table in the order of the file. Rows that don't fit their struct leave the file, too.
template <class Row>
std::vector<Row> readRows(CsvFile& file) {
    std::vector<Row> rows;
    rows.reserve(file.rows().size());
    ColumnReader reader(file);
    std::erase_if(file.rows(), [&](const CsvFile::Row& cells) {
        Row row;
        if (!reader.read(cells, row)) return true;
        rows.push_back(std::move(row));
        return false;
    });
    return rows;
}
