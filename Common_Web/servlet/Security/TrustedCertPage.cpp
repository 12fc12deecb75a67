#include <cstdio>
#include <cstring>
#include "PageTools.h"
#include "PageUploads.h"
#include "Security/CertificatePage.h"
#include "configParser.h"
#include "fetch.h"
#include "trace.h"

static constexpr char kStore[] = "/config/certs/";

class TrustedCertServlet final : public CertificatePage {
public:
    TrustedCertServlet()
        : CertificatePage({"trusted-cert", "trusted_cert",
                           {
                               {"HTTPSTrustCertificates", "TrustCertsOnlyAcceptTrustedCerts"},
                               {"HttpsCNValidation"},
                               {"HttpsCaCert"},
                           },
                           {},
                           {"TrustCertsRecords", "TrustCertsbtndeleteCerts", "TrustCertsUploadTrustCerts"}},
                          {{"load", &TrustedCertServlet::loadConfig},
                           {"write", &TrustedCertServlet::writeConfig, CHANGES},
                           {"upload", &TrustedCertServlet::upload, CHANGES, "TrustCertsUploadTrustCerts"},
                           {"delete", &TrustedCertServlet::deleteCert, CHANGES, "TrustCertsbtndeleteCerts"}})
    {
    }
    int init() override
    {
        dl_set_option(DL_OPTIONS_SSL_CA_TRUST_PATH, kStore);
        SetTrustedCertsPath();
        return 1;
    }

private:
    int Install(const char* file) override { return dl_install_ca(file); }
    const char* WhyRefused(int result) const override
    {
        switch (result) {
            case -1: return "Install certs failed!";
            case -2: return "The cert file has existed!";
            case -3: return "The cert file has prefabricated!";
            case -10: return "Upload cert file error!";
            default: return "Other error!";
        }
    }
    void StoreMore(HttpRequest*) override { SetTrustedCertsPath(); }
    static void SetTrustedCertsPath()           // what transfers use, as the settings say
    {
        static constexpr const char* kFolders[] = {"/config/certs/phoneca", kStore, "/config/certs/ca"};
        const int choice = configParser_GetConfigInt("HttpsCaCert");
        if (choice >= 0 && choice < int(std::size(kFolders)))
            dl_set_option(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, kFolders[choice]);
        const uint32_t checksName = configParser_GetConfigInt("HttpsCNValidation");
        dl_set_option(DL_OPTIONS_SSL_CHECK_CN, &checksName);
    }
    bool FillPage(HttpRequest*, TMPL_varlist* list) override;
    int deleteCert(HttpRequest* request, HttpResponse* response);
};

bool TrustedCertServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    constexpr int kRows = 10;
    dl_trust_ca_list certificates{};
    if (dl_get_trust_ca_info(&certificates) != 0)
        certificates.count = 0;
    TMPL_loop* loop = nullptr;
    for (int row = 1; row <= kRows; ++row) {
        const dl_cert_info none{}, &entry = row <= certificates.count ? certificates.entries[row - 1] : none;
        std::string name;
        GetSimpleUpdateFileName(entry.path, name);
        loop = AddRow(loop, {{"row", row}, {"setColor", row % 2}, {"IssuedTo", entry.common_name},
                             {"IssuedBy", entry.organisation}, {"Expiration", entry.expiry}, {"FilePath", name}});
    }
    TMPL_add_loop(list, "TRLoop", loop);
    return true;
}

int TrustedCertServlet::deleteCert(HttpRequest* request, HttpResponse* response)
{
    const char* marked = request->getParameter("z");
    VNList<std::string> names;
    String2List(names, marked ? marked : "", ',');
    for (const std::string& name : names) {
        if (!IsPlainFileName(name))
            continue;
        remove((std::string(kStore) + "ca/" + name + ".MD5").c_str());
        const int result = dl_del_ca((kStore + name).c_str());
        log_log(MODULE_WEB, 6, "Delete trusted certificate %s: %d\n", name.c_str(), result);
    }
    response->sendRedirect(PageAddress(GetName()).c_str());
    return 1;
}

extern "C" HttpServlet* createTrustedCertServlet() { return new TrustedCertServlet; }
