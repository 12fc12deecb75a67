/*
 * Reads and writes single ini values by section and key, and reports changes of a section to a
 * callback. The functions that take a file name go straight to IniRead and IniWrite. Those with a
 * section handle collect new values in its pending map, look there before the file, and write the
 * map as one batch in registryFlush. One mutex guards the table of handles and their pending maps,
 * and it is released before a file is read or written. The monitor gets folder events from inotify
 * and compares the section's text, so events that leave the text alone do not reach the callback.
 */
#include "etlIni.h"
#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstring>
#include <filesystem>
#include <map>
#include <mutex>
#include <sys/inotify.h>
#include <unistd.h>
#include "Descriptor.h"
#include "IniStore.h"
#include "ReadWatch.h"
#include "etlBase.h"
#include "messages.h"

using Text = ETL_StringHelper::chReferenceStringT<char>;

namespace {

const char* OrEmpty(const char* text) { return text ? text : ""; }

// A key that exists with an empty value gives the empty text. The default is only for a key that
// is not found or a file that gives no content.
std::string Read(const char* file, const char* section, const char* key, const char* defaultValue)
{
    const auto content = IniRead(OrEmpty(file));
    const std::string* value = content ? content->Find(OrEmpty(section), OrEmpty(key)) : nullptr;
    return value ? *value : OrEmpty(defaultValue);
}

// The default if the text is empty, 0 if it does not begin with a number.
int Number(const std::string& text, int defaultValue)
{
    if (text.empty())
        return defaultValue;
    // Text behind the number is ignored, so "12abc" gives 12. Clamping keeps "3000000000" at
    // 2147483647, where a plain cast could turn it negative.
    return static_cast<int>(std::clamp<long>(strtol(text.c_str(), nullptr, 10), INT_MIN, INT_MAX));
}

// Only names that can be read back unchanged.
bool IsName(const char* name) { return name && *name && IniValue(name) == name; }
// In an ini line the first = ends the key, so key "a=b" with value "c" would come back as key "a"
// with value "b=c". A leading [ would make the line look like a section.
bool IsKey(const char* key) { return IsName(key) && *key != '[' && !strchr(key, '='); }

int Write(const char* file, const char* section, const char* key, const char* value)
{
    if (!file || !*file || !IsName(section) || !IsKey(key))
        return 0;
    bool changed = false;
    const bool written = IniWrite(file, section, {{key, IniValue(OrEmpty(value))}}, &changed);
    etlWarningMessage(written, __FILE__, __LINE__, "%s cannot be written: %s", file, strerror(errno));
    // Writing the value that is already there gives 0, just as a failure does.
    return written && changed;
}

// A section with its unflushed values.
struct Handle : _HREGISTRY_ {
    // Guarded by g_handlesMutex. An entry here hides the file's value from readers of this handle
    // until a flush has written it.
    IniValues pending;
};

// Not recursive: release it before calling Value or registryFlush, which take it themselves.
std::mutex g_handlesMutex;
std::map<std::pair<std::string, std::string>, Handle*>& Handles()
{
    // Never freed, so the table and its handles can still be used while static objects are
    // destroyed at exit.
    static auto* handles = new std::map<std::pair<std::string, std::string>, Handle*>;
    return *handles;
}

// The cast to Handle relies on registryOpen having made the section. A pending empty value counts
// as found and is returned instead of the default.
std::string Value(_HREGISTRY_* section, const char* key, const char* defaultValue)
{
    if (!section)
        return OrEmpty(defaultValue);
    {
        std::lock_guard lock(g_handlesMutex);
        const IniValues& pending = static_cast<Handle*>(section)->pending;
        const auto value = pending.find(OrEmpty(key));
        if (value != pending.end())
            return value->second;
    }
    return Read(section->file.c_str(), section->section.c_str(), key, defaultValue);
}

}

_HREGISTRY_* registryOpen(const char* file, const char* section)
{
    if (!file || !*file || !section || !*section)
        return nullptr;
    std::lock_guard lock(g_handlesMutex);
    // A new pair starts as null and is filled below. Equal texts give the same handle, so its
    // users share pending values, but "a.ini" and "./a.ini" are two handles that do not see each
    // other's values before a flush.
    Handle*& handle = Handles()[{file, section}];
    if (!handle)
        handle = new Handle{{file, section}, {}};
    return handle;
}

int registryGetInt(_HREGISTRY_* section, const char* key, int defaultValue)
{
    // The empty default makes a missing key look like an empty value, and Number answers both with
    // defaultValue.
    return Number(Value(section, key, ""), defaultValue);
}

int registrySetInt(_HREGISTRY_* section, const char* key, int value)
{
    return registrySetString(section, key, std::to_string(value).c_str());
}

int registrySetString(_HREGISTRY_* section, const char* key, const char* value)
{
    // registryOpen takes any section name that is not empty, so unsuitable ones are stopped here,
    // before they get into pending.
    if (!section || !IsName(section->section.c_str()) || !IsKey(key))
        return 0;
    // This way, setting a missing key to the empty text counts as a change: before is "\n" and
    // after is "". Value locks the mutex itself, so it has to be called before the lock below.
    const std::string before = Value(section, key, "\n");       // a default that no value equals
    const std::string after = IniValue(OrEmpty(value));
    std::lock_guard lock(g_handlesMutex);
    static_cast<Handle*>(section)->pending[key] = after;
    return before != after;
}

int registryFlush(_HREGISTRY_* section)
{
    if (!section)
        return 0;
    auto* handle = static_cast<Handle*>(section);
    IniValues values;
    {
        std::lock_guard lock(g_handlesMutex);
        // The copy lets other threads read and set values during the slow file access. If writing
        // fails, pending is still complete and a later flush can try again.
        values = handle->pending;
    }
    if (!IniWrite(handle->file, handle->section, values)) {
        etlWarningMessage(false, __FILE__, __LINE__, "%s cannot be written: %s", handle->file.c_str(), strerror(errno));
        return 0;
    }
    std::lock_guard lock(g_handlesMutex);
    // Erases only what was really written. If 3 was written while a setter stored 5, the entry
    // differs and waits for the next flush. Since erasing comes after writing, a reader who misses
    // the value in pending finds it in the file.
    for (const auto& [key, value] : values)
        if (const auto now = handle->pending.find(key); now != handle->pending.end() && now->second == value)
            handle->pending.erase(now);
    return 1;
}

int etlRegFlushAllFile()
{
    // Collected first, because registryFlush takes the same mutex and would deadlock inside the
    // loop. The pointers stay valid without the lock, as handles are not deleted.
    std::vector<Handle*> handles;
    {
        std::lock_guard lock(g_handlesMutex);
        for (const auto& entry : Handles())
            if (!entry.second->pending.empty())
                handles.push_back(entry.second);
    }
    for (Handle* handle : handles)
        registryFlush(handle);
    sync();
    return 1;
}

Text ETL_SubClass::registryGetString(_HREGISTRY_* section, const char* key, const char* defaultValue)
{
    return Value(section, key, defaultValue);
}

int etlGetRegistryInt(const char* file, const char* section, const char* key, int defaultValue)
{
    return Number(Read(file, section, key, ""), defaultValue);
}
int etlSetRegistryInt(const char* file, const char* section, const char* key, int value)
{
    return Write(file, section, key, std::to_string(value).c_str());
}
int etlSetRegistryString(const char* file, const char* section, const char* key, const char* value)
{
    return Write(file, section, key, value);
}
Text etlGetRegistryString(const char* file, const char* section, const char* key, const char* defaultValue)
{
    return Read(file, section, key, defaultValue);
}

int etlGetProfileInt(const char* file, const char* section, const char* key, int defaultValue)
{
    return etlGetRegistryInt(file, section, key, defaultValue);
}
int etlSetProfileInt(const char* file, const char* section, const char* key, int value)
{
    return etlSetRegistryInt(file, section, key, value);
}
int etlSetProfileString(const char* file, const char* section, const char* key, const char* value)
{
    return etlSetRegistryString(file, section, key, value);
}
Text etlGetProfileString(const char* file, const char* section, const char* key, const char* defaultValue)
{
    return etlGetRegistryString(file, section, key, defaultValue);
}

void* profileOpen(const char* file)
{
    // The profile is just a copy of the file name. Nothing is kept open, so each getter reads
    // afresh, and profileClose has to free the copy. Null may be passed on: getters then return
    // the default and closing does nothing.
    return file && access(file, F_OK) == 0 ? new std::string(file) : nullptr;
}
int profileGetInt(void* profile, const char* section, const char* key, int defaultValue)
{
    return profile ? etlGetRegistryInt(static_cast<std::string*>(profile)->c_str(), section, key, defaultValue)
                   : defaultValue;
}
Text profileGetString(void* profile, const char* section, const char* key, const char* defaultValue)
{
    return profile ? etlGetRegistryString(static_cast<std::string*>(profile)->c_str(), section, key, defaultValue)
                   : Text(defaultValue);
}
void profileClose(void* profile) { delete static_cast<std::string*>(profile); }

bool ETL_FileHelper::iniFile::LoadFromFile()
{
    // Cleared first, so a failed load leaves no old entries. The list is flat and in file order: a
    // key belongs to the last section before it, and "[a]", "x=1", "[b]" give section a, key x,
    // section b.
    m_objects.clear();
    const auto content = IniRead(m_file.c_str());
    if (!content)
        return false;
    for (const IniLine& line : content->Lines())
        if (line.kind != IniLine::OTHER)
            m_objects.emplace_back(line.kind == IniLine::SECTION ? INI_SECTION : INI_KEY, line.name);
    return true;
}

namespace ETL_RegistryHelper {

static std::string Content(const std::string& file, const std::string& section)
{
    IniExpectChanges();                         // another program may have written it just now
    const auto content = IniRead(file.c_str());
    // A file that cannot be read counts as empty text, so its removal can be noticed as a change.
    return content ? content->SectionText(section) : "";
}

struct chRegistryMonitor::SectionWatch {
    SectionWatch(const char* file, const char* section, std::function<int(msgObject&)> call)
        : file(file), section(section), call(std::move(call))
    {
    }
    bool Begin();
    void Look();

    const std::string file, section;
    const std::function<int(msgObject&)> call;
    std::string content;                        // when last looked at
    // Declared before watch and therefore destroyed after it. It must not block, since Look reads
    // until nothing is left and would hang in the last read.
    CDescriptor events{inotify_init1(IN_CLOEXEC | IN_NONBLOCK)};
    CReadWatch watch;
};

// Watches the folder, since writers replace the file.
bool chRegistryMonitor::SectionWatch::Begin()
{
    // A bare name such as "a.ini" has no parent path until it is made absolute. The folder is
    // created because inotify cannot watch a missing one; if that fails, adding the watch fails,
    // too.
    const std::filesystem::path folder = std::filesystem::absolute(file).parent_path();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    constexpr uint32_t kWritten = IN_CLOSE_WRITE | IN_MOVED_TO, kGone = IN_DELETE | IN_MOVED_FROM;
    if (inotify_add_watch(events, folder.c_str(), kWritten | kGone) < 0 || !watch.Begin(events, [this] { Look(); }))
        return false;
    // Read after the watch has been set, so no write is lost: an earlier one is already in this
    // text, a later one raises an event.
    content = Content(file, section);
    return true;
}

void chRegistryMonitor::SectionWatch::Look()
{
    char waiting[4096];
    // The events themselves do not matter, but unread ones would keep the descriptor readable.
    // Emptying comes before the comparison, so that a write after it raises a new event.
    while (read(events, waiting, sizeof waiting) > 0) {
    }
    std::string now = Content(file, section);
    if (now == content)
        return;
    // Stored before the call, so that a nested Look does not report the same change again. After
    // the call no member may be used.
    content = std::move(now);
    msgObject msg(0, 0, 0);
    const auto called = call;                   // a copy, since the callback may replace or end the watch
    called(msg);
}

bool chRegistryMonitor::Watch(const char* file, const char* section, std::function<int(msgObject&)> call)
{
    if (!file || !*file || !section || !*section)
        return false;
    // A new call for the same file and section replaces the old callback. Paths are compared as
    // text.
    m_watches.erase(std::remove_if(m_watches.begin(), m_watches.end(),
                                   [&](const auto& watch) { return watch->file == file && watch->section == section; }),
                    m_watches.end());
    // Kept by pointer because Begin captures this, so the object must not move when the vector
    // grows.
    m_watches.push_back(std::make_shared<SectionWatch>(file, section, std::move(call)));
    return m_watches.back()->Begin();
}

}
