#include "TitleBar.h"
#include <QHBoxLayout>
#include <QPainter>
#include "StyleUI.h"
#include "Theme.h"

void CTitleLabel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::WindowText));
    theme::DrawText(painter, rect(), Qt::AlignVCenter, text());
}

CTitleBar::CTitleBar(QWidget* parent) : QWidget(parent), m_title(new CTitleLabel(this)), m_status(new QLabel(this))
{
    m_title->setObjectName("labTitle");
    m_title->setFont(MakeUIFont(17, 75));
    m_status->setObjectName("labStatus");
    m_status->setFont(MakeUIFont(14, 50));
    m_status->setTextFormat(Qt::PlainText);
    m_status->setForegroundRole(theme::kQuietText);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(theme::kMargin, 0, theme::kMargin, 1);
    row->setSpacing(theme::kMargin);
    row->addWidget(m_title, 1);
    row->addWidget(m_status);
}

void CTitleBar::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(theme::kBar));
}
