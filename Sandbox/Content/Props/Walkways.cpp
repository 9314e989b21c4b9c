// Props that players can walk on, and the stand, which only looks like one.
#include "Engine/Map/Props/Data/PrFlags.h"
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr float BRIDGE_WIDTH = 230, BRIDGE_RISE = 165, BRIDGE_BED = -220, BRIDGE_SPAN = 410;

float GetDeckHeight(float along) {
    const float fromMiddle = 2 * along / PROP_BRIDGE_LENGTH;
    return BRIDGE_RISE * (1 - fromMiddle * fromMiddle);
}

// The line along the deck from one end to the other, with a point at each joint of its floor.
Outline GetDeckLine(float lift) {
    constexpr int32_t SPANS = 12;
    Outline line;
    for (int32_t joint = 0; joint <= SPANS; ++joint) {
        const float along = PROP_BRIDGE_LENGTH * (0.5f - float(joint) / SPANS);
        line.Add({along, GetDeckHeight(along) + lift});
    }
    return line;
}

// A band that follows the deck.
Mesh AlongDeck(float bottom, float top, float thickness) {
    Outline band = GetDeckLine(bottom);
    std::ranges::reverse(band);
    band.Append(GetDeckLine(top));
    return ShapeExtrude(band, thickness);
}

Coord2f GetVaultPoint(float phase) {
    constexpr float SPRING = -70, CROWN = BRIDGE_RISE - 36;
    // Fuller than an ellipse, for headroom at the banks.
    const float rise = std::pow(std::abs(std::sin(MATH_PI * phase)), 0.62f);
    return {-BRIDGE_SPAN * std::cos(MATH_PI * phase), PaintMix(SPRING, CROWN, rise)};
}

void AddPier(CProp& prop, Coord2f at, float bottom, float top) {
    prop.Within(0, {at.x, at.y, 0}, [&] {
        prop.Add({PATTERN_MASONRY, TINT_MARBLE}, PieceBlock({-18, -18, 18, 18}, bottom, top));
        prop.Add(STUFF_DRESSED, PieceBlock({-22, -22, 22, 22}, top, top + 7) +
                                    ShapeBall({12, 12, 12}, 12).Moved(At(0, 0, top + 17)));
    });
}

void AddBalustrade(CProp& prop, const Coord3f& from, const Coord3f& to) {
    const Mesh baluster = ShapeLathe({{3, 0}, {6, 11}, {3, 26}, {4, 36}}, 5, MATH_PI);
    const int32_t count = MathRoundToInt(MathLength(to - from) / 26);
    for (int32_t i = 1; i < count; ++i)
        prop.Add(STUFF_DRESSED, baluster.Moved(from + (to - from) * (float(i) / float(count))));
    prop.Add(STUFF_DRESSED, PieceBeam(from + AXIS_UP * 38, to + AXIS_UP * 38, 15, 7));
    AddPier(prop, {from.x, from.y}, -PROP_FOOTING, 50 - from.z);
}

}  // namespace

// One arch over the river and both its banks.
void MakeBridge(CProp& prop, uint32_t) {
    constexpr float END = PROP_BRIDGE_LENGTH / 2, SIDE = BRIDGE_WIDTH / 2 + 9;
    constexpr float PIERS[] = {-END + 14, -BRIDGE_SPAN - 50, BRIDGE_SPAN + 50, END - 14};
    constexpr int32_t STONES = 25;
    Outline body = {{-END, BRIDGE_BED}, {-BRIDGE_SPAN, BRIDGE_BED}};
    for (int32_t i = 0; i <= STONES; ++i) body.Add(GetVaultPoint(float(i) / STONES));
    body.Append({{{BRIDGE_SPAN, BRIDGE_BED}, {END, BRIDGE_BED}}});
    body.Append(GetDeckLine(-2));

    // Built along x, and then rotated.
    prop.Within(MATH_PI / 2, {}, [&] {
        prop.Add(STUFF_STONE, ShapeExtrude(body, 2 * SIDE + 16));
        prop.Add({PATTERN_MASONRY, TINT_ROCK},
                 AlongDeck(-8, 1, BRIDGE_WIDTH + 4).Changed([](MeshVertex& vertex) {
                     vertex.form = {1.2f * vertex.position.y, 1.2f * vertex.position.x};
                 }));
        for (const float turn : {0.0f, MATH_PI})
            prop.Within(turn, {}, [&] {
                prop.Add(STUFF_STONE, AlongDeck(-2, 34, 16).Moved({0, SIDE, 0}));
                prop.Add(STUFF_DRESSED,
                         (AlongDeck(34, 42, 24) + AlongDeck(-7, 1, 23)).Moved({0, SIDE + 1, 0}));
                for (int32_t i = 0; i < STONES; ++i) {
                    const Coord2f from = GetVaultPoint((float(i) + 0.03f) / STONES),
                                  to = GetVaultPoint((float(i) + 0.97f) / STONES);
                    prop.Add(STUFF_DRESSED, PieceBeam(At(from.x, SIDE, from.y + 6), At(to.x, SIDE, to.y + 6),
                                                      26, i % 2 ? 26 : 34));
                }
                for (const float x : PIERS) AddPier(prop, {x, SIDE + 11}, BRIDGE_BED, GetDeckHeight(x) + 58);
            });
    });
    prop.groundHeight = BRIDGE_BED;
    prop.shape = PathContentMakeBridge(PROP_BRIDGE_LENGTH, BRIDGE_WIDTH, BRIDGE_RISE);
    // Solids for the camera, which would see nobody from within the stones or behind the parapets.
    constexpr float PARAPET = 42, PIER = 90;
    const auto block = [&](float x, float halfWidth, float from, float to, float bottom, float top) {
        prop.shape.AddSolid({x - halfWidth, from, x + halfWidth, to}, -top, -bottom, PATH_SOLID_CAMERA);
    };
    const Outline deck = GetDeckLine(0);
    for (size_t i = 1; i < deck.Count(); ++i) {
        const float from = deck[i].x, to = deck[i - 1].x, low = std::min(deck[i].y, deck[i - 1].y),
                    high = std::max(deck[i].y, deck[i - 1].y);
        const float arch = std::min(std::max(std::abs(from), std::abs(to)) / BRIDGE_SPAN, 1.0f);
        const float vault = GetVaultPoint(std::acos(arch) / MATH_PI).y;
        block(0, SIDE + 12, from, to, arch < 1 ? vault : BRIDGE_BED, low);
        for (const float x : {-SIDE, SIDE}) block(x, 14, from, to, low, high + PARAPET);
    }
    for (const float y : PIERS)
        for (const float x : {-SIDE - 8, SIDE + 8})
            block(x, 22, y - 22, y + 22, BRIDGE_BED, GetDeckHeight(y) + PIER);
    // Near its ends, the vault is too low to pass below.
    for (const float y : {-BRIDGE_SPAN, BRIDGE_SPAN})
        prop.shape.AddFootprint(
            Outline{{-SIDE - 8, y - 60}, {SIDE + 8, y - 60}, {SIDE + 8, y + 60}, {-SIDE - 8, y + 60}});
    prop.outline = {{SIDE + 30, END}, {{TERRAIN_CASTER_BOX, {}, {SIDE, END - 100}, 240, 330}}};
    prop.model.geometryClass = PR_CLASS_STONE;
    prop.model.allowsImpostors = false;
}

void MakeTerrace(CProp& prop, uint32_t) {
    constexpr float STAIRS = 200, STAIRS_X = 150, X = 400, BACK = PROP_TERRACE_DEPTH, HEIGHT = 84;
    constexpr int32_t STEPS = 8;
    // The treads lie across the ramp on which players really walk.
    for (int32_t step = 0; step < STEPS; ++step) {
        const float y = STAIRS * (float(step) + 0.5f) / STEPS - 6,
                    top = HEIGHT * float(step + 1) / STEPS - 0.5f;
        prop.Add({PATTERN_MASONRY, TINT_ROCK},
                 PieceBlock({-STAIRS_X, y + 3, STAIRS_X, STAIRS}, top - 20, top - 4));
        prop.Add(STUFF_DRESSED, PieceBlock({-STAIRS_X, y, STAIRS_X, y + 30}, top - 4, top - 0.3f));
    }
    prop.Add(STUFF_STONE, PieceBlock({-X - 8, STAIRS - 8, X + 8, BACK + 8}, -PROP_FOOTING, HEIGHT - 8));
    prop.Add({PATTERN_MASONRY, TINT_MARBLE},
             PieceBlock({-X - 13, STAIRS - 13, X + 13, BACK + 13}, HEIGHT - 8, HEIGHT));
    prop.Add(STUFF_MOSAIC, PieceDisc(140, HEIGHT + 1).Moved({0, (STAIRS + BACK) / 2, 0}));
    for (const float side : {-1.0f, 1.0f}) {
        const float x = side * (STAIRS_X + 18);
        const Coord3f rail[] = {At(x, 10, 10), At(x, STAIRS, HEIGHT), At(side * X, STAIRS, HEIGHT),
                                At(side * X, BACK, HEIGHT), At(x, BACK, HEIGHT)};
        for (size_t i = 1; i < std::size(rail); ++i) AddBalustrade(prop, rail[i - 1], rail[i]);
        prop.Add(STUFF_STONE, ShapeExtrude({{0, -10}, {STAIRS, -10}, {STAIRS, HEIGHT}, {0, 8}}, 22)
                                  .Turned(-AXIS_UP, MATH_PI / 2)
                                  .Moved({x, 0, 0}));
        prop.Within(MATH_PI, {side * 280, STAIRS - 8, 0}, [&] { PartRoundel(prop, 24, 40); });
    }
    prop.shape = PathContentMakeTerrace(STAIRS, 2 * STAIRS_X, {2 * X, BACK - STAIRS}, HEIGHT);
    for (const RectF& cheek :
         {RectF{-STAIRS_X - 40, 0, -STAIRS_X - 2, STAIRS}, {STAIRS_X + 2, 0, STAIRS_X + 40, STAIRS}}) {
        prop.shape.AddBox(cheek, HEIGHT / 2);
        prop.shape.AddSolid(cheek, -HEIGHT - 40, 0, PATH_SOLID_CAMERA);
    }
    // Closes the gap behind the terrace, which is too narrow for the camera.
    prop.shape.AddBox({-X, BACK, X, BACK + 30}, HEIGHT);
    prop.outline = {{X, 20},
                    {{TERRAIN_CASTER_BOX, {0, (STAIRS + BACK) / 2}, {X, (BACK - STAIRS) / 2}, 0, HEIGHT}}};
    prop.model.geometryClass = PR_CLASS_STONE;
    prop.model.allowsImpostors = false;
}

void MakeJetty(CProp& prop, uint32_t) {
    constexpr float LENGTH = 720, X = 70, HEIGHT = 24, RAMP = LENGTH / 4, BED = -260;
    constexpr Stuff WEATHERED = {PATTERN_PLANKS, TINT_GREY_WOOD};
    const auto getHeight = [](float y) { return HEIGHT * std::min(y / RAMP, 1.0f); };
    for (int32_t plank = 0; plank < int32_t(LENGTH / PATTERN_PLANK_WIDTH); ++plank) {
        const float y = (float(plank) + 0.5f) * PATTERN_PLANK_WIDTH, slip = 4 * std::sin(2.4f * float(plank));
        prop.Add(WEATHERED, PieceBeam(At(slip - X - 6, y, getHeight(y) - 2),
                                      At(slip + X + 6, y, getHeight(y) - 2), 18.5f, 5));
    }
    Mesh side = PieceBeam(At(X - 10, RAMP, HEIGHT - 11), At(X - 10, LENGTH, HEIGHT - 11), 12);
    for (float y = RAMP; y <= LENGTH; y += RAMP)
        side += ShapeLathe({{9, BED}, {8, HEIGHT + 30}, {0, HEIGHT + 33}}, 6).Moved({X + 6, y - 10, 0});
    prop.Add(STUFF_BEAM, side + side.Mirrored());
    prop.groundHeight = BED;
    prop.shape = PathContentMakeJetty(LENGTH, 2 * X, HEIGHT);
    prop.outline.halfSize = {X, X};
    prop.model.geometryClass = PR_CLASS_WOOD;
}

// Rows of benches below a striped awning.
void MakeStand(CProp& prop, uint32_t) {
    constexpr float X = 190, Y = 130, ROOF = 330;
    constexpr int32_t TIERS = 4, STRIPES = 9;
    for (int32_t tier = 0; tier < TIERS; ++tier) {
        const float front = Y - 2 * Y * float(tier) / TIERS, top = 105 + 34 * float(tier);
        prop.Add(STUFF_STONE, PieceBlock({-X, front - 2 * Y / TIERS, X, front}, -PROP_FOOTING, top));
        prop.Add(STUFF_WOOD, PieceBlock({8 - X, front - 26, X - 8, front + 3}, top, top + 6));
    }
    const Mesh posts = PieceBeam(At(X - 8, Y - 8, 100), At(X - 8, Y - 8, ROOF - 50), 11) +
                       PieceBeam(At(X - 8, 8 - Y, 200), At(X - 8, 8 - Y, ROOF), 11);
    prop.Add(STUFF_BEAM, posts + posts.Mirrored());
    PartAwning(prop, {X + 10, Y + 14}, ROOF - 54, ROOF + 6, TINT_RED, STRIPES);
    prop.Occupy({X, Y}, 220);
}
