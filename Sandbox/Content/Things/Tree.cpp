// A broadleaf tree: a trunk with roots and boughs, and a crown of cards that carry sprays of leaves.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr Coord3f FORK = At(4, 0, 95), CROWN = At(0, 0, 190);
struct Clump {
    Coord3f middle;
    float radius;
};
constexpr Clump CLUMPS[] = {{At(-4, 4, 245), 58}, {At(72, 14, 180), 52}, {At(-64, 38, 188), 54}, {At(-24, -70, 172), 50}, {At(18, 70, 160), 42}, {At(40, -44, 215), 44}};

CSculpture SculptWood() {
    const LoftStyle limb = {.section = OutlineCircle(6), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI};
    Mesh wood = ShapeLoft({{At(0, 0, -8), 19}, {At(0, 0, 20), 14}, {At(-4, 2, 58), 11.5f}, {FORK, 12}, {At(2, 0, 125), 6}}, {.steps = 2, .isCapped = false});
    wood += ShapeLoft({{At(4, 0, 32), 7}, {At(17, 2, 8), 7}, {At(38, 8, -5), 2}}, limb).Around(AXIS_UP, 5);
    for (const auto& [middle, radius] : CLUMPS) wood += ShapeLoft({{FORK + At(0, 0, -14), 8}, {(FORK + middle) * 0.5f + At(0, 0, -10), 5.5f}, {middle, 2}}, limb);
    return CSculpture().Add(wood.Roughened(18, 1.2f), FinishWood(PaintRgb(0x7A5C42), 2.5f));
}

// The cards are lit as the round clumps that they stand for, and not as the flat things that they are.
Mesh Crown() {
    Mesh crown;
    for (int32_t seed = 0; const auto& [middle, radius] : CLUMPS)
        for (int32_t card = 0; card < 20; ++card, ++seed) {
            const auto chance = [&](int32_t what) { return 2 * NoiseHash(seed, what, 9) - 1; };
            const float height = 1 - float(card) / 10.5f, radians = 2.4f * float(seed);
            const Coord3f out = AXIS_UP * height + Coord3f{std::cos(radians), std::sin(radians), 0} * std::sqrt(1 - height * height);
            const Turn turn = TurnBetween(AXIS_FORWARD, out + Coord3f{chance(0), chance(1), chance(2)} * 0.35f) * TurnAbout(AXIS_FORWARD, 3 * chance(3));
            const auto dome = [size = 1.2f * radius](Coord2f at) { return At(0.5f - at.x, -0.55f * MathLengthSq(at - Coord2f{0.5f, 0.5f}), 0.5f - at.y) * size; };
            crown += ShapeSurface({2, 2}, dome).Mapped().Turned(turn).Moved(middle + out * ((0.85f + 0.12f * chance(4)) * radius))
                         .Changed([&, middle = middle](MeshVertex& vertex) {
                             vertex.normal = MathNormalize(MathNormalize(vertex.position - middle) + MathNormalize(vertex.position - CROWN) * 0.7f);
                             vertex.uv.x = (vertex.uv.x + (height < -0.1f ? 1 : 0)) / 2;
                         });
        }
    return crown;
}

// Two sprays: one in the sun, and one for the shade underneath. The leaves that lie on top are lighter.
ByteArray MakeLeaves() {
    constexpr int32_t LEAVES = 70;
    const Sdf leaf = SdfCircle({0.13f, 0}, 0.22f) & SdfCircle({-0.13f, 0}, 0.22f);
    CCanvas canvas({256, 128}, {2, 1});
    for (const auto& [cell, green] : {std::pair(0u, PaintRgb(0x68A23C)), {1u, PaintRgb(0x4E8C3C)}}) {
        CBrush brush = canvas.Brush(cell);
        brush.Each([&](Coord2f, PaintTexel& texel) { texel.color = PaintLit(green, -0.3f); });
        for (int32_t i = 0; i < LEAVES; ++i) {
            const float inwards = float(i) / LEAVES, radians = 2.4f * float(i), chance = NoiseHash(i, 0, cell);
            const Coord2f at = Coord2f{std::cos(radians), std::sin(radians)} * ((0.65f + 0.15f * chance) * std::sqrt(1 - inwards));
            const Sdf shape = SdfPlaced(leaf, at, 1, radians + 1 + chance);
            brush.Mark(SdfGrown(shape, 0.015f), PaintLit(green, -0.45f)).Mark(shape, PaintLit(green, 0.45f * inwards + 0.35f * NoiseHash(i, 1, cell) - 0.35f));
        }
    }
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

ByteArray MakeTree() {
    ModelDesc tree = {.costLimits = {1.5f, 4}, .allowsImpostors = true};
    tree.meshes = {{SculptWood().GetMesh(), LookPainted(THINGS_TREE_BARK)},
                   {Crown(), LookCutOut(THINGS_TREE_LEAVES), MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION}};
    Outline trunk = OutlineCircle(6);
    for (Coord2f& corner : trunk) corner *= 20;
    tree.AddOutline(trunk);
    tree.AddSolid(trunk, 0, -FORK.z);
    return ModelWrite(tree);
}

}  // namespace

void TreeListFiles(CCatalog& catalog) {
    catalog.Add(THINGS_TREE, "Things/Tree", MakeTree);
    catalog.Add(THINGS_TREE_BARK, "Things/TreeBark", [] { return TextureFileMake(SculptWood().AddOccluder(Crown()).Bake({.occlusion = 0.7f}).Finish(), GR_FORMAT_DXT1); });
    catalog.Add(THINGS_TREE_LEAVES, "Things/TreeLeaves", MakeLeaves);
}
