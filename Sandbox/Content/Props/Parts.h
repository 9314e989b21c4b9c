// Parts that several props use. Parts of a wall are built for one that faces +y at y = 0.
#pragma once

#include "Sandbox/Content/Props/Prop.h"

void PartDoor(CProp& prop, EPropTint paint, float halfWidth = 27, float height = 100);

struct PartWindowStyle {
    Stuff frame = STUFF_BEAM;
    std::optional<EPropTint> shutters = {}, flowers = {};
};
// The origin is the middle of the sill.
void PartWindow(CProp& prop, const PartWindowStyle& style = {});
// Stones around an arch that stands on the origin. `proud` is how far they stick out on both sides of the
// wall's face.
void PartArchStones(CProp& prop, float halfWidth, float height, float stoneSize, float proud,
                    Stuff stuff = STUFF_DRESSED);
// An arch of stones, filled with darkness or with glass.
void PartOpening(CProp& prop, float halfWidth, float height, Stuff filling = STUFF_SOOT);
void PartRoundel(CProp& prop, float radius, float height);  // of mosaic

// A roof over a rectangle whose walls end at the origin's height. The ridge is parallel to x.
void PartRoof(CProp& prop, Stuff cover, Coord2f halfSize, float rise, float overhang);
// Round, or with four sides at the same distance from the centre.
void PartSpire(CProp& prop, Stuff cover, float radius, float rise, uint32_t sides = 14);
// Striped cloth that slopes from the height `back` to the height `front`.
void PartAwning(CProp& prop, Coord2f halfSize, float front, float back, EPropTint color, int32_t stripes);
void PartBarrel(CProp& prop, const Coord3f& at);
void PartPot(CProp& prop, const Coord3f& at, float height, EPropTint glaze);

void PartSmoke(CProp& prop, const Coord3f& at, float size);
void PartFire(CProp& prop, const Coord3f& at, float size);
// An ellipsoid of shimmering air. The prop needs PR_FLAG_BENDS_PICTURE.
void PartHeat(CProp& prop, const Coord3f& middle, const Coord3f& radii);
