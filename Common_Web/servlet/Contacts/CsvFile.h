// CSV files: cells separated by commas or semicolons, and quoted if they contain a separator, a quote or a line break.
#pragma once
#include <string>
#include <vector>

using CsvRow = std::vector<std::string>;

// Reads the rows, without empty ones. False: there are more columns or rows than any phonebook needs.
bool parseCSV(const std::string& bytes, std::vector<CsvRow>& rows);
std::string ToCsvCell(const std::string& text);
