/*
 * Opens the page that a menu action names. BaseUI_CreateSubPage asks the dialog manager for a
 * dialog of that name and passes it the request through SetData; if there is none, CPlainPage
 * shows the name and page mode instead. BaseUI_RegisterDlgClass has to run first, as this fallback
 * is also created by its class name.
 */
#include "BaseUI.h"
#include <QKeyEvent>
#include <QLabel>
#include "CommonAPI.h"
#include "InputHook.h"
#include "PlainPage.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "UIManager.h"

static const char* const kPlainPage = "CPlainPage";

// An action that cannot be parsed is taken as the page name itself.
static std::string PageNameOf(const std::string& action)
{
    std::string type, name;
    return CommonAPI_ParseActionInfo(&type, &name, action) ? name : action;
}

CPlainPage::CPlainPage() : m_text(new QLabel(this))
{
    m_text->setGeometry(0, 0, RECT_ZERO.width(), RECT_ZERO.height());
    m_text->setAlignment(Qt::AlignCenter);
    m_text->setFont(MakeUIFont(24, 50));
    m_text->setForegroundRole(theme::kQuietText);
    InitSoftKeyData();
    // Needs the four keys made by InitSoftKeyData, as back() of an empty vector is undefined.
    m_softkeys.back().action = "back";
    m_softkeys.back().label = "Back";
}

void CPlainPage::SetData(void* data)
{
    const auto* request = static_cast<const SubMenuData*>(data);
    ShowText(QString::number(request->pageMode));
    SetTitle(toQString(PageNameOf(request->action)));
}

void CPlainPage::ShowText(const QString& text) { m_text->setText(text); }

bool CPlainPage::OnAction(const QString& action)
{
    if (action == "back")
        UIManager_PutPrivateDlg(this);
    return true;
}

// Takes only the cancel key; false lets other events go on.
bool CPlainPage::eventFilter(QObject*, QEvent* event)
{
    return event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == PHONE_KEY_CANCEL &&
           OnAction("back");
}

void BaseUI_RegisterDlgClass() { CDialogFactory::RegisterDialog(kPlainPage, CPlainPage::CreateInstance); }

int BaseUI_CreateSubPage(const SubMenuData& request)
{
    const std::string name = PageNameOf(request.action);
    if (name.empty())
        return 0;
    CBaseDialog* page = UIManager_CreatePrivateDlg(name, name);
    if (!page)
        page = UIManager_CreatePrivateDlg(kPlainPage, name);
    if (!page)
        return 0;
    // This copy ends with the call, so a page must not keep the pointer that SetData gets.
    SubMenuData data = request;
    page->SetData(&data);
    UIManager_UpdateWnd(page);
    return 1;
}

int BaseUI_CreateSubPage(const std::string& pageName, int pageMode)
{
    return BaseUI_CreateSubPage({pageName, pageMode, nullptr});
}

CNetworkChangeObject* GetNetworkChangeObjectInstance()
{
    static CNetworkChangeObject flag;
    return &flag;
}
