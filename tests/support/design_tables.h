#pragma once
#include "config/tables.h"
#include "core/io/files.h"
#include "core/log.h"

#include <filesystem>

// Puts other rows in a table's place while it lives, for rules that are easier to read on round figures.
template <class Row>
class OtherRows {
public:
    OtherRows(std::vector<Row> CSVConfig::* list, RowIndex<Row> CSVHashConfig::* index, std::vector<Row> rows)
        : list_(g_CSVConfig.*list), index_(g_CSVHashConfig.*index), rows_(std::move(rows)) {
        exchange();
    }
    OtherRows(const OtherRows&) = delete;
    ~OtherRows() { exchange(); }

private:
    void exchange() {
        list_.swap(rows_);
        index_.build(list_);
    }

    std::vector<Row>& list_;
    RowIndex<Row>& index_;
    std::vector<Row> rows_;
};

// The project's own design tables, for tests of rules that read them.
inline void loadDesignTables() {
    static const bool loaded = [] {
        const LogCapture quiet;
        InitCSVRead(Files(std::filesystem::temp_directory_path() / "village_test_tables", {PROJECT_DIR}));
        return true;
    }();
    (void)loaded;
}
