#include "UIRegionBase.h"
#include <QKeyEvent>
#include <algorithm>
#include "DssKeyTypes.h"
#include "InputHook.h"
#include "MainWnd.h"
#include "StyleUI.h"
#include "Theme.h"
#include "UIKernel.h"
#include "Widgets/AutoResizeLab.h"
#include "Widgets/TypeTables.h"
#include "Widgets/XMLWidgetPool.h"
#include "callcore.h"
#include "screenscript.h"

CUIRegionBase::CUIRegionBase() = default;
CUIRegionBase::~CUIRegionBase() { CXMLWidgetPool::GetInstance()->PutChildrenWidget(this); }

int CUIRegionBase::ShowTitle(const TitledAttr& attr)
{
    constexpr int kTitleHeight = 34;
    if (attr.title.empty())
        return 0;
    auto* title = new AutoResizeLab(width(), 0, this);
    title->setContentsMargins(theme::kMargin, 0, theme::kMargin, 0);
    title->setAlignment(Qt::AlignCenter);
    title->setFont(MakeUIFont(18, 75));
    title->SetMinimumHeight(kTitleHeight);
    title->setWordWrap(attr.titleWrap);
    title->SetLabText(toQString(attr.title));
    title->ResetSetTextByHeight(height() / 2);
    title->resize(width(), std::min(title->height(), height() / 2));
    return title->height();
}

// Soft keys

void CUIRegionBase::SetScreen(const ScreenAttr& attr, const VNVector<SoftkeyParam>& softkeys)
{
    m_lockIn = attr.lockIn;
    m_quitTime = attr.timeout;
    SetSoftkey(softkeys);
}

void CUIRegionBase::SetSoftkey(const VNVector<SoftkeyParam>& keys)
{
    if (keys.size() > 0)
        m_softkeys = keys;
    else
        SetDefaultSoftkey(m_softkeys);
}

void CUIRegionBase::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const { FillSoftkeys(keys, {XB_SOFTKEY_EXIT}); }

void CUIRegionBase::FillSoftkeys(VNVector<SoftkeyParam>& keys, std::initializer_list<XB_SOFTKEY_TYPE> types)
{
    keys.clear();
    for (const XB_SOFTKEY_TYPE type : types)
        keys.push_back(TypeToSoftInfo(type));
}

// Keys

bool CUIRegionBase::IsSoftkey(int key) { return key >= PHONE_KEY_HOTKEY1 && key <= PHONE_KEY_HOTKEY4; }

bool CUIRegionBase::IsProcessInTalk(int key)
{
    return IsSoftkey(key) || (key >= PHONE_KEY_LEFT && key <= PHONE_KEY_DOWN) || key == PHONE_KEY_OK;
}

// True for keys that control the call. During a call a page only gets keys that navigate in it, enter text or leave it.
static bool BelongsToCall(int key)
{
    const bool isOfPages = CUIRegionBase::IsProcessInTalk(key) || key == PHONE_KEY_CANCEL ||
                           key == PHONE_KEY_BACKSPACE || !inputHook_TextOf(key).empty();
    return !isOfPages && talkLogic_SessionExist(false);
}

// True for keys that would leave the page. A locked page blocks only these and, in its key hook, the redial key.
static bool LeavesObject(int key)
{
    return key == PHONE_KEY_CANCEL || key == PHONE_KEY_SMS || key == PHONE_KEY_PHONEBOOK ||
           dsskey_GetLinekeyIndex(key) != -1;
}

bool CUIRegionBase::RegionBaseKeypadHook(int key, bool pressed)
{
    return pressed && m_lockIn && key == PHONE_KEY_REDIAL && !BelongsToCall(key);
}

bool CUIRegionBase::eventFilter(QObject* object, QEvent* event)
{
    if (!event || event->type() != QEvent::KeyPress)
        return false;
    return OnKeyPress(object, event) || OnRegionKey(static_cast<QKeyEvent*>(event)->key());
}

bool CUIRegionBase::OnKeyPress(QObject* object, QEvent* event)
{
    if (!object || !event)
        return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (IsSoftkey(key) || BelongsToCall(key))
        return false;
    return m_lockIn ? LeavesObject(key) : ProcessKey(key);
}

bool CUIRegionBase::ProcessKey(int key)
{
    const int item = GetCurrentItem(), line = dsskey_GetLinekeyIndex(key);
    const bool takesLine = line != -1 || key == PHONE_KEY_HANDFREE || key == PHONE_KEY_OFF_HOOK;
    if (takesLine && (GetMainWndInstance()->ScreenGuard().IgnoresPress() ||
                      inputHook_GuardOf(PHONE_KEY_HANDFREE).IgnoresPress()))
        return false;                           // meant for the last screen, or for a call that covered the page
    if (line != -1) {
        const XBLineKey lineKey = {DSSKEYINFO(DMT_LINEKEY_MODULE, line, -1), item};
        return xmlbrowser_OnAction(m_elementId, XB_ACTION_LINEKEY, &lineKey);
    }
    switch (key) {
        case PHONE_KEY_HANDFREE: return xmlbrowser_OnAction(m_elementId, XB_ACTION_HANDFREE, &item);
        case PHONE_KEY_OFF_HOOK: return xmlbrowser_OnAction(m_elementId, XB_ACTION_OFFHOOK, &item);
        case PHONE_KEY_ON_HOOK: xmlbrowser_OnAction(m_elementId, XB_ACTION_EXIT_ALL, nullptr); return true;
        case PHONE_KEY_CANCEL: xmlbrowser_OnAction(m_elementId, XB_ACTION_EXIT, nullptr); return true;
        default: return false;
    }
}
