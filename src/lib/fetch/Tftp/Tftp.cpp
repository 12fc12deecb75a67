#include <algorithm>
#include <climits>
#include <cstring>
#include <memory>
#include "TftpSession.h"
#include "TransferFile.h"
#include "TransferResult.h"
#include "fetch.h"

static const uint32_t kMagic = 10133;
static const size_t kLongestName = 255;
static const unsigned kPieceSize = 1432;

struct dl_tftp_handle {
    uint32_t magic = kMagic;
    CTftpSession session{CurrentSettings()};
};

static bool IsHandle(const dl_tftp_handle* handle) { return handle && handle->magic == kMagic; }

static int Refuse(dl_error_info* error, int code, const char* message)
{
    return Fail(error, Refuse(LIBD_TFTP, code, message));
}

// Drops a leading slash, since TFTP servers look up names in their own root folder.
static const char* WithoutRoot(const char* remote) { return remote + (*remote == '/'); }

static bool IsValid(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error)
{
    const size_t length = remote ? strlen(WithoutRoot(remote)) : 0;
    return handle && host && error && length > 0 && length <= kLongestName && port >= 0 && port < 65536;
}

static int Open(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error,
                int (CTftpSession::*start)(const std::string& file))
{
    *handle = nullptr;
    *error = {};
    auto opened = std::make_unique<dl_tftp_handle>();
    int result = opened->session.Open(host, port ? port : 69);
    if (result == 0)
        result = (opened->session.*start)(WithoutRoot(remote));
    if (result != 0)
        return Fail(error, result);
    libd_log(LIBD_TFTP, LIBD_NOTICE, "tftp open success\n");
    *handle = opened.release();
    return 0;
}

int dl_tftp_open(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error)
{
    if (!IsValid(handle, host, port, remote, error))
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "tftp open with invalid parmeter\n"));
    if (!CurrentSettings().initialised)
        return ClearHandle(handle, Refuse(error, DL_ERR_CONFIG, "config doesn't init\n"));
    libd_log(LIBD_TFTP, LIBD_NOTICE, "tftp open begin, host: %s, port:%d, remote_name:%s\n", host, port, remote);
    return Open(handle, host, port, remote, error, &CTftpSession::StartDownload);
}

int dl_tftp_read(dl_tftp_handle* handle, void* buffer, int length, dl_error_info* error)
{
    if (!IsHandle(handle) || !buffer || length < 0)
        return Fail(error, DL_ERR_PARAMETER);
    const int got = handle->session.Read(static_cast<char*>(buffer), size_t(length));
    return got < 0 ? Fail(error, got) : got;
}

void dl_tftp_close(dl_tftp_handle* handle)
{
    if (!IsHandle(handle)) {
        libd_log(LIBD_TFTP, LIBD_ERROR, "tftp close with invalid parameter\n");
        return;
    }
    handle->magic = 0;
    delete handle;
}

int dl_tftp_recv_to_file(const char* host, int port, const char* remote, const char* path, dl_error_info* error)
{
    dl_tftp_handle* handle = nullptr;
    if (dl_tftp_open(&handle, host, port, remote, error) != 0)
        return -1;
    const auto read = [&](char* buffer, unsigned length) {
        return dl_tftp_read(handle, buffer, int(std::min(length, kPieceSize)), error);
    };
    const int64_t received =
        ReceiveToFile(path ? path : remote, handle->session.Settings().maxFileSize, read, LIBD_TFTP, error);
    dl_tftp_close(handle);
    if (received < 0)
        return -1;
    libd_log(LIBD_TFTP, LIBD_NOTICE, "recv: %lld bytes\n", static_cast<long long>(received));
    return 0;
}

int dl_tftp_send_open(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error)
{
    if (!IsValid(handle, host, port, remote, error))
        return ClearHandle(handle, Refuse(error, DL_ERR_PARAMETER, "tftp open with invalid parmeter\n"));
    return Open(handle, host, port, remote, error, &CTftpSession::StartUpload);
}

int dl_tftp_send(dl_tftp_handle* handle, const char* local, dl_error_info* error)
{
    if (!IsHandle(handle) || !local)
        return Fail(error, DL_ERR_PARAMETER);
    const int64_t sent = handle->session.SendFile(local);
    return sent < 0 ? Fail(error, int(sent)) : int(std::min<int64_t>(sent, INT_MAX));
}

int dl_tftp_send_file(const char* host, int port, const char* remote, const char* local, dl_error_info* error)
{
    if (!local)
        return Refuse(error, DL_ERR_PARAMETER, "tftp open with invalid parmeter\n");
    const std::string name = remote && *remote ? remote : BaseName(local);
    dl_tftp_handle* handle = nullptr;
    if (dl_tftp_send_open(&handle, host, port, name.c_str(), error) != 0)
        return -1;
    const int sent = dl_tftp_send(handle, local, error);
    dl_tftp_close(handle);
    return sent < 0 ? -1 : 0;
}
