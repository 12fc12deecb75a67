#include "CallFeatureKeys.h"
#include "AccountManager.h"
#include "DssKeyKinds.h"
#include "DssKeyManager.h"
#include "InputHook.h"
#include "awaymode.h"

const DssKeyKinds& callFeatureKeyKinds()
{
    static const DssKeyKinds kinds = {
        {DSSKEY_HOLD,         "Hold",            newDssKey<CDssKeyHold>},
        {DSSKEY_PUBLICHOLD,   "Public Hold",     newDssKey<CDssKeyPublicHold>},
        {DSSKEY_PRIVATEHOLD,  "Private Hold",    newDssKey<CDssKeyPrivateHold>},
        {DSSKEY_GROUPLISTEN,  "Group Listening", newDssKey<CDssKeyGroupListen>},
        {DSSKEY_TRANSFER,     "Transfer",        newDssKey<CDssKeyTransfer>},
        {DSSKEY_CONFERENCE,   "Conference",      newDssKey<CDssKeyConf>},
        {DSSKEY_RECORD,       "Record",          newDssKey<CDssKeyRecord>},
        {DSSKEY_FORWARD,      "Forward",         newDssKey<CDssKeyForward>},
        {DSSKEY_DND,          "DND",             newDssKey<CDssKeyDND>},
        {DSSKEY_CALLRETURN,   "Call Return",     newDssKey<CDssKeyCallReturn>},
        {DSSKEY_PREFIX,       "",                newDssKey<CDssKeyPrefix>},
        {DSSKEY_RETRIEVEPARK, "RetrievePark",    newDssKey<CDssKeyRetrievePark>},
        {DSSKEY_DTMF,         "DTMF",            newDssKey<CDssKeyCustom>},
    };
    return kinds;
}

// Calls

bool CDssKeyTransfer::OnKeyPress()
{
    return (!GetValue().empty() && talkLogic_OfferKey(this)) || talkLogic_Act(TALK_ACTION_TRAN);
}

bool CDssKeyConf::OnKeyPress()
{
    if (GetValue().empty())
        return talkLogic_Act(TALK_ACTION_CONF);
    return talkLogic_OfferKey(this) || talkLogic_CallOut(GetValue(), "", -1, nullptr);
}

bool CDssKeyRecord::OnKeyPress()
{
    return talkLogic_Record(GetKeyInfo().GetAbsoluteIndex(), DSSKEY_RECORD);
}

bool CDssKeyCallReturn::OnKeyPress() { return talkLogic_CallReturn(); }

DssKeyLogicData CDssKeyPrefix::GetDataForUI()
{
    static const std::string kCaption = "Prefix:";
    DssKeyLogicData shown = CDssKey::GetDataForUI();
    if (GetLabel().empty()) {
        shown.strLabel = kCaption + GetValue();
        shown.iLabelPrefixLen = kCaption.size();
    }
    return shown;
}

bool CDssKeyPrefix::OnKeyPress()
{
    if (GetValue().empty())
        return false;
    if (talkLogic_SessionExist(false))
        return talkLogic_OfferKey(this);
    talkLogic_EnterDialUI(GetValue(), -1, CALLOUT_NORMAL);
    talkLogic_ShowCalls();
    return true;
}

bool CDssKeyRetrievePark::OnKeyPress()
{
    talkLogic_EnterRetrieveParkUI(GetValue().c_str(), m_tRecord.iLineIndex);
    return true;
}

// Forwarding and do-not-disturb

enum : int { AWAY_UNAVAILABLE = 0, AWAY_DONE = 1 };             // of a key press, see awaymode.h

DssKeyLogicData CDssKeyForward::GetDataForUI()
{
    SetLight(fwd_IsForwardOn(-1, FORWARD_ANY) ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, kFeatureLevel);
    return CDssKey::GetDataForUI();
}

bool CDssKeyForward::OnKeyPress()
{
    if (talkLogic_SessionExist(false))
        return fwd_BeAllowForwardTo(GetValue().c_str()) && talkLogic_OfferKey(this);
    const int done = fwd_OnDssKeyPress(GetKeyInfo(), GetValue().c_str());
    if (done == AWAY_UNAVAILABLE)
        return false;
    CDssKeyManager* keys = GetDsskeyManagerInstance();
    const bool on = fwd_IsForwardOn(CAccountManager::GetInstance()->GetDefaultAccountID(), FORWARD_ANY);
    keys->SetCurrentFWDKeyIndex(on || done != AWAY_DONE ? GetKeyInfo() : DSSKEYINFO());
    if (on || done == AWAY_DONE)
        keys->UpdateFWDLight();
    return true;
}

DssKeyLogicData CDssKeyDND::GetDataForUI()
{
    SetLight(dnd_IsDNDOn(-1) ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, kFeatureLevel);
    return CDssKey::GetDataForUI();
}

bool CDssKeyDND::OnKeyPress()
{
    if (!dnd_IsDNDActive())
        return false;
    const int done = dnd_OnDssKeyPress(GetDsskeyID());
    CDssKeyManager* keys = GetDsskeyManagerInstance();
    keys->SetCurrentDNDKeyIndex(dnd_IsDNDOn(-1) || done != AWAY_DONE ? GetKeyInfo() : DSSKEYINFO());
    keys->UpdateDNDLight();
    return true;
}

// Digits

bool CDssKeyCustom::OnKeyPress()
{
    m_callState = talkLogic_GetDigitState();
    if (GetValue().empty() || m_callState == 0)
        return false;
    talkLogic_ShowCalls();                      // or a page in front would get the digits
    m_nextDigit.Start(180);
    return true;
}

bool CDssKeyCustom::OnTimer(uintptr_t timer)
{
    if (!m_nextDigit.Is(timer))
        return false;
    m_next = GetValue().find_first_of("0123456789*#ABCD", m_next);
    if (m_next == std::string::npos || talkLogic_GetDigitState() != m_callState) {
        m_nextDigit.Cancel();
        m_next = 0;
        return true;
    }
    inputHook_SendKey(GetValue()[m_next++], true);
    return true;
}
