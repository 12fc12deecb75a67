#include <dirent.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstring>
#include <fstream>
#include <iterator>
#include <thread>
#include "DeviceLib.h"
#include "PageAccounts.h"
#include "PageDevice.h"
#include "PageTools.h"
#include "Upgrade.h"
#include "WebPage.h"
#include "configParser.h"
#include "etlBase.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "machine.h"
#include "trace.h"

// The page is also the source of the firmware: it passes on the body of the request.
class SettingsUpgradeServlet final : public WebPage, public IUpgrader {
public:
    SettingsUpgradeServlet()
        : WebPage({"settings-upgrade", "settings-upgrade", {}, {},
                   {"PhoneVersionInfo", "PhoneResetToFactory", "PhoneRebootDevice", "PhoneUpgradeFirmware",
                    "PhonePcapTrace"}},
                  {{"load", &SettingsUpgradeServlet::loadConfig},
                   {"reset", &SettingsUpgradeServlet::resetToFactory, CHANGES, "PhoneResetToFactory"},
                   {"reboot", &SettingsUpgradeServlet::rebootPhone, OWN_FORM, "PhoneRebootDevice"},
                   {"upgrade", &SettingsUpgradeServlet::upgrade, OWN_FORM, "PhoneUpgradeFirmware"},
                   {"progress", &SettingsUpgradeServlet::upgradeProgress},
                   {"beforeupgrade", &SettingsUpgradeServlet::beforeUpgrade, OWN_FORM, "PhoneUpgradeFirmware"},
                   {"ask", &SettingsUpgradeServlet::askStatus},
                   {"askUpgrade", &SettingsUpgradeServlet::askUpgrade},
                   {"rebootbeforeupgrade", &SettingsUpgradeServlet::rebootBeforeUpgrade, OWN_FORM,
                    "PhoneUpgradeFirmware"},
                   {"askRebootOK", &SettingsUpgradeServlet::askRebootOK}})
    {
    }

    int OpenStream() override { return 1; }
    int ReadStream(void* buffer, int size) override { return m_request->read(buffer, size); }
    void CloseStream() override {}

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;

    int resetToFactory(HttpRequest* request, HttpResponse* response);
    int rebootPhone(HttpRequest* request, HttpResponse* response);
    int rebootBeforeUpgrade(HttpRequest* request, HttpResponse* response);      // into safe mode
    int askRebootOK(HttpRequest*, HttpResponse* response) { return response->print("false"); }

    int askStatus(HttpRequest* request, HttpResponse* response);                // whether a call is up
    int beforeUpgrade(HttpRequest* request, HttpResponse* response);            // ends the phone's programs
    int askUpgrade(HttpRequest* request, HttpResponse* response);
    int upgrade(HttpRequest* request, HttpResponse* response);
    int upgradeProgress(HttpRequest*, HttpResponse* response) { return response->print("<p>done</p>"); }
    bool Install(HttpRequest* request);
    void RebootUnlessUploaded();

    HttpRequest* m_request = nullptr;
    bool m_prepared = false;
    std::atomic<int> m_attempt{0};              // each preparation and each upload counts as one
};

bool SettingsUpgradeServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    SetVariables(list, {{"firmware", configParser_GetConfigString("PhoneFirmware")},
                        {"hardware", str_dev_get_hardware_version()}});
    GetTR069Supported(list);
    return true;
}

int SettingsUpgradeServlet::resetToFactory(HttpRequest*, HttpResponse* response)
{
    log_log(MODULE_WEB, 6, "Reset to factory...\n");
    writeConfigOperate(FILE_GLOBAL, "UpdateStatus", "RESETFACTORY", -1);
    Notice{BROAD_MSG_FACTORY_RESET, 0, 0, true}.Send();
    return SetNoticePage(response, true, GetName(), "Resetting , please wait ...");
}

// False if the phone does not answer: then it needs the restart or the new firmware.
static bool IsRefusedForCall(HttpResponse* response) { return HasCall() && IsInTalking(response); }

int SettingsUpgradeServlet::rebootPhone(HttpRequest*, HttpResponse* response)
{
    if (IsRefusedForCall(response))
        return 1;
    log_log(MODULE_WEB, 6, "Rebooting...\n");
    writeConfigOperate(FILE_GLOBAL, "UpdateStatus", "reboot", -1);
    sysReboot(2);
    return SetNoticePage(response, true, GetName(), "Rebooting , please wait ...");
}

int SettingsUpgradeServlet::rebootBeforeUpgrade(HttpRequest*, HttpResponse* response)
{
    if (IsRefusedForCall(response))
        return 1;
    userenv_set("bWebUpgrade", "1");
    userenv_set("BOOTMODE", "safemode");
    etlRegFlushAllFile();
    sysReboot(2);
    return 1;
}

int SettingsUpgradeServlet::askStatus(HttpRequest*, HttpResponse* response)
{
    return response->print(HasCall() ? "true" : "false");
}

int SettingsUpgradeServlet::askUpgrade(HttpRequest*, HttpResponse* response)
{
    if (!m_prepared)
        return response->print("false");
    response->sendError(404);
    return 1;
}

// Before the upgrade

static std::string ReadProcessFile(const char* process, const char* name)
{
    std::ifstream file("/proc/" + std::string(process) + "/" + name);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Ends the processes with these names or, with keep, all others. Skips kernel threads, which have no command line.
template <size_t Count> static void update_kill(const char* const (&names)[Count], bool keep)
{
    DIR* processes = opendir("/proc");
    if (!processes)
        return;
    while (const dirent* entry = readdir(processes)) {
        const pid_t id = atoi(entry->d_name);
        if (id <= 1 || id == getpid() || id == getppid() || ReadProcessFile(entry->d_name, "cmdline").empty())
            continue;
        const std::string status = ReadProcessFile(entry->d_name, "stat");
        const size_t from = status.find('('), end = status.rfind(')');
        if (from == std::string::npos || end == std::string::npos)
            continue;
        const std::string name = status.substr(from + 1, end - from - 1);
        const bool isListed = std::find(std::begin(names), std::end(names), name) != std::end(names);
        if (isListed != keep)
            g_machine.kill(id, SIGKILL);
    }
    closedir(processes);
}

static void RegisterLines()
{
    for (int account = 0; account < GetAccountMax(); ++account) {
        const std::string client = "app_sipClient" + std::to_string(account);
        if (AccountText("AccountEnable", account) == "1")
            msgPostMsgToThread(msgGetThreadByName(client.c_str()), SIP_REQ_REGISTER, account, 0);
    }
}

int SettingsUpgradeServlet::beforeUpgrade(HttpRequest*, HttpResponse* response)
{
    static constexpr const char* kStartScripts[] = {"SipApp.sh", "ScreenApp.sh", "VpmApp.sh",
                                                    "phoneapp.sh", "sipapp.sh"};
    static constexpr const char* kKept[] = {"sh", "-sh", "lighttpd", "fcgiServer", "webhost", "syslogd", "openvpn",
                                            "dot1x.exe", "flasher", "telnetd", "busybox"};
    if (IsRefusedForCall(response))
        return 1;
    AskThread(kPhone, BROAD_MSG_UPGRADE_PREPARE);
    if (const int seconds = configParser_GetConfigInt("SipUnregisterOnReboot"); seconds > 0) {
        Notice{BROAD_MSG_BEFORE_REBOOT, 0, 0, true}.Send();
        etlSleep(seconds * 1000);
    }
    etlSleep(5000);
    if (IsRefusedForCall(response)) {           // a call has begun since
        RegisterLines();                        // BROAD_MSG_BEFORE_REBOOT has unregistered them
        return 1;
    }
    m_prepared = true;
    if (AskThread("smGui", UPGRADE_MSG_IS_RUNNING) == 1) {
        log_log(MODULE_WEB, 3, "Firmware Upgrading, can't launch once more !\n");
        return 0;
    }
    writeShareText("romTranStat", "preparing", 32);
    writeShareText("romTranInfo", "", 260);
    writeShareText("romRecvSize", "0", 12);
    Notice{UPGRADE_MSG_BEGIN, 0, 0, true}.Send();
    update_kill(kStartScripts, false);          // first, since they would restart the others
    update_kill(kKept, true);
    update_kill(kKept, true);
    RebootUnlessUploaded();
    return 1;
}

// The upgrade

// Reads until the pattern has arrived. Appends all that was read to `out`.
static bool matchStreamData(HttpRequest* request, const std::string& pattern, std::string* out, size_t longest)
{
    size_t matched = 0;
    while (matched < pattern.size()) {
        char c;
        if (request->read(&c, 1) != 1 || (out && out->size() >= longest))
            return false;
        matched = c == pattern[matched] ? matched + 1 : c == pattern[0];
        if (out)
            *out += c;
    }
    return true;
}

bool SettingsUpgradeServlet::Install(HttpRequest* request)
{
    constexpr size_t kLongestBoundary = 253, kLongestHeader = 1023;
    const std::string type = request->getContentType();
    const size_t equals = type.find('=');
    if (equals == std::string::npos || type.size() - equals - 1 > kLongestBoundary) {
        log_log(MODULE_WEB, 4, "lpszBoundText is null\n");
        return false;
    }
    std::string header;
    if (!matchStreamData(request, "--" + type.substr(equals + 1) + "\r\n", nullptr, 0) ||
        !matchStreamData(request, "\r\n\r\n", &header, kLongestHeader)) {
        log_log(MODULE_WEB, 4, "szFormHeader is error\n");
        return false;
    }
    std::ofstream("/tmp/upgade") << "2\n";
    if (userenv_set("NeedSync", "1") != 0) {
        log_log(MODULE_WEB, 3, "Fail to set user env 'NeedSync' to value '1' !\n");
        return false;
    }
    m_request = request;
    const int result = upui_Upgrade(this, 1);
    log_log(MODULE_WEB, result ? 3 : 6, "upui_Upgrade result = %d\n", result);
    if (result != 0 && userenv_set("NeedSync", "0") != 0)
        log_log(MODULE_WEB, 3, "Fail to set user env 'NeedSync' to value '0' !\n");
    return result == 0;
}

// Keeps the logs and restarts the phone, whose programs have ended.
static int backupUpgradeFail()
{
    CommandShell("rm -rf /config/data/log/; cp -r /tmp/log /config/data/; "
                 "cp -r /tmp/Messages* /config/data/log/ 2>/dev/null");
    etlSleep(3000);
    std::ofstream("/proc/keypad/watchdog") << "1\n";
    etlSleep(10000);
    return g_machine.shell("reboot");
}

// The phone's programs are already stopped, so it reboots if no complete upload arrives within 10 minutes. If the user
// prepares another upgrade meanwhile, the 10 minutes begin again.
void SettingsUpgradeServlet::RebootUnlessUploaded()
{
    std::thread([this, attempt = ++m_attempt] {
        etlSleep(10 * 60 * 1000);
        if (m_attempt == attempt)
            backupUpgradeFail();
    }).detach();
}

int SettingsUpgradeServlet::upgrade(HttpRequest* request, HttpResponse*)
{
    ++m_attempt;
    return Install(request) ? 1 : backupUpgradeFail();
}

extern "C" HttpServlet* createSettingsUpgradeServlet() { return new SettingsUpgradeServlet; }
