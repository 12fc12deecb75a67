#pragma once
#include <optional>
#include <string>
#include <tuple>
#include <sys/types.h>
#include <pugixml.hpp>

// A file that the phone may replace at any time.
class CPhonebookFile {
public:
    CPhonebookFile(const char* path, const char* root) : m_sPath(path), m_sRoot(root) {}

    bool HasChanged() const;                    // since Load
    pugi::xml_document Load();                  // empty when the file is missing or has no such root
    bool Save(const pugi::xml_document& content);       // what could not be read stays as PATH.bad
    void Forget() { m_vRead.reset(); }

private:
    using Stamp = std::tuple<ino_t, off_t, time_t, long, time_t, long>;
    Stamp Now() const;

    const std::string m_sPath, m_sRoot;
    std::optional<Stamp> m_vRead;
    bool m_bUnreadable = false;
};
