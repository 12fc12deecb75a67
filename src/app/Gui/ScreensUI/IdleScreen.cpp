#include "IdleScreen.h"
#include <QImageReader>
#include <QKeyEvent>
#include <QPainter>
#include <algorithm>
#include <functional>
#include "AccountManager.h"
#include "BaseUI.h"
#include "DeviceLib.h"
#include "IdleLines.h"
#include "IdlePopups.h"
#include "IdleScreenUI.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "Language.h"
#include "MainWnd.h"
#include "Pages/Icons.h"
#include "Pages/Page.h"
#include "Pages/PageHelp.h"
#include "ScreenSaver.h"
#include "StatusItems.h"
#include "StyleUI.h"
#include "TalkUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "keypanel.h"
#include "phonekit.h"
#include "prefs.h"
#include "standin.h"

constexpr int kStatesLeft = 280, kStatesTop = 11;
constexpr int kServerTop = 134;                 // below the separator line
constexpr int kStatesAbove = 4, kStates = 6;    // lines that fit above a logo or server lines, and without them

CIdleScreen::CIdleScreen()
    : m_states(new CIdleLines("labStates", this)), m_server(new CIdleLines("labXml", this)),
      m_serverView(new CScrollPage(this))
{
    m_windowType = WINDOW_IDLE;
    resize(RECT_ZERO.size());
    m_states->setGeometry(kStatesLeft, kStatesTop, width() - kStatesLeft - theme::kMargin, 0);
    m_serverView->setGeometry(theme::kMargin, kServerTop, width() - 2 * theme::kMargin, height() - kServerTop);
    m_server->resize(m_serverView->width() - theme::kMargin, 0);
    m_serverView->SetChildPage(m_server, 0, false);
    m_serverView->hide();
    connect(GetMainWndInstance(), &CMainWnd::ScreenChanged, this, [] { screenSaver_End(); });
    ShowTime();
    startTimer(1000);
}

// ---- What it shows

void CIdleScreen::timerEvent(QTimerEvent*)
{
    ShowTime();
    if (m_isLocked != keyGuard_IsLock())
        Refresh();
    if (UIManager_IsOpen(WINDOW_TALK) || UIManager_IsOpen(WINDOW_WIZARD))
        screenSaver_Postpone();
    else
        screenSaver_Check();
}

void CIdleScreen::ShowTime()
{
    static const char* const kDates[] = {"%A, %B %-d",   "%A, %d-%b-%Y", "%A, %Y-%m-%d", "%A, %d/%m/%Y",
                                         "%A, %m/%d/%y", "%A, %d %b %Y", "%A, %-d %B"};      // by the user's format
    const time_t now = netGetLocalTime();
    const tm* day = gmtime(&now);
    const QString time = toQString(GetHourMinute(day->tm_hour, day->tm_min));
    char date[64];
    strftime(date, sizeof date, kDates[std::clamp(Setting_GetCurDateFormatType(), 0, 6)], day);
    if (m_time == time && m_date == date)
        return;
    if (auto* page = dynamic_cast<CPage*>(UIManager_GetTopWindow()); page && m_date != date && !page->HasInput())
        page->Reload();                         // it may show "Today"
    m_time = time;
    m_date = date;
    GetMainWndInstance()->SetClock(m_time);
    update();
}

// Returns the line that is used for calls, or why there is none.
static std::string DefaultLineTitle()
{
    if (const CAccount* line = CAccountManager::GetInstance()->GetDefaultAccount())
        return LineTitle(*line);
    std::list<CAccount> lines;
    CAccountManager::GetInstance()->GetAccountList(lines, true);
    const auto first = std::find_if(lines.begin(), lines.end(), std::mem_fn(&CAccount::IsAccountEnable));
    return first == lines.end() ? "No line" : LineTitle(*first) + " · " + LineState(first->GetAccountId());
}

void CIdleScreen::Refresh()
{
    const std::string wallpaper = Setting_GetCurrentWallpaper();
    m_wallpaper = wallpaper == CommonUnits_GetDefaultWallpaper() ? "" : wallpaper;
    const int logo = configParser_GetConfigInt("LCDLogo");
    m_textLogo = logo == 1 ? toQString(configParser_GetConfigString("TextLogo")) : "";
    m_logo = logo == 2 && pathFileExist("/config/Pics/logo.dob") ? "/config/Pics/logo.dob" : "";
    m_isLocked = keyGuard_IsLock();
    SetTitle(toQString(DefaultLineTitle()));
    ShowStates();
    ShowKeys();
    idlePopups_Update();
    update();
}

static std::vector<IdleLine> ReadStates()
{
    std::vector<IdleLine> lines;
    if (keyGuard_IsLock())
        lines.push_back({"Locked", "menu/lock", "keyguard_unlock"});
    for (const ListRow& row : statusItem_Rows())
        lines.push_back({toQString(row.text), row.icon, row.As<const char*>()});
    return lines;
}

void CIdleScreen::ShowStates()
{
    std::vector<IdleLine> lines = ReadStates();
    QStringList texts;
    for (const IdleLine& line : lines)
        texts += line.text;
    const std::string shown = texts.join(", ").toStdString();
    if (shown != m_recorded)
        standin_record("status %s", shown.c_str());
    m_recorded = shown;

    const bool isFree = m_serverView->isHidden() && m_textLogo.isEmpty() && m_logo.empty();
    const size_t places = isFree ? kStates : kStatesAbove;
    if (lines.size() > places) {
        const QString more = QString("%1 more").arg(lines.size() - places + 1);
        lines.resize(places - 1);
        lines.push_back({more, "menu/status", "notices"});
    }
    m_states->Show(lines);
}

void CIdleScreen::ShowKeys()
{
    InitSoftKeyData();
    for (int place = 0; place < int(m_softkeys.size()); ++place) {
        std::string label, action;
        bool isDefault = false;
        if (!CommonUnits_GetProgramablekeyInfo(PHONE_KEY_HOTKEY1 + place, label, action, isDefault))
            continue;
        m_softkeys[place].action = action;
        m_softkeys[place].label = toQString(label);
        if (isDefault)
            m_softkeys[place].label = GetLanguageHelper()->TranslateKeyLabel(m_softkeys[place].label);
        if (action == "DND" || action == "FWD")                 // a late press of "End Call" must not turn it on
            m_softkeys[place].pressAction = {action, CPressAction::REJECTS_ALL};
    }
    GetMainWndInstance()->DrawSoftkey(this);
}

void CIdleScreen::ShowServerLines(const std::vector<CustomNotify>& lines)
{
    static const QRgb kColours[] = {0xffffffff, 0xff000000, 0xffe2574c, 0xff4cc38a, 0xffb58252, 0xff5aaeea,
                                    0xffd07ad0, 0xff52c4c4, 0xffa9b6c3, 0xff7f8b96, 0xfff0857c, 0xff7ddcae,
                                    0xfff0d040, 0xff8cc8f4, 0xffe2a2e2, 0xff8ce0e0};
    static const int kSizes[] = {15, 18, 22, 28};
    std::vector<IdleLine> rows;
    for (const CustomNotify& line : lines) {
        const int alignment = line.align == TEXT_ALIGN_LEFT    ? Qt::AlignLeft
                              : line.align == TEXT_ALIGN_RIGHT ? Qt::AlignRight
                                                               : Qt::AlignHCenter;
        const QColor colour = line.color >= 0 && line.color < int(std::size(kColours))
                                  ? theme::Readable(QColor(kColours[line.color]), palette().color(QPalette::Window))
                                  : palette().color(theme::kQuietText);
        rows.push_back({toQString(line.text), line.icon, "", kSizes[std::clamp<int>(line.size, 0, 3)], alignment,
                        colour});
    }
    m_serverView->setVisible(!rows.empty());
    m_server->Show(rows);
    m_serverView->ScrollBy(-m_server->height());
    ShowStates();
    update();
}

void CIdleScreen::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    if (!m_wallpaper.empty()) {
        DrawIcon(painter, rect(), m_wallpaper);
        painter.fillRect(rect(), QColor(0, 0, 0, 140));         // so that texts can be read on it
    }
    const QRect time(theme::kMargin, 6, kStatesLeft - 2 * theme::kMargin, 80);
    QFont font = MakeUIFont(68, 50);
    const int width = QFontMetrics(font).horizontalAdvance(m_time);
    if (width > time.width())
        font = MakeUIFont(68 * time.width() / width, 50);
    painter.setFont(font);
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(time, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextDontClip, m_time);
    painter.setFont(MakeUIFont(18, 50));
    painter.setPen(palette().color(m_wallpaper.empty() ? theme::kQuietText : QPalette::WindowText));
    theme::DrawText(painter, {theme::kMargin + 4, 88, time.width(), 28}, Qt::AlignVCenter, m_date);
    if (m_serverView->isHidden())
        return DrawLogo(painter);
    painter.fillRect(theme::kMargin, kServerTop - 5, this->width() - 2 * theme::kMargin, 1,
                     palette().color(QPalette::Button));
}

void CIdleScreen::DrawLogo(QPainter& painter) const
{
    QRect place = m_serverView->geometry().adjusted(0, 0, 0, -8);
    painter.setFont(MakeUIFont(28, 50));
    painter.setPen(palette().color(QPalette::WindowText));
    theme::DrawText(painter, place, Qt::AlignCenter, m_textLogo);
    if (m_logo.empty())
        return;
    const QSize size = QImageReader(toQString(m_logo)).size();
    const QPoint centre = place.center();
    place.setSize(size.boundedTo(size.scaled(place.size(), Qt::KeepAspectRatio)));
    place.moveCenter(centre);
    DrawIcon(painter, place, m_logo);
}

// ---- What the user does

void CIdleScreen::OnFocusChanged(bool onTop)
{
    if (!onTop)
        return;
    Refresh();
    if (dsskey_BeNeedShowPickupMenu())
        talkUI_EnterPickupMenu();
    if (accessCtr_NeedRequest())
        IdleScreenUI_PopupRemoteControlMessage();
}

bool CIdleScreen::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (BeginsNumber(key)) {
        talkLogic_EnterPredialUI(key, -1);
        return true;
    }
    if (keyGuard_IsLock() && !voice_IsChannelKey(key) && !CommonUnits_IsEmergencyKey(key)) {
        BaseUI_CreateSubPage("keyguard_unlock", 0);
        return true;
    }
    return CommonUnits_OnProgramablekeyProcess(key);
}
