#include "PageDevice.h"
#include "StoredList.h"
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
        const LoadedList rules = LoadList(kBlockedList);
        pugi::xml_node rule = rules.entries.first_child();
        TMPL_loop* loop = nullptr;
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling())
            loop = AddRow(loop, {{"row", row}, {"BlackOut", rule.attribute("rule").value()},
                                 {"Account", rule.attribute("lines").value()}});
        TMPL_add_loop(list, "TRLoop", loop);
        GetTR069Supported(list);
        return true;
    }
    void StoreMore(HttpRequest* request) override
    {
        if (!PageUser(request).MayChange("PhoneBlockoutControl"))
            return;
        LoadedList rules = LoadList(kBlockedList);
        pugi::xml_node rule = rules.entries.first_child();
        for (int row = 1; row <= kRows; ++row, rule = rule.next_sibling()) {
            const auto text = [=](const char* field) {
                const char* value = request->getParameter((field + std::to_string(row)).c_str());
                return value ? value : "";
            };
            if (!rule)
                rule = rules.entries.append_child("data");
            rule.remove_attributes();
            rule.append_attribute("rule") = text("BlackOut_");
            rule.append_attribute("lines") = text("Account_");
        }
        if (!SaveXmlFile(rules.document, kBlockedList.path))
            return ReportUnsaved(kBlockedList.path);
        ToPhone(ST_BLOCKOUT).Send();
    }
};

extern "C" HttpServlet* createSettingsBlackoutServlet() { return new SettingsBlackoutServlet; }
