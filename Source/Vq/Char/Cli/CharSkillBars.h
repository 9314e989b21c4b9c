// The skill bars of the player's character and heroes: the skill in each slot, and its readiness.
//
//     if (const CharSkillSlot slot = bars.GetSlot(agent, hotKey); slot.GetRechargeMs()) ShowClock(slot);
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharSkillBars {
public:
    explicit CCharSkillBars(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    void Forget(AgentId agent) { m_bars.Remove(agent); }
    void Reset();

    // Empty if the agent has no bar.
    CharSkillSlot GetSlot(AgentId agent, uint32_t hotKey) const;
    bool IsActive(AgentId agent, uint32_t hotKey) const;
    bool IsPending(AgentId agent, uint32_t hotKey) const;

    // Orders to a hero in a map with fighting.
    void Use(AgentId agent, uint32_t hotKey, AgentId target);
    void Release(AgentId agent, uint32_t hotKey);
    // Marks the player's skill as pending. Call it before the command is sent.
    void AddPending(AgentId agent, CharSkillCopy skill);

    // These change the bar at once and tell the server. SetSlot and Load need the host's MayChangeSkills.
    void SetSlot(AgentId agent, uint32_t hotKey, CharSkillCopy skill);
    void Load(AgentId agent, std::span<const uint32_t> skills);
    void SwapSlots(AgentId agent, uint32_t first, uint32_t second);

    // A copy of a skill has been replaced by another skill, so later copies are renumbered.
    void ReplaceCopy(CharSkillCopy source, uint32_t skill);

private:
    struct Pending {
        CharSkillCopy skill;
        uint32_t count;
    };
    struct Bar {
        AgentId agent;
        std::array<CharSkillSlot, CHAR_SKILL_HOTKEYS> slots;
        std::optional<uint32_t> activeHotKey;
        TSortedArray<Pending, &Pending::skill, 64> pending;

        CharSkillSlot* Find(CharSkillCopy skill);
    };

    void OnBar(const CharMsgSkillBar& message);
    void OnSlot(const CharMsgSkillSlot& message);
    void OnSlotDisable(const CharMsgSkillSlotDisable& message);
    void OnSlotsDisable(const CharMsgSkillSlotsDisable& message);
    void OnActive(const CharMsgSkillActive& message);
    void OnInactive(const CharMsgSkillInactive& message);
    void OnPending(const CharMsgSkillPending& message);
    void OnGivenUp(const CharMsgSkillGivenUp& message) { RemovePending(message.slot); }
    void OnDone(const CharMsgSkillDone& message) { RemovePending(message.slot); }

    void ListenForReadiness(CMsgChannel& channel);
    void OnAdrenalineGain(const CharMsgAdrenalineGain& message);
    void OnAdrenalineClear(const CharMsgAdrenalineClear& message);
    void OnAdrenalineSet(const CharMsgAdrenalineSet& message);
    void OnAdrenalineSpend(const CharMsgAdrenalineSpend& message);
    void OnRecharge(const CharMsgRecharge& message);
    void OnRecharged(const CharMsgRecharged& message);
    void OnRechargeNever(const CharMsgRechargeNever& message);
    void OnRechargeRest(const CharMsgRechargeRest& message);

    CharSkillSlot* Find(const CharMsgSlot& slot);
    void RemovePending(const CharMsgSlot& slot);
    void ShowAdrenaline(AgentId agent);
    void Preload(uint32_t skill);

    ICharHost& m_host;
    TCharByAgent<Bar> m_bars;
    CCharLaterSteps m_laterSteps;
};
