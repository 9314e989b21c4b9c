#include "Sandbox/Server/Portal/VisitLimits.h"

#include <openssl/ssl.h>

#include "Base/Rtl/Time.h"

namespace {

thread_local struct {
    VisitLimits limits;
    uint32_t startMs;
} s_visit;

// OpenSSL calls it before and after each operation on the socket.
long WatchSocket(BIO* socket, int operation, const char*, size_t, int, long, int result, size_t*) {
    if (operation != BIO_CB_READ) return result;
    const auto& [limits, startMs] = s_visit;
    if (TimeGetRealMs() - startMs <= limits.ms && BIO_number_read(socket) <= limits.bytes) return result;
    BIO_clear_retry_flags(socket);
    return -1;
}

void OnProgress(const SSL* connection, int stage, int) {
    BIO* const socket = SSL_get_rbio(connection);
    if (stage != SSL_CB_HANDSHAKE_START || BIO_get_callback_ex(socket)) return;
    s_visit = {*static_cast<VisitLimits*>(SSL_CTX_get_app_data(SSL_get_SSL_CTX(connection))),
               TimeGetRealMs()};
    BIO_set_callback_ex(socket, WatchSocket);
}

}  // namespace

void VisitLimitsApply(SSL_CTX& context, const VisitLimits& limits) {
    SSL_CTX_set_app_data(&context, const_cast<VisitLimits*>(&limits));
    SSL_CTX_set_info_callback(&context, OnProgress);
}
