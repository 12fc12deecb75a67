/*
 * Bodies for the two element base classes that only report their own name to Absent() and, where a
 * result is due, return false. Kinds/ElementBase.cpp defines the same members, so a program links
 * one or the other.
 */
#include "absent.h"

#include "ElementBase.h"
#include "XMLBrowserManager.h"

CElementBase::CElementBase(CXMLBrowserManager& browser) : m_browser(browser), m_id()
{
    Absent(__func__);
}

CElementBase::~CElementBase()
{
    Absent(__func__);
}

void CElementBase::Announce()
{
    Absent(__func__);
}

void CElementBase::ProcessLegalURL(const std::string& url)
{
    Absent(__func__);
}

bool CElementHaveUIBase::AfterCreate()
{
    Absent(__func__);
    return {};
}

bool CElementHaveUIBase::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}

void CElementHaveUIBase::AddSelectionToURI(std::string& uri, const std::string& selection)
{
    Absent(__func__);
}
