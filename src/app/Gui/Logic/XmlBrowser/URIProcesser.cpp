#include "URIProcesser.h"
#include <cstdio>
#include <cstring>
#include <functional>
#include "FeatureUI.h"
#include "FindRow.h"
#include "InputHook.h"
#include "Kinds/PhoneCommands.h"
#include "Manager/XMLBrowserManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "keypanel.h"
#include "lamps.h"
#include "screenscriptui.h"
#include "trace.h"

constexpr int kMaxModules = 6;

CURIProcesser* GetURIProcesserInstance() { return &CXMLBrowserManager::GetInstance()->URIs(); }

bool CURIProcesser::IsURIEmpty(const char* text) { return !text || !*text; }

void CURIProcesser::ProcessURI(const std::string& uri)
{
    constexpr size_t kLongest = 1024;
    const size_t colon = uri.find(':');
    if (uri.size() > kLongest || colon == std::string::npos)
        return;
    const std::string scheme = uri.substr(0, colon);
    const std::string text = uri.substr(colon + 1, uri.find_first_of(" \t\r\n\f\v", colon) - colon - 1);
    if (scheme == "http" || scheme == "https") {
        ProcessHttp(uri.c_str());
    } else if (scheme == "Dial") {
        ProcessDial(text.c_str());
    } else if (scheme == "Led") {
        m_browser.StopBeep();
        ProcessLed(text.c_str());
    } else if (scheme == "Key") {
        m_browser.StopBeep();
        ProcessKey(text.c_str());
    } else if (scheme == "Wav.Play" || scheme == "Wav.Stop") {
        ProcessPlayWave(text.c_str());
    } else if (scheme == "Command") {
        ProcessCommand(text.c_str());
    }
}

void CURIProcesser::ProcessHttp(const char* url)
{
    if (!IsURIEmpty(url))
        m_browser.Enter(url, false);
}

void CURIProcesser::ProcessDial(const char* number)
{
    if (IsURIEmpty(number))
        return;
    voice_StopRingInMenu();
    talkLogic_CallOut(number, "", -1, nullptr);
}

void CURIProcesser::ProcessPlayWave(const char* text)
{
    if (!IsURIEmpty(text))
        app_log(MODULE_XML_BROWSER, 6, "Load wave [%s]\n", text);
}

void CURIProcesser::ProcessStopWave() {}

// Keys

static int CodeOf(const std::string& name)      // -1 for an unknown key
{
    static constexpr struct { const char* id; int code; } kKeys[] = {
        {"OFF_HOOK", PHONE_KEY_OFF_HOOK},     {"ON_HOOK", PHONE_KEY_ON_HOOK},     {"OK", PHONE_KEY_OK},
        {"CANCEL", PHONE_KEY_CANCEL},         {"UP", PHONE_KEY_UP},               {"DOWN", PHONE_KEY_DOWN},
        {"LEFT", PHONE_KEY_LEFT},             {"RIGHT", PHONE_KEY_RIGHT},         {"INCREASE", PHONE_KEY_INCREASE},
        {"DECREASE", PHONE_KEY_DECREASE},     {"REDIAL", PHONE_KEY_REDIAL},       {"HOLD", PHONE_KEY_HOLD},
        {"CAMERA", PHONE_KEY_CAMERA},         {"MUTE", PHONE_KEY_MUTE},           {"CONFERENCE", PHONE_KEY_CONFERENCE},
        {"TRANSFER", PHONE_KEY_TRANSFER},     {"SMS", PHONE_KEY_SMS},             {"HEADSET", PHONE_KEY_HEADSET},
        {"PHONEBOOK", PHONE_KEY_PHONEBOOK},   {"HANDFREE", PHONE_KEY_HANDFREE},   {"HOTKEY1", PHONE_KEY_HOTKEY1},
        {"HOTKEY2", PHONE_KEY_HOTKEY1 + 1},   {"HOTKEY3", PHONE_KEY_HOTKEY1 + 2}, {"HOTKEY4", PHONE_KEY_HOTKEY4},
        {"STAR", '*'},                        {"POUND", '#'}};
    if (name.size() == 5 && name.compare(0, 4, "KEY_") == 0 && name[4] >= '0' && name[4] <= '9')
        return name[4];
    const auto* key = FindRow(kKeys, name);
    return key ? key->code : -1;
}

static bool IsIn(int number, int count) { return number >= 1 && number <= count; }

// Returns what a press of the key does; null for an unknown key.
static std::function<void()> PressOf(const std::string& name)
{
    int key, module;
    const int code = CodeOf(name);
    if (code == PHONE_KEY_PHONEBOOK)
        return [] {
            app_log(MODULE_XML_BROWSER, 7, "Enter Remote Directory!\n");
            DM_EnterRemoteDir(0, 0, true);
        };
    if (code != -1)
        return [=] {
            app_log(MODULE_XML_BROWSER, 6, "xmlbrowser Send key (%d)\n", code);
            inputHook_SendKey(code, true);
            inputHook_SendKey(code, false);
        };
    if (sscanf(name.c_str(), "LINE%d", &key) == 1 && IsIn(key, DSSKEYINFO::kPhoneKeys))
        return [=] { dsskey_OnDssKeyClick(DSSKEYINFO(DMT_LINEKEY_MODULE, key - 1, -1)); };
    if (sscanf(name.c_str(), "EXP-%d-%d", &module, &key) == 2 && IsIn(module, kMaxModules) &&
        IsIn(key, DSSKEYINFO::kModuleKeys))
        return [=] { dsskey_OnDssKeyClick(DSSKEYINFO(dsskey_GetEXPType(), key - 1, module - 1)); };
    return nullptr;
}

bool CURIProcesser::IsKey(const std::string& name) { return PressOf(name) != nullptr; }

bool CURIProcesser::UsesPage(const std::string& uri)
{
    const int key = uri.rfind("Key:", 0) == 0 ? CodeOf(uri.substr(4)) : -1;
    return IsDigitKey(key) || key == PHONE_KEY_OK || key == PHONE_KEY_CANCEL ||
           (key >= PHONE_KEY_LEFT && key <= PHONE_KEY_DOWN) || (key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4);
}

void CURIProcesser::ProcessKey(const char* name)
{
    if (!IsURIEmpty(name))
        SendKey(name);
}

bool CURIProcesser::SendKey(const std::string& name)
{
    const std::function<void()> press = PressOf(name);
    if (press)
        press();
    return press != nullptr;
}

// Lights

void CURIProcesser::ProcessLed(const char* text)
{
    constexpr size_t kLongest = 49;
    const char* equals = IsURIEmpty(text) ? nullptr : strchr(text, '=');
    if (!equals || equals == text || !equals[1] || strlen(text) > kLongest)
        return;
    const std::string name(text, equals), state = equals + 1;
    if (name.compare(0, 3, "EXP") == 0) {
        ProcessExpLed(name.c_str(), state.c_str());
        return;
    }
    const LEDSTATUS_TYPE status = GetLightStatus(state.c_str());
    int key;
    LIGHT_COLOR color;
    if (GetDsskeyLightInfo(name.c_str(), key, color)) {
        dsskey_LightCtrl(key, GetLightType(color, status));
        return;
    }
    const int lamp = GetLightIndex(name.c_str());
    if (lamp == -1) {
        app_log(MODULE_XML_BROWSER, 6, "Unknown light index.\n");
        return;
    }
    app_log(MODULE_XML_BROWSER, 6, "ledlampPostEvent: lightIndex[%d] status[%d]\n", lamp, status);
    if (status == LEDSTATUS_ON || status == LEDSTATUS_OFF)
        ledlamp::ledlamp_PostEvent(static_cast<ledlamp::LAMP_EVENTTYPE>(lamp), status == LEDSTATUS_ON);
    else if (status == LEDSTATUS_UNKNOWN)
        app_log(MODULE_XML_BROWSER, 4, "can't parse light status\n");
}

void CURIProcesser::ProcessExpLed(const char* name, const char* state)
{
    int module, key;
    char colorName[16];
    if (sscanf(name, "EXP-%d-%d-%15s", &module, &key, colorName) != 3 || !IsIn(module, kMaxModules) ||
        !IsIn(key, DSSKEYINFO::kModuleKeys) || GetLightColor(colorName) == LIGHT_COLOR_UNKNOWN) {
        app_log(MODULE_XML_BROWSER, 6, "error! invalid exp led index.\n");
        return;
    }
    const int light = GetLightType(GetLightColor(colorName), GetLightStatus(state));
    app_log(MODULE_XML_BROWSER, 6, "Exp Light Ctrl ExpIndex-%d, KeyIndex-%d, Light-%d\n", module - 1, key - 1, light);
    dsskey_EXPLightCtrl(module - 1, key - 1, light);
}

bool CURIProcesser::GetDsskeyLightInfo(const char* name, int& key, LIGHT_COLOR& color)
{
    char colorName[16] = "GREEN";
    int number;
    if (sscanf(name, "LINE%d", &number) != 1 && sscanf(name, "MEMO%d_%15s", &number, colorName) != 2)
        return false;
    key = number - 1;
    color = GetLightColor(colorName);
    return IsIn(number, DSSKEYINFO::kPhoneKeys);
}

int CURIProcesser::GetLightIndex(const char* name)
{
    static constexpr struct { const char* id; ledlamp::LAMP_EVENTTYPE event; } kLamps[] = {
        {"HEADSET", ledlamp::LAMP_HEADSET}, {"HANDFREE", ledlamp::LAMP_SPEAKER}, {"POWER", ledlamp::LAMP_POWERON}};
    const auto* lamp = FindRow(kLamps, name);
    return lamp ? lamp->event : -1;
}

template <size_t Size>
static int PlaceOf(const char* text, const char* const (&words)[Size])  // -1 for an unknown word
{
    for (size_t i = 0; i < Size; ++i)
        if (strcmp(text, words[i]) == 0)
            return int(i);
    return -1;
}

LIGHT_COLOR CURIProcesser::GetLightColor(const char* color)
{
    return static_cast<LIGHT_COLOR>(PlaceOf(color, {"RED", "GREEN", "ORANGE"}));
}

LEDSTATUS_TYPE CURIProcesser::GetLightStatus(const char* state)
{
    return static_cast<LEDSTATUS_TYPE>(PlaceOf(state, {"off", "on", "slowflash", "fastflash"}) + 1);
}

int CURIProcesser::GetLightType(LIGHT_COLOR color, LEDSTATUS_TYPE status)
{
    static constexpr struct { LIGHT_COLOR id; int on, slowFlash, fastFlash; } kLights[] = {
        {LIGHT_COLOR_RED,    KEY_LIGHT_RED,    KEY_LIGHT_RED_FLASH1,    KEY_LIGHT_RED_FLASH3},
        {LIGHT_COLOR_GREEN,  KEY_LIGHT_GREEN,  KEY_LIGHT_GREEN_FLASH1,  KEY_LIGHT_GREEN_FLASH3},
        {LIGHT_COLOR_ORANGE, KEY_LIGHT_ORANGE, KEY_LIGHT_ORANGE_FLASH1, KEY_LIGHT_ORANGE_FLASH3},
    };
    constexpr int kUnknown = 255;
    if (status == LEDSTATUS_OFF)
        return KEY_LIGHT_OFF;
    const auto* lights = FindRow(kLights, color);
    if (!lights || status == LEDSTATUS_UNKNOWN)
        return kUnknown;
    return status == LEDSTATUS_ON ? lights->on : status == LEDSTATUS_SLOWFLASH ? lights->slowFlash : lights->fastFlash;
}

// Commands

void CURIProcesser::ProcessCommand(const char* name)
{
    if (IsURIEmpty(name))
        return;
    app_log(MODULE_XML_BROWSER, 6, "[XB_Logic] CURIProcesser::ProcessCommand = %s\n", name);
    static constexpr struct {
        const char* name;
        void (*run)();
        XB_TIP_TYPE tip;                        // shown before a reset or reboot
        const char* refusal;                    // logged when it is refused during a call; null: allowed then, too
    } kCommands[] = {
        {"Reset", commonAPI_ResetFactory, XB_TIP_RESET, "Ignore reset request on talking !\n"},
        {"Reboot", xmlBrowser_Reboot, XB_TIP_REBOOT, "Ignore reboot request on talking !\n"},
        {"Lock", keyPadLock_LockAndNotify, {}, nullptr},
        {"Unlock", keyPadLock_UnLock, {}, nullptr},
        {"ClearCallersList", xmlBrowser_RemoveAllHistory, {}, nullptr},
        {"ClearRedialList", xmlBrowser_RemoveDailHistory, {}, nullptr},
        {"ClearDirectory", xmlBrowser_ClearDirectory, {}, nullptr}};
    for (const auto& command : kCommands) {
        if (strcmp(name, command.name) != 0)
            continue;
        if (command.refusal && talklogic_SessionExist()) {
            app_log(MODULE_XML_BROWSER, 6, "%s", command.refusal);
            return;
        }
        if (command.refusal)
            m_browser.ShowMessageBox(command.tip, 0);
        command.run();
    }
}
