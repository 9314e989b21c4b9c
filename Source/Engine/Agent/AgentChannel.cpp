// What the server's messages do to the two worlds. One that breaks a rule is logged and changes neither.

#include "Base/Rtl/Log.h"
#include "Engine/Agent/AgentContext.h"
#include "Net/Msg/MsgChannel.h"

namespace {

// Beyond these the predicted clock jumps, instead of gliding.
constexpr int32_t JUMP_BEHIND_MS = 1000, JUMP_AHEAD_MS = 10'000;

// Which copies of its agent a message reaches.
enum EReach {
    REACH_SYNC,     // the track brings it to the predicted one
    REACH_HEADING,  // both, unless the player turns the agent himself
    REACH_BOTH,
};

template <class Message>
void Refuse(const Message& msg, const char* reason) {
    LogPrintfThrottled(LOG_ERROR, "%s for agent %u is dropped: %s", TMsgIdOf<Message>::ID.name, msg.agent,
                       reason);
}

// Whether the message can be carried out.
template <class Message>
bool Check(const Message& msg) {
    bool isInside = true;
    if constexpr (requires { msg.target; }) isInside = AgentContextGet().sync.Contains(msg.target);
    if constexpr (requires { msg.point; }) isInside = AgentContextGet().sync.Contains(msg.point);
    const bool exists = AgentValidate(msg.agent);
    if (!exists || !isInside)
        Refuse(msg, exists ? "the point is outside the world" : "there is no such agent");
    return exists && isInside;
}

template <class Message, EReach REACH>
void OnOrder(const Message& msg) {
    if (!Check(msg)) return;
    AgentContext& context = AgentContextGet();
    if constexpr (std::same_as<Message, AgentMsgPlace>) context.track.EndControl(msg.agent);
    AgentApply(*context.sync.Find(msg.agent), msg);
    CAgent& predicted = *context.predicted.Find(msg.agent);
    if (REACH == REACH_BOTH || (REACH == REACH_HEADING && !context.track.OwnsHeading(msg.agent)))
        AgentApply(predicted, msg);
    if constexpr (std::same_as<Message, AgentMsgTeamToken>)
        context.notifier.Post(NOTIFY_TEAM_TOKEN, predicted, msg.teamToken);
    context.notifier.Dispatch();
}

void OnTimeAdvance(const AgentMsgTimeAdvance& msg) {
    AgentContext& context = AgentContextGet();
    context.sync.Advance(msg.elapsedMs);
    const int32_t driftMs = AgentTimeDiff(context.sync.GetTime(), context.predicted.GetTime());
    const bool glides = driftMs >= -JUMP_AHEAD_MS && driftMs <= JUMP_BEHIND_MS;
    context.rate.OnServerTime(glides ? driftMs : 0);
    // A clock can't go back: one that is far ahead goes half round, and the next message brings it the rest.
    if (!glides) context.predicted.Advance(driftMs > 0 ? static_cast<uint32_t>(driftMs) : INT32_MAX);
    context.notifier.Dispatch();
}

void OnTimeSet(const AgentMsgTimeSet& msg) {
    AgentContext& context = AgentContextGet();
    context.notifier.Dispatch();
    context.rate.OnServerTime(0);
    context.track.ShiftTo(msg.timeMs);
    context.predicted.SetTime(msg.timeMs);
    context.sync.SetTime(msg.timeMs);
}

void OnCreate(const AgentMsgCreate& msg) {
    AgentContext& context = AgentContextGet();
    // The id may be that of an agent who only waits to be told of his end.
    context.notifier.Dispatch();
    const CAgentWorld& world = context.sync;
    if (world.Find(msg.agent)) return Refuse(msg, "the agent exists");
    if (!context.factories[msg.def]) return Refuse(msg, "its definition is unknown");
    const bool walksOut =
        msg.timeStopMovement && !(world.Contains(msg.targetPoint) && world.Contains(msg.segmentPoint));
    if (!world.Contains(msg.point) || walksOut) return Refuse(msg, "a point is outside the world");
    context.Create(msg);
    context.notifier.Dispatch();
}

void OnRemove(const AgentMsgRemove& msg) {
    if (!Check(msg)) return;
    AgentContextGet().Remove(msg.agent);
    AgentContextGet().notifier.Dispatch();
}

void OnValue(const AgentMsgValue& msg) {
    if (!msg.agent) return AgentClear(false);
    AgentContext& context = AgentContextGet();
    const CAgent* agent = context.sync.Find(msg.agent);
    if (!agent) return;
    context.notifier.Post(NOTIFY_VALUE, *agent, msg.value, agent);
    context.notifier.Dispatch();
}

void OnPositionCheck(const AgentMsgPositionCheck& msg) {
    const AgentContext& context = AgentContextGet();
    if (Check(msg) && !context.syncWarningOff && context.sync.Find(msg.agent)->GetPositionHash() != msg.hash)
        LogPrintfThrottled(LOG_ERROR, "Agent %u position out of sync with server", msg.agent);
}

// clang-format off
constexpr auto HANDLERS = MsgHandlers<
    OnTimeAdvance, OnTimeSet, OnCreate, OnRemove, OnValue, OnPositionCheck,
    OnOrder<AgentMsgDefData, REACH_BOTH>,
    OnOrder<AgentMsgFacing, REACH_HEADING>,
    OnOrder<AgentMsgFlags, REACH_BOTH>,
    OnOrder<AgentMsgMaxSpeed, REACH_BOTH>,
    OnOrder<AgentMsgMoveStop, REACH_BOTH>,
    OnOrder<AgentMsgMoveTo, REACH_SYNC>,
    OnOrder<AgentMsgMoveToAgent, REACH_SYNC>,
    OnOrder<AgentMsgMoveParams, REACH_SYNC>,
    OnOrder<AgentMsgPlace, REACH_BOTH>,
    OnOrder<AgentMsgRotateStop, REACH_HEADING>,
    OnOrder<AgentMsgRotateTo, REACH_HEADING>,
    OnOrder<AgentMsgTeamToken, REACH_BOTH>>();
// clang-format on
static_assert(MsgHandlesAll<AGENT_MSG_FIRST, AGENT_MSG_LAST>(HANDLERS));

}  // namespace

void AgentChannelRegister() { MsgChannelRegister(HANDLERS); }
