#pragma once
#include <functional>
#include <string>
#include <vector>
#include "etlMessage.h"
#include "etlString.h"

struct _HREGISTRY_ {
    const std::string file;
    const std::string section;
};
_HREGISTRY_* registryOpen(const char* file, const char* section);
int registryGetInt(_HREGISTRY_* section, const char* key, int defaultValue);
int registrySetInt(_HREGISTRY_* section, const char* key, int value);
int registrySetString(_HREGISTRY_* section, const char* key, const char* value);
int registryFlush(_HREGISTRY_* section);
int etlRegFlushAllFile();
namespace ETL_SubClass {
ETL_StringHelper::chReferenceStringT<char> registryGetString(_HREGISTRY_* section, const char* key, const char* defaultValue);
}
using ETL_SubClass::registryGetString;

int etlGetRegistryInt(const char* file, const char* section, const char* key, int defaultValue);
int etlSetRegistryInt(const char* file, const char* section, const char* key, int value);
int etlSetRegistryString(const char* file, const char* section, const char* key, const char* value);
ETL_StringHelper::chReferenceStringT<char> etlGetRegistryString(const char* file, const char* section, const char* key,
                                                                const char* defaultValue);
int etlGetProfileInt(const char* file, const char* section, const char* key, int defaultValue);
int etlSetProfileInt(const char* file, const char* section, const char* key, int value);
int etlSetProfileString(const char* file, const char* section, const char* key, const char* value);
ETL_StringHelper::chReferenceStringT<char> etlGetProfileString(const char* file, const char* section, const char* key,
                                                               const char* defaultValue);

void* profileOpen(const char* file);
int profileGetInt(void* profile, const char* section, const char* key, int defaultValue);
ETL_StringHelper::chReferenceStringT<char> profileGetString(void* profile, const char* section, const char* key,
                                                            const char* defaultValue);
void profileClose(void* profile);

namespace ETL_FileHelper {
enum { INI_SECTION = 1, INI_KEY = 2 };
class iniObject {
public:
    int type() const;
    const char* key() const;
};
class iniDocument {
public:
    std::vector<iniObject>::const_iterator begin() const;
    std::vector<iniObject>::const_iterator end() const;
};
class iniFile : public iniDocument {
public:
    explicit iniFile(const char* file);
    bool LoadFromFile();
};
}

namespace ETL_RegistryHelper {
class chRegistryMonitor {
public:
    template <class T, class U>
    bool MonitorSection(const char* file, const char* section, T* target, int (U::*member)(msgObject&))
    { return Watch(file, section, target, [=](msgObject& msg) { return (target->*member)(msg); }); }
private:
    bool Watch(const char* file, const char* section, chMsgProcesser* target, std::function<int(msgObject&)> call);
};
}
