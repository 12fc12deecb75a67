#include "Tls.h"
#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <filesystem>
#include <mutex>
#include "PeerWait.h"
#include "TlsSessions.h"
#include "TransferSettings.h"

__attribute__((format(printf, 1, 2))) static bool Refuse(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    libd_vlog(LIBD_COMMON, LIBD_ERROR, format, arguments);
    va_end(arguments);
    return false;
}

bool IsTlsMethod(int method)
{
    return method == 0 || method == 3;
}

TlsContext NewTlsContext()
{
    TlsContext context(SSL_CTX_new(TLS_method()));
    if (!context)
        return nullptr;
    // Older servers still speak TLS 1.0, which the library offers on its lowest level only.
    SSL_CTX_set_min_proto_version(context.get(), TLS1_VERSION);
    SSL_CTX_set_security_level(context.get(), 0);
    SSL_CTX_set1_groups_list(context.get(), "X25519:P-256:X448:P-521:P-384"); // the fastest first
    SSL_CTX_set_read_ahead(context.get(), 1);
    SSL_CTX_set_default_read_buffer_len(context.get(), 4 * SSL3_RT_MAX_PACKET_SIZE);
    // An encrypted key is refused: nobody is there to type its password.
    SSL_CTX_set_default_passwd_cb_userdata(context.get(), const_cast<char*>(""));
    return context;
}

// One context for all connections. Options that differ between them are set on each session.
static SSL_CTX* SharedContext()
{
    static SSL_CTX* const shared = [] {
        TlsContext context = NewTlsContext();
        if (!context)
            return context.release();
        // Certificates are checked after the handshake: the handshake of a resumed session would skip the check.
        SSL_CTX_set_cert_verify_callback(
            context.get(), [](X509_STORE_CTX*, void*) { return 1; }, nullptr);
        CacheSessionsOf(context.get());
        return context.release();
    }();
    return shared;
}

static bool LoadClientCertificate(SSL* session, const char* file)
{
    std::error_code error;
    if (!file || !std::filesystem::is_regular_file(file, error)) {
        libd_log(LIBD_COMMON, LIBD_INFO, "Https ca serverfile file no exist\n");
        return true;
    }
    if (SSL_use_certificate_file(session, file, SSL_FILETYPE_PEM) != 1)
        return Refuse("load publick key error\n");
    if (SSL_use_PrivateKey_file(session, file, SSL_FILETYPE_PEM) != 1)
        return Refuse("Can't load private key from CA_serverfile\n");
    if (SSL_check_private_key(session) != 1)
        Refuse("Private key not match\n");
    return true;
}

static int SendWithoutSigpipe(BIO* bio, const char* data, int length)
{
    int socket = -1;
    BIO_get_fd(bio, &socket);
    BIO_clear_retry_flags(bio);
    const ssize_t sent = send(socket, data, length, MSG_NOSIGNAL);
    if (BIO_sock_should_retry(int(sent)))
        BIO_set_retry_write(bio);
    return int(sent);
}

// The library's own socket, except that writing to a closed connection raises no SIGPIPE.
static const BIO_METHOD* SocketWithoutSigpipe()
{
    static const BIO_METHOD* const quiet = [] {
        const BIO_METHOD* plain = BIO_s_socket();
        BIO_METHOD* method = BIO_meth_new(BIO_TYPE_SOCKET, "socket without SIGPIPE");
        BIO_meth_set_read(method, BIO_meth_get_read(plain));
        BIO_meth_set_write(method, SendWithoutSigpipe);
        BIO_meth_set_ctrl(method, BIO_meth_get_ctrl(plain));
        BIO_meth_set_create(method, BIO_meth_get_create(plain));
        BIO_meth_set_destroy(method, BIO_meth_get_destroy(plain));
        return method;
    }();
    return quiet;
}

static bool IsAddress(const char* host)
{
    in6_addr address;
    return inet_pton(AF_INET, host, &address) == 1 || inet_pton(AF_INET6, host, &address) == 1;
}

static TlsSession NewSession(SSL_CTX* context, int socket, const char* host)
{
    TlsSession session(SSL_new(context));
    BIO* bio = session ? BIO_new(SocketWithoutSigpipe()) : nullptr;
    if (!bio) {
        Refuse("Create ssl error\n");
        return nullptr;
    }
    BIO_set_fd(bio, socket, BIO_NOCLOSE);
    SSL_set_bio(session.get(), bio, bio);
    if (!IsAddress(host))
        SSL_set_tlsext_host_name(session.get(), host);
    OfferCachedSession(session.get());
    return session;
}

// Waits until the handshake can continue. False if it has failed or timed out.
static bool WaitForPeer(SSL* session, int result, PeerClock::time_point end)
{
    const int wanted = SSL_get_error(session, result);
    if (wanted != SSL_ERROR_WANT_READ && wanted != SSL_ERROR_WANT_WRITE)
        return false;
    return WaitForSocket(SSL_get_fd(session), wanted == SSL_ERROR_WANT_READ ? POLLIN : POLLOUT, end) > 0;
}

static bool DoHandshake(SSL* session, int socket, uint32_t seconds)
{
    const int yes = 1; // sends the request without waiting for the acknowledgement of the handshake's end
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    const int flags = fcntl(socket, F_GETFL);
    fcntl(socket, F_SETFL, flags | O_NONBLOCK);
    const auto end = PeerClock::now() + std::chrono::seconds(seconds);
    int result;
    do {
        ERR_clear_error();
        result = SSL_connect(session);
    } while (result != 1 && WaitForPeer(session, result, end));
    fcntl(socket, F_SETFL, flags);
    return result == 1 || Refuse("SSL Connect error\n");
}

using TrustStore = std::shared_ptr<X509_STORE>;

// Reads certificates of the folder when they are first needed. Null on failure.
static TrustStore NewTrustStore(const std::string& folder)
{
    TrustStore trusted(X509_STORE_new(), X509_STORE_free);
    // Without a folder no server can be trusted.
    if (folder.empty() || X509_STORE_load_path(trusted.get(), folder.c_str()) == 1)
        return trusted;
    const char* reason = ERR_reason_error_string(ERR_peek_last_error());
    Refuse("loading CA certificate: %s\n", reason ? reason : "");
    return nullptr;
}

// The store of the last connection, while its folder is unchanged.
static TrustStore TrustStoreOf(const std::string& folder)
{
    struct Kept {
        std::mutex lock;
        std::string folder;
        timespec changed{};
        TrustStore store;
    };
    static Kept& kept = *new Kept; // never destroyed: a worker may still be in a transfer when the process ends
    struct stat found {};
    stat(folder.c_str(), &found);
    const std::lock_guard<std::mutex> guard(kept.lock);
    const bool same = kept.folder == folder && kept.changed.tv_sec == found.st_mtim.tv_sec &&
                      kept.changed.tv_nsec == found.st_mtim.tv_nsec;
    if (kept.store && same)
        return kept.store;
    TrustStore fresh = NewTrustStore(folder);
    // Not cached right after a change, since the next one could have the same timestamp.
    kept.store = time(nullptr) - found.st_mtim.tv_sec > 1 ? fresh : nullptr;
    kept.folder = folder;
    kept.changed = found.st_mtim;
    return fresh;
}

static bool Verify(X509* peer, STACK_OF(X509) * chain, const char* trustFolder)
{
    const TrustStore trusted = TrustStoreOf(trustFolder ? trustFolder : "");
    if (!trusted)
        return false;
    const std::unique_ptr<X509_STORE_CTX, FreeWith<X509_STORE_CTX_free>> check(X509_STORE_CTX_new());
    X509_STORE_CTX_init(check.get(), trusted.get(), peer, chain);
    X509_STORE_CTX_set_default(check.get(), "ssl_server");
    X509_STORE_CTX_set_depth(check.get(), 10);
    return X509_verify_cert(check.get()) == 1 ||
           Refuse("Certificate doesn't verify and error is %d\n", X509_STORE_CTX_get_error(check.get()));
}

// "*.phone.test" names every host of a domain, but no address.
static bool Names(X509* certificate, const char* host)
{
    const unsigned flags = X509_CHECK_FLAG_ALWAYS_CHECK_SUBJECT;
    if (!IsAddress(host))
        return X509_check_host(certificate, host, 0, flags, nullptr) == 1;
    return X509_check_ip_asc(certificate, host, 0) == 1 ||
           X509_check_host(certificate, host, 0, flags | X509_CHECK_FLAG_NO_WILDCARDS, nullptr) == 1;
}

static bool IsTrusted(const SSL* session, const char* trustFolder, bool checkName, const char* host)
{
    const Certificate peer(SSL_get1_peer_certificate(session));
    if (!peer)
        return Refuse("get peer error\n");
    if (!Verify(peer.get(), SSL_get_peer_cert_chain(session), trustFolder))
        return false;
    return !checkName || Names(peer.get(), host) ||
           Refuse("Common name and subject alt name doesn't match host name\n");
}

int dl_do_SSL_connect(int socket, const char* client_file, const char* trust_dir, int method, int trust, int check_cn,
                      const char* host, SSL** session, SSL_CTX** context)
{
    if (!IsTlsMethod(method)) {
        Refuse("wrong method\n");
        return DL_ERR_CONNECT;
    }
    SSL_CTX* shared = SharedContext();
    if (!shared) {
        Refuse("SSL_CTX_new Error\n");
        return DL_ERR_CONNECT;
    }
    TlsSession newSession = NewSession(shared, socket, host);
    if (!newSession || !LoadClientCertificate(newSession.get(), client_file) ||
        !DoHandshake(newSession.get(), socket, CurrentSettings().timeout))
        return DL_ERR_CONNECT;
    if (trust && !IsTrusted(newSession.get(), trust_dir, check_cn, host)) {
        Refuse("trust check error\n");
        return DL_ERR_CERTIFICATE;
    }

    // Marks the process's first session. It no longer sets a lock: the library has had its own since version 1.1.
    static std::once_flag first;
    std::call_once(first, [] { libd_log(LIBD_COMMON, LIBD_NOTICE, "new progress use ssl, set thread lock\n"); });
    *session = newSession.release();
    *context = shared;
    SSL_CTX_up_ref(shared);
    return DL_OK;
}
