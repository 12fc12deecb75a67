// The sessions that servers let a client resume.
#pragma once
#include <openssl/types.h>

// Servers let a client resume an earlier session, which saves both most of the handshake. A resumed session has the
// certificate that the server has shown in the earlier one; whoever needs to trust it checks it again.
void CacheSessionsOf(SSL_CTX* context);
void OfferCachedSession(SSL* session);  // before the handshake, when the session has its socket and the server's name
