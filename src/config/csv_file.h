#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// A design table as its authors write it: a line of column names, a line of column types, then a
// row a line. Cells stand between ",", "|" cuts a cell into items and "&" an item into numbers.
// There is no quoting, and a cell is never empty.
class CsvFile {
public:
    struct Row {
        int line = 0;
        std::vector<std::string_view> cells;
    };

    // Rows that break the format are left out; problems() names them by table and line.
    CsvFile(std::string name, std::string_view text);
    CsvFile(const CsvFile&) = delete;
    CsvFile& operator=(const CsvFile&) = delete;

    const std::string& name() const { return name_; }
    const std::vector<std::string_view>& columns() const { return columns_; }
    const std::vector<std::string_view>& types() const { return types_; }
    std::vector<Row>& rows() { return rows_; }
    const std::vector<Row>& rows() const { return rows_; }

    void report(int line, std::string_view what);
    const std::vector<std::string>& problems() const { return problems_; }

private:
    void addRow(int line, std::string_view text);
    std::string faultOf(const Row& row) const;

    std::string name_;
    std::string text_;  // the views below point into it
    std::vector<std::string_view> columns_;
    std::vector<std::string_view> types_;
    std::vector<Row> rows_;
    std::vector<std::string> problems_;
};

// Calls use(item) for every item of text; a run of cuts counts as one.
template <class Use>
void eachItem(std::string_view text, char cut, Use use) {
    for (std::size_t from = 0; from < text.size();) {
        std::size_t to = std::min(text.find(cut, from), text.size());
        if (to > from) use(text.substr(from, to - from));
        from = to + 1;
    }
}
