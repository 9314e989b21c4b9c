#include "Vq/Char/Cli/CharOwnedSkills.h"

#include "Base/Rtl/BitArray.h"

void CCharOwnedSkills::Listen(CMsgChannel& channel) {
    using Self = CCharOwnedSkills;
    channel.Register(MsgHandlers<&Self::OnLearnable, &Self::OnOwned, &Self::OnGain, &Self::OnCopies,
                                 &Self::OnLose, &Self::OnReplace>(),
                     *this);
}

void CCharOwnedSkills::Reset() { m_copies = {}; }

uint32_t CCharOwnedSkills::GetCopyCount(uint32_t skill) const {
    ASSERT(skill < SKILLS);
    return m_copies[skill];
}

TArray<uint32_t> CCharOwnedSkills::GetOwned() const {
    TArray<uint32_t> owned;
    for (uint32_t skill = SKILL_EMPTY + 1; skill < SKILLS; ++skill)
        if (m_copies[skill]) owned.Add(skill);
    return owned;
}

// Skills that are still owned keep their number of copies.
void CCharOwnedSkills::OnOwned(const CharMsgSkillsOwned& message) {
    CBitArray owned;
    owned.SetBytes(std::as_bytes(std::span(message.words)));
    for (uint32_t skill = 0; skill < SKILLS; ++skill)
        m_copies[skill] = owned.Test(skill) ? std::max<uint8_t>(m_copies[skill], 1) : 0;
    FrameBroadcastMsg(UI_MSG_SKILLS_RESET);
}

void CCharOwnedSkills::OnGain(const CharMsgSkillGain& message) {
    OnCopies({message.skill, message.copies});
    FrameBroadcastMsg(UI_MSG_SKILL_GAINED, {message.skill, message.copies - 1});
}

void CCharOwnedSkills::OnCopies(const CharMsgSkillCopies& message) {
    m_copies[message.skill] = static_cast<uint8_t>(*message.copies);
}

void CCharOwnedSkills::OnLose(const CharMsgSkillLose& message) {
    for (uint32_t copy = std::exchange(m_copies[message.skill], 0); copy--;)
        FrameBroadcastMsg(UI_MSG_SKILL_COPY_REMOVED, {message.skill, copy});
}

void CCharOwnedSkills::OnReplace(const CharMsgSkillReplace& message) {
    const CharSkillCopy source = {message.sourceSkill, message.sourceCopy};
    if (source.copy >= m_copies[source.skill] || m_copies[message.skill] > 1)
        return CharRefuse("Copy %u of skill %u can't become skill %u", source.copy, source.skill,
                          *message.skill);
    m_copies[message.skill] = 1;
    --m_copies[source.skill];
    FrameBroadcastMsg(UI_MSG_SKILL_GAINED, {message.skill, 0});
    FrameBroadcastMsg(UI_MSG_SKILL_COPY_REMOVED, source);
    m_bars.ReplaceCopy(source, message.skill);
    FrameBroadcastMsg(UI_MSG_SKILL_CAPTURED, message.skill);
}
