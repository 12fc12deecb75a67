#include "TransferSettings.h"
#include <cstring>
#include <mutex>
#include "TransferResult.h"

// Never destroyed: a worker may still be in a transfer when the process ends.
static std::mutex& g_lock = *new std::mutex;
static TransferSettings& g_dl_cfg = *new TransferSettings;

using Settings = TransferSettings;

static const struct TextOption {
    int option;
    std::string Settings::*text;
    std::string Settings::*inUse; // this setting gets the same text if it is still empty
    size_t longest;
    bool readable;
} kTexts[] = {
    {DL_OPTIONS_USER_AGENT,             &Settings::userAgent,       nullptr,                    511, false},
    {DL_OPTIONS_SSL_CA_TRUST_PATH,      &Settings::trustPath,       &Settings::trustPathInUse,  511, true},
    {DL_OPTIONS_SSL_CA_SERVER_FILE,     &Settings::serverFile,      &Settings::serverFileInUse, 511, false},
    {DL_OPTIONS_SSL_CA_TRUST_USE_PATH,  &Settings::trustPathInUse,  nullptr,                    511, false},
    {DL_OPTIONS_SSL_CA_SERVER_USE_FILE, &Settings::serverFileInUse, nullptr,                    511, false},
    {DL_OPTIONS_TEMP_PATH,              &Settings::temporaryFolder, nullptr,                    511, true},
    {DL_OPTIONS_SHORT_TEXT,             &Settings::shortText,       nullptr,                    19,  true},
};

static const struct NumberOption {
    int option;
    uint32_t Settings::*number;
    uint32_t least, most;
} kNumbers[] = {
    {DL_OPTIONS_SSL_METHOD,   &Settings::tlsMethod,    0, 3},
    {DL_OPTIONS_SSL_TRUST,    &Settings::checkTrust,   0, 1},
    {DL_OPTIONS_SSL_CHECK_CN, &Settings::checkName,    0, 1},
    {DL_OPTIONS_MAX_REDIRECT, &Settings::maxRedirects, 0, 5},
    {DL_OPTIONS_MAX_FILESIZE, &Settings::maxFileSize,  0, UINT32_MAX},
    {DL_OPTIONS_TIMEOUT,      &Settings::timeout,      1, 60},
    {DL_OPTIONS_USEIPV6,      &Settings::useIPv6,      0, 1},
    {DL_OPTIONS_AUTH_TIMES,   &Settings::authTimes,    1, UINT32_MAX},
};

template <class Table>
static auto FindOption(const Table& table, int option) -> decltype(&table[0])
{
    for (const auto& entry : table) {
        if (entry.option == option)
            return &entry;
    }
    return nullptr;
}

TransferSettings CurrentSettings()
{
    std::lock_guard<std::mutex> guard(g_lock);
    return g_dl_cfg;
}

const char* dl_get_version()
{
    return "5.0.1.33";
}

void dl_config_init()
{
    static std::once_flag once;
    std::call_once(once, [] {
        dl_log_init(LIBD_SYSLOG, nullptr);
        libd_log(LIBD_COMMON, LIBD_NOTICE, "Init config! libfetch Ver:%s\n", dl_get_version());
        std::lock_guard<std::mutex> guard(g_lock);
        g_dl_cfg.initialised = true;
    });
}

static void StoreText(const TextOption& entry, const char* value)
{
    const std::string text(value, strnlen(value, entry.longest));
    std::lock_guard<std::mutex> guard(g_lock);
    g_dl_cfg.*entry.text = text;
    if (entry.inUse && (g_dl_cfg.*entry.inUse).empty())
        g_dl_cfg.*entry.inUse = text;
}

static int StoreNumber(const NumberOption& entry, const void* value)
{
    uint32_t number;
    memcpy(&number, value, sizeof number);
    if (number < entry.least || number > entry.most)
        return -1;
    std::lock_guard<std::mutex> guard(g_lock);
    g_dl_cfg.*entry.number = number;
    return 0;
}

static int StoreRing(const void* value)
{
    dl_ring_cfg ring;
    memcpy(&ring, value, sizeof ring);
    ring.text[sizeof ring.text - 1] = '\0';
    std::lock_guard<std::mutex> guard(g_lock);
    if (ring.slot < 0 || size_t(ring.slot) >= g_dl_cfg.rings.size())
        return -1;
    g_dl_cfg.rings[ring.slot] = ring;
    return 0;
}

int dl_set_option(int option, const void* value)
{
    dl_config_init();
    if (!value)
        return -1;
    if (option == DL_OPTIONS_RING_CFG)
        return StoreRing(value);
    if (const auto* number = FindOption(kNumbers, option))
        return StoreNumber(*number, value);
    const auto* text = FindOption(kTexts, option);
    if (!text)
        return -1;
    StoreText(*text, static_cast<const char*>(value));
    return 0;
}

int dl_get_option(int option, void* buffer, int length)
{
    const auto* entry = FindOption(kTexts, option);
    if (!buffer || length <= 0 || !entry || !entry->readable)
        return -1;
    std::lock_guard<std::mutex> guard(g_lock);
    if (!g_dl_cfg.initialised)
        return -1;
    CopyText(static_cast<char*>(buffer), size_t(length), g_dl_cfg.*entry->text);
    return 0;
}
