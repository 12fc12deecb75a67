#pragma once
#include <array>
#include "BaseSubPage.h"
#include "messages.h"

class CStateText;

// Says which parts of the phone are running, until the idle screen takes its place. The line keys lead to the lines.
class CRunningPage : public CDlgBaseSubPage {
public:
    static CBaseDialog* CreateInstance() { return new CRunningPage; }
    CRunningPage();

    void Init() override;
    void Uninit() override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void timerEvent(QTimerEvent* event) override;
    void Refresh();
    void ShowLine(int line);
    void AskForLineStates();

    CStateText* m_engine;
    CStateText* m_sipClient;
    CStateText* m_network;
    std::array<CStateText*, 6> m_lines;
    unsigned m_sipThread = 0;
};
