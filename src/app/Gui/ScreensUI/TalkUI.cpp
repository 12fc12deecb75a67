#include "TalkUI.h"
#include <QApplication>
#include <QTimer>
#include <algorithm>
#include <map>
#include <set>
#include <utility>
#include "CallKeyActions.h"
#include "DelayedCall.h"
#include "InputHook.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "PhoneKeys.h"
#include "SessionManager.h"
#include "TalkScreen.h"
#include "TalklogicManager.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "etlBase.h"
#include "etlMsgHandler.h"
#include "messages.h"

constexpr int kNoticeMs = 4000, kMinNoticeMs = 1000;

static const char* const kTalkScreen = "CDlgTalkScreen";

static CTalkScreen* Screen() { return static_cast<CTalkScreen*>(UIManager_GetPrivateDlg(kTalkScreen)); }

// The talk screen also shows "Do not disturb".
static int OnStateChange(msgObject&)
{
    if (Screen())
        CTalklogicManager::GetInstance()->UpdateWnd(UPDATE_ALL);
    return 0;
}

void talkUI_Init()
{
    CDialogFactory::RegisterDialog(kTalkScreen, CTalkScreen::CreateInstance);
    phoneKeys_Init();
    CTalklogicManager::GetInstance()->Init();
    QObject::connect(GetMainWndInstance(), &CMainWnd::ScreenChanged, callKeyActions_Refresh);
    static const CMessageHandlers messages{{PHONESTATE_TOP_LIST_CHANGED, PHONESTATE_TOP_LIST_CHANGED, OnStateChange}};
    QObject::connect(qApp, &QCoreApplication::aboutToQuit, [] { CTalklogicManager::GetInstance()->Uninit(); });
}

std::string talkUI_GetTalkTimeBySessionId(int sessionId)
{
    CBaseSession* session = CSessionManager::GetInstance()->GetSession(sessionId);
    return session && session->IsTalkSession() ? session->GetTalkDuration() : "";
}

// ---- The screen

static void CloseScreen()
{
    if (CTalkScreen* screen = Screen()) {
        screen->Detach();
        UIManager_PutPrivateDlg(screen);
    }
}

static std::set<int> g_seenSessions;            // sessions at the last update that are still there

// True if the update only shows what is left after a call: its last screen, or an older session. False while somebody
// calls.
static bool IsLeftAfterCallEnd(int shownBefore, const DataLogic2UI& data)
{
    const bool wasThere = g_seenSessions.count(data.iSessionID) > 0, hasEnded = g_seenSessions.count(shownBefore) == 0;
    for (const CBaseSession* session : CSessionManager::GetInstance()->GetSessionList())
        g_seenSessions.insert(session->GetSessionID());
    return wasThere && (hasEnded || data.strDlgName == "CDlgFinishedUI") && data.caller == -1;
}

void talkUI_UpdateWnd(DataLogic2UI& data)
{
    callKeyActions_Update(data);
    if (data.iSessionID == -1)
        return CloseScreen();
    auto* screen = static_cast<CTalkScreen*>(UIManager_CreatePrivateDlg(kTalkScreen, ""));
    if (screen->SessionId() == data.iSessionID && !screen->Input().empty() && !data.pData.As<DataDial>())
        phoneKeys_NoteSent();
    const bool isLeftOver = IsLeftAfterCallEnd(screen->SessionId(), data), isNew = screen->Show(data);
    if (isLeftOver && UIManager_IsInPage())
        UIManager_PutBelowPages(screen);
    else if (isNew || UIManager_IsInIdle())
        UIManager_UpdateWnd(screen);
}

// Another session takes over the screen, so that the idle screen does not come up in between.
void talkUI_DestroyUI(int sessionId)
{
    CBaseSession* const session = CSessionManager::GetInstance()->GetSession(sessionId);
    if (session && !session->IsDialSession() && !CSessionManager::IsNotice(session))
        CPressGuard::OnCallEnd();
    g_seenSessions.erase(sessionId);
    if (!Screen() || Screen()->SessionId() != sessionId)
        return;
    if (CSessionManager::GetInstance()->GetSessionListSize(true) > 1)
        QTimer::singleShot(0, qApp, [] { CTalklogicManager::GetInstance()->UpdateWnd(UPDATE_ALL); });
    else
        CloseScreen();
}

void talkUI_ChangeUI(int) {}                    // the next update brings the new dialog

void talkUI_UpdateErrorInfo(Error_Info& error)
{
    static const char* const kTexts[] = {"This is not possible now.",
                                         "These calls cannot join: their voice codecs do not fit.",
                                         "These calls cannot join: only one of them is encrypted."};
    const size_t code = error.iCode > 0 && error.iCode < int(std::size(kTexts)) ? error.iCode : 0;
    const bool isForPress = error.strText.empty();              // other errors may come late, from a server
    const std::string& reason = isForPress ? kTexts[code] : error.strText;
    if (Screen())                               // a box would block the calls' keys
        return isForPress ? talkUI_TellHere(reason) : talkUI_Tell(reason);
    const QString text = toQString(reason);
    QTimer::singleShot(0, GetMainWndInstance(),
                       [=] { MsgBox_PopupMessageBox("", text, POPUPBOX_WARNING, 2000, "", "OK"); });
}

// Null if there is no window yet: a change of channel must not create it.
static CMainWnd* FindMainWnd()
{
    for (QWidget* window : QApplication::topLevelWidgets())
        if (auto* found = qobject_cast<CMainWnd*>(window))
            return found;
    return nullptr;
}

static void ShowChannel()
{
    static const std::map<CHANNEL_MODE, const char*> names = {
        {CHANNEL_RING, "Ring"},              {CHANNEL_HANDSET, "Handset"},          {CHANNEL_HANDFREE, "Speaker"},
        {CHANNEL_HANDFREE_MUTED, "Speaker"}, {CHANNEL_HANDFREE_ONLYMIC, "Speaker"}, {CHANNEL_HEADSET, "Headset"},
        {CHANNEL_GROUP, "Group"},            {CHANNEL_TWO_HEADSETS, "Headsets"},
    };
    const auto name = names.find(voice_GetCurrentChannel());
    if (CMainWnd* window = FindMainWnd())
        window->SetStatusText(name == names.end() ? "" : name->second);
}

static CDelayedCall& NoticeTimer()
{
    static auto* const end = new CDelayedCall(ShowChannel);
    return *end;
}

static QMetaObject::Connection g_noticeScreen;

void talkUI_Tell(const std::string& news)
{
    QObject::disconnect(g_noticeScreen);
    NoticeTimer().Start(kNoticeMs);
    GetMainWndInstance()->ShowNotice(toQString(news));
}

void talkUI_TellHere(const std::string& news)
{
    talkUI_Tell(news);
    const unsigned told = etlGetTickCount();
    g_noticeScreen = QObject::connect(GetMainWndInstance(), &CMainWnd::ScreenChanged, [=] {
        const int seen = static_cast<int>(etlGetTickCount() - told);
        if (NoticeTimer().IsRunning())
            NoticeTimer().Start(std::max(0, kMinNoticeMs - seen));
    });
}

void talkUI_UpdateChannelIcon()
{
    callKeyActions_Refresh();
    if (!NoticeTimer().IsRunning())
        ShowChannel();
}

// ---- Input

std::string talkUI_GetInputContent() { return Screen() ? Screen()->Input() : ""; }

bool talkUI_GetMarked(int sessionId, DialTarget& party)
{
    return UIManager_IsInTalk() && Screen()->SessionId() == sessionId && Screen()->GetMarked(party);
}

std::string talkUI_GetInputChar(const char*, int key) { return inputHook_TextOf(key); }
