#include "DialHits.h"
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include "InputHook.h"
#include "KeyGuard.h"
#include "Pages/ListPage.h"
#include "PhoneNumber.h"
#include "UIKernel.h"

constexpr int kRowHeight = 35, kPauseMs = 150;

CDialHits::CDialHits(QLineEdit* input, std::function<void(const DialTarget&)> take)
    : QWidget(input->parentWidget()), m_input(input), m_take(std::move(take))
{
    setObjectName("dialHits");
    setVisible(false);
    input->installEventFilter(this);
    connect(input, &QLineEdit::textChanged, this, [this] { Search(); });
}

void CDialHits::Place(int top, int bottom)
{
    setGeometry(0, top, parentWidget()->width(), std::max(0, bottom - top));
}

int CDialHits::Visible() const { return height() / kRowHeight; }
int CDialHits::First() const { return std::max(0, m_current - Visible() + 1); }

void CDialHits::Draw()
{
    size_t row = First();
    for (CPressGuard& guard : m_rowGuards) {
        guard.SetAction(row < m_hits.size() ? m_hits[row].strName + " " + m_hits[row].strNumber : "");
        ++row;
    }
    update();
}

bool CDialHits::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::ShowToParent)
        Search();
    else if (event->type() == QEvent::HideToParent)
        hide();
    return false;
}

// Clears the old hits, and searches when the user stops typing.
void CDialHits::Search()
{
    m_hits.clear();
    m_current = -1;
    hide();
    m_pause.start(kPauseMs, this);
}

// A locked phone must not reveal its user's contacts.
void CDialHits::timerEvent(QTimerEvent*)
{
    m_pause.stop();
    if (!m_input->isHidden() && !keyGuard_IsLock())
        m_search.Start(m_input->text().toStdString());
}

void CDialHits::ShowHits()
{
    if (m_pause.isActive() || m_input->isHidden())
        return;
    const auto before = std::exchange(m_hits, m_search.GetHits());
    if (m_current >= 0) {                       // the cursor stays on its hit
        const auto found = std::find_if(m_hits.begin(), m_hits.end(), [&](const DialTarget& hit) {
            return IsSameParty(hit, before[m_current]);         // the name may come from another directory now
        });
        m_current = found == m_hits.end() ? -1 : int(found - m_hits.begin());
    }
    setVisible(!m_hits.empty());
    Draw();
}

DialTarget CDialHits::Hit(int row) const
{
    DialTarget hit = m_hits[row];
    hit.strNumber = DialledNumber(hit.strNumber);
    return hit;
}

bool CDialHits::GetMarked(DialTarget& hit) const
{
    if (isHidden() || m_current < 0)
        return false;
    hit = Hit(m_current);
    return true;
}

bool CDialHits::HandleKey(int key)
{
    if (isHidden() || Visible() == 0)
        return false;
    if (key == PHONE_KEY_OK && m_current >= 0) {
        m_take(Hit(m_current));
        return true;
    }
    if (key != PHONE_KEY_DOWN && (key != PHONE_KEY_UP || m_current < 0))
        return false;
    m_current = std::min(m_current + (key == PHONE_KEY_DOWN ? 1 : -1), int(m_hits.size()) - 1);
    Draw();
    return true;
}

void CDialHits::mouseReleaseEvent(QMouseEvent* event)
{
    const int place = int(event->position().y()) / kRowHeight, row = First() + place;
    const bool isOnHit = rect().contains(event->position().toPoint()) && row < int(m_hits.size());
    if (isOnHit && m_rowGuards[place].AcceptPress())
        m_take(Hit(row));
}

void CDialHits::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const int first = First();
    const int end = std::min(int(m_hits.size()), first + Visible());
    for (int row = first; row < end; ++row) {
        const DialTarget& hit = m_hits[row];
        const ListRow shown = hit.strName.empty() ? ListRow{hit.strNumber} : ListRow{hit.strName, hit.strNumber};
        DrawRow(painter, {0, (row - first) * kRowHeight, width(), kRowHeight}, palette(), shown, row == m_current);
    }
}
