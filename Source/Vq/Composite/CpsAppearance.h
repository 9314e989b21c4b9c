// Finds the parts and colours for a player's appearance word.
#pragma once

#include "Vq/Composite/CpsApi.h"
#include "Vq/Composite/Data/CpsData.h"

constexpr ECpsType CpsGetSkeletonType(uint32_t createFlags) {
    return createFlags & CPS_CREATE_ALT_SKELETON ? CPS_TYPE_ALT_SKELETON : CPS_TYPE_SKELETON;
}

// The body in which a player is shown: his own, or the next one whose files are complete.
struct CpsBody {
    uint32_t race;
    ECharSex sex;
    uint32_t profession;

    static CpsBody Find(uint32_t appearance, ECpsType skeletonType);

    // The first record of the type; 0 for none.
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
