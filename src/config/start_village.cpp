/*
 * Reads the starting buildings directly from their CSV file, leaving the global tables alone; a
 * missing file is parsed as empty text.
 */
#include "config/start_village.h"

#include "config/csv_rows.h"
#include "core/files.h"
#include "core/log.h"

std::vector<StartBuildingRow> readStartVillage(const Files& files) {
    CsvFile file("start_village.csv", files.read("res/data/start_village.csv").value_or(""));
    std::vector<StartBuildingRow> rows = readRows<StartBuildingRow>(file);
    for (const std::string& problem : file.problems()) devLog("start village: {}", problem);
    return rows;
}
