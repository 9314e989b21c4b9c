// Costumes, which are shown in place of armour. A set has composite ids for each profession; a costume item
// has those of the first, and whoever wears it is shown in his own.
//
//     if (const uint32_t set = ConstCostumeFindHatSet(item.fileId, 0))
//         Wear(ConstCostumeGetHatModel(set, profession - 1));
//
// Sets count from 1, and professions here from 0.
#pragma once

#include "Vq/Const/ConstOutfit.h"

constexpr uint32_t COSTUME_BODY_COUNT = 23, COSTUME_HAT_COUNT = 59;
constexpr uint32_t COSTUME_PROFESSIONS = CHAR_PROFESSIONS - 1;
constexpr uint32_t COSTUME_AURA_NONE = 44;

// Any piece but the head.
uint32_t ConstCostumeGetBodyModel(uint32_t set, EOutfitPiece piece, uint32_t profession);
uint32_t ConstCostumeGetHatModel(uint32_t set, uint32_t profession);
// 0 for none. A body set is found by its chest piece.
uint32_t ConstCostumeFindBodySet(uint32_t model, uint32_t profession);
uint32_t ConstCostumeFindHatSet(uint32_t model, uint32_t profession);

uint32_t ConstCostumeGetBodyAura(uint32_t set);
uint32_t ConstCostumeGetHatAura(uint32_t set);

// Some bring a head or a face of their own. These take 0 too.
bool ConstCostumeBodyHidesHead(uint32_t set);
bool ConstCostumeHatHidesFace(uint32_t set);
