#include "TransferResult.h"
#include <algorithm>
#include <cstdio>

static const struct {
    int code;
    const char* text;
} kTexts[] = {
    {200, "200 OK"},
    {201, "Resource create success"},
    {400, "Invaild query"},
    {403, "Forbidden"},
    {408, "request out of time"},
    {500, "Server error"},
    {501, "Server doesn't support method"},
    {DL_ERR_HOST, "Wrong host"},
    {DL_ERR_SOCKET, "Create Socket Error"},
    {DL_ERR_CONNECT, "Connect Failed"},
    {DL_ERR_SEND, "Send Error"},
    {DL_ERR_INVALID_DATA, "Recv invalid data"},
    {DL_ERR_PARAMETER, "Invalid Parameter"},
    {DL_ERR_MEMORY, "Out of memory"},
    {DL_ERR_READ, "Read Error"},
    {DL_ERR_URL, "Wrong URL"},
    {DL_ERR_PORT, "Wrong port"},
    {DL_ERR_AUTH, "Auth Error"},
    {DL_ERR_REDIRECT, "Redirect to many times"},
    {DL_ERR_IPV6, "Ipv6 is disable"},
    {DL_ERR_CONFIG, "Config doesn't init"},
    {DL_ERR_NO_TFTP_SERVER, "Host is not a tftp server"},
    {DL_ERR_CERTIFICATE, "Server certificate is not trusted"},
};

static const char* TextOf(int code)
{
    for (const auto& entry : kTexts) {
        if (entry.code == code)
            return entry.text;
    }
    return "Unknown Error";
}

int dl_get_error_string(int code, char* buffer, int size)
{
    return snprintf(buffer, size_t(std::max(size, 0)), "%s", TextOf(code));
}

void CopyText(char* buffer, size_t size, const std::string& text)
{
    if (size > 0)
        *std::copy_n(text.data(), std::min(text.size(), size - 1), buffer) = '\0';
}

int Fail(dl_error_info* error, int code, const std::string& message)
{
    if (error) {
        error->code = code;
        CopyText(error->message, sizeof error->message, message);
    }
    return -1;
}

int Fail(dl_error_info* error, int code)
{
    return Fail(error, code, TextOf(code));
}
