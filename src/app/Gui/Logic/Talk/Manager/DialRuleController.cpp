#include "absent.h"

#include "DialRuleController.h"
#include "TalklogicManager.h"

CDialRuleController* GetControllerInstance() { return &CTalklogicManager::GetInstance()->DialRules(); }

bool CRuleData::IsValidLineId(int lineNumber) const
{
    Absent(__func__);
    return {};
}

void CRuleData::SetLineId(const std::string& text)
{
    Absent(__func__);
}

bool CDialRuleController::LoadDialRule(DIAL_RULE kind)
{
    Absent(__func__);
    return {};
}

void CDialRuleController::UnLoadDialRule(DIAL_RULE kind)
{
    Absent(__func__);
}

bool CDialRuleController::GetReplaceNumber(const std::string& number, std::string& result, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CDialRuleController::GetAreaCodeNumber(const std::string& number, std::string& result, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CDialRuleController::IsDialNowNumber(const std::string& number, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CDialRuleController::IsBlockOutNumber(const std::string& number, int accountId) const
{
    Absent(__func__);
    return {};
}
