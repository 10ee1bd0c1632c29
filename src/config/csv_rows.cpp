/*
 * Resolves column names to places in the row and records the cells that a row struct couldn't
 * take.
 */
#include "config/csv_rows.h"

#include <fmt/format.h>

#include <algorithm>

int ColumnReader::placeOf(const char* name) {
    // Only the first row searches; later rows replay places_ by step, so a missing column is
    // reported once.
    if (step_ == places_.size()) {
        const auto found = std::ranges::find(file_.columns(), name);
        places_.push_back(found == file_.columns().end() ? -1 : static_cast<int>(found - file_.columns().begin()));
        if (places_.back() < 0) file_.report(1, fmt::format("has no column {}", name));
    }
    return places_[step_++];
}

void ColumnReader::refuse(std::string_view cell, const char* column) {
    file_.report(row_->line, fmt::format("\"{}\" doesn't fit column {}", cell, column));
    sound_ = false;
}
