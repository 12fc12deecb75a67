/*
 * Manages the trusted CA certificates in kStore: it lists them, installs uploads that may hold
 * several, deletes marked ones and applies the related settings to transfers. CertificatePage gets
 * the command table and the overrides for installing and showing. SetTrustedCertsPath runs at
 * start and from StoreMore, and passes the chosen folder and the name check to the transfer
 * library. The page is built afresh from the directory each time, so no list is kept in memory.
 */
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include "PageTools.h"
#include "PageUploads.h"
#include "Security/CertificatePage.h"
#include "configParser.h"
#include "fetch.h"
#include "trace.h"

namespace fs = std::filesystem;

static constexpr char kStore[] = "/config/certs/";

class TrustedCertServlet final : public CertificatePage {
public:
    TrustedCertServlet()
        : CertificatePage({"trusted-cert", "trusted_cert",
                           {
                               {"HTTPSTrustCertificates", "TrustCertsOnlyAcceptTrustedCerts"},
                               {"HttpsCNValidation", "TrustCertsOnlyAcceptTrustedCerts"},
                               {"HttpsCaCert", "TrustCertsOnlyAcceptTrustedCerts"},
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
    int Install(const char* file) override;
    const char* WhyRefused(int result) const override
    {
        switch (result) {
            case -1: return "Install certs failed!";
            case -2: return "The cert file has existed!";
            case -3: return "The cert file has prefabricated!";
            case -4: return "This certificate signs no others!";
            case -10: return "Upload cert file error!";
            default: return "Other error!";
        }
    }
    void StoreMore(HttpRequest*) override { SetTrustedCertsPath(); }
    static void SetTrustedCertsPath()           // applies the settings to transfers
    {
        static constexpr const char* kFolders[] = {"/config/certs/phoneca", kStore, "/config/certs/ca"};
        // The setting is an index into kFolders: 1 selects kStore, for example. A value outside 0
        // to 2 leaves the library's folder unchanged.
        const int choice = configParser_GetConfigInt("HttpsCaCert");
        if (choice >= 0 && choice < int(std::size(kFolders)))
            dl_set_option(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, kFolders[choice]);
        // The option is passed by address, so the value needs a variable of its own with a fixed
        // width.
        const uint32_t checksName = configParser_GetConfigInt("HttpsCNValidation");
        dl_set_option(DL_OPTIONS_SSL_CHECK_CN, &checksName);
    }
    bool FillPage(HttpRequest*, TMPL_varlist* list) override;
    int deleteCert(HttpRequest* request, HttpResponse* response);
};

// Installs all certificates of the file. Returns 0 if at least one of them is new.
int TrustedCertServlet::Install(const char* file)
{
    constexpr char kEnd[] = "-----END CERTIFICATE-----";
    std::ifstream upload(file, std::ios::binary);
    // The whole text is read before the loop, which overwrites the same file.
    const std::string text{std::istreambuf_iterator<char>(upload), {}};
    int result = dl_install_ca(file);
    // Each round cuts the file down to what follows the next end mark and installs that. With
    // certificates A and B, the calls see A and B, then B, then only the rest after B. That last
    // call finds no certificate, and its failure does no harm because only a 0 changes the result.
    // The temporary stream closes at the end of its statement, so the file is written before
    // dl_install_ca reads it.
    for (size_t at = text.find(kEnd); at != std::string::npos; at = text.find(kEnd, at + 1)) {
        std::ofstream(file, std::ios::binary) << text.substr(at + strlen(kEnd));
        if (const int next = dl_install_ca(file); next == 0)
            result = 0;
    }
    // If no call returned 0, this is the code of the first call.
    return result;
}

// All certificates, which may be more than dl_get_trust_ca_info has room for
static std::vector<dl_cert_info> Installed()
{
    std::vector<dl_cert_info> certificates;
    std::error_code error;
    // With the error code, a missing directory gives an empty range instead of an exception.
    for (const fs::directory_entry& entry : fs::directory_iterator(kStore, error)) {
        dl_cert_info info{};
        // is_regular_file follows links, so links have to be excluded separately. Subdirectories
        // and files that dl_get_ca_info cannot read are left out too.
        if (!entry.is_symlink() && entry.is_regular_file() && dl_get_ca_info(entry.path().c_str(), &info) == 0)
            certificates.push_back(info);
    }
    return certificates;
}

bool TrustedCertServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    constexpr size_t kRows = 10;
    std::vector<dl_cert_info> certificates = Installed();
    // Fills up with empty entries so that the table has at least ten rows: 3 certificates give 7
    // blank rows, while 12 are all shown.
    certificates.resize(std::max(certificates.size(), kRows));
    TMPL_loop* loop = nullptr;
    int row = 0;
    for (const dl_cert_info& entry : certificates) {
        ++row;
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
        // The name is joined to kStore below, so it must be a bare file name. Others are skipped
        // and the remaining names are still handled.
        if (!IsPlainFileName(name))
            continue;
        // The checksum file is in the subfolder: "a.pem" has /config/certs/ca/a.pem.MD5, while the
        // certificate is /config/certs/a.pem.
        remove((std::string(kStore) + "ca/" + name + ".MD5").c_str());
        const int result = dl_del_ca((kStore + name).c_str());
        log_log(MODULE_WEB, 6, "Delete trusted certificate %s: %d\n", name.c_str(), result);
    }
    return ShowAgain(response);
}

extern "C" HttpServlet* createTrustedCertServlet() { return new TrustedCertServlet; }
