// The sandbox's web portal: HTTPS on loopback (cpp-httplib), with a certificate of its own authority. It is
// made and destroyed on the servers' thread, where its own threads have each request answered.
//
//     const auto portal = TRY(CPortalServer::Start(loop, auth));
//     ... clients trust portal->GetAuthorityPem() and go to portal->GetAddress()
#pragma once

#include "Sandbox/Server/Portal/PortalRules.h"

class CPortalServer {
public:
    // It takes another port where somebody has the wanted one. A client has `requestMs` to get its whole
    // request across.
    static Result<std::unique_ptr<CPortalServer>> Start(CNetLoop& loop, CAuthServer& auth,
                                                        uint16_t wantedPort = 0, uint32_t requestMs = 10'000);
    ~CPortalServer();

    const std::string& GetAddress() const { return m_address; }
    const std::string& GetAuthorityPem() const { return m_authorityPem; }

    // Gets each reply, and may change it.
    std::function<void(std::string_view path, std::string& xml)> lie;

private:
    struct Web;

    CPortalServer(CNetLoop& loop, CAuthServer& auth, uint32_t requestMs);

    CPortalRules m_rules;
    std::string m_address;
    std::string m_authorityPem;
    std::shared_ptr<Web> m_web;
};
