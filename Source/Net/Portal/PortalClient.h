// Requests to the web portal, over HTTPS with libcurl. The portal's certificate is always verified. It
// belongs to its loop's thread, and has one request under way at a time.
//
//     portal.Post(PORTAL_GAME_ACCOUNTS, request, [this](const CPortalDocument& reply) {
//         if (const ENetError error = reply.GetError()) ...
//     });
#pragma once

#include "Net/Conn/NetLoop.h"
#include "Net/Portal/PortalXml.h"

class CPortalClient {
public:
    // The address is "https://host:port". The authority is a PEM file, or empty for the system's.
    CPortalClient(CNetLoop& loop, std::string address, std::string authority);
    ~CPortalClient() { Cancel(); }

    // In place of the request before. What goes wrong on the way comes as a reply with an error.
    void Post(const char* path, const CPortalDocument& request,
              std::function<void(const CPortalDocument&)> onReply);
    // No reply comes after this.
    void Cancel();

private:
    class Transfer;

    CNetLoop& m_loop;
    const std::string m_address;
    const std::string m_authority;
    std::shared_ptr<Transfer> m_transfer;
};
