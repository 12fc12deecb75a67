#include "XmlFile.h"

#include <cstdlib>
#include <cstring>
#include <sstream>
#include "PlainText.h"
#include "ProcessLock.h"
#include "WholeFile.h"
#include "etlFile.h"

pugi::xml_document NewXmlFile()
{
    pugi::xml_document document;
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = "utf-8";
    return document;
}

// pugixml writes control characters as numbers, "&#01;", but XML allows only tabs and line ends.
static bool IsForbiddenControl(const char* text)
{
    const int code = strncmp(text, "&#", 2) == 0 ? atoi(text + 2) : ' ';
    return code < ' ' && !strchr("\t\n\r", code);
}

// Replaces what XML parsers would reject by U+FFFD, since texts come from other phones and servers.
static std::string Readable(const std::string& text)
{
    std::string readable;
    for (const char* next = text.c_str(); *next;) {
        const char* const begin = next;
        const unsigned character = chUTF8Word(next);
        const bool isCharacter = character < 0x80 || next > begin + 1;
        if (IsForbiddenControl(begin))
            next = strchr(begin, ';') + 1;
        else if (isCharacter && character != 0xFFFE && character != 0xFFFF) {
            readable.append(begin, next);
            continue;
        }
        readable += "\uFFFD";
    }
    return readable;
}

std::string XmlTextOf(const pugi::xml_document& document)
{
    std::ostringstream text;
    document.save(text, "\t");
    return Readable(text.str());
}

// All processes share the lock, since the web pages write some of the phone's files, too.
bool SaveXmlFile(const pugi::xml_document& document, const std::string& file)
{
    const std::string text = XmlTextOf(document);
    const ProcessLock lock("XmlFile");
    return ReplaceFile(file, text);
}

// "windows-1252" of <?xml version="1.0" encoding="windows-1252"?>
static std::string CharsetOf(const std::string& text)
{
    constexpr unsigned kOptions = pugi::parse_fragment | pugi::parse_declaration;
    pugi::xml_document declaration;
    if (text.compare(0, 5, "<?xml") == 0)
        declaration.load_buffer(text.data(), text.find("?>") + 2, kOptions, pugi::encoding_utf8);
    return declaration.first_child().attribute("encoding").value();
}

std::string ReadXmlText(const std::string& file)
{
    std::string bytes = ReadWholeFile(file).value_or("");
    const std::string charset = CharsetOf(bytes);
    return PlainText(std::move(bytes), charset);
}

pugi::xml_parse_result ReadXmlFile(pugi::xml_document& document, const std::string& file)
{
    const std::string text = ReadXmlText(file);
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result)
        document.reset();
    return result;
}
