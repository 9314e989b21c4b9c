// The icons of places on the world map: enamel in brass, with a sign for each kind of place. Each world has
// its own shapes. The map ignores an image's margins when it measures an icon.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs

Sdf Town() {
    const Sdf tower =
        SdfBox({-0.24f, -0.55f, 0.24f, 0.9f}) | SdfPolygon({{-0.36f, -0.5f}, {0, -1.1f}, {0.36f, -0.5f}});
    const auto house = [](float x) {
        return SdfPolygon(
            {{x - 0.36f, 0.9f}, {x - 0.36f, 0.3f}, {x, -0.12f}, {x + 0.36f, 0.3f}, {x + 0.36f, 0.9f}});
    };
    return (tower | house(-0.66f) | house(0.66f)) - SdfBox({-0.09f, -0.3f, 0.09f, 0});
}
Sdf Tent() {
    return SdfPolygon({{0, -0.85f}, {1, 0.8f}, {0.3f, 0.8f}, {0, 0.1f}, {-0.3f, 0.8f}, {-1, 0.8f}}) |
           SdfLine({0, -0.8f}, {0, -1.1f}, 0.07f);
}
Sdf Ship() {
    return SdfPolygon({{-1, 0.3f}, {1, 0.3f}, {0.62f, 0.9f}, {-0.62f, 0.9f}}) |
           SdfPolygon({{0.08f, -1}, {0.85f, 0.12f}, {0.08f, 0.12f}}) |
           SdfPolygon({{-0.08f, -0.7f}, {-0.08f, 0.12f}, {-0.7f, 0.12f}});
}
Sdf BrokenColumn() {
    return SdfBox({-0.7f, 0.68f, 0.7f, 0.95f}) |
           SdfPolygon({{-0.42f, 0.62f},
                       {-0.42f, -0.55f},
                       {-0.12f, -0.28f},
                       {0.1f, -0.7f},
                       {0.42f, -0.35f},
                       {0.42f, 0.62f}}) |
           SdfPlaced(SdfStar(4, 1, 0.32f), {0, -0.86f}, 0.3f);
}
Sdf Coat() {  // of arms
    return SdfPolygon({{-0.8f, -0.85f}, {0.8f, -0.85f}, {0.8f, 0.15f}, {0, 1}, {-0.8f, 0.15f}}) -
           SdfPlaced(SdfStar(4, 1, 0.34f), {0, -0.1f}, 0.55f);
}
Sdf Globe() {
    const auto oval = [](Coord2f at) { return SdfRing({}, 0.86f, 0.08f)({at.x * 2.2f, at.y}) / 1.4f; };
    return SdfRing({}, 0.88f, 0.1f) | Sdf(oval) | SdfBox({-0.85f, -0.08f, 0.85f, 0.08f});
}
Sdf Beacon() {
    return SdfPolygon({{-0.4f, 0.95f}, {-0.26f, -0.1f}, {0.26f, -0.1f}, {0.4f, 0.95f}}) |
           SdfBox({-0.5f, -0.2f, 0.5f, 0}) |
           SdfPolygon({{-0.3f, -0.3f},
                       {-0.34f, -0.62f},
                       {-0.08f, -0.66f},
                       {0.06f, -1.1f},
                       {0.36f, -0.6f},
                       {0.26f, -0.3f}});
}
Sdf Stairway() {
    const Sdf arch = SdfCircle({0, -0.15f}, 0.85f) | SdfBox({-0.85f, -0.15f, 0.85f, 0.95f});
    const Sdf opening = SdfCircle({0, -0.15f}, 0.55f) | SdfBox({-0.55f, -0.15f, 0.55f, 1});
    return (arch - opening) | SdfBox({-0.5f, 0.7f, 0.5f, 0.95f}) | SdfBox({-0.2f, 0.4f, 0.5f, 0.6f}) |
           SdfBox({0.1f, 0.1f, 0.5f, 0.3f});
}
Sdf Star() { return SdfStar(8, 1, 0.45f); }

// Shapes

enum EShape { PLAQUE, SHIELD, RING, BLOSSOM, KITE };
Sdf GetShape(EShape shape, const RectF& rect) {
    const Coord2f middle = rect.Center();
    const float radius = std::min(rect.Width(), rect.Height()) / 2;
    switch (shape) {
        case PLAQUE: return SkinCutBox(rect, 0.22f * rect.Width());
        case SHIELD: {
            const float shoulder = rect.y0 + 0.62f * rect.Height();
            return SdfPolygon({{rect.x0, rect.y0 + 6},
                               {middle.x, rect.y0},
                               {rect.x1, rect.y0 + 6},
                               {rect.x1, shoulder},
                               {middle.x, rect.y1},
                               {rect.x0, shoulder}});
        }
        case RING: return SdfCircle(middle, radius);
        case BLOSSOM: {
            Sdf petals = SdfCircle(middle, 0.72f * radius);
            for (int32_t petal = 0; petal < 8; ++petal) {
                const float radians = MATH_PI * float(petal) / 4;
                petals = petals |
                         SdfCircle(middle + Coord2f{std::sin(radians), std::cos(radians)} * (0.7f * radius),
                                   0.3f * radius);
            }
            return petals;
        }
        case KITE: return SkinLozenge(middle, {radius, radius});
    }
    return {};
}

constexpr float MARGIN = 4;  // for the shadow and the halo

struct Tag {
    EShape shape;
    Coord2f size;  // without margins
    PaintColor color;
    Sdf sign;
    float signShare = 0.56f;
};

RectF GetPlate(const CSkin& skin, Coord2f size) {
    const Coord2f middle = skin.GetMiddle(), half = size * 0.5f - Coord2f{MARGIN, MARGIN};
    return {middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y};
}

// The normal and the hovered state.
void PaintTag(CCanvas& canvas, const Tag& tag) {
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED}) {
        CSkin skin(canvas, state);
        const Sdf shape = GetShape(tag.shape, GetPlate(skin, tag.size));
        const float half = std::min(tag.size.x, tag.size.y) / 2 - MARGIN,
                    rim = std::clamp(half / 9, 1.5f, 4.0f);
        if (state == SKIN_HOVERED) skin.Halo(shape, SKIN_CANDLE, 5, 0.9f);
        skin.Shadow(shape, 4, 0.8f)
            .Enamel(shape, state == SKIN_HOVERED ? tag.color * 1.35f : tag.color)
            .Rim(shape, SkinGetMetal(state), rim);
        if (half > 30) skin.Fill(SdfOutline(SdfGrown(shape, -rim - 3), 0.5f), SKIN_GOLD.middle, 0.6f);
        skin.Emblem(SdfPlaced(tag.sign, skin.GetMiddle() - Coord2f{0, tag.shape == SHIELD ? 4.0f : 0.0f},
                              half * tag.signShare),
                    SKIN_GOLD, std::clamp(half / 16, 0.8f, 2.0f));
    }
}

// Drawn additionally, and fades in and out while there is something to do.
void PaintGlow(CCanvas& canvas, EShape form, Coord2f size) {
    for (uint32_t cell = 0; cell < canvas.GetCells().x * canvas.GetCells().y; ++cell) {
        CSkin skin(canvas, cell);
        const Sdf shape = GetShape(form, GetPlate(skin, size));
        skin.Halo(shape, SKIN_CANDLE, 12, 1).Fill(shape, SKIN_CANDLE, 0.75f);
    }
}

// A stone on the lower rim for a completed stage.
void PaintMark(CCanvas& canvas, int32_t stage, float radius) {
    CSkin skin(canvas);
    const float radians = 0.55f * float(stage - 1);
    skin.Gem(skin.GetMiddle() + Coord2f{std::sin(radians), std::cos(radians)} * radius, 0.24f * radius,
             stage == 1 ? SKIN_AMBER : SKIN_JADE, SKIN_GOLD);
}

constexpr PaintColor HARD = PaintRgb(0x611718);
constexpr Coord2f STORY = {48, 74}, FAR_STORY = {68, 68}, LATE_STORY = {92, 92};

}  // namespace

// The first lands
void PaintTagTown(CCanvas& canvas) { PaintTag(canvas, {PLAQUE, {50, 60}, SKIN_TURQUOISE, Town(), 0.72f}); }
void PaintTagArena(CCanvas& canvas) {
    PaintTag(canvas, {PLAQUE, {50, 60}, SKIN_GARNET, SkinCrossedSwords(), 0.68f});
}
void PaintTagHall(CCanvas& canvas) { PaintTag(canvas, {PLAQUE, {50, 60}, SKIN_LAPIS, Coat(), 0.68f}); }
void PaintTagMeeting(CCanvas& canvas) { PaintTag(canvas, {PLAQUE, {50, 60}, SKIN_AMETHYST, Globe(), 0.68f}); }
void PaintTagOutpost(CCanvas& canvas) {
    PaintTag(canvas, {PLAQUE, {30, 32}, SKIN_AMBER * 0.75f, Tent(), 0.7f});
}
void PaintTagBeacon(CCanvas& canvas) {
    PaintTag(canvas, {SHIELD, STORY, SKIN_AMBER * 0.75f, Beacon(), 0.75f});
}
void PaintTagQuay(CCanvas& canvas) { PaintTag(canvas, {RING, {90, 90}, SKIN_LAPIS, Ship()}); }
void PaintTagQuaySmall(CCanvas& canvas) { PaintTag(canvas, {RING, {44, 44}, SKIN_LAPIS, Ship(), 0.64f}); }

// The signs of both goals are visible behind it: swords, and a wreath.
void PaintTagStory(CCanvas& canvas) {
    PaintTag(canvas, {SHIELD, STORY, SKIN_AMETHYST, BrokenColumn(), 0.8f});
}
void PaintTagStoryGlow(CCanvas& canvas) { PaintGlow(canvas, SHIELD, STORY); }
void PaintTagStoryWon(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf swords = skin.Center(SkinCrossedSwords(), 40);
    skin.Shadow(swords, 3, 0.7f).Emblem(swords, SKIN_SILVER, 2);
}
void PaintTagStoryMastered(CCanvas& canvas) {
    CSkin skin(canvas);
    Sdf leaves;
    for (const float side : {-1.0f, 1.0f})
        for (int32_t leaf = 0; leaf < 8; ++leaf) {
            const float radians = 0.32f * float(leaf) + 0.18f, tilt = leaf % 2 ? 0.5f : -0.4f;
            const Coord2f at = skin.GetMiddle() + Coord2f{side * std::sin(radians), std::cos(radians)} *
                                                      (leaf % 2 ? 44.0f : 36.0f);
            const Sdf each = SdfPlaced(SdfPolygon({{0, -1.1f}, {0.46f, -0.1f}, {0, 0.8f}, {-0.46f, -0.1f}}),
                                       at, 11, side * (MATH_PI / 2 - radians + tilt));
            leaves = leaves ? leaves | each : each;
        }
    skin.Shadow(leaves, 3, 0.7f).Emblem(leaves, SKIN_GOLD, 1.6f);
}

// On the overview, each place is a pin that points at it: five for missions, five for towns, five for arenas,
// and one for halls. Pins of the same kind differ slightly, so that many of them don't look uniform.
static void PaintPins(CCanvas& canvas, bool isGlow) {
    const struct {
        PaintColor color;
        Sdf sign;
    } kinds[] = {{SKIN_AMETHYST, SdfStar(4, 1, 0.4f)},
                 {SKIN_TURQUOISE, Town()},
                 {SKIN_GARNET, SkinCross()},
                 {SKIN_LAPIS, Coat()}};
    for (uint32_t cell = 0; cell < 16; ++cell) {
        const auto& [color, sign] = kinds[cell / 5];
        CSkin skin(canvas, cell);
        const float lean = 0.7f * (float(cell % 5) - 2);
        const Coord2f head = {16 + lean, 11};
        const Sdf pin =
            SkinLozenge(head, {10, 10}) | SdfPolygon({{head.x - 3.5f, 17}, {head.x + 3.5f, 17}, {16, 30}});
        if (isGlow) {
            skin.Halo(pin, SKIN_CANDLE, 4, 1).Fill(pin, SKIN_CANDLE, 0.8f);
            continue;
        }
        skin.Shadow(pin, 2, 0.8f)
            .Enamel(pin, color * (0.9f + 0.06f * float(cell % 5)))
            .Rim(pin, SKIN_GOLD, 1.2f)
            .Emblem(SdfPlaced(sign, head, 4.6f), SKIN_GOLD, 0.6f);
    }
}
void PaintTagPins(CCanvas& canvas) { PaintPins(canvas, false); }
void PaintTagPinsGlow(CCanvas& canvas) { PaintPins(canvas, true); }

// The far coast. The centre of the ring shows the owner.
void PaintFarTown(CCanvas& canvas) { PaintTag(canvas, {RING, FAR_STORY, SKIN_TURQUOISE, Town()}); }
void PaintFarArena(CCanvas& canvas) { PaintTag(canvas, {RING, {72, 84}, SKIN_GARNET, SkinCrossedSwords()}); }
void PaintFarOutpost(CCanvas& canvas) { PaintTag(canvas, {RING, {60, 60}, SKIN_AMBER * 0.75f, Tent()}); }
void PaintFarChallenge(CCanvas& canvas) { PaintTag(canvas, {RING, {72, 84}, SKIN_AMETHYST, SkinCrown()}); }
void PaintFarStory(CCanvas& canvas) { PaintTag(canvas, {RING, FAR_STORY, SKIN_AMETHYST, BrokenColumn()}); }
void PaintFarGlow(CCanvas& canvas) { PaintGlow(canvas, RING, FAR_STORY); }
void PaintFarFirst(CCanvas& canvas) { PaintMark(canvas, 0, 30); }
void PaintFarSecond(CCanvas& canvas) { PaintMark(canvas, 1, 30); }
void PaintFarThird(CCanvas& canvas) { PaintMark(canvas, 2, 30); }
// In the red that is replaced by the faction's colour.
void PaintFarHolder(CCanvas& canvas) {
    constexpr PaintColor DYED = PaintRgb(0xC04040);
    for (const ESkinState state : {SKIN_NORMAL, SKIN_HOVERED}) {
        CSkin skin(canvas, state);
        const Sdf cloth = GetShape(SHIELD, {16, 13, 48, 51});
        skin.Shadow(cloth, 2, 0.6f)
            .Fill(cloth, state == SKIN_HOVERED ? DYED * 1.25f : DYED)
            .InnerGlow(cloth, DYED * 0.35f, 4, 0.8f);
    }
}

// Later lands: one uses blossoms, and the other kites.
void PaintBorderTown(CCanvas& canvas) { PaintTag(canvas, {BLOSSOM, {88, 88}, SKIN_TURQUOISE, Town()}); }
void PaintBorderArena(CCanvas& canvas) {
    PaintTag(canvas, {BLOSSOM, LATE_STORY, SKIN_GARNET, SkinCrossedSwords()});
}
void PaintBorderOutpost(CCanvas& canvas) {
    PaintTag(canvas, {BLOSSOM, {56, 56}, SKIN_AMBER * 0.75f, Tent()});
}
void PaintBorderChallenge(CCanvas& canvas) { PaintTag(canvas, {BLOSSOM, {82, 96}, SKIN_LAPIS, SkinCrown()}); }
void PaintBorderStory(CCanvas& canvas) {
    PaintTag(canvas, {BLOSSOM, LATE_STORY, SKIN_AMETHYST, BrokenColumn()});
}
void PaintUnderTown(CCanvas& canvas) { PaintTag(canvas, {KITE, {88, 88}, SKIN_TURQUOISE, Town(), 0.48f}); }
void PaintUnderOutpost(CCanvas& canvas) {
    PaintTag(canvas, {KITE, {56, 56}, SKIN_AMBER * 0.75f, Tent(), 0.48f});
}
void PaintUnderSight(CCanvas& canvas) { PaintTag(canvas, {KITE, {86, 86}, SKIN_JADE, Star(), 0.48f}); }
void PaintUnderChallenge(CCanvas& canvas) {
    PaintTag(canvas, {KITE, {82, 96}, SKIN_LAPIS, SkinCrown(), 0.48f});
}
void PaintUnderStory(CCanvas& canvas) {
    PaintTag(canvas, {KITE, LATE_STORY, SKIN_AMETHYST, BrokenColumn(), 0.48f});
}
// For blossoms and lozenges.
void PaintLateGlow(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf heart = SdfCircle(skin.GetMiddle(), 20);
    skin.Halo(heart, SKIN_CANDLE, 42, 0.85f).Fill(heart, SKIN_CANDLE, 0.85f);
}
void PaintLateFirst(CCanvas& canvas) { PaintMark(canvas, 0, 42); }
void PaintLateSecond(CCanvas& canvas) { PaintMark(canvas, 1, 42); }
void PaintLateThird(CCanvas& canvas) { PaintMark(canvas, 2, 42); }

// Places that represent others, and entrances to the depths.
void PaintTagPassage(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf ring = GetShape(RING, GetPlate(skin, {94, 94}));
    skin.Shadow(ring, 5, 0.8f)
        .Slate(ring)
        .Rim(ring, SKIN_BRASS, 5)
        .Emblem(skin.Center(Star(), 26), SKIN_SILVER, 2);
}
void PaintTagPassageGlow(CCanvas& canvas) {
    CSkin plain(canvas, 0), bright(canvas, 1);
    for (const auto& [skin, strength] : {std::pair{&plain, 0.25f}, {&bright, 0.7f}})
        skin->Halo(skin->Center(Star(), 28), SKIN_CANDLE, 14, strength);
}
void PaintTagRift(CCanvas& canvas) { PaintTag(canvas, {KITE, {64, 64}, SKIN_SLATE_LIGHT, Star(), 0.5f}); }

// First the state before anybody has won there, and then the state after it.
static void PaintDepths(CCanvas& canvas, Coord2f size, const Sdf& sign, const PaintColor& color) {
    for (const uint32_t cell : {0u, 1u}) {
        CSkin skin(canvas, cell);
        const Sdf shape = GetShape(PLAQUE, GetPlate(skin, size));
        skin.Shadow(shape, 3, 0.8f)
            .Enamel(shape, cell ? color : SKIN_ASH)
            .Rim(shape, cell ? SKIN_GOLD : SKIN_PEWTER, 1.5f)
            .Emblem(SdfPlaced(sign, skin.GetMiddle(), 0.3f * size.x), cell ? SKIN_GOLD : SKIN_BRASS, 0.8f);
    }
}
void PaintTagDepths(CCanvas& canvas) { PaintDepths(canvas, {36, 50}, Beacon(), SKIN_JADE); }
void PaintTagDungeon(CCanvas& canvas) { PaintDepths(canvas, {42, 42}, Stairway(), SKIN_JADE); }
void PaintHardDepths(CCanvas& canvas) { PaintDepths(canvas, {36, 50}, Beacon(), HARD); }
void PaintHardDungeon(CCanvas& canvas) { PaintDepths(canvas, {42, 42}, Stairway(), HARD); }

// In hard mode, missions have thorns. The names of open country have an ornament, which is golden if all
// enemies have been defeated.
void PaintHardStory(CCanvas& canvas) { PaintTag(canvas, {RING, {84, 84}, HARD, BrokenColumn()}); }
void PaintHardStoryMastered(CCanvas& canvas) {
    PaintTag(canvas, {RING, {84, 84}, SKIN_AMBER * 0.8f, BrokenColumn()});
}
void PaintHardGlow(CCanvas& canvas) { PaintGlow(canvas, RING, {84, 84}); }
void PaintHardCountry(CCanvas& canvas) {
    for (const uint32_t cell : {0u, 1u}) {
        CSkin skin(canvas, cell);
        const SkinMetal& metal = cell ? SKIN_PEWTER : SKIN_GOLD;
        constexpr float LINE = 30;  // slightly above the name
        const Sdf vines = SdfPolygon({{30, LINE}, {116, LINE - 2.5f}, {116, LINE + 2.5f}}) |
                          SdfPolygon({{226, LINE}, {140, LINE - 2.5f}, {140, LINE + 2.5f}});
        skin.Shadow(vines, 2, 0.7f)
            .Emblem(vines, metal, 1)
            .Gem({128, LINE}, 8, cell ? SKIN_ASH : SKIN_GARNET, metal);
    }
}
