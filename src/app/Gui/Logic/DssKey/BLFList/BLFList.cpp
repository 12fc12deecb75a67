/*
 * Brings BLF list notices from messages to the keys. OnBlfListUpdate() queues each notice, a task
 * reads and parses one at a time, and its callback stores the list with the automatic lists and
 * then reports the members' calls. g_listKeyStatus keeps the last report, so that a lost network
 * can end those calls. The rest withdraws lists and answers requests of the web pages.
 */
#include "BLFList.h"
#include <filesystem>
#include "AccountManager.h"
#include "AutoBLFList.h"
#include "DssKeyBLF.h"
#include "DssKeyManager.h"
#include "KeySets/KeyMessages.h"
#include "configParser.h"
#include "contacts.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "jobrunner.h"
#include "messageData.h"
#include "trace.h"

// Reading a notification

// The path comes from a message, so it must not lead to the phone's own files.
static bool IsOutsidePhoneFolders(const std::string& path)
{
    std::error_code error;
    // Resolves links and "..", so "/tmp/../config/x" is compared as "/config/x". A path that does
    // not exist sets error and is rejected.
    const std::string real = std::filesystem::canonical(path, error).string();
    // Folders and devices are rejected as well.
    if (error || !std::filesystem::is_regular_file(real, error))
        return false;
    for (const char* own : {"/config/", "/phone/", "/data/"})
        if (real.rfind(own, 0) == 0)
            return false;
    return true;
}

bool CLocalFileOperation::LoadBody()
{
    // Here the text in the path field is the list itself. The path is emptied once the text has
    // become the content.
    if (m_bContentGiven) {
        SetFileContent(GetFilePath());
        SetFilePath("");
        return true;
    }
    // Checked before reading and deleting, so a rejected file is not removed either.
    if (!IsOutsidePhoneFolders(GetFilePath()))
        return Fail(NS_TA::TA_OPEN_FILE);
    const bool loaded = CLocalFileAction::Read();
    // The file is deleted even if it could not be read, so the result is kept in loaded first.
    if (m_deleteFile)
        remove(GetFilePath().c_str());
    return loaded;
}

bool CLocalFileOperation::Read()
{
    if (!LoadBody())
        return false;
    if (!m_objBLFListParse.Parse(GetFileContent()))
        return Fail(NS_TA::TA_NOT_RUN);
    // Success is set only after parsing; the callback ignores a notice without it.
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

enum : int { LIST_IN_MESSAGE = 0, LIST_IN_FILE_TO_DELETE = 1, LIST_WITHDRAWN = 2 };         // lParam

static CLocalFileOperation* GetBLFListDataInExtra(msgObject& msg)
{
    // With any other lParam the text is the path of a file that is kept.
    auto* notice = NS_TA::CreateObject<CLocalFileOperation>(textOf(msg), msg.lParam == LIST_IN_MESSAGE,
                                                            msg.lParam == LIST_IN_FILE_TO_DELETE);
    notice->SetBLFListLine(static_cast<int>(msg.wParam));
    return notice;
}

void CDssKeyManager::OnBlfListUpdate(msgObject& msg)
{
    if (msg.lParam == LIST_WITHDRAWN) {
        ResetBlfListByLineId(static_cast<int>(msg.wParam));
        return;
    }
    // The queue owns the notice from here until it has been read.
    m_blfNotices.emplace_back(GetBLFListDataInExtra(msg));
    // If others were waiting, a reading is already under way and its callback will get to this
    // one.
    if (m_blfNotices.size() == 1)
        ReadNextBlfNotice();
}

// In order, since a later notice may contain only changes.
void CDssKeyManager::ReadNextBlfNotice()
{
    while (!m_blfNotices.empty()) {
        NS_TA::CTaskAction* action = m_blfNotices.front().get();
        action->SetSync(false);
        action->SetCallback(this);
        // When the task is started, the callback removes it from the queue. One that cannot be
        // started is dropped here, so it does not block those behind it.
        if (TaskAction_ExecAction(action))
            return;
        m_blfNotices.pop_front();
    }
}

void CDssKeyManager::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto* notice = dynamic_cast<CLocalFileOperation*>(action);
    // A notice that failed changes nothing, but the queue still moves on.
    if (notice && notice->IsOperationSucceed())
        UpDateBlfListRemoteStatus(notice->GetBLfListLine(), notice->GetBLFListParse());
    // This destroys the notice, so its line and list must be used before.
    m_blfNotices.pop_front();
    ReadNextBlfNotice();
}

// The pick-up menu

std::string BLFList_GetNameFromContact(const std::string& number)
{
    if (number.empty())
        return "";
    const std::string name = Directory_GetContactNameByNumber(number.c_str());
    // The servers are asked only if the phone knows no name and the setting allows it.
    const bool askServers = name.empty() && configParser_GetConfigInt("SearchNameFromRemoteSwitch");
    return askServers ? Directory_GetRemoteContactNameByNumber(number) : name;
}

// Cuts the text to fit: a field of 4 takes "Ali" of "Alice". copy() writes no end mark, so the
// field must already be filled with zeros.
template <size_t Size>
static void SetText(char (&field)[Size], const std::string& text) { text.copy(field, Size - 1); }

static std::vector<key_status> g_listKeyStatus;                 // as last reported

static void NotifyKeyStatus(bool isUpdate)
{
    EtlMsgHandler_NotifyAppEx(false, PHONE_MSG_KEY_STATUS_UPDATE, 0, isUpdate,
                              static_cast<int>(g_listKeyStatus.size() * sizeof(key_status)), g_listKeyStatus.data());
}

// Reports the calls of the members that have keys.
static void BLFList_PostKeyStatusUpdateMsg(const std::vector<CDssKeyBLFList*>& keys, int accountId,
                                           const CBLFListParse& list)
{
    // Takes the first text that is not empty: the phone's own name, then what the notice says,
    // then the last resort.
    const auto firstOf = [](const std::string& known, const std::string& told, const std::string& otherwise = "") {
        return !known.empty() ? known : !told.empty() ? told : otherwise;
    };
    g_listKeyStatus.clear();
    // One item for each call, so a member with two calls gives two items, and so does a number on
    // two keys.
    for (const CDssKeyBLFList* key : keys)
        for (const BLF_DATE& call : list.GetList()) {
            if (call.strUser.empty() || call.strUser != key->GetValue())
                continue;
            // The empty strings fill both text fields with zeros, as SetText() needs.
            key_status item = {key->GetKeyInfo().GetAbsoluteIndex(), accountId, call.cStatus, "", ""};
            SetText(item.remote, firstOf(BLFList_GetNameFromContact(call.strRemoteUser), call.strRemoteName));
            SetText(item.localn, firstOf(BLFList_GetNameFromContact(call.strUser), call.strExtension, call.strName));
            g_listKeyStatus.push_back(item);
        }
    // An empty report is not sent, although the remembered one has been cleared.
    if (!g_listKeyStatus.empty())
        NotifyKeyStatus(true);
}

// Members on the keys

static std::vector<CDssKeyBLFList*> MemberKeys(const CDssKeyManager& keys, int accountId)
{
    std::vector<CDssKeyBLFList*> found = keys.GetKeys<CDssKeyBLFList>();
    found.erase(std::remove_if(found.begin(), found.end(),
                               [=](const CDssKeyBLFList* key) { return key->GetLineID() != accountId; }),
                found.end());
    return found;
}

void CDssKeyManager::UpDateBlfListRemoteStatus(int accountId, const CBLFListParse& list)
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    // Only an account that exists but is not usable is skipped; a list for an unknown account is
    // still handled.
    if (account && !account->IsAccountUsable())
        return;
    // Must come before the report, which looks for the members on the keys assigned here.
    m_autoLists->AutoSetBLFList(accountId, list);
    BLFList_PostKeyStatusUpdateMsg(MemberKeys(*this, accountId), accountId, list);
}

void CDssKeyManager::ResetBlfListByLineId(int accountId)
{
    // If keys are assigned automatically, this hands them out anew. The next call takes the member
    // from keys that still belong to the line, for instance because a call postpones the
    // assignment.
    m_autoLists->Clear(accountId);
    ResetBLFListDsskeyByLineId(accountId);
}

void CDssKeyManager::ResetBLFListDsskeyByLineId(int accountId)
{
    for (CDssKeyBLFList* key : MemberKeys(*this, accountId))
        key->SetMember(nullptr);
}

// Messages

static int BLFList_OnNetworkException(msgObject& msg)
{
    // Only the loss of the network, reported as 0, matters here.
    if (msg.wParam != 0)
        return 0;
    for (key_status& call : g_listKeyStatus)    // without a network nobody rings any more
        call.status = CN_BLF_STATUS_IDLE;
    NotifyKeyStatus(false);
    // Cleared after sending, so that a second loss does not report the ended calls again.
    g_listKeyStatus.clear();
    return 0;
}

// The web pages

// "NUMBER?=VALUE?=LABEL?=EXTENSION$" for each key of a member.
static std::string GetBlfListValues(int kind, int expIndex)
{
    enum { LINE_KEYS = 0, EXPANSION_MODULE = 2 };
    const CDssKeyManager& keys = *GetDsskeyManagerInstance();
    // Expansion modules are counted from 1 in the request but from 0 by the manager. An unknown
    // kind gives an empty text.
    const CDssKeyModule* module = kind == LINE_KEYS          ? &keys.GetPhoneKeys()
                                  : kind == EXPANSION_MODULE ? keys.GetDssKeyModule(keys.GetEXPType(), expIndex - 1)
                                                             : nullptr;
    std::string text;
    if (!module)
        return text;
    for (const auto& key : module->GetKeys()) {
        const auto* member = dynamic_cast<CDssKeyBLFList*>(key.get());
        // Key index 2 with number 201 and label Ann gives "3?=201?=Ann?=" and then the extension.
        // Keys without a number are left out.
        if (member && !member->GetValue().empty())
            text += std::to_string(member->GetDsskeyID() + 1) + "?=" + member->GetValue() + "?=" + member->GetLabel() +
                    "?=" + member->GetExtension() + "$";
    }
    return text;
}

static int WriteBlfListValuesToTmp(const std::string& values)
{
    const std::string text = values.empty() ? " " : values;     // the file is never empty
    return etlWriteBinFile("/tmp/tmpBLFListValues", text.data(), static_cast<int>(text.size()));
}

static int OnQueryBlflist(msgObject& msg)
{
    // wParam holds the kind of module and lParam its number. The result of writing the file is the
    // answer to the message.
    return WriteBlfListValuesToTmp(GetBlfListValues(static_cast<int>(msg.wParam), static_cast<int>(msg.lParam)));
}

static int OnBlfConfigChange(msgObject&)
{
    // The change can affect how a key of any type is shown, so all keys are updated.
    for (CDssKey* key : GetDsskeyManagerInstance()->GetKeys())
        key->ForceUpdate();
    return 0;
}

void BLFList_RegisterMSGHandler()
{
    // Static, so the table is built at the first call only and outlives the function.
    static const CMessageHandlers messages{
        {PHONE_MSG_WEB_QUERY_BLFLIST,        PHONE_MSG_WEB_QUERY_BLFLIST,        OnQueryBlflist},
        {PHONE_MSG_WEB_BLFLISTCONFIG_CHANGE, PHONE_MSG_WEB_BLFLISTCONFIG_CHANGE, OnBlfConfigChange},
        {BROAD_MSG_NETWORK_STATE,            BROAD_MSG_NETWORK_STATE,            BLFList_OnNetworkException},
    };
}
