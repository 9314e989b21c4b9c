// The Broken Rotunda, and its fallen parts.
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr Stuff MARBLE = {PATTERN_ROCK, TINT_MARBLE}, OLD_WALL = {PATTERN_MASONRY, TINT_MARBLE};
constexpr float COLUMN_HEIGHT = 380, COLUMN_RADIUS = 29, MOSS = 0.45f;

// A fluted shaft with a jagged end.
Mesh MakeShaft(float height) {
    constexpr uint32_t FLUTES = 10;
    Outline section = OutlineCircle(2 * FLUTES);
    for (size_t i = 0; i < section.Count(); i += 2) section[i] *= 0.88f;
    const float taper = PaintMix(1, 0.84f, height / COLUMN_HEIGHT);
    return ShapeLoft({{{}, COLUMN_RADIUS}, {At(0, 0, height), COLUMN_RADIUS * taper}},
                     {.section = section, .creaseRadians = 0.3f})
        .Changed([&](MeshVertex& vertex) {
            if (height < COLUMN_HEIGHT && vertex.position.z < -1)
                vertex.position.z += 0.5f * vertex.position.x + 5 * std::sin(vertex.position.y);
        });
}

void AddIvy(CProp& prop, Coord2f at, float height, uint32_t seed) {
    for (float up = 14; up < height; up += 34, ++seed) {
        const Coord3f round = TurnAbout(AXIS_UP, 0.012f * up + float(seed / 16)).Apply(At(22, 0, up));
        prop.Add({PATTERN_LEAVES, TINT_OAK},
                 PieceFoliage(round + Coord3f{at.x, at.y, 0}, 32 - 12 * up / height, LEAVES_BROAD, 5, seed));
    }
}

void AddColumn(CProp& prop, Coord2f at, float height) {
    prop.Within(std::atan2(at.y, at.x), {at.x, at.y, 0}, [&] {
        prop.AddMossy(
            MARBLE,
            PieceBlock({-42, -42, 42, 42}, -PROP_FOOTING, 20) + ShapeLathe({{38, 20}, {39, 28}, {29, 38}}),
            MOSS);
        prop.Add(MARBLE, MakeShaft(height));
        if (height < COLUMN_HEIGHT) return;
        prop.Add({PATTERN_PLAIN, TINT_TEAL}, ShapeLathe({{27, height - 56}, {27, height - 38}}));
        prop.AddMossy(MARBLE,
                      ShapeLathe({{25, height - 38}, {30, height - 24}, {39, height - 14}}) +
                          PieceBlock({-41, -41, 41, 41}, height - 14, height),
                      MOSS);
    });
    prop.OccupyRound(40, height, at);
    // The plinth is wider than the part that casts the shadow.
    Outline plinth = OutlineCircle(8);
    for (Coord2f& corner : plinth) corner = at + corner * 59;
    prop.shape.AddFootprint(plinth);
    // As wide as the ivy, behind which the camera would see nobody.
    prop.shape.AddSolid(plinth, -height, PROP_FOOTING, PATH_SOLID_CAMERA);
}

// The part of a lathe shape between two angles, with closed ends.
Mesh Sweep(const Outline& profile, float fromRadians, float toRadians) {
    const auto steps = uint32_t((toRadians - fromRadians) / 0.13f) + 1, corners = uint32_t(profile.Count());
    Mesh mesh = ShapeSurface({steps, corners}, [&](Coord2f at) {
                    const Coord2f point = profile[MathRoundToInt(at.y * float(corners)) % corners];
                    const float radians = PaintMix(toRadians, fromRadians, at.x);
                    return At(point.x * std::cos(radians), point.x * std::sin(radians), point.y);
                }).Smoothed(0.5f);
    for (const float radians : {fromRadians, toRadians})
        mesh += ShapeExtrude(profile, 2).Turned(-AXIS_UP, radians);
    return mesh;
}

}  // namespace

// A ring of columns. At the back, they still carry the beam and a part of the dome; at the front, only stumps
// are left.
void MakeRotunda(CProp& prop, uint32_t) {
    constexpr float R = 470, H = COLUMN_HEIGHT, HEIGHTS[] = {H, 250, 110, H, 70, 190, H, H, H, H, H, H, H, H};
    constexpr float PITCH = 2 * MATH_PI / std::size(HEIGHTS), DOME = H + 74;
    for (uint32_t i = 0; i < std::size(HEIGHTS); ++i) {
        const Coord2f at = Coord2f{std::cos(PITCH * float(i)), std::sin(PITCH * float(i))} * R;
        AddColumn(prop, at, HEIGHTS[i]);
        if (i % 3 == 0) AddIvy(prop, at, 130 + 50 * float(i % 5), 16 * i);
    }
    prop.AddMossy(
        OLD_WALL,
        Sweep({{R - 34, H}, {R + 34, H}, {R + 34, H + 52}, {R + 54, H + 60}, {R + 54, DOME}, {R - 34, DOME}},
              5.85f * PITCH, 14.2f * PITCH),
        0.3f);
    // The lower edge hardly sticks out: seen from below, a ledge would look like a dotted black line.
    prop.Add({PATTERN_MASONRY, TINT_TEAL},
             Sweep({{R - 34.4f, H + 16}, {R + 34.4f, H + 16}, {R + 36, H + 40}, {R - 36, H + 40}},
                   5.9f * PITCH, 14.15f * PITCH));
    // Each ring of the dome is shorter than the one below.
    constexpr int32_t RINGS = 7;
    for (int32_t ring = 0; ring < RINGS; ++ring) {
        const auto getPoint = [&](int32_t joint, float radius) {
            return Coord2f{radius * std::cos(0.155f * float(joint)),
                           DOME + 0.85f * radius * std::sin(0.155f * float(joint))};
        };
        const float from = (6.7f + 0.42f * float(ring) + 0.2f * float(ring % 2)) * PITCH,
                    to = (13.6f - 0.04f * float(ring * ring) - 0.1f * float(ring)) * PITCH;
        prop.AddMossy(OLD_WALL,
                      Sweep({getPoint(ring, R - 10), getPoint(ring, R + 22), getPoint(ring + 1, R + 22),
                             getPoint(ring + 1, R - 10)},
                            from, to),
                      0.25f);
        prop.Add({PATTERN_MASONRY, ring % 3 == 1 ? TINT_GOLD : TINT_BLUE},
                 Sweep({getPoint(ring, R - 16), getPoint(ring, R - 9), getPoint(ring + 1, R - 9),
                        getPoint(ring + 1, R - 16)},
                       from + 0.05f, to - 0.04f));
    }
    prop.Add(STUFF_MOSAIC, PieceDisc(R - 80, 2));
    prop.Add(OLD_WALL, PieceRound({{R + 80, -PROP_FOOTING}, {R + 70, 2}, {R - 80, 2}}, 32, PATTERN_MASONRY));
    prop.outline.casters.Add({TERRAIN_CASTER_BOX, {0, -0.7f * R}, {0.7f * R, 0.3f * R}, H, H + 300});
    prop.model.geometryClass = MODEL_CLASS_NEVER_FADES;
}

void MakeColumn(CProp& prop, uint32_t form) {
    enum { WHOLE, BROKEN, FALLEN };
    if (form != FALLEN) {
        AddColumn(prop, {}, form == WHOLE ? COLUMN_HEIGHT : 150);
        return AddIvy(prop, {}, form == WHOLE ? 170 : 60, form);
    }
    const auto lay = [](float length) { return MakeShaft(length).Turned(AXIS_FORWARD, -MATH_PI / 2); };
    prop.AddMossy(MARBLE,
                  lay(150).Moved(At(-130, 0, 18)) + lay(80).Turned(AXIS_UP, 0.4f).Moved(At(45, 8, 16)), MOSS);
    prop.Occupy({128, 32}, 45);
}

// A doorway whose wall is crumbling on both sides.
void MakeArch(CProp& prop, uint32_t) {
    constexpr float OPENING = 100, HEIGHT = 290;
    PartArchStones(prop, OPENING, HEIGHT, 44, 30, MARBLE);
    for (const float side : {-1.0f, 1.0f}) {
        for (int32_t step = 0; step < 4; ++step) {
            const float x = side * (OPENING + 58 + 50 * float(step)),
                        top = (side > 0 ? 250 : 190) - 42 * float(step + step / 2);
            prop.AddMossy(OLD_WALL, PieceBlock({x - 25, -26, x + 25, 26}, -2 * PROP_FOOTING, top + 20), MOSS);
        }
        prop.Add(MARBLE, PieceBlock({side * (OPENING + 18) - 24, -36, side * (OPENING + 18) + 24, 36},
                                    -2 * PROP_FOOTING, 24));
        prop.Occupy({115, 30}, 170, {side * (OPENING + 115), 0});
    }
    AddIvy(prop, {OPENING + 40, 14}, 280, 3);
}
