#include "Contacts/CsvFile.h"
#include <algorithm>
#include <utility>
#include "PlainText.h"

// A quoted cell may hold separators and line ends. Text before its first quote, and after its last, is dropped.
static std::string ReadCell(const std::string& text, size_t& at, char separator)
{
    std::string cell;
    bool isQuoted = false, isOpen = false;
    for (; at < text.size(); ++at) {
        const char c = text[at];
        if (!isOpen && (c == separator || c == '\n'))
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

// Where the comma is the decimal sign, spreadsheet programs write semicolons.
static char SeparatorOf(const std::string& text)
{
    const std::string first = text.substr(0, text.find('\n'));
    return first.find(',') == std::string::npos && first.find(';') != std::string::npos ? ';' : ',';
}

bool parseCSV(const std::string& bytes, std::vector<CsvRow>& rows)
{
    constexpr size_t kMaxColumns = 100, kMaxRows = 2000;
    const std::string text = PlainText(bytes);
    const char separator = SeparatorOf(text);
    std::vector<CsvRow> found;
    CsvRow row;
    for (size_t at = 0; at < text.size();) {
        if (row.size() == kMaxColumns || found.size() == kMaxRows)
            return false;
        row.push_back(ReadCell(text, at, separator));
        const bool endsRow = at >= text.size() || text[at] != separator;
        ++at;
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
