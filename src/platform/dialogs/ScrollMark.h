// Thin mark at the right edge of its parent: which part of a longer page is visible. Hidden when all of it is.
#pragma once
#include <QWidget>

class CScrollMark : public QWidget {
public:
    explicit CScrollMark(QWidget* parent);
    void Show(int offset, int pageHeight);      // pixels above the visible part, height of the whole page
protected:
    void paintEvent(QPaintEvent* event) override;
private:
    int m_offset = 0;
    int m_pageHeight = 0;
};
