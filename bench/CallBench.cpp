// How long a call takes through the user interface, with 1,000 contacts and 6 lines: from the SIP client's message to
// the painted screen, and from the key press to the SIP client's request. Each is compared with a chain of plain Qt
// signals that paints a label or wakes the other thread. Both paint without a display.
#include <benchmark/benchmark.h>
#include <QEventLoop>
#include <QLabel>
#include <QThread>
#include <QTimer>
#include <atomic>
#include <chrono>
#include "AccountManager.h"
#include "FeatureUI.h"
#include "IdleScreenUI.h"
#include "InputHook.h"
#include "KeypanelUI.h"
#include "MainWnd.h"
#include "PhonebookRecords.h"
#include "StyleUI.h"
#include "TalkUI.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "XmlFile.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "etlFile.h"
#include "etlLock.h"
#include "keypanel.h"
#include "networkInfo.h"
#include "phonekit.h"
#include "startup.h"

namespace {

constexpr int kLines = 6, kContacts = 1000;
using Clock = std::chrono::steady_clock;

std::atomic<int> g_requested{0};               // calls that the SIP client was asked to place

int PlaySipClient(msgObject& msg)
{
    if (msg.id == SIP_REQ_INVITE)
        ++g_requested;
    return 0;
}

std::string NumberOf(int contact) { return std::to_string(10000 + contact); }

void LayFiles()
{
    pathCreateDirectory("/config/data");
    configParser_Init();
    for (int line = 0; line < kLines; ++line) {
        const auto set = [line](const char* key, const std::string& value) {
            configParser_SetConfigString(configParser_GetAccountConfigName(key, line), value);
        };
        set("AccountEnable", "1");
        set("AccountUserName", "20" + std::to_string(line));
        set("AccountSIPServerHost", "pbx");
    }
    std::vector<StoredContact> contacts(kContacts);
    for (int i = 0; i < kContacts; ++i) {
        contacts[i].name = "Contact " + std::to_string(i);
        contacts[i].officeNumber = NumberOf(i);
        contacts[i].groupId = kAllContacts;
    }
    SaveXmlFile(FileOf(contacts), "/config/data/contact_list.xml");
}

// Fills the record as netkeeper would.
void PlugCable()
{
    auto* network = static_cast<NetworkInfo*>(chNamedObjectManager::GetNamedObject("networkInfo", sizeof(NetworkInfo)));
    network->ipv4State = 2;
    network->link = 1;
}

// Starts the parts of phoneui that calls need.
void StartPhone()
{
    static int count = 1;
    static char name[] = "phoneui";
    static char* names[] = {name, nullptr};
    if (qApp)
        return;
    qputenv("QT_QPA_PLATFORM", "offscreen");
    LayFiles();
    PlugCable();
    QApplication::setStyle(new qM5XStyle);
    new QDSKApplication(count, names);
    msgLaunchCallbackWorkThread("vaServer", [](msgObject&) { return 0; });
    for (int line = 0; line < kLines; ++line)
        msgLaunchCallbackWorkThread(("app_sipClient" + std::to_string(line)).c_str(), PlaySipClient);

    voice_Init();
    Idle_RegisterDlgClass();
    dsskeyUI_RegisterDlgClass();
    talkUI_Init();
    CommonUnits_Init();
    Directory_PreLoadConfigureFile();
    Directory_RegisterMessage();
    CAccountManager::GetInstance()->InitializeObject();
    UIManager_Init();
    UIManager_SetMainWnd(GetMainWndInstance());
    dsskey_Init();
    for (int line = 0; line < kLines; ++line)
        CAccountManager::GetInstance()->GetAccountByAccountId(line)->SetAccountState(LINE_REGISTERED);
    UIManager_UpdateWnd(UIManager_CreatePrivateDlg("CDlgIdleScreen", ""));
    inputHook_EnableHook(1);
    g_bAfterInit = true;
}

// Runs the event loop until the widget of this name has been painted.
class Painted : public QObject {
public:
    explicit Painted(const char* name) : m_name(name) { qApp->installEventFilter(this); }
    bool eventFilter(QObject* object, QEvent* event) override
    {
        m_seen |= event->type() == QEvent::Paint && object->objectName() == m_name;
        return false;
    }
    void Wait() const
    {
        while (!m_seen)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }

private:
    const QString m_name;
    bool m_seen = false;
};

// Nested loops, since processEvents() does not delete closed dialogs.
void Settle()
{
    for (int i = 0; i < 3; ++i) {
        QEventLoop loop;
        QTimer::singleShot(0, &loop, &QEventLoop::quit);
        loop.exec();
    }
}

template <class Step>
void Time(benchmark::State& state, Step step)
{
    const auto begin = Clock::now();
    step();
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - begin).count());
}

void Ringing_screen(benchmark::State& state)
{
    StartPhone();
    const unsigned phone = msgGetThreadByName("app_phoneui");
    int call = 0;
    for (auto _ : state) {
        sipua_ext_user_info_t caller{};
        strcpy(caller.user, NumberOf(++call % kContacts).c_str());
        strcpy(caller.server, "pbx");
        const Painted screen("CDlgRingingUI");
        Time(state, [&] {
            msgPostMsgToThreadEx(phone, PHONE_MSG_CALL_INCOME, call, call % kLines, sizeof caller, &caller);
            screen.Wait();
        });
        talkLogic_ExitSession(call);
        Settle();
    }
}
BENCHMARK(Ringing_screen)->UseManualTime()->Unit(benchmark::kMicrosecond);

// As many steps as a call has between message and screen: client, manager, session, state, screen. Each step signals by
// a new object name.
class Chain {
public:
    Chain()
    {
        for (int i = 0; i + 1 < kSteps; ++i)
            QObject::connect(&m_steps[i], &QObject::objectNameChanged, &m_steps[i + 1],
                             [next = &m_steps[i + 1]](const QString& text) { next->setObjectName(text); });
    }
    QObject& First() { return m_steps[0]; }
    QObject& Last() { return m_steps[kSteps - 1]; }

private:
    static constexpr int kSteps = 5;
    QObject m_steps[kSteps];
};

void Ringing_screen_Qt(benchmark::State& state)
{
    StartPhone();
    QLabel label;
    label.setObjectName("label");
    label.resize(480, 340);
    label.show();
    Chain chain;
    QObject::connect(&chain.Last(), &QObject::objectNameChanged, &label, &QLabel::setText);
    Settle();
    int call = 0;
    for (auto _ : state) {
        const Painted screen("label");
        Time(state, [&] {
            QMetaObject::invokeMethod(
                &label, [&] { chain.First().setObjectName(QString::number(++call)); }, Qt::QueuedConnection);
            screen.Wait();
        });
    }
}
BENCHMARK(Ringing_screen_Qt)->UseManualTime()->Unit(benchmark::kMicrosecond);

void WaitForRequest(int count)
{
    while (g_requested.load(std::memory_order_acquire) != count) {
    }
}

void Key_to_request(benchmark::State& state)
{
    StartPhone();
    int count = g_requested = 0;
    for (auto _ : state) {
        for (const char digit : {'1', '0', '0', '0', '5'}) {
            inputHook_SendKey(digit, true);
            inputHook_SendKey(digit, false);
        }
        Settle();
        Time(state, [&] {
            inputHook_SendKey(PHONE_KEY_OK, true);
            WaitForRequest(++count);
        });
        inputHook_SendKey(PHONE_KEY_OK, false);
        talkLogic_ExitFocusSession();
        Settle();
    }
}
BENCHMARK(Key_to_request)->UseManualTime()->Unit(benchmark::kMicrosecond);

void Key_to_request_Qt(benchmark::State& state)
{
    StartPhone();
    QThread client;
    QObject receiver;
    receiver.moveToThread(&client);
    client.start();
    Chain chain;
    QObject::connect(&chain.Last(), &QObject::objectNameChanged, &receiver, [] { ++g_requested; },
                     Qt::QueuedConnection);
    int count = g_requested = 0;
    for (auto _ : state)
        Time(state, [&] {
            chain.First().setObjectName(QString::number(++count));
            WaitForRequest(count);
        });
    client.quit();
    client.wait();
}
BENCHMARK(Key_to_request_Qt)->UseManualTime()->Unit(benchmark::kMicrosecond);

}
