// Ini files. Readers get what is in the file now; writers replace the file whole and change only their own keys, also
// when several processes write at once. Of equal sections or keys the first counts.
//
// Registry and profile functions are the same: any of them reads what the others wrote. Setters give 1 only when the
// value has changed. The default counts for a missing key; for a number also when it is empty.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include "etlMessage.h"
#include "etlString.h"

// One section whose new values are kept until they are flushed: this process sees them before, others do not.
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
// Calls the member on the calling thread after each change of a section, whoever made it. It goes before its target.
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
