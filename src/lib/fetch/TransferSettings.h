// What dl_set_option has stored. A transfer takes one copy when it starts and works with that.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include "fetch.h"

struct TransferSettings {
    bool initialised = false;
    std::string userAgent = "Vantoro";
    std::string trustPath;       // the certificate store, ends in "/"
    std::string serverFile;      // the device certificate of the store
    std::string trustPathInUse;  // what connections verify against
    std::string serverFileInUse; // what connections present
    uint32_t tlsMethod = 0;
    uint32_t checkTrust = 0;
    uint32_t maxRedirects = 5;
    uint32_t checkName = 0;
    std::string temporaryFolder = "/tmp";
    uint32_t maxFileSize = 2 * 1024 * 1024;
    uint32_t timeout = 1; // seconds
    uint32_t useIPv6 = 0;
    uint32_t authTimes = 2;
    std::array<dl_ring_cfg, 10> rings{};
    std::string shortText;
};

TransferSettings CurrentSettings();
