/*
 * Covers the main window with a slide show once the time since the last use reaches the configured
 * timeout. screenSaver_Check compares the clock with g_lastUse, creates the single CPictures
 * widget when it is first needed and hands it a fresh list of pictures; from then on the widget's
 * own timer turns them. The show counts as on while the widget is shown and its list is not empty,
 * so a tap ends it by emptying the list, a moment before the widget itself goes away.
 */
#include "ScreenSaver.h"
#include <QBasicTimer>
#include <QPainter>
#include <QWidget>
#include <algorithm>
#include <chrono>
#include "DisplayController.h"
#include "MainWnd.h"
#include "Pages/Icons.h"
#include "PressGuard.h"
#include "phonekit.h"

class CPictures : public QWidget {
public:
    explicit CPictures(QWidget* window) : QWidget(window)
    {
        setObjectName("screenSaver");
        setGeometry(0, 0, 480, 272);
    }

    bool IsOn() const { return !isHidden() && !m_pictures.empty(); }
    void Begin(std::vector<std::string> pictures, int seconds)
    {
        m_pictures = std::move(pictures);
        m_timer.start(seconds * 1000, this);
        show();
        raise();
    }

protected:
    // One timer serves two phases: with pictures it turns to the next, after a tap it finds the
    // list empty and hides the widget.
    void timerEvent(QTimerEvent*) override
    {
        if (!IsOn())
            return hide();
        // {a, b, c} becomes {b, c, a}; a single picture stays where it is.
        std::rotate(m_pictures.begin(), m_pictures.begin() + 1, m_pictures.end());
        update();
    }
    void paintEvent(QPaintEvent*) override
    {
        if (!IsOn())
            return;
        QPainter painter(this);
        painter.fillRect(rect(), Qt::black);
        DrawIcon(painter, rect(), m_pictures.front());
    }
    void mousePressEvent(QMouseEvent*) override {}      // keeps the touch from the screen below
    void mouseReleaseEvent(QMouseEvent*) override       // hides later: a second tap must not reach that screen either
    {
        m_pictures.clear();
        // Restarting replaces the picture interval, so the next tick hides the widget. Until then
        // paintEvent draws nothing but touches still end here.
        m_timer.start(kReactionTime, this);
        update();
    }
    void hideEvent(QHideEvent*) override { m_timer.stop(); }

private:
    std::vector<std::string> m_pictures;        // the first one is shown
    QBasicTimer m_timer;
};

using Clock = std::chrono::steady_clock;
static Clock::time_point g_lastUse = Clock::now();
static CPictures* g_pictures = nullptr;         // created on first use

// Returns the pictures of this type (ScreenSaverData::type), or all if there are none.
static std::vector<std::string> PicturesOf(int type)
{
    constexpr int kBuiltInImage = 1;
    PhotoListData list;
    CommonUnits_GetPhotoList(&list);
    std::vector<std::string> pictures;
    // Compares two yes/no answers: type 1 keeps the paths whose image type is 1, any other type
    // keeps all the rest.
    for (const std::string& path : list.m_listPath)
        if ((CommonUnits_GetImageType(path) == kBuiltInImage) == (type == kBuiltInImage))
            pictures.push_back(path);
    if (pictures.empty())
        pictures.assign(list.m_listPath.begin(), list.m_listPath.end());
    return pictures;
}

void screenSaver_Check()
{
    ScreenSaverData settings;
    NS_SETTING::CDisplayController::GetInstance()->GetScreenSaverData(&settings);
    // A timeout of 0 or less turns the screen saver off. The steady clock keeps a change of the
    // phone's time from starting it.
    const bool isTime = settings.timeout > 0 && Clock::now() - g_lastUse >= std::chrono::seconds(settings.timeout);
    if (!isTime || (g_pictures && g_pictures->IsOn()))
        return;
    if (!g_pictures)
        g_pictures = new CPictures(GetMainWndInstance());
    // At least one second, as a timer with interval 0 would fire without pause. With no pictures
    // at all the widget stays as it is.
    if (std::vector<std::string> pictures = PicturesOf(settings.type); !pictures.empty())
        g_pictures->Begin(std::move(pictures), std::max(1, settings.interval));
}

void screenSaver_Postpone() { g_lastUse = Clock::now(); }

bool screenSaver_End()
{
    screenSaver_Postpone();
    const bool isOn = g_pictures && g_pictures->IsOn();
    if (isOn)
        g_pictures->hide();
    return isOn;
}
