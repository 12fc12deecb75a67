/*
 * Lets the user upload, view and delete the one server certificate kept beside the factory's. The
 * constructor hands CertificatePage a table of commands, and the overrides supply what differs
 * here: installing, wording refusals and filling the page. init, StoreMore and deleteCert each
 * finish by calling SetServerCertsPath, which brings the transfer library in line with the
 * settings and the files present. The class has no data members; its state lies in the
 * configuration and the certificate file.
 */
#include <cstdio>
#include <filesystem>
#include "Security/CertificatePage.h"
#include "configParser.h"
#include "fetch.h"
#include "trace.h"

static constexpr char kUploaded[] = "/config/certs/server/WebServer.pem",
                      kFactory[] = "/config/certs/phonedev/WebServer.pem";

class ServerCertServlet final : public CertificatePage {
public:
    ServerCertServlet()
        : CertificatePage({"server-cert", "server_cert",
                           {{"HttpsDevCert"}},
                           {},
                           {"ServerCertsRecords", "ServerCertsUpload"}},
                          {{"load", &ServerCertServlet::loadConfig},
                           {"write", &ServerCertServlet::writeConfig, CHANGES},
                           {"upload", &ServerCertServlet::upload, CHANGES, "ServerCertsUpload"},
                           {"delete", &ServerCertServlet::deleteCert, CHANGES, "ServerCertsUpload"}})
    {
    }
    int init() override
    {
        dl_set_option(DL_OPTIONS_SSL_CA_SERVER_FILE, kUploaded);
        SetServerCertsPath();
        return 1;
    }

private:
    int Install(const char* file) override { return dl_install_ser_ca(file); }
    const char* WhyRefused(int result) const override
    {
        return result == -8   ? "The cert file has prefabricated!"
               : result == -7 ? "The cert file has existed!"
                              : "Install server certs error!";
    }
    void StoreMore(HttpRequest*) override { SetServerCertsPath(); }
    // Chooses the certificate for transfers by the settings. Imported settings may choose one that is not here.
    static void SetServerCertsPath()
    {
        // This has to come before the setting is read: with no uploaded file, a stored "1" is
        // replaced by "0", so that transfers use kFactory.
        if (!std::filesystem::exists(kUploaded))
            writeConfigOperate(FILE_GLOBAL, "HttpsDevCert", "0", -1);
        const std::string choice = configParser_GetConfigString("HttpsDevCert");
        // Other text, such as an empty value, leaves the library's option as it was.
        if (choice == "0" || choice == "1")
            dl_set_option(DL_OPTIONS_SSL_CA_SERVER_USE_FILE, choice == "1" ? kUploaded : kFactory);
    }
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        dl_cert_info certificate{};
        TMPL_loop* loop = nullptr;
        // There is at most one row. On failure the loop stays null and "count" is set to "0"
        // instead.
        if (dl_get_ser_ca_info(&certificate) == 0)
            loop = AddRow(loop, {{"IssuedTo", certificate.common_name},
                                 {"IssuedBy", certificate.organisation},
                                 {"Expiration", certificate.expiry}});
        else
            SetVariables(list, {{"count", "0"}});
        TMPL_add_loop(list, "TRLoop", loop);
        return true;
    }
    int deleteCert(HttpRequest*, HttpResponse* response)
    {
        const int result = dl_del_ca(kUploaded);
        remove((std::string(kUploaded) + ".MD5").c_str());
        if (result == -1)
            return SetNoticePage(response, false, GetName(), "Delete server certs error!");
        // Runs after the deletion, because it looks whether kUploaded still exists.
        SetServerCertsPath();
        log_log(MODULE_WEB, 6, "Delete server certificate success!\n");
        return ShowAgain(response);
    }
};

extern "C" HttpServlet* createServerCertServlet() { return new ServerCertServlet; }
