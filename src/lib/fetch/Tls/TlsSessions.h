// The sessions that servers let a client resume.
#pragma once
#include <openssl/types.h>

// Servers let a client resume an earlier session, which saves both most of the handshake. A resumed session has the
// server's certificate from the earlier one, which the caller has to check again.
void CacheSessionsOf(SSL_CTX* context);
void OfferCachedSession(SSL* session);  // before the handshake, when the session has its socket and the server's name
