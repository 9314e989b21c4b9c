// Houses, all built by the same rules: a plinth, storeys of stone or projecting timber, bays with a door, a
// window or braces, gables, a roof with dormers, and a chimney.
#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Props/Makers.h"

namespace {

constexpr float PLINTH = 22, STOREY = 122, JUT = 13, BAY = 96, SILL = 46;
enum ERidge { EAVES_IN_FRONT, GABLE_IN_FRONT };

struct HouseForm {
    Coord2f halfSize;
    uint32_t storeys, stoneStoreys;
    ERidge ridge;
    EPropTint plaster, paint;
    Stuff roof;
    bool isShop = false, isHeated = false;
};
constexpr Stuff CLAY = {PATTERN_TILES, TINT_TERRACOTTA}, OLD_CLAY = {PATTERN_TILES, TINT_RUSSET};
constexpr Stuff SLATE = {PATTERN_TILES, TINT_SLATE}, THATCH = {PATTERN_STRAW, TINT_STRAW};
constexpr HouseForm FORMS[] = {
    {{145, 170}, 2, 1, GABLE_IN_FRONT, TINT_CREAM, TINT_TEAL, CLAY, true},
    {{200, 145}, 2, 0, EAVES_IN_FRONT, TINT_OCHRE, TINT_BLUE, OLD_CLAY, false, true},
    {{140, 160}, 3, 1, GABLE_IN_FRONT, TINT_ROSE, TINT_TEAL, SLATE},
    {{190, 140}, 2, 2, EAVES_IN_FRONT, TINT_CREAM, TINT_RED, SLATE, true, true},
    {{140, 165}, 2, 0, GABLE_IN_FRONT, TINT_SKY, TINT_RED, OLD_CLAY},
    {{240, 155}, 2, 1, EAVES_IN_FRONT, TINT_CREAM, TINT_RED, CLAY, true, true},
    {{150, 130}, 1, 1, EAVES_IN_FRONT, TINT_OCHRE, TINT_BLUE, CLAY},
    {{145, 160}, 3, 1, GABLE_IN_FRONT, TINT_OCHRE, TINT_TEAL, CLAY, true},
    {{190, 135}, 1, 0, EAVES_IN_FRONT, TINT_CREAM, TINT_TEAL, THATCH, false, true},
    {{140, 170}, 1, 1, GABLE_IN_FRONT, TINT_CREAM, TINT_BLUE, THATCH},
    {{170, 240}, 1, 0, GABLE_IN_FRONT, TINT_OCHRE, TINT_WOOD, OLD_CLAY},
    {{290, 180}, 3, 2, EAVES_IN_FRONT, TINT_CREAM, TINT_BLUE, {PATTERN_TILES, TINT_VERDIGRIS}},
};

class CHouseBuilder {
public:
    CHouseBuilder(CProp& prop, uint32_t form) : m_prop(prop), m_form(FORMS[form]), m_random(form + 1) {}

    void Build() {
        constexpr float FLOWER_BOX = 40;  // with some room for the camera
        Coord2f half = m_form.halfSize;
        m_prop.Add({PATTERN_MASONRY, TINT_ROCK},
                   PieceBlock({-half.x - 4, -half.y - 4, half.x + 4, half.y + 4}, -PROP_FOOTING, PLINTH));
        float height = PLINTH;
        for (uint32_t storey = 0; storey < m_form.storeys; ++storey, height += STOREY) {
            if (storey && storey >= m_form.stoneStoreys) half += {JUT / 2, JUT};
            AddStorey(storey, half, height);
            const Coord2f reach = half + Coord2f{FLOWER_BOX, FLOWER_BOX};
            // Above the heads of players who stand at the wall.
            if (storey)
                m_prop.shape.AddSolid({-reach.x, -reach.y, reach.x, reach.y}, -height - STOREY, -height,
                                      PATH_SOLID_CAMERA);
        }
        m_prop.Occupy(m_form.halfSize + Coord2f{4, 4}, height);
        KeepWalkersOffWalls(m_form.halfSize);

        const float turn = m_form.ridge == GABLE_IN_FRONT ? MATH_PI / 2 : 0;
        if (turn) std::swap(half.x, half.y);
        const float rise = half.y * (turn ? 1.25f : 1.05f);
        m_prop.Within(turn, At(0, 0, height), [&] { AddRoof(half, rise); });
        m_prop.outline.casters.Add(
            {TERRAIN_CASTER_ROOF, {}, half + Coord2f{20, 20}, height - 10, height + rise, turn});
        KeepCameraOutOfRoof(half, height, rise);
    }

private:
    // Keeps players off the walls, so that there is room for the camera: most of it before the front, where
    // they stop. Narrower gaps between two houses aren't passages.
    void KeepWalkersOffWalls(Coord2f half) {
        constexpr float ROOM = 30, ROOM_IN_FRONT = 50;
        const float front = half.y + ROOM_IN_FRONT;
        m_prop.shape.AddFootprint(std::array<Coord2f, 4>{{{-half.x - ROOM, -half.y - ROOM},
                                                          {half.x + ROOM, -half.y - ROOM},
                                                          {half.x + ROOM, front},
                                                          {-half.x - ROOM, front}}});
    }

    // Solids in steps up to the ridge, which is parallel to x before the house is rotated. Dormers are at the
    // eaves.
    void KeepCameraOutOfRoof(Coord2f half, float height, float rise) {
        constexpr int32_t STEPS = 4;
        constexpr float DORMERS = 90;
        const bool isTurned = m_form.ridge == GABLE_IN_FRONT;
        for (int32_t step = 0; step < STEPS; ++step) {
            const float low = rise * float(step) / STEPS, high = rise * float(step + 1) / STEPS;
            const float width = half.y * (!isTurned && low < DORMERS ? 1 : 1 - low / rise);
            const Coord2f reach = isTurned ? Coord2f{width, half.x} : Coord2f{half.x, width};
            m_prop.shape.AddSolid({-reach.x, -reach.y, reach.x, reach.y}, -height - high, -height - low,
                                  PATH_SOLID_CAMERA);
        }
    }

    bool Happens(float chance) { return m_random.GetFloat() < chance; }

    void AddStorey(uint32_t storey, Coord2f half, float base) {
        const bool isStone = storey < m_form.stoneStoreys;
        m_prop.Add(isStone ? STUFF_STONE : Stuff{PATTERN_PLAIN, m_form.plaster},
                   PieceBlock({-half.x, -half.y, half.x, half.y}, base, base + STOREY));
        m_prop.OnSides(half, [&](uint32_t side, float width) {
            m_prop.Within(0, At(0, 0, base), [&] {
                isStone ? AddQuoins(width) : AddFrame(width, storey && side % 2 == 0);
                AddBays(width, isStone, side, storey);
            });
        });
    }

    void AddQuoins(float width) {
        constexpr int32_t STONES = 5;
        for (int32_t i = 0; i < STONES; ++i) {
            const Coord2f size = i % 2 ? Coord2f{30, 16} : Coord2f{16, 30};
            m_prop.Add(STUFF_DRESSED,
                       PieceBlock({width / 2 - size.x, -size.y, width / 2 + 2.5f, 2.5f},
                                  STOREY * float(i) / STONES + 1, STOREY * float(i + 1) / STONES - 1));
        }
    }

    void AddFrame(float width, bool hasJoists) {
        const float x = width / 2;
        m_prop.Add(STUFF_BEAM, PieceBeam(At(x - 2, -2, 0), At(x - 2, -2, STOREY), 16) +
                                   PieceStrip({-x, STOREY - 5}, {x, STOREY - 5}, 10, 4.5f));
        if (!hasJoists) return m_prop.Add(STUFF_BEAM, PieceStrip({-x, 5}, {x, 5}, 12, 4.5f));
        m_prop.Add(STUFF_BEAM, PieceStrip({-x, 5}, {x, 5}, 15, 7));
        for (float at = 14 - x; at < x; at += (width - 30) / 6)
            m_prop.Add(STUFF_BEAM, PieceBeam(At(at, -JUT, -7), At(at, 6, -7), 10));
    }

    void AddBays(float width, bool isStone, uint32_t side, uint32_t storey) {
        const int32_t bays = MathRoundToInt(width / BAY);
        const float bayWidth = width / float(bays), x = bayWidth / 2;
        for (int32_t bay = 0; bay < bays; ++bay) {
            const float middle = bayWidth * (float(bay) + 0.5f) - width / 2;
            const bool isFront = side == 0, isOuter = bay == 0 || bay == bays - 1;
            m_prop.Within(0, {middle, 0, 0}, [&] {
                if (!isStone && bay) m_prop.Add(STUFF_BEAM, PieceStrip({-x, 0}, {-x, STOREY}, 11, 4));
                if (isFront && !storey && bay == bays / 2) return AddEntrance(x);
                const bool hasWindow =
                    isFront ? !storey || isStone || bays % 2 == 0 || bay % 2 == 0 || Happens(0.5f)
                            : isOuter == (side == 2);
                if (hasWindow) AddWindow(isStone, isFront, SILL);
                if (!isStone) AddBraces(middle > 0 ? -x : x, hasWindow);
            });
        }
    }

    void AddBraces(float x, bool isUnderWindow) {
        const float top = isUnderWindow ? SILL - 8 : STOREY - 8;
        m_prop.Add(STUFF_BEAM,
                   PieceStrip({-x, SILL - 5}, {x, SILL - 5}, 8, 3.5f) + PieceStrip({-x, 8}, {x, top}, 8, 3));
        if (isUnderWindow) m_prop.Add(STUFF_BEAM, PieceStrip({x, 8}, {-x, top}, 8, 2.4f));
    }

    void AddWindow(bool isStone, bool isFront, float sill) {
        PartWindowStyle style = {isStone ? STUFF_DRESSED : STUFF_BEAM};
        if (isStone || isFront) style.shutters = m_form.paint;
        if (isFront && Happens(0.55f)) style.flowers = Happens(0.6f) ? TINT_RED : TINT_PINK;
        m_prop.Within(0, At(0, 0, sill), [&] { PartWindow(m_prop, style); });
    }

    void AddEntrance(float x) {
        m_prop.Within(0, At(0, 0, -PLINTH), [&] { PartDoor(m_prop, m_form.paint, 28, 106); });
        if (!m_form.isShop) return;
        m_prop.Add(STUFF_IRON,
                   PieceBeam(At(x, 0, 112), At(x, 74, 112), 3) + PieceBeam(At(x, 0, 84), At(x, 24, 112), 2));
        for (const float turn : {-MATH_PI / 2, MATH_PI / 2})
            m_prop.Within(turn, At(x + 2 * turn, 48, 0), [&] { PartRoundel(m_prop, 14, 90); });
    }

    void AddGable(float x, float rise) {
        const bool isStone = m_form.stoneStoreys == m_form.storeys;
        m_prop.Add(isStone ? STUFF_STONE : Stuff{PATTERN_PLAIN, m_form.plaster},
                   ShapeExtrude({{-x, 0}, {x, 0}, {0, rise}}, 8).Moved({0, -4, 0}));
        AddWindow(isStone, false, 26);
        if (isStone) return;
        const float collar = 0.55f * rise;
        const Mesh half = PieceStrip({0.3f * x, 0}, {0.3f * x, collar}, 10, 4) +
                          PieceStrip({0.7f * x, 0}, {0.3f * x, 0.8f * collar}, 8, 3);
        m_prop.Add(STUFF_BEAM, half + half.Mirrored() +
                                   PieceStrip({-0.45f * x, collar}, {0.45f * x, collar}, 10, 4.5f) +
                                   PieceStrip({0, collar}, {0, rise - 4}, 10, 4));
    }

    // The dormer's ridge extends back to the roof.
    void AddDormer() {
        constexpr float HALF = 36, HEIGHT = 68, DEPTH = 110;
        m_prop.Add({PATTERN_PLAIN, m_form.plaster},
                   ShapeExtrude(OutlineMirrored({{HALF, 0}, {HALF, HEIGHT}, {0, HEIGHT + HALF}}), DEPTH)
                       .Moved({0, -DEPTH / 2, 0}));
        m_prop.Within(0, At(0, 0, 18), [&] { PartWindow(m_prop); });
        m_prop.Within(MATH_PI / 2, At(0, -DEPTH / 2, HEIGHT), [&] {
            PartRoof(m_prop, m_form.roof, {DEPTH / 2, HALF}, HALF, 13);
        });
    }

    void AddRoof(Coord2f half, float rise) {
        PartRoof(m_prop, m_form.roof, half, rise, 30);
        m_prop.OnSides(half, [&](uint32_t side, float width) {
            if (side % 2) return AddGable(width / 2, rise);
            if (side || m_form.ridge == GABLE_IN_FRONT || m_form.roof.pattern == PATTERN_STRAW) return;
            const int32_t dormers = int32_t(width / 180);
            for (int32_t i = 0; i < dormers; ++i)
                m_prop.Within(0, At(width * ((float(i) + 0.5f) / float(dormers) - 0.5f), -16, 22),
                              [&] { AddDormer(); });
        });
        m_prop.Within(0, At(-0.6f * half.x, -0.28f * half.y, rise), [&] {
            m_prop.Add(STUFF_STONE, PieceBlock({-20, -20, 20, 20}, -0.5f * rise, 46) +
                                        PieceBlock({-25, -25, 25, 25}, 46, 56));
            m_prop.Add({PATTERN_PLAIN, TINT_TERRACOTTA},
                       ShapeLathe({{12, 56}, {9, 78}, {11, 81}, {0, 70}}, 7));
            if (m_form.isHeated) PartSmoke(m_prop, At(0, 0, 84), 42);
        });
    }

    CProp& m_prop;
    const HouseForm& m_form;
    CRandom m_random;
};

}  // namespace

void MakeHouse(CProp& prop, uint32_t form) { CHouseBuilder(prop, form).Build(); }
