// The wolf's shape and coat.
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/WolfBones.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

constexpr PaintColor SADDLE = PaintRgb(0x2C3042), COAT = PaintRgb(0x7C7E8C), TAWNY = PaintRgb(0x94805E),
                     PALE = PaintRgb(0xC4BAA6), AMBER = PaintRgb(0xF2B22C), GUMS = PaintRgb(0x7A2C30);

// Dark above and pale below, in locks that lie backwards on the body and down the legs.
PaintTexel PaintCoat(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    const float onLeg = PaintStep(24, 18, -z) * PaintStep(-24, -22, y);
    const float lying = NoiseSolid({std::abs(x) * 0.5f, y * 0.12f, (z + 0.4f * y) * 0.75f}, 1, 1);
    const float hanging = 0.25f + 0.5f * NoiseSolid({x * 1.1f, y * 1.1f, z * 0.2f}, 2, 1);
    const float lock = 2 * PaintMix(lying, hanging, onLeg) - 1, up = -point.normal.z + 0.35f * lock;
    PaintColor color = PaintMix(COAT, TAWNY, PaintStep(28, 14, -z + 6 * lock));
    color = PaintMix(
        color, SADDLE,
        std::max(PaintStep(0.25f, 0.45f, up) * PaintStep(27, 32, -z), PaintStep(-38, -41, y + 3 * lock)));
    const float bib = PaintStep(14, 19, y) * PaintStep(0.25f, -0.1f, up);
    color = PaintMix(color, PALE,
                     std::max({PaintStep(-0.35f, -0.7f, up) * PaintStep(-30, -24, y), bib,
                               PaintStep(8, 4, -z + 4 * lock)}));
    const float hairs = NoiseSolid({std::abs(x) * 2.2f, y * 0.4f, (z + 0.4f * y) * 2.6f}, 3, 2) - 0.5f;
    return {PaintLit(color, 0.3f * PaintStep(0.2f, 0.5f, lock) - 0.25f * PaintStep(-0.25f, -0.5f, lock) +
                                (1 - onLeg) * 1.1f * hairs)};
}

PaintTexel PaintTuft(const SurfacePoint& point) {
    return {PaintLit(PaintCoat(point).color, 1.15f * point.fraction.y - 0.45f)};
}

PaintTexel PaintHead(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    const float side = std::abs(x), height = -z;
    PaintTexel texel = PaintCoat(point);
    const auto mark = [&](const PaintColor& color, float share) {
        texel.color = PaintMix(texel.color, color, share);
    };
    mark(COAT, 0.8f * PaintStep(25, 29, y) * PaintStep(0.6f, 2, side));
    mark(PALE, PaintStep(0.5f, -0.5f, height - CurveValue({{24, 38}, {30, 40.2f}, {38, 39.2f}}, y)) *
                   PaintStep(23, 27, y));
    mark(PAINT_INK, PaintStep(-0.55f, -0.75f, -point.normal.z) * PaintStep(30, 31.5f, y));

    // Coordinates of the eye as seen diagonally from the front. The brow cuts off its top, which makes it
    // glare.
    const Coord2f eye = {0.75f * (side - 2.75f) - 0.66f * (y - 30.3f), height - 42};
    const float slant = eye.y - 0.38f * eye.x,
                almond = std::max(MathLength(Coord2f{eye.x * 0.62f, slant}) - 0.72f, slant - 0.36f);
    mark(PALE, 0.8f * PaintStep(1.1f, 0.3f, MathLength(eye - Coord2f{-0.3f, 1.3f})));
    mark(PAINT_INK, PaintStep(0.5f, 0.15f, almond));
    mark(PaintLit(AMBER, -slant), FinishInside(point, almond + 0.05f));
    mark(PAINT_INK, FinishInside(point, MathLength(eye - Coord2f{-0.15f, 0.02f}) - 0.3f));
    return texel;
}

PaintTexel PaintJaw(const SurfacePoint& point) {
    return {PaintMix(PaintMix(PALE, PAINT_INK, PaintStep(0.1f, 0.45f, -point.normal.z)), GUMS,
                     PaintStep(0.6f, 0.8f, -point.normal.z))};
}

PaintTexel PaintEar(const SurfacePoint& point) {
    const float hollow = PaintStep(0.55f, 0.9f, point.normal.y) * PaintStep(0.9f, 0.6f, point.fraction.y);
    return {PaintMix(PaintMix(COAT, SADDLE, point.fraction.y), PaintMix(GUMS, SADDLE, 0.55f), hollow)};
}

Mesh Trunk() {
    return ShapeLoft({{At(0, -22.5f, 31), 0, {WOLF_HIPS}},
                      {At(0, -20, 30.5f), {4.2f, 4.6f}, {WOLF_HIPS}},
                      {At(0, -14, 30.2f), {5.4f, 5.6f}, {WOLF_HIPS}},
                      {At(0, -6, 30.2f), {4.9f, 5.4f}, {WOLF_HIPS, WOLF_CHEST}},
                      {At(0, 3, 28.6f), {6.3f, 8.2f}, {WOLF_CHEST}},
                      {At(0, 11, 29.6f), {6.8f, 9.2f}, {WOLF_CHEST}},
                      {At(0, 17.5f, 33.6f), {6.3f, 7.6f}, {WOLF_CHEST, WOLF_NECK}},
                      {At(0, 22, 38), {5.2f, 5.8f}, {WOLF_NECK, WOLF_HEAD}},
                      {At(0, 26, 40.5f), 2.5f, {WOLF_HEAD}}},
                     BeastsRound(12, 2));
}

Mesh Head() {
    return ShapeLoft({{At(0, 21, 40.5f), 2},
                      {At(0, 23.5f, 40.5f), {4.9f, 4.5f}},
                      {At(0, 27, 40.7f), {5, 4.3f}},
                      {At(0, 30, 40.6f), {3.6f, 3.2f}},
                      {At(0, 32, 40), {2.6f, 2.25f}},
                      {At(0, 35.5f, 39.6f), {2.2f, 1.95f}},
                      {At(0, 37.6f, 39.4f), {1.8f, 1.6f}},
                      {At(0, 38.3f, 39), 0}},
                     BeastsRound(12))
        .OnBones({WOLF_HEAD});
}

Mesh Leg(const WolfLeg& leg, LoftRadius haunch, float thickness) {
    const uint32_t upper = leg.bone, lower = upper + 1, foot = upper + 2;
    const auto between = [](const Coord3f& a, const Coord3f& b, float share) { return a + (b - a) * share; };
    const Coord3f paw = leg.toe + At(0, -3.2f, 1.5f);
    const Mesh limb = ShapeLoft(
        {{leg.top + At(-2, 0, 5), 0.5f, {leg.parent}},
         {leg.top + At(-0.4f, 0, 1.5f), {0.8f * haunch.across, 0.85f * haunch.deep}, {leg.parent, upper}},
         {between(leg.top, leg.joint, 0.42f), haunch, {upper}},
         {leg.joint, {thickness, 1.4f * thickness}, {upper, lower}},
         {between(leg.joint, leg.ankle, 0.5f), {0.75f * thickness, 0.92f * thickness}, {lower}},
         {leg.ankle, {0.66f * thickness, 0.78f * thickness}, {lower, foot}},
         {between(leg.ankle, paw, 0.65f), 0.6f * thickness, {foot}},
         {paw + At(0, 0, -0.5f), 0.7f * thickness, {foot}}},
        BeastsRound(8));
    Mesh toes = ShapeBall({2, 2.3f, 1.5f}, 6).Moved(paw + At(0, 0.4f, 0));
    for (const float x : {-1.25f, 0.0f, 1.25f})
        toes += ShapeBall({0.8f, 1.5f, 1}, 5).Moved(leg.toe + At(x, -0.8f - 0.4f * std::abs(x), 1));
    const Mesh right = limb + toes.OnBones({foot});
    return right + BeastsMirror(right, leg.bone, WOLF_LEG_BONES);
}

// A pointed tuft that stands out from the coat. `out` is the direction that the coat faces there.
Mesh Tuft(const Coord3f& root, const Coord3f& way, const Coord3f& out, float width, const MeshBones& bones) {
    const Coord3f across = MathNormalize(MathCross(way, out));
    return ShapeSurface({2, 2},
                        [&](Coord2f at) {
                            const float size = CurveValue({{0, 0.8f}, {0.5f, 0.85f}, {1, 0}}, at.y),
                                        side = 2 * at.x - 1;
                            return root + way * at.y + across * (side * width * size) +
                                   out * (1.1f * (1 - std::abs(side)) * size +
                                          CurveValue({{0, -1.4f}, {0.5f, 0}, {1, 0.9f}}, at.y));
                        })
        .Changed([&](MeshVertex& vertex) { vertex.normal = MathNormalize(vertex.normal * 0.5f + out); })
        .OnBones(bones);
}

// Three ruffs, from the cheeks to the shoulders.
Mesh Mane() {
    const struct {
        Coord3f middle;
        Coord2f radii;
        float length;
        MeshBones bones;
    } ruffs[] = {{At(0, 26.5f, 40), {4.9f, 4.3f}, 7, {WOLF_HEAD}},
                 {At(0, 22, 37.6f), {5.5f, 6.2f}, 9, {WOLF_NECK, WOLF_HEAD}},
                 {At(0, 17, 33.2f), {6.6f, 8}, 10, {WOLF_CHEST, WOLF_NECK}}};
    constexpr int32_t TUFTS = 11;
    const Coord3f back = MathNormalize(At(0, -1, -0.55f)), up = MathCross(AXIS_X, back);
    Mesh mane;
    for (int32_t row = 0; const auto& [middle, radii, length, bones] : ruffs) {
        for (int32_t i = 0; i < TUFTS; ++i) {
            const float radians = 2 * MATH_PI * (float(i) + 0.5f * float(row % 2)) / TUFTS,
                        sine = std::sin(radians), cosine = std::cos(radians);
            const Coord3f out = AXIS_X * sine + up * cosine;
            const Coord3f way = MathNormalize(back + AXIS_UP * (0.35f * cosine) + out * 0.15f) *
                                (length * (0.8f + 0.4f * NoiseHash(i, row, 3)));
            if (row || cosine < 0.6f)
                mane += Tuft(middle + AXIS_X * (sine * radii.x) + up * (cosine * radii.y), way, out,
                             0.4f * radii.y, bones);
        }
        ++row;
    }
    return mane;
}

Mesh Fangs() {
    const auto fang = [](const Coord3f& root, float length, uint32_t bone) {
        return ShapeLoft({{root, 0.38f, {bone}}, {root + AXIS_UP * length, 0, {bone}}}, BeastsRound(4));
    };
    const Mesh right = fang(At(1.25f, 36.2f, 38.3f), -1.7f, WOLF_HEAD) +
                       fang(At(1.5f, 34, 38.3f), -1, WOLF_HEAD) +
                       fang(At(0.85f, 35.4f, 37.4f), 1.4f, WOLF_JAW);
    return right + right.Mirrored();
}

// Sooty, with red embers where other wolves are pale.
PaintColor Singed(const PaintColor& color) {
    return PaintMix(color * 0.5f + PaintColor{0.03f, 0, 0}, PaintRgb(0xC85420),
                    PaintStep(0.46f, 0.8f, color.x));
}

CSculpture Sculpt(bool isLeader) {
    const auto dyed = [=](const Finish& finish) -> Finish {
        if (!isLeader) return finish;
        return [=](const SurfacePoint& point) { return PaintTexel{Singed(finish(point).color)}; };
    };
    const Mesh jaw = ShapeLoft({{At(0, 26, 38), {3.2f, 1.9f}},
                                {At(0, 31, 37.4f), {2.1f, 1.2f}},
                                {At(0, 36, 37.3f), {1.3f, 0.8f}},
                                {At(0, 36.9f, 37.5f), 0}},
                               BeastsRound(8));
    const Mesh ear = ShapeLoft(
        {{At(2.7f, 25, 42.6f), {1.9f, 1.3f}}, {At(3.6f, 25, 45.6f), {1.95f, 1}}, {At(4.3f, 25.3f, 49), 0}},
        BeastsRound(6));
    const Mesh tail = ShapeLoft({{At(0, -19, 32.5f), 1.6f, {WOLF_HIPS}},
                                 {At(0, -26, 31.5f), {2.2f, 2.5f}, {WOLF_TAIL}},
                                 {At(0, -33, 27), {3.1f, 3.7f}, {WOLF_TAIL, WOLF_TAIL_TIP}},
                                 {At(0, -39, 22.5f), {2.4f, 3}, {WOLF_TAIL_TIP}},
                                 {At(0, -46, 21), 0, {WOLF_TAIL_TIP}}},
                                BeastsRound(8, 2));
    CSculpture wolf({512, 512});
    wolf.Add(Trunk() + tail.Roughened(2.5f, 0.35f), dyed(PaintCoat)).Add(Mane(), dyed(PaintTuft), 0.7f);
    wolf.Add(Leg(WOLF_HIND, {3.1f, 6}, 2.7f) + Leg(WOLF_FORE, {2.8f, 4.6f}, 2.7f), dyed(PaintCoat), 0.75f);
    wolf.Add(Head(), dyed(PaintHead), 2)
        .Add(jaw.OnBones({WOLF_JAW}), dyed(PaintJaw))
        .Add((ear + ear.Mirrored()).OnBones({WOLF_HEAD}), dyed(PaintEar));
    wolf.Add(ShapeBall({1.15f, 0.9f, 0.8f}, 6).Moved(At(0, 37.9f, 40.1f)).OnBones({WOLF_HEAD}),
             FinishPlain(PAINT_INK));
    return wolf.Add(Fangs(), FinishPlain(PAINT_BONE));
}

}  // namespace

CSculpture WolfSculpt() { return Sculpt(false); }
CSculpture PackLeaderSculpt() { return Sculpt(true); }
