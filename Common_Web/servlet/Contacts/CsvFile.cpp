#include "Contacts/CsvFile.h"
#include <algorithm>
#include <utility>

// A quoted cell may hold commas and line ends. Text before its first quote, and after its last, is dropped.
static std::string ReadCell(const std::string& text, size_t& at, const std::string& lineEnd)
{
    std::string cell;
    bool isQuoted = false, isOpen = false;
    for (; at < text.size(); ++at) {
        const char c = text[at];
        if (!isOpen && (c == ',' || text.compare(at, lineEnd.size(), lineEnd) == 0))
            break;
        if (c != '"') {
            if (isOpen || !isQuoted)
                cell += c;
        } else if (!isQuoted) {
            isQuoted = isOpen = true;
            cell.clear();
        } else if (isOpen && at + 1 < text.size() && text[at + 1] == '"') {
            cell += text[at++];
        } else {
            isOpen = !isOpen;
        }
    }
    return cell;
}

bool parseCSV(const std::string& text, std::vector<CsvRow>& rows)
{
    constexpr size_t kMostColumns = 100, kMostRows = 2000;
    const std::string lineEnd = text.find("\r\n") == std::string::npos ? "\n" : "\r\n", mark = "\xEF\xBB\xBF";
    std::vector<CsvRow> found;
    CsvRow row;
    for (size_t at = text.compare(0, mark.size(), mark) == 0 ? mark.size() : 0; at < text.size();) {
        if (row.size() == kMostColumns || found.size() == kMostRows)
            return false;
        row.push_back(ReadCell(text, at, lineEnd));
        const bool endsRow = at >= text.size() || text[at] != ',';
        at += endsRow ? lineEnd.size() : 1;
        if (!endsRow && at < text.size())
            continue;
        if (std::any_of(row.begin(), row.end(), [](const std::string& cell) { return !cell.empty(); }))
            found.push_back(row);
        row.clear();
    }
    rows = std::move(found);
    return true;
}

std::string ToCsvCell(const std::string& text)
{
    if (text.find_first_of(",\"\r\n") == std::string::npos)
        return text;
    std::string cell = "\"";
    for (const char c : text)
        cell += c == '"' ? std::string("\"\"") : std::string(1, c);
    return cell + "\"";
}
