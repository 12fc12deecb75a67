// One row of a settings list: the label at the left, a widget borrowed from a page at the right.
#pragma once
#include <QPointer>
#include <QWidget>

class QComboBox;
struct QWidgetPair;

class CSettingRow : public QWidget {
    Q_OBJECT
public:
    CSettingRow(const QWidgetPair& pair, QWidget* list);
    ~CSettingRow() override;

    void ReturnWidget();                        // unless another row has taken the widget over
    void SetCurrent(bool current);              // the current row's widget has the focus, if it is enabled
    bool StepChoice(int step);                  // false if the widget is no combo box
    bool eventFilter(QObject* object, QEvent* event) override;

signals:
    void Touched();

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    QWidget* Widget() const;                    // null once deleted or lent to another row
    void TapWidget(const QPoint& place);

    const QString m_label;
    QPointer<QWidget> m_widget;
    QPointer<QWidget> m_page;                   // where the widget goes back to
    bool m_current = false;
};
