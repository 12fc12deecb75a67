/*
 * Behaviour shared by the elements of the XML browser: numbering, announcing a new page, opening
 * its links and handling common user actions. The elements hold no browser state of their own but
 * work through the CXMLBrowserManager they were created with. Kinds of element build on these
 * defaults and call Announce once they are ready to be shown.
 */
#include "ElementBase.h"
#include "DssKey.h"
#include "Manager/ElementManager.h"
#include "Manager/XMLBrowserManager.h"
#include "PhoneCommands.h"
#include "URIProcesser.h"
#include "callcore.h"
#include "keypanel.h"
#include "screenscriptui.h"
#include "trace.h"

static int NextId()
{
    static int last = 0;
    // Runs from 1 to INT32_MAX and then starts again at 1, which avoids signed overflow and never
    // gives out 0 or a negative id.
    return last = last == INT32_MAX ? 1 : last + 1;
}

CElementBase::CElementBase(CXMLBrowserManager& browser) : m_browser(browser), m_id(NextId()) {}
CElementBase::~CElementBase() = default;

void CElementBase::Announce()
{
    m_browser.ExitMessageBox();
    if (IsNeedPlayBeep())
        m_browser.PlayBeep();
}

void CElementBase::ProcessLegalURL(const std::string& url)
{
    // Comparing four characters lets "https" through as well; the test is case-sensitive, so
    // "HTTP" is refused.
    if (url.compare(0, 4, "http") == 0) {
        m_browser.URIs().ProcessURI(url);
        return;
    }
    app_log(MODULE_XML_BROWSER, 6, "error! not http(s) uri.\n");
    m_browser.ShowMessageBox(XB_TIP_INVALID_URI, 3000);
}

bool CElementHaveUIBase::AfterCreate()
{
    Announce();
    return true;
}

bool CElementHaveUIBase::OnAction(XB_ACTION_TYPE action, XBActionData data, bool&, bool& refresh)
{
    switch (action) {
        case XB_ACTION_EXIT:
            // The element may be gone after this call, so none of its members are used afterwards.
            refresh = Browser().Elements().DeleteElement(GetID());
            return true;
        case XB_ACTION_SOFTKEY_URI:
        case XB_ACTION_SOFTKEY:
            return true;
        case XB_ACTION_URI: {
            const auto* key = data.As<XBUriAndFocus>();
            if (key)
                Browser().URIs().ProcessURI(key->uri);
            // Data of another type gives a null pointer, and the action then counts as not
            // handled.
            return key;
        }
        case XB_ACTION_FOCUS:
            if (const int* index = data.As<int>())
                m_view.item = *index;
            return true;
        case XB_ACTION_LEAVE:
            if (const auto* view = data.As<XBView>())
                m_view = *view;
            return true;
        default:
            return false;
    }
}

// False means that the key has a function of its own, which is left to the caller. True means the
// press is dealt with, even if only by telling the user that no call is possible.
bool CElementHaveUIBase::CallOnLine(int key, const std::string& number)
{
    const CDssKey* pressed = dsskey_GetDsskeyAction(key);
    const bool isLine = pressed && pressed->GetDsskeyType() == DSSKEY_LINE;
    if (pressed && !isLine && !pressed->GetValue().empty())
        return false;
    if (!isLine || number.empty()) {
        talkLogic_ShowImpossible();
        return true;
    }
    talklogic_CallOut(number.c_str(), "", dsskey_GetDsskeyLine(key));
    Browser().Exit();
    return true;
}

void CElementHaveUIBase::AddSelectionToURI(std::string& uri, const std::string& selection)
{
    // "a?b=1" with selection "x" becomes "a?b=1&selection=x", while "a" becomes "a?selection=x".
    // The selection is appended as it is, without escaping.
    if (!selection.empty())
        uri += (uri.find('?') == std::string::npos ? "?selection=" : "&selection=") + selection;
}
