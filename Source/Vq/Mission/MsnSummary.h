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
    uint8_t extra = 0;  // handed on when the composite puts it on

    bool operator==(const SummaryItem&) const = default;
};

// Only its form is checked: a reader looks whether the mission, the chapter and the professions exist.
struct CharacterSummary {
    uint32_t appearance = 0;
    uint32_t chapter = 1;              // 4 bits
    uint32_t level = 0;                // 5 bits
    uint32_t secondaryProfession = 0;  // 4 bits
    uint32_t mission = 0;              // where it was last
    uint32_t mapValue = 0;
    NetGuid guildKey = {};  // when that was a guild's hall
    bool isPvp = false;
    bool statsFlag = false;  // bit 3 of what it lets others see
    std::array<bool, 2> playModes = {};
    TMsgList<SummaryItem, SUMMARY_ITEMS_MAX> items = {};
    // It was stored in a form so old that some of this is guessed. Not encoded.
    bool isStale = false;

    bool operator==(const CharacterSummary&) const = default;
};

ByteArray MissionCliEncodeCharacterSummary(const CharacterSummary& summary);
// Also reads the older forms, from version 3 on.
Result<CharacterSummary> MissionCliDecodeCharacterSummary(std::span<const std::byte> bytes);
