// One game's agents on the server, and the clients that see them. Every order is applied here as the very
// message that they get, at the same millisecond, so that their server-driven worlds repeat this one bit for
// bit. Everything happens on the loop's thread.
//
//     CMoveWorld world(loop, path.data);
//     const AgentId guard = world.Spawn(MoveDescribePerson(gate));
//     world.AddViewer(player);
//     world.WalkTo(guard, well, MOVE_STROLL);
#pragma once

#include <deque>
#include <unordered_map>

#include "Base/Rtl/BitArray.h"
#include "Engine/Agent/Path/AgentPathMap.h"
#include "Engine/Agent/World/AgentWorld.h"
#include "Net/Conn/NetLoop.h"
#include "Net/Msg/MsgConn.h"
#include "Sandbox/Rules/Speeds.h"

struct MoveGait {
    float speed = AGENT_MAX_MOVE_SPEED;  // a fraction of the agent's maximum
    EAgentFacing facing = AGENT_FACING_FORWARD;
};
constexpr MoveGait MOVE_RUN = {}, MOVE_STROLL = {MOVE_STROLL_SPEED / MOVE_RUN_SPEED};

struct MoveLeg {
    AgentPoint point;
    MoveGait gait;
};

// A solid character who stands there. All are of one team and pass through each other, so that nobody blocks
// a gate.
AgentMsgCreate MoveDescribePerson(const AgentPoint& point, uint32_t defData = 0);
// The team radius of players, and of those who have a place to stand: they walk round each other.
constexpr float MOVE_BODY_RADIUS = 12;

class CMoveWorld final : private IAgentObserver {
public:
    CMoveWorld(CNetLoop& loop, std::shared_ptr<const PathStaticData> paths, uint32_t startTimeMs = 0);

    // The viewer gets the clock and every agent as it is, in mid-stride too, and all that happens until he is
    // removed.
    void AddViewer(IMsgConn& viewer);
    void RemoveViewer(IMsgConn& viewer);

    // Returns an id for an agent that has to be spoken of before it is spawned.
    AgentId ReserveAgent();
    // The description's time is filled in, and its id unless that is a reserved one.
    AgentId Spawn(AgentMsgCreate description);
    void Despawn(AgentId agent);
    bool Contains(AgentId agent) const { return m_world.Find(agent); }
    // Returns the agent as it is now.
    const CAgent& Get(AgentId agent);
    PathState& GetPaths() { return m_path; }
    const PeObject& GetMesh() const { return m_mesh; }
    IAgentMap& GetMap() { return m_map; }

    // Each replaces the walk before. A walk ends early where its agent is blocked.
    void WalkLegs(AgentId agent, std::span<const MoveLeg> legs);
    // Walks the whole way, or with `targetAgent` until it touches that one.
    void WalkTo(AgentId agent, const AgentPoint& goal, MoveGait gait, AgentId targetAgent = 0);
    // Stops the agent for death or a knock-down: the clients' prediction too, a round trip late.
    void Stop(AgentId agent);
    void Teleport(AgentId agent, const AgentPoint& point);
    void TurnTowards(AgentId agent, Coord2f point);
    bool IsWalking(AgentId agent) { return Get(agent).IsMoving(); }
    // Whether its last walk ended before its goal.
    bool WasBlocked(AgentId agent);

    // Gives any other order.
    template <class Message>
    void Order(const Message& msg) {
        const CStep step(*this);
        Tell(msg);
        AgentApply(*m_world.Find(msg.agent), msg);
    }

    // Tells the viewers the time, for a message that acts at their clock.
    void Sync();
    // For rules that act by themselves. Their timers run at this world's time, and never within a call of it.
    uint32_t GetTime();
    void Schedule(CAgentTimer& timer, uint32_t delayMs);

private:
    struct Walk {
        std::deque<MoveLeg> legs;                  // the first is being walked
        AgentPoint goal = AGENT_INVALID_POSITION;  // of a walk that may be longer than one route
        AgentId targetAgent = 0;
        bool wasBlocked = false;
    };
    struct Viewer {
        IMsgConn* conn;
        CBitArray metWalking;  // agents that he may see a little elsewhere, until they have stood once
    };
    // Around whatever comes from outside: brings the world to the present before, and sets its alarm
    // afterwards.
    class CStep {
    public:
        explicit CStep(CMoveWorld& world);
        ~CStep();

    private:
        CMoveWorld& m_world;
    };

    void OnMovementChange(CAgent& agent) override;
    void OnMoveDone(CAgent& agent, const CAgent* touched) override;

    template <class Message>
    void Tell(const Message& msg) {
        TellTime();
        Broadcast(MSG_DEF<Message>, TMsgEncoded(msg));
    }
    void Broadcast(const MsgDef& def, std::span<const std::byte> bytes);
    void TellTime();
    void CatchUp();
    void OnAlarm();
    uint32_t GetMsToNextEvent() const;
    void GoOnFromHalts();
    void FindLegs(AgentId agent, MoveGait gait);
    void StartLeg(AgentId agent);
    void OnTick();
    void CheckPositions();

    CNetLoop& m_loop;
    PathState m_path;
    PeObject m_mesh;
    CAgentPathMap m_map{m_path, m_mesh};
    CAgentWorld m_world{*this};
    const uint32_t m_loopToWorldMs;
    uint32_t m_toldTimeMs;
    bool m_hasAdvancedUntold = false;
    uint32_t m_stepDepth = 0;

    TArray<Viewer> m_viewers;
    std::unordered_map<AgentId, Walk> m_walks;
    std::deque<AgentId> m_halted;
    CBitArray m_reserved;
    AgentId m_lastAgent = 0;

    CAgentTimerQueue m_ruleTimers;
    CAgentTimer m_tick{[this] { OnTick(); }};
    uint32_t m_ticks = 0;
    CNetTimer m_alarm{m_loop};
};
