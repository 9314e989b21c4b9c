// The skills on the bars, and their use. CharSkillReadiness.cpp has adrenaline and recharge.
#include "Vq/Char/Cli/CharSkillBars.h"

namespace {

CharMsgSkillCopy ToMsg(CharSkillCopy skill) { return {skill.skill, skill.copy}; }

}  // namespace

CharSkillSlot* CCharSkillBars::Bar::Find(CharSkillCopy skill) {
    const auto found = std::ranges::find(slots, skill, &CharSkillSlot::skill);
    return skill.skill != SKILL_EMPTY && found != slots.end() ? &*found : nullptr;
}

CharSkillSlot* CCharSkillBars::Find(const CharMsgSlot& slot) {
    Bar* bar = m_bars.Find(slot.agent);
    return bar ? bar->Find({slot.skill, slot.copy}) : nullptr;
}

void CCharSkillBars::Listen(CMsgChannel& channel) {
    using Self = CCharSkillBars;
    channel.Register(
        MsgHandlers<&Self::OnBar, &Self::OnSlot, &Self::OnSlotDisable, &Self::OnSlotsDisable, &Self::OnActive,
                    &Self::OnInactive, &Self::OnPending, &Self::OnGivenUp, &Self::OnDone>(),
        *this);
    ListenForReadiness(channel);
}

void CCharSkillBars::Reset() {
    m_bars.Clear();
    m_laterSteps.Cancel();
}

CharSkillSlot CCharSkillBars::GetSlot(AgentId agent, uint32_t hotKey) const {
    ASSERT(hotKey < CHAR_SKILL_HOTKEYS);
    const Bar* bar = m_bars.Find(agent);
    return bar ? bar->slots[hotKey] : CharSkillSlot();
}

bool CCharSkillBars::IsActive(AgentId agent, uint32_t hotKey) const {
    const Bar* bar = m_bars.Find(agent);
    return bar && bar->activeHotKey == hotKey;
}

bool CCharSkillBars::IsPending(AgentId agent, uint32_t hotKey) const {
    const Bar* bar = m_bars.Find(agent);
    return bar && bar->pending.Find(GetSlot(agent, hotKey).skill);
}

void CCharSkillBars::Use(AgentId agent, uint32_t hotKey, AgentId target) {
    if (m_host.IsInGameMap() && m_bars.Find(agent))
        MsgConnSend(m_host.GetConn(),
                    CharMsgHeroSkillUse{agent, ToMsg(GetSlot(agent, hotKey).skill), target});
}

void CCharSkillBars::Release(AgentId agent, uint32_t hotKey) {
    if (m_host.IsInGameMap() && m_bars.Find(agent))
        MsgConnSend(m_host.GetConn(), CharMsgHeroSkillRelease{agent, ToMsg(GetSlot(agent, hotKey).skill)});
}

void CCharSkillBars::SetSlot(AgentId agent, uint32_t hotKey, CharSkillCopy skill) {
    ASSERT(hotKey < CHAR_SKILL_HOTKEYS && skill.skill < SKILLS);
    Bar* bar = m_bars.Find(agent);
    if (!bar || !m_host.MayChangeSkills()) return;
    MsgConnSend(m_host.GetConn(), CharMsgSkillPlace{agent, hotKey, ToMsg(skill)});
    bar->slots[hotKey] = {skill};
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, agent);
}

void CCharSkillBars::Load(AgentId agent, std::span<const uint32_t> skills) {
    Bar* bar = m_bars.Find(agent);
    if (!bar || !m_host.MayChangeSkills()) return;
    CharMsgSkillBarLoad load = {agent, {}};
    bar->slots = {};
    for (size_t i = 0; i < std::min(skills.size(), bar->slots.size()); ++i) {
        ASSERT(skills[i] < SKILLS);
        load.skills.Add(skills[i]);
        bar->slots[i].skill = {skills[i],
                               static_cast<uint32_t>(std::ranges::count(skills.first(i), skills[i]))};
    }
    MsgConnSend(m_host.GetConn(), load);
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, agent);
}

void CCharSkillBars::SwapSlots(AgentId agent, uint32_t first, uint32_t second) {
    const CharSkillCopy a = GetSlot(agent, first).skill, b = GetSlot(agent, second).skill;
    Bar* bar = m_bars.Find(agent);
    if (!bar) return;
    if (a.skill && b.skill)
        MsgConnSend(m_host.GetConn(), CharMsgSkillSwap{agent, ToMsg(a), ToMsg(b)});
    else if (a.skill || b.skill)
        MsgConnSend(m_host.GetConn(),
                    CharMsgSkillMove{agent, ToMsg(a.skill ? a : b), a.skill ? second : first});
    std::swap(bar->slots[first], bar->slots[second]);
    // If one of the skills is being used, the active slot moves with it.
    if (bar->activeHotKey == first || bar->activeHotKey == second)
        bar->activeHotKey = first + second - *bar->activeHotKey;
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, agent);
}

void CCharSkillBars::ReplaceCopy(CharSkillCopy source, uint32_t skill) {
    Bar* bar = m_bars.Find(m_host.GetControlledAgent());
    if (!bar) return;
    for (CharSkillSlot& slot : bar->slots) {
        if (slot.skill == source)
            slot = {{skill, 0}};
        else if (slot.skill.skill == source.skill && slot.skill.copy > source.copy)
            --slot.skill.copy;
    }
    m_host.PreloadSkill(skill);
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, m_host.GetControlledAgent());
}

void CCharSkillBars::Preload(uint32_t skill) {
    if (skill != SKILL_EMPTY && m_host.IsInGameMap()) m_host.PreloadSkill(skill);
}

void CCharSkillBars::OnBar(const CharMsgSkillBar& message) {
    Bar* bar = message.isFresh ? m_bars.FindOrAdd(message.agent) : m_bars.Find(message.agent);
    if (!bar) return;
    decltype(bar->slots) slots;
    for (size_t i = 0; i < message.skills.Count(); ++i) {
        const CharSkillCopy skill = {message.skills[i], i < message.copies.Count() ? *message.copies[i] : 0};
        const CharSkillSlot* kept = message.isFresh ? nullptr : bar->Find(skill);
        slots[i] = kept ? *kept : CharSkillSlot{skill};
        slots[i].isDisabled = false;
        Preload(skill.skill);
    }
    bar->slots = slots;
    bar->activeHotKey.reset();
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, message.agent);
}

void CCharSkillBars::OnSlot(const CharMsgSkillSlot& message) {
    Bar* bar = m_bars.Find(message.agent);
    if (!bar) return;
    CharSkillSlot& slot = bar->slots[message.hotKey];
    slot = {.skill = {message.skill, message.copy}, .isDisabled = slot.isDisabled};
    Preload(message.skill);
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, message.agent);
}

void CCharSkillBars::OnSlotDisable(const CharMsgSkillSlotDisable& message) {
    Bar* bar = m_bars.Find(message.agent);
    if (!bar) return;
    bar->slots[message.hotKey].isDisabled = message.isDisabled;
    FrameBroadcastMsg(UI_MSG_SKILL_SLOT_DISABLED, {message.agent, message.hotKey, message.isDisabled});
}

void CCharSkillBars::OnSlotsDisable(const CharMsgSkillSlotsDisable& message) {
    for (uint32_t hotKey = 0; hotKey < CHAR_SKILL_HOTKEYS; ++hotKey) {
        const bool isDisabled = message.disabledMask >> hotKey & 1;
        if (GetSlot(message.agent, hotKey).isDisabled != isDisabled)
            OnSlotDisable({message.agent, hotKey, isDisabled});
    }
}

void CCharSkillBars::OnActive(const CharMsgSkillActive& message) {
    const AgentId agent = message.slot.agent;
    const CharSkillSlot* slot = Find(message.slot);
    if (!slot) return;
    Bar& bar = *m_bars.Find(agent);
    const auto hotKey = static_cast<uint32_t>(slot - bar.slots.data());
    const std::optional<uint32_t> before = std::exchange(bar.activeHotKey, hotKey);
    if (before == hotKey) return;
    if (before) FrameBroadcastMsg(UI_MSG_SKILL_ACTIVE, {agent, bar.slots[*before].skill, false});
    FrameBroadcastMsg(UI_MSG_SKILL_ACTIVE, {agent, {message.slot.skill, message.slot.copy}, true});
}

void CCharSkillBars::OnInactive(const CharMsgSkillInactive& message) {
    Bar* bar = m_bars.Find(message.agent);
    if (!bar) return;
    if (const std::optional<uint32_t> before = std::exchange(bar->activeHotKey, {}))
        FrameBroadcastMsg(UI_MSG_SKILL_ACTIVE, {message.agent, bar->slots[*before].skill, false});
}

void CCharSkillBars::AddPending(AgentId agent, CharSkillCopy skill) {
    Bar* bar = m_bars.Find(agent);
    Pending* pending = bar ? bar->pending.FindOrAdd(skill) : nullptr;
    if (pending && !pending->count++) FrameBroadcastMsg(UI_MSG_SKILL_PENDING, {agent, skill, true});
}

void CCharSkillBars::OnPending(const CharMsgSkillPending& message) {
    const auto& [agent, skill, copy] = message.slot;
    if (agent != m_host.GetControlledAgent()) AddPending(agent, {skill, copy});
}

void CCharSkillBars::RemovePending(const CharMsgSlot& slot) {
    Bar* bar = m_bars.Find(slot.agent);
    if (!bar) return;
    const CharSkillCopy skill = {slot.skill, slot.copy};
    Pending* pending = bar->pending.Find(skill);
    if (!pending) return CharRefuse("Pending skill %u copy %d not found", skill.skill, skill.copy);
    if (--pending->count) return;
    bar->pending.Remove(skill);
    FrameBroadcastMsg(UI_MSG_SKILL_PENDING, {slot.agent, skill, false});
}
