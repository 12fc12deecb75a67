// Keys of a call-centre agent and of guests, and the messages that change their lamps.
#include <optional>
#include "BaseUI.h"
#include "CallCenter.h"
#include "CallInfo.h"
#include "DssKeyKinds.h"
#include "DssKeyManager.h"
#include "FindRow.h"
#include "KeySets/KeyMessages.h"
#include "callcore.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "threadTimer.h"

// The agent

static bool ShouldBecomeAvailable()             // false: the server does so itself, or the setting is off
{
    return configParser_GetConfigInt("EnableACDAutoAvailable") && !configParser_GetConfigInt("EnableACDBroadsoft");
}

// Messages, redraws and the countdown meet in ProcessACDStatus and m_eStatus. The countdown
// belongs to the key object, so with several such keys each runs its own.
class CDssKeyACD : public CDssKey {
public:
    // Shows the status. Unavailable agents become available again after a configured time.
    void ProcessACDStatus(ACD_STATUS status)
    {
        static constexpr struct { ACD_STATUS id; KEY_LIGHT light; } kLights[] = {
            {ACD_STATUS_LOGGED_OUT,  KEY_LIGHT_OFF},          {ACD_STATUS_AVAILABLE, KEY_LIGHT_GREEN},
            {ACD_STATUS_UNAVAILABLE, KEY_LIGHT_GREEN_FLASH2}, {ACD_STATUS_WRAP_UP,   KEY_LIGHT_RED},
        };
        const auto* row = FindRow(kLights, status);
        // A status that is not in the table changes nothing: lamp, stored status and countdown
        // stay as they are.
        if (!row)
            return;
        SetLight(row->light, kFeatureLevel);
        // The new status is stored before StartAutoAvailable reads it. Only a change restarts the
        // countdown; otherwise each redraw or repeated message would put it off again.
        if (std::exchange(m_eStatus, status) != status)
            StartAutoAvailable();
    }

    void StartAutoAvailable()                   // restarts the countdown
    {
        // Cancelling comes first, so a call in another status, or with the setting off, simply
        // ends a running countdown.
        m_autoAvailable.Cancel();
        // The setting is in seconds and the timer takes milliseconds: 5 gives 5001. The extra 1
        // keeps the interval above zero when the setting is 0.
        if (m_eStatus == ACD_STATUS_UNAVAILABLE && ShouldBecomeAvailable())
            m_autoAvailable.Start(configParser_GetConfigInt("ACDAutoAvailableTime") * 1000 + 1);
    }

    bool OnTimer(uintptr_t timer) override
    {
        if (!m_autoAvailable.Is(timer))
            return false;
        // The timer repeats until it is cancelled; without this the request would go out again
        // after each interval.
        m_autoAvailable.Cancel();
        // The settings may have changed during the countdown, so they are checked again. Lamp and
        // m_eStatus are not touched here; they follow when a status is next processed.
        if (ShouldBecomeAvailable())
            ACD_ReqChangeACDStatus(ACD_ACTION_READY);
        return true;
    }

    DssKeyLogicData GetDataForUI() override     // sets the lamp as well
    {
        // Asking for the status here catches a change that no message announced, and may thereby
        // start or stop the countdown.
        ProcessACDStatus(ACD_GetAcdStatus());
        DssKeyLogicData shown = CDssKey::GetDataForUI();
        shown.iLineIndex = ACD_GetAccountId();
        return shown;
    }

    bool OnKeyPress() override
    {
        enum { ACD_SIP = 1, ACD_BROADSOFT = 2 };
        if (!CallCenter_IsACDOn())
            return false;
        // Any status but logged out leads to the page for choosing a status. Logged out, the type
        // decides between a direct login request and the login page; with another type nothing
        // opens, yet the press counts as handled.
        if (ACD_GetAcdStatus() != ACD_STATUS_LOGGED_OUT)
            BaseUI_CreateSubPage("acd_status_select", 0);
        else if (Get_ACDType() == ACD_BROADSOFT)
            ACD_ReqLogin();
        else if (Get_ACDType() == ACD_SIP)
            BaseUI_CreateSubPage("hoteling_login", CALL_CENTER_AGENT);
        return true;
    }

private:
    ACD_STATUS m_eStatus = ACD_STATUS_LOGGED_OUT;
    IntervalTimer m_autoAvailable;
};

// Guests

class CDssKeyHoteling : public CDssKey {
public:
    void ProcessHotelingStatus(bool loggedIn)
    {
        SetLight(loggedIn ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, kFeatureLevel);
    }

    DssKeyLogicData GetDataForUI() override     // sets the lamp as well
    {
        ProcessHotelingStatus(CallCenter_GetHotelingStatus() == 1);
        return CDssKey::GetDataForUI();
    }

    bool OnKeyPress() override
    {
        if (!CallCenter_IsHotelingOn() || !configParser_GetConfigInt("BSFTActive"))
            return false;
        // The press works as a switch: a guest who is logged in (status 1) is logged out, and any
        // other status opens the login page.
        if (CallCenter_GetHotelingStatus() == 1)
            return CallCenter_Logout();
        return BaseUI_CreateSubPage("hoteling_login", CALL_CENTER_GUEST);
    }
};

// Requests to the server about a call

// Id of the call that a press applies to, -1 without a call. No value while a call rings, or for a conference.
static std::optional<int> FindCall()
{
    // There is no value either when BSFTActive is off, so one check of the result stops all three
    // keys below.
    if (talkLogic_IsSessionPlayingRing() || !configParser_GetConfigInt("BSFTActive"))
        return std::nullopt;
    if (!talkLogic_SessionExist(false))
        return -1;
    // A session without a focused call must not be reported as -1, since that would let a key act
    // as if the phone were idle.
    const CCallInfo* info = talkLogic_GetFocusedCall();
    return info ? std::optional(info->m_iCallID) : std::nullopt;
}

// The page data holds the address of the parameter, which lives only until this function returns.
static bool OpenPage(const char* name, int callId) { return BaseUI_CreateSubPage(SubMenuData{name, 0, &callId}); }

class CDsskeyACDTrace : public CDssKey {
public:
    bool OnKeyPress() override
    {
        const std::optional<int> call = FindCall();
        // The test is for a value, not for a number other than zero: -1 passes, so a trace can
        // also be requested when no call exists.
        return call && CallCenter_IsTraceOn() && CallCenter_OriginatedTrace(*call);
    }
};

class CDsskeyDispositionCode : public CDssKey {
public:
    bool OnKeyPress() override
    {
        const std::optional<int> call = FindCall();
        if (!call || !CallCenter_IsDispCodeOn())
            return false;
        // A code stored in the key is sent at once; without one the user chooses on the page. Both
        // accept -1, that is, no current call.
        return GetValue().empty() ? OpenPage("disposition_code", *call) : CallCenter_SendDispCode(GetValue(), *call);
    }
};

class CDsskeyEmergencyEscalation : public CDssKey {
public:
    bool OnKeyPress() override
    {
        const std::optional<int> call = FindCall();
        // Unlike the two keys above, this one refuses -1: escalation needs an existing call.
        if (!call || *call == -1 || !CallCenter_IsEmergencyEscalationOn())
            return false;
        return GetValue().empty() ? OpenPage("emergency_escalation", *call)
                                  : CallCenter_EmergencyEscalation(GetValue(), *call);
    }
};

DssKeyKinds callCenterKeyKinds()
{
    return {
        {DSSKEY_ACD,       "ACD",       newDssKey<CDssKeyACD>},
        {DSSKEY_HOTELING,  "Hoteling",  newDssKey<CDssKeyHoteling>},
        {DSSKEY_TRACE,     "Trace",     newDssKey<CDsskeyACDTrace>},
        {DSSKEY_DISPCODE,  "DispCode",  newDssKey<CDsskeyDispositionCode>},
        {DSSKEY_EMERGENCY, "Emergency", newDssKey<CDsskeyEmergencyEscalation>},
    };
}

// Messages

static void FlashACDStatus(int keyIndex, ACD_STATUS status)     // flat number of the key, -1: all
{
    for (CDssKeyACD* key : GetDsskeyManagerInstance()->GetKeys<CDssKeyACD>())
        if (keyIndex == -1 || keyIndex == key->GetKeyInfo().GetAbsoluteIndex())
            key->ProcessACDStatus(status);
}

static int OnACDMessage(msgObject& msg)
{
    const int number = static_cast<int>(msg.wParam);
    const auto status = static_cast<ACD_STATUS>(msg.lParam);
    // The two messages use wParam differently: here it is the flat number of a key or -1, below an
    // account id. Passing the latter on as a key number would change the wrong lamp, hence the -1
    // there.
    if (msg.id == PHONE_MSG_ACD_STATUS_UPDATE) {
        FlashACDStatus(number, status);
        return 0;
    }
    FlashACDStatus(-1, status);
    GetDsskeyManagerInstance()->UpdateLinekeyLable(number);     // in this message an account id
    return 0;
}

static void FlashHotelingStatus(bool loggedIn)
{
    for (CDssKeyHoteling* key : GetDsskeyManagerInstance()->GetKeys<CDssKeyHoteling>())
        key->ProcessHotelingStatus(loggedIn);
}

static int OnHotelingMessage(msgObject& msg)
{
    // Only 1 counts as logged in, as in CDssKeyHoteling; any other value turns the lamps off.
    FlashHotelingStatus(msg.lParam == 1);
    GetDsskeyManagerInstance()->UpdateLinekey(static_cast<int>(msg.wParam));
    return 0;
}

void SetAutoACDAvailTimer()
{
    // Keys whose agent is unavailable count from the beginning again with the current settings;
    // the others just have their timer cancelled.
    for (CDssKeyACD* key : GetDsskeyManagerInstance()->GetKeys<CDssKeyACD>())
        key->StartAutoAvailable();
}

void RegisterAcdMSGHandler()
{
    // Static, so that the table is built by the first call only and lives until the program ends
    // rather than until this function returns.
    static const CMessageHandlers messages{
        {PHONE_MSG_ACD_STATUS_UPDATE, PHONE_MSG_ACD_STATUS_UPDATE, OnACDMessage},
        {ACD_STATUS_CHANGED,          ACD_STATUS_CHANGED,          OnACDMessage},
        {HOTELING_STATUS_CHANGED,     HOTELING_STATUS_CHANGED,     OnHotelingMessage},
    };
}
