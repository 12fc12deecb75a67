#include "AutoResizeLab.h"
#include <QPainter>
#include <algorithm>
#include "TextFitting.h"

constexpr int kIconSize = 32;

AutoResizeLab::AutoResizeLab(int width, int rowHeight, QWidget* parent)
    : QLabel(parent), m_fixWidth(width), m_rowHeight(rowHeight)
{
    setObjectName("AutoResizeLab");
    setTextFormat(Qt::PlainText);
    setWordWrap(true);
}

void AutoResizeLab::SetFixWidth(int width)
{
    if (width > 0)
        m_fixWidth = width;
}

void AutoResizeLab::SetCellRowHeight(int height)
{
    if (height >= 0)
        m_rowHeight = height;
}

void AutoResizeLab::SetMinimumHeight(int height)
{
    if (height > 0)
        m_minimumHeight = height;
}

void AutoResizeLab::OpenAutoResize(bool on) { m_autoResize = on; }
void AutoResizeLab::SetIconPath(const std::string& path) { m_icon.load(QString::fromStdString(path)); }
void AutoResizeLab::SetDrawIcon(bool on) { m_drawIcon = on; }

int AutoResizeLab::TextWidth() const { return m_fixWidth - contentsMargins().left() - contentsMargins().right(); }

QString AutoResizeLab::FirstLine(const QString& text) const     // beside the icon
{
    return cutTextForWidth(text, fontMetrics(), TextWidth() - kIconSize, false);
}

int AutoResizeLab::CountTextHeight(const QString& text) const
{
    const int flags = int(alignment()) | (wordWrap() ? Qt::TextWordWrap : 0);
    return fontMetrics().boundingRect(QRect(0, 0, TextWidth(), 30), flags, text).height();
}

int AutoResizeLab::FontlineSpacing() const { return fontMetrics().lineSpacing(); }

int AutoResizeLab::GetFirstRowHeight() const
{
    return std::max(m_rowHeight ? m_rowHeight : FontlineSpacing(), m_minimumHeight);
}

void AutoResizeLab::SetLabText(const QString& given)
{
    const QString text = wordWrap() ? breakLongWords(given, fontMetrics(), TextWidth()) : given;
    if (m_autoResize) {
        QString rest = text;
        int height = 0;
        if (wordWrap() && m_drawIcon && TextWidth() > kIconSize) {
            const QString first = FirstLine(text);
            if (first != text) {
                height = GetFirstRowHeight();
                rest.remove(0, first.size());
            }
        }
        const int restHeight = CountTextHeight(rest);
        height += wordWrap() && m_rowHeight ? m_rowHeight + restHeight / m_rowHeight * m_rowHeight : restHeight;
        resize(m_fixWidth, std::max(height, m_minimumHeight));
    }
    setText(!wordWrap() && m_drawIcon ? replaceTextByWidth(text, contentsRect().width() - kIconSize, fontMetrics())
                                      : replaceLabelText(text, this));
}

void AutoResizeLab::ResetSetTextByHeight(int height)
{
    if (height > this->height())
        return;
    if (height < FontlineSpacing()) {
        SetDrawIcon(false);
        clear();
        return;
    }
    const QString whole = text();
    const QString first = m_drawIcon ? FirstLine(whole) : QString();
    const QString rest = whole.mid(first.size());
    const int room = m_drawIcon ? height - GetFirstRowHeight() : height;
    if (CountTextHeight(rest) <= room)
        return;
    qsizetype end = 0;
    for (qsizetype at = 1; at < rest.size(); ++at) {
        if (rest[at] != ' ' && rest[at] != kZeroWidthSpace)
            continue;
        if (CountTextHeight(rest.left(at)) > room)
            break;
        end = at;
    }
    setText(first + rest.left(end));
}

void AutoResizeLab::paintEvent(QPaintEvent* event)
{
    if (!m_drawIcon) {
        QLabel::paintEvent(event);
        return;
    }
    const QRect area = contentsRect();
    const QString first = FirstLine(text());
    const int firstHeight = std::min(GetFirstRowHeight(), height());
    const int free = std::max(0, area.width() - kIconSize - fontMetrics().horizontalAdvance(first));
    const int x = area.left() + (alignment() & Qt::AlignLeft ? 0 : alignment() & Qt::AlignRight ? free : free / 2);

    QPainter painter(this);
    painter.drawPixmap(QRect(x, (firstHeight - kIconSize) / 2, kIconSize, kIconSize), m_icon);
    painter.drawText(QRect(x + kIconSize, 0, area.right() + 1 - x - kIconSize, firstHeight),
                     Qt::AlignLeft | Qt::AlignVCenter, first);
    painter.drawText(QRect(area.left(), firstHeight, area.width(), height() - firstHeight),
                     int(alignment()) | Qt::TextWordWrap, text().mid(first.size()).trimmed());
}
