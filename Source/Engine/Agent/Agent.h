// Agents: everything that has a place in the game's world. The client keeps the world twice. The
// server-driven one is what the messages said, and as late as they are. The predicted one runs on the local
// clock: the player's commands act on it at once, others are steered along the server's movements in it, and
// all questions read it.
//
//     AgentRegisterDef(VQ_AGENTDEF_ITEM, [](AgentId, uint32_t id) { return std::make_unique<Drop>(id); });
//     AgentMoveTo(player, corner, 1, AGENT_FACING_FORWARD, cookie);       // NOTIFY_MOVE_DONE brings it back
//     Draw(AgentGetPoint(agent), AgentGetDirection(agent));
//
// The state belongs to the current context. An id must name an agent unless a function says otherwise;
// commands for one that has been removed, but hasn't been told so yet, do nothing.
#pragma once

#include <functional>
#include <memory>

#include "Engine/Agent/World/AgentTimer.h"

class IAgentMap;
class IMsgConn;

// Gives every context that is made from now on its agents, and the game channel their messages. Once, at
// start-up.
void AgentContextRegister();

enum EAgentNotify : uint8_t {
    NOTIFY_CREATE,
    NOTIFY_DESTROY,         // the last one: then the agent and its object go
    NOTIFY_VALUE,           // from the server, as the cookie
    NOTIFY_TEAM_TOKEN,      // the new one is the cookie
    NOTIFY_MOVE_STOPPED,    // before its target
    NOTIFY_MOVE_DONE,       // at its target, or touching the source agent
    NOTIFY_ROTATE_STOPPED,  // these four hand their command's cookie back, once
    NOTIFY_ROTATE_DONE,
};

class IAgentObject;
struct AgentNotify {
    EAgentNotify code;
    AgentId targetAgent;
    AgentDef targetDef;
    AgentId sourceAgent = 0;
    AgentDef sourceDef = 0;
    IAgentObject* sourceObject = nullptr;
    uint32_t cookie = 0;
};

// What a module keeps for one of its agents. The agent owns it.
class IAgentObject {
public:
    virtual ~IAgentObject() = default;
    // Never in the middle of an operation, so it may give commands. What those raise comes with the next
    // round.
    virtual void OnAgentNotify(const AgentNotify& notify) = 0;
};

// Null for an agent that needs no object.
using AgentClassFactory = std::function<std::unique_ptr<IAgentObject>(AgentId agent, uint32_t defData)>;
void AgentRegisterDef(AgentDef def, AgentClassFactory factory);

// Before the first agent of a game.
void AgentSetWorldRect(const RectF& mapRect);
// The map and the connection stay the caller's, who takes them back with null. The connection gets the
// reports of lag.
void AgentSetMap(IAgentMap* map);
void AgentSetConnection(IMsgConn* conn);
// For a client whose paths differ from the server's.
void AgentDisableSyncWarning();

// Once a frame.
void AgentUpdate(uint32_t elapsedMs);
// Removes all agents. With `advance` they have been told so, and are gone, when this returns.
void AgentClear(bool advance);
// Throws the prediction away.
void AgentResync();

// The server-driven world's clock, and timers on it.
uint32_t AgentGetTime();
void AgentTimerSet(CAgentTimer& timer, uint32_t targetMs);

// AgentValidate and AgentGetDef take any id, also that of no agent.
bool AgentValidate(AgentId agent);
struct AgentDefObject {
    AgentDef def = 0;
    IAgentObject* object = nullptr;

    explicit operator bool() const { return def != 0; }
};
AgentDefObject AgentGetDef(AgentId agent);

AgentPoint AgentGetPoint(AgentId agent);
Coord2f AgentGetPosition(AgentId agent);
Coord2f AgentGetDirection(AgentId agent);
Coord2f AgentGetVelocity(AgentId agent);  // units a second
uint32_t AgentGetTeamToken(AgentId agent);

// AgentMoveTo and AgentSetFacing put the agent under the client's control: it goes its own way as long as the
// server follows.
void AgentMoveTo(AgentId agent, const AgentPoint& target, float moveSpeed, EAgentFacing facing,
                 uint32_t cookie);
void AgentSetFacing(AgentId agent, Coord2f direction, EAgentFacing facing);
void AgentTrackEnd(AgentId agent);
void AgentMoveStop(AgentId agent, uint32_t cookie);
// From −π to π, or infinite to turn for ever.
void AgentRotateTo(AgentId agent, float radians, float radiansPerSecond, uint32_t cookie);
void AgentRotateStop(AgentId agent, uint32_t cookie);
