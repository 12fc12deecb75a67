/*
 * Settles the device family and the log first; an argument left after the options then selects
 * RunDhcpScript, otherwise RunDaemon runs.
 */
#include <getopt.h>
#include "Devices/DeviceFamily.h"
#include "LogOptions.h"
#include "RunModes.h"

int main(int argc, char** argv)
{
    if (deviceFamily < 0)
        ReadHardwareVersion();
    LogOptions options;
    ParseCommandLine(options, argc, argv);
    ApplyLogOptions(options);
    OpenConfiguredLog(options);
    RedirectTrace();
    return optind < argc ? RunDhcpScript(argc, argv, argv[optind]) : RunDaemon();
}
