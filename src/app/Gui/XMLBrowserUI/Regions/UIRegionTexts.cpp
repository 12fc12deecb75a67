#include "UIRegionTexts.h"
#include <list>
#include "InputHook.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/AutoResizeLab.h"
#include "Widgets/AutoResizeListView.h"
#include "Widgets/XMLWidgetPool.h"

bool CUIRegionTextBase::OnRegionKey(int key)
{
    if (key != PHONE_KEY_OK)
        return m_page->ProcessPhonekey(key);
    emit RegionAction(REGION_ITEM_CHOSEN);
    return true;
}

// Plain text

constexpr int kTitleHeight = 34;

static AutoResizeLab* BorrowLabel(QWidget* parent, Qt::Alignment alignment, int weight)
{
    auto* label = CXMLWidgetPool::GetInstance()->GetWidgetFromPool<AutoResizeLab>(parent);
    label->SetFixWidth(RECT_XMLBrowser.width());
    label->SetCellRowHeight(0);
    label->setContentsMargins(theme::kMargin, 0, theme::kMargin, 0);
    label->setAlignment(alignment);
    label->setFont(MakeUIFont(18, weight));
    label->show();
    return label;
}

CUIRegionTextScreen::CUIRegionTextScreen()
    : m_title(BorrowLabel(this, Qt::AlignCenter, 75)), m_text(BorrowLabel(this, Qt::AlignTop, 50))
{
    m_page = CXMLWidgetPool::GetInstance()->GetWidgetFromPool<CR7XScrollPage>(this);
    m_page->SetChildPage(m_text, 0, false);
    m_page->show();
    m_title->SetMinimumHeight(kTitleHeight);
    m_text->setWordWrap(true);
}

CUIRegionTextScreen::~CUIRegionTextScreen()
{
    CXMLWidgetPool* pool = CXMLWidgetPool::GetInstance();
    pool->PutWidget(m_text);
    pool->PutWidget(m_title);
    pool->PutWidget(m_page);
}

void CUIRegionTextScreen::Update(const XBData* data)
{
    const auto* screen = dynamic_cast<const XBTextScreenData*>(data);
    if (!screen)
        return;
    m_title->setWordWrap(screen->attr.titleWrap);
    m_title->SetLabText(toQString(screen->attr.title));
    m_title->setVisible(!screen->attr.title.empty());
    const int top = screen->attr.title.empty() ? 0 : std::min(m_title->height(), height() / 2);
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
