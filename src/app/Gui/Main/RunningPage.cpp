/*
 * Shows a status page with rows for the voice engine, the SIP client, the network and the lines,
 * and repeats the line states on the line keys. Once a second Refresh looks up threads, address
 * and settings afresh and combines them with g_lineStates, which the message handler OnLineState
 * fills. When the SIP client's thread changes, the remembered states are dropped and asked for
 * again. Init registers the handler and Uninit must take it away.
 */
#include "RunningPage.h"
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include "DeviceLib.h"
#include "InputHook.h"
#include "LineKeyPanel.h"
#include "MainWnd.h"
#include "Theme.h"
#include "UIKernel.h"
#include "configParser.h"
#include "etlMsgHandler.h"

// Must equal the number of rows the constructor adds before the lines, because eventFilter uses it
// to find a line's row.
constexpr int kServices = 3;                    // rows before the lines

// A label with a lamp at its left edge; the indent keeps the text clear of the lamp.
class CStateText : public QLabel {
public:
    explicit CStateText(QWidget* page) : QLabel(page) { setIndent(12); }
    void Show(theme::Lamp lamp, const QString& text)
    {
        m_lamp = lamp;
        setText(text);
        // Needed when only the lamp changes: QLabel does not repaint for a text it already shows.
        update();
    }

protected:
    void paintEvent(QPaintEvent* event) override
    {
        QLabel::paintEvent(event);
        QPainter painter(this);
        theme::DrawLamp(painter, {contentsRect().left(), height() / 2 - 6}, m_lamp, palette());
    }

private:
    theme::Lamp m_lamp = theme::kDarkLamp;
};

// The first entry is also the fallback in ShowLine for a state not listed, so "Off" has to stay
// first.
static const struct { int state; theme::Lamp lamp; const char* text; } kLineStates[] = {
    {LINE_DISABLED,     theme::kDarkLamp,   "Off"},
    {LINE_REGISTERING,  theme::kOrangeLamp, "Registering"},
    {LINE_REGISTERED,   theme::kGreenLamp,  "Registered"},
    {LINE_FAILED,       theme::kRedLamp,    "Refused by the server"},
    {LINE_UNREGISTERED, theme::kDarkLamp,   "Not registered"},
};

// ShowLine indexes this without a check, so m_lines must not have more than six entries.
static std::array<int, 6> g_lineStates;         // as the SIP client last said

// Only stores the state; the next Refresh displays it. A line number of 6 or more is ignored.
static int OnLineState(msgObject& msg)
{
    if (msg.wParam < g_lineStates.size())
        g_lineStates[msg.wParam] = int(msg.lParam);
    return 0;
}

static std::string AccountText(const char* key, int line)
{
    return configParser_GetConfigString(configParser_GetAccountConfigName(key, line));
}

static bool IsLineOn(int line)
{
    return configParser_GetConfigInt(configParser_GetAccountConfigName("AccountEnable", line)) == 1;
}

CRunningPage::CRunningPage()
    : m_engine(new CStateText(this)), m_sipClient(new CStateText(this)), m_network(new CStateText(this))
{
    m_windowType = WINDOW_IDLE;
    SetTitle("Phone");
    QVector<QWidgetPair> rows = {{"Voice engine", m_engine}, {"SIP client", m_sipClient}, {"Network", m_network}};
    for (int line = 0; line < int(m_lines.size()); ++line) {
        m_lines[line] = new CStateText(this);
        rows.append({QString("Line %1").arg(line + 1), m_lines[line]});
    }
    AddWidget(rows, true, true);
}

void CRunningPage::Init()
{
    // Registered before Refresh asks for the line states, so that no answer is missed.
    EtlMsgHandler_RegisterMsgHandle(PHONE_MSG_LINE_STATE, PHONE_MSG_LINE_STATE, OnLineState);
    GetMainWndInstance()->LineKeys()->Open();
    Refresh();
    startTimer(1000);
}

void CRunningPage::Uninit()
{
    EtlMsgHandler_UnregisterMsgHandle(PHONE_MSG_LINE_STATE, PHONE_MSG_LINE_STATE, OnLineState);
}

void CRunningPage::timerEvent(QTimerEvent*) { Refresh(); }

static void ShowService(CStateText* row, unsigned thread)
{
    row->Show(thread ? theme::kGreenLamp : theme::kDarkLamp, thread ? "Running" : "Not running");
}

void CRunningPage::Refresh()
{
    ShowService(m_engine, msgGetThreadByName("vaServer"));
    const unsigned sipThread = msgGetThreadByName("app_sipServer");
    ShowService(m_sipClient, sipThread);
    // exchange stores the new id and returns the old one, so this is true once per start, restart
    // or stop: 0 to 57 asks for the states, 57 to 57 does not.
    if (sipThread != std::exchange(m_sipThread, sipThread))
        AskForLineStates();

    EtlText address;
    const bool ready = netGetWanIP(address);
    m_network->Show(ready ? theme::kGreenLamp : theme::kRedLamp, ready ? toQString(address) : "No address");
    for (int line = 0; line < int(m_lines.size()); ++line)
        ShowLine(line);

    // The time is already local, so gmtime is used; localtime would shift it a second time. The
    // buffer holds "23:59" and its terminator.
    const time_t now = netGetLocalTime();
    char clock[6];
    strftime(clock, sizeof clock, "%H:%M", gmtime(&now));
    GetMainWndInstance()->SetStatusText(clock);
}

// A SIP client that has just started reports the lines when it registers them.
void CRunningPage::AskForLineStates()
{
    g_lineStates.fill(LINE_DISABLED);
    // Without a SIP client the loop ends at once and the lines stay at LINE_DISABLED.
    for (int line = 0; m_sipThread && line < int(m_lines.size()); ++line) {
        const std::string thread = "app_sipClient" + std::to_string(line);
        if (IsLineOn(line))
            msgPostMsgToThread(msgGetThreadByName(thread.c_str()), SIP_REQ_REGISTER, line, 0);
    }
}

void CRunningPage::ShowLine(int line)
{
    // The setting outranks the client's last report, so a line switched off shows "Off" even if it
    // was registered.
    const int state = IsLineOn(line) ? g_lineStates[line] : LINE_DISABLED;
    const auto* shown = std::find_if(std::begin(kLineStates), std::end(kLineStates),
                                     [=](const auto& candidate) { return candidate.state == state; });
    if (shown == std::end(kLineStates))
        shown = kLineStates;
    m_lines[line]->Show(shown->lamp, shown->text);

    const std::string label = AccountText("AccountLabel", line);
    const QString name = label.empty() ? QString("Line %1").arg(line + 1) : toQString(label);
    GetMainWndInstance()->LineKeys()->SetFace(line, {line, name, shown->lamp + 1});
}

bool CRunningPage::eventFilter(QObject* object, QEvent* event)
{
    const int line = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() - PHONE_KEY_LINE1 : -1;
    if (line < 0 || line >= int(m_lines.size()))
        return CDlgBaseSubPage::eventFilter(object, event);
    m_pFrame->SetCurrentIndex(kServices + line, true);
    return true;
}
