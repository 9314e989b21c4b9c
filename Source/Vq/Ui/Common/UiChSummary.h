// A character's summary (MsnSummary.h) as the interface reads it from the account's list and keeps it up to
// date.
//
//     if (const auto summary = UiChSummaryRead(character.summary)) ShowLevel(summary->level);
#pragma once

#include "Vq/Mission/MsnSummary.h"

// The summary of a character that was never in a game.
CharacterSummary UiChSummaryMakeNew(uint32_t appearance = 0);
// Nothing when the summary is damaged or too old. A chapter or profession that doesn't exist becomes 0, and a
// place MISSIONS.
std::optional<CharacterSummary> UiChSummaryRead(std::span<const std::byte> bytes);
// Takes over the present state, but the place only where `allowsLocation` and the mission permit it. Returns
// whether the server should be told.
bool UiChSummaryUpdate(CharacterSummary& summary, CharacterSummary now, bool allowsLocation);
