// What clothes are made of, and the trims, stitches and rivets on them. What takes dye is painted
// in the one colour that dyes start from.
//
//     const Finish hem = FabricEdged(FabricDyedCloth(), FabricMetal(PAINT_GOLD), 0.8f, FABRIC_BOTTOM);
#pragma once

#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Shape/Shapes.h"

constexpr PaintColor FABRIC_LINEN = PaintRgb(0xCDBE9E), FABRIC_TAN = PaintRgb(0x8C5830),
                     FABRIC_HIDE = PaintRgb(0x553624), FABRIC_SOOT = PaintRgb(0x35302F),
                     FABRIC_THREAD = PaintRgb(0xF0C454);

enum EFabricFolds { FABRIC_HANGS, FABRIC_PLEATED, FABRIC_WRINKLES };
Finish FabricCloth(const PaintColor& color, EFabricFolds folds = FABRIC_HANGS);
Finish FabricDyedCloth(float brightness = 1, EFabricFolds folds = FABRIC_HANGS);
Finish FabricDyedLeather(float brightness = 1);
Finish FabricDyedEnamel();
Finish FabricLeather(const PaintColor& color);
Finish FabricMetal(const PaintColor& color);
Finish FabricMail();
// Panes of many colours, in lead.
Finish FabricLeadedGlass(float paneSize);
// A flame behind glass, or embers.
Finish FabricGlow();

// Of a mesh that was wrapped round a limb.
enum EFabricEdges : uint32_t {
    FABRIC_BOTTOM = 0x1,
    FABRIC_TOP = 0x2,
    FABRIC_START = 0x4,  // of its arc
    FABRIC_END = 0x8,
    FABRIC_RIMS = FABRIC_BOTTOM | FABRIC_TOP,
    FABRIC_ALL = FABRIC_RIMS | FABRIC_START | FABRIC_END,
};

// The second lies on the first where the distance is negative, with a light edge, and throws a shadow.
using FabricShape = std::function<float(const SurfacePoint&)>;
Finish FabricOver(Finish under, Finish over, FabricShape distance);
// The second up to a height, and in a band about one.
Finish FabricBelow(Finish under, Finish over, float height);
Finish FabricBanded(Finish under, Finish over, float height, float width);
// The second down the front, between strips of trim: so far to each side, by the height.
Finish FabricOpened(Finish finish, Finish inner, Finish trim, Outline halfWidths);
Finish FabricStriped(Finish under, Finish over, float pitch);
Finish FabricLozenged(Finish under, Finish over, float pitch);
// Breakers along the bottom edge.
Finish FabricWaved(Finish under, Finish over, float height);
Finish FabricEdged(Finish finish, Finish trim, float width, uint32_t edges = FABRIC_RIMS);
Finish FabricStitched(Finish finish, float inset, uint32_t edges = FABRIC_RIMS);
Finish FabricRiveted(Finish finish, float inset, uint32_t edges = FABRIC_BOTTOM);
// A row of diamonds in thread.
Finish FabricEmbroidered(Finish finish, const PaintColor& thread, float inset, float size,
                         uint32_t edges = FABRIC_BOTTOM);
// Plates or straps, each of which overlaps the one below.
Finish FabricLapped(Finish finish, float pitch, float slant = 0);
Finish FabricScaled(Finish finish, float size);
Finish FabricQuilted(Finish finish, float pitch);
Finish FabricBricked(Finish finish, float height);

inline float FabricHeight(const SurfacePoint& point) { return -point.position.z; }
