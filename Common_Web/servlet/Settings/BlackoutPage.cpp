#include "DialRules.h"
#include "PageDevice.h"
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
        if (!PageUser(request).MayChange("PhoneBlockoutControl"))
            return;
        LoadedList rules = LoadList(kBlockRules.list);
        pugi::xml_node rule = rules.entries.first_child();
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling()) {
            const auto text = [=](const char* field) {
                const char* value = request->getParameter((field + std::to_string(row)).c_str());
                return value ? value : "";
            };
            if (!rule)
                rule = rules.entries.append_child("data");
            rule.remove_attributes();
            rule.append_attribute(kBlockRules.pattern) = text("BlackOut_");
            rule.append_attribute(kBlockRules.lines) = text("Account_");
        }
        if (!SaveXmlFile(rules.document, kBlockRules.list.path))
            return ReportUnsaved(kBlockRules.list.path);
        ToPhone(ST_BLOCKOUT).Send();
    }
};

extern "C" HttpServlet* createSettingsBlackoutServlet() { return new SettingsBlackoutServlet; }
