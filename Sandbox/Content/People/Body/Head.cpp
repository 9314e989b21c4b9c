// The shape of the head.
#include "Sandbox/Content/People/Body/Head.h"

#include "Sandbox/Content/Paint/Noise.h"

namespace {

// The lower rings rise from the chin to the neck, so that one of them follows the jaw.
constexpr struct {
    LimbSection man, woman;
} HEAD[] = {
    {{-1.2f, 2.3f, 1.55f, -2.85f, 1.0f}, {-1.2f, 1.6f, 1.1f, -2.2f, 0.8f}},
    {{-0.2f, 2.25f, 1.8f, -2.75f, 1.0f}, {-0.2f, 1.6f, 1.35f, -2.15f, 1.15f}},
    {{0, 2.4f, 3.45f, -2.75f, 1.45f, 1.7f}, {0, 1.95f, 3.15f, -2.2f, 1.5f, 1.6f}},
    {{0.4f, 2.8f, 3.9f, -2.8f, 1.45f, 1.75f}, {0.4f, 2.45f, 3.7f, -2.35f, 1.5f, 1.65f}},
    {{1.2f, 3.0f, 3.95f, -2.9f, 1.15f, 1.85f}, {1.2f, 2.8f, 3.8f, -2.6f, 1.15f, 1.85f}},
    {{HEAD_MOUTH, 3.12f, 4.05f, -3.1f, 0.75f, 1.95f}, {HEAD_MOUTH, 3.02f, 3.9f, -2.95f, 0.75f, 2.05f}},
    {{HEAD_NOSE, 3.3f, 4.05f, -3.5f, 0.3f, 2.3f}, {HEAD_NOSE, 3.25f, 3.9f, -3.45f, 0.3f, 2.3f}},
    {{4.2f, 3.45f, 3.95f, -3.9f, 0.1f, 2.5f}, {4.2f, 3.38f, 3.85f, -3.85f, 0.1f, 2.5f}},
    {{HEAD_EYES, 3.45f, 3.9f, -4.15f, 0, 2.5f}, {HEAD_EYES, 3.4f, 3.78f, -4.1f, 0, 2.5f}},
    {{6.1f, 3.5f, 4.05f, -4.35f, 0, 2.5f}, {6.1f, 3.45f, 3.85f, -4.3f, 0, 2.4f}},
    {{7.5f, 3.45f, 3.8f, -4.3f, 0, 2.3f}, {7.5f, 3.42f, 3.75f, -4.25f, 0, 2.2f}},
    {{8.8f, 2.9f, 3.05f, -3.7f}, {8.8f, 2.9f, 3.05f, -3.7f}},
    {{9.7f, 1.8f, 1.7f, -2.5f}, {9.7f, 1.8f, 1.7f, -2.5f}},
    {{HEAD_TOP, 0, -0.4f, -0.4f}, {HEAD_TOP, 0, -0.4f, -0.4f}},
};

// The mesh is finest around the features. Each line has a position in the picture, which gives them more
// texels too.
struct Line {
    float at, texel;
};
constexpr float LIP_GAP = 0.035f;  // the colour between two rows at the mouth, visible when the jaw drops
constexpr Line COLUMNS[] = {{0, 0},   {4, 7},   {8.5f, 15}, {14, 25},   {21, 38},   {30, 54},   {40, 70},
                            {52, 85}, {68, 97}, {90, 105},  {112, 110}, {135, 114}, {158, 117}, {180, 120}};
constexpr Line ROWS[] = {{-2, 0},
                         {-1.2f, 6},
                         {-0.2f, 13},
                         {0, 21},
                         {0.4f, 30},
                         {1.25f, 46},
                         {1.7f, 59},
                         {HEAD_MOUTH - LIP_GAP, 70},
                         {HEAD_MOUTH + LIP_GAP, 75},
                         {2.4f, 85},
                         {3.0f, 99},
                         {3.25f, 107},
                         {3.6f, 116},
                         {4.3f, 134},
                         {HEAD_EYES, 164},
                         {5.7f, 190},
                         {6.3f, 207},
                         {7.5f, 226},
                         {8.8f, 234},
                         {9.7f, 238},
                         {HEAD_TOP, 240}};

float GetRelief(const Body& body, const FaceDesc& face, Coord2f at) {
    const float size = face.nose * body.BySex(1, 0.76f);
    const float out = CurveValue({{2.9f, 0},
                                  {3.05f, 0.15f},
                                  {3.3f, 0.85f},
                                  {3.6f, 1},
                                  {4.3f, 0.5f + 0.3f * face.hook},
                                  {5.1f, 0.1f + 0.1f * face.hook},
                                  {5.9f, 0}},
                                 at.y);
    const float width = CurveValue({{3.2f, 0.68f}, {3.6f, 0.6f}, {4.3f, 0.44f}, {5.1f, 0.4f}}, at.y) *
                        std::sqrt(size) * face.noseWidth;
    return size * out * std::exp(-std::pow(at.x / width, 2.4f)) -
           body.BySex(0.36f, 0.24f) * LimbBump(at, {1.45f, HEAD_EYES + 0.05f}, {0.95f, 0.7f}) +
           0.16f * face.cheeks * LimbBump(at, {2, 3.7f}, {0.9f, 0.8f}) +
           0.36f * face.lips * LimbBump(at, {0, HEAD_MOUTH + 0.1f}, {0.9f, 0.55f}) -
           0.19f * LimbBump(at, {0, HEAD_MOUTH}, {1.3f, 0.12f}) -
           0.12f * LimbBump(at, {0, 1.25f}, {0.9f, 0.3f}) +
           body.BySex(0.25f, 0.16f) * face.chin * LimbBump(at, {0.4f, 0.5f}, {0.9f, 0.55f});
}

MeshBones GetBones(float along, float degrees) {
    constexpr float MOUTH_CORNER = 17, JAW_HINGE = 70;
    if (along < -1) return {BONE_NECK};
    if (along < -0.1f || (along < 1 && degrees > JAW_HINGE + 30)) return {BONE_NECK, BONE_HEAD};
    if (along > HEAD_MOUTH + 2 * LIP_GAP || degrees > JAW_HINGE) return {BONE_HEAD};
    if (along > 1.5f && degrees > MOUTH_CORNER) return {BONE_HEAD, BONE_JAW};
    return {along > HEAD_MOUTH ? BONE_HEAD : BONE_JAW};
}

Mesh MakeSkull(const Body& body, const Limb& head) {
    constexpr uint32_t PITCH = std::size(COLUMNS);
    Mesh skull = ShapeGrid({PITCH - 1, std::size(ROWS) - 1}, [&](uint32_t column, uint32_t row) {
        const float degrees = COLUMNS[column].at, step = LIMB_HALF.to / TRUNK_SIDES;
        if (row == 0) return MeshVertex{body.trunk.GetPoint({SEAM_NECK}, std::round(degrees / step) * step)};
        return MeshVertex{.position = head.GetPoint({ROWS[row].at}, degrees),
                          .bones = GetBones(ROWS[row].at, degrees)};
    });
    // The face uses the whole picture, except for a strip for the ear.
    for (uint32_t i = 0; i < skull.vertices.Count(); ++i) {
        skull.vertices[i].form = {COLUMNS[i % PITCH].texel, ROWS[i / PITCH].texel};
        skull.vertices[i].uv = {(ROWS[i / PITCH].texel + 2) / 256, (COLUMNS[i % PITCH].texel + 4) / 128};
    }
    // Normals are blended with those of an egg, since lighting each facet makes a face look carved.
    return skull.Smoothed().Changed([&](MeshVertex& vertex) {
        // The base of the neck is lit like the shoulders next to it.
        if (vertex.form.y == 0) vertex.normal = MathNormalize(vertex.normal + AXIS_UP * 0.9f);
        const Coord3f out = vertex.position - At(0, -0.5f, BODY_CHIN + 4.5f);
        const float softness = 0.45f * PaintStep(0, 1, head.GetAlong(vertex.position));
        vertex.normal =
            MathNormalize(PaintMix(vertex.normal, MathNormalize({out.x, out.y, out.z * 0.5f}), softness));
    });
}

Mesh MakeEar(const Body& body) {
    const Outline rim = {{0.45f, -0.9f}, {-0.1f, -1},   {-0.65f, -0.25f}, {-0.85f, 0.55f},
                         {-0.4f, 1.05f}, {0.2f, 0.95f}, {0.6f, 0.3f}};
    // The size of each ring and its distance from the head, from the hollow over the rim to the skull.
    constexpr Coord2f RINGS[] = {{0, 0.05f}, {0.72f, 0.36f}, {1, 0.3f}, {0.7f, -0.55f}};
    const float size = body.BySex(1, 0.86f);
    return ShapeGrid({uint32_t(rim.Count() - 1), std::size(RINGS) - 1},
                     [&](uint32_t side, uint32_t ring) {
                         const Coord2f at = rim[side] * (RINGS[ring].x * size);
                         const float flare = ring + 1 < std::size(RINGS) ? 0.14f * at.y - 0.5f * at.x : 0;
                         return MeshVertex{At(body.BySex(3.35f, 3.25f) + RINGS[ring].y + flare, at.x - 0.2f,
                                              BODY_CHIN + 4.5f + at.y)};
                     })
        .InsideOut()
        .Smoothed()
        .Mapped({0.97f, 0.05f, 0.995f, 0.4f})
        .OnBones({BONE_HEAD});
}

PaintTexel PaintEar(const SurfacePoint& point) {
    return {PaintLit(PaintMix(HEAD_SKIN, PAINT_RED, 0.1f),
                     0.1f - 0.6f * PaintStep(0.28f, 0.1f, point.fraction.y))};
}

Mesh MakeBrow(const Body& body, const Limb& head, const FaceDesc& face) {
    constexpr float STEPS[] = {-0.04f, 0.08f, 0.3f, 0.55f, 0.78f, 1};
    return ShapeGrid({std::size(STEPS) - 1, 2},
                     [&](uint32_t step, uint32_t row) {
                         const auto [at, half] = HeadGetBrow(face, body.build.feminine, STEPS[step]);
                         const float degrees =
                             std::asin(at.x / CurveAt(head.sections, at.y).wide) / TURN_DEGREE;
                         return MeshVertex{head.GetPoint(
                             {at.y + half * (float(row) - 1), row == 1 ? 0.15f : 0.09f}, degrees)};
                     })
        .Changed(
            [](MeshVertex& vertex) { vertex.normal = MathNormalize(vertex.position - HeadAt(0, -1, 4.5f)); })
        .OnBones({BONE_HEAD});
}

PaintTexel PaintBrow(const SurfacePoint& point) {
    const float hairs =
        NoiseSolid({(point.position.x + point.position.z * 1.5f) * 9, point.position.z * 2, 0}, 3, 1);
    return {HEAD_HAIR * (0.5f + 0.25f * hairs)};
}

// A beard over a part of the jaw. At the chin it has the length `length`.
Mesh MakeBeard(const Limb& head, LimbArc arc, float length, bool coversCheeks) {
    const auto point = [&](Coord2f at) {
        const float degrees = PaintMix(arc.from, arc.to, at.x),
                    chin = PaintStep(std::min(arc.to, 55.0f), 0, degrees);
        const float top =
            coversCheeks
                ? CurveValue({{0, 1.45f}, {14, 1.5f}, {26, 2.3f}, {50, 2.5f}, {72, 3.6f}, {88, 5.2f}},
                             degrees)
                : CurveValue({{0, 1.3f}, {30, 1}, {60, 1.3f}, {76, 2.6f}, {88, 5.2f}}, degrees);
        // Ends on the cheek taper off to the skin.
        const bool isLooseEnd = (at.x == 0 && arc.from > 0) || (at.x == 1 && arc.to < 80);
        const float fullness =
            isLooseEnd ? -0.05f : CurveValue({{0, 0}, {0.2f, 0.5f}, {0.8f, 0.42f}, {1, -0.02f}}, at.y);
        const float along = at.y < 0.1f ? -0.2f : PaintMix(0.1f, top, (at.y - 0.2f) / 0.8f);
        return head.GetPoint({along, fullness * (0.9f + 0.2f * chin)}, degrees) -
               AXIS_UP * ((0.3f * !isLooseEnd + length * chin) * PaintStep(0.25f, 0, std::abs(at.y - 0.2f)));
    };
    return ShapeSurface({uint32_t(arc.to - arc.from) / 11 + 1, 5}, point).Changed([](MeshVertex& vertex) {
        vertex.bones = {vertex.position.y > 1.5f ? BONE_JAW : BONE_HEAD};
    });
}

Mesh MakeMoustache(const Limb& head, bool isTurnedUp) {
    const auto lip = [&](float along, float degrees, float lift) {
        return head.GetPoint({along, lift}, degrees);
    };
    const float size = isTurnedUp ? 1.25f : 1;
    return ShapeLoft(
               {{lip(2.72f, 0, 0.02f), 0.2f},
                {lip(2.6f, 11, 0.06f), 0.3f * size},
                {lip(2.25f, 23, 0.08f), 0.27f * size},
                {isTurnedUp ? lip(2.8f, 40, 0.5f) : lip(1.2f, 27, 0.3f), 0}},
               {.section = OutlineCircle(5), .across = AXIS_UP, .isCapped = false, .creaseRadians = MATH_PI})
        .OnBones({BONE_HEAD});
}

Mesh MakeWhiskers(const Limb& head, EHeadBeard beard) {
    switch (beard) {
        case BEARD_FULL: return MakeBeard(head, {0, 88}, 0.9f, true) + MakeMoustache(head, false);
        case BEARD_LONG: return MakeBeard(head, {0, 88}, 3.2f, true) + MakeMoustache(head, false);
        case BEARD_GOATEE: return MakeBeard(head, {0, 32}, 1.3f, true) + MakeMoustache(head, false);
        case BEARD_MOUSTACHE: return MakeMoustache(head, true);
        case BEARD_CHOPS: return MakeBeard(head, {44, 88}, 0, true);
        case BEARD_CHIN: return MakeBeard(head, {0, 88}, 0.4f, false);
        default: return {};
    }
}

}  // namespace

Limb HeadGetShape(const Body& body, const FaceDesc& face) {
    Limb head = {.origin = At(0, 0, BODY_CHIN),
                 .relief = [=](Coord2f at) { return GetRelief(body, face, at); }};
    for (const auto& [man, woman] : HEAD) {
        LimbSection section = LimbMix(man, woman, body.build.feminine);
        const float jaw = PaintMix(1, face.jaw, man.along < 0 ? 0 : PaintStep(4.2f, 0.4f, man.along));
        section.wide *= jaw, section.power *= jaw;
        head.sections.Add(section);
    }
    return head;
}

Mesh HeadMakeDummy(const Body& body) {
    const Mesh half = MakeSkull(body, HeadGetShape(body));
    return half + half.Mirrored();
}

Part HeadMakeFace(const Body& body, const FaceDesc& face) {
    const Limb head = HeadGetShape(body, face);
    Part part;
    part.skin.Add(MakeSkull(body, head), HeadFinishFace(body, face), 0).Add(MakeEar(body), PaintEar, 0);
    part.dress.Add(MakeBrow(body, head, face), PaintBrow);
    if (face.beard) part.dress.Add(MakeWhiskers(head, face.beard), HeadPaintHair);
    return part;
}
