#include "Vq/Char/Cli/CharBuffs.h"

#include "Base/Rtl/Time.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

void Refuse(const char* operation, AgentId agent, uint32_t buffId, const char* reason) {
    CharRefuse("%s (agent %d, buffId %d): %s", operation, agent, buffId, reason);
}

}  // namespace

void CCharBuffs::Listen(CMsgChannel& channel) {
    using Self = CCharBuffs;
    channel.Register(
        MsgHandlers<&Self::OnSourceAdd, &Self::OnSourceRemove, &Self::OnTargetAdd, &Self::OnTargetAddTimed,
                    &Self::OnTargetExtend, &Self::OnTargetRemove, &Self::OnCounter>(),
        *this);
}

std::span<const CharBuffSource> CCharBuffs::GetSources(AgentId agent) const {
    const State* state = m_states.Find(agent);
    return state ? state->sources.GetAll() : std::span<const CharBuffSource>();
}

std::span<const CharBuffTarget> CCharBuffs::GetTargets(AgentId agent) const {
    const State* state = m_states.Find(agent);
    return state ? state->targets.GetAll() : std::span<const CharBuffTarget>();
}

uint32_t CCharBuffs::GetCounter(AgentId agent) const {
    const State* state = m_states.Find(agent);
    return state ? state->counter : 0;
}

void CCharBuffs::OnCounter(const CharMsgCounter& message) {
    State* state = m_states.FindOrAdd(message.agent);
    if (!state) return CharRefuse("Too many agents have counters");
    state->counter = message.count;
    FrameBroadcastMsg(UI_MSG_COUNTER_CHANGED, {message.agent, message.count});
}

CCharBuffs::State* CCharBuffs::FindForServer(const char* operation, AgentId agent, uint32_t buffId) {
    State* state = m_states.Find(agent);
    if (!state) Refuse(operation, agent, buffId, "No BuffState exists for agent");
    return state;
}

void CCharBuffs::OnSourceAdd(const CharMsgBuffSourceAdd& message) {
    const CharBuffSource buff = {message.skill, message.rank, message.buffId, message.target};
    State* state = m_states.FindOrAdd(message.agent);
    if (!state || !state->sources.Add(buff))
        return CharRefuse("BuffSourceAdd (agent %d, skill %d): BuffId exists on agent already", message.agent,
                          buff.skill);
    FrameBroadcastMsg(UI_MSG_BUFF_SOURCE_ADD, {message.agent, &buff});
}

void CCharBuffs::OnSourceRemove(const CharMsgBuffSourceRemove& message) {
    const auto [agent, buffId] = message;
    State* state = FindForServer("BuffSourceRemove", agent, buffId);
    if (!state) return;
    if (!state->sources.Remove(buffId))
        return Refuse("BuffSourceRemove", agent, buffId, "BuffId is not on agent");
    FrameBroadcastMsg(UI_MSG_BUFF_SOURCE_REMOVE, {agent, buffId});
}

void CCharBuffs::AddTarget(AgentId agent, const CharBuffTarget& buff) {
    State* state = m_states.FindOrAdd(agent);
    if (!state || !state->targets.Add(buff))
        return CharRefuse("BuffTargetAdd (agent %d, skill %d, buffId %d): BuffId exists on agent already",
                          agent, buff.skill, buff.buffId);
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {agent, &buff});
}

void CCharBuffs::OnTargetAdd(const CharMsgBuffTargetAdd& message) {
    AddTarget(message.agent, {message.skill, message.rank, message.buffId, message.source});
}

void CCharBuffs::OnTargetAddTimed(const CharMsgBuffTargetAddTimed& message) {
    AddTarget(message.agent, {message.skill, message.rank, message.buffId, 0, message.seconds, TimeGetMs()});
}

void CCharBuffs::OnTargetExtend(const CharMsgBuffTargetExtend& message) {
    constexpr const char* OPERATION = "BuffTargetExtendTimed";
    State* state = FindForServer(OPERATION, message.agent, message.buffId);
    if (!state) return;
    CharBuffTarget* buff = state->targets.Find(message.buffId);
    if (!buff || buff->sourceAgent)
        return Refuse(OPERATION, message.agent, message.buffId,
                      buff ? "Buff isn't timed" : "BuffId not found for agent");
    *buff = {buff->skill, message.rank, message.buffId, 0, message.seconds, TimeGetMs()};
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_EXTEND, {message.agent, buff});
}

void CCharBuffs::OnTargetRemove(const CharMsgBuffTargetRemove& message) {
    const auto [agent, buffId] = message;
    State* state = FindForServer("BuffTargetRemove", agent, buffId);
    if (!state) return;
    if (!state->targets.Remove(buffId))
        return Refuse("BuffTargetRemove", agent, buffId, "BuffId is not on agent");
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_REMOVE, buffId);
}
