#pragma once
#include "support/design_tables.h"

#include <gmock/gmock.h>

#include <fmt/format.h>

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
        require(table.find(id), fmt::format("{} names the missing row {}", who, id));
    }
    void TearDown() override { EXPECT_THAT(faults, testing::IsEmpty()); }
};
