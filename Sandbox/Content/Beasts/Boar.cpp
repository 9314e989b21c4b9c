// The boar's shape and hide: a wedge with a hump, on the wolf's skeleton.
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/WolfBones.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

constexpr PaintColor HIDE = PaintRgb(0x6A4A34), BRISTLE = PaintRgb(0x30241E), GRIZZLE = PaintRgb(0xA08860),
                     SNOUT = PaintRgb(0xA86E62);

PaintTexel PaintHide(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    const float lock = 2 * NoiseSolid({std::abs(x) * 0.7f, y * 0.16f, (z + 0.5f * y) * 0.9f}, 4, 2) - 1;
    const float up = -point.normal.z + 0.4f * lock;
    PaintColor color = PaintMix(
        HIDE, GRIZZLE,
        0.6f * PaintStep(0.3f, 0.9f, std::sin(0.55f * z + 1.5f * lock)) * PaintStep(-0.4f, 0.1f, up));
    color = PaintMix(color, BRISTLE, std::max(PaintStep(0.65f, 0.95f, up), PaintStep(15, 7, -z + 4 * lock)));
    return {PaintLit(color, 0.45f * lock)};
}

PaintTexel PaintHead(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    PaintTexel texel = PaintHide(point);
    const float eye = MathLength(Coord2f{0.75f * (y - 29.5f), -z - 34.3f + 0.35f * (y - 29.5f)});
    texel.Cover(SNOUT, PaintStep(39, 42, y));
    texel.Cover(PAINT_INK,
                PaintStep(42, 43, y) *
                    FinishInside(point, std::hypot(std::abs(x) - 1.4f, 0.7f * (z + 27.5f)) - 0.8f));
    texel.Cover(PAINT_INK, PaintStep(1.9f, 0.9f, eye));
    texel.Cover(PaintRgb(0xF07828), FinishInside(point, eye - 0.7f));
    return texel;
}

Mesh Both(const Mesh& right) { return right + right.Mirrored(); }

// The boar's legs are farther apart at the top than the wolf's.
Mesh Legs(const WolfLeg& leg) {
    const uint32_t upper = leg.bone, lower = upper + 1, foot = upper + 2;
    const Mesh right = ShapeLoft({{leg.top + At(0, 0, 7), 1, {leg.parent}},
                                  {leg.top + At(2, 0, 0), {4.6f, 7}, {leg.parent, upper}},
                                  {leg.joint + At(1.6f, -1, 1), {4, 5.6f}, {upper, lower}},
                                  {leg.ankle + At(0.4f, 0.5f, 1), {2.2f, 2.7f}, {lower, foot}},
                                  {leg.toe + At(0, -2.8f, 3), 2, {foot}},
                                  {leg.toe + At(0, -2, 0.1f), {2.5f, 2.8f}, {foot}}},
                                 BeastsRound(8));
    return right + BeastsMirror(right, leg.bone, WOLF_LEG_BONES);
}

Mesh Crest() {
    Mesh crest;
    for (float y = 22; y > -16; y -= 3) {
        const float height = CurveValue({{-16, 36.5f}, {-6, 38.5f}, {8, 43}, {16, 42.5f}, {22, 39.5f}}, y);
        const float length = CurveValue({{-16, 4}, {10, 10}, {22, 7}}, y),
                    aside = 3 * NoiseHash(int32_t(y), 0, 1) - 1.5f;
        const MeshBones bones =
            y > 15 ? MeshBones{WOLF_CHEST, WOLF_NECK} : MeshBones{y > -5 ? WOLF_CHEST : WOLF_HIPS};
        crest +=
            ShapeLoft({{At(0, y, height - 1), {2, 2.8f}}, {At(aside, y - 0.6f * length, height + length), 0}},
                      BeastsRound(4))
                .OnBones(bones);
    }
    return crest;
}

}  // namespace

CSculpture BoarSculpt() {
    const Mesh trunk = ShapeLoft({{At(0, -25, 29), 0, {WOLF_HIPS}},
                                  {At(0, -22, 28.5f), {6, 7}, {WOLF_HIPS}},
                                  {At(0, -15, 27.5f), {8.8f, 10}, {WOLF_HIPS}},
                                  {At(0, -5, 27), {10, 12.5f}, {WOLF_HIPS, WOLF_CHEST}},
                                  {At(0, 8, 29), {11, 15}, {WOLF_CHEST}},
                                  {At(0, 17, 30.5f), {9.6f, 12.6f}, {WOLF_CHEST, WOLF_NECK}},
                                  {At(0, 25, 31.5f), {6, 7}, {WOLF_NECK, WOLF_HEAD}}},
                                 BeastsRound(12, 2));
    const Mesh head = ShapeLoft({{At(0, 17, 32), 4},
                                 {At(0, 22, 32), {8.6f, 9.4f}},
                                 {At(0, 28, 31), {6.8f, 7.2f}},
                                 {At(0, 34, 29), {4.2f, 4.4f}},
                                 {At(0, 40.5f, 27.4f), 3.1f},
                                 {At(0, 42.6f, 27.4f), 3.7f},
                                 {At(0, 43.3f, 27.4f), 3},
                                 {At(0, 43.5f, 27.4f), 0}},
                                BeastsRound(12));
    const Mesh jaw = ShapeLoft({{At(0, 24, 26), {5.4f, 3.6f}},
                                {At(0, 33, 24.4f), {3.6f, 2}},
                                {At(0, 39, 23.8f), {2.2f, 1.2f}},
                                {At(0, 40.5f, 24), 0}},
                               BeastsRound(8));
    const Mesh tusk = ShapeLoft({{At(2.4f, 35, 24.6f), 1.3f},
                                 {At(5.6f, 38, 26), 1.25f},
                                 {At(7, 40, 30.5f), 0.9f},
                                 {At(5.8f, 38.5f, 35.5f), 0}},
                                BeastsRound(6, 2));
    const Mesh ear = ShapeLoft(
        {{At(5, 24, 37), {2, 1.2f}}, {At(8, 24, 41), {2.9f, 1}}, {At(10.5f, 25.5f, 45), 0}}, BeastsRound(6));
    const Mesh tail = ShapeLoft({{At(0, -22, 33), 1},
                                 {At(0, -27, 32), 0.7f},
                                 {At(0, -29, 26), 0.7f},
                                 {At(0, -29, 23), 1.5f},
                                 {At(0, -29.5f, 19), 0}},
                                BeastsRound(5));
    return CSculpture({512, 256})
        .Add(trunk, PaintHide)
        .Add(Legs(WOLF_HIND) + Legs(WOLF_FORE) + tail.OnBones({WOLF_TAIL}) + Both(ear).OnBones({WOLF_HEAD}),
             PaintHide, 0.7f)
        .Add((head + jaw).OnBones({WOLF_HEAD}), PaintHead, 1.6f)
        .Add(Both(tusk).OnBones({WOLF_HEAD}), FinishPlain(PAINT_BONE))
        .Add(
            Crest(),
            [](const SurfacePoint& point) {
                return PaintTexel{PaintMix(BRISTLE, PaintRgb(0xA0582C), point.fraction.y)};
            },
            0.5f);
}
