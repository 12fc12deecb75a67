// A server that answers with any bytes, at once or after a login: the transfer ends, and never hands out more than was
// sent.
#include <sys/socket.h>
#include <unistd.h>
#include <cstdlib>
#include <string>
#include "fetch.h"

static std::string g_answers;

// Replaces the library's function: every connection receives the same bytes.
int dl_connect(const char*, int port, int, int)
{
    int ends[2];
    if (port < 0 || port > 65535 || socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0)
        abort();
    if (send(ends[0], g_answers.data(), g_answers.size(), 0) != ssize_t(g_answers.size()))
        abort();
    shutdown(ends[0], SHUT_WR);
    static int peers[2] = {-1, -1}; // stay open, so that the client can write
    close(peers[0]);
    peers[0] = peers[1];
    peers[1] = ends[0];
    return ends[1];
}

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    dl_config_init();
    dl_log_init(0, nullptr);
    return 0;
}

static void Download(const std::string& answers, uint32_t useIPv6)
{
    g_answers = answers;
    dl_set_option(DL_OPTIONS_USEIPV6, &useIPv6);
    dl_ftp_handle* handle = nullptr;
    dl_error_info error;
    if (dl_ftp_open(&handle, "server", 0, "user", "password", "file", &error) != 0)
        return;
    char piece[100];
    size_t total = 0;
    for (int got; (got = dl_ftp_read(handle, piece, sizeof piece, &error)) > 0;)
        total += size_t(got);
    if (total > answers.size())
        abort();
    dl_ftp_close(handle);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string text(reinterpret_cast<const char*>(data), size);
    Download(text, 0);
    Download("220 \r\n230 \r\n200 \r\n227 " + text, 0);
    Download("220 \r\n230 \r\n200 \r\n229 " + text, 1);
    Download("220 \r\n230 \r\n200 \r\n227 (1,1,1,1,1,1)\r\n213 " + text, 0);
    return 0;
}
