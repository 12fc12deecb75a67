/*
 * Shows settings as a column of equally high rows, one of which is current. SetContent replaces
 * the rows, and keys and touches lead to SetCurrentIndex, which also scrolls the row into view.
 * ArrangeRows derives all positions and the mark from m_offset, so it must run after each change
 * of the offset or the rows.
 */
#include <QKeyEvent>
#include <algorithm>
#include <utility>
#include "BaseSubPage.h"
#include "InputHook.h"
#include "ScrollMark.h"
#include "SettingRow.h"
#include "Theme.h"

CFrameBase::CFrameBase(QWidget* parent) : QFrame(parent) {}
void CFrameBase::SetRect(int x, int y, int width, int height) { setGeometry(x, y, width, height); }

CFrameSetting::CFrameSetting(QWidget* parent, bool, bool) : CFrameBase(parent), m_mark(new CScrollMark(this)) {}
CFrameSetting::~CFrameSetting() { ClearContent(true); }

void CFrameSetting::SetContent(const QVector<QWidgetPair>& rows, bool, bool)
{
    ClearContent(true);
    for (const QWidgetPair& pair : rows) {
        auto* row = new CSettingRow(pair, this);
        row->show();
        const int index = int(m_rows.size());
        // The index stays right because rows are only ever replaced all together.
        connect(row, &CSettingRow::Touched, this, [=] { SetCurrentIndex(index, true); });
        m_rows.push_back(row);
    }
    ArrangeRows();
    SetCurrentIndex(0, true);
}

// Deletes the rows later, since a signal of one of them or of its widget may have called this.
void CFrameSetting::ClearContent(bool)
{
    m_current = -1;
    m_offset = 0;
    // The list is emptied first, so a call that arrives during the loop finds no rows.
    for (CSettingRow* row : std::exchange(m_rows, {})) {
        row->ReturnWidget();
        row->disconnect(this);
        row->hide();
        row->deleteLater();
    }
    m_mark->hide();
}

int CFrameSetting::GetCurrentIndex() const { return m_current; }

void CFrameSetting::SetCurrentIndex(int row, bool)
{
    if (row < 0 || row >= int(m_rows.size()))
        return;
    const int before = std::exchange(m_current, row);
    if (before >= 0 && before != row)
        m_rows[before]->SetCurrent(false);
    const int top = row * theme::kRowHeight;
    // Scrolls only as far as needed. With rows of 40 in a height of 200, row 7 starts at 280 and
    // raises an offset of 0 to 120. The inner min keeps the limits in order if the frame is lower
    // than a row.
    m_offset = std::clamp(m_offset, std::min(top, top + theme::kRowHeight - height()), top);
    ArrangeRows();
    m_rows[row]->SetCurrent(true);
    // Comes last, so that receivers find the new row already in place.
    if (before != row)
        emit CurrentIndexChanged(row);
}

void CFrameSetting::ScrollBy(int pixels)
{
    const int hidden = int(m_rows.size()) * theme::kRowHeight - height();
    m_offset = std::clamp(m_offset + pixels, 0, std::max(0, hidden));
    ArrangeRows();
}

void CFrameSetting::EndScroll() { ScrollBy(scroll_ToNearestRow(m_offset, theme::kRowHeight)); }

void CFrameSetting::ArrangeRows()
{
    int y = -m_offset;
    for (CSettingRow* row : m_rows) {
        row->setGeometry(0, y, width(), theme::kRowHeight);
        y += theme::kRowHeight;
    }
    m_mark->Show(m_offset, int(m_rows.size()) * theme::kRowHeight);
}

void CFrameSetting::resizeEvent(QResizeEvent*) { ArrangeRows(); }

bool CFrameSetting::HandleKey(int key)
{
    const int count = int(m_rows.size());
    // Without rows m_current is -1, and the remainders below would divide by zero.
    if (count == 0)
        return false;
    switch (key) {
        // Adding count avoids a negative remainder: from row 0 of 5, (0 + 4) % 5 leads to row 4.
        case PHONE_KEY_UP: SetCurrentIndex((m_current + count - 1) % count, true); return true;
        case PHONE_KEY_DOWN: SetCurrentIndex((m_current + 1) % count, true); return true;
        case PHONE_KEY_LEFT: return m_rows[m_current]->StepChoice(-1);
        case PHONE_KEY_RIGHT: return m_rows[m_current]->StepChoice(1);
        default: return false;
    }
}

bool CFrameSetting::eventFilter(QObject*, QEvent* event)
{
    // The key is compared with the phone's codes, so the events must carry those and not Qt's.
    // Keys that HandleKey does not use go on to the watched object.
    return event->type() == QEvent::KeyPress && HandleKey(static_cast<QKeyEvent*>(event)->key());
}
