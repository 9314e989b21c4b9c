// The sandbox's game server: a frame that admits players by ticket and hands their messages to modules of
// rules. All games run in it, on the servers' thread.
//
//     class CWalking : public IGameRules {
//     public:
//         explicit CWalking(CGameServer& game) {
//             game.GetChannel().Register(MsgHandlers<&CWalking::OnMove>(), *this);
//         }
//         void OnEnter(CGamePlayer& player) override { MsgConnSend(player, AgentMsgTimeSet{...}); }
//         void OnMove(CGamePlayer& player, const CharMsgMove& move) { player.GetState<Walker>().Go(move); }
//     };
//     CWalking& walking = game.AddRules<CWalking>();
//
// A player gets a seat first: by asking the authentication server, or from rules that transfer him. Each time
// he connects he fetches a ticket for that seat from the authentication server, and it admits him once.
#pragma once

#include "Net/Auth/GameAdmission.h"
#include "Sandbox/Server/Game/States.h"
#include "Sandbox/Server/Port/MsgServer.h"
#include "Sandbox/Server/Store/Accounts.h"

struct GameSeat {
    uint32_t id = 0;
    NetGuid account = {};
    // The character is the account's, or none in character creation. The territory is a real one.
    NetGameRequest game = {};
};

// A player's states go after OnLeave.
class CGamePlayer : public CServerPeer, public CStates {
public:
    const GameSeat& GetSeat() const { return *m_seat; }
    // What the client came with.
    uint32_t GetGuildValue() const { return m_guildValue; }
    // Whether his client has said goodbye, and not only gone silent.
    bool HasTakenLeave() const { return m_hasTakenLeave; }

    // Ends the connection, with a reason for the client to show. OnLeave follows soon.
    void Dismiss(ENetError reason);

private:
    friend class CGameServer;

    std::optional<GameSeat> m_seat;  // while he is in the game
    uint32_t m_guildValue = 0;
    bool m_mayReturn = true, m_hasTakenLeave = false;
};

// Modules are asked and told in the order in which they were added, and of a leaving in the opposite one.
class IGameRules {
public:
    virtual ~IGameRules() = default;

    // Refuses a request, or changes where it leads.
    virtual ENetError OnRequest(GameSeat&) { return NET_SUCCESS; }
    virtual void OnCountDistricts(uint32_t /*gameType*/, NetDistrictCounts&) {}
    virtual void OnEnter(CGamePlayer&) {}
    // A player whose connection was lost may come back to his seat for ten minutes.
    virtual void OnLeave(CGamePlayer&, bool /*mayReturn*/) {}
    // Everybody has left, and all modules are still there.
    virtual void OnShutdown() {}
};

class CGameServer {
public:
    CGameServer(CServerPort& port, CAccounts& accounts);
    // Everybody leaves first.
    ~CGameServer();

    // Makes a module from this server and the arguments. The last one added is destroyed first.
    template <class Rules, class... Arguments>
    Rules& AddRules(Arguments&&... arguments) {
        auto rules = std::make_unique<Rules>(*this, std::forward<Arguments>(arguments)...);
        Rules& added = *rules;
        m_rules.Add(std::move(rules));
        return added;
    }
    // Null when there is no such module.
    template <class Rules>
    Rules* FindRules() const {
        for (const auto& rules : m_rules)
            if (auto* found = dynamic_cast<Rules*>(rules.get())) return found;
        return nullptr;
    }

    // Handlers get players who are in the game only. A message without a handler ends the connection.
    TMsgChannel<CGamePlayer>& GetChannel() { return m_server.channel; }
    CBadLine& GetLine() { return m_server.line; }
    CNetLoop& GetLoop() const { return m_port.GetLoop(); }
    CAccounts& GetAccounts() const { return m_accounts; }
    NetAddress GetAddress() const { return m_port.GetAddress(); }
    // Whoever is in the game, in the order in which they came.
    std::span<CGamePlayer* const> GetPlayers() const { return m_players; }

    // Checks the request, asks the rules, and keeps a seat, in place of any other empty one of the account. A
    // failure's code is an ENetError.
    Result<GameSeat> Reserve(const NetGuid& account, const NetGameRequest& request);
    // The authentication server calls these.
    Result<NetToken> IssueTicket(const NetGuid& account, uint32_t seat);
    void CountDistricts(uint32_t gameType, NetDistrictCounts& counts);

private:
    struct Reservation {
        GameSeat seat;
        uint64_t endMs = 0;  // of an empty seat
        std::optional<Sha256Hash> ticket = {};
        uint64_t ticketEndMs = 0;
    };

    void OnEnter(CGamePlayer& player, const GameMsgEnter& enter);
    void OnLeave(CGamePlayer& player, const GameMsgLeave&);
    void Remove(CGamePlayer& player);
    CGamePlayer* FindPlayer(const NetGuid& account) const;
    bool IsTaken(const GameSeat& seat) const;

    CServerPort& m_port;
    CAccounts& m_accounts;
    TMsgChannel<CGamePlayer> m_door;  // for who has yet to be admitted
    TMsgServer<CGamePlayer> m_server;
    TArray<CGamePlayer*> m_players;
    TArray<Reservation> m_reservations;
    uint32_t m_lastSeat;
    TArray<std::unique_ptr<IGameRules>> m_rules;
};
