/*
 * A fixture for tests that walk through the design tables. Faults are gathered as text, and
 * TearDown fails with the whole list, so one run shows them all.
 */
#pragma once
#include "support/design_tables.h"

#include <gmock/gmock.h>

#include <fmt/format.h>

#include <typeinfo>

// What the designers' tables must keep, whatever they tune.
class DesignData : public testing::Test {
protected:
    static void SetUpTestSuite() { loadDesignTables(); }

    const CSVHashConfig& rows = g_CSVHashConfig;
    std::vector<std::string> faults;

    void require(bool sound, const std::string& fault) {
        if (!sound) faults.push_back(fault);
    }
    template <class Row>
    void refer(const RowIndex<Row>& table, int id, const std::string& who) {
        // GCC and Clang put a name's length before it; the digits are skipped to leave "BuildRow".
        const std::string kind = typeid(Row).name();  // "8BuildRow"
        require(table.find(id),
                fmt::format("{} lacks its {} {}", who, kind.substr(kind.find_first_not_of("0123456789")), id));
    }
    void TearDown() override { EXPECT_THAT(faults, testing::IsEmpty()); }
};
