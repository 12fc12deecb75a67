// Lines of the idle screen, each with an icon: status items, and what a server has to say.
#pragma once
#include <QLabel>
#include <string>
#include <vector>
#include "Pages/Icons.h"

struct IdleLine {
    QString text;
    Icon icon = {};
    std::string page = {};                      // that a touch opens
    int fontSize = 16;
    int alignment = Qt::AlignLeft;
    QColor colour = {};                         // invalid: that of other texts
};

// As tall as its lines; its text is all of them.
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
