#include "Vq/Ui/Common/UiChSummary.h"

#include "Base/Rtl/ByteCursor.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstMission.h"

CharacterSummary UiChSummaryMakeNew(uint32_t appearance) {
    constexpr uint32_t mapValueOfNewCharacters = 0x6E657762;
    return {.appearance = appearance, .mapValue = mapValueOfNewCharacters};
}

std::optional<CharacterSummary> UiChSummaryRead(std::span<const std::byte> bytes) {
    constexpr size_t appearanceOnlySize = 8;
    std::optional<CharacterSummary> summary;
    if (bytes.size() == appearanceOnlySize)
        summary = UiChSummaryMakeNew(*ByteCursor(bytes).Read<uint32_t>());
    else if (bytes.size() == 1 && bytes[0] == std::byte{0})
        summary = UiChSummaryMakeNew();
    else if (const auto decoded = MissionCliDecodeCharacterSummary(bytes))
        summary = *decoded;

    if (!summary || summary->isStale) return {};
    summary->mission = std::min<uint32_t>(summary->mission, MISSIONS);
    if (summary->chapter >= CHAPTERS) summary->chapter = 0;
    if (summary->secondaryProfession >= CHAR_PROFESSIONS) summary->secondaryProfession = 0;
    if (const uint32_t primary = CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, summary->appearance);
        primary >= CHAR_PROFESSIONS)
        summary->appearance ^= CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, primary);
    return summary;
}

bool UiChSummaryUpdate(CharacterSummary& summary, CharacterSummary now, bool allowsLocation) {
    // Characters for fights against players only belong to no chapter.
    if (now.isPvp && now.chapter == 1) now.chapter = 0;
    if (!allowsLocation || now.mission >= MISSIONS ||
        ConstMissionGetClientData(now.mission).flags & MISSION_FLAG_NOT_REMEMBERED) {
        now.mission = summary.mission;
        now.mapValue = summary.mapValue;
        now.guildKey = summary.guildKey;
    }
    CharacterSummary before = summary;
    before.statsFlag = now.statsFlag;  // not worth a message by itself
    if (before == now) return false;
    summary = now;
    return true;
}
