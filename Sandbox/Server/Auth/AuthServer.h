// The sandbox's authentication server: sessions, and the requests of those who have one. It belongs to the
// servers' thread. Each area of requests has a file of its own, which serves them so:
//
//     Result<void> ResendMail(CAuthServer&, CAuthPeer&, const AuthMsgResendMail&, NetResendMailResult&);
//     server.Serve(ResendMail);                        // a failure's code becomes the answer's result
#pragma once

#include "Net/Auth/AuthRequests.h"
#include "Sandbox/Server/Auth/AuthShop.h"
#include "Sandbox/Server/Game/GameServer.h"

class CAuthPeer : public CServerPeer {
public:
    bool IsLoggedIn() const { return session.has_value(); }

    std::optional<Sha256Hash> session;  // the hash of its token
    NetGuid account = {};               // while he is logged in
    ENetFriendStatus status = NET_FRIEND_OFFLINE;
    uint8_t language = 0;
    std::optional<ScramExchange> challenge;  // the last, until it is answered
    std::function<void()> afterAnswer;       // a handler may leave something here
};

enum EAuthAccess { AUTH_FOR_ANYBODY, AUTH_FOR_ACCOUNTS };

class CAuthServer {
public:
    // No player enters the game after this server has gone.
    static Result<std::unique_ptr<CAuthServer>> Start(CServerPort& port, CGameServer& game);

    CAccounts& GetAccounts() const { return m_game.GetAccounts(); }
    CGameServer& GetGame() const { return m_game; }
    TMsgServer<CAuthPeer>& GetServer() { return m_server; }
    CBadLine& GetLine() { return m_server.line; }
    // Null unless the account is logged in.
    CAuthPeer* FindPeer(const NetGuid& account);

    // What new accounts get, and clients are told when they connect.
    ENetTerritory territory = TERRITORY_AMERICA;
    AuthShop shop;
    // The sandbox sends no mail, but hands it here.
    std::function<void(std::u16string_view to, std::string_view text)> sendMail = [](auto, auto) {};
    // What a game server had the client pass on, such as a whisper.
    std::function<void(CAuthPeer& peer, std::u16string_view text)> onRelayedText = [](auto&, auto) {};

    // Sets the message of the day and the chat filter's words. Those who are connected get them at once.
    Result<void> SetAnnouncements(std::span<const std::byte> file);
    // Tell the account's client, if it is there, of what has changed in the store.
    Result<void> SendCharacters(const NetGuid& account);
    Result<void> SendRightsAndItems(const NetGuid& account);

    // Begins a session once the password has been checked. The token has to be shown within a minute.
    NetToken CreateSession(const NetGuid& account, bool isByPortal);
    // Takes the peer's challenge, and returns the server's signature when the proof is the account's.
    static std::optional<Sha256Hash> CheckProof(CAuthPeer& peer, const Account& account,
                                                const Sha256Hash& proof);

    template <class Request>
    using Handler = Result<void> (*)(CAuthServer&, CAuthPeer&, const Request&, typename Request::Answer&);
    template <class Request>
    void Serve(Handler<Request> handler, EAuthAccess access = AUTH_FOR_ACCOUNTS) {
        m_server.channel.On([this, handler, access](CAuthPeer& peer, const Request& request) {
            typename Request::Answer answer = {.transaction = request.transaction};
            const bool isAllowed = access == AUTH_FOR_ANYBODY || peer.IsLoggedIn();
            answer.result =
                isAllowed ? NetGetError(handler(*this, peer, request, answer)) : NET_ERR_LOGIN_REQUIRED;
            MsgConnSend(peer, answer);
            if (peer.afterAnswer) std::exchange(peer.afterAnswer, nullptr)();
        });
    }

private:
    struct Session {
        NetGuid id;
        NetGuid account;
        bool isByPortal;
        bool wasEntered;
        uint64_t endMs;  // while no peer has it
    };

    CAuthServer(CServerPort& port, CGameServer& game);

    static Result<void> GetChallenge(CAuthServer&, CAuthPeer&, const AuthMsgGetChallenge&, AuthMsgChallenge&);
    static Result<void> Prove(CAuthServer&, CAuthPeer&, const AuthMsgProve&, AuthMsgSession&);
    static Result<void> Enter(CAuthServer&, CAuthPeer&, const AuthMsgEnter&, NetLoginResult&);
    void TakeSession(CAuthPeer& peer, const Sha256Hash& key);
    void LeaveSession(CAuthPeer& peer, bool mayReturn);

    CNetLoop& m_loop;
    CGameServer& m_game;
    TMsgServer<CAuthPeer> m_server;
    const DhNumber m_saltKey;
    std::map<Sha256Hash, Session> m_sessions;
    ByteArray m_packedAnnouncements;
    AuthMsgAnnouncements m_announcements;
};
