// The servers of the network call log, which phone and web page change: "kCallServerList" of StoredList.h.
#pragma once

constexpr char kCallServerName[] = "name", kCallServer[] = "server", kCallServerPort[] = "port",       // attributes
    kCallServerUser[] = "user_name", kCallServerPassword[] = "password";
