#include "TlsSessions.h"
#include <sys/socket.h>
#include <map>
#include <mutex>
#include <string>
#include "Tls.h"

using KeptSession = std::unique_ptr<SSL_SESSION, FreeWith<SSL_SESSION_free>>;

static const size_t kMaxCached = 16;

// Never destroyed: a worker may still be in a transfer when the process ends.
static std::mutex& g_lock = *new std::mutex;
static std::map<std::string, KeptSession>& g_cache = *new std::map<std::string, KeptSession>;

// The address and port of the server, and the requested host name.
static std::string ServerOf(SSL* session)
{
    sockaddr_storage peer{};
    socklen_t size = sizeof peer;
    getpeername(SSL_get_fd(session), reinterpret_cast<sockaddr*>(&peer), &size);
    const char* name = SSL_get_servername(session, TLSEXT_NAMETYPE_host_name);
    return std::string(reinterpret_cast<const char*>(&peer), size) + (name ? name : "");
}

static int CacheSession(SSL* session, SSL_SESSION* resumable)
{
    // Not cached if the phone has sent its own certificate, so that next time it sends the current one.
    int signature;
    if (SSL_get_signature_nid(session, &signature) == 1)
        return 0;
    const std::string server = ServerOf(session);
    std::lock_guard<std::mutex> guard(g_lock);
    if (g_cache.size() == kMaxCached && g_cache.count(server) == 0)
        g_cache.erase(g_cache.begin());
    g_cache[server].reset(resumable);
    return 1; // the cache owns the reference
}

void CacheSessionsOf(SSL_CTX* context)
{
    SSL_CTX_set_session_cache_mode(context, SSL_SESS_CACHE_CLIENT | SSL_SESS_CACHE_NO_INTERNAL);
    SSL_CTX_sess_set_new_cb(context, CacheSession);
}

void OfferCachedSession(SSL* session)
{
    const std::string server = ServerOf(session);
    std::lock_guard<std::mutex> guard(g_lock);
    const auto kept = g_cache.find(server);
    if (kept != g_cache.end())
        SSL_set_session(session, kept->second.get());
}
