// Requests to the web portal, over HTTPS with libcurl. The portal's certificate is always verified. Used on
// its loop's thread, with one request at a time.
//
//     portal.Post(PORTAL_GAME_ACCOUNTS, request, [this](const CPortalDocument& reply) {
//         if (const ENetError error = reply.GetError()) ...
//     });
#pragma once

#include "Net/Conn/NetLoop.h"
#include "Net/Portal/PortalXml.h"

class CPortalClient {
public:
    // `address` is "https://host:port". `authority` is a PEM file, or empty for the system's authorities.
    CPortalClient(CNetLoop& loop, std::string address, std::string authority);
    ~CPortalClient() { Cancel(); }

    // Cancels the previous request. Failures also call onReply, with a reply that has an error.
    void Post(const char* path, const CPortalDocument& request,
              std::function<void(const CPortalDocument&)> onReply);
    // After this, onReply isn't called any more.
    void Cancel();

private:
    class Transfer;

    CNetLoop& m_loop;
    const std::string m_address;
    const std::string m_authority;
    std::shared_ptr<Transfer> m_transfer;
};
