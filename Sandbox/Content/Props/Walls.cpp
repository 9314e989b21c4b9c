// Walls, towers, and the gate.
#include "Engine/Map/Props/Data/PrFlags.h"
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr float DEEP_FOOTING = 3 * PROP_FOOTING;

void AddTower(CProp& prop, float radius, float height) {
    const float top = radius + 16;
    prop.Add(STUFF_STONE,
             PieceRound(
                 {{radius + 26, -DEEP_FOOTING}, {radius + 10, 20}, {radius, 80}, {radius - 5, height - 105}},
                 16, PATTERN_MASONRY));
    prop.Add(
        {PATTERN_MASONRY, TINT_MARBLE},
        PieceRound({{radius - 6, height - 106}, {top, height - 88}, {top, height}}, 16, PATTERN_MASONRY));
    prop.Add(STUFF_DRESSED,
             PieceBlock({-7, radius - 10, 7, top + 2}, height - 118, height - 90).Around(AXIS_UP, 16));
    prop.Add(
        STUFF_SOOT,
        PieceBlock({-10, top - 6, 10, top + 1}, height - 62, height - 28).Around(AXIS_UP, 8) +
            PieceBlock({-4, radius - 10, 4, radius}, 0.4f * height, 0.4f * height + 48).Around(AXIS_UP, 4));
    prop.Within(0, At(0, 0, height), [&] {
        PartSpire(prop, {PATTERN_TILES, TINT_TERRACOTTA}, top + 26, 2 * radius, 16);
    });
}

void AddMerlons(CProp& prop, float halfLength, float y, float height, int32_t count) {
    const float pitch = 2 * halfLength / float(count);
    for (int32_t i = 0; i < count; ++i) {
        const float x = pitch * (float(i) + 0.5f) - halfLength, half = 0.3f * pitch;
        prop.Add(STUFF_STONE, PieceBlock({x - half, y - 10, x + half, y + 10}, height, height + 32));
        prop.Add(STUFF_DRESSED,
                 PieceBlock({x - half - 3, y - 13, x + half + 3, y + 13}, height + 32, height + 39));
    }
}

void AddGateLeaves(CProp& prop, float halfWidth, float height) {
    enum EBone : uint32_t { EAST = 1, WEST };
    constexpr float OPEN_RADIANS = 1.5f, SWING_SECONDS = 2, HOLD_SECONDS = 0.1f;
    const Mesh planks = PieceBlock({0.5f, -5, halfWidth - 6, 5}, 2, height);
    Mesh straps;
    for (const float at : {0.14f, 0.42f, 0.7f})
        straps += PieceBlock({2, -7, halfWidth - 6, 7}, at * height, at * height + 10);
    for (const auto& [stuff, mesh] : {std::pair(STUFF_WOOD, planks), {STUFF_IRON, straps}})
        prop.Add(stuff, mesh.OnBones({EAST}) + mesh.Mirrored().OnBones({WEST}));

    prop.model.bones = {{}, {0, {halfWidth - 8, 0, 0}}, {0, {8 - halfWidth, 0, 0}}};
    const auto swing = [&](uint32_t id, float from, float to) {
        ModelSequenceDesc sequence = {
            .id = id, .seconds = SWING_SECONDS + HOLD_SECONDS, .loopStart = SWING_SECONDS};
        for (const uint32_t bone : {EAST, WEST})
            sequence.motions.Add({bone, ModelKeysOf(SWING_SECONDS, 10, [&](float phase) {
                                      return TurnAbout(AXIS_UP,
                                                       (bone == EAST ? -1.0f : 1.0f) *
                                                           PaintMix(from, to, PaintStep(0, 1, phase)));
                                  })});
        return sequence;
    };
    prop.model.sequences = {swing(PROP_GATE_STANDS_OPEN, OPEN_RADIANS, OPEN_RADIANS),
                            swing(PROP_GATE_SHUTS, OPEN_RADIANS, 0), swing(PROP_GATE_OPENS, 0, OPEN_RADIANS)};
}

}  // namespace

// A buttress at one end hides the joint to the next wall.
void MakeWall(CProp& prop, uint32_t form) {
    constexpr float X = PROP_WALL_LENGTH / 2;
    const bool isLow = form == PROP_LOW_WALL - PROP_WALL;
    const float height = isLow ? 96 : PROP_WALL_HEIGHT, y = isLow ? 20 : 40;
    prop.Add(STUFF_STONE, PieceBlock({-X, -y, X, y}, -DEEP_FOOTING, height));
    prop.Add({PATTERN_MASONRY, TINT_ROCK}, PieceBlock({-X, -y - 6, X, y + 6}, -DEEP_FOOTING, 0.2f * height));
    prop.Add(STUFF_DRESSED, PieceBlock({-X, -y - 6, X, y + 6}, height - 4, height + 6));
    prop.Add({PATTERN_MASONRY, TINT_MARBLE},
             PieceBlock({X - 28, -y - 18, X + 28, y + 18}, -DEEP_FOOTING, height + 44));
    prop.Add(STUFF_DRESSED, PieceBlock({X - 33, -y - 23, X + 33, y + 23}, height + 44, height + 54));
    if (isLow)
        for (const float x : {-90.0f, 0.0f, 90.0f})
            prop.Within(0, {x, y - 3, 0}, [&] { PartRoundel(prop, x ? 15 : 24, 56); });
    else
        AddMerlons(prop, X - 26, y - 8, height + 6, 4);
    prop.Occupy({X + 6, y + 12}, height + 20);
    prop.model.allowsImpostors = false;
}

void MakeTower(CProp& prop, uint32_t) {
    AddTower(prop, 120, 420);
    prop.OccupyRound(136, 420);
    prop.outline.casters.Add({TERRAIN_CASTER_CONE, {}, {160, 160}, 420, 660});
}

void MakeGate(CProp& prop, uint32_t) {
    constexpr float PASSAGE = 105, ARCH = 240, X = PROP_GATE_WIDTH / 2, Y = 120, HEIGHT = 360, TOWER = 100;
    Outline front = {{PASSAGE, -DEEP_FOOTING}, {X - TOWER, -DEEP_FOOTING}, {X - TOWER, HEIGHT},
                     {TOWER - X, HEIGHT},      {TOWER - X, -DEEP_FOOTING}, {-PASSAGE, -DEEP_FOOTING}};
    const Outline arch = PieceArchOutline(PASSAGE, ARCH);
    for (size_t i = arch.Count(); --i > 1;) front.Add(arch[i]);
    prop.Add(STUFF_STONE, ShapeExtrude(front, 2 * Y - 50));
    prop.Add(STUFF_DRESSED, PieceBlock({TOWER - X, 16 - Y, X - TOWER, Y - 16}, HEIGHT - 4, HEIGHT + 8));
    for (const float turn : {0.0f, MATH_PI})
        prop.Within(turn, {}, [&] {
            prop.Within(0, {X - TOWER, 0, 0}, [&] { AddTower(prop, TOWER + 10, 480); });
            prop.Within(0, {0, Y - 25, 0}, [&] {
                PartArchStones(prop, PASSAGE, ARCH, 26, 8);
                PartRoundel(prop, 32, 314);
            });
            AddMerlons(prop, PASSAGE + 10, Y - 30, HEIGHT + 8, 3);
        });
    AddGateLeaves(prop, PASSAGE, ARCH);

    prop.shape = PathContentMakeGate(2 * PASSAGE, 2 * Y, X - PASSAGE, HEIGHT);
    prop.outline = {{X, Y}, {{TERRAIN_CASTER_BOX, {}, {PASSAGE, Y}, ARCH, HEIGHT}}};
    for (const float x : {TOWER - X, X - TOWER})
        prop.outline.casters.Add({TERRAIN_CASTER_POST, {x, 0}, {Y, Y}, 0, 560});
    prop.model.geometryClass = PR_CLASS_STONE;
}
