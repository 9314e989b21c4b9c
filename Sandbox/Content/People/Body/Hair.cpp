// Hair is a cap on the skull, and thick locks that are laid over it along a few points each.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

constexpr Coord3f SKULL_MIDDLE = At(0, -0.3f, BODY_CHIN + 5.6f);

class CHairdresser {
public:
    explicit CHairdresser(const Body& body) : m_head(HeadGetShape(body)) { m_head.relief = {}; }

    // By the degrees round the head and up from the brows; 90 is the crown.
    Coord3f operator()(float around, float up, float lift) const {
        constexpr float BROWS = 6;
        const float radians = up * TURN_DEGREE, share = up > 0 ? std::sin(radians) : radians;
        const Coord3f point = m_head.GetPoint({BROWS + (HEAD_TOP - BROWS) * share}, around);
        return point + MathNormalize(point - SKULL_MIDDLE) * (lift + 0.25f * PaintStep(45, 85, up));
    }

    void AddCap(float lift) {
        const Outline hairline = {{0, 33},  {35, 33},  {52, 20},   {66, 4},    {78, -22},
                                  {88, -4}, {104, -8}, {122, -42}, {140, -66}, {180, -80}};
        const float columns[] = {-180, -160, -140, -122, -104, -88, -78, -66, -52, -35, -17, 0,
                                 17,   35,   52,   66,   78,   88,  104, 122, 140, 160, 180};
        const float rows[] = {0, 0.14f, 0.38f, 0.58f, 0.78f, 1};
        Add(ShapeGrid({std::size(columns) - 1, std::size(rows) - 1}, [&](uint32_t column, uint32_t row) {
            const float up = PaintMix(CurveValue(hairline, std::abs(columns[column])), 90, rows[row]);
            return MeshVertex{(*this)(columns[column], up, row ? lift * PaintStep(-200, 0, up) : -0.08f)};
        }));
    }

    // It lies flat to the skull, and ends in a point.
    void AddLock(const TArray<Coord3f>& path, float width, float thickness = 0.55f) {
        struct Key {
            float at;
            Coord3f way;
            float distance;  // apart, so that the path goes round the skull and not through it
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
            out.z = std::min(out.z, 0.2f * out.z);  // what hangs faces sideways, not down
            const Coord3f across = MathNormalize(MathCross(ahead, out));
            const float size = CurveValue({{0, 0.5f}, {0.3f, 1}, {0.6f, 0.95f}, {0.85f, 0.68f}, {1, 0}}, at);
            return MeshVertex{point + across * (SECTION[side].x * width * size) +
                              MathCross(across, ahead) *
                                  (SECTION[side].y * thickness * size * (step ? 1 : -0.3f))};
        }));
    }

    // A round bunch, such as a tail.
    void AddBunch(const TArray<LoftRing>& rings) {
        Outline lobes = OutlineCircle(10);
        for (size_t i = 0; i < lobes.Count(); i += 2) lobes[i] *= 0.8f;
        m_hair +=
            ShapeLoft(rings, {.section = lobes, .steps = 2, .isCapped = false, .creaseRadians = MATH_PI});
    }
    void AddRibbon(const Coord3f& at, const Coord3f& along, float radius) {
        m_ribbons +=
            ShapeLoft({{at - along * 0.4f, radius}, {at + along * 0.4f, radius}}).OnBones({BONE_HEAD});
    }

    Part Finish() const {
        Part part;
        // Strands need texels across them, and few along them.
        part.dress.AddSingle(m_hair.Changed([](MeshVertex& vertex) { vertex.form.y *= 0.45f; }),
                             HeadPaintHair);
        part.dress.AddSingle(
            m_ribbons,
            [](const SurfacePoint&) {
                return PaintTexel{PAINT_GOLD, 0};
            },
            0.4f);
        return part;
    }

private:
    void Add(const Mesh& mesh) {
        m_hair += mesh.Smoothed().Changed([](MeshVertex& vertex) {
            const Coord3f out = vertex.position - SKULL_MIDDLE;
            vertex.normal =
                MathNormalize(vertex.normal + MathNormalize({out.x, out.y, std::min(out.z, 0.0f)}));
            const float height = -vertex.position.z - BODY_CHIN;
            if (height > 2.5f)
                vertex.bones = {BONE_HEAD};
            else if (vertex.position.y < -2.5f)
                vertex.bones = height > -1 ? MeshBones{BONE_HEAD, BONE_HAIR} : MeshBones{BONE_HAIR};
            else
                vertex.bones = height > -1 ? MeshBones{BONE_HEAD} : MeshBones{BONE_HEAD, BONE_CHEST};
        });
    }

    Limb m_head;
    Mesh m_hair, m_ribbons;
};

Coord3f AboveChin(float x, float y, float height) { return At(x, y, BODY_CHIN + height); }

void DressTousled(CHairdresser& on) {
    on.AddCap(0.55f);
    // The fringe sweeps from a parting on the left.
    on.AddLock({on(-38, 52, 0.4f), on(-8, 42, 1.15f), on(22, 24, 0.95f), on(40, 6, 0.55f)}, 1.35f);
    on.AddLock({on(-36, 44, 0.3f), on(-20, 32, 1.0f), on(-4, 20, 0.85f), on(10, 9, 0.5f)}, 1.0f);
    on.AddLock({on(-45, 62, 0.4f), on(10, 58, 1.3f), on(45, 36, 1.15f), on(64, 14, 1.1f)}, 1.5f);
    on.AddLock({on(-38, 50, 0.3f), on(-48, 34, 0.95f), on(-56, 16, 0.8f), on(-58, 0, 0.5f)}, 1.15f);
    on.AddLock({on(-60, 74, 0.4f), on(30, 76, 1.0f), on(72, 52, 1.3f), on(88, 30, 1.7f)}, 1.6f);
    for (const float side : {-1.0f, 1.0f}) {
        on.AddLock({on(side * 62, 58, 0.4f), on(side * 78, 30, 0.9f), on(side * 98, 4, 0.9f)}, 1.5f);
        on.AddLock({on(side * 90, 78, 0.5f), on(side * 108, 48, 1.1f), on(side * 122, 16, 1.1f)}, 1.7f);
        on.AddLock({on(side * 130, 84, 0.6f), on(side * 152, 54, 1.2f), on(side * 160, 22, 1.2f)}, 1.7f);
        on.AddLock({on(side * 112, 36, 0.4f), on(side * 124, -4, 0.75f), on(side * 134, -48, 0.7f)}, 1.5f);
        on.AddLock({on(side * 155, 36, 0.4f), on(side * 160, -8, 0.8f), on(side * 166, -66, 0.8f)}, 1.6f);
    }
}

// From the hairline to where it is tied.
void CombBack(CHairdresser& on, float tieUp) {
    constexpr float TAUT = 0.3f;
    on.AddCap(0.45f);
    for (const float side : {-1.0f, 1.0f}) {
        const Coord3f tie = on(side * 176, tieUp, 0.5f);
        on.AddLock({on(side * 15, 32, 0.1f), on(side * 22, 52, 0.6f), on(side * 100, 76, 0.5f), tie}, 1.15f,
                   TAUT);
        on.AddLock(
            {on(side * 42, 26, 0.1f), on(side * 62, 42, 0.55f), on(side * 120, 30 + tieUp / 2, 0.55f), tie},
            1.15f, TAUT);
        on.AddLock(
            {on(side * 68, 2, 0.1f), on(side * 95, 14, 0.5f), on(side * 138, 4 + tieUp / 2, 0.5f), tie}, 1.1f,
            TAUT);
    }
}

void DressPonytail(CHairdresser& on) {
    CombBack(on, 30);
    on.AddLock({on(-24, 50, 0.55f), on(4, 38, 0.95f), on(38, 18, 0.8f), on(62, -14, 0.5f)}, 1.25f);
    on.AddLock({on(-22, 48, 0.6f), on(-44, 28, 0.9f), on(-62, -4, 0.55f), on(-66, -50, 0.45f)}, 0.85f);
    on.AddRibbon(AboveChin(0, -4.9f, 8.5f), MathNormalize(At(0, -1, 0.6f)), 1.0f);
    on.AddBunch({{AboveChin(0, -4.2f, 8.1f), 0.7f, {BONE_HEAD}},
                 {AboveChin(0, -6.2f, 8.9f), 1.35f, {BONE_HEAD}},
                 {AboveChin(0, -7.9f, 6.3f), 1.95f, {BONE_HEAD, BONE_HAIR}},
                 {AboveChin(0, -7.4f, 1.8f), 1.7f, {BONE_HAIR}, 0.3f},
                 {AboveChin(0.3f, -7, -1.8f), 1.05f, {BONE_HAIR_TIP}, 0.6f},
                 {AboveChin(0.6f, -7.9f, -5), 0, {BONE_HAIR_TIP}, 0.9f}});
}

void DressLong(CHairdresser& on) {
    on.AddCap(0.62f);
    for (const float side : {-1.0f, 1.0f}) {
        const auto hang = [&](float x, float y, float height) { return AboveChin(side * x, y, height); };
        on.AddLock({on(side * -4, 40, 0.3f), on(side * 28, 28, 0.75f), on(side * 58, 0, 0.65f),
                    hang(3.7f, 1.7f, 2), hang(2.9f, 2.3f, -1.2f)},
                   1.15f);
        on.AddLock({on(side * 2, 62, 0.45f), on(side * 60, 44, 0.75f), on(side * 84, 0, 0.85f),
                    hang(4.6f, 0, 2), hang(3.9f, 0.8f, -1.6f)},
                   1.6f);
        on.AddLock({on(side * 20, 86, 0.5f), on(side * 100, 48, 0.75f), on(side * 112, 0, 0.9f),
                    hang(4.6f, -2.5f, 1.6f), hang(4.9f, -3.8f, -2.6f)},
                   1.8f);
        on.AddLock({on(side * 150, 84, 0.5f), on(side * 138, 46, 0.75f), on(side * 140, 0, 1.0f),
                    hang(2.8f, -4.4f, 0.8f), hang(3.1f, -6, -4.6f)},
                   1.9f);
        on.AddLock({on(side * 176, 76, 0.5f), on(side * 168, 40, 0.8f), on(side * 167, 0, 1.05f),
                    hang(1, -5.2f, 0.2f), hang(0.9f, -6.4f, -6)},
                   1.8f);
    }
}

void DressKnot(CHairdresser& on) {
    CombBack(on, 52);
    const Coord3f root = on(180, 55, 0), out = MathNormalize(At(0, -0.65f, 1));
    on.AddRibbon(root + out * 0.9f, out, 1.25f);
    on.AddBunch({{root + out * 0.6f, 0.9f, {BONE_HEAD}},
                 {root + out * 1.8f, 1.85f, {BONE_HEAD}, 0.4f},
                 {root + out * 3, 1.6f, {BONE_HEAD}, 0.8f},
                 {root + out * 3.6f, 0, {BONE_HEAD}, 1.2f}});
    for (const float side : {-1.0f, 1.0f})
        on.AddLock({on(side * 30, 36, 0.3f), on(side * 54, 14, 0.6f), on(side * 66, -20, 0.4f),
                    on(side * 66, -62, 0.5f)},
                   0.5f, 0.3f);
}

}  // namespace

Part HeadMakeHair(const Body& body, EPeopleHair kind) {
    constexpr void (*STYLES[PEOPLE_HAIRS])(CHairdresser&) = {DressTousled, DressPonytail, DressLong,
                                                             DressKnot};
    CHairdresser hairdresser(body);
    STYLES[kind](hairdresser);
    return hairdresser.Finish();
}

// Strands run along the form, and a ring of sheen lies round the crown, jagged by them.
PaintTexel HeadPaintHair(const SurfacePoint& point) {
    const float strand =
        2 * NoiseSolid({point.form.x * 3.2f, point.form.y * 0.5f, point.position.x * 0.25f}, 1, 2) - 1;
    const float height = -point.position.z - BODY_CHIN + 1.3f * strand;
    const float sheen = std::exp(-std::pow((height - 8.9f) / 0.7f, 2.0f)) +
                        0.5f * std::exp(-std::pow((height - 2.5f) / 1.2f, 2.0f));
    return {
        PaintLit(HEAD_HAIR, std::clamp(0.5f * strand + 0.6f * sheen * point.openness - 0.2f, -1.0f, 1.0f))};
}
