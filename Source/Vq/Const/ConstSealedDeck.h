// Sealed decks: random skills that players get for some matches. The server sends only a seed, from which
// every client draws the same deck. So the order of random numbers is part of the protocol.
//
//     const TArray<uint32_t> deck = ConstSealedDeckBuild(seed, SEALED_DECK_SIZE, profession);
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstChar.h"

constexpr uint32_t SEALED_DECK_SIZE = 20;  // usual size; the number dealt depends on the profession

// CHAR_PROFESSION_ANY deals the decks of all ten professions. Seed 0 deals nothing.
TArray<uint32_t> ConstSealedDeckBuild(uint32_t seed, uint32_t size, uint32_t profession,
                                      bool noElites = false);
// Whether the plain or elite part of a deck of the usual size has the skill. With seed 0, always true.
bool ConstSealedDeckHasSkill(uint32_t skill, uint32_t seed, uint32_t profession, bool elite);

bool ConstSealedDeckIsSealedMission(uint32_t mission);
bool ConstSealedDeckIsAllSkillsMission(uint32_t mission);
