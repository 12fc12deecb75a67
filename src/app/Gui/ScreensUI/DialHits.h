// Suggestions below a number that is being typed: people who match it. The down key moves into the list, OK or a tap
// chooses one.
#pragma once
#include <QBasicTimer>
#include <QWidget>
#include "DialSearch.h"
#include "PressGuard.h"

class QLineEdit;

class CDialHits : public QWidget {
public:
    // Becomes a child of the input line's parent. Only visible while the line is.
    CDialHits(QLineEdit* input, std::function<void(const DialTarget&)> take);

    void Place(int top, int bottom);
    bool HandleKey(int key);                    // false: the key was not used
    bool GetMarked(DialTarget& hit) const;      // false: none, the typed number counts

protected:
    bool eventFilter(QObject* input, QEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void Search();
    void ShowHits();
    int Visible() const;                        // number of rows that fit
    int First() const;                          // index of the first visible hit
    void Draw();
    DialTarget Hit(int row) const;

    QLineEdit* const m_input;
    const std::function<void(const DialTarget&)> m_take;
    NS_DIRECTORY::CDialSearch m_search{[this] { ShowHits(); }};
    NS_DIRECTORY::CDialSearch::Hits m_hits;
    int m_current = -1;                         // -1: none, the typed number is called
    CPressGuard m_rowGuards[5];                 // of the rows on the screen
    QBasicTimer m_pause;                        // waits until the user stops typing
};
