#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

struct Graded {
    const Outfit& outfit;
    EOutfitGrade grade = OUTFIT_STARTER;
};

Graded Find(EPeopleOutfit outfit) {
    constexpr const Outfit* PROFESSIONS[CHAR_PROFESSIONS - 1] = {
        &OUTFIT_MASON,  &OUTFIT_DROVER, &OUTFIT_GLAZIER,    &OUTFIT_LAMPLIGHTER, &OUTFIT_KILNWRIGHT,
        &OUTFIT_WEAVER, &OUTFIT_FOWLER, &OUTFIT_TIDEWARDEN, &OUTFIT_CUTLER,      &OUTFIT_BELLRINGER};
    switch (outfit) {
        case PEOPLE_BARE: return {OUTFIT_BARE};
        case PEOPLE_MOTLEY: return {OUTFIT_MOTLEY};
        case PEOPLE_EFFIGY: return {OUTFIT_EFFIGY};
        case PEOPLE_SMOCK: return {OUTFIT_SMOCK};
        default:
            return {*PROFESSIONS[(outfit - 1) / OUTFIT_GRADES], EOutfitGrade{(outfit - 1) % OUTFIT_GRADES}};
    }
}

OutfitCutter GetCutter(const Outfit& outfit, ECompositeComponent component) {
    switch (component) {
        case COMPOSITE_FEET: return outfit.feet;
        case COMPOSITE_LEGS: return outfit.legs;
        case COMPOSITE_HANDS: return outfit.hands;
        case COMPOSITE_CHEST: return outfit.chest;
        default: return outfit.head;
    }
}

}  // namespace

std::string OutfitGetName(EPeopleOutfit outfit) {
    return std::string(Find(outfit).grade == OUTFIT_GRAND ? "Grand" : "") + Find(outfit).outfit.name;
}

bool OutfitHas(EPeopleOutfit outfit, ECompositeComponent component) {
    return GetCutter(Find(outfit).outfit, component);
}

Part OutfitCut(const Body& body, EPeopleOutfit outfit, ECompositeComponent component) {
    return GetCutter(Find(outfit).outfit, component)(body, Find(outfit).grade == OUTFIT_GRAND);
}

bool OutfitCoversHair(EPeopleOutfit outfit) { return Find(outfit).outfit.coversHair[Find(outfit).grade]; }
EOutfitMaterial OutfitGetMaterial(EPeopleOutfit outfit) {
    return Find(outfit).outfit.materials[Find(outfit).grade];
}
