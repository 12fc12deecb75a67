#pragma once
#include <optional>
#include <string>
#include <tuple>
#include <sys/types.h>
#include <pugixml.hpp>
#include "ProcessLock.h"

// Whoever changes the phonebook holds this from reading its files to writing them, so that no change of the phone or of
// the web pages is lost.
struct PhonebookLock : ProcessLock {
    PhonebookLock() : ProcessLock("Phonebook") {}
};

// A file that the other process may replace at any time.
class CPhonebookFile {
public:
    CPhonebookFile(const char* path, const char* root) : m_path(path), m_root(root) {}

    const std::string& GetPath() const { return m_path; }
    bool HasChanged() const;                    // since Load or Save
    pugi::xml_document Load();                  // empty when the file is missing or has no such root
    bool Save(const pugi::xml_document& content);       // what could not be read stays as PATH.bad
    void Forget() { m_read.reset(); }

private:
    using Stamp = std::tuple<ino_t, off_t, time_t, long, time_t, long>;
    Stamp Now() const;

    const std::string m_path, m_root;
    std::optional<Stamp> m_read;
    bool m_unreadable = false;
};
