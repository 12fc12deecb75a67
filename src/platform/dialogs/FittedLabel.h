// A label whose text is drawn smaller, or in two lines, where it would be cut.
#pragma once
#include <QLabel>
#include <QPainter>
#include "Theme.h"

class CFittedLabel : public QLabel {
public:
    using QLabel::QLabel;
    QSize minimumSizeHint() const override { return {0, 0}; }

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setPen(palette().color(QPalette::WindowText));
        theme::DrawText(painter, rect(), int(alignment()), text());
    }
};
