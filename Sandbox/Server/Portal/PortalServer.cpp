#include "Sandbox/Server/Portal/PortalServer.h"

#include <httplib.h>

#include <condition_variable>

#include "Base/Os/PeerUser.h"
#include "Base/Os/Thread.h"
#include "Sandbox/Server/Portal/Certificates.h"
#include "Sandbox/Server/Portal/VisitLimits.h"

namespace {

constexpr char HOST[] = "127.0.0.1";
constexpr size_t THREADS = 4;
constexpr time_t PATIENCE_SECONDS = 2;
constexpr uint64_t REQUEST_BYTES_MAX = 2 * PORTAL_DOCUMENT_MAX_BYTES;
constexpr int HTTP_BAD_REQUEST = 400;
constexpr int HTTP_FORBIDDEN = 403;
constexpr int HTTP_UNAVAILABLE = 503;

httplib::Server::HandlerResponse Refuse(const httplib::Request& request, httplib::Response& response) {
    // A few packed bytes can stand for gigabytes, and would be unpacked before anything looks at them.
    if (request.has_header("Content-Encoding"))
        response.status = HTTP_BAD_REQUEST;
    else if (OsGetPeerUser(static_cast<uint16_t>(request.local_port),
                           static_cast<uint16_t>(request.remote_port)) != OS_PEER_OWN_USER)
        response.status = HTTP_FORBIDDEN;
    else
        return httplib::Server::HandlerResponse::Unhandled;
    return httplib::Server::HandlerResponse::Handled;
}

}  // namespace

// What the web threads use. Functions that they have posted keep it, and find `portal` null when that has
// gone.
struct CPortalServer::Web : std::enable_shared_from_this<Web> {
    Web(CPortalServer& owner, CNetLoop& netLoop, const PortalCertificate& certificate, uint32_t requestMs)
        : loop(netLoop),
          portal(&owner),
          limits{requestMs, REQUEST_BYTES_MAX},
          server(certificate.certificate.get(), certificate.key.get()) {
        VisitLimitsApply(*server.ssl_context(), limits);
        server.set_pre_routing_handler(Refuse);
        server.new_task_queue = [] { return new httplib::ThreadPool(THREADS); };
        server.set_payload_max_length(PORTAL_DOCUMENT_MAX_BYTES);
        server.set_tcp_nodelay(true);
        // The usual ones would let two servers share a port.
        server.set_socket_options([](socket_t socket) {
            const int isOn = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &isOn, sizeof(isOn));
        });
        server.set_keep_alive_max_count(1);
        server.set_keep_alive_timeout(PATIENCE_SECONDS);
        server.set_read_timeout(PATIENCE_SECONDS);
        server.set_write_timeout(PATIENCE_SECONDS);
        server.Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
            Handle(request, response);
        });
    }

    void Handle(const httplib::Request& request, httplib::Response& response) {
        const auto document = CPortalDocument::Parse(request.body, PORTAL_REQUEST);
        if (!document) {
            response.status = HTTP_BAD_REQUEST;
            return;
        }
        const auto reply = std::make_shared<std::optional<std::string>>();
        loop.Post([self = shared_from_this(), reply, document = *document, path = request.path,
                   address = request.remote_addr] {
            const std::scoped_lock lock(self->mutex);
            if (!self->portal) return;
            *reply = self->portal->m_rules.Answer(path, document, address).Write(PORTAL_REPLY);
            if (self->portal->lie) self->portal->lie(path, **reply);
            self->changed.notify_all();
        });

        std::unique_lock lock(mutex);
        changed.wait(lock, [&] { return *reply || !portal; });
        if (*reply)
            response.set_content(**reply, "application/xml");
        else
            response.status = HTTP_UNAVAILABLE;
    }

    void Stop() {
        {
            const std::scoped_lock lock(mutex);
            portal = nullptr;
        }
        changed.notify_all();
        if (!thread.joinable()) return;
        // Stopping it does nothing until it runs.
        while (!hasEnded && !server.is_running()) std::this_thread::yield();
        server.stop();
        thread.join();
    }

    CNetLoop& loop;
    std::mutex mutex;
    std::condition_variable changed;
    CPortalServer* portal;
    const VisitLimits limits;
    httplib::SSLServer server;
    std::atomic<bool> hasEnded = false;
    std::jthread thread;
};

CPortalServer::CPortalServer(CNetLoop& loop, CAuthServer& auth, uint32_t requestMs) : m_rules(loop, auth) {
    const PortalCertificate certificate = PortalMakeCertificate();
    m_authorityPem = certificate.authorityPem;
    m_web = std::make_shared<Web>(*this, loop, certificate, requestMs);
}

Result<std::unique_ptr<CPortalServer>> CPortalServer::Start(CNetLoop& loop, CAuthServer& auth,
                                                            uint16_t wantedPort, uint32_t requestMs) {
    std::unique_ptr<CPortalServer> portal(new CPortalServer(loop, auth, requestMs));
    Web& web = *portal->m_web;
    const int port = wantedPort && web.server.bind_to_port(HOST, wantedPort)
                         ? wantedPort
                         : web.server.bind_to_any_port(HOST);
    if (port <= 0) return Fail("The portal can't listen");
    portal->m_address = StrPrintf("https://%s:%d", HOST, port);
    web.thread = ExeThreadCreate("Portal", [&web](std::stop_token) {
        web.server.listen_after_bind();
        web.hasEnded = true;
    });
    return portal;
}

CPortalServer::~CPortalServer() { m_web->Stop(); }
