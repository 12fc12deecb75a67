#include "VoiceMailController.h"
#include "AccountManager.h"
#include "FeatureUI.h"
#include "SettingAccess.h"
#include "audiopath.h"
#include "callcore.h"
#include "phonekit.h"

namespace NS_SETTING {

bool CVoiceMailModel::GetMailNumberByAccountId(VoiceMailConfigData* data, int account) const
{
    return Fill(data, {ReadText(KeyOf("AccountVoiceMailNumber", account))});
}

bool CVoiceMailModel::GetInfoByAccountId(VoiceMailInfoData* data, int id) const
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(id);
    return account && Fill(data, {account->GetDisplayName(), ReadText(KeyOf("AccountVoiceMailNumber", id)),
                                  account->GetAccountState(), int(account->GetUnReadVoiceMailCount()),
                                  int(account->GetReadedVoiceMailCount())});
}

bool CVoiceMailModel::GetInfoList(VoiceMailInfoListData* list) const
{
    for (int account = 0; list && account < SIP_LINES; ++account)
        GetInfoByAccountId(&list->emplace_back(), account);
    return list != nullptr;
}

bool CVoiceMailModel::GetConfigList(VoiceMailConfigListData* list) const
{
    for (int account = 0; list && account < SIP_LINES; ++account)
        GetMailNumberByAccountId(&list->emplace_back(), account);
    return list != nullptr;
}

void CVoiceMailModel::SetConfigList(const VoiceMailConfigListData& list)
{
    int account = 0;
    for (const VoiceMailConfigData& data : list)
        if (account < SIP_LINES)
            Write(KeyOf("AccountVoiceMailNumber", account++), data.number);
}

int CVoiceMailController::GetTotalUnRead() const
{
    VoiceMailInfoListData list;
    GetInfoList(&list);
    int total = 0;
    for (const VoiceMailInfoData& info : list)
        total += info.unread;
    return total;
}

void CVoiceMailController::ClickInfoByIndex(int account)
{
    VoiceMailInfoData info;
    if (m_model.GetInfoByAccountId(&info, account) && !info.number.empty() &&
        (info.state == LINE_REGISTERED || info.state == LINE_DEFAULT))
        talkLogic_CallOut(info.number, "", account, nullptr);
}

bool CVoiceMailController::OnMsgKeyPress()
{
    VoiceMailInfoListData list;
    GetInfoList(&list);
    int account = 0;
    for (const VoiceMailInfoData& info : list) {
        if (info.state == LINE_DEFAULT) {
            SettingUI_VoiceMailCallOut(account);
            break;
        }
        ++account;
    }
    return true;
}

static void StartFlagTimer(const bool& flag) { timerSetThreadTimer(reinterpret_cast<uintptr_t>(&flag), 1000); }

static bool EndFlagTimer(bool& flag, const msgObject& msg)
{
    if (msg.wParam != reinterpret_cast<uintptr_t>(&flag))
        return false;
    timerKillThreadTimer(msg.wParam);
    flag = false;
    return true;
}

static void PlayArrivalTone()
{
    constexpr int kLength = 500;                // ms
    voice_PlayTone(TONE_VOICEMAIL, kLength, CHANNEL_AUTO, 1);
}

int CVoiceMailController::OnMessage(msgObject& msg)
{
    if (msg.id == TM_TIMER) {
        if (!EndFlagTimer(m_bDelayVoiceMailTone, msg))
            EndFlagTimer(m_bVoicePoping, msg);
        else if (!talkLogic_SessionExist(true)) // a call that has begun meanwhile would lose its own tone
            PlayArrivalTone();
        return 0;
    }
    const int total = GetInstance()->GetTotalUnRead();
    if (total < 1) {
        CommonUnits_RemoveStatus(STATUS_VOICE_MAIL);
        EtlMsgHandler_NotifyApp(true, VOICEMAIL_UNREAD, 0, 0);
        return 0;
    }
    const bool isNew = msg.wParam != 0;
    const int popup = CommonUnits_GetPopupStatus(STATUS_VOICE_MAIL);
    if (!isNew && popup != POPUP_WAITING && popup != POPUP_SHOWN) {
        CommonUnits_RefreshStatus(STATUS_VOICE_MAIL, std::to_string(total));
        EtlMsgHandler_NotifyApp(false, PHONESTATE_VOICEMAIL_TEXT, 0, 0);
        return 0;
    }
    if (!isNew) {
        if (m_bVoicePoping) {
            EtlMsgHandler_NotifyApp(false, PHONESTATE_VOICEMAIL_TEXT, 0, 0);
            return 0;
        }
        m_bVoicePoping = true;
        StartFlagTimer(m_bVoicePoping);
    }
    CommonUnits_AddStatus(STATUS_VOICE_MAIL, std::to_string(total));
    if (!talkLogic_SessionExist(true) && ReadNumber("EnableVoiceMailTone") != 0) {
        if (m_bDelayVoiceMailTone)
            StartFlagTimer(m_bDelayVoiceMailTone);
        else
            PlayArrivalTone();
    }
    EtlMsgHandler_NotifyApp(true, VOICEMAIL_UNREAD, 1, 0);
    return 0;
}

}
