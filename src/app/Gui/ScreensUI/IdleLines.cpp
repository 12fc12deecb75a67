#include "IdleLines.h"
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include "Pages/Icons.h"
#include "Pages/Page.h"
#include "StyleUI.h"
#include "Theme.h"

constexpr int kIconSize = 20;

static int HeightOf(const IdleLine& line) { return line.fontSize + 12; }

CIdleLines::CIdleLines(const char* name, QWidget* parent) : QLabel(parent)
{
    setObjectName(name);
    setTextFormat(Qt::PlainText);
}

void CIdleLines::Show(std::vector<IdleLine> lines)
{
    int height = 0;
    QStringList texts;
    for (const IdleLine& line : lines) {
        height += HeightOf(line);
        texts += line.text;
    }
    m_lines = std::move(lines);
    setText(texts.join('\n'));
    resize(width(), height);
    update();
}

void CIdleLines::mouseReleaseEvent(QMouseEvent* event)
{
    int bottom = 0;
    const auto line = std::find_if(m_lines.begin(), m_lines.end(), [&](const IdleLine& candidate) {
        bottom += HeightOf(candidate);
        return event->pos().y() < bottom;
    });
    if (line != m_lines.end() && rect().contains(event->pos()) && !line->page.empty())
        OpenPage(std::string(line->page));      // the lines may change meanwhile
}

void CIdleLines::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    int y = 0;
    for (const IdleLine& line : m_lines) {
        QRect place(0, y, width(), HeightOf(line));
        y = place.bottom() + 1;
        if (!line.icon.File().empty()) {
            DrawIcon(painter, {0, place.center().y() - kIconSize / 2, kIconSize, kIconSize}, line.icon);
            place.setLeft(kIconSize + 9);
        }
        painter.setFont(MakeUIFont(line.fontSize, 50));
        painter.setPen(line.colour.isValid() ? line.colour : palette().color(QPalette::WindowText));
        theme::DrawText(painter, place, line.alignment | Qt::AlignVCenter, line.text);
    }
}
