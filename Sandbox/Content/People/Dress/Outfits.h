// What people wear. An outfit is four functions, each of which cuts one part for any body.
#pragma once

#include "Sandbox/Content/People/Body/Part.h"

using OutfitCutter = Part (*)(const Body& body);
struct Outfit {
    const char* name;
    OutfitCutter chest, hands, legs, feet;
};
extern const Outfit OUTFIT_BARE, OUTFIT_PLATE, OUTFIT_LEATHER, OUTFIT_ROBE;

// It hangs from the shoulders, and shows the whole picture of its slot, whose right edge is at the neck.
ModelClothDesc OutfitMakeCape(const Body& body, ModelLook look);

std::string OutfitGetName(EPeopleOutfit outfit);
bool OutfitHas(EPeopleOutfit outfit, ECompositeComponent component);
Part OutfitCut(const Body& body, EPeopleOutfit outfit, ECompositeComponent component);
// Whether its headgear is worn in place of the hair.
bool OutfitCoversHair(EPeopleOutfit outfit);
// What a blow on it sounds like, as a model's class flags.
uint32_t OutfitGetMaterial(EPeopleOutfit outfit);

// Pieces that several outfits have.

// Round the waist, over the seam there.
Mesh OutfitBelt(const Body& body, float width, float lift);
// It stands round the neck, and may be open in front.
Mesh OutfitCollar(const Body& body, float height, float flare, float fromDegrees = 0);
// A buckle, a brooch or a gem: it lies on the front of the trunk.
Mesh OutfitBoss(const Body& body, const LimbRow& where, Coord2f radii, uint32_t sides);
// What hangs from the waist: it stands off from the hips by `lift`, and widens by `flare` for each unit down.
Limb OutfitSkirt(const Body& body, float lift, float flare);
