// The files of the phonebook. Read them only through PhonebookStore.h or ContactLocalManager.h, which restore a damaged
// one from the phone's memory.
#pragma once
#include <optional>
#include <string>
#include <tuple>
#include <sys/types.h>
#include "ProcessLock.h"
#include "StoredList.h"

// To change the phonebook, hold this from reading its files to writing them, so that no change of the phone or of the
// web pages is lost.
struct PhonebookLock : ProcessLock {
    PhonebookLock() : ProcessLock("Phonebook") {}
};

// A file that the other process may replace at any time.
class CPhonebookFile {
public:
    explicit CPhonebookFile(const StoredList& list) : m_list(list) {}

    std::string GetPath() const { return m_list.path; }
    bool HasChanged() const;                    // since Load or Save
    LoadedList Load();
    bool Save(const pugi::xml_document& content);
    void Forget() { m_read.reset(); }

private:
    using Stamp = std::tuple<ino_t, off_t, time_t, long, time_t, long>;
    Stamp Now() const;

    const StoredList m_list;
    std::optional<Stamp> m_read;
};
