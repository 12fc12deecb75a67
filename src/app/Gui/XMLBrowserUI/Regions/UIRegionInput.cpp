#include "UIRegionInput.h"
#include "InputHook.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/AutoResizeLab.h"
#include "XMLInputFrame.h"
#include "screenscript.h"

constexpr int kTitleHeight = 34;

CUIRegionInput::CUIRegionInput()
    : m_title(new AutoResizeLab(RECT_XMLBrowser.width(), 0, this)), m_input(new DlgInput(this))
{
    m_title->setContentsMargins(theme::kMargin, 0, theme::kMargin, 0);
    m_title->setAlignment(Qt::AlignCenter);
    m_title->setFont(MakeUIFont(18, 75));
    m_title->SetMinimumHeight(kTitleHeight);
    connect(m_input, &DlgInput::FrameFocusChange, this, [this] { LineEditFocusChange(); });
}

void CUIRegionInput::Update(const XBData* data)
{
    const auto* form = dynamic_cast<const XBInputData*>(data);
    if (!form)
        return;
    m_title->setWordWrap(form->attr.titleWrap);
    m_title->SetLabText(toQString(form->attr.title));
    const int top = form->attr.title.empty() ? 0 : std::min(m_title->height(), height() / 2);
    m_title->setFixedHeight(top);
    m_input->setGeometry(0, top, width(), height() - top);

    std::list<InputField*> fields;
    for (InputField& field : form->fields)
        fields.push_back(&field);
    m_input->SetFrameDisplayMode(form->attr.displayMode);
    m_input->InitInputFrame(fields);
    m_input->SetFocusItem(form->attr.defaultIndex);
    m_type = form->attr.type;
    SetScreen(form->attr, form->softkeys);
}

int CUIRegionInput::GetCurrentItem() const { return m_input->GetFrameCurrentItem(); }
XBPageData CUIRegionInput::GetPageData() const { return m_input->GetFrameLineEditValue(); }
void CUIRegionInput::LineEditFocusChange() { emit RegionAction(REGION_ITEM_CHANGED); }

bool CUIRegionInput::OnRegionKey(int key)
{
    if (key == PHONE_KEY_OK) {
        const XBPageData values = GetPageData();
        xmlbrowser_OnAction(GetElementID(), XB_ACTION_OK, &values);
        return true;
    }
    return m_input->ProcessKey(key);
}

void CUIRegionInput::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    switch (m_type) {
        case INPUT_IP:
            return FillSoftkeys(keys, {XB_SOFTKEY_EXIT, XB_SOFTKEY_DOT, XB_SOFTKEY_BACKSPACE, XB_SOFTKEY_SUBMIT});
        case INPUT_STRING:
            return FillSoftkeys(keys, {XB_SOFTKEY_EXIT, XB_SOFTKEY_CHANGEMODE, XB_SOFTKEY_BACKSPACE, XB_SOFTKEY_DOT,
                                       XB_SOFTKEY_NEXTSPACE, XB_SOFTKEY_SUBMIT});
        case INPUT_NUMBER:
            return FillSoftkeys(keys, {XB_SOFTKEY_EXIT, XB_SOFTKEY_NO_URI, XB_SOFTKEY_BACKSPACE, XB_SOFTKEY_SUBMIT});
        default:
            return FillSoftkeys(keys,
                                {XB_SOFTKEY_EXIT, XB_SOFTKEY_CHANGEMODE, XB_SOFTKEY_BACKSPACE, XB_SOFTKEY_SUBMIT});
    }
}
