/*
 * Keeps the type and number of the attached expansion modules and tells the rest of the phone when
 * they change. InitEXP opens the port, starts the drawing thread, counts the modules and starts
 * the key scan thread; later changes come in through OnExpInsert and OnExpRemove. A new count goes
 * through UseModules, which hands it to the key manager before it is announced to other threads.
 * MapEXPKeyCode turns a module's key codes into key numbers, and the two key handlers pass a press
 * or release to the key set of its module.
 */
#include "EXPHelper.h"
#include <algorithm>
#include "BackLightManager.h"
#include "DssKeyManager.h"
#include "Expansion/EXPDrawThread.h"
#include "KeypanelUI.h"
#include "TestMode.h"
#include "audiopath.h"
#include "messages.h"
#include "prefs.h"
#include "trace.h"

constexpr int kSettleTime = 1500;               // ms
constexpr int kMaxModules = 6;

// Atomic because the key scan thread and the drawing thread read it while the modules may be
// counted again elsewhere.
std::atomic<DSSKEY_MODULE_TYPE> CEXPHelper::m_eCurrentEXPType{DMT_NON};

CEXPHelper* GetEXPHelperInstance()
{
    static auto* const helper = new CEXPHelper;                 // its thread runs until the process ends
    return helper;
}

CDssKeyManager& CEXPHelper::Keys() const { return m_keys ? *m_keys : *GetDsskeyManagerInstance(); }

DSSKEY_MODULE_TYPE CEXPHelper::GetCurrentEXPType() { return m_eCurrentEXPType; }

void CEXPHelper::InitEXP()
{
    // An open port means that both threads have been started, so a second call must not start them
    // again.
    if (m_port.IsOpen())
        return;
    if (!m_port.Open()) {
        app_log(MODULE_KEYS, 4, "cannot open the expansion port\n");
        return;
    }
    // The drawing thread has to be launched before UseModules, since SetLevels looks it up by name
    // to post the contrast and backlight.
    m_drawing = new CEXPDrawThread(*this, m_port);
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(m_drawing);
    CountModules();
    for (int i = 0; i < m_iEXPModuleNum; ++i)
        StartModule(i);
    UseModules();
    // Comes last, as the scan loop ends at once if the port is not open, and its events rely on
    // the type and count set above.
    chCreateThread(EXPKeyScan, this);
}

int CEXPHelper::Translate(int driverKind)
{
    // The driver's kinds do not follow the order of the types: 5 is a KMX3, while 2 is the headset
    // adapter.
    switch (driverKind) {
        case 0:  return KMX1;
        case 1:  return KMX2;
        case 5:  return KMX3;
        case 2:  return kHeadsetAdapter;
        default: return DMT_NON;
    }
}

// Counts the modules from the phone outwards, up to the first of another type or a headset adapter.
void CEXPHelper::CountModules()
{
    // A failed query gives -1, so the loop does not run and the result is zero modules of type
    // DMT_NON.
    const int attached = std::min(m_port.Get(EXP_GET_COUNT), kMaxModules);
    int count = 0, first = DMT_NON;
    for (; count < attached; ++count) {
        const int type = GetEXPTypeFromDriver(count);
        // The phone's UI thread hears of the adapter only if its place differs from the one the
        // voice code knows, so a recount with the adapter in the same place posts nothing.
        if (type == kHeadsetAdapter && voice_GetEHSIndex() != count)
            msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_EHS_INSERTED, count, 0);
        // The first module sets the type for the others. KMX2, KMX2, KMX3 gives a count of 2, and
        // the KMX3 is left out.
        if (!DSSKEYINFO::IsEXPModule(static_cast<DSSKEY_MODULE_TYPE>(type)) || (count > 0 && type != first))
            break;
        first = type;
    }
    m_eCurrentEXPType = static_cast<DSSKEY_MODULE_TYPE>(first);
    m_iEXPModuleNum = count;
}

void CEXPHelper::StartModule(int module) const
{
    m_port.Send(EXP_RESET, module);
    if (!TestMode_IsTestRunning())
        m_port.ShowPage(module, 0);
}

void CEXPHelper::UseModules()
{
    app_log(MODULE_KEYS, 6, "%d expansion modules of type %d\n", GetEXPModuleNum(), GetCurrentEXPType());
    // The key manager gets the new type and count before the broadcast, so that it is told ahead
    // of the threads that react to it.
    Keys().SetEXPModules(m_eCurrentEXPType, m_iEXPModuleNum);
    SetLevels();
    msgPostMsgToThread(msgGetThreadByName("app_sipServer"), SIP_REQ_EXP_NUM, m_iEXPModuleNum, 0);
    msgBroadpostThreadMsg(BROAD_MSG_EXP_CHANGED, m_eCurrentEXPType, m_iEXPModuleNum);
}

// Attached and removed modules

void CEXPHelper::OnExpInsert(int module, DSSKEY_MODULE_TYPE type)
{
    if (!DSSKEYINFO::IsEXPModule(type) || module >= kMaxModules)
        return;
    // Type and count stay as they are here; only the levels and labels are sent again, without the
    // wait for the settle timer.
    if (IsKMX1OnLine(module)) {                 // a known module has been reset
        SetLevels();
        DrawModules();
        return;
    }
    if (m_iEXPModuleNum > 0 && type != m_eCurrentEXPType) {
        app_log(MODULE_KEYS, 4, "expansion module %d is of type %d, not %d\n", module, type, GetCurrentEXPType());
        return;
    }
    m_eCurrentEXPType = type;
    // The index is taken as the end of the chain: module 2 makes three modules. The count changes
    // at once, but resetting, announcing and drawing wait for OnTimer.
    m_iEXPModuleNum = module + 1;
    m_settleTimer.Start(kSettleTime);
}

void CEXPHelper::SetLevels() const
{
    const unsigned thread = msgGetThreadByName("exp_draw_thead");
    for (int32_t module = 0; module < m_iEXPModuleNum; ++module) {
        // Module and value must stay two 32-bit integers in this order, because the drawing thread
        // reads them as its Level record.
        const int32_t contrast[] = {module, Setting_GetCurrentContrastLevel() * 10};
        msgPostMsgToThreadEx(thread, MSG_EXP_CTRL, EXT_SET_CONTRAST, 0, sizeof contrast, contrast);
        int32_t backlight[] = {module, 0};
        // The call fills in the second element; if it has no value for the level, no backlight
        // message is sent.
        if (BackLightManager::GetInstance()->GetExpLightValueByLevel(backlight[1], Setting_GetCurrentBacklightLevel()))
            msgPostMsgToThreadEx(thread, MSG_EXP_CTRL, EXT_SET_BACKLIGHT, 0, sizeof backlight, backlight);
    }
}

bool CEXPHelper::OnTimer(uintptr_t timer)
{
    if (!m_settleTimer.Is(timer))
        return false;
    m_settleTimer.Cancel();
    // The modules are reset first and get their levels and labels afterwards, in the same order as
    // in InitEXP.
    for (int i = 0; i < m_iEXPModuleNum; ++i)
        StartModule(i);
    UseModules();
    DrawModules();
    return true;
}

void CEXPHelper::DrawModules() const
{
    if (!TestMode_IsTestRunning())
        dsskeyUI_RefreshEXP();
}

void CEXPHelper::OnExpRemove(int module)
{
    // Checked before the modules, because CountModules leaves the adapter out of the count and the
    // next test would end the method.
    if (module == voice_GetEHSIndex())
        msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_EHS_REMOVED, module, 0);
    if (!IsKMX1OnLine(module))
        return;
    // The device is asked again instead of taking one off the count. If the only module is gone,
    // this gives DMT_NON and 0, which UseModules announces too.
    CountModules();
    UseModules();
    DrawModules();                              // the modules behind it have moved up
}

// Keys

int CEXPHelper::MapEXPKeyCode(DSSKEY_MODULE_TYPE type, int module, int code)
{
    constexpr int kRows = 11;
    // The row is in the high byte and the column in the low byte. Code 0x301 is row 3, column 1
    // and becomes key 3 * 2 + 1 = 7; the last one, row 10, column 1, is key 21.
    const int row = code >> 8, column = code & 0xFF;
    // These codes are key numbers already. Read as row 0 with a column above 1 they would be
    // refused, so they skip that test and the conversion.
    const bool isSideKey = code == 48 || code == 49 || code == 63;
    if (!DSSKEYINFO::IsEXPModule(type) || (!isSideKey && (row >= kRows || column > 1)))
        return -1;
    return DSSKEYINFO(type, isSideKey ? code : row * 2 + column, module);
}

void CEXPHelper::On_EXPKeyPress(DSSKEYINFO key)
{
    // A press only starts the hold; the key's function runs on release, or its settings open after
    // a long press.
    if (CDssKeyModule* module = Keys().GetDssKeyModule(key.ModuleType(), key.ExpIndex()))
        module->HoldKey(key.KeyIndex());
}

void CEXPHelper::On_EXPKeyRelease(DSSKEYINFO key)
{
    if (CDssKeyModule* module = Keys().GetDssKeyModule(key.ModuleType(), key.ExpIndex()))
        module->ReleaseKey(key.KeyIndex());
}
