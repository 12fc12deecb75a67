#include "TitleBar.h"
#include <QHBoxLayout>
#include <QPainter>
#include "FittedLabel.h"
#include "StyleUI.h"
#include "Theme.h"

CTitleBar::CTitleBar(QWidget* parent)
    : QWidget(parent), m_title(new CFittedLabel(this)), m_status(new QLabel(this)), m_clock(new QLabel(this))
{
    m_title->setObjectName("labTitle");
    m_title->setFont(MakeUIFont(18, 75));
    m_status->setObjectName("labStatus");
    for (QLabel* text : {m_status, m_clock}) {
        text->setFont(MakeUIFont(16, 50));
        text->setTextFormat(Qt::PlainText);
        text->setForegroundRole(theme::kQuietText);
    }

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(theme::kMargin, 0, theme::kMargin, 1);
    row->setSpacing(theme::kMargin);
    row->addWidget(m_title, 1);
    row->addWidget(m_status);
    row->addWidget(m_clock);
    ShowClock(true);
}

void CTitleBar::SetStatus(const QString& status)
{
    m_status->setText(status);
    ShowClock(m_isClockWanted);
}

void CTitleBar::ShowClock(bool wanted)
{
    m_isClockWanted = wanted;
    m_status->setVisible(!m_status->text().isEmpty());
    m_clock->setVisible(wanted && m_status->text().isEmpty());
}

void CTitleBar::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(theme::kBar));
}
