/*
 * Ties this phone's own calls to the appearances of a shared line and shows the states of those
 * appearances on the line keys. An incoming call gets its appearance index by comparing its number
 * with the reported ones; through that index GetSession leads from an appearance to the call.
 * Indices count from 1, so the state of appearance i is m_status[i - 1]. UpDateLightInfo shows the
 * whole line on one unbound key, or, once the phone has calls on the line, each call on its own
 * key.
 */
#include <climits>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyLine.h"
#include "DssKeyManager.h"
#include "DsskeyBindManager.h"
#include "FindRow.h"
#include "PhoneNumber.h"
#include "RoutineState.h"
#include "SCAStatusManager.h"
#include "SessionManager.h"
#include "keypanel.h"
#include "trace.h"

namespace {

struct Look {                                   // how the lamp shows a state
    BLF_STATUS_CODE id;
    int priority;                               // of several states, the lowest number is shown
    int light;                                  // KEY_LIGHT
};
// Higher compares with a strict less-than, so a state with this priority never replaces another
// one, and gives way to any that has a number.
constexpr int kNone = INT_MAX;
constexpr Look kLooks[] = {
    {CN_BLF_STATUS_SCA_IDLE,          kNone, KEY_LIGHT_OFF},
    {CN_BLF_STATUS_SCA_SEIZED,        1,     KEY_LIGHT_RED},
    {CN_BLF_STATUS_SCA_ALERTING,      2,     KEY_LIGHT_RED_FLASH3},
    {CN_BLF_STATUS_SCA_BRIDGE_ACTIVE, 3,     KEY_LIGHT_RED},
    {CN_BLF_STATUS_SCA_BRIDGE_HELD,   4,     KEY_LIGHT_ORANGE_FLASH1},
    {CN_BLF_STATUS_SCA_HELD_PRIVATE,  5,     KEY_LIGHT_RED_FLASH1},
    {CN_BLF_STATUS_SCA_HELD,          6,     KEY_LIGHT_RED_FLASH1},
    {CN_BLF_STATUS_SCA_ACTIVE,        7,     KEY_LIGHT_RED},
    {CN_BLF_STATUS_SCA_PROGRESSING,   8,     KEY_LIGHT_RED},
};

const Look& LookOf(BLF_STATUS_CODE status)
{
    // Static, because the function returns a reference to it.
    static constexpr Look kUnknown = {CN_BLF_STATUS_SCA_UNKNOWN, kNone, KEY_LIGHT_OFF};
    const Look* look = FindRow(kLooks, status);
    return look ? *look : kUnknown;
}

BLF_STATUS_CODE Higher(BLF_STATUS_CODE shown, BLF_STATUS_CODE other)
{
    // On a tie the state already shown stays. Of active (7) and held (6), held wins.
    return LookOf(other).priority < LookOf(shown).priority ? other : shown;
}

}

// This phone's own calls

CSingleSession* CSCAStatusManager::GetSession(int index) const
{
    return CSessionManager::GetInstance()->GetSessionByBLAIndex(m_accountId, index);
}

// Whether the appearance may belong to this call. While the call rings, only ringing appearances match: a colleague may
// be talking to the same number, since companies often show one number for all their people.
static bool IsFrom(const SCA_Info& info, const CCallInfo& call)
{
    std::string number, host;
    GetSipInfoFromURI(info.uri, number, host);
    // Relies on the order of the routine states: ROUTINE_TALKING and all that follow it count as
    // answered.
    const bool isAnswered = call.m_eRoutineState >= ROUTINE_TALKING;
    return (isAnswered || info.status == CN_BLF_STATUS_SCA_ALERTING) &&
           IsSameNumber(number, call.m_tRemoteInfo.m_strNumber);
}

// Tries the surest match first: the appearance the call already has, then one with the caller's
// number, then the index it had before, then a ringing appearance without a call here, and last a
// free index.
int CSCAStatusManager::GetIndexOfCaller(const CCallInfo& call)
{
    const SCA_Info *own = GetScaInfoByIndex(call.m_iBLAIndex), *ringing = nullptr;
    if (own && IsFrom(*own, call))
        return own->index;
    for (const SCA_Info& info : m_list) {
        const CSingleSession* other = GetSession(info.index);
        // With two calls from the same number, the appearance that fits the other call is left to
        // it and the search goes on.
        if (IsFrom(info, call) && !(other && IsFrom(info, *other->GetCallInfo())))
            return info.index;
        if (!ringing && !other && info.status == CN_BLF_STATUS_SCA_ALERTING)
            ringing = &info;                    // the server may report another number for the caller
    }
    // A call that has an index keeps it, even if the numbers no longer match; the guess below is
    // only for calls without one.
    if (call.m_iBLAIndex != 0)
        return call.m_iBLAIndex;
    return ringing ? ringing->index : GetFirstFreeIndex();
}

void CSCAStatusManager::UpdateCallerAppearances()
{
    for (const CSingleSession* session : CSessionManager::GetInstance()->Calls()) {
        CCallInfo& call = *session->GetCallInfo();
        // Written at once, so that the search for the next call already finds this one under its
        // index.
        if (call.GetAccountID() == m_accountId && call.m_eCallType == CALL_TYPE_IN)
            call.m_iBLAIndex = GetIndexOfCaller(call);
    }
}

bool CSCAStatusManager::IsSessionExistBySCAAccount() const
{
    for (int index = 1; index <= static_cast<int>(m_status.size()); ++index)
        if (GetSession(index))
            return true;
    return false;
}

CBaseSession* CSCAStatusManager::GetSessionBySCAStatus(BLF_STATUS_CODE status) const
{
    // Another phone may have an appearance in the same state, so the search goes on until one
    // belongs to a call here.
    for (size_t i = 0; i < m_status.size(); ++i)
        if (m_status[i] == status)
            if (CBaseSession* session = GetSession(int(i) + 1))
                return session;
    return nullptr;
}

BLF_STATUS_CODE CSCAStatusManager::GetHighSCAStatusInPhone() const
{
    // Stays unknown if the phone has no call on the line, or if its appearances are idle, since
    // idle never replaces another state.
    BLF_STATUS_CODE highest = CN_BLF_STATUS_SCA_UNKNOWN;
    for (size_t i = 0; i < m_status.size(); ++i)
        if (GetSession(int(i) + 1))
            highest = Higher(highest, m_status[i]);
    return highest;
}

// Ignores calls that other phones hold privately.
BLF_STATUS_CODE CSCAStatusManager::GetHighSCAStatus() const
{
    // Starting from idle, a line with nothing but privately held calls counts as idle, and its
    // lamp stays off.
    BLF_STATUS_CODE highest = CN_BLF_STATUS_SCA_IDLE;
    for (const BLF_STATUS_CODE status : m_status)
        if (status != CN_BLF_STATUS_SCA_HELD_PRIVATE)
            highest = Higher(highest, status);
    app_log(MODULE_SHARED_LINES, 6, "[SCA]: GetHighSCAStatus [%d]\n", highest);
    return highest;
}

// Lamps

int CSCAStatusManager::GetLightTypeByStatus(BLF_STATUS_CODE status) const { return LookOf(status).light; }

void CSCAStatusManager::LightCtrlSCADsskey(CDssKeyLine* key, BLF_STATUS_CODE status) const
{
    if (!key)
        return;
    key->LightCtrl(GetLightTypeByStatus(status), status == CN_BLF_STATUS_SCA_ALERTING);
    key->SetLightStatus(status, true);
}

static CDssKeyLine* LineKeyOf(const CBaseSession* session)
{
    CDsskeyBindManager& keys = *CDsskeyBindManager::GetInstance();
    // A session without a key of its own is shown on its host's key. The type is checked before
    // the cast, because the key need not be a line key; the caller accepts null.
    CDssKeyBindSession* key = keys.GetDsskeyBySession(session, true);
    if (!key)
        key = keys.GetHostDsskeyBySession(session);
    return key && key->GetDsskeyType() == DSSKEY_LINE ? static_cast<CDssKeyLine*>(key) : nullptr;
}

void CSCAStatusManager::UpDateLightInfo()
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(m_accountId);
    if (!account) {
        app_log(MODULE_SHARED_LINES, 6, "[SCA]: Can't get account object by lineID[%d]\n", m_accountId);
        return;
    }
    CDssKeyLine* unbound = GetDsskeyManagerInstance()->GetUnboundLineDsskey(account);
    // Without own calls, the unbound key sums up what the other phones do. m_currentStatus changes
    // only here, and only if there is such a key.
    if (!IsSessionExistBySCAAccount()) {
        if (unbound)
            LightCtrlSCADsskey(unbound, m_currentStatus = GetHighSCAStatus());
        return;
    }
    // Unknown turns the lamp off, so that the free key does not repeat a state shown on the key of
    // a call. The key may be null.
    LightCtrlSCADsskey(unbound, CN_BLF_STATUS_SCA_UNKNOWN);
    for (size_t i = 0; i < m_status.size(); ++i)
        if (const CBaseSession* session = GetSession(int(i) + 1))
            LightCtrlSCADsskey(LineKeyOf(session), m_status[i]);
}

void CSCAStatusManager::ProcessCallParkNotif(bool parked) const
{
    app_log(MODULE_SHARED_LINES, 6, "ProcessCallParkNotif[%d]\n", parked);
    dsskey_ProcessCallParkNotif(m_accountId, parked);
}
