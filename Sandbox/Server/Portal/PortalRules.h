// What the portal answers: its sessions, signing in, the second factor and game accounts. For the servers'
// thread.
#pragma once

#include "Net/Portal/PortalXml.h"
#include "Sandbox/Server/Auth/AuthServer.h"

class CPortalRules {
public:
    CPortalRules(CNetLoop& loop, CAuthServer& auth) : m_loop(loop), m_auth(auth) {}

    CPortalDocument Answer(std::string_view path, const CPortalDocument& request,
                           const std::string& clientAddress);

private:
    struct Session {
        uint64_t endMs = 0;
        std::string clientAddress = {};
        std::optional<NetGuid> account = {};
        std::optional<std::string> awaitedCode = {};
    };
    // Wrong passwords and codes, in a row.
    struct Mistakes {
        uint32_t count = 0;
        uint64_t lastMs = 0;
    };

    Result<CPortalDocument> Route(std::string_view path, const CPortalDocument& request,
                                  const std::string& clientAddress);
    Result<CPortalDocument> CreateSession(const std::string& clientAddress);
    Result<CPortalDocument> Login(Session& session, const CPortalDocument& request);
    Result<Account> CheckPassword(const CPortalDocument& request);
    Result<Account> CheckTicket(const CPortalDocument& request);
    Result<CPortalDocument> UpgradeLogin(Session& session, const CPortalDocument& request);
    Result<TArray<Account>> ListGameAccounts(Session& session);
    Failure CountMistake(const NetGuid& account, ENetError error);

    CNetLoop& m_loop;
    CAuthServer& m_auth;
    std::map<Sha256Hash, Session> m_sessions;
    std::map<NetGuid, Mistakes> m_mistakes;
};
