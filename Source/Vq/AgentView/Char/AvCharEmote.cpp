// A character's emotes, and the props and partners of some of them.
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Keys/AvFiles.h"

namespace {

const AvEmoteFiles& GetEmoteFiles(uint32_t profession) {
    return AV_FILES_EMOTE[profession < std::size(AV_FILES_EMOTE) ? profession : 0];
}

// Rows beyond the end return the last file.
FileId GetRow(std::span<const FileId> files, uint32_t row) {
    return files[std::min<size_t>(row, files.size() - 1)];
}

uint32_t GetSex(const CharClassData& data) {
    return CharDataAppearanceGet(CHAR_APPEARANCE_SEX, data.appearance);
}

}  // namespace

void CAvChar::Run(const Av::Sequence& emote) {
    const bool loops = emote.flags & AV_EMOTE_LOOP, goesOn = emote.flags & AV_EMOTE_CONTINUE;
    if (!MayPlay(ANIM_EMOTE) || (loops && goesOn && emote.sequence == m_sequence.id)) return;
    if (!goesOn) DismissDancer();

    uint32_t id = emote.sequence;
    if (id == AV_SEQUENCE_GRAND_DANCE) {
        if (!BeginGrandDance(emote.flags)) id = AV_SEQUENCE_DANCE;
    } else if (emote.flags & AV_EMOTE_PROP && !m_transform.composite && !std::exchange(m_hasProps, true)) {
        m_links.Attach(AV_LINK_EMOTE_PROP, GetEmoteFiles(m_class.primary).prop);
    }

    const AvSequence sequence = AvSeqPick(m_model, id, emote.variant);
    if (!sequence) return Resume();
    m_mustStart |= loops && !goesOn;
    Play(loops ? ANIM_EMOTE_LOOP : ANIM_EMOTE, sequence);
}

bool CAvChar::BeginGrandDance(uint32_t flags) {
    if (m_transform.composite) return false;
    // Both the player's profession and the body must have this dance.
    const AvEmoteFiles &allowed = GetEmoteFiles(GetProfession()), &own = GetEmoteFiles(m_class.primary);
    if (flags & AV_EMOTE_DANCER && allowed.dancers[0] && own.dancers[0]) {
        const HModel partner =
            m_dancer ? HModel() : AvUtilCreateModel(own.dancers[GetSex(m_class)], m_position);
        if (partner) {
            m_dancer = AvGhostCreateAtPoint(partner, AV_SEQUENCE_GRAND_DANCE, INFINITY, m_position, 0);
            AvGhostSetFacing(m_dancer, GetDirection());
        }
        return true;
    }
    if (!(flags & AV_EMOTE_DANCE_PROP) || !allowed.danceProp || !own.danceProp || m_hasProps) return false;
    m_hasProps = true;
    m_links.Attach(AV_LINK_DANCE_PROP, own.danceProp);
    return true;
}

void CAvChar::DismissDancer() {
    if (m_dancer) AvGhostDestroyNow(std::exchange(m_dancer, {}));
}

void CAvChar::PutAwayProps() {
    DismissDancer();
    if (!std::exchange(m_hasProps, false)) return;
    m_links.Detach(AV_LINK_EMOTE_PROP);
    m_links.Detach(AV_LINK_DANCE_PROP);
}

void CAvChar::Run(const Av::Gesture& gesture) {
    const uint32_t profession = m_class.primary < std::size(AV_GESTURE_SEQUENCES) ? m_class.primary : 0;
    PlayEmote(AV_GESTURE_SEQUENCES[profession][GetSex(m_class)],
              gesture.ghost ? GetRow(AV_FILES_GESTURE, gesture.ghost - 1) : 0);
}

void CAvChar::Run(const Av::SequenceGraded& emote) {
    constexpr uint32_t strengthPerGrade = 3;
    PlayEmote(emote.sequence, GetRow(AV_FILES_GRADED, std::max(emote.strength / strengthPerGrade, 1u) - 1));
}

void CAvChar::Run(const Av::SequenceIndexed& emote) {
    PlayEmote(emote.sequence, emote.ghost ? GetRow(AV_FILES_INDEXED, emote.ghost - 1) : 0);
}

void CAvChar::PlayEmote(uint32_t id, FileId ghost) {
    if (const AvSequence sequence = AvSeqPick(m_model, id)) Play(ANIM_EMOTE, sequence);
    LaunchEffect(ghost);
}
