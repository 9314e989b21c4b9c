// The skills that the player's character owns, and how many copies of each.
#pragma once

#include "Vq/Char/Cli/CharSkillBars.h"

class CCharOwnedSkills {
public:
    explicit CCharOwnedSkills(CCharSkillBars& bars) : m_bars(bars) {}
    void Listen(CMsgChannel& channel);
    void Reset();

    uint32_t GetCopyCount(uint32_t skill) const;
    TArray<uint32_t> GetOwned() const;  // ascending

private:
    void OnLearnable(const CharMsgSkillsLearnable&) {}  // trainers send their own lists
    void OnOwned(const CharMsgSkillsOwned& message);
    void OnGain(const CharMsgSkillGain& message);
    void OnCopies(const CharMsgSkillCopies& message);
    void OnLose(const CharMsgSkillLose& message);
    void OnReplace(const CharMsgSkillReplace& message);

    CCharSkillBars& m_bars;
    std::array<uint8_t, SKILLS> m_copies = {};
};
