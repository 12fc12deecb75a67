#include "FeatureCode.h"
#include <algorithm>
#include <utility>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "lines.h"
#include "trace.h"

constexpr CALL_AV_TYPE kFeatureCode{};          // a call without media
constexpr int kNoReportMs = 70000;              // SIP tries a silent server for 32 s, and a line may have two

// The codes of one feature

static bool Store(const char* code, std::string& stored, bool& pending)
{
    if (!code || stored == code)
        return false;
    stored = code;
    return pending = true;
}

bool CCodeInfo::SetOnCode(const char* code) { return Store(code, m_onCode, m_sendOn); }
bool CCodeInfo::SetOffCode(const char* code) { return Store(code, m_offCode, m_sendOff); }

const std::string& CCodeInfo::GetSendOffCode() const
{
    return m_offCode.empty() ? m_formerOffCode : m_offCode;
}

void CCodeInfo::SetSendFlag(bool on)
{
    m_sendOn = m_sendOn || on;
    m_sendOff = true;
}

void CCodeInfo::OnSendOnCode()
{
    m_formerOffCode = m_offCode;
    m_sendOn = false;
    m_sendOff = true;
}

void CCodeInfo::OnSendOffCode()
{
    m_formerOffCode.clear();
    m_sendOff = false;
}

// Sending

CFeatureCode::CFeatureCode()
{
    for (const int sendType : {CODE_SEND_FORWARD, CODE_SEND_DND, CODE_SEND_ANONYMOUS, CODE_SEND_CALL_WAITING})
        AddInitSendType(sendType);
}

CFeatureCode* CFeatureCode::GetInstance()
{
    static auto* const instance = new CFeatureCode;
    return instance;
}

bool CFeatureCode::SendCodeToServer(int accountId, const std::string& code)
{
    const int id = accountId == -1 ? acc_GetDefaultAccountID() : accountId;
    if (code.empty() || id < 0 || id >= acc_AccountNum())
        return false;
    const CAccount* account = acc_GetAccountByAccountID(id);
    if (!account || !account->IsAccountUsable())
        return false;

    const int callId = GetRandNumber();
    const std::string target = FormatSIPNumber(code, account->GetServerName());
    app_log(MODULE_PHONEKIT, 6, "TalkLogic: Send Code:%s\n", code.c_str());
    if (!account->CallInvite(callId, kFeatureCode, 0, target))
        return false;
    CodeCall& call = m_calls.emplace_back();
    call.accountId = id;
    call.callId = callId;
    call.timer.Start(kNoReportMs);              // the SIP client may crash before it reports on the call
    return true;
}

bool CFeatureCode::SendOnCode(int accountId, CCodeInfo& codes) { return SendForwardOnCode(accountId, codes, ""); }

bool CFeatureCode::SendForwardOnCode(int accountId, CCodeInfo& codes, const std::string& target)
{
    if (!codes.NeedSendOn() || !SendCodeToServer(accountId, acc_PutCode(codes.GetOnCode(), target)))
        return false;
    codes.OnSendOnCode();
    return true;
}

bool CFeatureCode::SendOffCode(int accountId, CCodeInfo& codes)
{
    if (!codes.NeedSendOff() || !SendCodeToServer(accountId, codes.GetSendOffCode()))
        return false;
    codes.OnSendOffCode();
    return true;
}

CodeSendFlag* CFeatureCode::FindFlags(int sendType)
{
    for (CodeSendFlag& flags : m_sendFlags)
        if (flags.sendType == sendType)
            return &flags;
    return nullptr;
}

static bool IsLine(int accountId) { return accountId >= 0 && accountId < SIP_LINES; }

bool CFeatureCode::ShouldNotifyServer(int sendType, int accountId)
{
    CodeSendFlag* flags = FindFlags(sendType);
    if (!flags || !IsLine(accountId))
        return false;
    const int state = acc_GetState(accountId);
    const bool isUsable = state == LINE_REGISTERED || state == LINE_DEFAULT;
    if (std::exchange(flags->usable[accountId], isUsable) || !isUsable)
        return false;
    if (!IsSkipCodeSend(sendType, accountId))
        return true;
    static constexpr const char* kNames[] = {"", "FWD", "DND", "Anonymous", "CallWaiting"};
    app_log(MODULE_PHONEKIT, 6, "Skip %s code sending on init. LineId[%d]\n", kNames[sendType], accountId);
    return false;
}

void CFeatureCode::SetServerNotified(int sendType, int accountId, bool told)
{
    if (CodeSendFlag* flags = FindFlags(sendType)) {
        if (accountId == -1)
            flags->skipped.fill(!told);
        else if (IsLine(accountId))
            flags->skipped[accountId] = !told;
    }
}

bool CFeatureCode::IsSkipCodeSend(int sendType, int accountId)
{
    CodeSendFlag* flags = FindFlags(sendType);
    if (!flags)
        return false;
    auto& skipped = flags->skipped;
    if (accountId == -1) {
        const bool isNew = std::count(skipped.begin(), skipped.end(), false) > 0;
        skipped.fill(true);
        return isNew;
    }
    return IsLine(accountId) && !std::exchange(skipped[accountId], true);
}

// The calls

int CFeatureCode::GetRandNumber()
{
    int callId = GetRand();
    while (FindCall(callId))
        ++callId;
    return callId;
}

CFeatureCode::CodeCall* CFeatureCode::FindCall(int callId)
{
    for (CodeCall& call : m_calls)
        if (call.callId == callId)
            return &call;
    return nullptr;
}

// Hangs up soon after ringback, since some servers accept the code without ever answering.
int CFeatureCode::ProcessSIPMsg(msgObject& msg)
{
    CodeCall* call = FindCall(int(msg.wParam));
    if (!call)
        return 0;
    const int ms = msg.id == PHONE_MSG_CALL_RINGBACK ? 1500 : 10000;
    app_log(MODULE_PHONEKIT, 6, "Set Timer:%d, CallID:[%d]\n", ms, call->callId);
    call->timer.Start(ms);
    return 0;
}

int CFeatureCode::OnTimer(msgObject& msg)
{
    m_calls.remove_if([&](const CodeCall& call) {
        const CAccount* account = call.timer.Is(msg.wParam) ? acc_GetAccountByAccountID(call.accountId) : nullptr;
        if (account)
            account->CallHangUp(call.callId);
        return call.timer.Is(msg.wParam);
    });
    return 0;
}
