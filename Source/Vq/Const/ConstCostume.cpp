#include "Vq/Const/ConstCostume.h"

#include <algorithm>

#include "Base/Rtl/Assert.h"

namespace {

constexpr uint32_t FIRST_BODY_MODEL = 1000, FIRST_HAT_MODEL = 2000;

// Sets that hide the head or face. Their items have ids apart from the others.
struct HidingSet {
    uint32_t set, item;
};
constexpr HidingSet HOODED_BODY = {15, 2801};
constexpr HidingSet MASKS[] = {{10, 2784}, {12, 2795}, {13, 2804}, {16, 3548}, {17, 3668}};

const HidingSet* FindMask(uint32_t set) {
    const HidingSet* mask = std::ranges::find(MASKS, set, &HidingSet::set);
    return mask == std::end(MASKS) ? nullptr : mask;
}

}  // namespace

uint32_t ConstCostumeGetBodyModel(uint32_t set, EOutfitPiece piece, uint32_t profession) {
    ASSERT(set - 1 < COSTUME_BODY_COUNT && piece < OUTFIT_HEAD && profession < COSTUME_PROFESSIONS);
    if (set == HOODED_BODY.set && piece == OUTFIT_CHEST && !profession) return HOODED_BODY.item;
    return FIRST_BODY_MODEL + ((set - 1) * COSTUME_PROFESSIONS + profession) * OUTFIT_HEAD + piece;
}

uint32_t ConstCostumeGetHatModel(uint32_t set, uint32_t profession) {
    ASSERT(set - 1 < COSTUME_HAT_COUNT && profession < COSTUME_PROFESSIONS);
    if (const HidingSet* mask = FindMask(set); mask && !profession) return mask->item;
    return FIRST_HAT_MODEL + (set - 1) * COSTUME_PROFESSIONS + profession;
}

uint32_t ConstCostumeFindBodySet(uint32_t model, uint32_t profession) {
    for (uint32_t set = 1; set <= COSTUME_BODY_COUNT; ++set)
        if (ConstCostumeGetBodyModel(set, OUTFIT_CHEST, profession) == model) return set;
    return 0;
}

uint32_t ConstCostumeFindHatSet(uint32_t model, uint32_t profession) {
    for (uint32_t set = 1; set <= COSTUME_HAT_COUNT; ++set)
        if (ConstCostumeGetHatModel(set, profession) == model) return set;
    return 0;
}

uint32_t ConstCostumeGetBodyAura(uint32_t set) {
    ASSERT(set - 1 < COSTUME_BODY_COUNT);
    return COSTUME_AURA_NONE;
}

uint32_t ConstCostumeGetHatAura(uint32_t set) {
    ASSERT(set - 1 < COSTUME_HAT_COUNT);
    constexpr struct { uint32_t set, aura; } GLOWING[] = {{11, 41}, {49, 43}, {50, 42}};
    for (const auto& hat : GLOWING)
        if (hat.set == set) return hat.aura;
    return COSTUME_AURA_NONE;
}

bool ConstCostumeBodyHidesHead(uint32_t set) { return set == HOODED_BODY.set; }
bool ConstCostumeHatHidesFace(uint32_t set) { return FindMask(set); }
