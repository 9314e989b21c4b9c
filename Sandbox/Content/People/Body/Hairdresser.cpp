#include "Sandbox/Content/People/Body/Hairdresser.h"

#include "Sandbox/Content/Paint/Noise.h"

namespace {

constexpr Coord3f SKULL_MIDDLE = HeadAt(0, -0.3f, 5.6f);

}  // namespace

CHairdresser::CHairdresser(const Body& body) : m_head(HeadGetShape(body)) { m_head.relief = {}; }

Coord3f CHairdresser::operator()(float around, float up, float lift) const {
    constexpr float BROWS = 6;
    const float radians = up * TURN_DEGREE, share = up > 0 ? std::sin(radians) : radians;
    const Coord3f point = m_head.GetPoint({BROWS + (HEAD_TOP - BROWS) * share}, around);
    return point + MathNormalize(point - SKULL_MIDDLE) * (lift + 0.25f * PaintStep(45, 85, up));
}

void CHairdresser::AddCap(float lift, float top, float front) {
    const Outline hairline = {{0, 33},  {35, 33},  {52, 20},   {66, 4},    {78, -22},
                              {88, -4}, {104, -8}, {122, -42}, {140, -66}, {180, -80}};
    TArray<float> columns;
    for (const float degrees : {0, 17, 35, 52, 66, 78, 88, 104, 122, 140, 160, 180})
        if (degrees >= front) columns.Add(degrees);
    for (size_t i = columns.Count() - 1; i-- > 0;) columns.Add(360 - columns[i]);
    const float rows[] = {0, 0.07f, 0.22f, 0.4f, 0.58f, 0.78f, 1};
    Add(ShapeGrid({uint32_t(columns.Count() - 1), std::size(rows) - 1}, [&](uint32_t column, uint32_t row) {
        const float around = std::remainder(columns[column], 360.0f);
        const float up = PaintMix(CurveValue(hairline, std::abs(around)), top, rows[row]);
        const bool isRim = !row || (top < 90 && rows[row] == 1) || (front && std::abs(around) == columns[0]);
        return MeshVertex{(*this)(around, up, isRim ? -0.1f : lift * PaintStep(-200, 0, up))};
    }));
}

void CHairdresser::AddLock(const TArray<Coord3f>& path, float width, float thickness, float tip) {
    struct Key {
        float at;
        Coord3f way;
        float distance;  // as a separate value, so that the path goes around the skull and not through it
    };
    TArray<Key> keys;
    for (const Coord3f& point : path)
        keys.Add({float(keys.Count()) / float(path.Count() - 1), MathNormalize(point - SKULL_MIDDLE),
                  MathLength(point - SKULL_MIDDLE)});
    const auto pointAt = [&](float at) {
        const Key key = CurveAt(keys, at);
        return SKULL_MIDDLE + MathNormalize(key.way) * key.distance;
    };
    constexpr Coord2f SECTION[] = {{-1, -0.3f}, {-0.4f, 0.8f}, {0.4f, 0.8f}, {1, -0.3f}};
    const auto steps = static_cast<uint32_t>(2 * path.Count() - 2);
    Add(ShapeGrid({std::size(SECTION) - 1, steps}, [&](uint32_t side, uint32_t step) {
        const float at = float(step) / float(steps);
        const Coord3f point = pointAt(at);
        const Coord3f ahead = MathNormalize(pointAt(at + 0.08f) - pointAt(at - 0.08f));
        Coord3f out = point - SKULL_MIDDLE;
        out.z = std::min(out.z, 0.2f * out.z);  // hanging hair faces sideways, not down
        const Coord3f across = MathNormalize(MathCross(ahead, out));
        const float size =
            CurveValue({{0, 0.5f}, {0.3f, 1}, {0.6f, 0.95f}, {0.85f, PaintMix(0.68f, 1, tip)}, {1, tip}}, at);
        return MeshVertex{point + across * (SECTION[side].x * width * size) +
                          MathCross(across, ahead) *
                              (SECTION[side].y * thickness * size * (step ? 1 : -0.3f))};
    }));
}

void CHairdresser::AddBunch(const TArray<LoftRing>& rings, uint32_t lobes) {
    Outline section = OutlineCircle(2 * lobes);
    for (size_t i = 0; i < section.Count(); i += 2) section[i] *= 0.8f;
    Add(ShapeLoft(rings, {.section = section, .steps = 2, .isCapped = false}), 0.2f);
}

// A twisted flat band, which looks like a row of swellings.
void CHairdresser::AddBraid(const TArray<Coord3f>& path, float radius, uint32_t twists) {
    struct Key {
        float at;
        Coord3f point;
    };
    TArray<Key> keys;
    for (const Coord3f& point : path) keys.Add({float(keys.Count()) / float(path.Count() - 1), point});
    TArray<LoftRing> rings;
    for (uint32_t i = 0; i <= 2 * twists; ++i) {
        const float at = float(i) / float(2 * twists),
                    size = radius * (1 - 0.3f * at) * (i % 2 ? 1.1f : 0.72f);
        rings.Add({CurveAt(keys, at).point, i == 2 * twists ? 0 : size, {}, 0.5f * float(i)});
    }
    Add(ShapeLoft(rings, {.section = OutlineCircle(5), .isCapped = false}), 0.3f);
}

void CHairdresser::AddCurl(const Coord3f& at, float radius) {
    const Mesh dome = ShapeLathe({{0.8f, -0.7f}, {1, 0.1f}, {0.62f, 0.75f}, {0, 0.95f}}, 5);
    Add(dome.Scaled(radius).Turned(TurnBetween(AXIS_UP, at - SKULL_MIDDLE)).Moved(at), 1.4f);
}

void CHairdresser::AddRibbon(const Coord3f& at, const Coord3f& along, float radius) {
    const Coord3f half = MathNormalize(along) * 0.4f;
    m_ribbons += ShapeLoft({{at - half, radius}, {at + half, radius}},
                           {.across = AXIS_UP + AXIS_FORWARD * 0.3f + AXIS_X * 0.5f})
                     .OnBones({BONE_HEAD});
}

Part CHairdresser::Finish() const {
    // Less occlusion, since dark shadows between the locks would look like holes.
    Part part = {.dress = CSheet(0.5f)};
    // Strands need many texels across and few along them.
    part.dress.AddSingle(m_hair.Changed([](MeshVertex& vertex) { vertex.form.y *= 0.45f; }), HeadPaintHair);
    part.dress.AddSingle(
        m_ribbons, [](const SurfacePoint&) { return PaintTexel{HEAD_HAIR * 0.4f}; }, 0.2f);
    return part;
}

void CHairdresser::Add(const Mesh& mesh, float roundness) {
    m_hair += mesh.Smoothed().Changed([=](MeshVertex& vertex) {
        const Coord3f out = vertex.position - SKULL_MIDDLE;
        vertex.normal =
            MathNormalize(vertex.normal + MathNormalize({out.x, out.y, std::min(out.z, 0.0f)}) * roundness);
        const float height = -vertex.position.z - BODY_CHIN;
        if (height > 2.5f)
            vertex.bones = {BONE_HEAD};
        else if (vertex.position.y < -2.5f)
            vertex.bones = height > -1 ? MeshBones{BONE_HEAD, BONE_HAIR}
                                       : MeshBones{height > -4 ? BONE_HAIR : BONE_HAIR_TIP};
        else
            vertex.bones = height > -1   ? MeshBones{BONE_HEAD}
                           : height > -4 ? MeshBones{BONE_HEAD, BONE_CHEST}
                                         : MeshBones{BONE_CHEST};
    });
}

// Strands run along the form. A ring of shine around the head is jagged by them.
PaintTexel HeadPaintHair(const SurfacePoint& point) {
    const float strand =
        2 * NoiseSolid({point.form.x * 3.2f, point.form.y * 0.5f, point.position.x * 0.25f}, 1, 2) - 1;
    const float height = -point.position.z - BODY_CHIN + 1.3f * strand;
    const float sheen = std::exp(-std::pow((height - 8.9f) / 0.7f, 2.0f)) +
                        0.5f * std::exp(-std::pow((height - 2.5f) / 1.2f, 2.0f));
    return {
        PaintLit(HEAD_HAIR, std::clamp(0.5f * strand + 0.6f * sheen * point.openness - 0.2f, -1.0f, 1.0f))};
}
