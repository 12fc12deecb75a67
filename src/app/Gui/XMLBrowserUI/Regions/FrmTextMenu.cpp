/*
 * Shows a menu or directory as pages of text rows and handles focus, keys, taps and scrolling.
 * SetData fills m_items, InitData measures them and divides them into pages, and UpdatePageData
 * puts one page into a fixed set of eight labels that are reused for every page. Pages count from
 * 1, while rows and items count from 0; a row is a position on the page and an item one in the
 * whole list. After a page turn the focus has to be set again, since hiding the labels takes it
 * away.
 */
#include "FrmTextMenu.h"
#include <QKeyEvent>
#include <numeric>
#include "InputHook.h"
#include "ScrollMark.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/TextFitting.h"
#include "trace.h"

constexpr int kRows = 8;
constexpr int kRowWidth = 460;                  // leaves room for the scroll mark

// A row

CTextMenuItem::CTextMenuItem(QWidget* parent) : CBaseLabel(parent)
{
    setAlignment(Qt::AlignVCenter);
    setContentsMargins(theme::kMargin, 0, 0, 0);
    setFocusPolicy(Qt::WheelFocus);
    // The label filters its own events, so the filter below sees them before the label does.
    installEventFilter(this);
}

bool CTextMenuItem::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::FocusIn && event->type() != QEvent::FocusOut)
        return false;
    // The current row is marked by switching its background on and off. Returning true ends the
    // handling of the focus event here.
    setBackgroundRole(theme::kCurrentRow);
    setAutoFillBackground(event->type() == QEvent::FocusIn);
    return true;
}

// The list

CFrmTextMenu::CFrmTextMenu(QWidget* parent) : QFrame(parent), m_mark(new CScrollMark(this)) { InitTextMenuItem(); }

void CFrmTextMenu::InitTextMenuItem()
{
    for (int row = 0; row < kRows; ++row) {
        auto* label = new CTextMenuItem(this);
        // The row is captured, not the item, because the same label shows different items as pages
        // turn.
        connect(label, &CBaseLabel::clicked, this, [=] { Tap(row); });
        m_rows.push_back(label);
    }
}

void CFrmTextMenu::SetData(const XBTextMenuData* menu)
{
    m_items.clear();
    for (const MenuItem& item : menu->items) {
        // The list size before the insertion gives the number, so the first item gets "1. ".
        const QString number = menu->attr.style == MENU_NUMBERED ? QString("%1. ").arg(m_items.size() + 1) : QString();
        m_items.push_back({menu->attr.wrapList, number + toQString(item.prompt)});
    }
    ShowItem(menu->attr.defaultIndex);
}

void CFrmTextMenu::SetData(const XBDirectoryData* directory)
{
    m_itemsCall = true;
    m_items.clear();
    for (const DirMenuItem& item : directory->items)
        m_items.push_back({false, toQString(item.prompt)});
    ShowItem(directory->attr.defaultIndex);
}

// Lays out the list and opens the page with the given item. The focus row is merely stored here;
// showEvent applies it. Without items there is no page, and the look-ups below would read past an
// empty list.
void CFrmTextMenu::ShowItem(int index)
{
    if (!InitData())
        return;
    GetDefaultData(index, m_page, m_focusRow);
    UpdatePageData(m_page);
}

static void Fill(CTextMenuItem& label, const QString& text, bool wrap)
{
    label.SetLabLength(kRowWidth);
    label.SetTextWrap(wrap);
    label.SetTextContent(text);
}

// Works out the height of each item and the number of items on each page. It is measured with a
// label filled by the same function as the visible rows, so wrapped text takes the same height in
// both. Returns false if there are no pages.
bool CFrmTextMenu::InitData()
{
    CTextMenuItem measure(this);
    m_heights.clear();
    m_itemsPerPage.clear();
    for (const TextMenuItemData& item : m_items) {
        Fill(measure, item.text, item.wrap);
        m_heights.push_back(measure.GetAutoResizeHeight());
    }
    std::vector<int> pages;
    GetSumPage(height(), m_heights, pages);
    for (int items : pages) {
        // GetSumPage goes by height alone and may put more items on a page than there are labels.
        // A page of 20 small items becomes pages of 8, 8 and 4.
        for (; items > kRows; items -= kRows)
            m_itemsPerPage.push_back(kRows);
        m_itemsPerPage.push_back(items);
    }
    m_page = 1;
    return !m_itemsPerPage.empty();
}

// Pages

int CFrmTextMenu::GetItemNumByPage(int page) const { return m_itemsPerPage[page - 1]; }

// Adds up the pages before this one: with 8, 8 and 4 items, page 3 starts at item 16.
int CFrmTextMenu::FirstItemOf(int page) const
{
    return std::accumulate(m_itemsPerPage.begin(), m_itemsPerPage.begin() + page - 1, 0);
}

// Walks through the pages until the index fits: with 8, 8 and 4 items, index 10 becomes page 2,
// row 2. An index beyond the end stops at the last page with a row that is too large, which
// SetFocusItem has to deal with.
void CFrmTextMenu::GetDefaultData(int index, int& page, int& row) const
{
    page = 1;
    row = index;
    while (row >= GetItemNumByPage(page) && page < int(m_itemsPerPage.size()))
        row -= GetItemNumByPage(page++);
}

void CFrmTextMenu::ClearTextMenuItem()
{
    for (CTextMenuItem* row : m_rows)
        row->hide();
}

// All labels are hidden first, so a short page shows no leftovers of a full one. The rows are
// stacked by their measured heights, and the scroll mark gets the height above this page and that
// of the whole list.
void CFrmTextMenu::UpdatePageData(int page)
{
    ClearTextMenuItem();
    m_page = page;
    const int first = FirstItemOf(page);
    int y = 0;
    for (int row = 0; row < GetItemNumByPage(page); ++row) {
        const TextMenuItemData& item = m_items[first + row];
        CTextMenuItem& label = *m_rows[row];
        Fill(label, item.text, item.wrap);
        label.SetItemIndex(first + row);
        label.UpdateDiaplay();
        label.move(0, y);
        y += m_heights[first + row];
    }
    m_mark->Show(std::accumulate(m_heights.begin(), m_heights.begin() + first, 0),
                 std::accumulate(m_heights.begin(), m_heights.end(), 0));
    emit PageChanged(m_page, int(m_itemsPerPage.size()));
}

void CFrmTextMenu::OnNextPage()
{
    app_log(MODULE_XML_SCREENS, 6, "CFrmTextMenu::OnNextPage\n");
    // Turns past the last page to the first; a single page is left as it is. OnLastPage does the
    // same in the other direction.
    const int pages = int(m_itemsPerPage.size());
    if (pages > 1)
        UpdatePageData(m_page == pages ? 1 : m_page + 1);
}

void CFrmTextMenu::OnLastPage()
{
    app_log(MODULE_XML_SCREENS, 6, "CFrmTextMenu::OnLastPage\n");
    const int pages = int(m_itemsPerPage.size());
    if (pages > 1)
        UpdatePageData(m_page == 1 ? pages : m_page - 1);
}

// The item with the focus

int CFrmTextMenu::GetCurrentIndex() const
{
    // The focus may be elsewhere or on a label this page doesn't use; item 0 is the answer then.
    for (const CTextMenuItem* row : m_rows)
        if (row == focusWidget() && !row->isHidden())
            return row->GetItemIndex();
    return 0;
}

void CFrmTextMenu::SetFocusItem(int row)
{
    // A row outside the labels becomes the first one. A row that this page doesn't fill is hidden,
    // and the focus stays where it was.
    if (row < 0 || row >= kRows)
        row = 0;
    if (m_rows[row]->isHidden())
        return;
    m_rows[row]->setFocus();
    m_focusRow = row;
    emit CurrentItemChange(m_rows[row]->GetItemIndex());
}

void CFrmTextMenu::showEvent(QShowEvent*) { SetFocusItem(m_focusRow); }

// A tap opens an item. In directories, where this places a call, a tap on an unselected item only selects it.
void CFrmTextMenu::Tap(int row)
{
    // Has to be determined before SetFocusItem, which makes the tapped row the current one.
    const bool again = row == m_focusRow;
    SetFocusItem(row);
    if (again || !m_itemsCall)
        emit ClickItem(m_rows[row]->GetItemIndex());
}

void CFrmTextMenu::ScrollBy(int pixels) { m_scrolled += pixels; }

void CFrmTextMenu::EndScroll()
{
    // The distance is reset even if it was too short to count, so that small movements don't add
    // up over several gestures. A long one still turns just one page, forward for a positive
    // distance.
    const int scrolled = std::exchange(m_scrolled, 0);
    if (std::abs(scrolled) < theme::kRowHeight)
        return;
    if (scrolled > 0)
        OnNextPage();
    else
        OnLastPage();
    SetFocusItem(0);
}

// Returns whether the key was used.
bool CFrmTextMenu::ProcessKey(int key)
{
    if (m_itemsPerPage.empty())
        return false;
    const int last = GetItemNumByPage(m_page) - 1;
    // A digit selects a row of the current page: with eight rows per page, "1" on the second page
    // goes to the ninth item. A digit without a row, such as "9", counts as not handled.
    if (key >= '1' && key <= '9') {
        const bool isThere = key - '1' <= last;
        if (isThere)
            SetFocusItem(key - '1');
        return isThere;
    }
    switch (key) {
        case PHONE_KEY_OK:
            emit ClickItem(GetCurrentIndex());
            return true;
        case PHONE_KEY_LEFT:
            OnLastPage();
            SetFocusItem(0);
            return true;
        case PHONE_KEY_RIGHT:
            OnNextPage();
            SetFocusItem(0);
            return true;
        case PHONE_KEY_UP:
            if (m_focusRow > 0) {
                SetFocusItem(m_focusRow - 1);
            } else {
                // The page is turned first, so the last row is that of the new page. With a single
                // page the focus goes round to its own last row, and moving down works likewise.
                OnLastPage();
                SetFocusItem(GetItemNumByPage(m_page) - 1);
            }
            return true;
        case PHONE_KEY_DOWN:
            if (m_focusRow < last) {
                SetFocusItem(m_focusRow + 1);
            } else {
                OnNextPage();
                SetFocusItem(0);
            }
            return true;
        default:
            return false;
    }
}
