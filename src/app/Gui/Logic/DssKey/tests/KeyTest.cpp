/*
 * Drives the key manager without a real phone: the doubles record lamps, labels, states and typed
 * keys in file-wide variables, and answer questions about calls and forwarding from flags. The
 * fixture reaches all of these through references and clears them in its constructor, so each test
 * starts from nothing. Accounts are set up once for the whole run. A test writes its key file
 * first, then loads the keys, then reads the maps.
 */
#include "KeyTest.h"
#include <pugixml.hpp>
#include <sstream>
#include "AccountManager.h"
#include "FakeClock.h"
#include "Files.h"
#include "InputHook.h"
#include "KeypanelUI.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlMsgHandler.h"

static std::map<int, std::string> g_lamps, g_labels;
static std::map<int, int> g_states;
static std::vector<int> g_typed;
static bool g_inCall, g_doNotDisturb, g_forwards;
static std::map<std::string, std::string> g_settings;           // before the test changed them

// Test doubles

static int FlatNumber(int keyIndex, int expIndex)
{
    // A negative expIndex stands for the phone's own keys. Module keys are numbered after them, so
    // key 2 of module 1 becomes kPhoneKeys + kModuleKeys + 2.
    return expIndex < 0 ? keyIndex : DSSKEYINFO::kPhoneKeys + DSSKEYINFO::kModuleKeys * expIndex + keyIndex;
}
void dsskeyUI_TurnOnLight(int keyIndex, DSS_KEY_COLOR_TYPE color, DSS_KEY_FLUSH_TYPE flash, int, int expIndex)
{
    // Indexed by the numeric value of the colour, so the order has to follow the enum.
    const char* const colors[] = {"red", "green", "orange"};
    // Zero means a steady lamp and adds nothing; red with 4 gives "red flash 4".
    const std::string flashing = flash ? " flash " + std::to_string(flash) : "";
    g_lamps[FlatNumber(keyIndex, expIndex)] = colors[color] + flashing;
}
void dsskeyUI_TurnOffLight(int keyIndex, int expIndex) { g_lamps[FlatNumber(keyIndex, expIndex)] = ""; }
void dsskeyUI_RefreshDsskey(DssKeyLogicData& record)
{
    g_labels[record.dsskeyInfo.GetAbsoluteIndex()] = record.strLabel;
    g_states[record.dsskeyInfo.GetAbsoluteIndex()] = record.iStatus;
}
bool talkLogic_SessionExist(bool) { return g_inCall; }
int dnd_IsDNDOn(int) { return g_doNotDisturb; }
int fwd_IsForwardOn(int, int) { return g_forwards; }
void inputHook_SendKey(int key, bool) { g_typed.push_back(key); }

void KeyTest::Pass(int ms)
{
    g_clock.Pass(ms, [this](uintptr_t timer) { keys.OnTimer(timer); });
}

// The phone

namespace {
class Phone : public testing::Environment {
    void SetUp() override
    {
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread());
        pathCreateDirectory("/config/data");
        configParser_Init();
        for (const int id : {0, 1}) {
            configParser_SetConfigInt(configParser_GetAccountConfigName("AccountEnable", id), 1);
            configParser_SetConfigString(configParser_GetAccountConfigName("AccountUserName", id), "ann");
        }
        CAccountManager::GetInstance()->LoadAllLineAccount();
        // The state is set directly, so both lines count as working without any registration
        // taking place.
        for (const int id : {0, 1})
            CAccountManager::GetInstance()->GetAccountByAccountId(id)->SetAccountState(LINE_REGISTERED);
    }
};
// Runs during static initialisation, before the tests start. The test framework owns the object
// and deletes it.
const auto* const g_phone = testing::AddGlobalTestEnvironment(new Phone);
}

KeyTest::KeyTest()
    : lamps(g_lamps), labels(g_labels), states(g_states), typed(g_typed), inCall(g_inCall),
      doNotDisturb(g_doNotDisturb), forwards(g_forwards)
{
    // Puts back what the previous test changed through Set. The exchange empties the map first,
    // ready for the values this test will replace.
    for (const auto& [key, value] : std::exchange(g_settings, {}))
        configParser_SetConfigString(key, value);
    g_lamps.clear();
    g_labels.clear();
    g_states.clear();
    g_typed.clear();
    g_inCall = g_doNotDisturb = g_forwards = false;
}

void KeyTest::Set(const std::string& key, const std::string& value)
{
    // emplace keeps an existing entry, so when a test sets the same key twice, the value from
    // before the test is still the one restored.
    g_settings.emplace(key, configParser_GetConfigString(key));
    configParser_SetConfigString(key, value);
}

void KeyTest::WriteKeys(const std::string& file, const std::vector<std::string>& keys)
{
    std::string text = "<?xml version=\"1.0\"?><dsskey>";
    for (const std::string& key : keys) {
        // The added bars make sure that all five fields can be read: "15|0" becomes "15|0||||",
        // which gives 15, 0 and three empty strings.
        std::istringstream fields(key + "||||");
        std::string type, line, value, label, extension;
        for (std::string* field : {&type, &line, &value, &label, &extension})
            std::getline(fields, *field, '|');
        // Nothing is escaped, so fields must not contain quotes, ampersands or angle brackets.
        text += "<item type=\"" + type + "\"><itemdata value=\"" + value + "\" line=\"" + line + "\" label=\"" + label +
                "\" extension=\"" + extension + "\"/></item>";
    }
    WriteText("/config/data/" + file, text + "</dsskey>");
}

void KeyTest::LoadKeys(const std::vector<std::string>& own)
{
    WriteKeys("linekey.xml", own);
    keys.InitModuleKeys();
}

std::vector<std::string> KeyTest::ReadKeys(const std::string& file)
{
    std::vector<std::string> keys;
    pugi::xml_document document;
    document.load_file(("/config/data/" + file).c_str());
    for (const pugi::xml_node item : document.child("dsskey").children()) {
        std::string key = item.attribute("type").value();
        for (const char* field : {"line", "value", "label", "extension"})
            key += std::string("|") + item.child("itemdata").attribute(field).value();
        // Drops the empty fields at the end, so "15|0|||" is returned as "15|0", the short form
        // that WriteKeys takes.
        keys.push_back(key.substr(0, key.find_last_not_of('|') + 1));
    }
    return keys;
}
