// Composite ids of armour. An item with ITEM_FLAG_COMPOSITE has such an id instead of a model file. Only
// characters of its profession can show it.
//
//     const uint32_t boots = ConstOutfitGetPiece(CHAR_PROFESSION_DROVER, OUTFIT_STARTER, OUTFIT_FEET);
#pragma once

#include "Vq/Const/ConstAppearance.h"

enum EOutfitGrade : uint32_t { OUTFIT_STARTER, OUTFIT_GRAND, OUTFIT_GRADES };
enum EOutfitPiece : uint32_t {
    OUTFIT_FEET,
    OUTFIT_LEGS,
    OUTFIT_HANDS,
    OUTFIT_CHEST,
    OUTFIT_HEAD,
    OUTFIT_PIECES
};

// `profession` is at least 1.
constexpr uint32_t ConstOutfitGetPiece(uint32_t profession, EOutfitGrade grade, EOutfitPiece piece) {
    constexpr uint32_t FIRST = 100;
    return FIRST + (grade * (CHAR_PROFESSIONS - 1) + profession - 1) * OUTFIT_PIECES + piece;
}
