/*
 * Keeps the messages of all boxes in one list, with new ones on top, and in step with a file that
 * other programs write too. An index counts the messages of one box from the top and so shifts
 * with each change, while an ID stays with its message. Most changes mark the list dirty, which
 * starts a timer for the save; saving and reloading first merge what others have added to the
 * file. Unread counts are kept separately by user name, so code that adds, removes, reads or moves
 * inbox messages must adjust them as well.
 */
#include "TextMessageModel.h"
#include <algorithm>
#include <utility>
#include "AccountManager.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "StoredList.h"
#include "audiopath.h"
#include "callcore.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"
#include "prefs.h"
#include "trace.h"

namespace NS_SETTING {

using ItemData = CTextMessageModel::ItemData;

static constexpr int kMaxPerBox = 50, kSaveDelay = 5000;         // ms

// The range check needs the box values to be consecutive from BOX_INBOX to BOX_SENT, as does the
// loop in OnFileMerged.
static bool IsValid(int box, int status)
{
    return box >= BOX_INBOX && box <= BOX_SENT && (status == MESSAGE_UNREAD || status == MESSAGE_READ);
}
// The box matters as well, since drafts and outbox messages are also stored with MESSAGE_UNREAD.
static bool IsUnread(const ItemData& item) { return item.box == BOX_INBOX && item.status == MESSAGE_UNREAD; }

static std::string IconOf(const ItemData& item)
{
    switch (item.box) {
        case BOX_INBOX: return Setting_GetDefaultIcon(IsUnread(item) ? SETTING_ICON_UNREAD : SETTING_ICON_READ);
        case BOX_DRAFT: return Setting_GetDefaultIcon(SETTING_ICON_DRAFT);
        case BOX_OUTBOX: return Setting_GetDefaultIcon(SETTING_ICON_SENDING);
        case BOX_SENT: return Setting_GetDefaultIcon(SETTING_ICON_SENT);
        default: return "";
    }
}

// The message at this position of the box
template <class Items>
static auto Find(Items& items, int box, int index)
{
    // The index counts down only at messages of this box, because && skips the rest. In a list of
    // inbox, draft, inbox, index 1 drops to 0 at the first message, passes the draft and matches
    // the third. An index that is negative or too large gives end().
    return std::find_if(items.begin(), items.end(),
                        [&](const ItemData& item) { return item.box == box && index-- == 0; });
}

CTextMessageModel::CTextMessageModel()
{
    // m_loaded is set after this first load, during which outbox messages get no waiting account
    // and a damaged file is not overwritten.
    ReloadConfigFile();
    m_loaded = true;                            // also if there is no file yet
}

CTextMessageModel::~CTextMessageModel()
{
    // Writes changes that the timer has not saved yet. If this fails, the timer is still running
    // and has to be stopped separately.
    MySaveConfigFile();
    timerKillThreadTimer(kSaveTimer);
}

// Adding

int CTextMessageModel::AddMessage(const TextMsgSendItemData& message, int box, StatusType status)
{
    ItemData item;
    MyTMDID2ID(item, message, box, status);
    return AddDetailMessage(item);
}

// Returns 0 for a stored message, not its ID, and -1 for an invalid box or status.
int CTextMessageModel::AddDetailMessage(const ItemData& message)
{
    if (!IsValid(message.box, message.status))
        return -1;
    m_items.push_front(message);                // on top even if the clock is slow
    // Replaces only the StoredMessage part. MergeFileChanges compares this part with messages read
    // from the file, so it must have the form that AsStored gives it.
    static_cast<StoredMessage&>(m_items.front()) = AsStored(message);
    m_items.front().id = ++m_lastId;
    // Counted before Trim, which subtracts the unread messages it drops, so the total shown
    // afterwards is right.
    if (IsUnread(message))
        MyAddUnReadToAccount(message.toUserName, 1);
    Trim(message.box);
    if (IsUnread(message)) {
        CommonUnits_AddStatus(STATUS_TEXT_MESSAGE, std::to_string(GetTotalUnRead()));
        if (!talkLogic_SessionExist(true))
            voice_PlayTone(TONE_MESSAGE, 500, CHANNEL_AUTO, 1);
        EtlMsgHandler_NotifyApp(true, SMS_UNREAD, 1, 0);
    }
    // Has to come before the next call: it may set the same timer to 5000 ms, which is then
    // shortened to 1.
    MySetDirty(true);
    timerSetThreadTimer(kSaveTimer, 1);         // saves at once, with any queued messages: no other copy exists
    return 0;
}

void CTextMessageModel::MoveToTop(std::list<ItemData>::iterator item, int box)
{
    item->box = box;
    // The file does not have this change yet, so a reload must not drop the message for being
    // absent there.
    item->isSaved = false;
    m_items.splice(m_items.begin(), m_items, item);
    Trim(box);
    MySetDirty(true);
}

void CTextMessageModel::Trim(int box)
{
    // Index 50 is the 51st message of the box, the first one beyond the limit. With 52 messages
    // the loop erases two.
    for (auto last = Find(m_items, box, kMaxPerBox); last != m_items.end(); last = Find(m_items, box, kMaxPerBox)) {
        if (IsUnread(*last))
            MyAddUnReadToAccount(last->toUserName, -1);
        m_items.erase(last);
    }
}

void CTextMessageModel::MyTMDID2ID(ItemData& item, const TextMsgSendItemData& message, int box, StatusType status) const
{
    if (const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(message.accountId)) {
        item.fromName = account->GetDisplayName();
        item.fromUserName = account->GetUserName();
        item.fromServer = account->GetServerName();
    }
    // Without an @, find returns npos and substr takes the whole text: receiver "100" gives the
    // user "100" on the sender's own server.
    const size_t at = message.receiver.find('@');
    item.toName = message.receiver;
    item.toUserName = message.receiver.substr(0, at);
    item.toServer = at == std::string::npos ? item.fromServer : message.receiver.substr(at + 1);
    item.text = message.text;
    item.time = message.time;
    item.box = box;
    item.status = status;
    // A send result names only the account, so OnSendResult finds its message by this field; -1
    // waits for none.
    item.waitingAccount = box == BOX_OUTBOX ? message.accountId : -1;
}

// Showing

std::string CTextMessageModel::MyGetDisplayName(const std::string& user, const std::string& server,
                                                bool isAccount) const
{
    // The phone's own side is looked up among the accounts, the other side in the directory. If
    // there is no name, the user part is shown.
    std::string name;
    if (!isAccount)
        name = Directory_GetContactNameByNumber(user.c_str());
    else if (const CAccount* account = CAccountManager::GetInstance()->GetAccountByFullName(
                 (server.empty() ? user : user + "@" + server).c_str()))
        name = account->GetDisplayName();
    return name.empty() ? user : name;
}

bool CTextMessageModel::GetMessageList(TextMsgSimpListData* list, int box) const
{
    if (!list || box < BOX_INBOX || box > BOX_SENT)
        return false;
    const int total = static_cast<int>(
        std::count_if(m_items.begin(), m_items.end(), [=](const ItemData& item) { return item.box == box; }));
    int from, to, index = 0;
    if (!CommonAPI_GetFromAndToIndex(&from, &to, list->start, list->count, total))
        return false;
    for (const ItemData& item : m_items) {
        if (item.box != box)
            continue;
        // The end is excluded: from 10 to 20 shows positions 10 to 19. The index also rises
        // outside this window, since it is the position in the box.
        if (index >= from && index < to) {
            const std::string& other = box == BOX_INBOX ? item.fromUserName : item.toUserName;
            list->items.push_back({MyGetDisplayName(other, "", false), IconOf(item),
                                   Setting_CallLogTime2String(item.time), box, item.id});
        }
        ++index;
    }
    list->total = total;
    return true;
}

bool CTextMessageModel::GetMessageDetail(TextMsgItemDetailData* message, int box, int index)
{
    const auto item = Find(m_items, box, index);
    if (!message || item == m_items.end())
        return false;
    const bool received = box == BOX_INBOX;
    message->fromDisplayName = MyGetDisplayName(item->fromUserName, item->fromServer, !received);
    message->fromUserName = item->fromUserName;
    message->fromServer = item->fromServer;
    message->toDisplayName = MyGetDisplayName(item->toUserName, item->toServer, received);
    message->toUserName = item->toUserName;
    message->toServer = item->toServer;
    message->text = item->text;
    // Taken before the status changes below, so a message opened for the first time still gets the
    // unread icon.
    message->iconPath = IconOf(*item);
    message->timeText = Setting_CallLogTime2String(item->time);
    message->box = box;
    // Showing an unread inbox message marks it as read, so this getter also changes the counts,
    // the notice and the file.
    if (IsUnread(*item)) {
        item->status = MESSAGE_READ;
        item->isSaved = false;
        MyAddUnReadToAccount(item->toUserName, -1);
        MyCheckUnRead();
        MySetDirty(true);
    }
    return true;
}

// Removing and moving

std::pair<int, int> CTextMessageModel::PlaceOf(int id) const
{
    // Counts the messages passed so far in each box, which gives the index that Find expects. In a
    // list of inbox, sent, inbox, the third message is at index 1 of the inbox.
    std::map<int, int> counts;
    for (const ItemData& item : m_items) {
        if (item.id == id)
            return {item.box, counts[item.box]};
        ++counts[item.box];
    }
    return {BOX_NONE, 0};
}

bool CTextMessageModel::RemoveMessage(int box, int index)
{
    // RemoveMessageList returns true even if nothing matches, so a missing message is detected
    // here.
    return Find(m_items, box, index) != m_items.end() && RemoveMessageList(box, {index});
}

bool CTextMessageModel::RemoveMessageList(int box, const std::list<int>& indexes)
{
    int index = 0;
    bool removed = false;
    for (auto item = m_items.begin(); item != m_items.end();) {
        // The index rises at each message of the box, removed or not, so the given indexes mean
        // positions before the removal: 0 and 1 remove the first two.
        const bool wanted =
            item->box == box && std::find(indexes.begin(), indexes.end(), index++) != indexes.end();
        if (wanted && IsUnread(*item))
            MyAddUnReadToAccount(item->toUserName, -1);
        item = wanted ? m_items.erase(item) : std::next(item);
        removed = removed || wanted;
    }
    if (removed) {
        MyCheckUnRead();
        MySetDirty(true);
    }
    return true;
}

bool CTextMessageModel::RemoveAllMessage(int box)
{
    m_items.remove_if([=](const ItemData& item) { return item.box == box; });
    // Only inbox messages count as unread, so all counts can go at once.
    if (box == BOX_INBOX)
        m_unread.clear();
    MyCheckUnRead();
    MySetDirty(true);
    return true;
}

bool CTextMessageModel::RemoveAllMessage()
{
    m_items.clear();
    m_unread.clear();
    return true;
}

bool CTextMessageModel::UpdateMessageGType(int box, int index, int newBox)
{
    const auto item = Find(m_items, box, index);
    if (item == m_items.end())
        return false;
    // Whether a message counts as unread depends on its box, so it is taken off the count before
    // the move and added again afterwards if it still qualifies.
    if (IsUnread(*item))
        MyAddUnReadToAccount(item->toUserName, -1);
    item->box = newBox;
    if (IsUnread(*item))
        MyAddUnReadToAccount(item->toUserName, 1);
    MoveToTop(item, newBox);
    MyCheckUnRead();
    return true;
}

void CTextMessageModel::OnSendResult(int accountId, bool sent)
{
    // The loop runs on to the last match. New messages go on top, so this is the one that has
    // waited longest, and results are matched in sending order.
    auto longest = m_items.end();
    for (auto item = m_items.begin(); item != m_items.end(); ++item)
        if (item->box == BOX_OUTBOX && item->waitingAccount == accountId)
            longest = item;
    // The result may belong to a message that is in the file but not merged yet. It is kept until
    // OnFileMerged tries again.
    if (longest == m_items.end()) {
        m_earlyResults.emplace_back(accountId, sent);
        return;
    }
    // Cleared after a failure too, so that the next result goes to the next message; the failed
    // one stays in the outbox.
    longest->waitingAccount = -1;
    if (sent)
        MoveToTop(longest, BOX_SENT);
    EtlMsgHandler_NotifyApp(true, SMS_UNREAD, GetTotalUnRead() > 0, 0);         // updates the screens
}

void CTextMessageModel::OnNotSent(int accountId)
{
    // Searched from the top, since the failed message was just added, while older ones may still
    // get their results.
    for (ItemData& item : m_items)
        if (item.box == BOX_OUTBOX && item.waitingAccount == accountId) {       // the newest such message
            item.waitingAccount = -1;
            return;
        }
}

// Unread messages

void CTextMessageModel::MyAddUnReadToAccount(const std::string& user, int delta)
{
    // A user without an entry starts at 0, and the count never falls below 0.
    int& unread = m_unread[user];
    unread = std::max(unread + delta, 0);
}

int CTextMessageModel::GetTotalUnRead() const
{
    int total = 0;
    for (const auto& [user, unread] : m_unread)
        total += unread;
    return total;
}

int CTextMessageModel::GetAccountUnRead(int accountId) const
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    const auto unread = account ? m_unread.find(account->GetUserName()) : m_unread.end();
    return unread == m_unread.end() ? 0 : unread->second;
}

int CTextMessageModel::GetFirstUnReadInMessageIndex() const
{
    // Starts at -1 so that the first inbox message has index 0. Without an unread message the
    // result is the index of the last inbox message, or -1 for an empty inbox.
    int index = -1;
    for (const ItemData& item : m_items) {
        index += item.box == BOX_INBOX;
        if (IsUnread(item))
            break;
    }
    return index;
}

bool CTextMessageModel::GetAccountMsgList(AccountTextMsgListData* list) const
{
    if (!list)
        return false;
    constexpr int kShownAccounts = 4;
    std::map<std::string, int> others = m_unread;
    for (int id = 0; id < kShownAccounts; ++id) {
        const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(id);
        // Added even if there is no such account, so that the entries stay in the order of the
        // account IDs.
        AccountTextMsgData& entry = list->emplace_back();
        if (!account)
            continue;
        entry.name = account->GetDisplayName().empty() ? account->GetUserName() : account->GetDisplayName();
        entry.unread = GetAccountUnRead(id);
        others.erase(account->GetUserName());
    }
    // What is left are counts for users that match none of the accounts above.
    for (const auto& [user, unread] : others)
        list->push_back({user, unread});
    return true;
}

void CTextMessageModel::MyCheckUnRead() const
{
    const int total = GetTotalUnRead();
    if (total == 0)
        CommonUnits_RemoveStatus(STATUS_TEXT_MESSAGE);
    else if (CommonUnits_GetPopupStatus(STATUS_TEXT_MESSAGE) == POPUP_NO_ITEM)
        CommonUnits_AddStatus(STATUS_TEXT_MESSAGE, std::to_string(total));
    else                                        // changes the number without a new notice
        CommonUnits_RefreshStatus(STATUS_TEXT_MESSAGE, std::to_string(total));
    EtlMsgHandler_NotifyApp(true, SMS_UNREAD, total > 0, 0);
}

// The file

void CTextMessageModel::MySetDirty(bool dirty)
{
    // Further changes do not restart the timer, so a series of changes cannot keep putting off the
    // save.
    if (dirty == m_dirty)
        return;
    m_dirty = dirty;
    if (dirty)
        timerSetThreadTimer(kSaveTimer, kSaveDelay);
    else
        timerKillThreadTimer(kSaveTimer);
}

bool CTextMessageModel::HandleTimeoutMessage(msgObject& msg)
{
    if (msg.id != TM_TIMER || msg.wParam != kSaveTimer)
        return false;
    // After a failed save the list is still dirty, so MySetDirty(true) would do nothing and the
    // timer is set directly.
    if (m_dirty && !MySaveConfigFile())
        timerSetThreadTimer(kSaveTimer, kSaveDelay);
    return true;
}

bool CTextMessageModel::SaveConfigFile()
{
    m_earlyResults.clear();                     // the web pages request this save before they send
    // Forces the save, since MySaveConfigFile does nothing if the list is not dirty.
    MySetDirty(true);
    const bool saved = MySaveConfigFile();
    // Marks what the file now holds. ReloadConfigFile may later drop these messages if they are
    // gone from the file; a failed save adds no marks.
    for (ItemData& item : m_items)
        item.isSaved = item.isSaved || saved;
    return saved;
}

bool CTextMessageModel::MySaveConfigFile()
{
    if (!m_dirty)
        return false;
    app_log(MODULE_SETTINGS, 6, "Text message: save xml begin.\n");
    bool hasNews = false;
    const bool saved = ChangeList(kMessageList, [&](pugi::xml_node list) {
        // Must run before the children are removed, or messages added by other programs would be
        // lost.
        hasNews = MergeFileChanges(list);
        list.remove_children();
        for (const ItemData& item : m_items)
            AppendMessage(list, item);
    }) != LIST_NOT_WRITTEN;
    if (saved) {
        // The copy shows what the file contains, so that the next merge can tell new messages from
        // known ones.
        m_file = m_items;
        MySetDirty(false);
    }
    app_log(MODULE_SETTINGS, saved ? 6 : 3, "Text message: save xml end.\n");
    // Runs after the dirty flag is cleared, since an early send result may move a message and mark
    // the list dirty again.
    if (hasNews)
        OnFileMerged();
    return saved;
}

// The account whose send result the message waits for; -1: none. Messages that the web pages have put into the outbox
// and sent wait for a result, too.
static int WaitingAccountOf(const ItemData& item)
{
    if (item.box != BOX_OUTBOX)
        return -1;
    const std::string name = item.fromUserName + "@" + item.fromServer;
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByFullName(name.c_str());
    return account ? account->GetAccountId() : -1;
}

// Adds messages that other programs have written to the file since phoneui last read or wrote it, in the file's order.
// But those at the end of the file go to the top, the last one first, since the web pages append new messages.
bool CTextMessageModel::MergeFileChanges(const pugi::xml_node& list)
{
    // m_file is built anew in the order of the file. Each match is taken out of the old list, so a
    // second identical message in the file counts as new unless the old list had two.
    std::list<ItemData> before = std::exchange(m_file, {}), news;
    const int lastId = m_lastId;
    for (const pugi::xml_node& node : list.children()) {
        ItemData item{ReadMessage(node)};
        if (!IsValid(item.box, item.status))
            continue;
        // Compares only the stored part, since a message just read has no ID of its own yet.
        const StoredMessage& message = item;
        const auto known = std::find(before.begin(), before.end(), message);
        if (known == before.end()) {
            item.id = ++m_lastId;
            item.waitingAccount = m_loaded ? WaitingAccountOf(item) : -1;
            item.isSaved = true;
            news.push_back(item);
            m_file.push_back(item);
            continue;
        }
        const auto place = std::find_if(m_items.begin(), m_items.end(),
                                        [&](const ItemData& other) { return other.id == known->id; });
        // New messages collected so far go in front of the known one that follows them in the
        // file. With A and B known, a file of A, X, B puts X before B.
        if (place != m_items.end())             // else the user has removed it on the phone
            m_items.splice(place, news);
        m_file.splice(m_file.end(), before, known);
    }
    // A known message would be in m_file but not in news, so equal sizes mean that none was found.
    // Then the file's order is kept and its messages go below those in memory; otherwise X, Y at
    // the end of the file become Y, X on top.
    const bool isReplaced = m_file.size() == news.size();       // the file contains only new messages
    if (!isReplaced)
        news.reverse();
    m_items.splice(isReplaced ? m_items.end() : m_items.begin(), news);
    // Each new message has raised m_lastId, which still shows this after news has been emptied.
    return m_lastId != lastId;
}

void CTextMessageModel::OnFileMerged()
{
    // The merge adds messages without counting them, so the counts are rebuilt, and before Trim,
    // which subtracts from them.
    m_unread.clear();
    for (const ItemData& item : m_items)
        if (IsUnread(item))
            MyAddUnReadToAccount(item.toUserName, 1);
    for (int box = BOX_INBOX; box <= BOX_SENT; ++box)
        Trim(box);
    // The member is emptied first, because OnSendResult appends a result to it again if there is
    // still no matching message.
    for (const auto& [account, sent] : std::exchange(m_earlyResults, {}))
        OnSendResult(account, sent);
    MyCheckUnRead();
}

// Keeps messages that have arrived or changed since the web pages requested a save, even if their file lacks them.
bool CTextMessageModel::ReloadConfigFile()
{
    const LoadedList list = LoadList(kMessageList);
    if (m_loaded && !list.isWhole)
        return SaveConfigFile();                // the memory has more than the damaged file
    const bool hasNews = MergeFileChanges(list.entries);
    // Drops messages that were in the file at the requested save and have been removed from it
    // since. It relies on m_file, which the merge has just rebuilt.
    m_items.remove_if([this](const ItemData& item) {
        return item.isSaved && std::none_of(m_file.begin(), m_file.end(),
                                            [&](const ItemData& filed) { return filed.id == item.id; });
    });
    if (m_loaded && (hasNews || m_items.size() != m_file.size()))
        MySetDirty(true);                       // the file needs the new order
    // Needed even without new messages, since the removal above can change the unread counts.
    OnFileMerged();
    return true;
}

}
