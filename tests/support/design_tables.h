#pragma once
#include "config/tables.h"
#include "core/files.h"
#include "core/log.h"

#include <filesystem>

// The project's own design tables, for tests of rules that read them.
inline void loadDesignTables() {
    static const bool loaded = [] {
        const LogCapture quiet;
        InitCSVRead(Files(std::filesystem::temp_directory_path() / "village_test_tables", {PROJECT_DIR}));
        return true;
    }();
    (void)loaded;
}
