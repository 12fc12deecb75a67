// Tables as text: cells between commas or semicolons, in quotes when they hold such a sign, a quote or a line end.
#pragma once
#include <string>
#include <vector>

using CsvRow = std::vector<std::string>;

// Gives the rows that are not all empty; false: there are more columns or rows than any phonebook needs.
bool parseCSV(const std::string& bytes, std::vector<CsvRow>& rows);
std::string ToCsvCell(const std::string& text);
