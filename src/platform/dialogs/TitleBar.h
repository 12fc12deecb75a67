#pragma once
#include <QLabel>

class CTitleLabel : public QLabel {             // ends in dots when the text is longer than the place
public:
    using QLabel::QLabel;
    QSize minimumSizeHint() const override { return {0, 0}; }
protected:
    void paintEvent(QPaintEvent* event) override;
};

// Upper edge of the screen: the title at the left, the status text at the right.
class CTitleBar : public QWidget {
public:
    explicit CTitleBar(QWidget* parent);
    void SetTitle(const QString& title) { m_title->setText(title); }
    void SetStatus(const QString& status) { m_status->setText(status); }
protected:
    void paintEvent(QPaintEvent* event) override;
private:
    QLabel* m_title;
    QLabel* m_status;
};
