#include "absent.h"

#include "VoiceMailController.h"

namespace NS_SETTING {

bool CVoiceMailModel::GetMailNumberByAccountId(VoiceMailConfigData* data, int account) const
{
    Absent(__func__);
    return {};
}

bool CVoiceMailModel::GetInfoByAccountId(VoiceMailInfoData* data, int account) const
{
    Absent(__func__);
    return {};
}

bool CVoiceMailModel::GetInfoList(VoiceMailInfoListData* list) const
{
    Absent(__func__);
    return {};
}

bool CVoiceMailModel::GetConfigList(VoiceMailConfigListData* list) const
{
    Absent(__func__);
    return {};
}

void CVoiceMailModel::SetConfigList(const VoiceMailConfigListData& list)
{
    Absent(__func__);
}

int CVoiceMailController::GetTotalUnRead() const
{
    Absent(__func__);
    return {};
}

void CVoiceMailController::ClickInfoByIndex(int account)
{
    Absent(__func__);
}

bool CVoiceMailController::OnMsgKeyPress()
{
    Absent(__func__);
    return {};
}

int CVoiceMailController::OnMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
