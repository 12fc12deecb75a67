// Below a number that is being typed: whom it may be for. Down goes into the list, OK or a tap takes one of it.
#pragma once
#include <QBasicTimer>
#include <QWidget>
#include "DialSearch.h"
#include "PressGuard.h"

class QLineEdit;

class CDialHits : public QWidget {
public:
    // A child of the input line's parent, there as long as the line is.
    CDialHits(QLineEdit* input, std::function<void(const DialTarget&)> take);

    void Place(int top, int bottom);
    bool HandleKey(int key);                    // false: it is for others
    bool GetMarked(DialTarget& hit) const;      // false: what was typed counts

protected:
    bool eventFilter(QObject* input, QEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void Search();
    void ShowHits();
    int Visible() const;                        // rows
    int First() const;                          // of them
    void Draw();
    DialTarget Hit(int row) const;

    QLineEdit* const m_input;
    const std::function<void(const DialTarget&)> m_take;
    NS_DIRECTORY::CDialSearch m_search{[this] { ShowHits(); }};
    NS_DIRECTORY::CDialSearch::Hits m_hits;
    int m_current = -1;                         // none: what was typed is called
    CPressGuard m_rowGuards[5];                 // of the rows on the screen
    QBasicTimer m_pause;                        // between the keys
};
