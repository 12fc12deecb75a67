#include "UIRegionTexts.h"
#include <list>
#include "InputHook.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/AutoResizeLab.h"
#include "Widgets/AutoResizeListView.h"
#include "Widgets/XMLWidgetPool.h"

int CUIRegionTextBase::GetCurrentItem() const { return -m_scrolled->y(); }
void CUIRegionTextBase::SetCurrentItem(int item) { m_page->ScrollBy(item - GetCurrentItem()); }

bool CUIRegionTextBase::OnRegionKey(int key)
{
    if (key != PHONE_KEY_OK)
        return m_page->ProcessPhonekey(key);
    emit RegionAction(REGION_ITEM_CHOSEN);
    return true;
}

// Plain text

CUIRegionTextScreen::CUIRegionTextScreen()
    : m_text(CXMLWidgetPool::GetInstance()->GetWidgetFromPool<AutoResizeLab>(this))
{
    m_text->SetFixWidth(RECT_XMLBrowser.width());
    m_text->SetCellRowHeight(0);
    m_text->setContentsMargins(theme::kMargin, 0, theme::kMargin, 0);
    m_text->setAlignment(Qt::AlignTop);
    m_text->setFont(MakeUIFont(18, 50));
    m_text->setWordWrap(true);
    m_page = CXMLWidgetPool::GetInstance()->GetWidgetFromPool<CR7XScrollPage>(this);
    m_page->SetChildPage(m_text, 0, false);
    m_page->show();
    m_scrolled = m_text;
}

CUIRegionTextScreen::~CUIRegionTextScreen()
{
    CXMLWidgetPool* pool = CXMLWidgetPool::GetInstance();
    pool->PutWidget(m_text);
    pool->PutWidget(m_page);
}

void CUIRegionTextScreen::Update(const XBData* data)
{
    const auto* screen = dynamic_cast<const XBTextScreenData*>(data);
    if (!screen)
        return;
    const int top = ShowTitle(screen->attr);
    m_page->setGeometry(0, top, width(), height() - top);
    m_page->SetSingleStep(m_text->FontlineSpacing());
    m_page->SetPageStep(m_page->height());
    m_text->SetLabText(toQString(screen->text));
    SetScreen(screen->attr, screen->softkeys);
}

// Formatted text

CDlgFormattedTextScreen::CDlgFormattedTextScreen()
    : m_header(new AutoResizeListView(this)), m_scroll(new AutoResizeListView(this)),
      m_footer(new AutoResizeListView(this))
{
    m_page = new CR7XScrollPage(this);
    m_page->SetChildPage(m_scroll, 0, false);
    m_scrolled = m_scroll;
}

static void Show(const ItemList<LineData>& lines, int most, int width, AutoResizeListView& view)
{
    std::list<LineData*> shown;
    for (LineData& line : lines)
        if (int(shown.size()) < most)
            shown.push_back(&line);
    view.SetItemFixWidth(width);
    view.resize(width, 0);
    view.SetViewData(shown, true);
}

void CDlgFormattedTextScreen::Update(const XBData* data)
{
    constexpr int kRowHeight = 30;
    const auto* screen = dynamic_cast<const XBFormattedTextData*>(data);
    if (!screen)
        return;
    Show(screen->header, 2, width(), *m_header);
    Show(screen->footer, 1, width(), *m_footer);
    Show(screen->scroll, INT_MAX, width(), *m_scroll);
    m_footer->move(0, height() - m_footer->height());
    m_page->setGeometry(0, m_header->height(), width(), height() - m_header->height() - m_footer->height());
    m_page->SetSingleStep(kRowHeight);
    m_page->SetPageStep(m_page->height());
    SetScreen(screen->attr, screen->softkeys);
}
