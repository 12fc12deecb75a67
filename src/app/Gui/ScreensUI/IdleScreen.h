// The idle screen: clock, status items, lines that a server shows, and the soft keys that the user can choose.
#pragma once
#include <vector>
#include "BaseDialog.h"
#include "CustomNotify.h"

class CIdleLines;
class CScrollPage;
class QLabel;

class CIdleScreen : public CBaseDialog {
public:
    CIdleScreen();
    static CBaseDialog* CreateInstance() { return new CIdleScreen; }

    void ShowServerLines(const std::vector<CustomNotify>& lines);
    void Refresh();                             // status items, soft keys and the line's name

    void OnFocusChanged(bool onTop) override;
    bool OnAction(const QString&) override { return true; }     // its soft keys are programmable keys
    bool eventFilter(QObject* object, QEvent* event) override;

protected:
    void timerEvent(QTimerEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void ShowTime();
    void ShowStates();
    void ShowKeys();
    void DrawLogo(QPainter& painter) const;

    QString m_time, m_date;
    std::string m_wallpaper;                    // "": the user has chosen none
    QString m_textLogo;
    std::string m_logo;                         // a picture instead of the text
    bool m_isLocked = false;
    std::string m_recorded;
    CIdleLines* const m_states;
    CIdleLines* const m_server;
    CScrollPage* const m_serverView;
};
