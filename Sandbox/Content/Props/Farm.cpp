// Small props of wood and straw, for roadsides and yards.
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr Stuff WEATHERED = {PATTERN_PLANKS, TINT_GREY_WOOD}, HAY = {PATTERN_STRAW, TINT_STRAW};

// The word on each arm, and its direction, anticlockwise from the prop's +x. The names are the same in all
// languages.
constexpr struct {
    EPropSign word;
    float radians;
} SIGNPOSTS[][2] = {{{SIGN_KILNFORD, 1.74f}, {SIGN_TESSEL, -0.37f}},
                    {{SIGN_KILNFORD, 0.15f}, {SIGN_ROTUNDA, -2.3f}}};

}  // namespace

void MakeSignpost(CProp& prop, uint32_t form) {
    const Mesh arm = ShapeExtrude({{-12, -8}, {50, -8}, {62, 0}, {50, 8}, {-12, 8}}, 4).Moved({0, 6, 0});
    const Mesh label = ShapeCard(56, 14).Moved(At(21, 0, -7));
    prop.Add(STUFF_BEAM, PieceBeam(At(0, 0, -20), At(0, 0, 138), 9));
    float height = 122;
    for (const auto& [word, radians] : SIGNPOSTS[form]) {
        const Turn turn = TurnAbout(-AXIS_UP, radians);
        const Coord3f middle = At(0, 0, height);
        prop.Add({PATTERN_PLAIN, TINT_CREAM}, arm.Turned(turn).Moved(middle));
        const auto write = [&](const Mesh& side) {
            const Mesh written = side.Changed(
                [&](MeshVertex& vertex) { vertex.uv.y = (vertex.uv.y + float(word)) / PROP_SIGN_ROWS; });
            prop.model.meshes.Add({written.Turned(turn).Moved(middle), LookPainted(PROP_SIGN_WORDS)});
        };
        write(label.Moved({0, 8.2f, 0}));
        write(ShapeCard(56, 14).Turned(AXIS_UP, MATH_PI).Moved(At(21, 3.8f, -7)));
        height -= 22;
    }
    prop.Add(STUFF_DRESSED, ShapeLathe({{18, -20}, {15, 12}, {0, 18}}, 6));
    prop.OccupyRound(8, 138);
}

void MakeBench(CProp& prop, uint32_t) {
    const Mesh leg = PieceBlock({32, -11, 42, 11}, -10, 19);
    prop.Add(STUFF_DRESSED, leg + leg.Mirrored());
    for (const float y : {-7.0f, 7.0f}) prop.Add(STUFF_WOOD, PieceBeam(At(-52, y, 21), At(52, y, 21), 13, 5));
    prop.Occupy({50, 13}, 24);
}

void MakeFence(CProp& prop, uint32_t) {
    constexpr float X = PROP_FENCE_LENGTH / 2;
    for (const float x : {-X + 4, 0.0f})
        prop.Add(WEATHERED, PieceBeam(At(x, 0, -30), At(x + 2, 0, x ? 56 : 50), 8));
    for (const float height : {19.0f, 40.0f})
        prop.Add(WEATHERED, PieceBeam(At(-X - 2, 5, height + 2), At(X + 4, 5, height - 1), 4, 8));
    prop.shape.AddFootprint(Outline{{-X, -2}, {X, -2}, {X, 6}, {-X, 6}});
    prop.outline = {{X, 6}, {{TERRAIN_CASTER_BOX, {}, {X, 4}, 30, 46}}};
}

void MakeCart(CProp& prop, uint32_t) {
    const Mesh wheel = (ShapeLathe({{24, -3}, {30, -3}, {30, 3}, {24, 3}, {24, -3}}, 12) +
                        PieceBeam({}, {26, 0, 0}, 3.5f).Around(AXIS_UP, 8))
                           .Turned(AXIS_FORWARD, MATH_PI / 2)
                           .Moved(At(46, -10, 29));
    const Mesh side = wheel + PieceBeam(At(30, -60, 38), At(26, 135, 22), 6) +
                      PieceBeam(At(26, 100, 26), At(26, 104, -4), 4);
    prop.Add(STUFF_BEAM, side + side.Mirrored());
    const Mesh board = PieceBlock({36, -64, 40, 56}, 38, 64);
    prop.Add(STUFF_WOOD, board + board.Mirrored() + PieceBlock({-38, -64, 38, 56}, 36, 41) +
                             PieceBlock({-36, 52, 36, 56}, 41, 62));
    PartBarrel(prop, At(-12, 26, 44));
    PartPot(prop, At(14, -14, 41), 40, TINT_TERRACOTTA);
    PartPot(prop, At(-14, -40, 41), 34, TINT_TEAL);
    prop.Occupy({48, 80}, 64, {0, 16});
}

void MakeHaystack(CProp& prop, uint32_t) {
    prop.Add(HAY, PieceRound(OutlineSmooth({{56, -20}, {68, 26}, {58, 76}, {28, 118}, {2, 136}}, 2), 12,
                             PATTERN_STRAW)
                      .Roughened(40, 4));
    prop.Add(WEATHERED, PieceBeam(At(0, 0, 120), At(3, 0, 166), 5));
    prop.OccupyRound(62, 100);
}

// A dummy for practising blows.
void MakeDummy(CProp& prop, uint32_t) {
    prop.Add(STUFF_BEAM,
             PieceBeam(At(0, 0, -20), At(0, 0, 66), 6) + PieceBeam(At(-28, 0, 56), At(28, 0, 56), 5));
    prop.Add(HAY,
             ShapeBall({13, 10, 20}, 8).Moved(At(0, 0, 46)) + ShapeBall({8, 8, 9}, 8).Moved(At(0, 0, 72)));
    prop.Add(STUFF_IRON, ShapeLathe({{13, 73}, {8, 76}, {6, 82}, {0, 84}}, 8));
    prop.Add(
        {PATTERN_PLANKS, TINT_RED},
        ShapeLathe({{0, 0}, {14, 0}, {13, 3}, {0, 5}}).Turned(AXIS_X, MATH_PI / 2).Moved(At(-24, 4, 50)));
    prop.OccupyRound(10, 80);
}

// The origin is on the water's surface.
void MakeBoat(CProp& prop, uint32_t) {
    const Mesh hull = ShapeSurface({6, 8}, [](Coord2f at) {
        const float along = 2 * at.y - 1, fullness = 1 - along * along * std::abs(along),
                    radians = MATH_PI * at.x;
        return At(36 * fullness * std::cos(radians), 100 * along,
                  22 + 12 * along * along - 30 * std::sqrt(fullness) * std::sin(radians));
    });
    prop.Add({PATTERN_PLANKS, TINT_TEAL}, hull.InsideOut());
    prop.Add(STUFF_WOOD, hull + PieceBlock({-22, -62, 22, 62}, 2, 5));
    for (const float y : {-38.0f, 30.0f})
        prop.Add(STUFF_BEAM, PieceBeam(At(-32, y, 18), At(32, y, 18), 16, 3));
    prop.groundHeight = -10;
}
