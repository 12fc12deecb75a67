#include "DssKeyBindSession.h"
#include "callcore.h"

CDssKeyBindSession::~CDssKeyBindSession() { talkLogic_Unbind(this); }

bool CDssKeyBindSession::IsBound() const { return talkLogic_IsBound(this); }

// Never a line key, which has its line's own number, nor a call park key, since a parking slot may have any number.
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
