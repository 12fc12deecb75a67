#include "UIRegionInput.h"
#include "InputHook.h"
#include "XMLInputFrame.h"
#include "screenscript.h"

CUIRegionInput::CUIRegionInput() : m_input(new DlgInput(this))
{
    connect(m_input, &DlgInput::FrameFocusChange, this, [this] { LineEditFocusChange(); });
}

void CUIRegionInput::Update(const XBData* data)
{
    const auto* form = dynamic_cast<const XBInputData*>(data);
    if (!form)
        return;
    const int top = ShowTitle(form->attr);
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
void CUIRegionInput::SetCurrentItem(int item) { m_input->SetFrameCurrentItem(item); }
XBPageData CUIRegionInput::GetPageData() const { return m_input->GetFrameLineEditValue(); }
void CUIRegionInput::SetPageData(const XBPageData& entered) { m_input->SetFrameLineEditValue(entered); }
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
