// Tables as text: cells between commas, in quotes when they hold a comma, a quote or a line end.
#pragma once
#include <string>
#include <vector>

using CsvRow = std::vector<std::string>;

std::vector<CsvRow> parseCSV(const std::string& text);      // without rows whose cells are all empty
std::string ToCsvCell(const std::string& text);
