// A response of any bytes: its head is read or refused, its body never exceeds what was sent.
#include <sys/socket.h>
#include <unistd.h>
#include <cstdlib>
#include "Http/HttpResponse.h"

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    dl_log_init(0, nullptr);
    return 0;
}

static void Receive(const std::string& sent)
{
    int ends[2];
    // The whole input is sent before anything reads, so it must fit into the socket's buffer.
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0 ||
        send(ends[0], sent.data(), sent.size(), 0) != ssize_t(sent.size()))
        abort();
    // The bytes already sent stay readable; after them the reader sees the end of the stream
    // instead of waiting.
    close(ends[0]);

    CConnection connection(ends[1], 1);
    CHttpResponse response;
    if (response.ReadHead(connection) < 0)
        return;
    response.Find("www-authenticate");
    char piece[100];
    size_t body = 0;
    for (ssize_t got; (got = response.ReadBody(connection, piece, sizeof piece)) > 0;)
        body += size_t(got);
    // Chunked coding only adds bytes to a body, so a surplus cannot have come from the socket.
    if (body > sent.size())
        abort();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string text(reinterpret_cast<const char*>(data), size);
    Receive(text);
    // Fixed beginnings take the input past the status line, and in the next call straight to the
    // chunks.
    Receive("HTTP/1.1 200 OK\r\n" + text);
    Receive("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n" + text);
    return 0;
}
