/*
 * Surrounds core with doubles of the SIP client, media engine, screen, lamps, paging and other
 * libraries, so that calls can be tested without a phone. Many doubles write a line of text into
 * g_told, others answer from neighbours, which a test fills in beforehand. A test sends messages
 * with Sip or actions with Act, moves the fake clock with Pass, then reads the log with Told and
 * the running audio with Heard. The accounts are set up once for all tests, while the constructor
 * and destructor of CallTest bring neighbours, log, streams and settings back to their start for
 * each one.
 */
#include "CallTest.h"
#include <map>
#include <utility>
#include "AccountManager.h"
#include "ActionUR.h"
#include "CallLog.h"
#include "DeviceLib.h"
#include "DssKeyManager.h"
#include "FakeClock.h"
#include "FeatureUI.h"
#include "KeypanelUI.h"
#include "MessageText.h"
#include "Routines/DeleteManager.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "audiopath.h"
#include "awaymode.h"
#include "contacts.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "jobrunner.h"
#include "lamps.h"
#include "messageData.h"
#include "paging.h"
#include "screenscript.h"
#include "sharedline.h"

static std::vector<std::string> g_told;
CallTest::Neighbours CallTest::neighbours;      // after g_told, since its keys still use that when destroyed

void CallTest::Tell(const std::string& text) { g_told.push_back(text); }

template <class... Parts>
static void tell(const std::string& kind, const Parts&... parts)
{
    // Numbers, enums and bools all print as numbers, so tell("voice mute", 100, true) logs "voice
    // mute 100 1".
    std::string text = kind;
    ((text += " " + std::to_string(parts)), ...);
    g_told.push_back(text);
}

// Takes the whole log and leaves it empty, so lines of kinds not asked for are dropped, not kept
// for the next call. No kinds means all lines. A kind is a prefix: "ring" also lets "ring stop"
// through, and "key" also "key on 3".
CallTest::List CallTest::Told(const List& kinds)
{
    List told = std::exchange(g_told, {});
    const auto other = [&](const std::string& line) {
        return !kinds.empty() && std::none_of(kinds.begin(), kinds.end(), [&](const std::string& kind) {
            return line.compare(0, kind.size(), kind) == 0;
        });
    };
    told.erase(std::remove_if(told.begin(), told.end(), other), told.end());
    return told;
}

// Doubles of the other libraries

bool CAccount::PostSIPClientThreadMsgEx(int msg, unsigned wParam, int lParam, int size, const void* data) const
{
    const auto* bytes = static_cast<const char*>(data);
    // The data may be a structure or text without an end mark, so strnlen stops at the first zero
    // byte or after size bytes. With size 0, as from PostSIPClientThreadMsg, data is null and is
    // not read.
    const std::string text = size ? std::string(bytes, strnlen(bytes, size)) : "";
    CallTest::Tell("sip" + std::to_string(GetAccountId()) + " " + MessageText(msg, wParam, lParam) + text);
    return true;
}
bool CAccount::PostSIPClientThreadMsg(int msg, unsigned wParam, int lParam) const
{
    return PostSIPClientThreadMsgEx(msg, wParam, lParam, 0, nullptr);
}

// Like the media engine: starts no audio without a remote address, and changes only running streams.
static std::map<int, int32_t> g_voices;         // call id and direction
static const VOICE_PARAM& Media(void* param) { return *static_cast<VOICE_PARAM*>(param); }
static void Change(int callId, int32_t direction)
{
    if (const auto voice = g_voices.find(callId); voice != g_voices.end())
        voice->second = direction;
}
void voice_StartTalk(int callId, void* param, bool, int)
{
    tell("voice start", callId);
    // The start is logged even when no stream begins. emplace keeps an entry that is already
    // there, so a second start leaves the direction as it was; voice_ResetTalk is the way to
    // change it.
    if (*Media(param).audioRemoteIP)
        g_voices.emplace(callId, Media(param).audioDirection);
}
void voice_StopTalk(int callId)
{
    tell("voice stop", callId);
    g_voices.erase(callId);
}
void voice_ResetTalk(void* param, int callId)
{
    tell("voice reset", callId);
    Change(callId, Media(param).audioDirection);
}
void voice_Hold(int callId)
{
    constexpr int32_t kNone = 3;
    tell("voice hold", callId);
    Change(callId, kNone);
}
void voice_StartConf(int count, int*, int, bool) { tell("voice conference", count); }
void voice_StopConf(int, int*, int)
{
    tell("voice conference end");
    // Ends every stream, not just those of the conference, so a call that goes on must be started
    // again before Heard shows it.
    g_voices.clear();
}
void voice_SetFarMute(int callId, void* param, bool mute)
{
    constexpr int32_t kSendOnly = 1;
    tell("voice far mute", callId, mute);
    // Muting sets the lowest bit: direction 0 becomes 1, and 2 becomes 3. Lifting the mute takes
    // the direction from param and not the one before, so a stream that voice_Hold put on 3 goes
    // back to what param says.
    Change(callId, Media(param).audioDirection | (mute ? kSendOnly : 0));
}
// Lists the streams by rising call id, with the direction, which must be 0 to 3, as the index into
// words. With call 100 at direction 0, 101 at 1 and 102 at 3 the result is "100 [101]": the last
// one has an empty word, so it adds no blank either.
std::string CallTest::Heard()
{
    std::string heard;
    for (const auto& [callId, direction] : g_voices) {
        const std::string call = std::to_string(callId), words[] = {call, "[" + call + "]", "(" + call + ")", ""};
        heard += (heard.empty() || words[direction].empty() ? "" : " ") + words[direction];
    }
    return heard;
}

void voice_SetMuteVoice(int callId, bool mute) { tell("voice mute", callId, mute); }
void voice_SendRemoteDTMF(int callId, int digit, DTMF_DIR) { tell("voice dtmf", callId, digit); }
void voice_PlayDTMF(int key, bool) { tell("key", key); }
void voice_PlayTone(TONE_TYPE tone, int, CHANNEL_MODE channel, int)
{
    channel == CHANNEL_AUTO ? tell("tone", tone) : tell("tone", tone, channel);
}
void voice_StopTone(TONE_TYPE tone) { tell("tone stop", tone); }
void voice_PlayRing(const std::string& path) { CallTest::Tell("ring " + path); }
void voice_StopRing() { tell("ring stop"); }
void voice_SwitchEHSStatus() { tell("headset"); }
void voice_SwitchChannel(CHANNEL_MODE mode) { tell("channel", mode); }

int ledlamp::ledlamp_PostEvent(LAMP_EVENTTYPE event, bool on)
{
    tell("lamp", event, on);
    return 1;
}

bool ActionUR_SendUrl(int event)
{
    tell("url", event);
    return true;
}

bool ActionUR_SendUrlAndData(int event, const ActionUrlData&)
{
    tell("url", event);
    return true;
}

void CallLog_AddLog(const CallLogAddItemData* data)
{
    const std::string target = data->forwardNumber.empty() ? "" : " to " + data->forwardNumber;
    CallTest::Tell("log " + std::to_string(data->type) + " " + data->localUser + " " + data->remoteNumber + target +
                   (target.empty() || !data->isNews ? "" : ", news"));
}

void talkUI_UpdateWnd(DataLogic2UI& data) { CallTest::Tell("screen " + data.strDlgName); }
void talkUI_UpdateErrorInfo(Error_Info& error) { CallTest::Tell("screen error " + error.strText); }
void talkUI_Tell(const std::string& news) { CallTest::Tell("news " + news); }
void talkUI_UpdateChannelIcon() {}
void talkUI_ChangeUI(int) {}
void talkUI_DestroyUI(int) {}
std::string talkUI_GetInputChar(const char*, int key) { return key < 128 ? std::string(1, char(key)) : ""; }

std::string talkUI_GetInputContent() { return CallTest::neighbours.input; }
bool talkUI_GetMarked(int, DialTarget& party)
{
    party = CallTest::neighbours.marked;
    return !party.strNumber.empty();
}
bool voice_GetHandsetStatus() { return CallTest::neighbours.lifted; }
CHANNEL_MODE voice_GetCurrentChannel() { return CallTest::neighbours.rings ? CHANNEL_RING : CHANNEL_IDLE; }
int netIsNetworkReady() { return CallTest::neighbours.network; }
bool TaskAction_ExecAction(NS_TA::CTaskAction* action)
{
    CallTest::neighbours.download = action;
    return CallTest::neighbours.workerTakes;
}

void UIManager_ReturnToIdle(bool) {}
bool UIManager_IsInPage() { return CallTest::neighbours.page; }
void xmlbrowser_HideXmlBrowser(bool keepHidden) { CallTest::Tell(keepHidden ? "browser hidden" : "browser free"); }
void SettingUI_VoiceMailCallOut(int) {}

extern "C" bool Directory_IsBlackContact(const char*) { return CallTest::neighbours.blacklisted; }
std::string Directory_GetContactRingByNumber(const char*, const char*) { return CallTest::neighbours.contactRing; }

CDssKey* CDssKeyManager::GetDsskeyInfoByKeyIndex(int key) const
{
    const auto& keys = CallTest::neighbours.keys;
    return key >= 0 && key < static_cast<int>(keys.size()) ? keys[key].get() : nullptr;
}
std::string CDssKeyManager::GetNameOfParty(const std::string& number) const
{
    // operator[] adds an empty entry for an unknown number, so such a party simply has an empty
    // name.
    return CallTest::neighbours.parties[number];
}
void dsskeyUI_TurnOnLight(int key, DSS_KEY_COLOR_TYPE, DSS_KEY_FLUSH_TYPE, int, int) { tell("key on", key); }
void dsskeyUI_TurnOffLight(int key, int) { tell("key off", key); }

int dnd_IsDNDOn(int) { return CallTest::neighbours.doNotDisturb; }
int dnd_IsDNDSync(int) { return CallTest::neighbours.serverRefuses; }
int fwd_IsForwardOn(int, int type) { return CallTest::neighbours.forward == type; }
const FWDElem* fwd_GetFWDElemData(int, ForwardType)
{
    static const FWDElem element{true, "300", {}, 2};
    return &element;
}
int fwd_GetCallForwardTarget(int account, int type, std::string& target)
{
    if (!fwd_IsForwardOn(account, type))
        return 0;
    target = "3-00";
    return 1;
}

static std::string AddressOf(const PAGING_PARAM_T* page)
{
    return textOf(page->remoteIP) + ":" + std::to_string(page->remotePort);
}
int paging_init() { return 0; }
void paging_exit() {}
void paging_set_event_callback(int, void (*)(PAGING_PARAM_T*)) {}

int paging_add_listen(PAGING_PARAM_T* page)
{
    CallTest::Tell("listen " + AddressOf(page));
    return 0;
}

int paging_remove_listen(PAGING_PARAM_T* page)
{
    CallTest::Tell("listen no more " + AddressOf(page));
    return 0;
}

int paging_start(PAGING_PARAM_T* page)
{
    CallTest::Tell("page " + AddressOf(page));
    return 0;
}

int paging_stop(PAGING_PARAM_T* page, STOPPAGE reason)
{
    CallTest::Tell("page stop " + AddressOf(page) + " " + std::to_string(reason));
    return 0;
}

void bsSCA_SeizeLine(CCallInfo* call, bool seize)
{
    if (call->m_bCheckBLA && std::exchange(call->m_bBLASeized, seize) != seize)
        tell("line", seize);
}
bool bsSCA_BeNeedToSeizeLine(int, int) { return true; }
int bsSCA_GetFirstFreeIndex(int) { return 2; }

unsigned etlGetTickCount() { return g_clock.Now(); }

void CallTest::Pass(int ms)
{
    // CDeleteManager is offered each timer first, and core gets it only if that returns false.
    g_clock.Pass(ms, [this](uintptr_t timer) { CDeleteManager::OnTimer(timer) || core.OnTimer(timer); });
}

// The phone

namespace {
std::map<std::string, std::string> g_settings;  // before the test changed them

// Set up once before the first test and torn down after the last, so all tests share its accounts:
// a test that alters one must put it back itself. Account 0 becomes user0 with register name 100,
// account 1 user1 with 101.
class Phone : public testing::Environment {
    void SetUp() override
    {
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread());
        g_etlSleep = [](int) {};
        pathCreateDirectory("/config/data");
        configParser_Init();
        for (const int id : {0, 1}) {
            const auto set = [id](const char* key, const std::string& value) {
                configParser_SetConfigString(configParser_GetAccountConfigName(key, id), value);
            };
            set("AccountEnable", "1");
            set("AccountUserName", "user" + std::to_string(id));
            set("AccountRegisterName", "10" + std::to_string(id));
            set("AccountSIPServerHost", "pbx");
        }
        CAccountManager::GetInstance()->InitializeObject();
        for (const int id : {0, 1})
            CAccountManager::GetInstance()->GetAccountByAccountId(id)->SetAccountState(LINE_REGISTERED);
    }
    void TearDown() override
    {
        CDeleteManager::DeleteTraget();
        uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(EtlMsgHandler_GuiThread());
    }
};
// The test framework takes ownership of the environment and deletes it, so nothing here may do so.
testing::Environment* const g_phone = testing::AddGlobalTestEnvironment(new Phone);
}

CallTest::CallTest()
{
    // Must come before g_told is cleared: the assignment destroys the keys of the last test, which
    // can still write to the log, and those lines would otherwise show up in this test.
    neighbours = {};
    g_told.clear();
    g_voices.clear();
}

CallTest::~CallTest()
{
    for (const auto& [key, value] : std::exchange(g_settings, {}))
        configParser_SetConfigString(key, value);
}

void CallTest::Set(const std::string& key, const std::string& value)
{
    // emplace does nothing for a key that is already there, so the value from before the first
    // change is kept. With "1" at the start, setting "2" and then "3" still brings back "1" in the
    // destructor.
    g_settings.emplace(key, configParser_GetConfigString(key));
    configParser_SetConfigString(key, value);
}

void CallTest::SetLine(const char* key, int account, const std::string& value)
{
    Set(configParser_GetAccountConfigName(key, account), value);
}

CSingleSession* CallTest::Call(ROUTINE_STATE state, const RoutineData& data)
{
    CSingleSession* const call = core.Sessions().NewSession();
    CCallInfo* const info = call->GetCallInfo();
    info->m_pSipAccount = CAccountManager::GetInstance()->GetAccountByAccountId(0);
    info->m_iCallID = 99 + core.Sessions().GetSessionListSize(false);
    info->m_eCallType = CALL_TYPE_OUT;
    call->EnterRoutine(state, data);
    core.Sessions().SetFocusSession(call);
    return call;
}

bool CallTest::Sip(uint32_t id, const CSingleSession* call, intptr_t lParam, const std::string& data)
{
    msgObject msg(id, call->GetCallInfo()->m_iCallID, lParam, static_cast<int>(data.size()), data.data());
    return core.OnSIPMsg(msg);
}

bool CallTest::Sip(uint32_t id, const CSingleSession* call, intptr_t lParam, VOICE_PARAM media)
{
    setText(media.audioRemoteIP, "10.0.0.9");
    // The explicit template argument picks the general Sip for structures; without it this
    // overload would call itself without end. The address makes voice_StartTalk begin a stream,
    // and as media is a copy, the caller's parameters stay unchanged.
    return Sip<VOICE_PARAM>(id, call, lParam, media);
}

bool CallTest::Act(CSingleSession* call, TALK_ACTION_TYPE action, unsigned wParam, TalkActionData data)
{
    DataUI2Logic sent;
    sent.eAction = action;
    sent.wParam = wParam;
    sent.pData = data;
    return core.ProcessAction(call->GetSessionID(), sent);
}
