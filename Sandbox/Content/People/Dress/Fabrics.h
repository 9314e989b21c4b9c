// What clothes are made of, and the trims, stitches and rivets on them. Only cloth takes dye.
//
//     const Finish hem = FabricEdged(FabricCloth(PAINT_RED), FabricMetal(PAINT_GOLD), 0.8f, FABRIC_BOTTOM);
#pragma once

#include "Sandbox/Content/Shape/Finishes.h"

enum EFabricFolds { FABRIC_HANGS, FABRIC_PLEATED, FABRIC_WRINKLES };
Finish FabricCloth(const PaintColor& color, EFabricFolds folds = FABRIC_HANGS);
Finish FabricLeather(const PaintColor& color);
Finish FabricMetal(const PaintColor& color);
Finish FabricMail();
Finish FabricDyed(Finish finish);
Finish FabricUndyed(Finish finish);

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
Finish FabricEdged(Finish finish, Finish trim, float width, uint32_t edges = FABRIC_RIMS);
Finish FabricStitched(Finish finish, float inset, uint32_t edges = FABRIC_RIMS);
Finish FabricRiveted(Finish finish, float inset, uint32_t edges = FABRIC_BOTTOM);
// A row of diamonds in thread.
Finish FabricEmbroidered(Finish finish, const PaintColor& thread, float inset, float size,
                         uint32_t edges = FABRIC_BOTTOM);
// Plates or straps, each of which overlaps the one below.
Finish FabricLapped(Finish finish, float pitch, float slant = 0);

inline float FabricHeight(const SurfacePoint& point) { return -point.position.z; }
