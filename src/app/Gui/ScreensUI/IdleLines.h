// Lines of the idle screen, each with an icon: status items, and the lines that a server shows.
#pragma once
#include <QLabel>
#include <string>
#include <vector>
#include "Pages/Icons.h"

struct IdleLine {
    QString text;
    Icon icon = {};
    std::string page = {};                      // page that a touch opens
    int fontSize = 16;
    int alignment = Qt::AlignLeft;
    QColor colour = {};                         // invalid: the colour of other texts
};

// A label as high as its lines; text() returns all of them.
class CIdleLines : public QLabel {
public:
    CIdleLines(const char* name, QWidget* parent);
    void Show(std::vector<IdleLine> lines);
protected:
    void mouseReleaseEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
private:
    std::vector<IdleLine> m_lines;
};
