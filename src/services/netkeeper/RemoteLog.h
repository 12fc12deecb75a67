// The system log on a server.
#pragma once

void StartRemoteLog();      // the system log goes to the configured server from now on, when there is one
