#include "absent.h"

#include "TextMessageModel.h"

namespace NS_SETTING {

CTextMessageModel::CTextMessageModel()
{
    Absent(__func__);
}

CTextMessageModel::~CTextMessageModel()
{
    Absent(__func__);
}

int CTextMessageModel::AddMessage(const TextMsgSendItemData& message, int box, StatusType status)
{
    Absent(__func__);
    return {};
}

int CTextMessageModel::AddDetailMessage(const ItemData& message)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::GetMessageList(TextMsgSimpListData* list, int box) const
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::GetMessageDetail(TextMsgItemDetailData* message, int box, int index)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::RemoveMessage(int box, int index)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::RemoveMessageList(int box, const std::list<int>& indexes)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::RemoveAllMessage(int box)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::RemoveAllMessage()
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::UpdateMessageGType(int box, int index, int newBox)
{
    Absent(__func__);
    return {};
}

void CTextMessageModel::OnSendResult(int accountId, bool sent)
{
    Absent(__func__);
}

int CTextMessageModel::GetTotalUnRead() const
{
    Absent(__func__);
    return {};
}

int CTextMessageModel::GetAccountUnRead(int accountId) const
{
    Absent(__func__);
    return {};
}

int CTextMessageModel::GetFirstUnReadInMessageIndex() const
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::GetAccountMsgList(AccountTextMsgListData* list) const
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::SaveConfigFile()
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::ReloadConfigFile()
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::HandleTimeoutMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CTextMessageModel::MyTMDID2ID(ItemData& item, const TextMsgSendItemData& message, int box, StatusType status) const
{
    Absent(__func__);
    return {};
}

std::string CTextMessageModel::MyGetDisplayName(const std::string& user, const std::string& server,
                                                bool isAccount) const
{
    Absent(__func__);
    return {};
}

void CTextMessageModel::MyAddUnReadToAccount(const std::string& user, int delta)
{
    Absent(__func__);
}

void CTextMessageModel::MyCheckUnRead() const
{
    Absent(__func__);
}

void CTextMessageModel::MySetDirty(bool dirty)
{
    Absent(__func__);
}

bool CTextMessageModel::MySaveConfigFile()
{
    Absent(__func__);
    return {};
}

}
