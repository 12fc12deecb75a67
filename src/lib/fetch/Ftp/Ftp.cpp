#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstring>
#include <fstream>
#include <memory>
#include <vector>
#include "FtpSession.h"
#include "TransferFile.h"
#include "TransferResult.h"
#include "fetch.h"

static const uint32_t kMagic = 10139;
static const size_t kPieceSize = 8192;

struct dl_ftp_handle {
    uint32_t magic = kMagic;
    uint64_t remaining = 0; // bytes of the file still to come
    CFtpSession session{CurrentSettings()};
};

struct FtpServer {
    const char* host;
    int port;
    const char* user;
    const char* password;
};

struct FtpUpload {
    std::string local, remote;
    int postMode, limitMode;
};

static bool IsHandle(const dl_ftp_handle* handle) { return handle && handle->magic == kMagic; }

static int Refuse(dl_error_info* error)
{
    libd_log(LIBD_FTP, LIBD_ERROR, "Invalid Parameter\n");
    return Fail(error, DL_ERR_PARAMETER);
}

// These texts become part of commands, which a line break would end.
static bool IsOneLine(const char* text) { return !text || !strpbrk(text, "\r\n"); }

static bool IsValid(const FtpServer& server)
{
    return server.host && strlen(server.host) < 512 && server.port >= 0 && server.port < 65536 &&
           IsOneLine(server.user) && IsOneLine(server.password);
}

static std::string WithoutRoot(const std::string& remote) { return remote[0] == '/' ? remote.substr(1) : remote; }

static int Connect(CFtpSession& session, const FtpServer& server)
{
    const int fault = session.LogIn(server.host, server.port ? server.port : 21, server.user ? server.user : "",
                                    server.password ? server.password : "");
    return fault ? fault : session.OpenData();
}

// Hands the started transfer to the caller, or tells why there is none.
static int Finish(std::unique_ptr<dl_ftp_handle> opened, int result, dl_ftp_handle** handle, dl_error_info* error)
{
    if (result == DL_ERR_FTP_REPLY)
        return Fail(error, result, opened->session.LastReply());
    if (result != 0)
        return Fail(error, result);
    *handle = opened.release();
    return 0;
}

// --- download

static int StartDownload(dl_ftp_handle& handle, const std::string& name)
{
    libd_log(LIBD_FTP, LIBD_NOTICE, "Sending size cmd to get file size\n");
    int reply = handle.session.Command("SIZE", name);
    const auto size = reply == 213 ? ParseFtpSize(handle.session.LastReply()) : std::nullopt;
    if (!size) {
        libd_log(LIBD_FTP, LIBD_ERROR, "Get file size error\n");
        return reply < 0 ? reply : DL_ERR_FTP_REPLY;
    }
    handle.remaining = *size;
    libd_log(LIBD_FTP, LIBD_NOTICE, "File size:%llu\n", static_cast<unsigned long long>(*size));

    reply = handle.session.Command("RETR", name);
    if (reply >= 0 && reply <= 150) {
        libd_log(LIBD_FTP, LIBD_NOTICE, "Open Success\n");
        return 0;
    }
    libd_log(LIBD_FTP, LIBD_ERROR, "Server response wrong code : %d\n", reply);
    return reply < 0 ? reply : DL_ERR_FTP_REPLY;
}

int dl_ftp_open(dl_ftp_handle** handle, const char* host, int port, const char* user, const char* password,
                const char* remote, dl_error_info* error)
{
    const FtpServer server{host, port, user, password};
    if (!handle || !remote || !error || !IsValid(server) || !IsOneLine(remote))
        return ClearHandle(handle, Refuse(error));
    *handle = nullptr;
    *error = {};
    auto opened = std::make_unique<dl_ftp_handle>();
    int result = Connect(opened->session, server);
    if (result == 0)
        result = StartDownload(*opened, WithoutRoot(remote));
    return Finish(std::move(opened), result, handle, error);
}

int dl_ftp_read(dl_ftp_handle* handle, void* buffer, unsigned length, dl_error_info* error)
{
    if (!IsHandle(handle) || !buffer)
        return Refuse(error);
    const size_t wanted = std::min<uint64_t>({length, handle->remaining, INT_MAX});
    const ssize_t got = handle->session.Data().Read(static_cast<char*>(buffer), wanted);
    if (got != ssize_t(wanted)) {
        const bool silent = got == CConnection::TIMED_OUT;
        libd_log(LIBD_FTP, LIBD_ERROR, silent ? "dl_select error! errno %d\n" : "read error! errno %d\n", errno);
        handle->session.Data().Close(); // a further read would miss the bytes before the error
        return Fail(error, DL_ERR_READ);
    }
    handle->remaining -= wanted;
    return int(wanted);
}

void dl_ftp_close(dl_ftp_handle* handle)
{
    if (!IsHandle(handle)) {
        libd_log(LIBD_FTP, LIBD_ERROR, "ftp close with invalid parameter\n");
        return;
    }
    handle->magic = 0;
    delete handle;
}

int dl_ftp_recv_to_file(const char* host, int port, const char* user, const char* password, const char* remote,
                        const char* path, dl_error_info* error)
{
    dl_ftp_handle* handle = nullptr;
    if (dl_ftp_open(&handle, host, port, user, password, remote, error) != 0)
        return -1;
    const auto read = [&](char* buffer, unsigned length) { return dl_ftp_read(handle, buffer, length, error); };
    const int64_t received =
        ReceiveToFile(path ? path : BaseName(remote), handle->session.Settings().maxFileSize, read, LIBD_FTP, error);
    dl_ftp_close(handle);
    if (received < 0)
        return -1;
    libd_log(LIBD_FTP, LIBD_NOTICE, "recv: %lld bytes\n", static_cast<long long>(received));
    return 0;
}

// --- upload

static const char* RefuseUpload(const char* reason, std::string& refusal)
{
    libd_log(LIBD_FTP, LIBD_ERROR, "%s", reason);
    refusal = reason;
    return nullptr;
}

// STOR or APPE; null with the reason in `refusal`.
static const char* ChooseCommand(CFtpSession& session, const FtpUpload& upload, int sizeReply, std::string& refusal)
{
    const bool isNew = sizeReply == 550;
    if (isNew)
        libd_log(LIBD_FTP, LIBD_NOTICE, "File not found, use STOR\n");
    const uint64_t existing = sizeReply == 213 ? ParseFtpSize(session.LastReply()).value_or(0) : 0;
    const int64_t added = dl_get_file_size(upload.local.c_str());
    if (added < 0)
        return RefuseUpload("cannot get local file size\n", refusal);

    if (existing + uint64_t(added) > session.Settings().maxFileSize) {
        if (upload.limitMode != DL_FTP_REPLACE)
            return RefuseUpload(upload.limitMode == DL_FTP_STOP ? "exceed max file size,stop\n" : "unknow limit mode\n",
                                refusal);
        libd_log(LIBD_FTP, LIBD_WARNING, "exceed max file size,stor\n");
        return "STOR";
    }
    if (!isNew && upload.postMode != DL_FTP_APPEND && upload.postMode != DL_FTP_STORE)
        return RefuseUpload("Unknow post mode\n", refusal);
    const char* command = isNew || upload.postMode == DL_FTP_STORE ? "STOR" : "APPE";
    libd_log(LIBD_FTP, LIBD_NOTICE, "FTP %s\n", command);
    return command;
}

static int StartUpload(CFtpSession& session, const FtpUpload& upload, std::string& refusal)
{
    const int sizeReply = session.Command("SIZE", upload.remote);
    if (sizeReply < 0)
        return sizeReply;
    const char* command = ChooseCommand(session, upload, sizeReply, refusal);
    if (!command) {
        session.Command("QUIT");
        return DL_ERR_FTP_REPLY;
    }
    const int reply = session.Command(command, upload.remote);
    if (reply == 125 || reply == 150) {
        libd_log(LIBD_FTP, LIBD_NOTICE, "Post open success\n");
        return 0;
    }
    libd_log(LIBD_FTP, LIBD_ERROR, "Open data transfer conn err\n");
    return reply;
}

int dl_ftp_send_open(dl_ftp_handle** handle, const char* host, int port, const char* user, const char* password,
                     const char* local, const char* remote, int post_mode, int limit_mode, dl_error_info* error)
{
    const FtpServer server{host, port, user, password};
    if (!handle || !local || !error || !IsValid(server))
        return ClearHandle(handle, Refuse(error));
    const FtpUpload upload{local, WithoutRoot(remote && *remote ? remote : BaseName(local)), post_mode, limit_mode};
    if (!IsOneLine(upload.remote.c_str()))
        return ClearHandle(handle, Refuse(error));
    *handle = nullptr;
    *error = {};
    auto opened = std::make_unique<dl_ftp_handle>();
    std::string refusal;
    int result = Connect(opened->session, server);
    if (result == 0)
        result = StartUpload(opened->session, upload, refusal);
    return refusal.empty() ? Finish(std::move(opened), result, handle, error) : Fail(error, result, refusal);
}

// The number of bytes, or a DL_RESULT.
static int64_t SendFile(CFtpSession& session, const char* local)
{
    std::ifstream file(local, std::ios::binary);
    if (!file) {
        libd_log(LIBD_FTP, LIBD_ERROR, "Can't open %s\n", local);
        return DL_ERR_PARAMETER;
    }
    int64_t sent = 0;
    std::vector<char> piece(kPieceSize);
    while (file.read(piece.data(), std::streamsize(piece.size())), file.gcount() > 0) {
        if (session.Data().Write({piece.data(), size_t(file.gcount())}) != 0)
            return DL_ERR_SEND;
        sent += file.gcount();
    }
    session.Data().Close(); // tells the server that the file is complete
    if (file.bad() || session.ReadReply() != 226)
        return DL_ERR_SEND;
    session.Command("QUIT");
    return sent;
}

int dl_ftp_send(dl_ftp_handle* handle, const char* local, dl_error_info* error)
{
    if (!IsHandle(handle) || !local)
        return Refuse(error);
    const int64_t sent = SendFile(handle->session, local);
    return sent < 0 ? Fail(error, int(sent)) : int(std::min<int64_t>(sent, INT_MAX));
}

int dl_ftp_send_file(const char* host, int port, const char* user, const char* password, const char* remote,
                     const char* local, int post_mode, int limit_mode, dl_error_info* error)
{
    dl_ftp_handle* handle = nullptr;
    if (dl_ftp_send_open(&handle, host, port, user, password, local, remote, post_mode, limit_mode, error) != 0)
        return -1;
    const int sent = dl_ftp_send(handle, local, error);
    dl_ftp_close(handle);
    return sent < 0 ? -1 : 0;
}

int dl_ftp_create_data_conn(dl_ftp_handle* handle, char* reply, int reply_size, int timeout)
{
    if (!IsHandle(handle) || !reply || reply_size <= 0) {
        Refuse(nullptr);
        return DL_ERR_PARAMETER;
    }
    handle->session.SetTimeout(timeout);
    const int result = handle->session.OpenData();
    CopyText(reply, size_t(reply_size), handle->session.LastReply());
    return result;
}
