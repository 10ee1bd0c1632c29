#include "config/tables.h"

#include "config/csv_export.h"
#include "config/csv_rows.h"
#include "config/table_list.h"

CSVConfig g_CSVConfig;
CSVHashConfig g_CSVHashConfig;

TableReport loadDesignTables(const ReadFile& readFile) {
    TableReport report{.converted = "CSVConfig={"};
    eachTable(g_CSVConfig, g_CSVHashConfig, [&](const char* key, const char* name, auto& rows, auto& index) {
        using Row = typename std::decay_t<decltype(rows)>::value_type;
        const std::optional<std::string> text = readFile(std::string("res/data/") + name);
        if (!text) report.problems.push_back(fmt::format("{} is missing", name));
        CsvFile file(name, text.value_or(""));
        rows = readRows<Row>(file);
        index.build(rows);
        exportTable(key, file, report.converted);
        report.problems.insert(report.problems.end(), file.problems().begin(), file.problems().end());
    });
    report.converted += "}\n";
    return report;
}
