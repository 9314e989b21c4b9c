// From a player's appearance word to the parts and colours that it means.
#pragma once

#include "Vq/Composite/CpsApi.h"
#include "Vq/Composite/Data/CpsData.h"

constexpr ECpsType CpsGetSkeletonType(uint32_t createFlags) {
    return createFlags & CPS_CREATE_ALT_SKELETON ? CPS_TYPE_ALT_SKELETON : CPS_TYPE_SKELETON;
}

// The body that a player is shown in: his own, or where that lacks a file the next that doesn't.
struct CpsBody {
    uint32_t race;
    ECharSex sex;
    uint32_t profession;

    static CpsBody Find(uint32_t appearance, ECpsType skeletonType);

    // Of the first in the list; 0 for none.
    uint32_t GetId(ECpsType type) const;
    FileId GetGeometry(ECpsType type) const;

    uint32_t ChooseFace(uint32_t appearance) const;
    uint32_t ChooseHair(uint32_t appearance) const;
    GrColorAdjust ChooseHairColor(uint32_t appearance) const;
    GrColorAdjust ChooseSkinColor(uint32_t appearance) const;
    float GetScale(uint32_t appearance) const;
};

constexpr ECpsType CPS_BASE_TYPES[] = {CPS_TYPE_BASE_CHEST, CPS_TYPE_BASE_FEET, CPS_TYPE_BASE_HANDS,
                                       CPS_TYPE_BASE_LEGS};
