// The phone's window: its screen of 480 by 272 pixels and the line keys below.
#pragma once
#include <QWidget>
#include <vector>
#include "PressGuard.h"

class CBaseDialog;
struct CSoftKeyBarData;
class CLineKeyPanel;
class CSoftKeyBar;
class CTitleBar;

class CMainWnd : public QWidget
{
    Q_OBJECT
public:
    void DrawSoftkey(CBaseDialog* dialog = nullptr);    // title and soft keys of the top dialog; ignores other dialogs
    void DisplayIMESoftkey(QWidget* edit);              // the soft key "IME" shows the edit's input method
    void SwitchNextIMEName(QWidget* edit);
    void SetTimerLock(bool lock);                       // no effect: no screen goes back to idle by itself
    void SetCheckTimerActive(bool active);              // no effect
    void SetStatusText(const QString& text);
    void ShowNotice(const QString& text);               // also over a page that covers the title, until SetStatusText
    void SetClock(const QString& time);                 // shown without a status text, except on the idle screen

    void ShowDialog(CBaseDialog* dialog);               // for the dialog manager; null shows an empty screen
    CSoftKeyBar* SoftKeys() const { return m_softKeys; }
    CLineKeyPanel* LineKeys() const { return m_lineKeys; }
    CPressGuard& ScreenGuard() { return m_screenGuard; }        // for typed characters

signals:
    void ScreenChanged();                               // another dialog, subject or message box is in front

private:
    CMainWnd();
    friend CMainWnd* GetMainWndInstance();
    void UpdateGuards(const CBaseDialog* top, const std::vector<CSoftKeyBarData>& keys);

    CTitleBar* m_title;
    CSoftKeyBar* m_softKeys;
    CLineKeyPanel* m_lineKeys;
    CPressGuard m_screenGuard;
    std::string m_shown;                                // the subject in front, and the message box over it
    std::string m_recorded;
};

CMainWnd* GetMainWndInstance();                         // made on first use
