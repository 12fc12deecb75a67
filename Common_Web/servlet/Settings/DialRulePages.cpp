/*
 * Provides two pages, for replace rules and dial-now rules, that differ only in the Kind given to
 * the shared class DialRulePage. FillPage numbers the rules by their position in the file and
 * gives the page a version of that file. Add, Edit and Del each pass a function to Store, which
 * checks the user's right, runs the function on the list through ChangeList, and then either shows
 * the reason for a refusal or notifies the phone and shows the page again. Since rules are
 * addressed by row number, Edit and Del first compare the version in the form with the current
 * file.
 */
#include <algorithm>
#include "DialRules.h"
#include "PageDevice.h"
#include "PageTools.h"
#include "WebPage.h"
#include "WholeFile.h"
#include "trace.h"

constexpr int kMaxRules = 100, kRows = 10;      // rows of the page: at most, at least
constexpr char kIncomplete[] = "Error:The rule lacks a number. Nothing was changed.";

struct RuleAttribute {
    const char *name, *variable, *field;        // in the file; of the page; of its form
    bool mayBeEmpty = false;
};

// A page with rules that can be added, changed and deleted.
class DialRulePage : public WebPage {
public:
    struct Kind {
        const char *page, *tab, *level;
        // Only a reference, even in the copy that m_kind holds, so the list must outlive the
        // servlet.
        const StoredList& file;
        std::vector<RuleAttribute> attributes;
        Notice changed;
        bool isLimited;                         // to kMaxRules
    };
    explicit DialRulePage(const Kind& kind)
        : WebPage({kind.page, kind.tab, {}, {}, {kind.level}},
                  {{"load", &DialRulePage::loadConfig},
                   {"add", &DialRulePage::Add, CHANGES},
                   {"edit", &DialRulePage::Edit, CHANGES},
                   {"del", &DialRulePage::Del, CHANGES}}),
          m_kind(kind)
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int Add(HttpRequest* request, HttpResponse* response);
    int Edit(HttpRequest* request, HttpResponse* response);
    int Del(HttpRequest* request, HttpResponse* response);

    template <class Change> int Store(HttpRequest* request, HttpResponse* response, Change change);
    void SetAttributes(HttpRequest* request, pugi::xml_node rule) const;
    bool IsIncomplete(HttpRequest* request) const;
    bool IsOutdated(HttpRequest* request) const;

    const Kind m_kind;
};

static std::string Version(const StoredList& list)
{
    // A hash of the whole file, so a change of any rule counts. A file that cannot be read is
    // treated as empty. The number is only good for comparison within one run of the program, as
    // std::hash promises no more.
    return std::to_string(std::hash<std::string>()(ReadWholeFile(list.path).value_or("")));
}

// True if the list has changed since it was shown: the form's row numbers would then mean other rules.
bool DialRulePage::IsOutdated(HttpRequest* request) const
{
    const char* shown = request->getParameter("shown");
    // A form without "shown" is not taken as outdated.
    return shown && shown != Version(m_kind.file);
}

// The phone ignores such a rule, and the page does not show one without a pattern.
bool DialRulePage::IsIncomplete(HttpRequest* request) const
{
    return std::any_of(m_kind.attributes.begin(), m_kind.attributes.end(), [=](const RuleAttribute& attribute) {
        // Only attributes with mayBeEmpty, the accounts on both pages, may be left blank.
        return !attribute.mayBeEmpty && FieldOf(request, attribute.field).empty();
    });
}

static int Count(const pugi::xml_node& root)
{
    const auto rules = root.children();
    return int(std::distance(rules.begin(), rules.end()));
}

bool DialRulePage::FillPage(HttpRequest*, TMPL_varlist* list)
{
    const LoadedList rules = LoadList(m_kind.file);
    pugi::xml_node rule = rules.entries.first_child();
    TMPL_loop* loop = nullptr;
    // Shows at least 10 and at most 100 rows: 3 rules give 7 blank rows, and of 150 rules the
    // first 100 appear. Past the end the null node returns empty texts.
    for (int row = 1; row <= kMaxRules && (rule || row <= kRows); ++row, rule = rule.next_sibling()) {
        TMPL_varlist* variables = SetVariables(nullptr, {{"row", row}, {"setColor", (row - 1) % 2}});
        for (const RuleAttribute& attribute : m_kind.attributes)
            SetVariables(variables, {{attribute.variable, rule.attribute(attribute.name).value()}});
        loop = TMPL_add_varlist(loop, variables);
    }
    TMPL_add_loop(list, "TRLoop", loop);
    // The form returns "shown" to IsOutdated.
    SetVariables(list, {{"max", kMaxRules}, {"shown", Version(m_kind.file)}});
    GetTR069Supported(list);
    return true;
}

void DialRulePage::SetAttributes(HttpRequest* request, pugi::xml_node rule) const
{
    // Add and Edit share this, so an edit replaces all attributes of the kind and leaves others in
    // the element alone.
    for (const RuleAttribute& attribute : m_kind.attributes)
        SetAttribute(rule, attribute.name, FieldOf(request, attribute.field).c_str());
}

// change returns the reason if it refuses, else null.
template <class Change> int DialRulePage::Store(HttpRequest* request, HttpResponse* response, Change change)
{
    // This reason stands unless change runs: without the right to change, the && below skips
    // ChangeList altogether.
    const char* reason = "Error:You don't have enough jurisdiction!";
    // change sets reason to its refusal or to null, and a failed write then replaces either.
    // Functions passed here must therefore refuse before they alter the list.
    if (PageUser(request).MayChange(m_kind.level) &&
        ChangeList(m_kind.file, [&](pugi::xml_node rules) { reason = change(rules); }) == LIST_NOT_WRITTEN)
        reason = "Error:No space left!";
    if (reason) {
        log_log(MODULE_WEB, 4, "%s: %s\n", GetName(), reason);
        return SetNoticePage(response, false, GetName(), reason);
    }
    // Reached whenever nothing was refused, even if the list came out the same.
    m_kind.changed.Send();
    return ShowAgain(response);
}

int DialRulePage::Add(HttpRequest* request, HttpResponse* response)
{
    return Store(request, response, [=](pugi::xml_node root) -> const char* {
        if (IsIncomplete(request))
            return kIncomplete;
        // With 99 rules one more is accepted, with 100 none. The count is taken from the list
        // being changed, not from the page.
        if (m_kind.isLimited && Count(root) >= kMaxRules)
            return "Error:Too many rules!";
        SetAttributes(request, root.append_child("Data"));
        return nullptr;
    });
}

int DialRulePage::Edit(HttpRequest* request, HttpResponse* response)
{
    const char* place = request->getParameter("currentIndex");
    return Store(request, response, [=](pugi::xml_node root) -> const char* {
        if (IsIncomplete(request))
            return kIncomplete;
        if (IsOutdated(request))
            return kListChanged;
        // Counts down to the chosen row: "3" reaches 0 at the third rule. A missing or zero index
        // starts at 0, goes negative and so changes nothing.
        int left = place ? atoi(place) : 0;
        for (pugi::xml_node rule : root.children())
            if (--left == 0)
                SetAttributes(request, rule);
        return nullptr;
    });
}

int DialRulePage::Del(HttpRequest* request, HttpResponse* response)
{
    const char* marked = request->getParameter("recountNum");
    VNList<std::string> places;
    String2List(places, marked ? marked : "", ',');
    return Store(request, response, [&](pugi::xml_node root) -> const char* {
        if (IsOutdated(request))
            return kListChanged;
        // The nodes are collected first so that the numbers keep meaning the rows shown. Removing
        // while counting would shift them: for "1,2" the second removal would hit the former third
        // rule.
        std::vector<pugi::xml_node> rules;
        for (const pugi::xml_node& rule : root.children())
            rules.push_back(rule);
        for (const std::string& place : places)
            if (const int number = atoi(place.c_str()); number >= 1 && number <= int(rules.size()))
                root.remove_child(rules[number - 1]);           // no effect if already removed
        return nullptr;
    });
}

// Replace rules need both a pattern and a replacement, and their number is not limited.
struct SettingsDialplanServlet final : DialRulePage {
    SettingsDialplanServlet()
        : DialRulePage({"settings-dialplan", "replace-rule", "PhoneReplaceRuleControl", kReplaceRules.list,
                        {{kReplaceRules.pattern, "textPrefix", "editPrefix"},
                         {kReplaceRules.replace, "textReplace", "editReplace"},
                         {kReplaceRules.lines, "textAccount", "editAccount", true}},
                        ToPhone(ST_DIALPLAN), false})
    {
    }
};

// Dial-now rules have no replacement, and Add refuses more than kMaxRules of them.
struct SettingsDialnowServlet final : DialRulePage {
    SettingsDialnowServlet()
        : DialRulePage({"settings-dialnow", "dial-now", "PhoneDialnowControl", kDialNowRules.list,
                        {{kDialNowRules.pattern, "textRule", "editRule"},
                         {kDialNowRules.lines, "textAccount", "editAccount", true}},
                        ToPhone(ST_DIALNOW), true})
    {
    }
};

extern "C" HttpServlet* createSettingsDialplanServlet() { return new SettingsDialplanServlet; }
extern "C" HttpServlet* createSettingsDialnowServlet() { return new SettingsDialnowServlet; }
