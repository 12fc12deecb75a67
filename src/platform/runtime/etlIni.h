// Ini files. Readers get the current content; writers replace the whole file but change only their own keys, even if
// several processes write at once. If a section or key is repeated, the first one counts.
//
// Registry and profile functions are equivalent and use the same files. Setters return 1 only if the value has changed.
// Getters return the default for a missing key, and for a number also if the value is empty.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "etlMessage.h"
#include "etlString.h"

// One section. New values are kept in memory until they are flushed; until then only this process sees them.
struct _HREGISTRY_ {
    const std::string file;
    const std::string section;
};
_HREGISTRY_* registryOpen(const char* file, const char* section);
int registrySetInt(_HREGISTRY_* section, const char* key, int value);
int registrySetString(_HREGISTRY_* section, const char* key, const char* value);
int registryFlush(_HREGISTRY_* section);
int etlRegFlushAllFile();
namespace ETL_SubClass {
ETL_StringHelper::chReferenceStringT<char> registryGetString(_HREGISTRY_* section, const char* key,
                                                             const char* defaultValue);
}
using ETL_SubClass::registryGetString;

int etlGetRegistryInt(const char* file, const char* section, const char* key, int defaultValue);
int etlSetRegistryInt(const char* file, const char* section, const char* key, int value);
int etlSetRegistryString(const char* file, const char* section, const char* key, const char* value);
ETL_StringHelper::chReferenceStringT<char> etlGetRegistryString(const char* file, const char* section, const char* key,
                                                                const char* defaultValue);
int etlGetProfileInt(const char* file, const char* section, const char* key, int defaultValue);
int etlSetProfileString(const char* file, const char* section, const char* key, const char* value);
ETL_StringHelper::chReferenceStringT<char> etlGetProfileString(const char* file, const char* section, const char* key,
                                                               const char* defaultValue);

void* profileOpen(const char* file);            // null when there is no such file
int profileGetInt(void* profile, const char* section, const char* key, int defaultValue);
ETL_StringHelper::chReferenceStringT<char> profileGetString(void* profile, const char* section, const char* key,
                                                            const char* defaultValue);
void profileClose(void* profile);

namespace ETL_FileHelper {
enum { INI_SECTION = 1, INI_KEY = 2 };
class iniObject {
public:
    iniObject(int type, std::string key) : m_type(type), m_key(std::move(key)) {}
    int type() const { return m_type; }
    const char* key() const { return m_key.c_str(); }

private:
    int m_type;
    std::string m_key;
};
class iniDocument {
public:
    std::vector<iniObject>::const_iterator begin() const { return m_objects.begin(); }
    std::vector<iniObject>::const_iterator end() const { return m_objects.end(); }

protected:
    std::vector<iniObject> m_objects;
};
class iniFile : public iniDocument {
public:
    explicit iniFile(const char* file) : m_file(file ? file : "") {}
    bool LoadFromFile();

private:
    std::string m_file;
};
}

namespace ETL_RegistryHelper {
// Calls the member on the calling thread after each change of a section by any process. Destroy it before its target.
class chRegistryMonitor {
public:
    template <class T, class U>
    bool MonitorSection(const char* file, const char* section, T* target, int (U::*member)(msgObject&))
    { return Watch(file, section, [=](msgObject& msg) { return (target->*member)(msg); }); }
private:
    struct SectionWatch;
    bool Watch(const char* file, const char* section, std::function<int(msgObject&)> call);
    std::vector<std::shared_ptr<SectionWatch>> m_watches;
};
}

// ---- Not called in this phone

int registryGetInt(_HREGISTRY_* section, const char* key, int defaultValue);
int etlSetProfileInt(const char* file, const char* section, const char* key, int value);
