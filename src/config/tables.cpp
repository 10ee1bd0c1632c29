#include "config/tables.h"

#include "config/csv_export.h"
#include "config/csv_rows.h"
#include "config/table_list.h"
#include "core/io/files.h"
#include "core/io/whole_file.h"
#include "core/log.h"

#include <ctime>

CSVConfig g_CSVConfig;
CSVHashConfig g_CSVHashConfig;
WordFilter g_WordFilter;

namespace {

template <class Row>
std::vector<Row> loadRows(const Files& files, const std::string& name, const char* key, std::string& converted) {
    const auto path = files.find("res/data/" + name);
    const std::optional<std::string> text = path ? readWholeFile(*path) : std::nullopt;
    if (!text) {
        devLog("design tables: {} is missing", name);
        return {};
    }
    routineLog("LoadCSVFile filePath: {}", path->string());
    CsvFile file(name, *text);
    std::vector<Row> rows = readRows<Row>(file);
    for (const std::string& problem : file.problems()) devLog("design tables: {}", problem);
    exportTable(key, file, converted);
    return rows;
}

// Flushing a file to the disk takes longer than reading all tables, so it happens only when they have changed.
void saveConverted(const Files& files, const std::string& converted) {
    const std::string name = "res/data/csv_config.txt";
    if (files.read(name) != converted) files.writeWhole(name, converted);
}

}  // namespace

void InitCSVRead(const Files& files) {
    const std::clock_t start = std::clock();
    std::string converted = "CSVConfig={\n";
    eachTable(g_CSVConfig, g_CSVHashConfig, [&](const char* key, const char* name, auto& rows, auto& index) {
        auto loaded = loadRows<typename std::decay_t<decltype(rows)>::value_type>(files, name, key, converted);
        if (loaded.size() == rows.size())
            rows = loaded;  // each row keeps its place: a server or another client in this process may point at it
        else
            rows = std::move(loaded);
        index.build(rows);
    });
    g_WordFilter = WordFilter(files.read("res/data/chatcontentfilter.csv").value_or(""));
    saveConverted(files, converted + "}\n");
    routineLog("cost time :{}", static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
}
