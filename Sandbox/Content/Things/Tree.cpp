// A broadleaved tree: a trunk with roots and boughs, and a crown of cards with sprays of leaves.
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Foliage.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr Coord3f FORK = At(4, 0, 95), CROWN = At(0, 0, 190);
constexpr FoliageClump CLUMPS[] = {{At(-4, 4, 245), 58},    {At(72, 14, 180), 52}, {At(-64, 38, 188), 54},
                                   {At(-24, -70, 172), 50}, {At(18, 70, 160), 42}, {At(40, -44, 215), 44}};

CSculpture SculptWood() {
    const LoftStyle limb = {
        .section = OutlineCircle(6), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI};
    Mesh wood = ShapeLoft(
        {{At(0, 0, -8), 19}, {At(0, 0, 20), 14}, {At(-4, 2, 58), 11.5f}, {FORK, 12}, {At(2, 0, 125), 6}},
        {.steps = 2, .isCapped = false});
    wood += ShapeLoft({{At(4, 0, 32), 7}, {At(17, 2, 8), 7}, {At(38, 8, -5), 2}}, limb).Around(AXIS_UP, 5);
    for (const auto& [middle, radius] : CLUMPS)
        wood += ShapeLoft(
            {{FORK + At(0, 0, -14), 8}, {(FORK + middle) * 0.5f + At(0, 0, -10), 5.5f}, {middle, 2}}, limb);
    return CSculpture().Add(wood.Roughened(18, 1.2f), FinishWood(PaintRgb(0x7A5C42), 2.5f));
}

Mesh Crown() { return FoliageCrown(CLUMPS, CROWN); }

ByteArray MakeLeaves() {
    return TextureFileMake(FoliagePaintSprays(PaintRgb(0x68A23C), PaintRgb(0x4E8C3C)).Finish(),
                           GR_FORMAT_DXT5);
}

ByteArray MakeTree() {
    ModelDesc tree = {.costLimits = {1.5f, 4}, .allowsImpostors = true};
    tree.meshes = {{SculptWood().GetMesh(), LookPainted(THINGS_TREE_BARK)},
                   {Crown(), LookCutOut(THINGS_TREE_LEAVES),
                    MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION}};
    Outline trunk = OutlineCircle(6);
    for (Coord2f& corner : trunk) corner *= 20;
    tree.AddOutline(trunk);
    tree.AddSolid(trunk, 0, -FORK.z);
    return ModelWrite(tree);
}

}  // namespace

void TreeListFiles(CCatalog& catalog) {
    catalog.Add(THINGS_TREE, "Things/Tree", MakeTree);
    catalog.Add(THINGS_TREE_BARK, "Things/TreeBark", [] {
        return TextureFileMake(SculptWood().AddOccluder(Crown()).Bake({.occlusion = 0.7f}).Finish(),
                               GR_FORMAT_DXT1);
    });
    catalog.Add(THINGS_TREE_LEAVES, "Things/TreeLeaves", MakeLeaves);
}
