#include "RunModes.h"
#include <unistd.h>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string>
#include "Addresses/DhcpScript.h"
#include "NetSettings.h"
#include "etlBase.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "machine.h"
#include "netkeeperLog.h"
#include "netkeeperObject.h"

#define NETKEEPER_VERSION "2.0.0.48"

using namespace layoutTable;

// Tools read the version of the program from the name of this section.
__attribute__((section(".Version:" NETKEEPER_VERSION), used)) static int32_t g_versionMark = 0;

void OpenConfiguredLog(const LogOptions& options)
{
    if (options.levelsGiven)
        return;
    libd_log_init("NKPR", LOG_SINK_SYSLOG | LOG_SINK_CONSOLE, nullptr);
    libd_log_set(LOG_MODULE_ANY, etlGetRegistryInt(logLevelFile, phoneSection, logLevelKey, 3));
}

void RedirectTrace()
{
    const char* const folder = "/config/nkTrace";
    if (!etlGetRegistryInt(networkFile, "Network", "nkTrace", 0))
        return;
    pathCreateDirectory(folder);
    NKPR_INFO("RedirectToFileTrace %s/trace-*.log\n", folder);
    RedirectToFileTrace((std::string(folder) + "/trace").c_str(), 10, 2);
}

// Without a battery the clock starts far in the past. It is then set to the day of the last synchronisation, or else of
// the firmware.
void SetInitSystemTime()
{
    std::string date(etlGetRegistryString(userFile, "PhoneSetting", "ntptime", ""));
    if (date.size() <= 7)
        date = std::string(etlGetRegistryString(versionFile, "date", "date", "2013-1-5 8:00 CST"));
    int year = 0, month = 0, day = 0;
    sscanf(date.c_str(), "%d-%d-%d", &year, &month, &day);
    NKPR_INFO("Set Init SystemTime: %d-%d-%d\n", year, month, day);

    tm midnight{};
    midnight.tm_year = year - 1900;
    midnight.tm_mon = month - 1;
    midnight.tm_mday = day;
    midnight.tm_isdst = -1;
    const timeval stored{mktime(&midnight), 0};
    if (time(nullptr) < stored.tv_sec)
        g_machine.setClock(&stored);
}

int RunDaemon()
{
    if (msgGetThreadByName("netServer")) {
        NKPR_ERROR("netkeeper is already running\n");
        return 1;
    }
    NKPR_NOTICE(" netkeeper version = %s build at %s %s\n", NETKEEPER_VERSION, __DATE__, __TIME__);
    srand(static_cast<unsigned>(time(nullptr)));
    SetInitSystemTime();
    netkeeperObject netkeeper;
    uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&netkeeper);
    netkeeper.AfterThreadLaunched();
    const int result = netkeeper.Run();
    netkeeper.BeforeThreadShutdown();
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&netkeeper);
    return result;
}

int RunDhcpScript(int argc, char** argv, const char* reason)
{
    NKPR_INFO("\nargument %d\n", argc);
    if (std::string(reason) == "ipv6")
        return OnDhcpIPv6Command();
    ETL_StringHelper::chReferenceStringT<char> phrase;
    const int index = etlPeekPhraseByStringTokens(reason, &phrase, "deconfig", "leasefail", "renew", "bound", nullptr);
    if (index >= 0)
        return OnDHCPCommand(index);
    for (int i = 0; i < argc; ++i)
        NKPR_INFO("argv[%d] = [%s]\n", i, argv[i]);
    for (char** entry = environ; *entry; ++entry)
        NKPR_INFO("%s\n", *entry);
    return 0;
}
