#include "DialRules.h"
#include "PageDevice.h"
#include "PageTools.h"
#include "WebPage.h"
#include "XmlFile.h"

constexpr int kRows = 10;                       // that the page shows; the file may have more rules

class SettingsBlackoutServlet final : public WebPage {
public:
    SettingsBlackoutServlet()
        : WebPage({"settings-blackout", "block-out", {}, {}, {"PhoneBlockoutControl"}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        const LoadedList rules = LoadList(kBlockRules.list);
        pugi::xml_node rule = rules.entries.first_child();
        TMPL_loop* loop = nullptr;
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling())
            loop = AddRow(loop, {{"row", row}, {"BlackOut", rule.attribute(kBlockRules.pattern).value()},
                                 {"Account", rule.attribute(kBlockRules.lines).value()}});
        TMPL_add_loop(list, "TRLoop", loop);
        GetTR069Supported(list);
        return true;
    }
    void StoreMore(HttpRequest* request) override
    {
        LoadedList rules = LoadList(kBlockRules.list);
        bool changed = false;
        pugi::xml_node rule = rules.entries.first_child();
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling()) {
            if (!rule)
                rule = rules.entries.append_child("data");
            for (const auto& [attribute, name] :
                 {std::pair(kBlockRules.pattern, "BlackOut_"), std::pair(kBlockRules.lines, "Account_")}) {
                const auto text = ChangedText(request, name + std::to_string(row), "PhoneBlockoutControl");
                pugi::xml_attribute stored = rule.attribute(attribute);
                if (!text && stored)
                    continue;
                (stored ? stored : rule.append_attribute(attribute)) = text.value_or("").c_str();
                changed = true;
            }
        }
        if (!changed)
            return;
        if (!SaveXmlFile(rules.document, kBlockRules.list.path))
            return ReportUnsaved(kBlockRules.list.path);
        ToPhone(ST_BLOCKOUT).Send();
    }
};

extern "C" HttpServlet* createSettingsBlackoutServlet() { return new SettingsBlackoutServlet; }
