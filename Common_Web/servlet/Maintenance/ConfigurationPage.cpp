#include <ctime>
#include <filesystem>
#include "DeviceLib.h"
#include "PageAccounts.h"
#include "PageDevice.h"
#include "PageDownloads.h"
#include "PageUploads.h"
#include "PasswordStore.h"
#include "PlainText.h"
#include "StoredList.h"
#include "VpnFile.h"
#include "WebPage.h"
#include "WholeFile.h"
#include "configParser.h"
#include "etlBase.h"
#include "etlIni.h"
#include "etlLock.h"
#include "filePassword.h"
#include "trace.h"

namespace fs = std::filesystem;

static constexpr char kCapture[] = "app_pcapServer", kOwnFactory[] = "/data/customfactory";
static constexpr char kNoSettings[] = "Import config error!";

class SettingsConfigServlet final : public WebPage {
public:
    SettingsConfigServlet()
        : WebPage({"settings-config", "settings-config",
                   {
                       {"SyslogServerName", "PhoneSyslog"},
                       {"ServerLogLevel", "PhoneSystemlogLevel"},
                       {"SysLogLevel", "PhoneSystemlogLevel"},
                       {"FactoryConfigCustomEnabled", nullptr, PageSetting::SHOWN},
                       {"ExportCFGClearPWD", nullptr, PageSetting::SHOWN},
                   },
                   {},
                   {"PhoneOptConfigfile", "PhoneOptFactoryConfigfile", "PhonePcapTrace"}},
                  {{"load", &SettingsConfigServlet::loadConfig},
                   {"write", &SettingsConfigServlet::writeConfig, CHANGES | RESTARTS},
                   {"export", &SettingsConfigServlet::SendConfiguration, NO_CALL | SECRET, "PhoneOptConfigfile"},
                   {"import", &SettingsConfigServlet::importConfig, CHANGES, "PhoneOptConfigfile"},
                   {"exportsyslog", &SettingsConfigServlet::SendLog, NO_CALL, "PhoneSyslog"},
                   {"importFactory", &SettingsConfigServlet::importFactory, CHANGES, "PhoneOptFactoryConfigfile"},
                   {"delFactory", &SettingsConfigServlet::deleteFactory, CHANGES, "PhoneOptFactoryConfigfile"},
                   {"startcapture", &SettingsConfigServlet::startCapture, OWN_FORM, "PhonePcapTrace"},
                   {"stopcapture", &SettingsConfigServlet::stopCapture, OWN_FORM, "PhonePcapTrace"},
                   {"exportcapture", &SettingsConfigServlet::exportCapture, 0, "PhonePcapTrace"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int Tell(HttpResponse* response, const std::string& result) const
    {
        log_log(MODULE_WEB, 5, "%s\n", result.c_str());
        return SetNoticePage(response, false, GetName(), result.c_str());
    }

    int SendConfiguration(HttpRequest* request, HttpResponse* response) { return exportConfig(request, response); }
    int SendLog(HttpRequest* request, HttpResponse* response) { return exportSyslog(request, response); }
    int importConfig(HttpRequest* request, HttpResponse* response);
    int importFactory(HttpRequest* request, HttpResponse* response);
    int deleteFactory(HttpRequest* request, HttpResponse* response);
    int startCapture(HttpRequest* request, HttpResponse* response);
    int stopCapture(HttpRequest* request, HttpResponse* response);
    int exportCapture(HttpRequest* request, HttpResponse* response);
};

bool SettingsConfigServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    SetVariables(list, {{"ExistFactory", fs::exists("/phone/factory") ? "true" : ""},
                        {"pcapUpdate", AskThread(kCapture, PCAP_MSG_GET_STATE).value_or(0)}});
    GetTR069Supported(list);
    return true;
}

// Archives

static bool IsSettingsFile(const fs::path& file) { return file.extension() == ".ini" || file.extension() == ".cfg"; }

// Settings files may have no settings, but the phone would treat an empty file as damaged when it starts.
static void FillEmptySettings(const fs::path& settings)
{
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(settings, error))
        if (entry.is_regular_file() && IsSettingsFile(entry) && entry.file_size(error) == 0)
            ReplaceFile(entry.path(), "[Settings]\n");
}

static bool HasSettings(const fs::path& file)
{
    const std::string text = PlainText(ReadWholeFile(file).value_or(""));
    return text.find('[') != std::string::npos && text.find('\0') == std::string::npos;
}

static bool CanBeUsed(const fs::path& file)
{
    if (file.extension() == ".xml")
        return IsUsableXml(file);
    if (IsSettingsFile(file))
        return HasSettings(file);
    return file.filename() != "htpasswd" || filePassword(file.c_str()).HasPassword("admin");
}

// "" if the phone can use all files
static std::string WhyUnusable(const fs::path& settings)
{
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(settings, error))
        if (entry.is_regular_file() && !CanBeUsed(entry))
            return "Its file \"" + entry.path().lexically_relative(settings).string() + "\" is damaged.";
    const std::string forbidden = ForbiddenInVpn(settings / "openvpn");
    if (!forbidden.empty())
        return "The phone does not take \"" + forbidden + "\" in its file \"openvpn/vpn.cnf\".";
    return error ? kNoSettings : "";
}

// Unpacks an archive and returns the folder with its settings, laid out like "/config". "" if there is none or the
// phone cannot use it; `why` is the reason.
static fs::path UnpackSettings(const std::string& archive, const fs::path& folder, std::string& why)
{
    why = kNoSettings;
    std::error_code error;
    fs::remove_all(folder, error);
    fs::create_directories(folder, error);
    if (!UnpackArchive(archive, folder))
        return {};
    for (const char* place : {"factory", "phone/factory"}) {
        const fs::path settings = folder / place;
        if (fs::exists(settings / "htpasswd")) {        // where older archives have it
            fs::create_directory(settings / "data", error);
            PutInPlace(settings / "htpasswd", settings / "data/htpasswd");
        }
        if (fs::is_directory(settings, error) && !fs::is_empty(settings, error)) {
            FillEmptySettings(settings);
            why = WhyUnusable(settings);
            return why.empty() ? settings : fs::path();
        }
    }
    return {};
}

static bool ArePasswordsEncrypted()             // in a form that only this phone can read
{
    return etlGetRegistryInt("/config/user/user.ini", "PhoneSetting", "EnLock", 0) == 1;
}

static int EncrpptPassword(unsigned first, unsigned end, bool protect)
{
    for (unsigned account = first; account < end; ++account) {
        std::string password;
        readConfigOperate(FILE_ACCOUNT, "AccountPassword", password, account);
        char converted[256] = "";
        if (!password.empty() && (protect ? pw_data_encrypt : pw_data_decrypt)(password.c_str(), converted) == 1)
            writeConfigOperate(FILE_ACCOUNT, "AccountPassword", converted, account);
    }
    return 1;
}

int SettingsConfigServlet::importConfig(HttpRequest* request, HttpResponse* response)
{
    static constexpr char kFolder[] = "/tmp/import";
    const UploadedFile upload(request, "ConfigFileName", "/tmp/fileupload_XXXXXX");
    std::string why;
    const fs::path settings = UnpackSettings(upload.GetPath(), kFolder, why);
    std::error_code error;
    if (settings.empty()) {
        fs::remove_all(kFolder, error);
        return Tell(response, "Error:" + why);
    }
    if (!CheckConfigFreeSize(request, response, "", false)) {
        fs::remove_all(kFolder, error);
        return 1;
    }
    writeConfigOperate(FILE_GLOBAL, "UpdateStatus", "ImportConfigFile", -1);
    AskThread(kPhone, BROAD_MSG_CONFIG_IMPORT);
    const bool wereKept = ArePasswordsEncrypted();
    chMutex writers;
    writers.Create("WRLockiniFileName");
    writers.Lock();
    const bool isCopied = CopyConfiguration(settings, "/config");
    writers.Unlock();
    writers.Close();
    fs::remove_all(kFolder, error);
    etlSleep(20);                               // until the cache of settings notices the copied files
    if (ArePasswordsEncrypted() != wereKept)
        EncrpptPassword(0, GetAccountMax(), !wereKept);
    if (!isCopied)
        return Tell(response, std::string("Error:") + kNoSettings);
    log_log(MODULE_WEB, 6, "Import config.bin success!\n");
    SetNoticePage(response, true, GetName(), "Configuration updating ...");
    sysReboot(0);
    return 1;
}

// Stores the settings that a factory reset will restore. The old ones stay until the new ones are complete.
int SettingsConfigServlet::importFactory(HttpRequest* request, HttpResponse* response)
{
    static constexpr char kFolder[] = "/tmp/importfactory", kFresh[] = "/data/customfactory.new";
    const UploadedFile upload(request, "FactoryConfig", "/tmp/fileupload_XXXXXX");
    std::string why;
    const fs::path settings = UnpackSettings(upload.GetPath(), kFolder, why);
    std::error_code error;
    fs::remove_all(kFresh, error);
    const bool isDone = !settings.empty() && CopyConfiguration(settings, kFresh) && PutInPlace(kFresh, kOwnFactory);
    fs::remove_all(kFresh, error);
    fs::remove_all(kFolder, error);
    return Tell(response, isDone        ? "Success:Import your factory config OK!"
                          : why.empty() ? std::string("Error:") + kNoSettings
                                        : "Error:" + why);
}

int SettingsConfigServlet::deleteFactory(HttpRequest*, HttpResponse* response)
{
    log_log(MODULE_WEB, 6, "Delete factory config!\n");
    return Tell(response, fs::exists(kOwnFactory) && RemoveFile(kOwnFactory)
                              ? "Success:Delete user factory config OK!"
                              : "Error:User factory config doesn't exist!");
}

// Network captures

int SettingsConfigServlet::startCapture(HttpRequest*, HttpResponse* response)
{
    AskThread(kCapture, PCAP_MSG_START);
    log_log(MODULE_WEB, 6, "Start to capture ...\n");
    return ShowAgain(response);
}

int SettingsConfigServlet::stopCapture(HttpRequest*, HttpResponse* response)
{
    AskThread(kCapture, PCAP_MSG_STOP);
    log_log(MODULE_WEB, 6, "Stop capture!\n");
    return ShowAgain(response);
}

int SettingsConfigServlet::exportCapture(HttpRequest*, HttpResponse* response)
{
    const time_t now = netGetLocalTime();
    char clock[32];
    strftime(clock, sizeof clock, "_%H_%M_%S.pcap", localtime(&now));
    const std::string name = configParser_GetConfigString("PhoneFirmware") + clock, path = "/tmp/" + name;
    AskThread(kCapture, PCAP_MSG_SAVE, 0, 0, path);
    SetDownload(response, "application/octet-stream", name);
    bool isSent = SendFile(response, path);
    const std::string prefix = configParser_GetConfigString("PacketCapClipFilePrefix");
    const int clips = configParser_GetConfigInt("PacketCapFileCount");
    for (int clip = 0; clip < clips && !prefix.empty(); ++clip)
        isSent |= SendFile(response, prefix + "-" + std::to_string(clip) + ".pcap");
    std::error_code ignored;
    fs::remove(path, ignored);
    if (isSent)
        return 1;
    log_log(MODULE_WEB, 4, "Export capture invalid file name.\n");
    response->print("Invalid file name.");
    return 0;
}

extern "C" HttpServlet* createSettingsConfigServlet() { return new SettingsConfigServlet; }
