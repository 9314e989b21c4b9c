// The crowns of trees and bushes: round clumps of cards with sprays of leaves.
//
//     tree.meshes.Add({FoliageCrown(clumps, At(0, 0, 190)), LookCutOut(LEAVES)});
//     return TextureFileMakeCutOut(FoliagePaintSprays(sunny, shady).Finish(), GR_FORMAT_DXT5);
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Shape/Shapes.h"

// A spray of leaves that faces +y. It bends around the ball under it, since a flat card would look like a
// streak where it's seen edge-on.
Mesh FoliageCard(float size, float ballRadius);

struct FoliageClump {
    Coord3f middle;
    float radius;
};
// The cards are lit like the round clumps that they represent, not as flat surfaces. `middle` is the centre
// of the whole crown.
Mesh FoliageCrown(std::span<const FoliageClump> clumps, const Coord3f& middle, int32_t cardsPerClump = 20);

// Two sprays next to each other: one in the sun, and one for the shaded underside. Smaller leaves are more
// numerous.
CCanvas FoliagePaintSprays(const PaintColor& sunny, const PaintColor& shady, float leafSize = 1,
                           uint32_t side = 128);
