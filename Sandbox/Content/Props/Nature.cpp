// Branching trees, bushes, and rocks.
#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr uint32_t CROWN = 1;  // the bone that sways

struct Species {
    Stuff bark;
    EPropTint tint;
    EPropLeaves leaves;
    float trunkRadius, trunkHeight;
    float spreadRadians;  // between a limb and its branches
    float limbLength, clumpRadius;
};

void Sway(CProp& prop, float pivotHeight) {
    constexpr float SECONDS = 7;
    const auto lean = [](float phase) {
        return TurnAbout(AXIS_X, 0.014f * std::sin(2 * MATH_PI * phase)) *
               TurnAbout(AXIS_FORWARD, 0.009f * std::sin(4 * MATH_PI * phase));
    };
    prop.model.bones = {{}, {0, At(0, 0, pivotHeight)}};
    prop.model.sequences = {{.seconds = SECONDS, .motions = {{CROWN, ModelKeysOf(SECONDS, 20, lean)}}}};
}

class CTreeGrower {
public:
    CTreeGrower(const Species& species, uint32_t seed) : m_species(species), m_random(seed) {}

    void Grow(CProp& prop) {
        const float radius = m_species.trunkRadius, height = m_species.trunkHeight;
        const Coord3f fork = At(Vary(0.1f * height), Vary(0.1f * height), height);
        m_wood =
            ShapeLoft({{At(0, 0, -30), 2 * radius},
                       {At(0, 0, 12), 1.25f * radius},
                       {At(-0.4f * fork.x, 0, height / 2), radius},
                       {fork, 0.9f * radius}},
                      {.section = OutlineCircle(7), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI});
        Fork(fork, AXIS_UP, m_species.limbLength, 0.72f * radius, 2);
        prop.Add(m_species.bark, m_wood);

        Mesh leaves;
        for (const Clump& clump : m_clumps)
            leaves += clump.leaves.Where([&](const Coord3f& at) { return !IsInsideOther(clump, at); });
        // Combines the light on the whole crown with that on each clump.
        const auto [low, high] = leaves.GetBox();
        const Coord3f middle = (low + high) * 0.5f;
        const float reach = (high.x - low.x + high.y - low.y) / 4;
        prop.Add({PATTERN_LEAVES, m_species.tint}, leaves.OnBones({CROWN}).Changed([&](MeshVertex& vertex) {
            const Coord3f out = (vertex.position - middle) * (1 / reach);
            vertex.normal = MathNormalize(vertex.normal * 0.7f + MathNormalize(out) + AXIS_UP * 0.3f);
            vertex.secondUv.x *= std::clamp(0.45f + 0.5f * MathLength(out) - 0.3f * out.z, 0.0f, 1.0f);
        }));
        Sway(prop, height);
        prop.OccupyRound(radius, height);
        prop.outline.casters.Add({TERRAIN_CASTER_CROWN,
                                  {middle.x, middle.y},
                                  Coord2f{reach, reach} * 0.8f,
                                  30 - high.z,
                                  -low.z - 30});
    }

private:
    struct Clump {
        Coord3f middle;
        float radius;
        Mesh leaves;
    };

    float Vary(float by) { return by * (2 * m_random.GetFloat() - 1); }

    // Nobody sees the leaves there.
    bool IsInsideOther(const Clump& clump, const Coord3f& at) const {
        return std::ranges::any_of(m_clumps, [&](const Clump& other) {
            return &other != &clump && MathLength(at - other.middle) < 0.5f * other.radius;
        });
    }

    // One branch continues the limb, and the others surround it.
    void Fork(const Coord3f& from, const Coord3f& way, float length, float radius, uint32_t depth) {
        const uint32_t sideLimbs = 2 * depth;
        const float phase = Vary(MATH_PI);
        for (uint32_t i = 0; i <= sideLimbs; ++i) {
            const Turn spread = TurnAbout(AXIS_UP, phase + 2 * MATH_PI * float(i) / float(sideLimbs)) *
                                TurnAbout(AXIS_X, (i ? m_species.spreadRadians : 0) + Vary(0.2f));
            const Coord3f ahead = (TurnBetween(AXIS_UP, way) * spread).Apply(AXIS_UP);
            const Coord3f to = from + (ahead + AXIS_UP * 0.15f) * (length * ((i ? 1 : 1.2f) + Vary(0.2f)));
            const float thickness = i ? 0.75f * radius : radius;
            m_wood +=
                ShapeLoft({{from - way * radius, thickness},
                           {(from + to) * 0.5f + At(Vary(8), Vary(8), -0.07f * length), 0.6f * thickness},
                           {to, depth > 1 ? 0.35f * thickness : 0}},
                          {.section = OutlineCircle(depth + 3), .isCapped = false, .creaseRadians = MATH_PI});
            if (depth > 1) Fork(to, ahead, 0.66f * length, 0.35f * thickness, depth - 1);
            const float clumpRadius = m_species.clumpRadius * (1 + Vary(0.2f));
            m_clumps.Add({to, clumpRadius,
                          PieceFoliage(to, clumpRadius, m_species.leaves, 8, m_random.GetUnsigned() % 1000)});
        }
    }

    const Species m_species;
    CRandom m_random;
    Mesh m_wood;
    TArray<Clump> m_clumps;
};

}  // namespace

void MakeOak(CProp& prop, uint32_t form) {
    CTreeGrower({{PATTERN_BARK, TINT_GREY_WOOD},
                 form == 2 ? TINT_LIME : TINT_OAK,
                 LEAVES_BROAD,
                 21,
                 130 + 15 * float(form),
                 0.95f,
                 125,
                 76},
                form + 1)
        .Grow(prop);
}

void MakeBirch(CProp& prop, uint32_t form) {
    CTreeGrower(
        {{PATTERN_BIRCH, TINT_MARBLE}, form ? TINT_AUTUMN : TINT_LIME, LEAVES_SMALL, 9, 150, 0.55f, 105, 58},
        form + 5)
        .Grow(prop);
}

void MakeCherry(CProp& prop, uint32_t) {
    CTreeGrower({{PATTERN_BARK, TINT_DARK_WOOD}, TINT_PINK, LEAVES_BLOSSOM, 11, 95, 0.95f, 72, 46}, 9)
        .Grow(prop);
}

// Rings of drooping boughs, each folded along its middle.
void MakeFir(CProp& prop, uint32_t form) {
    constexpr int32_t BOUGHS = 84;
    const float height = form ? 720 : 560, reach = form ? 190 : 175, bare = form ? 170 : 120;
    prop.Add({PATTERN_BARK, TINT_WOOD},
             ShapeLathe({{28, -30}, {16, 16}, {12, bare}, {1, height - 20}}, 6, MATH_PI));
    for (int32_t i = 0; i < BOUGHS; ++i) {
        const float up = float(i) / (BOUGHS - 1),
                    length = PaintMix(reach, 34, up) * (1 + 0.14f * std::sin(7.7f * float(i)));
        const Mesh bough = ShapeSurface({2, 2}, [&](Coord2f at) {
            const float aside = 0.5f - at.x, droop = PaintMix(0.6f, 1.1f, up * up);
            return At(1.05f * aside, at.y, -droop * at.y * (1.3f - 0.4f * at.y) - 0.45f * std::abs(aside)) *
                   length;
        });
        prop.Add({PATTERN_LEAVES, TINT_FIR},
                 bough.Mapped()
                     .Changed([&](MeshVertex& vertex) {
                         vertex.normal = MathNormalize(At(vertex.position.x / length, 0.8f, 0.6f));
                         vertex.secondUv.x =
                             (0.15f + 0.85f * vertex.uv.y) * PaintMix(0.85f, 1, up) + 0.3f * up;
                         vertex.uv.x = (vertex.uv.x + float(LEAVES_NEEDLES)) / float(LEAVES_KINDS);
                     })
                     .Turned(AXIS_UP, 2.4f * float(i))
                     .Moved(At(0, 0, PaintMix(bare + 60, height, up * (1.25f - 0.25f * up))))
                     .OnBones({CROWN}));
    }
    Sway(prop, bare);
    prop.OccupyRound(15, bare);
    prop.outline.casters.Add({TERRAIN_CASTER_CONE, {}, Coord2f{reach, reach} * 0.85f, bare - 40, height});
}

// The second form has flowers.
void MakeBush(CProp& prop, uint32_t form) {
    prop.Add({PATTERN_BARK, TINT_DARK_WOOD}, PieceBeam(At(0, 0, -10), At(14, 0, 30), 3).Around(AXIS_UP, 3));
    for (uint32_t i = 0; i < 4; ++i) {
        const Coord3f at = TurnAbout(AXIS_UP, 2.1f * float(i)).Apply(i ? At(24, 0, 18) : At(0, 0, 38));
        prop.Add({PATTERN_LEAVES, TINT_OAK},
                 PieceFoliage(at, 30, LEAVES_SMALL, 8, i).Changed([](MeshVertex& vertex) {
                     vertex.secondUv.x = PaintMix(0.35f, 1, vertex.secondUv.x);
                 }));
        for (uint32_t bloom = 0; bloom < 2 * form; ++bloom) {
            const Coord3f aside = TurnAbout(AXIS_UP, 2.1f * float(i)).Apply(At(0, bloom ? 15 : -15, 0));
            prop.Add({PATTERN_LEAVES, TINT_PINK},
                     PieceBloom(at * 1.55f + AXIS_UP * 12 + aside * 1.2f, 17, float(i + 4 * bloom)));
        }
    }
    prop.outline = {{40, 40}, {{TERRAIN_CASTER_CROWN, {}, {44, 44}, 0, 64}}};
    // Players can't stand inside a bush, where only leaves would be visible.
    Outline stems = OutlineCircle(5);
    for (Coord2f& corner : stems) corner = corner * 20;
    prop.shape.AddFootprint(stems);
}

// Two rows along x: cabbages, or flowering beans on poles.
void MakeCrop(CProp& prop, uint32_t form) {
    constexpr uint32_t PLANTS = 14;
    constexpr float X = PROP_CROP_LENGTH / 2, Y = 32;
    const Mesh furrow =
        ShapeLoft({{At(-X, Y, -6), 10}, {At(20 - X, Y, -6), 19}, {At(X - 20, Y, -6), 19}, {At(X, Y, -6), 10}},
                  {.section = OutlineCircle(6), .creaseRadians = MATH_PI});
    prop.Add({PATTERN_ROCK, TINT_DARK_WOOD}, furrow.Around(AXIS_UP, 2));
    for (uint32_t i = 0; i < PLANTS; ++i) {
        const Coord3f foot =
            At(PaintMix(22 - X, X - 22, float(i / 2) / (PLANTS / 2 - 1)), i % 2 ? Y : -Y, 14);
        prop.Add({PATTERN_LEAVES, form ? TINT_OAK : TINT_LIME}, PieceFoliage(foot, 17, LEAVES_BROAD, 5, i));
        if (!form) continue;
        prop.Add(STUFF_WOOD, PieceBeam(foot, foot + At(2, -0.2f * foot.y, 72), 2));
        prop.Add({PATTERN_LEAVES, TINT_OAK}, PieceFoliage(foot + AXIS_UP * 28, 16, LEAVES_BROAD, 4, i + 1));
        for (uint32_t bloom = 0; bloom < 3; ++bloom)
            prop.Add({PATTERN_LEAVES, i % 3 ? TINT_RED : TINT_PINK},
                     PieceBloom(foot + At(5 * std::cos(2.1f * float(bloom + i)),
                                          5 * std::sin(2.1f * float(bloom + i)), 34 + 13 * float(bloom)),
                                11, float(i + bloom)));
    }
    prop.outline.halfSize = {X, 2 * Y};
}

// A sphere that is cut by planes and roughened.
void MakeRock(CProp& prop, uint32_t form) {
    constexpr Coord3f SIZES[] = {{62, 50, 52}, {125, 90, 85}, {105, 95, 150}, {190, 130, 120}};
    const Coord3f size = SIZES[form];
    CRandom random(form + 3);
    Mesh rock = ShapeBall({1, 1, 1}, 18);
    for (int32_t cut = 0; cut < 18; ++cut) {
        const Coord3f normal =
            MathNormalize(At(random.GetFloat() - 0.5f, random.GetFloat() - 0.5f, random.GetFloat() - 0.35f));
        const float distance = 0.58f + 0.24f * random.GetFloat();
        rock = rock.Changed([&](MeshVertex& vertex) {
            vertex.position -= normal * std::max(MathDot(vertex.position, normal) - distance, 0.0f);
        });
    }
    rock = rock.Scaled(size)
               .Roughened(0.5f * size.x, 0.03f * size.x, form)
               .Smoothed(0.45f)
               .Moved(At(0, 0, 0.08f * size.z));
    prop.AddMossy({PATTERN_ROCK, TINT_ROCK}, rock, 0.35f);
    prop.OccupyRound(0.36f * (size.x + size.y), 0.8f * size.z);
}
