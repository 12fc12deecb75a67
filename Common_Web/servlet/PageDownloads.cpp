#include "PageDownloads.h"
#include <filesystem>
#include <fstream>
#include <memory>
#include "DeviceLib.h"
#include "PageTools.h"
#include "configParser.h"
#include "etlLock.h"
#include "machine.h"
#include "trace.h"

namespace fs = std::filesystem;

void SetDownload(HttpResponse* response, const char* contentType, const std::string& fileName, const char* disposition)
{
    response->setContentType(contentType);
    response->setHeader("Content-disposition", (std::string(disposition) + "; filename=" + fileName).c_str());
    response->setHeader("Accept-Ranges", "bytes");
    response->setHeader("Expires", "-1");
}

bool SendFile(HttpResponse* response, const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        return false;
    char block[1024];
    while (file.read(block, sizeof block), file.gcount() > 0)
        response->write(block, 1, int(file.gcount()));
    return true;
}

// An archive of a folder in "/tmp", which goes to the browser and is deleted.
static int SendArchive(HttpResponse* response, const char* archive, const char* folder, const char* success)
{
    const std::string path = std::string("/tmp/") + archive;
    const char* const pack[] = {"tar", "-C", "/tmp", "-cf", path.c_str(), folder, nullptr};
    std::error_code ignored;
    fs::remove(path, ignored);
    const bool isSent = g_machine.run(pack, nullptr, true) == 0 && SendFile(response, path);
    fs::remove(path, ignored);
    log_log(MODULE_WEB, isSent ? 6 : 3, "%s", isSent ? success : "exportConfig: failed to open file\n");
    return isSent;
}

int exportSyslog(HttpRequest*, HttpResponse* response)
{
    SetDownload(response, "text/xml", "syslog.tar");
    std::error_code ignored;                    // without the folder the archive fails, which is logged
    fs::create_directory("/tmp/log", ignored);
    const std::string mac(netGetMACText(0)), log = "/tmp/log/" + (mac.empty() ? "000000000000" : mac) + ".log";
    CommandShell(("ifconfig >>" + log + "; ps >>" + log).c_str());
    return SendArchive(response, "syslog.tar", "log", "Export syslog success!\n");
}

// What the phone was delivered with, as it is now.
static void CopyConfiguration(const fs::path& target)
{
    chMutex settings;
    settings.Create("WRLockiniFileName");
    settings.Lock();
    std::error_code error;
    fs::remove_all(target, error);
    fs::create_directory(target, error);
    fs::permissions(target, fs::perms::owner_all, error);
    for (const fs::directory_entry& entry : fs::directory_iterator("/phone/factory", error))
        fs::copy("/config" / entry.path().filename(), target / entry.path().filename(),
                 fs::copy_options::recursive | fs::copy_options::copy_symlinks, error);
    fs::remove_all(target / "certs", error);
    settings.Unlock();
    settings.Close();
    fs::remove(target / "system/autop_code.cfg", error);
}

int exportConfig(HttpRequest*, HttpResponse* response)
{
    std::error_code ignored;
    SetDownload(response, "text/xml", "config.bin");
    CopyConfiguration("/tmp/factory");
    if (configParser_GetConfigString("ExportCFGClearPWD") == "1") {
        configParser_CleanPassword("/tmp/factory/", "/config/");
        for (const char* keys : {"/tmp/factory/openvpn", "/tmp/factory/dot1x"})
            fs::remove_all(keys, ignored);
    }
    const int sent = SendArchive(response, "config.bin", "factory", "Export config.bin success!\n");
    fs::remove_all("/tmp/factory", ignored);
    return sent;
}
