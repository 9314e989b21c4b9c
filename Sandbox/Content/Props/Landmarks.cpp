// The buildings of the crafts, which are visible from afar.
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr uint32_t MOVING = 1;  // the bone of the bell and of the sails

Mesh Square(float half, float bottom, float top) {
    return PieceBlock({-half, -half, half, half}, bottom, top);
}

void AddBelfry(CProp& prop, float half) {
    constexpr float HEIGHT = 210, OPENING = 66, SWING_SECONDS = 4;
    prop.OnSides({half, half}, [&](uint32_t, float) {
        Outline wall = {{OPENING, 0},       {half - 1, 0}, {half - 1, HEIGHT},
                        {1 - half, HEIGHT}, {1 - half, 0}, {-OPENING, 0}};
        const Outline arch = PieceArchOutline(OPENING, 165);
        for (size_t i = arch.Count(); --i > 1;) wall.Add(arch[i]);
        prop.Add(STUFF_STONE, ShapeExtrude(wall, 26).Moved({0, -13, 0}));
        prop.Within(0, {0, -13, 0}, [&] { PartArchStones(prop, OPENING, 165, 20, 15); });
    });
    prop.Add(STUFF_DRESSED, Square(half + 14, HEIGHT, HEIGHT + 18));
    prop.Within(0, At(0, 0, HEIGHT + 24), [&] {
        PartSpire(prop, {PATTERN_TILES, TINT_VERDIGRIS}, half + 36, 380, 4);
    });

    prop.Add(STUFF_GOLD,
             ShapeLathe({{0, 90}, {50, 45}, {48, 54}, {34, 78}, {28, 118}, {16, 134}, {5, 138}, {5, 190}}, 12)
                 .OnBones({MOVING}));
    prop.model.bones = {{}, {0, prop.Place(At(0, 0, 170))}};
    const auto swing = [](float phase) {
        return TurnAbout(AXIS_FORWARD, 0.15f * std::sin(2 * MATH_PI * phase));
    };
    prop.model.sequences = {
        {.seconds = SWING_SECONDS, .motions = {{MOVING, ModelKeysOf(SWING_SECONDS, 16, swing)}}}};
}

}  // namespace

void MakeBellTower(CProp& prop, uint32_t) {
    constexpr float HALF = 140, STAGES[] = {-PROP_FOOTING, 290, 500, 720};
    for (size_t stage = 0; stage < 3; ++stage) {
        const float half = HALF - 8 * float(stage), bottom = STAGES[stage], top = STAGES[stage + 1];
        prop.Add(STUFF_STONE, Square(half, bottom, top));
        prop.Add(STUFF_DRESSED, Square(half + 14, top - 6, top + 8));
        prop.OnSides({half, half}, [&](uint32_t side, float) {
            prop.Add({PATTERN_MASONRY, TINT_MARBLE},
                     PieceBlock({half - 30, -30, half + 9, 9}, bottom, top - 6));
            if (stage == 2) PartRoundel(prop, 76, bottom + 112);
            if (stage == 1)
                for (const float x : {-42.0f, 42.0f})
                    prop.Within(0, At(x, 0, bottom + 46), [&] { PartOpening(prop, 22, 115, STUFF_GLASS); });
            // The door leads to a terrace.
            if (stage == 0 && side == 0)
                prop.Within(0, At(0, 0, 84), [&] { PartDoor(prop, TINT_BLUE, 48, 160); });
        });
    }
    prop.Within(0, At(0, 0, STAGES[3] + 8), [&] { AddBelfry(prop, HALF - 22); });
    prop.Occupy({HALF + 9, HALF + 9}, 960);
    prop.outline.casters.Add({TERRAIN_CASTER_CONE, {}, {HALF + 30, HALF + 30}, 960, 1340});
}

void MakeWindmill(CProp& prop, uint32_t) {
    constexpr float TURN_SECONDS = 16;
    constexpr Coord3f HUB = At(0, 168, 470);
    prop.Add(STUFF_STONE, PieceRound({{165, -PROP_FOOTING}, {152, 130}}, 14, PATTERN_MASONRY));
    prop.Add({PATTERN_PLAIN, TINT_CREAM}, PieceRound({{148, 130}, {108, 440}}, 14, PATTERN_PLAIN));
    prop.Add(STUFF_BEAM, ShapeLathe({{150, 122}, {160, 124}, {160, 138}, {144, 140}}, 14));
    prop.Within(0, At(0, 0, 440), [&] { PartSpire(prop, {PATTERN_TILES, TINT_RUSSET}, 140, 170); });
    prop.Within(0, At(0, 158, 0), [&] { PartDoor(prop, TINT_RED); });
    for (const float turn : {0.0f, 1.8f, -1.8f, MATH_PI})
        prop.Within(turn, {}, [&] {
            prop.Within(0, At(0, 134, 245), [&] { PartWindow(prop, {.shutters = TINT_RED}); });
        });

    Mesh frame = PieceBeam({}, At(0, 0, 345), 12) + PieceBeam(At(74, 0, 80), At(74, 0, 340), 5);
    for (float height = 82; height < 345; height += 43)
        frame += PieceBeam(At(-14, 3, height), At(78, 3, height), 4);
    const auto mount = [&](const Mesh& arm) {
        return arm.Around(AXIS_FORWARD, 4).Turned(AXIS_FORWARD, 0.5f).Moved(HUB).OnBones({MOVING});
    };
    prop.Add(STUFF_BEAM,
             mount(frame) + PieceBeam(At(0, 60, -HUB.z), HUB + AXIS_FORWARD * 18, 26).OnBones({MOVING}));
    prop.Add({PATTERN_PLAIN, TINT_CREAM}, mount(PieceBlock({6, -3, 72, -1}, 90, 336)));
    prop.model.bones = {{}, {0, HUB}};
    const auto turn = [](float phase) { return TurnAbout(AXIS_FORWARD, 2 * MATH_PI * phase); };
    prop.model.sequences = {
        {.seconds = TURN_SECONDS, .motions = {{MOVING, ModelKeysOf(TURN_SECONDS, 24, turn)}}}};
    prop.model.cylinders = {{390, 830, -PROP_FOOTING}};
    prop.OccupyRound(165, 500);
}

// Shaped like a bottle, with iron bands.
void MakeKiln(CProp& prop, uint32_t) {
    const Outline bottle = {
        {150, -PROP_FOOTING}, {158, 60}, {152, 150}, {116, 250}, {66, 340}, {46, 420}, {44, 480}};
    prop.Add(STUFF_BRICK,
             PieceRound(OutlineSmooth(bottle, 2), 16, PATTERN_MASONRY).Changed([](MeshVertex& vertex) {
                 vertex.form *= 2;
             }));
    prop.Add(STUFF_DRESSED, ShapeLathe({{44, 474}, {55, 482}, {55, 498}, {38, 498}, {0, 440}}, 12));
    prop.Add({PATTERN_PLAIN, TINT_TEAL}, ShapeLathe({{50, 408}, {48, 436}}, 16));
    for (const Coord2f ring : {bottle[2], bottle[3], bottle[4]})
        prop.Add(STUFF_IRON, ShapeTorus(ring.x + 1, 4, 16, 4).Moved(At(0, 0, ring.y)));
    prop.Add(STUFF_BRICK, ShapeExtrude(PieceArchOutline(58, 130), 70).Moved({0, 140, 0}));
    prop.Within(0, At(0, 175, 0), [&] { PartOpening(prop, 36, 96); });
    PartFire(prop, At(0, 192, 16), 52);
    PartSmoke(prop, At(0, 0, 500), 70);
    prop.OccupyRound(178, 260);
    prop.outline.casters.Add({TERRAIN_CASTER_POST, {}, {55, 55}, 260, 500});
}

void MakeForge(CProp& prop, uint32_t) {
    constexpr Coord2f HALF = {170, 115};
    constexpr float EAVES = 150;
    prop.Add(STUFF_STONE, PieceBlock({-HALF.x, -HALF.y, HALF.x, 26 - HALF.y}, -PROP_FOOTING, EAVES));
    const Mesh frame = PieceBeam(At(160, 105, -PROP_FOOTING), At(160, 105, EAVES), 17) +
                       PieceBeam(At(160, 105, 100), At(110, 105, EAVES), 10) +
                       PieceBeam(At(160, -HALF.y, EAVES), At(160, HALF.y, EAVES), 15) +
                       PieceBeam(At(160, 0, EAVES), At(160, 0, EAVES + 90), 12);
    prop.Add(STUFF_BEAM,
             frame + frame.Mirrored() + PieceBeam(At(-HALF.x, 105, EAVES), At(HALF.x, 105, EAVES), 14));
    prop.Within(0, At(0, 0, EAVES), [&] { PartRoof(prop, {PATTERN_TILES, TINT_SLATE}, HALF, 95, 26); });
    prop.Add(STUFF_BRICK, PieceBlock({-120, -90, -10, 10}, -10, 42) +
                              PieceBlock({-112, -90, -18, -10}, 105, 150) +
                              PieceBlock({-92, -92, -38, -42}, 42, 320));
    prop.Add(STUFF_SOOT, PieceBlock({-105, -42, -25, 0}, 42, 45));
    PartFire(prop, At(-65, -18, 54), 40);
    PartHeat(prop, At(-65, -8, 92), {58, 44, 58});
    PartSmoke(prop, At(-65, -67, 325), 48);
    prop.Add({PATTERN_BARK, TINT_WOOD}, ShapeLathe({{22, -10}, {19, 24}, {0, 24}}, 8).Moved({55, 45, 0}));
    prop.Add(STUFF_IRON,
             ShapeExtrude({{-14, 24}, {14, 24}, {7, 33}, {32, 45}, {-20, 45}, {-20, 39}, {-7, 33}}, 14, 1)
                 .Moved({55, 45, 0}));
    PartBarrel(prop, {120, -55, 0});
    prop.Occupy(HALF, EAVES + 40);
}
