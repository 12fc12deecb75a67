#include "SettingRow.h"
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include "BaseSubPage.h"
#include "InputMethod.h"
#include "StyleUI.h"
#include "Theme.h"

constexpr int kLabelWidth = 196;                // the rest of the row is the widget's

CSettingRow::CSettingRow(const QWidgetPair& pair, QWidget* list)
    : QWidget(list), m_label(pair.label), m_widget(pair.widget)
{
    setFont(MakeUIFont(16, 50));
    if (!m_widget)
        return;
    QWidget* owner = m_widget->parentWidget();
    if (const auto* lender = qobject_cast<CSettingRow*>(owner))
        owner = lender->m_page;
    m_page = owner ? owner : list->parentWidget();
    m_widget->setParent(this);
    m_widget->setFont(font());
    if (auto* text = qobject_cast<QLabel*>(m_widget))
        text->setContentsMargins(11, 1, 0, 0);  // in line with the text of edits
    m_widget->show();
    m_widget->installEventFilter(this);
}

CSettingRow::~CSettingRow() { ReturnWidget(); }

QWidget* CSettingRow::Widget() const { return m_widget && m_widget->parentWidget() == this ? m_widget : nullptr; }

void CSettingRow::ReturnWidget()
{
    if (m_widget)
        m_widget->removeEventFilter(this);
    if (QWidget* widget = Widget(); widget && m_page) {
        widget->setParent(m_page);
        widget->hide();
    }
    m_widget = nullptr;                         // if its page no longer exists, it is deleted with this row
}

void CSettingRow::SetCurrent(bool current)
{
    m_current = current;
    update();
    if (!current)
        return;
    QWidget* widget = Widget();
    (widget && widget->isEnabled() ? widget : this)->setFocus();    // otherwise the previous row still gets the keys
    if (auto* edit = qobject_cast<QLineEdit*>(widget))
        inputMethod_BeginEdit(edit);
}

bool CSettingRow::StepChoice(int step)
{
    auto* choice = qobject_cast<QComboBox*>(Widget());
    if (!choice || choice->count() == 0 || !choice->isEnabled())
        return false;
    const int count = choice->count();
    choice->setCurrentIndex((qMax(choice->currentIndex(), step > 0 ? -1 : 0) + step + count) % count);
    return true;
}

// A tap on a combo box selects its next or previous entry. A drop-down list would cover the screen and block keys.
void CSettingRow::TapWidget(const QPoint& place)
{
    emit Touched();
    if (!Widget() || StepChoice(place.x() < Widget()->width() / 2 ? -1 : 1))
        return;                                 // no widget: Touched has rebuilt the list
    if (auto* edit = qobject_cast<QLineEdit*>(Widget())) {
        edit->setCursorPosition(edit->cursorPositionAt(place));
        inputMethod_BeginEdit(edit);
    }
}

// Lets edits and combo boxes act on the release: a press may be the start of a scroll.
bool CSettingRow::eventFilter(QObject* object, QEvent* event)
{
    const bool press = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    if (object != Widget() || (!press && event->type() != QEvent::MouseButtonRelease))
        return false;
    const QPoint place = static_cast<QMouseEvent*>(event)->position().toPoint();
    if (!press && Widget()->rect().contains(place))
        TapWidget(place);
    return qobject_cast<QLineEdit*>(object) || qobject_cast<QComboBox*>(object);
}

void CSettingRow::mouseReleaseEvent(QMouseEvent* event)
{
    if (rect().contains(event->position().toPoint()))
        emit Touched();
}

void CSettingRow::resizeEvent(QResizeEvent*)
{
    if (QWidget* widget = Widget())
        widget->setGeometry(kLabelWidth, 3, width() - kLabelWidth - theme::kMargin, height() - 6);
}

void CSettingRow::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    if (m_current) {
        painter.fillRect(rect(), palette().color(theme::kCurrentRow));
        painter.fillRect(0, 0, 3, height(), palette().color(theme::kAccent));
    }
    painter.setPen(palette().color(m_current ? QPalette::WindowText : theme::kQuietText));
    const QRect label(theme::kMargin, 0, kLabelWidth - theme::kMargin - 8, height());
    theme::DrawText(painter, label, Qt::AlignVCenter, m_label);
}
