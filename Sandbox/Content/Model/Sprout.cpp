#include "Sandbox/Content/Model/Sprout.h"

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

constexpr PaintColor ROOT_PALE = PaintRgb(0xF2E3BE), ROOT_PINK = PaintRgb(0xC8487A),
                     LEAF = PaintRgb(0x62A83C);
constexpr Coord3f HAND = At(27, 7, 29);

TArray<ModelBoneDesc> Bones() {
    return {{},
            {SPROUT_ROOT, At(0, 0, 12)},
            {SPROUT_BELLY, At(0, 0, 28)},
            {SPROUT_HEAD, At(0, 0, 48)},
            {SPROUT_HEAD, At(-14, 0, 28)},
            {SPROUT_HEAD, At(14, 0, 28)}};
}

// Vertices on the rings between two bones follow both, which keeps bends round.
void Skin(MeshVertex& vertex) {
    const float height = -vertex.position.z;
    vertex.bones = height < 7    ? MeshBones{SPROUT_ROOT}
                   : height < 12 ? MeshBones{SPROUT_ROOT, SPROUT_BELLY}
                   : height < 20 ? MeshBones{SPROUT_BELLY}
                   : height < 26 ? MeshBones{SPROUT_BELLY, SPROUT_HEAD}
                                 : MeshBones{SPROUT_HEAD};
}

PaintTexel PaintBody(const SurfacePoint& point) {
    const Coord2f face = {std::abs(point.position.x), -point.position.z};
    const float blush = PaintStep(33, 45, face.y + 1.5f * std::sin(point.fraction.x * 14 * MATH_PI));
    PaintTexel texel = FinishPlain(PaintMix(ROOT_PALE, ROOT_PINK, blush), 6)(point);
    if (point.position.y < 0) return texel;
    const auto mark = [&](const PaintColor& color, float distance) {
        texel.color = PaintMix(texel.color, color, FinishInside(point, distance));
    };
    texel.color =
        PaintMix(texel.color, ROOT_PINK, 0.45f * PaintStep(4, 1, MathLength(face - Coord2f{10, 25.5f})));
    mark(PAINT_INK, MathLength(Coord2f{(face.x - 6) * 1.3f, face.y - 30}) - 2.8f);
    mark(PAINT_WHITE, MathLength(Coord2f{std::abs(point.position.x - 0.6f) - 6, face.y - 31.1f}) - 0.8f);
    mark(PaintLit(ROOT_PINK, -0.7f),
         std::max(std::abs(MathLength(face - Coord2f{0, 27.5f}) - 4) - 0.45f, face.y - 25));
    return texel;
}

PaintTexel PaintLeaf(const SurfacePoint& point) {
    const float fromRib = std::abs(std::abs(point.fraction.x - 0.5f) - 0.25f) * 4;
    const float vein = std::max(PaintStep(0.16f, 0.04f, fromRib),
                                0.6f * PaintStep(0.8f, 1, std::cos(point.form.y * 1.6f - fromRib * 6)));
    return {PaintLit(LEAF, 0.45f * vein + 0.4f * point.fraction.y - 0.3f)};
}

Mesh Leaf(const Coord3f& root, const Coord3f& middle, const Coord3f& tip, float width,
          const Coord3f& across) {
    return ShapeLoft({{root, {1, 0.9f}},
                      {(root + middle) * 0.5f, {0.45f * width, 0.8f}},
                      {middle, {width, 0.8f}},
                      {tip, 0}},
                     {.steps = 3, .across = across, .isCapped = false, .creaseRadians = MATH_PI});
}

CSculpture Sculpt() {
    const Mesh body =
        ShapeLathe(OutlineSmooth({{0, 4}, {8, 7}, {15, 16}, {17, 28}, {13, 40}, {5, 47}, {0, 49}}, 3), 20)
            .Changed(Skin);
    const Mesh foot = ShapeBall({4.5f, 7, 3.5f}).Turned(AXIS_UP, 0.3f).Moved(At(7, 3, 3.2f));
    const Mesh arm = Leaf(At(14, 0, 28), At(24, 4, 27), At(32, 10, 32), 5, AXIS_UP);
    const Mesh tuft = Leaf(At(0, 0, 46), At(0, -5, 64), At(0, -15, 72), 6, AXIS_X).Around(AXIS_UP, 3);
    CSculpture sprout({512, 512});
    sprout.Add(body, PaintBody, 1.5f).Add(foot + foot.Mirrored(), FinishPlain(PAINT_LEATHER));
    return sprout.Add(
        arm.OnBones({SPROUT_RIGHT}) + arm.Mirrored().OnBones({SPROUT_LEFT}) + tuft.OnBones({SPROUT_TUFT}),
        PaintLeaf);
}

ModelMotion Swing(uint32_t bone, float seconds, const Coord3f& axis, float radians, float lag = 0,
                  float middle = 0) {
    return {bone, ModelKeysOf(seconds, 16, [=](float phase) {
                return TurnAbout(axis, middle + radians * std::sin(2 * MATH_PI * (phase - lag)));
            })};
}

ByteArray MakeSprout() {
    constexpr float SWAY = 2.4f, WAVE = 0.6f;
    ModelDesc sprout = {.bones = Bones(),
                        .points = {{SPROUT_POINT_HAND, {HAND, SPROUT_RIGHT}}},
                        .animationFiles = {MODEL_FILE_SPROUT_MOTIONS}};
    sprout.meshes.Add({Sculpt().GetMesh(), LookPainted(MODEL_FILE_SPROUT_TEXTURE)});
    sprout.costLimits = {0.9f, 2};
    sprout.allowsImpostors = true;
    sprout.sequences.Add(
        {MODEL_SEQUENCE_REST,
         SWAY,
         {Swing(SPROUT_BELLY, SWAY, AXIS_FORWARD, 0.07f), Swing(SPROUT_HEAD, SWAY, AXIS_FORWARD, 0.08f, 0.1f),
          Swing(SPROUT_TUFT, SWAY, AXIS_FORWARD, 0.2f, 0.25f)}});
    sprout.sequences.Add({.id = SPROUT_SEQUENCE_WAVE,
                          .seconds = WAVE,
                          .motions = {Swing(SPROUT_RIGHT, WAVE, AXIS_FORWARD, 0.35f, 0, 0.6f)},
                          .isLayer = true});
    return ModelWrite(sprout);
}

ByteArray MakeMotions() {
    constexpr float HOP = 0.8f;
    const ModelMotion leap = {
        .bone = SPROUT_ROOT,
        .moves = ModelKeysOf(
            HOP, 16,
            [](float phase) { return AXIS_UP * std::max(18 - 147 * (phase - 0.5f) * (phase - 0.5f), 0.0f); }),
        .scales = ModelKeysOf(HOP, 16, [](float phase) {
            const float squash = 0.2f * PaintStep(0.3f, 0.5f, std::abs(phase - 0.5f));
            return Coord3f{1 + squash / 2, 1 + squash / 2, 1 - squash};
        })};
    const ModelSequenceDesc hop = {.id = SPROUT_SEQUENCE_HOP,
                                   .seconds = HOP,
                                   .motions = {leap, Swing(SPROUT_HEAD, HOP, AXIS_X, -0.2f),
                                               Swing(SPROUT_TUFT, HOP, AXIS_X, -0.35f, 0.15f),
                                               Swing(SPROUT_LEFT, HOP, AXIS_FORWARD, -0.6f, 0.35f),
                                               Swing(SPROUT_RIGHT, HOP, AXIS_FORWARD, 0.6f, 0.35f)},
                                   .actionPoints = {{SPROUT_ACTION_LAND, 0.85f * HOP}}};
    return ModelWrite({.bones = Bones(), .sequences = {hop}});
}

}  // namespace

void SproutListFiles(CCatalog& catalog) {
    catalog.Add(MODEL_FILE_SPROUT, "Model/Sprout", MakeSprout);
    catalog.Add(MODEL_FILE_SPROUT_TEXTURE, "Model/SproutTexture",
                [] { return TextureFileMake(Sculpt().Bake().Finish(), GR_FORMAT_DXT1); });
    catalog.Add(MODEL_FILE_SPROUT_MOTIONS, "Model/SproutMotions", MakeMotions);
}
