#include "KeyPanel.h"
#include <algorithm>
#include <set>
#include "InputHook.h"
#include "MainWnd.h"
#include "Pages/PageHelp.h"
#include "UIKernel.h"
#include "configParser.h"
#include "keypanel.h"
#include "lamps.h"
#include "messages.h"
#include "standin.h"

constexpr int kModulePage = 20, kModulePages = 2;               // keys on a page of an expansion module
constexpr int kSteady = 3;                      // lamp states up to here do not flash

CKeyPanel* CKeyPanel::GetInstance()
{
    static auto* const panel = new CKeyPanel;
    return panel;
}

void CKeyPanel::Open()
{
    CLineKeyPanel* keys = GetMainWndInstance()->LineKeys();
    if (!m_isOpen)
        QObject::connect(keys, &CLineKeyPanel::LongPressed, keys, [this](int place) { OnLongPress(place); });
    m_isOpen = true;
    keys->Open();
    ReadKeys(DMT_LINEKEY_MODULE, -1, DSSKEYINFO::kPhoneKeys);
    ReadModules();
    ShowLineKeys();
}

void CKeyPanel::ReadModules()
{
    m_modulePages.clear();
    m_moduleLamps.clear();                      // a module that was reset is dark
    for (int module = 0; module < dsskey_GetEXPNum(); ++module) {
        ReadKeys(dsskey_GetEXPType(), module, DSSKEYINFO::kModuleKeys);
        for (int key = 0; key < DSSKEYINFO::kModuleKeys; ++key)
            ShowModuleKey(module, key);
        ShowModulePage(module, 0);
    }
}

static bool IsUnusableLine(const DssKeyLogicData& record)
{
    const int state = record.iStatus;
    return record.eDKType == DSSKEY_LINE && (state == LINE_KEY_NO_ACCOUNT || state == LINE_KEY_FAILED ||
                                             state == LINE_KEY_REGISTERING || state == LINE_KEY_DISABLED);
}

// Shown after the label of a line that forwards or rejects its calls
static const char* LineStateSymbol(const DssKeyLogicData& record)
{
    const bool isLine = record.eDKType == DSSKEY_LINE;
    return isLine && record.iStatus == LINE_KEY_FORWARDING ? " \u2192"         // an arrow
           : isLine && record.iStatus == LINE_KEY_DND      ? " \u2298"         // a circle, struck through
                                                           : "";
}

// Shown before the label of an intercom key, since the lamp may show only the key's own calls: the party rings (a note)
// or is busy (a dot)
static const char* PartyStateSymbol(const DssKeyLogicData& record)
{
    constexpr int kRinging = 1, kBusy = 2;
    const int state = record.eDKType == DSSKEY_INTERCOM ? record.iStatus : 0;
    return state == kRinging ? "\u266A " : state == kBusy ? "\u25CF " : "";
}

void CKeyPanel::StoreFace(const KeyPlace& key, const DssKeyLogicData& record)
{
    m_faces[key].label = toQString(PartyStateSymbol(record) + KeyLabel(record) + LineStateSymbol(record));
    m_faces[key].quiet = IsUnusableLine(record);
    m_faces[key].press = record.strPress;
}

void CKeyPanel::ReadKeys(DSSKEY_MODULE_TYPE module, int expIndex, int count)
{
    for (int key = 0; key < count; ++key) {
        DssKeyLogicData record;
        const bool found = dsskey_GetDataForUI(module, key, record, expIndex);
        StoreFace({expIndex, key}, found ? record : DssKeyLogicData());
    }
}

void CKeyPanel::SetKey(const DssKeyLogicData& record)
{
    const DSSKEYINFO key = record.dsskeyInfo;
    StoreFace({key.ExpIndex(), key.KeyIndex()}, record);
    if (key.ExpIndex() < 0)
        return ShowLineKeys();
    ShowModuleKey(key.ExpIndex(), key.KeyIndex());
    ShowModuleLamps(key.ExpIndex());
}

// A key may be locked to its place: then it is shown there on every page.
static int KeyDisplayedAt(int index)
{
    const int locked = dsskey_QueryLockDssKey(index, nullptr);
    return locked >= 0 ? locked : index;
}

void CKeyPanel::SetLamp(int expIndex, int keyIndex, int state)
{
    int& lamp = m_faces[{expIndex, keyIndex}].lamp;
    if (lamp == state)
        return;
    lamp = state;
    standin_record("keylamp %d %d %d", expIndex, keyIndex, state);
    if (expIndex < 0) {
        const bool showsItself = state > kSteady && KeyDisplayedAt(keyIndex) == keyIndex;
        const int page = showsItself ? dsskey_QueryIsFloatDssKey(keyIndex, nullptr) : -1;
        m_page = page > 0 ? page - 1 : m_page;  // turns to the page of a floating key that flashes
        return ShowLineKeys();
    }
    ShowModuleLamps(expIndex);
}

void CKeyPanel::SetTips(bool on)
{
    m_hasTips = on;
    ShowLineKeys();
    for (int module = 0; module < dsskey_GetEXPNum(); ++module)
        ShowModuleLamps(module);
}

int CKeyPanel::PageTipLamp(int expIndex, const std::function<bool(int)>& matches) const
{
    for (const auto& [key, face] : m_faces)
        if (m_hasTips && key.first == expIndex && face.lamp > kSteady && matches(key.second))
            return face.lamp;
    return 0;
}

// ---- The line keys

int CKeyPanel::KeyAt(int place) const
{
    const int perPage = dsskey_GetPerPageCount();
    return place < perPage ? KeyDisplayedAt(m_page * perPage + place) : -1;
}

void CKeyPanel::ShowLineKeys()
{
    if (!m_isOpen)
        return;
    m_page = std::min(m_page, CountPages() - 1);                // keys may have been removed
    const bool isLong = configParser_GetConfigInt("DsskeyLength") == 1;
    std::set<int> shown;
    std::string labels = std::to_string(m_page + 1) + " ";
    for (int place = 0; place < CLineKeyPanel::kPlaces; ++place) {
        const int key = KeyAt(place);
        shown.insert(key);
        LineKeyFace face = m_faces[{-1, key}];
        face.keyIndex = key;
        face.isLong = isLong;
        if (key < 0) {
            face.label = "More";
            face.lamp = PageTipLamp(-1, [&](int other) { return shown.count(KeyDisplayedAt(other)) == 0; });
        }
        GetMainWndInstance()->LineKeys()->SetFace(place, face);
        labels += (place ? "|" : "") + face.label.toStdString();
    }
    if (std::exchange(m_recorded, labels) != labels)
        standin_record("linekeys %s", labels.c_str());
}

int CKeyPanel::CountPages()
{
    return std::max(0, dsskey_GetMaxVaildDsskeyIndex()) / std::max(1, dsskey_GetPerPageCount()) + 1;
}

void CKeyPanel::TurnPage()
{
    m_page = (m_page + 1) % CountPages();
    ShowLineKeys();
}

void CKeyPanel::OnLongPress(int place)
{
    if (const int key = KeyAt(place); key >= 0)
        dsskey_OnDssKeyLongClick(DSSKEYINFO(DMT_LINEKEY_MODULE, key, -1));
}

// ---- The expansion modules, which draw the labels of all pages themselves. The keys below the labels turn the pages.

DSSKEYINFO CKeyPanel::ModuleKeyAt(DSSKEYINFO place)
{
    const int module = place.ExpIndex(), key = m_modulePages[module] * kModulePage + place.KeyIndex();
    return place.KeyIndex() < kModulePage ? DSSKEYINFO(place.ModuleType(), key, module) : DSSKEYINFO();
}

void CKeyPanel::HandleModuleKey(DSSKEYINFO place, bool pressed)
{
    const int page = place.KeyIndex() - kModulePage;
    if (page >= 0) {
        if (pressed && page < kModulePages)
            ShowModulePage(place.ExpIndex(), page);
        return;
    }
    DSSKEYINFO& key = m_heldKeys[place];        // the module may show another page at the release
    if (pressed)
        key = ModuleKeyAt(place);
    if (pressed)
        dsskey_OnEXPKeyPress(key);
    else
        dsskey_OnEXPKeyRelease(key);
}

void CKeyPanel::ShowModulePage(int expIndex, int page)
{
    m_modulePages[expIndex] = page;
    const int32_t data[] = {expIndex, page, 9, page == 0 ? 15 : 16};           // row and number of the page's icon
    msgPostMsgToThreadEx(msgGetThreadByName("exp_draw_thead"), MSG_EXP_CTRL, EXT_SCREEN_SWITCH, 0, sizeof data, data);
    ShowModuleLamps(expIndex);
}

int CKeyPanel::ModuleLamp(int expIndex, int place)
{
    const int page = m_modulePages.at(expIndex), turnsTo = place - kModulePage;
    if (turnsTo >= 0)
        return turnsTo == page ? 0 : PageTipLamp(expIndex, [=](int key) { return key / kModulePage == turnsTo; });
    return m_faces[{expIndex, page * kModulePage + place}].lamp;
}

void CKeyPanel::ShowModuleLamps(int expIndex)
{
    if (m_modulePages.count(expIndex) == 0)
        return;                                 // not in use yet
    for (int place = 0; place < kModulePage + kModulePages; ++place) {
        const int state = ModuleLamp(expIndex, place), key = m_modulePages[expIndex] * kModulePage + place;
        LineKeyFace face;
        if (place < kModulePage) {
            face = m_faces[{expIndex, key}];
            face.keyIndex = key;
        }
        inputHook_GuardOf(DSSKEYINFO(dsskey_GetEXPType(), place, expIndex)).SetAction(face.PressAction());
        if (std::exchange(m_moduleLamps[{expIndex, place}], state) != state)
            ledlamp::ledlamp_EXPLedContrl(expIndex, place / 2 << 8 | place % 2, ledlamp::LIGHT_Type(state));
    }
}

void CKeyPanel::ShowModuleKey(int expIndex, int keyIndex)
{
    const int page = keyIndex / kModulePage, cell = keyIndex % kModulePage;
    const std::string head = {char(expIndex), 0, char(page << 6 | cell << 1), 0};
    const std::string data = head + m_faces[{expIndex, keyIndex}].label.toStdString() + '\0';
    msgPostMsgToThreadEx(msgGetThreadByName("exp_draw_thead"), MSG_EXP_CTRL, EXT_LCD_DISPLAY, int(data.size()),
                         int(data.size()), data.data());
}
