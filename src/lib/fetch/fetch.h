// Transfers over HTTP, HTTPS, FTP and TFTP, and the phone's certificate store. Every call runs on the caller's thread
// and waits for the network. Errors are stored in the caller's error record.
#pragma once
#include <sys/time.h>
#include <sys/types.h>
#include <cstdint>
#include <string>
#include "fetchLog.h"

struct addrinfo;

enum DL_RESULT {
    DL_OK = 0,
    DL_ERR_HOST = -1,
    DL_ERR_SOCKET = -2,
    DL_ERR_CONNECT = -3,
    DL_ERR_SEND = -4,
    DL_ERR_INVALID_DATA = -5,
    DL_ERR_PARAMETER = -6,
    DL_ERR_MEMORY = -7,
    DL_ERR_READ = -8,
    DL_ERR_URL = -9,
    DL_ERR_PORT = -10,
    DL_ERR_AUTH = -11,
    DL_ERR_REDIRECT = -12,
    DL_ERR_IPV6 = -13,
    DL_ERR_CONFIG = -14,
    DL_ERR_FTP_REPLY = -15,
    DL_ERR_NO_TFTP_SERVER = -16,
    DL_ERR_REDIRECT_URL = -17,
    DL_ERR_FTP_USER = -18,
    DL_ERR_FTP_PASSWORD = -19,
    DL_ERR_CERTIFICATE = -20, // not trusted, or another host's
};

struct dl_error_info {
    int code; // 0, a DL_RESULT or the server's status
    char message[256];
};

// Begins the message of DL_ERR_READ when a file is larger than allowed.
constexpr char DL_TOO_LARGE[] = "exceed max size";

// Options of all transfers of this process.

enum DL_OPTIONS {
    DL_OPTIONS_USER_AGENT = 0,
    DL_OPTIONS_SSL_CA_TRUST_PATH = 1,
    DL_OPTIONS_SSL_CA_SERVER_FILE = 2,
    DL_OPTIONS_SSL_METHOD = 3,
    DL_OPTIONS_SSL_TRUST = 4,
    DL_OPTIONS_MAX_REDIRECT = 5,
    DL_OPTIONS_MAX_FILESIZE = 6,
    DL_OPTIONS_TIMEOUT = 7,
    DL_OPTIONS_USEIPV6 = 8,
    DL_OPTIONS_RING_CFG = 9,
    DL_OPTIONS_SSL_CHECK_CN = 10,
    DL_OPTIONS_SSL_CA_TRUST_USE_PATH = 11,
    DL_OPTIONS_SSL_CA_SERVER_USE_FILE = 12,
    DL_OPTIONS_TEMP_PATH = 13,
    DL_OPTIONS_SHORT_TEXT = 14,
    DL_OPTIONS_AUTH_TIMES = 15,
};

struct dl_ring_cfg { // value of DL_OPTIONS_RING_CFG
    int8_t slot;     // 0 to 9
    uint8_t ring;
    char text[126]; // the Alert-Info text that chooses this ring
};

void dl_config_init();
int dl_set_option(int option, const void* value);
const char* dl_get_version();

// HTTP and HTTPS: open or post, read until 0 or -1, close. A failed open leaves no handle.

enum DL_HTTP_METHOD { DL_HTTP_GET = 0, DL_HTTP_POST = 1, DL_HTTP_PUT = 2, DL_HTTP_DELETE = 3 };

struct dl_url_info {
    int method; // DL_HTTP_METHOD
    const char* url;
    const char* user;
    const char* password;
    const char* connect_url; // connects to its host and port instead of the target's
    const char* headers;     // further header lines, each ending in CR LF
    const char* body;
    uint32_t largest_file = 0; // limit for a received file in bytes; 0: DL_OPTIONS_MAX_FILESIZE
};

struct dl_auth_pair {
    const char* user;
    const char* password;
};

const int DL_URL_BUFFER_SIZE = 512; // url_buffer: receives the target of the last redirect, else an empty text

struct dl_http_handle;
int dl_http_open(dl_http_handle** handle, dl_url_info* info, char* url_buffer, dl_error_info* error);
int dl_http_read(dl_http_handle* handle, char* buffer, unsigned length, dl_error_info* error);
const char* dl_http_find_header_by_name(dl_http_handle* handle, const char* name);
void dl_http_close(dl_http_handle* handle);
int dl_http_recv_to_file(dl_url_info* info, const char* path, char* url_buffer, dl_error_info* error);

// FTP: open, read until 0 or -1, close; or open for sending, send, close. A failed open leaves no handle.

enum DL_FTP_POST { DL_FTP_APPEND = 1, DL_FTP_STORE = 2 };  // post_mode
enum DL_FTP_LIMIT { DL_FTP_REPLACE = 1, DL_FTP_STOP = 2 }; // limit_mode, when the server's file would grow too large

struct dl_ftp_handle;
int dl_ftp_open(dl_ftp_handle** handle, const char* host, int port, const char* user, const char* password,
                const char* remote, dl_error_info* error);
int dl_ftp_read(dl_ftp_handle* handle, void* buffer, unsigned length, dl_error_info* error);
void dl_ftp_close(dl_ftp_handle* handle);
int dl_ftp_recv_to_file(const char* host, int port, const char* user, const char* password, const char* remote,
                        const char* path, dl_error_info* error);

// TFTP

struct dl_tftp_handle;
int dl_tftp_open(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error);
int dl_tftp_read(dl_tftp_handle* handle, void* buffer, int length, dl_error_info* error);
void dl_tftp_close(dl_tftp_handle* handle);
int dl_tftp_recv_to_file(const char* host, int port, const char* remote, const char* path, dl_error_info* error);

// The ring for a call's Alert-Info: 1 when path or ring was found.
int dl_distinctive_ringtone_download(const char* url, const char* info, int* ring, char* path, int path_size);

// Certificate store

struct dl_cert_info {
    char common_name[64];
    char organisation[64];                      // of the issuer, else its common name
    char expiry[64];
    uint32_t hash;
    char path[64];
};

struct dl_trust_ca_list {
    int count;
    dl_cert_info entries[10];
};

int dl_get_ca_info(const char* path, dl_cert_info* info);
int dl_get_ser_ca_info(dl_cert_info* info);
int dl_install_ca(const char* file);
int dl_del_ca(const char* file);
int dl_install_ser_ca(const char* file);

// URLs, sockets and files

struct dl_url {
    int scheme; // 0 http, 1 https
    int method; // DL_HTTP_METHOD
    char* host; // an IPv6 literal without brackets
    char* path; // with the query, without what follows a "#"
    int port;
    char* user;
    char* password;
};

dl_url* dl_url_parse(const char* url, const char* user, const char* password, int* code);
void dl_url_free(dl_url* url);
std::string dl_encode_url(const char* url); // escaped for a request line
int scheme_default_port(int scheme);
addrinfo* dl_look_up_host(const char* host, int ipv6_allowed, int socket_type);
int dl_connect(const char* host, int port, int ipv6_allowed, int timeout_seconds);
bool dl_is_own_host(const char* host); // one of this machine's addresses
// For links from untrusted sources: while forbidden, transfers of this thread cannot reach this machine itself, by
// whatever name or redirect. Returns the former state.
bool dl_forbid_own_hosts(bool forbid);
int dl_select(int socket, int mode, int seconds); // mode: 1 readable, 2 writable, 3 either
void dl_break_transfers(bool broken);              // true: cancels all transfers, also new ones, until false

int dl_path_is_directory(const char* path);
int dl_copy_file(const char* source, const char* target);
int dl_get_file_md5(const char* path, char* out); // 33 characters
void str2lower(char* text, int length, char stop);
char* strdupdelim(const char* begin, const char* end); // for Curl_safefree
void Curl_safefree(void* memory);

// ---- Not called in this phone

int dl_get_option(int option, void* buffer, int length);
int dl_http_post_file(dl_http_handle** handle, dl_url_info* info, const char* file, char* url_buffer,
                      dl_error_info* error);
int dl_http_post_multi_auth(dl_http_handle** handle, dl_url_info* info, dl_auth_pair* pairs, int count,
                            char* url_buffer, dl_error_info* error);
int dl_ftp_send_open(dl_ftp_handle** handle, const char* host, int port, const char* user, const char* password,
                     const char* local, const char* remote, int post_mode, int limit_mode, dl_error_info* error);
int dl_ftp_send(dl_ftp_handle* handle, const char* local, dl_error_info* error);
int dl_ftp_send_file(const char* host, int port, const char* user, const char* password, const char* remote,
                     const char* local, int post_mode, int limit_mode, dl_error_info* error);
int dl_ftp_create_data_conn(dl_ftp_handle* handle, char* reply, int reply_size, int timeout);
int dl_tftp_send_open(dl_tftp_handle** handle, const char* host, int port, const char* remote, dl_error_info* error);
int dl_tftp_send(dl_tftp_handle* handle, const char* local, dl_error_info* error);
int dl_tftp_send_file(const char* host, int port, const char* remote, const char* local, dl_error_info* error);
int dl_get_trust_ca_info(dl_trust_ca_list* list);
int dl_get_error_string(int code, char* buffer, int size);
int64_t dl_get_file_size(const char* path);
timeval curlx_tvnow();
