#include "Engine/Agent/Agent.h"

#include <algorithm>

#include "Engine/Agent/AgentContext.h"

namespace {

CAgent& GetPredicted(AgentId id) {
    CAgent* agent = AgentContextGet().predicted.Find(id);
    ASSERT(agent);
    return *agent;
}

}  // namespace

void AgentRegisterDef(AgentDef def, AgentClassFactory factory) {
    ASSERT(def && def < AGENT_MAX_DEF_COUNT);
    AgentContextGet().factories[def] = std::move(factory);
}

void AgentSetWorldRect(const RectF& mapRect) {
    AgentContextGet().sync.SetMapRect(mapRect);
    AgentContextGet().predicted.SetMapRect(mapRect);
}

void AgentSetMap(IAgentMap* map) {
    AgentContextGet().sync.SetMap(map);
    AgentContextGet().predicted.SetMap(map);
}

void AgentSetConnection(IMsgConn* conn) { AgentContextGet().conn = conn; }
void AgentDisableSyncWarning() { AgentContextGet().syncWarningOff = true; }

void AgentUpdate(uint32_t elapsedMs) {
    ASSERT(static_cast<int32_t>(elapsedMs) >= 0);
    AgentContext& context = AgentContextGet();
    const uint32_t convertedMs = context.rate.Convert(elapsedMs, context.conn);
    context.track.Step();
    context.predicted.Advance(convertedMs);
}

void AgentClear(bool advance) {
    AgentContext& context = AgentContextGet();
    if (advance) AgentUpdate(0);
    for (AgentId agent = context.sync.GetIdEnd(); agent--;)
        if (AgentValidate(agent)) context.Remove(agent);
    if (advance) AgentUpdate(0);
}

void AgentResync() { AgentContextGet().track.Resync(); }

uint32_t AgentGetTime() { return AgentContextGet().sync.GetTime(); }
void AgentTimerSet(CAgentTimer& timer, uint32_t targetMs) {
    AgentContextGet().sync.Schedule(timer, targetMs);
}

bool AgentValidate(AgentId id) {
    const CAgent* agent = AgentContextGet().predicted.Find(id);
    return agent && agent->IsInWorld();
}

AgentDefObject AgentGetDef(AgentId id) {
    AgentContext& context = AgentContextGet();
    const CAgent* agent = context.sync.Find(id);
    if (!agent) return {};
    return {agent->GetDef(), context.notifier.GetClient(id).object.get()};
}

AgentPoint AgentGetPoint(AgentId agent) { return GetPredicted(agent).GetPoint(); }
Coord2f AgentGetPosition(AgentId agent) { return AgentGetPoint(agent).Xy(); }
Coord2f AgentGetDirection(AgentId agent) { return GetPredicted(agent).GetDirection(); }
Coord2f AgentGetVelocity(AgentId agent) { return GetPredicted(agent).GetVelocity(); }
uint32_t AgentGetTeamToken(AgentId agent) { return GetPredicted(agent).GetTeamToken(); }

void AgentMoveTo(AgentId id, const AgentPoint& target, float moveSpeed, EAgentFacing facing,
                 uint32_t cookie) {
    AgentContext& context = AgentContextGet();
    ASSERT(context.predicted.Contains(target));
    ASSERT(moveSpeed >= AGENT_MIN_MOVE_SPEED && moveSpeed <= AGENT_MAX_MOVE_SPEED);
    ASSERT(!(facing & ~AGENT_FACING_MASK));
    CAgent& agent = GetPredicted(id);
    if (!agent.IsInWorld()) return;
    context.track.SetControlled(id);
    context.notifier.GetClient(id).moveCookie = cookie;
    agent.SetMoveParams(moveSpeed, facing);
    agent.MoveTo(target);
}

void AgentSetFacing(AgentId id, Coord2f direction, EAgentFacing facing) {
    ASSERT(!(facing & ~AGENT_FACING_MASK));
    GetPredicted(id).SetFacing(direction, facing);
    AgentContextGet().track.SetControlled(id);
}

void AgentTrackEnd(AgentId id) { AgentContextGet().track.EndControl(GetPredicted(id).GetId()); }

void AgentMoveStop(AgentId id, uint32_t cookie) {
    CAgent& agent = GetPredicted(id);
    AgentContextGet().notifier.GetClient(id).moveCookie = cookie;
    agent.MoveStop();
}

void AgentRotateTo(AgentId id, float radians, float radiansPerSecond, uint32_t cookie) {
    ASSERT(std::isinf(radians) || std::abs(radians) <= MATH_PI);
    ASSERT(radiansPerSecond > 0);
    CAgent& agent = GetPredicted(id);
    if (!agent.IsInWorld()) return;
    AgentContextGet().notifier.GetClient(id).rotateCookie = cookie;
    agent.RotateTo(radians, std::clamp(radiansPerSecond, AGENT_MIN_ROTATION_RATE, AGENT_MAX_ROTATION_RATE));
}

void AgentRotateStop(AgentId id, uint32_t cookie) {
    CAgent& agent = GetPredicted(id);
    AgentContextGet().notifier.GetClient(id).rotateCookie = cookie;
    agent.RotateStop();
}
