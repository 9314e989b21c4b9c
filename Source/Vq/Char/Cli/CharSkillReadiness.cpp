// The readiness of skills: adrenaline and recharge.
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Vq/Char/Cli/CharSkillBars.h"

namespace {

constexpr float ADRENALINE_FADE_SECONDS = 25;

void Drain(AgentId agent, CharSkillSlot& slot) {
    slot.adrenaline = 0;
    if (std::exchange(slot.adrenalineShown, 0)) FrameBroadcastMsg(UI_MSG_SKILL_ADRENALINE, agent);
}

void StartRecharge(AgentId agent, CharSkillSlot& slot, float totalSeconds, float secondsLeft) {
    slot.recharge = std::isinf(secondsLeft) ? slot.NEVER_READY
                    : secondsLeft > 0       ? slot.RECHARGING
                                            : slot.READY;
    if (slot.recharge == slot.RECHARGING)
        slot.rechargeEndMs = TimeGetMs() + MathRoundToUnsigned(secondsLeft * 1000);
    FrameBroadcastMsg(UI_MSG_SKILL_RECHARGE, {agent, slot.skill, totalSeconds, secondsLeft});
}

}  // namespace

uint32_t CharSkillSlot::GetRechargeMs() const {
    if (recharge != RECHARGING) return recharge == READY ? 0 : RECHARGE_NEVER_MS;
    return static_cast<uint32_t>(std::max(static_cast<int32_t>(rechargeEndMs - TimeGetMs()), 1));
}

void CCharSkillBars::ListenForReadiness(CMsgChannel& channel) {
    using Self = CCharSkillBars;
    channel.Register(MsgHandlers<&Self::OnAdrenalineGain, &Self::OnAdrenalineClear, &Self::OnAdrenalineSet,
                                 &Self::OnAdrenalineSpend, &Self::OnRecharge, &Self::OnRecharged,
                                 &Self::OnRechargeNever, &Self::OnRechargeRest>(),
                     *this);
}

void CCharSkillBars::OnAdrenalineGain(const CharMsgAdrenalineGain& message) {
    const AgentId agent = message.agent;
    Bar* bar = m_bars.Find(agent);
    if (!bar) return;
    bool hasChanged = false;
    for (CharSkillSlot& slot : bar->slots) {
        const uint64_t cost = ConstSkillGetData(slot.skill.skill).adrenaline;
        if (!cost || slot.recharge != slot.READY) continue;
        const auto filled = static_cast<uint32_t>(std::min(cost, uint64_t{slot.adrenaline} + message.amount));
        hasChanged |= std::exchange(slot.adrenaline, filled) != filled;
    }
    if (!hasChanged) return;
    FrameBroadcastMsg(UI_MSG_SKILL_ADRENALINE_GAIN, {agent, ADRENALINE_FADE_SECONDS});
    m_laterSteps.Add(m_host, [this, agent] { ShowAdrenaline(agent); });
}

void CCharSkillBars::ShowAdrenaline(AgentId agent) {
    Bar* bar = m_bars.Find(agent);
    if (!bar) return;
    for (CharSkillSlot& slot : bar->slots) slot.adrenalineShown = slot.adrenaline;
    FrameBroadcastMsg(UI_MSG_SKILL_ADRENALINE, agent);
}

void CCharSkillBars::OnAdrenalineClear(const CharMsgAdrenalineClear& message) {
    if (Bar* bar = m_bars.Find(message.agent))
        for (CharSkillSlot& slot : bar->slots) slot.adrenaline = 0;
    ShowAdrenaline(message.agent);
}

void CCharSkillBars::OnAdrenalineSet(const CharMsgAdrenalineSet& message) {
    CharSkillSlot* slot = Find(message.slot);
    if (!slot) return;
    slot->adrenaline = slot->adrenalineShown = message.amount;
    FrameBroadcastMsg(UI_MSG_SKILL_ADRENALINE, message.slot.agent);
}

// All other skills lose one strike of adrenaline.
void CCharSkillBars::OnAdrenalineSpend(const CharMsgAdrenalineSpend& message) {
    const CharSkillSlot* used = Find(message.slot);
    if (!used) return;
    for (CharSkillSlot& slot : m_bars.Find(message.slot.agent)->slots)
        for (uint32_t* amount : {&slot.adrenaline, &slot.adrenalineShown})
            *amount -= &slot == used ? *amount : std::min(*amount, SKILL_ADRENALINE_PER_STRIKE);
    FrameBroadcastMsg(UI_MSG_SKILL_ADRENALINE, message.slot.agent);
}

void CCharSkillBars::OnRecharge(const CharMsgRecharge& message) {
    CharSkillSlot* slot = Find(message.slot);
    if (!slot) return;
    const auto seconds = static_cast<float>(*message.seconds);
    Drain(message.slot.agent, *slot);
    StartRecharge(message.slot.agent, *slot, seconds, seconds);
}

void CCharSkillBars::OnRecharged(const CharMsgRecharged& message) {
    if (CharSkillSlot* slot = Find(message.slot)) slot->recharge = slot->READY;
}

void CCharSkillBars::OnRechargeNever(const CharMsgRechargeNever& message) {
    CharSkillSlot* slot = Find(message.slot);
    if (!slot) return;
    Drain(message.slot.agent, *slot);
    StartRecharge(message.slot.agent, *slot, INFINITY, INFINITY);
}

void CCharSkillBars::OnRechargeRest(const CharMsgRechargeRest& message) {
    if (CharSkillSlot* slot = Find(message.slot))
        StartRecharge(message.slot.agent, *slot, static_cast<float>(message.totalSeconds),
                      message.secondsLeft);
}
