// The outfits of people. An outfit has five functions, each of which makes one piece for any body, plain or
// grand.
#pragma once

#include "Sandbox/Content/People/Dress/Garments.h"

// The sound of a blow, as a model's class flags.
enum EOutfitMaterial : uint32_t {
    OUTFIT_PADDED = 0x8,
    OUTFIT_METAL = 0x10,
    OUTFIT_MAIL = 0x800,
    OUTFIT_CLOTH = 0x4000,
};

using OutfitCutter = Part (*)(const Body& body, bool isGrand);
struct Outfit {
    const char* name;
    OutfitCutter feet, legs, hands, chest, head;  // null if there is no such piece
    std::array<EOutfitMaterial, OUTFIT_GRADES> materials;
    // Whether the headgear replaces the hair.
    std::array<bool, OUTFIT_GRADES> coversHair = {false, true};
};
extern const Outfit OUTFIT_BARE, OUTFIT_MASON, OUTFIT_DROVER, OUTFIT_GLAZIER, OUTFIT_LAMPLIGHTER,
    OUTFIT_KILNWRIGHT, OUTFIT_WEAVER, OUTFIT_FOWLER, OUTFIT_TIDEWARDEN, OUTFIT_CUTLER, OUTFIT_BELLRINGER,
    OUTFIT_MOTLEY, OUTFIT_EFFIGY, OUTFIT_SMOCK;

std::string OutfitGetName(EPeopleOutfit outfit);
bool OutfitHas(EPeopleOutfit outfit, ECompositeComponent component);
Part OutfitCut(const Body& body, EPeopleOutfit outfit, ECompositeComponent component);
bool OutfitCoversHair(EPeopleOutfit outfit);
EOutfitMaterial OutfitGetMaterial(EPeopleOutfit outfit);
