// Which versions and ciphers a secure connection may use.
#pragma once
#include <openssl/ssl.h>
#include <memory>

template <auto Function>
struct FreeWith {
    template <typename T>
    void operator()(T* object) const
    {
        Function(object);
    }
};
using TlsContext = std::unique_ptr<SSL_CTX, FreeWith<SSL_CTX_free>>;
using TlsSession = std::unique_ptr<SSL, FreeWith<SSL_free>>;
using Certificate = std::unique_ptr<X509, FreeWith<X509_free>>;

// Values of DL_OPTIONS_SSL_METHOD. SSL 2 and 3 are gone, so 0 (TLS from 1.0 on) and 3 (any version) mean the same.
bool IsTlsMethod(int method);
TlsContext NewTlsContext(); // null when memory runs out

// TLS handshake on a connected socket, within the configured timeout: 0, DL_ERR_CONNECT or DL_ERR_CERTIFICATE. The
// socket may be blocking or not and is left as it was. Writing to the session never raises SIGPIPE.
int dl_do_SSL_connect(int socket, const char* client_file, const char* trust_dir, int method, int trust, int check_cn,
                      const char* host, SSL** session, SSL_CTX** context);
