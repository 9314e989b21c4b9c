// A character's summary: all that the screens before the game know of it beside its name. The client writes
// it, and the authentication server keeps the bytes.
//
//     NetGameClientCharacterSetSummary(id, MissionCliEncodeCharacterSummary(summary));
//     const auto summary = MissionCliDecodeCharacterSummary(character.summary);
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Net/Auth/NetTypes.h"

constexpr size_t SUMMARY_ITEMS_MAX = 5;

struct SummaryItem {
    uint16_t compositeId = 0;
    uint16_t color = 0;
    uint8_t extra = 0;  // passed to the composite with the item

    bool operator==(const SummaryItem&) const = default;
};

// Decoding checks only the form: callers check that the mission, the chapter and the professions exist.
struct CharacterSummary {
    uint32_t appearance = 0;
    uint32_t chapter = 1;              // 4 bits
    uint32_t level = 0;                // 5 bits
    uint32_t secondaryProfession = 0;  // 4 bits
    uint32_t mission = 0;              // the character's last one
    uint32_t mapValue = 0;
    NetGuid guildKey = {};  // the guild, if that was a guild's hall
    bool isPvp = false;
    bool statsFlag = false;  // bit 3 of the flags for what others may see
    std::array<bool, 2> playModes = {};
    TMsgList<SummaryItem, SUMMARY_ITEMS_MAX> items = {};
    // The stored summary was too old to have all values, and some are guesses. Not encoded.
    bool isStale = false;

    bool operator==(const CharacterSummary&) const = default;
};

ByteArray MissionCliEncodeCharacterSummary(const CharacterSummary& summary);
// Also reads the older forms, from version 3 on.
Result<CharacterSummary> MissionCliDecodeCharacterSummary(std::span<const std::byte> bytes);
