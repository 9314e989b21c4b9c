#include "Sandbox/Server/Auth/AuthServer.h"

#include "Net/Auth/Announcements.h"
#include "Sandbox/Server/Auth/AuthAreas.h"

namespace {

constexpr uint64_t NEW_SESSION_MS = 60'000;
constexpr uint64_t LOST_SESSION_MS = 3'600'000;

}  // namespace

Result<std::unique_ptr<CAuthServer>> CAuthServer::Start(CServerPort& port, CGameServer& game) {
    std::unique_ptr<CAuthServer> server(new CAuthServer(port, game));
    AuthServeAccounts(*server);
    AuthServeCharacters(*server);
    AuthServeShop(*server);
    TRY(AuthServeFriends(*server));
    return server;
}

CAuthServer::CAuthServer(CServerPort& port, CGameServer& game)
    : m_loop(port.GetLoop()),
      m_game(game),
      m_server(port, MSG_CHANNEL_AUTH),
      m_saltKey(port.GetPrivateKey()) {
    m_server.onOpen = [this](CAuthPeer& peer) {
        MsgConnSend(peer, NetServerTerritory{territory});
        MsgConnSend(peer, m_announcements);
    };
    m_server.onClose = [this](CAuthPeer& peer) { LeaveSession(peer, true); };
    m_server.channel.On([this](CAuthPeer& peer, const AuthMsgLogout&) { LeaveSession(peer, false); });
    m_server.channel.On([](CAuthPeer& peer, const AuthMsgSetLanguage& set) { peer.language = set.language; });
    m_server.channel.On([this](CAuthPeer& peer, const AuthMsgRelayText& relay) {
        if (peer.IsLoggedIn()) onRelayedText(peer, relay.text);
    });
    Serve(GetChallenge, AUTH_FOR_ANYBODY);
    Serve(Prove, AUTH_FOR_ANYBODY);
    Serve(Enter, AUTH_FOR_ANYBODY);
}

CAuthPeer* CAuthServer::FindPeer(const NetGuid& account) {
    for (CAuthPeer& peer : m_server.GetPeers())
        if (peer.IsLoggedIn() && peer.account == account) return &peer;
    return nullptr;
}

Result<void> CAuthServer::SetAnnouncements(std::span<const std::byte> file) {
    ByteArray packed;
    m_announcements = TRY(AuthPackAnnouncements(file, packed));
    m_packedAnnouncements = std::move(packed);
    for (CAuthPeer& peer : m_server.GetPeers()) MsgConnSend(peer, m_announcements);
    return {};
}

Result<void> CAuthServer::SendCharacters(const NetGuid& account) {
    AuthMsgCharacters list;
    for (const Character& character : TRY(GetAccounts().ListCharacters(account)))
        list.all.Add(character.info);
    MsgConnSend(FindPeer(account), list);
    return {};
}

Result<void> CAuthServer::SendRightsAndItems(const NetGuid& account) {
    MsgConnSend(FindPeer(account), TRY(GetAccounts().Get(account)).rights);
    MsgConnSend(FindPeer(account), TRY(GetAccounts().GetItems(account)));
    return {};
}

Result<void> CAuthServer::GetChallenge(CAuthServer& server, CAuthPeer& peer,
                                       const AuthMsgGetChallenge& request, AuthMsgChallenge& challenge) {
    if (const auto account = server.GetAccounts().FindByName(request.name)) {
        challenge.salt = account->verifier.salt;
        challenge.iterations = account->verifier.iterations;
    } else {
        // Always the same, so that the answer doesn't tell whether there is such an account.
        const Sha256Hash salt = CptHmac(server.m_saltKey, CptBytes(StrLower(StrToUtf8(request.name))));
        std::copy_n(salt.begin(), challenge.salt.size(), challenge.salt.begin());
    }
    CptRandom(challenge.nonce);
    peer.challenge = AuthGetExchange(request, challenge);
    return {};
}

std::optional<Sha256Hash> CAuthServer::CheckProof(CAuthPeer& peer, const Account& account,
                                                  const Sha256Hash& proof) {
    const std::optional<ScramExchange> challenge = std::exchange(peer.challenge, std::nullopt);
    return challenge ? ScramVerify(account.verifier, *challenge, proof) : std::nullopt;
}

Result<void> CAuthServer::Prove(CAuthServer& server, CAuthPeer& peer, const AuthMsgProve& request,
                                AuthMsgSession& session) {
    if (!peer.challenge) return NetRefuse(NET_ERR_BAD_REQUEST);
    const auto account = server.GetAccounts().FindByName(StrFromUtf8(peer.challenge->name));
    if (NetGetError(account) == NET_ERR_INTERNAL) return account.GetFailure();
    const auto signature = CheckProof(peer, account ? *account : Account(), request.proof.bytes);
    if (!account || !signature) return NetRefuse(NET_ERR_BAD_LOGIN);
    if (account->secondFactor != NET_SECOND_FACTOR_NONE) return NetRefuse(NET_ERR_PORTAL_REQUIRED);

    session.signature = {*signature};
    session.token = server.CreateSession(account->id, false);
    return {};
}

NetToken CAuthServer::CreateSession(const NetGuid& account, bool isByPortal) {
    std::erase_if(m_sessions, [&](const auto& other) {
        return other.second.account == account && !other.second.wasEntered;
    });
    const NetToken token = {CptRandom<sizeof(NetToken)>()};
    m_sessions[CptSha256(token.bytes)] = {.id = CptRandom<sizeof(NetGuid)>(),
                                          .account = account,
                                          .isByPortal = isByPortal,
                                          .wasEntered = false,
                                          .endMs = m_loop.GetMs() + NEW_SESSION_MS};
    return token;
}

Result<void> CAuthServer::Enter(CAuthServer& server, CAuthPeer& peer, const AuthMsgEnter& request,
                                NetLoginResult& login) {
    const Sha256Hash key = CptSha256(request.token.bytes);
    const auto found = server.m_sessions.find(key);
    if (found == server.m_sessions.end() || found->second.endMs <= server.m_loop.GetMs())
        return NetRefuse(NET_ERR_LOGIN_REQUIRED);
    const Session session = found->second;

    CAccounts& accounts = server.GetAccounts();
    Account account = TRY(accounts.Get(session.account));
    login.accountName = account.name;
    login.territory = account.territory;
    if (account.suspensionReason) {
        login.suspensionMinutes = account.suspensionMinutes;
        login.suspensionReason = account.suspensionReason;
        return NetRefuse(NET_ERR_ACCOUNT_SUSPENDED);
    }
    if (const auto named = accounts.FindOwnCharacter(account.id, request.character);
        named && !named->info.playCode) {
        account.lastCharacter = named->info.id;
        TRY(accounts.Save(account));
    }

    login.accountId = account.id;
    login.sessionId = session.id;
    login.characterId = account.lastCharacter;
    login.accountType = account.type;
    login.paidRenamesUsed = account.paidRenamesUsed;
    login.acceptedLicence = account.acceptedLicence;
    login.isByPortal = session.isByPortal;

    server.TakeSession(peer, key);
    MsgConnSend(peer, NetMailStatus{account.mail});
    MsgConnSend(peer, AuthMsgAccountData{account.data});
    TRY(server.SendRightsAndItems(account.id));
    TRY(server.SendCharacters(account.id));
    return AuthSendFriends(server, peer);
}

// An account has one session, and a session one connection.
void CAuthServer::TakeSession(CAuthPeer& peer, const Sha256Hash& key) {
    const NetGuid account = m_sessions.at(key).account;
    LeaveSession(peer, peer.session == key);
    if (CAuthPeer* before = FindPeer(account)) {
        const bool isSameClient = before->session == key;
        LeaveSession(*before, isSameClient);
        if (isSameClient)
            before->Close("the client has a new connection");
        else
            MsgConnSend(*before, AuthMsgSessionEnded{});
    }
    std::erase_if(m_sessions,
                  [&](const auto& other) { return other.second.account == account && other.first != key; });

    Session& session = m_sessions.at(key);
    session.wasEntered = true;
    session.endMs = UINT64_MAX;
    peer.session = key;
    peer.account = account;
}

void CAuthServer::LeaveSession(CAuthPeer& peer, bool mayReturn) {
    if (!peer.IsLoggedIn()) return;
    AuthSetStatus(*this, peer, NET_FRIEND_OFFLINE);
    if (mayReturn)
        m_sessions.at(*peer.session).endMs = m_loop.GetMs() + LOST_SESSION_MS;
    else
        m_sessions.erase(*peer.session);
    peer.session.reset();
    peer.account = {};
}
