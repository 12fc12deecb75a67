// Reads ini files through a cache, and writes them by replacing the whole file.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct IniLine {
    enum Kind { OTHER, SECTION, KEY } kind = OTHER;
    std::string text;                           // as it stands in the file
    std::string name, value;
};

class IniContent {
public:
    IniContent() = default;
    explicit IniContent(std::string_view text);

    const std::string* Find(std::string_view section, std::string_view key) const;
    const std::vector<IniLine>& Lines() const { return m_lines; }
    std::string SectionText(std::string_view section) const;

    // Only this line changes; a missing key comes at the end of its section.
    void Set(const std::string& section, const std::string& key, const std::string& value);
    std::string Text() const;

private:
    using Section = std::map<std::string, size_t, std::less<>>;     // key to line
    void Index();

    std::vector<IniLine> m_lines;
    std::map<std::string, Section, std::less<>> m_sections;
};

using IniValues = std::map<std::string, std::string>;

// The value as it would be read back from a file: up to the line end, without surrounding blanks.
std::string IniValue(const char* text);

// The file's current content, null if it cannot be read. Writes without this library may be seen 10 ms late.
std::shared_ptr<const IniContent> IniRead(const char* file);
void IniExpectChanges();                        // call it for each message: its sender may have written a file before

// Writes the changed values, each as IniValue returns it. False if the file cannot be replaced; then it is unchanged.
bool IniWrite(const std::string& file, const std::string& section, const IniValues& values, bool* changed = nullptr);
