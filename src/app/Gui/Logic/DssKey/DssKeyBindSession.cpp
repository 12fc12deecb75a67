#include "DssKeyBindSession.h"
#include "callcore.h"

CDssKeyBindSession::~CDssKeyBindSession() { talkLogic_Unbind(this); }

bool CDssKeyBindSession::IsBound() const { return talkLogic_IsBound(this); }

// A line key has its line's own number, and a place to park may have any.
bool CDssKeyBindSession::IsEmergencyKey() const
{
    const DssKey_Type type = GetDsskeyType();
    return type != DSSKEY_LINE && type != DSSKEY_CALLPARK &&
           talkLogic_IsEmergencyCall(GetCallOutNumber(), GetCallOutParam());
}

bool CDssKeyBindSession::PicksUp() const
{
    const CallOut_Param param = GetCallOutParam();
    return param.m_eCallOutType == CALLOUT_PICKUP || param.m_iBLFIndex != -1;
}

void CDssKeyBindSession::ProcessUnbindDsskey()
{
    if (!IsStatusCtrlByRemote())
        SetLight(KEY_LIGHT_OFF);
}

bool CDssKeyBindSession::CallOutByDsskey()
{
    return talkLogic_SessionExist(false) ? talkLogic_OfferKey(this) : talkLogic_CallOut(this);
}
