// A character's summary (MsnSummary.h) as the interface reads it from the account's list and keeps it up to
// date.
//
//     if (const auto summary = UiChSummaryRead(character.summary)) ShowLevel(summary->level);
#pragma once

#include "Vq/Mission/MsnSummary.h"

// What a character has that was never in a game.
CharacterSummary UiChSummaryMakeNew(uint32_t appearance = 0);
// Nothing for one that is damaged or too old, or names a place, chapter or profession that doesn't exist.
std::optional<CharacterSummary> UiChSummaryRead(std::span<const std::byte> bytes);
// Takes over what the game says now; the place only where a character may be remembered. Whether the server
// should hear of it.
bool UiChSummaryUpdate(CharacterSummary& summary, CharacterSummary now, bool allowsLocation);
