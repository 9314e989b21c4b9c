// Sealed decks: the skills that players are dealt in some matches. The server sends only a seed, and everyone
// draws the same deck from it, so every draw here is part of the protocol.
//
//     const TArray<uint32_t> deck = ConstSealedDeckBuild(seed, SEALED_DECK_SIZE, profession);
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstChar.h"

constexpr uint32_t SEALED_DECK_SIZE = 20;  // the usual; what that comes to differs by profession

// CHAR_PROFESSION_ANY deals the decks of all ten. A seed of 0 deals nothing.
TArray<uint32_t> ConstSealedDeckBuild(uint32_t seed, uint32_t size, uint32_t profession,
                                      bool noElites = false);
// In the plain or the elite part of a deck of the usual size. With a seed of 0 every skill is.
bool ConstSealedDeckHasSkill(uint32_t skill, uint32_t seed, uint32_t profession, bool elite);

bool ConstSealedDeckIsSealedMission(uint32_t mission);
bool ConstSealedDeckIsAllSkillsMission(uint32_t mission);
