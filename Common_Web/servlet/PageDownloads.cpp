#include "PageDownloads.h"
#include <filesystem>
#include <fstream>
#include "DeviceLib.h"
#include "PageTools.h"
#include "PhoneNotices.h"
#include "WholeFile.h"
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

static int Refuse(HttpResponse* response)
{
    log_log(MODULE_WEB, 3, "exportConfig: failed to open file\n");
    return SetNoticePage(response, false, "settings-config", "Error:No space left!");
}

// Packs a folder of "/tmp", sends the archive to the browser and deletes it.
static int SendArchive(HttpResponse* response, const char* archive, const char* folder, const char* success)
{
    const std::string path = std::string("/tmp/") + archive;
    const char* const pack[] = {"tar", "-C", "/tmp", "-cf", path.c_str(), folder, nullptr};
    std::error_code ignored;
    fs::remove(path, ignored);
    const bool isPacked = g_machine.run(pack, nullptr, true) == 0;
    if (isPacked)
        SetDownload(response, "text/xml", archive);
    const bool isSent = isPacked && SendFile(response, path);
    fs::remove(path, ignored);
    if (!isSent)
        return Refuse(response);
    log_log(MODULE_WEB, 6, "%s", success);
    return 1;
}

int exportSyslog(HttpRequest*, HttpResponse* response)
{
    std::error_code ignored;                    // without the folder the archive fails, which is logged
    fs::create_directory("/tmp/log", ignored);
    const std::string mac(netGetMACText(0)), log = "/tmp/log/" + (mac.empty() ? "000000000000" : mac) + ".log";
    CommandShell(("ifconfig >>" + log + "; ps >>" + log).c_str());
    return SendArchive(response, "syslog.tar", "log", "Export syslog success!\n");
}

static bool CopyFile(const fs::path& from, const fs::path& to)
{
    const std::optional<std::string> content = ReadWholeFile(from);
    std::error_code error;
    fs::create_directories(to.parent_path(), error);
    return content && ReplaceFile(to, *content);
}

// Copies only the folders of a new phone, without certificates and provisioning codes: other phones must not get these.
bool CopyConfiguration(const fs::path& from, const fs::path& to)
{
    std::error_code error;
    int copied = 0;
    for (const fs::directory_entry& delivered : fs::directory_iterator("/phone/factory", error)) {
        const fs::path folder = from / delivered.path().filename();
        if (folder.filename() == "certs" || !fs::is_directory(folder, error))
            continue;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, error)) {
            const fs::path file = entry.path().lexically_relative(from);
            const bool isBeingWritten = file.extension() == ".new";
            if (isBeingWritten || !entry.is_regular_file() || file == "system/autop_code.cfg")
                continue;
            if (!CopyFile(entry.path(), to / file))
                return false;
            ++copied;
        }
    }
    return copied > 0;
}

int exportConfig(HttpRequest*, HttpResponse* response)
{
    static constexpr char kFolder[] = "/tmp/factory/";
    std::error_code ignored;
    fs::remove_all(kFolder, ignored);
    chMutex writers;
    writers.Create("WRLockiniFileName");
    writers.Lock();
    bool isReady = CopyConfiguration("/config", kFolder);
    writers.Unlock();
    writers.Close();
    if (isReady && configParser_GetConfigString("ExportCFGClearPWD") == "1") {
        isReady = configParser_CleanPassword(kFolder, "/config/") == 1;
        for (const char* keys : {"/tmp/factory/openvpn", "/tmp/factory/dot1x"})
            fs::remove_all(keys, ignored);
    }
    const int sent = isReady ? SendArchive(response, "config.bin", "factory", "Export config.bin success!\n")
                             : Refuse(response);
    fs::remove_all(kFolder, ignored);
    return sent;
}
