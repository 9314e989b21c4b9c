// Trees and bushes with leafy crowns, and firs and ferns with fronds. Colours are dark, since maps double the
// light.
#include "Sandbox/Content/Cover/CoverFiles.h"
#include "Sandbox/Content/Cover/PlantCanvas.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Foliage.h"

namespace {

constexpr uint32_t UNREDUCED = MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION;
constexpr float GOLDEN_ANGLE = 2.4f;
constexpr float BARK_SIZE = 90;  // the length after which it repeats

struct Tree {
    ECoverModel model;
    const char* name;
    float height, crownBottom, crownRadius;
    float trunkRadius;         // 0: a bush
    uint32_t clumps;           // 0: a fir
    ECoverModel leaves, bark;  // the models whose textures it uses
};
constexpr Tree TREES[] = {
    {COVER_BUSH, "Bush", 70, -22, 68, 0, 9, COVER_BUSH, {}},
    {COVER_BROOM, "Broom", 58, -18, 54, 0, 7, COVER_BROOM, {}},
    {COVER_BIRCH, "Birch", 460, 140, 112, 9, 8, COVER_BIRCH, COVER_BIRCH},
    {COVER_YOUNG_OAK, "YoungOak", 390, 120, 150, 13, 7, COVER_OAK, COVER_OAK},
    {COVER_YOUNG_FIR, "YoungFir", 400, 70, 120, 10, 0, COVER_FIR, COVER_OAK},
    {COVER_OAK, "Oak", 660, 190, 300, 27, 13, COVER_OAK, COVER_OAK},
    {COVER_FIR, "Fir", 720, 140, 195, 19, 0, COVER_FIR, COVER_OAK},
};

Coord3f Outward(float radians) { return {std::cos(radians), std::sin(radians), 0}; }

// Distributes clumps on an egg shape, in a spiral from top to bottom.
TArray<FoliageClump> GetClumps(const Tree& tree) {
    const float depth = tree.height - tree.crownBottom;
    const float radius =
        std::cbrt(0.45f * tree.crownRadius * tree.crownRadius * depth / float(tree.clumps)) * 1.02f;
    TArray<FoliageClump> clumps;
    for (uint32_t i = 0; i < tree.clumps; ++i) {
        const float down = std::pow(float(i) / float(tree.clumps - 1), 0.7f),
                    chance = NoiseHash(i, 0, tree.model);
        const float out =
            (tree.crownRadius - 0.8f * radius) * std::sin(0.1f + 1.85f * down) * (0.85f + 0.3f * chance);
        clumps.Add({Outward(GOLDEN_ANGLE * float(i)) * out +
                        AXIS_UP * PaintMix(tree.height - radius, tree.crownBottom + 0.8f * radius, down),
                    radius * (1.12f - 0.3f * chance)});
    }
    return clumps;
}

Mesh MakeWood(const Tree& tree) {
    const float r = tree.trunkRadius, top = 0.85f * tree.height, bend = tree.clumps ? 0.5f * r : 0;
    const LoftStyle trunk = {
        .section = OutlineCircle(7), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI};
    const LoftStyle limb = {
        .section = OutlineCircle(4), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI};
    Mesh wood = ShapeLoft({{At(0, 0, -2 * r), 1.9f * r},
                           {At(0, 0, r), 1.2f * r},
                           {At(bend, 0, 0.6f * tree.crownBottom + r), 0.92f * r},
                           {At(-bend, bend, 0.5f * tree.height), 0.65f * r},
                           {At(0, 0, top), 0.15f * r}},
                          trunk);
    if (tree.clumps) {
        wood += ShapeLoft({{At(0.2f * r, 0, 2.2f * r), 0.55f * r},
                           {At(1.3f * r, 0, 0.4f * r), 0.5f * r},
                           {At(2.8f * r, 0.5f * r, -0.6f * r), 0.15f * r}},
                          limb)
                    .Around(AXIS_UP, 4);
        for (const auto& [middle, radius] : GetClumps(tree)) {
            if (-middle.z > 0.7f * tree.height) continue;
            const Coord3f fork = At(0, 0, -0.6f * middle.z);
            wood += ShapeLoft({{fork, 0.5f * r},
                               {(fork + middle) * 0.5f + At(0, 0, -0.1f * radius), 0.33f * r},
                               {middle, 0.12f * r}},
                              limb);
        }
    }
    return wood.Changed([&](MeshVertex& vertex) {
        vertex.uv = {vertex.form.x / (4 * r), vertex.form.y / BARK_SIZE};
    });
}

// A frond from the origin along +x, which bends down by `droop`. Its edges are lower than its middle.
Mesh MakeFrond(float length, float width, float slope, float droop, uint32_t steps) {
    const auto point = [&](Coord2f at) {
        const float along = 1 - at.y, across = at.x - 0.5f;
        return At(along * length, across * width,
                  length * along * (slope - droop * along) - 0.55f * width * std::abs(across));
    };
    return ShapeSurface({2, steps}, point).Mapped().Changed([&](MeshVertex& vertex) {
        const Coord3f out = MathNormalize(Coord3f{vertex.position.x, vertex.position.y, 0});
        vertex.normal = MathNormalize(out + AXIS_UP * 0.8f);
    });
}

Mesh MakeBoughs(const Tree& tree) {
    const int32_t count = MathRoundToInt(22 + tree.height / 11);
    Mesh boughs;
    for (int32_t i = 0; i < count; ++i) {
        const float down = std::pow(float(i) / float(count), 0.85f), chance = NoiseHash(i, 0, tree.model);
        const float length = tree.crownRadius * (0.14f + 0.9f * down) * (0.85f + 0.3f * chance);
        const float height = PaintMix(0.97f * tree.height, tree.crownBottom + 0.4f * tree.crownRadius, down);
        boughs += MakeFrond(length, 0.8f * length + 10, PaintMix(-1.3f, -0.45f, std::sqrt(down)), -0.12f, 2)
                      .Turned(AXIS_UP, GOLDEN_ANGLE * float(i))
                      .Moved(AXIS_UP * height);
    }
    return boughs;
}

ByteArray MakeTree(const Tree& tree) {
    const Coord3f middle = AXIS_UP * PaintMix(tree.crownBottom, tree.height, 0.3f);
    const Mesh crown = tree.clumps ? FoliageCrown(GetClumps(tree), middle, tree.trunkRadius > 0 ? 15 : 11)
                                   : MakeBoughs(tree);
    ModelDesc model = {.meshes = {{crown, LookCutOut(CoverGetTexture(tree.leaves)), UNREDUCED}},
                       .costLimits = {1.5f, 4},
                       .allowsImpostors = true};
    if (tree.trunkRadius > 0) model.meshes.Add({MakeWood(tree), LookPainted(CoverGetBark(tree.bark))});
    model.SetObstacle(tree.trunkRadius > 0 ? 1.4f * tree.trunkRadius : 0.55f * tree.crownRadius, tree.height);
    if (tree.model == COVER_OAK || tree.model == COVER_FIR) {
        Outline trunk = OutlineCircle(5);
        for (Coord2f& corner : trunk) corner *= tree.trunkRadius;
        model.AddSolid(trunk, 0, tree.crownBottom);
    }
    return ModelWrite(model);
}

ByteArray MakeFern() {
    Mesh fern;
    for (int32_t i = 0; i < 10; ++i) {
        const float age = float(i) / 10;
        fern += MakeFrond(PaintMix(26, 50, age), 20, PaintMix(2.8f, 1.3f, age), PaintMix(1.3f, 1.0f, age), 3)
                    .Turned(AXIS_UP, GOLDEN_ANGLE * float(i));
    }
    return ModelWrite({.meshes = {{fern, LookCutOut(CoverGetTexture(COVER_FERN))}}});
}

// Side shoots along a rib, from bottom to top. Calls `shoot` with both ends of each, and its relative height.
template <class Shoot>
void Feather(CPlantCanvas& canvas, int32_t pairs, float sweep, Shoot&& shoot) {
    const Coord2f size = canvas.GetSize();
    for (int32_t i = 2 * pairs; i-- > 0;) {
        const float along = float(i) / float(2 * pairs), side = i % 2 ? 1 : -1;
        const float reach = 0.44f * size.x * std::sin(MATH_PI * std::pow(0.06f + 0.9f * along, 0.75f)) *
                            canvas.Pick(0.85f, 1);
        const Coord2f from = {0, size.y * (0.04f + 0.87f * along)};
        shoot(from, from + Coord2f{side, sweep + 0.5f * along} * reach, along);
    }
}

ByteArray MakeFernFrond() {
    constexpr PaintColor DARK = PaintRgb(0x2A4C26), LIGHT = PaintRgb(0x547A34);
    CPlantCanvas canvas({64, 128}, PaintMix(DARK, LIGHT, 0.5f), 1);
    Feather(canvas, 15, 0.25f, [&](Coord2f from, Coord2f to, float along) {
        canvas.Leaf(from, to, 3.1f - 1.4f * along, PaintMix(DARK, LIGHT, 0.5f * along),
                    PaintMix(DARK, LIGHT, 0.5f + 0.5f * along));
    });
    canvas.Leaf({0, 0}, {0, 124}, 1.2f, DARK, LIGHT);
    return canvas.Finish(GR_FORMAT_DXT5);
}

ByteArray MakeFirBough() {
    constexpr PaintColor DARK = PaintRgb(0x12271D), LIGHT = PaintRgb(0x395931);
    CPlantCanvas canvas({256, 256}, PaintMix(DARK, LIGHT, 0.4f), 1);
    const auto twig = [&](Coord2f from, Coord2f to, float along) {
        const Coord2f way = MathNormalize(to - from), side = {way.y, -way.x};
        canvas.Leaf(from, to, 7, DARK, PaintMix(DARK, LIGHT, 0.4f));
        for (float at = 0, length = MathLength(to - from); at < length; at += 1.1f) {
            const PaintColor color = PaintMix(
                DARK, LIGHT, std::min(0.45f * along + 0.55f * at / length + canvas.Pick(-0.1f, 0.2f), 1.1f));
            canvas.Leaf(from + way * at, from + way * (at + 9) + side * canvas.Pick(-12, 12), 1.5f,
                        color * 0.85f, color);
        }
    };
    Feather(canvas, 9, 0.45f, twig);
    twig({0, 4}, {0, 243}, 0.7f);
    return canvas.Finish(GR_FORMAT_DXT5);
}

ByteArray MakeSprays(uint32_t sunny, uint32_t shady, float leafSize, uint32_t side,
                     std::optional<uint32_t> blossom = {}) {
    CCanvas canvas = FoliagePaintSprays(PaintRgb(sunny), PaintRgb(shady), leafSize, side);
    for (int32_t i = 0; blossom && i < 60; ++i) {
        const Coord3f at = Outward(GOLDEN_ANGLE * float(i)) * (0.75f * std::sqrt(NoiseHash(i, 0, 1)));
        canvas.Brush().Mark(SdfCircle({at.x, at.y}, 0.05f),
                            PaintLit(PaintRgb(*blossom), 0.5f * NoiseHash(i, 1, 1) - 0.25f));
    }
    return TextureFileMakeCutOut(canvas.Finish(), GR_FORMAT_DXT5);
}

ByteArray MakeBark(PaintTexel (*paint)(Coord2f at)) {
    CCanvas canvas({128, 128});
    canvas.Fill(paint);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

PaintTexel PaintFurrows(Coord2f at) {
    const NoiseStone plate = NoiseStones(at + Coord2f{0.04f * NoiseSmooth(at, {6, 6}, 3), 0}, {11, 2}, 1);
    const float ridge = PaintStep(0, 0.4f, plate.edge);
    const PaintColor bark =
        PaintMix(PaintRgb(0x4C3C2C), PaintRgb(0x47492F), PaintStep(0.5f, 0.8f, NoiseLayered(at, {3, 2}, 2)));
    return {PaintLit(bark, 0.5f * ridge + 0.2f * plate.id + 0.3f * NoiseLayered(at, {32, 8}, 4, 2) - 0.7f), 1,
            ridge};
}

PaintTexel PaintBirchBark(Coord2f at) {
    const float scar = PaintStep(0.62f, 0.72f, NoiseLayered(at, {3, 14}, 1, 3));
    return {PaintMix(PaintRgb(0x8D8A80) * (0.85f + 0.15f * NoiseLayered(at, {2, 24}, 2, 2)),
                     PaintRgb(0x2C2722), scar)};
}

}  // namespace

TArray<TerrainCaster> CoverGetTreeCasters(FileId model) {
    const Tree* tree = std::ranges::find(TREES, model, &Tree::model);
    if (tree == std::end(TREES)) return {};
    TArray<TerrainCaster> casters = {{tree->clumps ? TERRAIN_CASTER_CROWN : TERRAIN_CASTER_CONE,
                                      {},
                                      {0.85f * tree->crownRadius, 0},
                                      tree->crownBottom,
                                      tree->height}};
    if (tree->trunkRadius > 0)
        casters.Add({TERRAIN_CASTER_POST, {}, {tree->trunkRadius, 0}, 0, tree->height / 2});
    return casters;
}

void CoverListTrees(CCatalog& catalog) {
    for (const Tree& tree : TREES)
        catalog.Add(tree.model, StrPrintf("Cover/%s", tree.name), [&] { return MakeTree(tree); });
    catalog.Add(COVER_FERN, "Cover/Fern", MakeFern);
    catalog.Add(CoverGetTexture(COVER_FERN), "Cover/FernFrond", MakeFernFrond);
    catalog.Add(CoverGetTexture(COVER_FIR), "Cover/FirBough", MakeFirBough);
    catalog.Add(CoverGetTexture(COVER_BUSH), "Cover/BushLeaves",
                [] { return MakeSprays(0x395B25, 0x2B4C22, 0.8f, 128); });
    catalog.Add(CoverGetTexture(COVER_BROOM), "Cover/BroomLeaves",
                [] { return MakeSprays(0x425B22, 0x324C20, 0.65f, 128, 0x978022); });
    catalog.Add(CoverGetTexture(COVER_BIRCH), "Cover/BirchLeaves",
                [] { return MakeSprays(0x5B722A, 0x426027, 0.55f, 256); });
    catalog.Add(CoverGetTexture(COVER_OAK), "Cover/OakLeaves",
                [] { return MakeSprays(0x3E5E22, 0x2B4C22, 0.55f, 256); });
    catalog.Add(CoverGetBark(COVER_OAK), "Cover/OakBark", [] { return MakeBark(PaintFurrows); });
    catalog.Add(CoverGetBark(COVER_BIRCH), "Cover/BirchBark", [] { return MakeBark(PaintBirchBark); });
}
