// Tables as text: cells between commas, in quotes when they hold a comma, a quote or a line end.
#pragma once
#include <string>
#include <vector>

using CsvRow = std::vector<std::string>;

// Gives the rows that are not all empty; false: there are more columns or rows than any phonebook needs.
bool parseCSV(const std::string& text, std::vector<CsvRow>& rows);
std::string ToCsvCell(const std::string& text);
