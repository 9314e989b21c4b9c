// Materials of clothes, with trims, stitches and rivets. Dyeable areas are painted in the colour that the
// client's dyes start from.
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
// Panes in many colours, set in lead.
Finish FabricLeadedGlass(float paneSize);
// A flame behind glass, or embers.
Finish FabricGlow();

// The edges of a mesh that is wrapped around a limb.
enum EFabricEdges : uint32_t {
    FABRIC_BOTTOM = 0x1,
    FABRIC_TOP = 0x2,
    FABRIC_START = 0x4,  // the start of its arc
    FABRIC_END = 0x8,
    FABRIC_RIMS = FABRIC_BOTTOM | FABRIC_TOP,
    FABRIC_ALL = FABRIC_RIMS | FABRIC_START | FABRIC_END,
};

// `over` covers `under` where the distance is negative, with a light edge and a shadow.
using FabricShape = std::function<float(const SurfacePoint&)>;
Finish FabricOver(Finish under, Finish over, FabricShape distance);
// `over` covers the area below a height, or a band around one.
Finish FabricBelow(Finish under, Finish over, float height);
Finish FabricBanded(Finish under, Finish over, float height, float width);
// `inner` covers a strip down the front, with `trim` on both sides. `halfWidths` gives half its width by
// height.
Finish FabricOpened(Finish finish, Finish inner, Finish trim, Outline halfWidths);
Finish FabricStriped(Finish under, Finish over, float pitch);
Finish FabricLozenged(Finish under, Finish over, float pitch);
// Waves along the bottom edge.
Finish FabricWaved(Finish under, Finish over, float height);
Finish FabricEdged(Finish finish, Finish trim, float width, uint32_t edges = FABRIC_RIMS);
Finish FabricStitched(Finish finish, float inset, uint32_t edges = FABRIC_RIMS);
Finish FabricRiveted(Finish finish, float inset, uint32_t edges = FABRIC_BOTTOM);
// A row of embroidered diamonds.
Finish FabricEmbroidered(Finish finish, const PaintColor& thread, float inset, float size,
                         uint32_t edges = FABRIC_BOTTOM);
// Plates or straps that overlap the next lower ones.
Finish FabricLapped(Finish finish, float pitch, float slant = 0);
Finish FabricScaled(Finish finish, float size);
Finish FabricQuilted(Finish finish, float pitch);
Finish FabricBricked(Finish finish, float height);

inline float FabricHeight(const SurfacePoint& point) { return -point.position.z; }
