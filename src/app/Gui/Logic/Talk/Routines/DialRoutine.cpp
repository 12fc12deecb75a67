/*
 * Runs the dial screen from its creation to the call: it keeps the entered number, the timers, the
 * shared line and the tones. Changes of the number go through SetDialedNumber, which restarts the
 * timers for dialling and closing and adjusts the dial tone. When a timer expires, OnTimer leads
 * to its handler, which may place a call through CallOut. The number, the bound account and
 * m_waitsForUser are shared state: handlers test them again on expiry, since they may have changed
 * after the timer was started.
 */
#include "DialRoutine.h"
#include "Account.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "EventTable.h"
#include "KeyGuard.h"
#include "Manager/DialRuleController.h"
#include "PressGuard.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "prefs.h"
#include "sharedline.h"
#include "trace.h"

void CDialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    // Comes first, because the hot line and the message tone below are meant only for an empty
    // number.
    SetInitialText(data);
    voice_SwitchEHSStatus();
    CheckBLA();
    SetHotLine();
    SetAuthCallTimer();
    SetMSGTone(TONE_ANY);
    Core().StopAutoRedial();
    SetPickupDialAfterCreate();
}

void CDialRoutine::SetInitialText(const RoutineData& data)
{
    if (const auto* text = std::get_if<std::string>(&data))
        m_strDialedNumber = *text;
}

void CDialRoutine::SetPickupDialAfterCreate()
{
    const CDssKey* key = Core().Keys().GetDsskeyBySession(m_pSession, false);
    // Either source is enough: a pickup key bound to the session, or a call already marked as
    // pickup by whoever opened it.
    m_bDirectedPickup = (key && key->GetDsskeyType() == DSSKEY_PICKUP) || m_pCallInfo->m_eCallOutType == CALLOUT_PICKUP;
    if (m_bDirectedPickup)
        app_log(MODULE_TALK, 6, " Directed Pickup Call \n");
}

void CDialRoutine::BeforeRoutineDestroy()
{
    CancelMSGTone();
    StopDialTone();
}

void CDialRoutine::OnFocusEvent(bool focused)
{
    if (focused) {
        // Comes before the dial tone, which depends on whether the bound account is usable.
        SwitchToWorkingLine();                  // the line may have failed before, or while another call was in front
        m_nFocusTimer.Start(1);
        SetAutoDialAndQuitTimer();
    } else {
        CancelAutoDial();
        CancelAutoQuit();
        StopDialTone();
    }
}

// Fills the same member again on each call and returns its address, so an earlier result changes
// along with it.
const DataDial* CDialRoutine::ShowAs(DIAL_TYPE type)
{
    m_dataDial.eDialType = type;
    m_dataDial.strNumber = m_strDialedNumber;
    m_dataDial.pCallInfo = m_pCallInfo;
    m_dataDial.canLineCall = Core().IsAccountEnableToCallout(GetBindAccount());
    m_dataDial.bTLSEncrypt = m_pCallInfo->IsTLSEncrypt();
    return &m_dataDial;
}

TalkScreenRecord CDialRoutine::GetDataToUI()
{
    // Joining a conference takes precedence over pickup mode on the screen, though both may be
    // set.
    if (m_pSession->InPreConf())
        return ShowAs(DIAL_TYPE_CONFERENCE);
    return ShowAs(m_bDirectedPickup ? DIAL_TYPE_DPICKUP : DIAL_TYPE_NORMAL);
}

// Timers

bool CDialRoutine::OnTimer(uintptr_t timerId)
{
    static const TimerRow<CDialRoutine> kTimers[] = {
        {&CDialRoutine::m_nAutoQuitTimer,     &CDialRoutine::OnAutoQuit},
        {&CDialRoutine::m_nDialNowDelayTimer, &CDialRoutine::OnDialNowDelay},
        {&CDialRoutine::m_nAutoDialTimer,     &CDialRoutine::OnAutoDial},
        {&CDialRoutine::m_nHotLineTimer,      &CDialRoutine::OnHotLine},
        {&CDialRoutine::m_nMsgToneTimer,      &CDialRoutine::OnMSGToneEnd, true},
        {&CDialRoutine::m_nFocusTimer,        &CDialRoutine::PlayDialTone},
        {&CDialRoutine::m_nAuthCallTimer,     &CDialRoutine::OnAuthCall},
        {&CDialRoutine::m_nShownTimer},
    };
    return callTimer(kTimers, this, timerId);
}

// On timeout, calls 112 or 911 if typed, since people in panic may not find the key to call. Else closes the screen.
// Does not call them sooner, as longer numbers may begin with them. Does not call other emergency numbers, as these may
// also be extensions, or the beginning of one.
void CDialRoutine::OnAutoQuit()
{
    // An empty number closes the session on either path, as CallOut returns false for it.
    if (keyGuard_MayBeColleague(m_strDialedNumber) || !CallOut(m_strDialedNumber, ""))
        m_pSession->Close();
}

// Does nothing without typed digits: the user may only be reading the list of recent calls.
void CDialRoutine::OnAutoDial()
{
    // The flag is tested first, so that ReadInput does not replace the stored number while the
    // routine waits for the user.
    if (!m_waitsForUser && ReadInput())
        CallTyped();
}

// Checked when the timer starts and again when it expires, as a digit or a second session may have
// come in between.
bool CDialRoutine::IsHotLineWanted() const
{
    return m_strDialedNumber.empty() && !configParser_GetConfigString("HotlineNumber").empty() &&
           Sessions().GetSessionListSize(true) == 1;
}

void CDialRoutine::SetHotLine()
{
    // The extra 1 keeps the interval above zero: a delay of 0 gives 1, and 4 gives 4001.
    if (IsHotLineWanted())
        m_nHotLineTimer.Start(configParser_GetConfigInt("HotlineDelay") * 1000 + 1);
}

void CDialRoutine::OnHotLine()
{
    if (IsHotLineWanted())
        CallOut(configParser_GetConfigString("HotlineNumber"), "");
}

void CDialRoutine::SetAuthCallTimer()
{
    // An account that is not activated yet calls its activation number by itself, without waiting
    // for input.
    if (GetBindAccount() && !GetBindAccount()->IsActivation())
        m_nAuthCallTimer.Start(1);
}

void CDialRoutine::WaitForUser()
{
    // Holds back OnAutoDial until SetDialedNumber clears the flag. The timer that closes the
    // screen is not stopped here.
    m_waitsForUser = true;
    m_nShownTimer.Start(kReactionTime);
    CancelHotLine();
    m_nAuthCallTimer.Cancel();
}

void CDialRoutine::OnAuthCall()
{
    if (GetBindAccount())
        CallOut(GetBindAccount()->GetAuthCallNumber(), "");
}

void CDialRoutine::OnMSGToneEnd()
{
    CancelMSGTone();
    PlayDialTone();
}

void CDialRoutine::SetAutoDialAndQuitTimer()
{
    SetAutoDial(false);
    SetAutoQuit();
}

// Without dialNow, a pause between digits is allowed for: an InterDigitTime of 5 gives 5001. With
// it, the wait is shorter: a DialNowDelay of 2 gives 1501, and the special setting reduces it to
// 1.
void CDialRoutine::SetAutoDial(bool dialNow)
{
    if (!dialNow)
        m_nAutoDialTimer.Start(configParser_GetConfigInt("InterDigitTime") * 1000 + 1);
    else if (configParser_GetConfigInt("IsWexel") != 0)
        m_nAutoDialTimer.Start(1);
    else
        m_nAutoDialTimer.Start(configParser_GetConfigInt("DialNowDelay") * 1000 - 499);
}

bool CDialRoutine::DialNow()
{
    if (!Core().DialRules().IsDialNowNumber(m_strDialedNumber, m_pCallInfo->GetAccountID()))
        return false;
    // A number that begins an emergency call gets the long pause even if a rule matches, so that
    // the user can finish it.
    SetAutoDial(!BeginsEmergencyCall(m_strDialedNumber));
    return true;
}

// The number

void CDialRoutine::SetDialedNumber(const std::string& number)
{
    // Stored before the timers and the tone are set, since PlayDialTone decides by the new number.
    // Any new number also ends the waiting begun by WaitForUser.
    m_strDialedNumber = number;
    m_waitsForUser = false;
    m_nShownTimer.Cancel();
    SetAutoDialAndQuitTimer();
    PlayDialTone();
}

bool CDialRoutine::OnTextChange(const std::string& text)
{
    // A repeated report of the same text must not restart the timers, or the call would be put
    // off.
    if (text == m_strDialedNumber)
        return false;
    CancelHotLine();
    SetDialedNumber(text);
    DialNowDelay();
    return false;
}

// The shared line. Emergency calls do not need it, so a refusal only matters once another number is called.

void CDialRoutine::CheckBLA()
{
    // The free index has to be known before the line is seized below. Other line types skip the
    // search but still go through the seizure.
    if (m_pCallInfo->GetBLAType() == BLA_APPEARANCES && m_pCallInfo->m_bCheckBLA) {
        m_pCallInfo->m_iBLAIndex = bsSCA_GetFirstFreeIndex(m_pCallInfo->GetAccountID());
        app_log(MODULE_TALK, 6, "CheckBLA first free index (%d)\n", m_pCallInfo->m_iBLAIndex);
    }
    bsSCA_SeizeLine(m_pCallInfo, true);
}

bool CDialRoutine::OnSIPMsg(msgObject& msg)
{
    if (msg.id != PHONE_MSG_BLA_SEIZE_LINE || !m_pCallInfo->m_bBLASeized)
        return false;
    // A granted line need not be seized again for the call. A refusal shows no error yet;
    // UseNumber does so when a number is called.
    if (msg.lParam)
        m_bSeizeBeforeCall = false;
    else
        m_lineRefused = true;
    return true;
}

// Tones

// Before the first digit, and after the number for an outside line, which has a dial tone of its own.
bool CDialRoutine::IsNeedToPlayDialTone() const
{
    return m_strDialedNumber.empty() || m_strDialedNumber == configParser_GetConfigString("ReDialtoneNumber");
}

void CDialRoutine::PlayDialTone()
{
    // The message tone must not be cut off. OnMSGToneEnd calls this method again once the timer no
    // longer runs.
    if (m_nMsgToneTimer.IsRunning())
        return;
    if (IsNeedToPlayDialTone())
        StartDialTone();
    else
        StopDialTone();
}

void CDialRoutine::StartDialTone()
{
    const CAccount* account = GetBindAccount();
    // No account, an unusable one and a direct IP account all count as not registered, and get the
    // other tone if the setting allows it.
    const bool registered = account && account->IsAccountUsable() && !account->IsDirectIPAccount();
    const bool other = !registered && configParser_GetConfigInt("EnablePartitionTone") != 0;
    voice_StopRing();
    voice_PlayTone(other ? TONE_DIAL_PARTITION : TONE_DIAL, 0, CHANNEL_AUTO, 1);
}

// Stops both tones, because the account may have changed since one of them was started.
void CDialRoutine::StopDialTone()
{
    voice_StopTone(TONE_DIAL);
    voice_StopTone(TONE_DIAL_PARTITION);
}

static TONE_TYPE ToneOfUnread(const CAccount* account)
{
    // Voice mail goes before text messages if both are unread.
    if (account && account->GetUnReadVoiceMailCount() != 0)
        return TONE_VOICEMAIL;
    return account && Setting_GetAccountUnRead(account->GetAccountId()) > 0 ? TONE_MESSAGE : TONE_ANY;
}

void CDialRoutine::SetMSGTone(TONE_TYPE tone)
{
    // TONE_ANY asks for a choice by unread messages, but only before the first digit. If it is
    // still TONE_ANY afterwards, nothing is played.
    if (tone == TONE_ANY && m_strDialedNumber.empty())
        tone = ToneOfUnread(GetBindAccount());
    if (tone == TONE_ANY)
        return;
    m_nMsgToneTimer.Start(300);
    voice_PlayTone(tone, 0, CHANNEL_AUTO, 1);
}

void CDialRoutine::CancelMSGTone()
{
    // The tone is stopped only if its timer was cancelled here, so a second call has no effect.
    if (m_nMsgToneTimer.Cancel())
        voice_StopTone(TONE_ANY);
}
