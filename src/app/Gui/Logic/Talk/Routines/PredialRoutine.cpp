#include "PredialRoutine.h"
#include <utility>
#include "AutoPCodePaser.h"
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "EventTable.h"
#include "Sessions/SingleSession.h"
#include "TalklogicManager.h"
#include "TestMode.h"
#include "audiopath.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "trace.h"

bool CPredialRoutine::IsTestModePrefix(const std::string& text) { return CommonAPI_IsTestModePrefix(text, 0); }

bool CPredialRoutine::IsCodePrefix(const std::string& text)
{
    return GetParserInstance()->MatchAutoProvisionPrefix(text) >= 0 || IsTestModePrefix(text);
}

void CPredialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* key = std::get_if<int>(&data)) {
        m_nFirstKey = *key;
        m_strDialedNumber = GetDigitKeyString(*key);
    }
    voice_SwitchEHSStatus();
    if (!IsCodePrefix(m_strDialedNumber))
        CheckBLA();
    SetAutoDialAndQuitTimer();
    m_nFirstKeyToneTimer.Start(1);
    Core().StopAutoRedial();
}

bool CPredialRoutine::OnTimer(uintptr_t timerId)
{
    static const TimerRow<CPredialRoutine> kTimers[] = {
        {&CPredialRoutine::m_nFirstKeyToneTimer, &CPredialRoutine::OnFirstKey},
        {&CPredialRoutine::m_testCodeTimer,      &CPredialRoutine::OnTestCode},
    };
    return callTimer(kTimers, this, timerId) || CDialRoutine::OnTimer(timerId);
}

void CPredialRoutine::OnFirstKey()
{
    voice_PlayDTMF(std::exchange(m_nFirstKey, kNoKey), false);
}

TalkScreenRecord CPredialRoutine::GetDataToUI()
{
    m_dataDial.iFirstKey = m_nFirstKey;
    return ShowAs(m_bDirectedPickup ? DIAL_TYPE_DPICKUP : DIAL_TYPE_PREDIAL);
}

// With the handset lifted, a typed number is dialled without "Send".
static bool ShouldAutoDial()
{
    return configParser_GetConfigInt("PredialAutodial") != 0 || (voice_GetHandsetStatus() && !voice_IsCallCenterMode());
}

void CPredialRoutine::SetAutoDialAndQuitTimer()
{
    if (DialNow()) {
        CancelAutoQuit();
    } else if (!m_waitsForUser && ShouldAutoDial() && !m_strDialedNumber.empty() && !IsCodePrefix(m_strDialedNumber)) {
        SetAutoDial(false);
        CancelAutoQuit();
    } else {
        SetAutoQuit();
        CancelAutoDial();
    }
}

bool CPredialRoutine::OnTextChange(const std::string& text)
{
    if (text == m_strDialedNumber)
        return false;
    m_strDialedNumber = text;
    m_waitsForUser = false;
    PlayDialTone();
    const int code = GetParserInstance()->MatchAutoProvisionPrefix(text);
    if (code == 0)
        return false;
    if (code > 0) {
        StartProvisioning();
        return true;
    }
    if (!text.empty() && text == configParser_GetConfigString("TestModeCode")) {
        m_testCodeTimer.Start(100);             // lets the tone of the last key play
        return true;
    }
    SetAutoDialAndQuitTimer();
    return false;
}

void CPredialRoutine::StartProvisioning()
{
    m_pSession->Close();
    EtlMsgHandler_NotifyApp(false, AUTOP_CODE_ENTERED, 0, 0);
}

void CPredialRoutine::OnTestCode()
{
    m_pSession->Close();
    app_log(MODULE_TALK, 6, "[CPredialRoutine] Enter TestMode!!\n");
    TestMode_TestBegin();
}

// A key that sends the number ("#" or "*") may also be the next character of a code.
bool CPredialRoutine::OnKeyPress(int key)
{
    PreOnPhoneKeyPress();
    return IsSendDigitKey(key) && HasInput() && !IsCodePrefix(m_strDialedNumber + GetDigitKeyString(key)) &&
           CallTyped();
}
