// netkeeper's two ways to run: as the daemon, and as the script that a DHCP client calls for each event.
#pragma once
#include "LogOptions.h"

void OpenConfiguredLog(const LogOptions& options);      // unless the command line gave levels
void RedirectTrace();                                   // to files, when the settings say so
void SetInitSystemTime();

int RunDaemon();
int RunDhcpScript(int argc, char** argv, const char* reason);
