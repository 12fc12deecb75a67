// Upper edge of the screen: the title at the left, the status text or else the time at the right.
#pragma once
#include <QLabel>

class CTitleBar : public QWidget {
public:
    explicit CTitleBar(QWidget* parent);
    void SetTitle(const QString& title) { m_title->setText(title); }
    void SetStatus(const QString& status);
    void SetClock(const QString& time) { m_clock->setText(time); }
    void ShowClock(bool wanted);
protected:
    void paintEvent(QPaintEvent* event) override;
private:
    QLabel* m_title;
    QLabel* m_status;
    QLabel* m_clock;
    bool m_isClockWanted = true;
};
