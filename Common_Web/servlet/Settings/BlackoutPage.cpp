#include <pugixml.hpp>
#include "PageDevice.h"
#include "WebPage.h"
#include "XmlFile.h"

static constexpr char kFile[] = "/config/data/DialBlock.xml";
constexpr int kRows = 10;

class SettingsBlackoutServlet final : public WebPage {
public:
    SettingsBlackoutServlet()
        : WebPage({"settings-blackout", "block-out", {}, {}, {"PhoneBlockoutControl"}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        pugi::xml_document document;
        document.load_file(kFile);              // without it all rows are empty
        pugi::xml_node rule = document.first_child().first_child();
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
        pugi::xml_document document;
        pugi::xml_node root = document.append_child("dialblock");
        for (int row = 1; row <= kRows; ++row) {
            const auto text = [=](const char* field) {
                const char* value = request->getParameter((field + std::to_string(row)).c_str());
                return value ? value : "";
            };
            pugi::xml_node rule = root.append_child("data");
            rule.append_attribute("rule") = text("BlackOut_");
            rule.append_attribute("lines") = text("Account_");
        }
        if (!SaveXmlFile(document, kFile))
            return ReportUnsaved(kFile);
        ToPhone(ST_BLOCKOUT).Send();
    }
};

extern "C" HttpServlet* createSettingsBlackoutServlet() { return new SettingsBlackoutServlet; }
