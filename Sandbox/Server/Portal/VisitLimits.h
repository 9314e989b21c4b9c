// Bounds what one connection to an HTTPS server may cost. cpp-httplib only limits the wait for each single
// read, so a client that trickles could keep a thread for ever, and one that floods could fill the memory.
#pragma once

#include <openssl/types.h>

#include <cstdint>

struct VisitLimits {
    uint32_t ms;
    uint64_t bytes;  // that the client may send, with its handshake
};

// Beyond the limits, which outlive the context, a connection's reads fail. The server has to give each
// connection a thread to itself.
void VisitLimitsApply(SSL_CTX& context, const VisitLimits& limits);
