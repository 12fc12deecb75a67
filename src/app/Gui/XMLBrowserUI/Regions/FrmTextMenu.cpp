#include "absent.h"

#include "FrmTextMenu.h"

CTextMenuItem::CTextMenuItem(QWidget* parent) : CBaseLabel(parent)
{
    Absent(__func__);
}

bool CTextMenuItem::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

CFrmTextMenu::CFrmTextMenu(QWidget* parent)
{
    Absent(__func__);
}

void CFrmTextMenu::SetData(const XBTextMenuData* menu)
{
    Absent(__func__);
}

void CFrmTextMenu::SetData(const XBDirectoryData* directory)
{
    Absent(__func__);
}

int CFrmTextMenu::GetCurrentIndex() const
{
    Absent(__func__);
    return {};
}

bool CFrmTextMenu::ProcessKey(int key)
{
    Absent(__func__);
    return {};
}

void CFrmTextMenu::SetFocusItem(int row)
{
    Absent(__func__);
}

void CFrmTextMenu::SelectItemIndex(int index)
{
    Absent(__func__);
}

void CFrmTextMenu::OnNextPage()
{
    Absent(__func__);
}

void CFrmTextMenu::OnLastPage()
{
    Absent(__func__);
}

void CFrmTextMenu::showEvent(QShowEvent* event)
{
    Absent(__func__);
}

void CFrmTextMenu::InitTextMenuItem()
{
    Absent(__func__);
}

void CFrmTextMenu::ClearTextMenuItem()
{
    Absent(__func__);
}

bool CFrmTextMenu::InitData()
{
    Absent(__func__);
    return {};
}

void CFrmTextMenu::UpdatePageData(int page)
{
    Absent(__func__);
}

void CFrmTextMenu::GetDefaultData(int index, int& page, int& row) const
{
    Absent(__func__);
}

int CFrmTextMenu::GetItemNumByPage(int page) const
{
    Absent(__func__);
    return {};
}

int CFrmTextMenu::GetPageItemData(int page, std::vector<TextMenuItemData>& items, std::vector<int>& heights) const
{
    Absent(__func__);
    return {};
}
