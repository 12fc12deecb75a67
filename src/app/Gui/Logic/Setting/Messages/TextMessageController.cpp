#include "absent.h"

#include "Account.h"
#include "TextMessageController.h"

namespace NS_SETTING {

bool CTextMessageController::GetMessageList(TextMsgSimpListData* list, const std::string& action) const
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::GetMessageDetail(TextMsgItemDetailData* message, const std::string& action, int index)
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::RemoveMessage(const std::string& action, int index)
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::RemoveMessageList(const std::string& action, const std::list<int>& indexes)
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::RemoveAllMessage(const std::string& action)
{
    Absent(__func__);
    return {};
}

int CTextMessageController::AddDraftMessage(const TextMsgSendItemData& message)
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::SendTheMessage(const TextMsgSendItemData& message)
{
    Absent(__func__);
    return {};
}

bool CTextMessageController::GetAccountList(std::list<CAccount>* list) const
{
    Absent(__func__);
    return {};
}

int CTextMessageController::OnMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CTextMessageController::OnConfigChange(msgObject& msg)
{
    Absent(__func__);
}

bool CTextMessageController::OnReceivedMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
