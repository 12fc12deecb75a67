// The ten line keys below the screen: two rows of five, blank until Open. A click is the key PHONE_KEY_LINE1 + place.
#pragma once
#include <QAbstractButton>
#include <QBasicTimer>
#include <QWidget>
#include <array>
#include <string>
#include "PressGuard.h"

struct LineKeyFace {
    int     keyIndex = -1;                      // -1: none, or the key switches pages
    QString label;
    int     lamp = 0;                           // 0 off, else 1 + colour + 3 * flash
    bool    quiet = false;                      // a line that cannot call now
    bool    isLong = true;                      // the label may take two lines
    std::string press = {};                     // what a press does; empty: derived from label and lamp

    CPressAction PressAction() const;           // for the press guard
};

class CLineKey : public QAbstractButton {
public:
    CLineKey(int place, QWidget* parent);
    const LineKeyFace& Face() const { return m_face; }
    void SetFace(const LineKeyFace& face);
    void DrawLamp(int tick);                    // ticks of 100 ms
protected:
    void paintEvent(QPaintEvent* event) override;
private:
    QColor FaceColour() const;

    LineKeyFace m_face;
    const int m_key;                            // the key's code
    bool m_lit = false;
};

class CLineKeyPanel : public QWidget {
    Q_OBJECT
public:
    static constexpr int kPlaces = 10;

    explicit CLineKeyPanel(QWidget* parent);
    void Open();
    void SetFace(int place, const LineKeyFace& face);
    int  KeyIndex(int place) const;             // -1 before Open and for a place outside

signals:
    void LongPressed(int place);                // right click

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    std::array<CLineKey*, kPlaces> m_keys;
    QBasicTimer m_flashing;                     // runs only while a lamp flashes
    int m_tick = 0;
};
