/*
 * Keeps label, lamp state and dead lines of the keys under the pair of module index and key index,
 * and draws them. Index -1 stands for the phone's own line keys, 0 and up for expansion modules.
 * Open reads the keys; SetKey and SetLamp then update one and redraw its side. Line keys are drawn
 * as a whole page through KeyAt, module keys one by one through a message to another thread.
 */
#include "KeyPanel.h"
#include <algorithm>
#include "LineKeyPanel.h"
#include "MainWnd.h"
#include "UIKernel.h"
#include "keypanel.h"
#include "lamps.h"
#include "messages.h"
#include "standin.h"

constexpr int kModulePage = 20;                 // keys on a page of an expansion module
constexpr int kModuleLamps = 22;                // its keys with a lamp
constexpr int kSteady = 3;                      // lamp states up to here do not flash

CKeyPanel* CKeyPanel::GetInstance()
{
    static auto* const panel = new CKeyPanel;
    return panel;
}

static void ShowModuleLamp(int expIndex, int keyIndex, int state)
{
    // The pair of keys goes into the upper byte and the side into the lowest bit: key 5 gives 2 <<
    // 8 | 1, which is 513.
    ledlamp::ledlamp_EXPLedContrl(expIndex, keyIndex / 2 << 8 | keyIndex % 2, ledlamp::LIGHT_Type(state));
}

void CKeyPanel::Open()
{
    CLineKeyPanel* keys = GetMainWndInstance()->LineKeys();
    // Connected only the first time; otherwise a long press would be reported once for each Open.
    if (!m_isOpen)
        QObject::connect(keys, &CLineKeyPanel::LongPressed, keys, [this](int place) { PressLong(place); });
    m_isOpen = true;
    keys->Open();
    ReadKeys(DMT_LINEKEY_MODULE, -1, DSSKEYINFO::kPhoneKeys);
    ReadModules();
    ShowLineKeys();
}

void CKeyPanel::ReadModules()
{
    for (int module = 0; module < dsskey_GetEXPNum(); ++module) {
        ReadKeys(dsskey_GetEXPType(), module, DSSKEYINFO::kModuleKeys);
        for (int key = 0; key < DSSKEYINFO::kModuleKeys; ++key)
            ShowModuleKey(module, key);
        // Sent directly, because SetLamp would skip a state that is already stored.
        for (int key = 0; key < kModuleLamps; ++key)            // a module that was reset is dark
            if (const int state = m_lamps[{module, key}])
                ShowModuleLamp(module, key, state);
    }
}

static bool IsDeadLine(const DssKeyLogicData& record)
{
    const int state = record.iStatus;
    return record.eDKType == DSSKEY_LINE && (state == LINE_KEY_NO_ACCOUNT || state == LINE_KEY_FAILED ||
                                             state == LINE_KEY_REGISTERING || state == LINE_KEY_DISABLED);
}

// Behind the label of a line whose own rules keep calls away
static const char* MarkOf(const DssKeyLogicData& record)
{
    const bool isLine = record.eDKType == DSSKEY_LINE;
    return isLine && record.iStatus == LINE_KEY_FORWARDING ? " \u2192"         // an arrow
           : isLine && record.iStatus == LINE_KEY_DND      ? " \u2298"         // a circle, struck through
                                                           : "";
}

// Stores a record without drawing it. A line that has recovered must also be taken out of
// m_deadLines, or it would keep its look.
void CKeyPanel::Keep(const KeyPlace& key, const DssKeyLogicData& record)
{
    m_labels[key] = record.strLabel + MarkOf(record);
    if (IsDeadLine(record))
        m_deadLines.insert(key);
    else
        m_deadLines.erase(key);
}

void CKeyPanel::ReadKeys(DSSKEY_MODULE_TYPE module, int expIndex, int count)
{
    for (int key = 0; key < count; ++key) {
        DssKeyLogicData record;
        const bool found = dsskey_GetDataForUI(module, key, record, expIndex);
        // A key without data gets an empty record, which wipes an earlier label.
        Keep({expIndex, key}, found ? record : DssKeyLogicData());
    }
}

void CKeyPanel::SetKey(const DssKeyLogicData& record)
{
    const DSSKEYINFO key = record.dsskeyInfo;
    Keep({key.ExpIndex(), key.KeyIndex()}, record);
    if (key.ExpIndex() < 0)
        ShowLineKeys();
    else
        ShowModuleKey(key.ExpIndex(), key.KeyIndex());
}

void CKeyPanel::SetLamp(int expIndex, int keyIndex, int state)
{
    // A new entry starts at 0, so a first state of 0 counts as no change and is not drawn.
    int& lamp = m_lamps[{expIndex, keyIndex}];
    if (lamp == state)
        return;
    lamp = state;
    standin_record("keylamp %d %d %d", expIndex, keyIndex, state);
    if (expIndex < 0) {
        // Pages are counted from 1 here and from 0 in m_page: 3 turns to m_page 2. A result of 0
        // or less leaves the page alone.
        const int page = state > kSteady ? dsskey_QueryIsFloatDssKey(keyIndex, nullptr) : -1;
        m_page = page > 0 ? page - 1 : m_page;  // a floating key shows itself when it flashes
        return ShowLineKeys();
    }
    if (keyIndex < kModuleLamps)
        ShowModuleLamp(expIndex, keyIndex, state);
}

// ---- The line keys

// A key may be locked to its place: then it stands there on every page.
int CKeyPanel::KeyAt(int place) const
{
    const int perPage = dsskey_GetPerPageCount();
    // Places beyond the page hold no key; ShowLineKeys labels them "More" and PressLong ignores
    // them.
    if (place >= perPage)
        return -1;
    const int index = m_page * perPage + place;
    const int locked = dsskey_QueryLockDssKey(index, nullptr);
    return locked >= 0 ? locked : index;
}

void CKeyPanel::ShowLineKeys()
{
    if (!m_isOpen)
        return;
    for (int place = 0; place < CLineKeyPanel::kPlaces; ++place) {
        const int key = KeyAt(place);
        const auto label = m_labels.find({-1, key});
        const auto lamp = m_lamps.find({-1, key});
        LineKeyFace face{key, "", lamp == m_lamps.end() ? 0 : lamp->second, m_deadLines.count({-1, key}) > 0};
        if (key < 0)
            face.label = "More";
        else if (label != m_labels.end())
            face.label = toQString(label->second);
        GetMainWndInstance()->LineKeys()->SetFace(place, face);
    }
}

void CKeyPanel::TurnPage()
{
    // At least 1, as it is a divisor. With 10 keys a page and 20 as the highest index there are 20
    // / 10 + 1 = 3 pages, and the page after the last is the first.
    const int perPage = std::max(1, dsskey_GetPerPageCount());
    const int pages = std::max(0, dsskey_GetMaxVaildDsskeyIndex()) / perPage + 1;
    m_page = (m_page + 1) % pages;
    ShowLineKeys();
}

void CKeyPanel::PressLong(int place)
{
    if (const int key = KeyAt(place); key >= 0)
        dsskey_OnDssKeyLongClick(DSSKEYINFO(DMT_LINEKEY_MODULE, key, -1));
}

// ---- The expansion modules, which draw their labels themselves

void CKeyPanel::ShowModuleKey(int expIndex, int keyIndex)
{
    const int page = keyIndex / kModulePage, cell = keyIndex % kModulePage;
    // Built from single characters, so the zeros stay part of the string. The third holds the page
    // above bit 5 and the cell below it: key 47 is cell 7 on page 2, giving 2 << 6 | 7 << 1 = 142.
    // The highest cell, 19, gives 38 and stays clear of the page.
    const std::string head = {char(expIndex), 0, char(page << 6 | cell << 1), 0};
    // The closing zero is counted in the size: a label of two bytes makes 4 + 2 + 1 = 7.
    const std::string data = head + m_labels[{expIndex, keyIndex}] + '\0';
    msgPostMsgToThreadEx(msgGetThreadByName("exp_draw_thead"), MSG_EXP_CTRL, EXT_LCD_DISPLAY, int(data.size()),
                         int(data.size()), data.data());
}
