#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Dress/Fabrics.h"
#include "Sandbox/Content/People/Dress/Outfits.h"

namespace {

const Outfit& Get(EPeopleOutfit outfit) {
    constexpr const Outfit* BY_PROFESSION[] = {
        &OUTFIT_PLATE,   &OUTFIT_LEATHER, &OUTFIT_ROBE,    &OUTFIT_ROBE,  &OUTFIT_LEATHER, &OUTFIT_ROBE,
        &OUTFIT_LEATHER, &OUTFIT_ROBE,    &OUTFIT_LEATHER, &OUTFIT_PLATE, &OUTFIT_ROBE,    &OUTFIT_LEATHER};
    return outfit ? *BY_PROFESSION[(outfit - 1) / OUTFIT_GRADES] : OUTFIT_BARE;
}

}  // namespace

std::string OutfitGetName(EPeopleOutfit outfit) { return Get(outfit).name + std::to_string(outfit); }
bool OutfitHas(EPeopleOutfit outfit, ECompositeComponent component) {
    return outfit || component != COMPOSITE_HEADGEAR;
}
bool OutfitCoversHair(EPeopleOutfit) { return false; }
uint32_t OutfitGetMaterial(EPeopleOutfit) { return 0; }

Part OutfitCut(const Body& body, EPeopleOutfit outfit, ECompositeComponent component) {
    switch (component) {
        case COMPOSITE_CHEST: return Get(outfit).chest(body);
        case COMPOSITE_HANDS: return Get(outfit).hands(body);
        case COMPOSITE_LEGS: return Get(outfit).legs(body);
        case COMPOSITE_FEET: return Get(outfit).feet(body);
        default: break;
    }
    Part part;
    part.dress.Add(HeadGetShape(body).Band({{7.2f, 1.1f}, {7.9f, 1.1f}}, 8, LIMB_HALF).OnBones({BONE_HEAD}),
                   FabricMetal(PAINT_BRASS));
    return part;
}
