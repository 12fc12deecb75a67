/*
 * Shows and stores the first ten block-out rules, which are kept in a list file and not in the
 * configuration. Row n of the page is the nth element of the file in both directions: FillPage
 * reads the elements in order and StoreMore writes the fields back to the same places. The phone
 * is notified only if the file was really changed.
 */
#include "DialRules.h"
#include "PageDevice.h"
#include "PageTools.h"
#include "WebPage.h"

constexpr int kRows = 10;                       // that the page shows; the file may have more rules

static FieldGroups Rows()
{
    FieldGroups rows;
    // Row 3 gives "BlackOut_3" and "Account_3", the names that StoreMore reads.
    for (int row = 1; row <= kRows; ++row)
        rows.push_back({"BlackOut_" + std::to_string(row), "Account_" + std::to_string(row)});
    return rows;
}

class SettingsBlackoutServlet final : public WebPage {
public:
    SettingsBlackoutServlet()
        : WebPage({"settings-blackout", "block-out", {}, {}, {"PhoneBlockoutControl"}, Rows()})
    {
    }

private:
    int ShowStored(HttpRequest* request, HttpResponse* response) override { return loadConfig(request, response); }
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        const LoadedList rules = LoadList(kBlockRules.list);
        pugi::xml_node rule = rules.entries.first_child();
        TMPL_loop* loop = nullptr;
        // Past the last rule the node is null; pugixml then returns empty texts, so the remaining
        // rows are blank.
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling())
            loop = AddRow(loop, {{"row", row}, {"BlackOut", rule.attribute(kBlockRules.pattern).value()},
                                 {"Account", rule.attribute(kBlockRules.lines).value()}});
        TMPL_add_loop(list, "TRLoop", loop);
        GetTR069Supported(list);
        return true;
    }
    void StoreMore(HttpRequest* request) override
    {
        const ListChange change = ChangeList(kBlockRules.list, [=](pugi::xml_node rules) {
            pugi::xml_node rule = rules.first_child();
            for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling()) {
                // Missing elements are added even for blank rows, since a rule's position is its
                // row number.
                if (!rule)
                    rule = rules.append_child("data");
                for (const auto& [attribute, name] :
                     {std::pair(kBlockRules.pattern, "BlackOut_"), std::pair(kBlockRules.lines, "Account_")}) {
                    const auto text = ChangedText(request, name + std::to_string(row), "PhoneBlockoutControl");
                    // Without new text an existing attribute is kept, and a missing one is created
                    // empty.
                    if (text || !rule.attribute(attribute))
                        SetAttribute(rule, attribute, text.value_or("").c_str());
                }
            }
        });
        if (change == LIST_UNCHANGED)
            return;
        if (change == LIST_NOT_WRITTEN)
            return ReportUnsaved(kBlockRules.list.path);
        ToPhone(ST_BLOCKOUT).Send();
    }
};

extern "C" HttpServlet* createSettingsBlackoutServlet() { return new SettingsBlackoutServlet; }
