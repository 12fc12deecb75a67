// The phone's window: its screen of 480 by 272 pixels and the line keys below.
#pragma once
#include <QWidget>
#include <vector>
#include "Hand.h"

class CBaseDialog;
struct CSoftKeyBarData;
class CLineKeyPanel;
class CSoftKeyBar;
class CTitleBar;

class CMainWnd : public QWidget
{
    Q_OBJECT
public:
    void DrawSoftkey(CBaseDialog* dialog = nullptr);    // title and soft keys; null is the top dialog, others wait
    void DisplayIMESoftkey(QWidget* edit);              // the soft key "IME" shows the edit's input method
    void SwitchNextIMEName(QWidget* edit);
    void SetTimerLock(bool lock);                       // no effect: no screen goes back to idle by itself
    void SetCheckTimerActive(bool active);              // no effect
    void SetStatusText(const QString& text);
    void ShowNews(const QString& text);                 // the same, until then also over a page that hides the title
    void SetClock(const QString& time);                 // in place of an empty status text, but on the idle screen

    void ShowDialog(CBaseDialog* dialog);               // for the dialog manager; null shows an empty screen
    CSoftKeyBar* SoftKeys() const { return m_softKeys; }
    CLineKeyPanel* LineKeys() const { return m_lineKeys; }
    // What the keys for calls do next, and to whom; "": to nobody. `number`: that is entered.
    void SetCall(const std::string& deed, const std::string& number = "");
    const CPlace& Ok() const { return m_ok; }           // what it does, as for the next two
    const CPlace& Cancel() const { return m_cancel; }
    const CPlace& Calls() const { return m_calls; }     // hold, speaker, programmable keys and all the like
    const CPlace& Screen() const { return m_screen; }   // for which characters are meant

signals:
    void ScreenChanged();                               // another dialog, subject or message box is in front

private:
    CMainWnd();
    friend CMainWnd* GetMainWndInstance();
    void NotePlaces(const CBaseDialog* top, const std::vector<CSoftKeyBarData>& keys);
    void NoteCallKeys();

    CTitleBar* m_title;
    CSoftKeyBar* m_softKeys;
    CLineKeyPanel* m_lineKeys;
    CPlace m_ok, m_cancel, m_calls, m_screen;
    std::string m_call, m_number;                       // see SetCall
    std::string m_callDeed;                             // what the keys for calls do, also to the screen
    std::string m_ends;                                 // what cancel ends
    std::string m_shown;                                // what m_screen means, and the box over it
    std::string m_recorded;
};

CMainWnd* GetMainWndInstance();                         // made on first use
