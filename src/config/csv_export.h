#pragma once
#include "config/csv_file.h"

// Appends a table to the converted file: key={{id=1,name='a'},...}. It is plain data for people and tools.
void exportTable(std::string_view key, const CsvFile& file, std::string& out);
