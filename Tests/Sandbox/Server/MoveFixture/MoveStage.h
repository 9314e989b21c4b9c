// A town on a game server, and clients that play in it over real sockets and a bad line, on a clock that the
// test steps.
//
//     CMoveStage stage(300, 50);
//     CMoveClient& player = stage.Join(TOWN_SQUARE);
//     player.Click(TOWN_FAR_BANK);
//     stage.Play(8000);
#pragma once

#include "Base/Rtl/Prop.h"
#include "Engine/Agent/AgentContext.h"
#include "Sandbox/Server/Move/MovePlayer.h"
#include "Sandbox/Server/Move/Townsfolk.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

constexpr uint32_t MOVE_FRAME_MS = 16;

// A client's agents, with just enough of a character to walk as the game's does.
class CMoveClient {
public:
    CMoveClient(CServerPort& port, const PathState& paths, const NetToken& ticket);

    AgentId agent = 0;
    AgentContext& GetAgents() const { return m_context.Get<AgentContext>(PROP_SLOT_AGENT); }
    const CAgent& Get(AgentId other) const { return *GetAgents().predicted.Find(other); }
    AgentPoint GetPoint() const { return Get(agent).GetPoint(); }

    // Holds the forward key with the camera at that angle, until it is released.
    void HoldKey(float radians);
    void ReleaseKey();
    void Click(const AgentPoint& goal);
    template <class Message>
    void Send(const Message& msg) {
        MsgConnSend(*m_conn, msg);
    }
    void Frame();

private:
    class CCharacter;

    void Aim(bool sends);
    void Walk(std::span<const AgentPoint> points);
    void StartLeg(bool isFirstLeg);

    PathState m_path;
    PeObject m_mesh;
    CAgentPathMap m_map{m_path, m_mesh};
    PropContext m_context{false};
    std::unique_ptr<CMsgConn> m_conn;

    std::deque<AgentPoint> m_legs;
    uint32_t m_cookie = 0;
    std::optional<Coord2f> m_wanted;  // while the key is held
    Coord2f m_sentGoal{};
    uint32_t m_sinceSentMs = 0, m_sinceAimedMs = 0;
};

class CMoveStage {
public:
    CMoveStage(uint32_t roundTripMs, uint32_t jitterMs, const PathScene& scene = PathMakeTown());
    ~CMoveStage();

    CMoveClient& Join(const AgentPoint& point);
    // Frame by frame, calling the function after each.
    void Play(
        uint32_t ms, const std::function<void()>& onFrame = [] {});
    CMovePlayer& GetOnServer(const CMoveClient& client);
    CBadLine& GetLine() { return m_game->GetLine(); }

    static TownsfolkPlan PlanTownsfolk();

    CNetLoop loop{NET_LOOP_STEPPED};
    PathState paths;
    // The world's clock wraps within the first seconds.
    CMoveWorld world{loop, paths.data, UINT32_MAX - 5000};

private:
    class CEntry;

    std::unique_ptr<CServerPort> m_port = *CServerPort::Open(loop);
    std::unique_ptr<CAccounts> m_accounts = *CAccounts::Open(":memory:");
    std::unique_ptr<CGameServer> m_game = std::make_unique<CGameServer>(*m_port, *m_accounts);
    AgentPoint m_entryPoint;
    std::list<CMoveClient> m_clients;
};
