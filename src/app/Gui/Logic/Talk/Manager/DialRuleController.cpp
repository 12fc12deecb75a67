/*
 * Holds the dial rules in memory and decides with them whether a number on a given line is
 * rewritten, gets the area code, is dialled at once or is refused. LoadDialRule fills the lists
 * and the area code settings, and the queries use only what it loaded last, so a changed rule
 * counts after the next load. Users' patterns become regular expressions while loading, and
 * FindRule later runs them against the number. Accounts count from 0 but the lines in rules from
 * 1, which is why the queries add 1.
 */
#include "DialRuleController.h"
#include <cstdlib>
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "DialRules.h"
#include "PhoneNumber.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "regExp.h"
#include "trace.h"

// An empty list means that the rule holds for every line.
bool CRuleData::IsValidLineId(int lineNumber) const
{
    return listLineId.empty() || std::find(listLineId.begin(), listLineId.end(), lineNumber) != listLineId.end();
}

void CRuleData::SetLineId(const std::string& text)
{
    listLineId.clear();
    std::list<std::string> parts;
    CommonAPI_ParseStringBySeparator(text, ',', parts);
    for (const std::string& part : parts)
        if (const int line = atoi(part.c_str()))
            listLineId.push_back(line);
}

// In a user's pattern, "x" is any character, "." any number of characters, and "*" the key. A "+" with nothing before
// it that could be repeated is an ordinary character, as in a country code.
static std::string ToRegularExpression(std::string pattern)
{
    // The search resumes at `at + 2` because an inserted backslash moves the "+" one place on;
    // otherwise the same "+" would be found again. "+49x" ends up as "\+49.".
    for (size_t at = pattern.find('+'); at != std::string::npos; at = pattern.find('+', at + 2))
        if (at == 0 || pattern[at - 1] == '(' || pattern[at - 1] == '|')
            pattern.insert(at, "\\");
    // The order of the three replacements matters. The star key is escaped before "." brings in
    // new stars, and "x" comes last so that its dot is not widened to ".*". "*1x." turns into
    // "\*1x.", then "\*1x.*", then "\*1..*".
    pattern = CommonAPI_TranslateString(pattern, "*", "\\*");
    pattern = CommonAPI_TranslateString(pattern, ".", ".*");
    return CommonAPI_TranslateString(pattern, "x", ".");
}

static std::list<CRuleData> ReadRules(const DialRuleList& file)
{
    std::list<CRuleData> rules;
    const LoadedList list = LoadList(file.list);
    // A list that did not load whole is written again through an edit that changes nothing. The
    // rules are still read from what was loaded.
    if (!list.isWhole && ChangeList(file.list, [](pugi::xml_node) {}) == LIST_NOT_WRITTEN)
        app_log(MODULE_TALK, 3, "[TALK] %s cannot be written\n", file.list.path);
    for (const pugi::xml_node& node : list.entries.children()) {
        CRuleData rule;
        rule.strPattern = ToRegularExpression(node.attribute(file.pattern).value());
        rule.strReplace = file.replace ? node.attribute(file.replace).value() : "";
        rule.SetLineId(node.attribute(file.lines).value());
        // A rule without a pattern is dropped, and in a list with replacements also one whose
        // replacement is empty.
        if (!rule.strPattern.empty() && !(file.replace && rule.strReplace.empty()))
            rules.push_back(rule);
    }
    return rules;
}

static bool Covers(DIAL_RULE kind, DIAL_RULE one) { return kind == DIAL_RULE_ALL || kind == one; }

bool CDialRuleController::LoadDialRule(DIAL_RULE kind)
{
    if (Covers(kind, DIAL_RULE_REPLACE))
        m_replace = ReadRules(kReplaceRules);
    if (Covers(kind, DIAL_RULE_DIALNOW))
        m_dialNow = ReadRules(kDialNowRules);
    if (Covers(kind, DIAL_RULE_BLOCKOUT))
        m_blockOut = ReadRules(kBlockRules);
    if (Covers(kind, DIAL_RULE_AREACODE)) {
        m_areaCode.strPattern = configParser_GetConfigString("AreaCode");
        m_areaCode.SetLineId(configParser_GetConfigString("AreaCodeAccount"));
        m_areaCodeMinLen = configParser_GetConfigInt("AreaCodeMinLen");
        m_areaCodeMaxLen = configParser_GetConfigInt("AreaCodeMaxLen");
    }
    return true;
}

// The first rule for the line that matches the whole number, or null.
static const CRuleData* FindRule(const std::list<CRuleData>& rules, const std::string& number, int accountId)
{
    // The order in the file decides, since the first match wins. The matcher returns 0 for a
    // match.
    for (const CRuleData& rule : rules)
        if (rule.IsValidLineId(accountId + 1) && regExp_IsMatchedExact(rule.strPattern.c_str(), number.c_str()) == 0)
            return &rule;
    return nullptr;
}

// True means that a rule matched. `result` is the number itself if none did, or if the replacement
// failed.
bool CDialRuleController::GetReplaceNumber(const std::string& number, std::string& result, int accountId) const
{
    result = number;
    const CRuleData* rule = accountId == -1 ? nullptr : FindRule(m_replace, number, accountId);
    if (!rule)
        return false;
    char replaced[1024];
    const char *pattern = rule->strPattern.c_str(), *replacement = rule->strReplace.c_str();
    if (regExp_Replace(pattern, number.c_str(), replacement, replaced, sizeof replaced) == 0)
        result = replaced;
    app_log(MODULE_TALK, 6, "[TALK] Dial plan: %s becomes %s\n", HidePSW(number).c_str(), HidePSW(result).c_str());
    return true;
}

bool CDialRuleController::GetAreaCodeNumber(const std::string& number, std::string& result, int accountId) const
{
    if (number.empty() || accountId < 0)
        return false;
    result = number;
    // Characters and length are checked on a cleaned copy, while the prefix is put before the
    // number as given. With area code 0592 and limits 3 to 8, "8812345" becomes "05928812345" and
    // "12" stays as it is.
    std::string called = number;
    RemoveInvalidChar(called);
    if (number.find_first_of("*#+") == 0 || called.find_first_not_of("*#0123456789") != std::string::npos)
        return false;                           // feature code, international number, or name
    const int length = static_cast<int>(called.size());
    // A minimum length of 0 switches the area code off.
    if (!m_areaCode.IsValidLineId(accountId + 1) || m_areaCode.strPattern.empty() || m_areaCodeMinLen == 0 ||
        length < m_areaCodeMinLen || length > m_areaCodeMaxLen)
        return false;
    result.insert(0, m_areaCode.strPattern);
    return true;
}

bool CDialRuleController::IsDialNowNumber(const std::string& number, int accountId) const
{
    return accountId != -1 && FindRule(m_dialNow, number, accountId);
}

bool CDialRuleController::IsBlockOutNumber(const std::string& number, int accountId) const
{
    return !number.empty() && FindRule(m_blockOut, DialledNumber(number), accountId);
}

CDialRuleController* GetControllerInstance() { return &CTalklogicManager::GetInstance()->DialRules(); }
