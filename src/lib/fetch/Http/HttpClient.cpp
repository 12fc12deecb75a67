/*
 * Implements the C interface for HTTP downloads. The opening functions check their arguments, then
 * Open and TryOpen run a CHttpExchange that leaves the connection and the response in a handle.
 * The caller owns that handle, reads the body from it and has to close it. dl_http_recv_to_file
 * does all this in one call and writes the body to a file. Failures are described in the caller's
 * error record.
 */
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <new>
#include "HttpExchange.h"
#include "TransferFile.h"
#include "TransferResult.h"

// A handle carries this number until dl_http_close clears it; reading and closing check it first.
static const uint32_t kMagic = 10111;

// Owns what has to outlive the opening call: the exchange only borrows both members, and
// dl_http_read goes on using them for the body.
struct dl_http_handle {
    uint32_t magic = kMagic;
    CConnection connection;
    CHttpResponse response;
};

static int Refuse(dl_error_info* error, int code, const char* reason)
{
    return Fail(error, Refuse(LIBD_HTTP, code, reason));
}

// Sets the handle if the final status is below 400. Otherwise stores the status or DL_RESULT in the error record.
static int TryOpen(dl_http_handle** handle, const dl_url_info& info, const char* file, std::vector<Login> logins,
                   char* urlBuffer, dl_error_info* error)
{
    *error = {};
    const int length = static_cast<int>(strcspn(info.url, "?")); // a query may hold a password
    libd_log(LIBD_HTTP, LIBD_NOTICE, "URL : %.*s\n", length, info.url);
    const TransferSettings settings = CurrentSettings();
    if (!settings.initialised)
        return Refuse(error, DL_ERR_CONFIG, "config doesn't init\n");

    // Every early return below frees the handle with its connection. Only the release at the end
    // passes it to the caller.
    auto opened = std::make_unique<dl_http_handle>();
    CHttpExchange exchange(opened->connection, opened->response, settings);
    // Parses info.url before the buffer is emptied, which matters if the caller passes the same
    // memory for both.
    const int code = exchange.Prepare(info, file);
    *urlBuffer = '\0';
    if (code != DL_OK)
        return Fail(error, code);
    // Has to follow Prepare, which sets the login of `info` and would overwrite this list. An
    // empty list keeps that login.
    if (!logins.empty())
        exchange.UseLogins(std::move(logins));
    // Negative for a DL_RESULT, else the HTTP status. A 401 without a challenge also arrives here
    // as a status.
    const int result = exchange.Run(urlBuffer);
    if (result < 0)
        return Refuse(error, result, "handler response error\n");
    if (result >= 400)
        return Refuse(error, result, "Client error\n");
    // A 206, for instance, opens as well but drops its headers; a 200 keeps them for
    // dl_http_find_header_by_name.
    if (result != 200)
        opened->response.ClearHeaders();
    *handle = opened.release();
    return 0;
}

static int Open(dl_http_handle** handle, const dl_url_info& info, const char* file, std::vector<Login> logins,
                char* urlBuffer, dl_error_info* error)
{
    *handle = nullptr;
    // The callers use a C interface, which no exception should cross. Unwinding frees the
    // unfinished handle, and *handle is still null.
    try {
        return TryOpen(handle, info, file, std::move(logins), urlBuffer, error);
    } catch (const std::bad_alloc&) {
        return Refuse(error, DL_ERR_MEMORY, "Out of Memory\n");
    }
}

static bool IsComplete(dl_http_handle** handle, const dl_url_info* info, const char* urlBuffer,
                       const dl_error_info* error)
{
    return handle && info && info->url && urlBuffer && error;
}

int dl_http_open(dl_http_handle** handle, dl_url_info* info, char* url_buffer, dl_error_info* error)
{
    if (!IsComplete(handle, info, url_buffer, error))
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "http open with invalid parameter\n"));
    return Open(handle, *info, nullptr, {}, url_buffer, error);
}

int dl_http_post_file(dl_http_handle** handle, dl_url_info* info, const char* file, char* url_buffer,
                      dl_error_info* error)
{
    // The order matters: info->method may be read only after IsComplete has ruled out a null info.
    if (!IsComplete(handle, info, url_buffer, error) || info->method != DL_HTTP_POST || !file)
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "http post file with invalid parameter\n"));
    return Open(handle, *info, file, {}, url_buffer, error);
}

int dl_http_post_multi_auth(dl_http_handle** handle, dl_url_info* info, dl_auth_pair* pairs, int count,
                            char* url_buffer, dl_error_info* error)
{
    if (!IsComplete(handle, info, url_buffer, error) || info->method != DL_HTTP_POST || !pairs)
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "http post file with invalid parameter\n"));
    // An empty list would make TryOpen fall back on the login of `info` without a word, so it is
    // refused here.
    if (count <= 0)
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "auth info count nonpositive\n"));
    std::vector<Login> logins;
    // The order of the pairs is the order of the attempts, one for each 401. A null user or
    // password counts as empty.
    for (const dl_auth_pair* pair = pairs; pair < pairs + count; pair++)
        logins.push_back({pair->user ? pair->user : "", pair->password ? pair->password : ""});
    return Open(handle, *info, nullptr, std::move(logins), url_buffer, error);
}

int dl_http_read(dl_http_handle* handle, char* buffer, unsigned length, dl_error_info* error)
{
    // The check for an open connection also turns away reads after a failed one, which closes the
    // connection.
    if (!handle || !buffer || handle->magic != kMagic || !handle->connection.IsOpen())
        return Refuse(error, DL_ERR_PARAMETER, "http read with invalid parameter\n");
    // The count is returned as an int, so a request for 3,000,000,000 bytes is cut to
    // 2,147,483,647.
    const auto got = handle->response.ReadBody(handle->connection, buffer, std::min<unsigned>(length, INT32_MAX));
    if (got >= 0)
        return int(got);
    handle->connection.Close(); // a further read would miss the bytes before the error
    return Fail(error, DL_ERR_READ);
}

const char* dl_http_find_header_by_name(dl_http_handle* handle, const char* name)
{
    if (!handle || !name || !*name)
        return nullptr;
    // Names are looked up in lower case, "Content-Type" as "content-type". The copy leaves the
    // caller's text alone, and only its first 128 characters count.
    std::string text = std::string(name).substr(0, 128);
    str2lower(text.data(), int(text.size()), '\0');
    return handle->response.FindLine(text);
}

void dl_http_close(dl_http_handle* handle)
{
    if (!handle || handle->magic != kMagic)
        return;
    handle->magic = 0;
    delete handle;
}

// The last part of the URL's path.
static std::string FileNameOfUrl(const char* url)
{
    const std::unique_ptr<dl_url, decltype(&dl_url_free)> parsed(dl_url_parse(url, nullptr, nullptr, nullptr),
                                                                 dl_url_free);
    // A URL that can't be parsed gives an empty name.
    return parsed ? BaseName(parsed->path) : "";
}

int dl_http_recv_to_file(dl_url_info* info, const char* path, char* url_buffer, dl_error_info* error)
{
    dl_http_handle* handle = nullptr;
    if (dl_http_open(&handle, info, url_buffer, error) != 0)
        return -1;
    // Closes the handle on every return from here on, also when writing the file fails.
    const std::unique_ptr<dl_http_handle, decltype(&dl_http_close)> closing(handle, dl_http_close);
    // Passes on the caller's error record, so a failed read is described there as well.
    const auto read = [&](char* buffer, unsigned length) { return dl_http_read(handle, buffer, length, error); };
    // A largest_file of 0 means no wish of the caller's, and the configured limit applies.
    const uint32_t limit = info->largest_file ? info->largest_file : CurrentSettings().maxFileSize;
    // Without a path, the file is named after the URL first asked for, not after the target of a
    // redirect.
    const int64_t received = ReceiveToFile(path ? path : FileNameOfUrl(info->url), limit, read, LIBD_HTTP, error);
    if (received < 0)
        return -1;
    libd_log(LIBD_HTTP, LIBD_NOTICE, "recv : %lld bytes\n", static_cast<long long>(received));
    return 0;
}
