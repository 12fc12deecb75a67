/*
 * Connects the message pages, the phone's events and the accounts to the message model. A page
 * names a box by its action string and a message by its position or its ID, and both lead to the
 * box and index that the model works with. A message to be sent is stored in the outbox first and
 * then handed to its account; the result arrives later through OnMessage. Received messages also
 * come in there, are unpacked and go into the inbox.
 */
#include "TextMessageController.h"
#include <cstring>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "FeatureUI.h"
#include "FindRow.h"
#include "messageData.h"
#include "trace.h"

namespace NS_SETTING {

static int BoxOf(const std::string& action)
{
    static constexpr struct { const char* id; int box; } kBoxes[] = {
        {"OpenSubPage(text_message_inbox)",    BOX_INBOX},
        {"OpenSubPage(text_message_draftbox)", BOX_DRAFT},
        {"OpenSubPage(text_message_outbox)",   BOX_OUTBOX},
        {"OpenSubPage(text_message_sentbox)",  BOX_SENT},
    };
    // The whole action string has to match; anything else gives BOX_NONE.
    const auto* row = FindRow(kBoxes, action);
    return row ? row->box : BOX_NONE;
}

bool CTextMessageController::GetMessageList(TextMsgSimpListData* list, const std::string& action) const
{
    return m_model.GetMessageList(list, BoxOf(action));
}
bool CTextMessageController::GetMessageDetail(TextMsgItemDetailData* message, const std::string& action, int index)
{
    return m_model.GetMessageDetail(message, BoxOf(action), index);
}
bool CTextMessageController::RemoveMessage(const std::string& action, int index)
{
    return m_model.RemoveMessage(BoxOf(action), index);
}
bool CTextMessageController::GetMessageDetail(TextMsgItemDetailData* message, int id)
{
    // The index is looked up right before its use, since it shifts when messages are added, moved
    // or removed, while the ID stays.
    const auto [box, index] = m_model.PlaceOf(id);
    return m_model.GetMessageDetail(message, box, index);
}
bool CTextMessageController::RemoveMessage(int id)
{
    const auto [box, index] = m_model.PlaceOf(id);
    return m_model.RemoveMessage(box, index);
}
bool CTextMessageController::RemoveMessageList(const std::string& action, const std::list<int>& indexes)
{
    return m_model.RemoveMessageList(BoxOf(action), indexes);
}
bool CTextMessageController::RemoveAllMessage(const std::string& action)
{
    const int box = BoxOf(action);
    // BOX_NONE is refused here because the model's RemoveAllMessage does not check the box and
    // returns true for any value.
    return box != BOX_NONE && m_model.RemoveAllMessage(box);
}

// Sending

bool CTextMessageController::GetAccountList(std::list<CAccount>* list) const
{
    if (!list)
        return false;
    // Emptied first, so that entries from an earlier call do not remain.
    list->clear();
    CAccountManager::GetInstance()->GetAccountList(*list, true);
    return true;
}

int CTextMessageController::AddDraftMessage(const TextMsgSendItemData& message)
{
    return m_model.AddMessage(message, BOX_DRAFT, MESSAGE_UNREAD);
}

bool CTextMessageController::SendTheMessage(const TextMsgSendItemData& message)
{
    // Stored before it is sent, so that the send result finds a message waiting in the outbox.
    if (m_model.AddMessage(message, BOX_OUTBOX, MESSAGE_UNREAD) < 0)
        return false;
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(message.accountId);
    if (account && account->SendTextMessage(FormatSIPNumber(message.receiver, account->GetServerName()).c_str(),
                                            message.text.c_str()))
        return true;
    // The message stays in the outbox but stops waiting. Otherwise it could take the result of
    // another message from the same account.
    m_model.OnNotSent(message.accountId);
    return false;
}

// Messages

int CTextMessageController::OnMessage(msgObject& msg)
{
    CTextMessageController& page = *GetInstance();
    switch (msg.id) {
        case TM_TIMER: page.m_model.HandleTimeoutMessage(msg); break;
        case BROAD_MSG_CONFIG_CHANGE: page.OnConfigChange(msg); break;
        case PHONE_MSG_INSTANCE_MESSAGE: page.OnReceivedMessage(msg); break;
        // wParam is the account ID, and lParam 0 means that the message was sent.
        case PHONE_MSG_SMS_RESULT: page.m_model.OnSendResult(static_cast<int>(msg.wParam), msg.lParam == 0); break;
    }
    return 0;
}

void CTextMessageController::OnConfigChange(msgObject& msg)
{
    if (msg.wParam != ST_SMS)
        return;
    app_log(MODULE_SETTINGS, 6, "TextMessage: Receive [BROAD_MSG_CONFIG_CHANGE] wParam[ST_SMS] lParam[%d]\n",
            static_cast<int>(msg.lParam));
    // 0 asks for the memory to be written to the file, 1 for the file to be read again; other
    // values do nothing.
    if (msg.lParam == 0)
        m_model.SaveConfigFile();
    else if (msg.lParam == 1)
        m_model.ReloadConfigFile();
}

// The data is the text without a NUL, then the sender's record.
bool CTextMessageController::OnReceivedMessage(msgObject& msg)
{
    // A negative length becomes 0 and is rejected below, instead of turning into a huge size_t.
    const auto length = static_cast<size_t>(std::max<intptr_t>(msg.lParam, 0));
    sipua_ext_user_info_t sender;
    const auto size = static_cast<size_t>(msg.GetExtraSize());
    // The size is compared with the record first, so that the subtraction cannot wrap around. With
    // 20 bytes besides the record, a length of up to 20 passes.
    if (length == 0 || size < sizeof sender || length > size - sizeof sender)
        return false;
    const char* data = static_cast<const char*>(msg.GetExtraData());
    // Copied rather than cast, since the record follows a text of any length and may not be
    // aligned.
    memcpy(&sender, data + length, sizeof sender);

    CTextMessageModel::ItemData message;
    message.fromName = textOf(sender.display);
    message.fromUserName = textOf(sender.user);
    message.fromServer = textOf(sender.server);
    // Without a matching account the receiver's fields stay empty, but the message is still
    // stored.
    if (const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(static_cast<int>(msg.wParam))) {
        message.toName = account->GetDisplayName();
        message.toUserName = account->GetUserName();
        message.toServer = account->GetServerName();
    }
    constexpr size_t kLongest = 10000;          // limited, since each new message rewrites the whole file
    // The text also ends at the first NUL within its length.
    const std::string text(data, strnlen(data, length));
    message.text = CommonAPI_CutText(text, kLongest);
    // The ellipsis marks a shortened text and comes on top of the limit.
    if (message.text != text)
        message.text += "…";
    message.time = netGetLocalTime();
    message.box = BOX_INBOX;
    message.status = MESSAGE_UNREAD;
    app_log(MODULE_SETTINGS, 6, "Text message, recieved message(%d bytes)\n", static_cast<int>(message.text.size()));
    // Only a stored message is announced to the user.
    if (m_model.AddDetailMessage(message) < 0)
        return false;
    MessageUI_ReceivedNewMessage();
    return true;
}

}
