// Costumes, which are shown instead of armour. A set has composite ids for each profession. A costume item
// names those of the first profession, and the wearer is shown in his own profession's.
//
//     if (const uint32_t set = ConstCostumeFindHatSet(item.fileId, 0))
//         Wear(ConstCostumeGetHatModel(set, profession - 1));
//
// Sets are numbered from 1, and professions here from 0.
#pragma once

#include "Vq/Const/ConstOutfit.h"

constexpr uint32_t COSTUME_BODY_COUNT = 23, COSTUME_HAT_COUNT = 59;
constexpr uint32_t COSTUME_PROFESSIONS = CHAR_PROFESSIONS - 1;
constexpr uint32_t COSTUME_AURA_NONE = 44;

// `piece` may be any but the head.
uint32_t ConstCostumeGetBodyModel(uint32_t set, EOutfitPiece piece, uint32_t profession);
uint32_t ConstCostumeGetHatModel(uint32_t set, uint32_t profession);
// 0 if there is none. A body set is found by its chest piece.
uint32_t ConstCostumeFindBodySet(uint32_t model, uint32_t profession);
uint32_t ConstCostumeFindHatSet(uint32_t model, uint32_t profession);

uint32_t ConstCostumeGetBodyAura(uint32_t set);
uint32_t ConstCostumeGetHatAura(uint32_t set);

// Whether the costume has a head or face of its own. `set` may be 0.
bool ConstCostumeBodyHidesHead(uint32_t set);
bool ConstCostumeHatHidesFace(uint32_t set);
