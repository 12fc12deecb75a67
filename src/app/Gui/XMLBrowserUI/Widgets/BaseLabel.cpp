/*
 * Shows a text in a label of set width, either cut to one line with dots or wrapped over whole
 * rows. The members only store what is wanted until UpdateDiaplay applies them to the widget, with
 * GetAutoResizeHeight measuring the text on the way. A press followed by a release inside the
 * label is reported as clicked.
 */
#include "BaseLabel.h"
#include <QMouseEvent>
#include "StyleUI.h"
#include "TextFitting.h"
#include "Theme.h"
#include "UIKernel.h"

constexpr int kRowHeight = 30;                  // pixels; wrapped texts take whole rows

CBaseLabel::CBaseLabel(QWidget* parent) : QLabel(parent)
{
    setTextFormat(Qt::PlainText);
    Init();
}

void CBaseLabel::Init()
{
    m_content.clear();
    m_font = MakeUIFont(18, 75);
    m_color = THEME_COLOR;
    m_length = 360;
    m_wrap = false;
}

void CBaseLabel::UpdateDiaplay()
{
    QPalette colors = palette();
    colors.setColor(QPalette::WindowText, theme::Readable(m_color, colors.color(QPalette::Window)));
    setPalette(colors);
    // The width must be set before the height is measured, because replaceLabelText cuts to the
    // label's current contents width.
    resize(m_length, height());
    // The call also applies m_font and m_wrap to the widget, and the text set next depends on
    // both.
    resize(m_length, GetAutoResizeHeight());
    setText(m_wrap ? WithBreaks() : replaceLabelText(m_content, this));
    show();
}

void CBaseLabel::ClearDisplay()
{
    Init();
    UpdateDiaplay();
}

int CBaseLabel::TextWidth() const { return m_length - contentsMargins().left() - contentsMargins().right(); }
QString CBaseLabel::WithBreaks() const { return breakLongWords(m_content, fontMetrics(), TextWidth()); }

int CBaseLabel::GetTextHeight(const QString& text) const
{
    const int flags = int(alignment()) | (wordWrap() ? Qt::TextWordWrap : 0);
    return QFontMetrics(font())
        .boundingRect(QRect(0, 0, TextWidth(), wordWrap() ? 25 : kRowHeight), flags, text)
        .height();
}

int CBaseLabel::GetAutoResizeHeight()
{
    setFont(m_font);
    setWordWrap(m_wrap);
    if (!m_wrap)
        return GetTextHeight(replaceLabelText(m_content, this)) + 2;
    // Gives whole rows: a text 45 pixels high needs 45 / 30 * 30 + 30 = 60.
    return GetTextHeight(WithBreaks()) / kRowHeight * kRowHeight + kRowHeight;
}

void CBaseLabel::mousePressEvent(QMouseEvent*) { m_pressed = true; }

// A release outside the label ends a scroll.
void CBaseLabel::mouseReleaseEvent(QMouseEvent* event)
{
    if (std::exchange(m_pressed, false) && rect().contains(event->position().toPoint()))
        emit clicked();
}
