// The medals of a feat board. Like the emblems for completed missions, they are glazed tiles in a rim, whose
// metal and rays show the quality of the feat.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/Skin.h"

namespace {

struct Medal {
    SkinMetal metal;
    uint32_t rays;
    PaintColor outer, inner;
};
const Medal MEDALS[] = {
    {SKIN_GOLD, 8, SKIN_GARNET, SKIN_AMBER},
    {SKIN_SILVER, 4, SKIN_LAPIS * 1.3f, SKIN_IVORY * 0.85f},
    {{PaintRgb(0x4A2410), PaintRgb(0xB0683A), PaintRgb(0xF0B888)}, 0, SKIN_JADE, SKIN_AMBER},
    {SKIN_PEWTER, 0, SKIN_TURQUOISE * 0.8f, SKIN_ASH * 1.6f}};

Coord2f OnCircle(float radius, float turn) { return Coord2f{std::sin(turn), -std::cos(turn)} * radius; }

// A segment of a ring around the origin.
Sdf Tile(float inner, float outer, float from, float to) {
    constexpr int steps = 4;
    TArray<Coord2f> corners;
    for (int i = 0; i <= steps; ++i) corners.Add(OnCircle(outer, PaintMix(from, to, float(i) / steps)));
    for (int i = steps; i >= 0; --i) corners.Add(OnCircle(inner, PaintMix(from, to, float(i) / steps)));
    return SdfPolygon(corners);
}

void PaintMedal(CSkin& skin, const Medal& medal, Coord2f middle, float radius) {
    constexpr uint32_t tiles = 8;
    constexpr float turn = 2 * MATH_PI / tiles, rim = 0.17f, joint = 0.035f;
    const auto place = [&](const Sdf& shape) { return SdfPlaced(shape, middle, radius); };
    const float disc = medal.rays ? 0.84f : 0.94f;
    for (uint32_t i = 0; i < medal.rays; ++i) {
        const Sdf ray = SdfPolygon({{0, -1.06f}, {0.13f, -disc + 0.05f}, {-0.13f, -disc + 0.05f}});
        skin.Emblem(place(SdfPlaced(ray, {}, 1, 2 * MATH_PI * float(i) / float(medal.rays))), medal.metal,
                    radius / 14);
    }
    const Sdf whole = place(SdfCircle({}, disc));
    skin.Shadow(whole, radius / 7).Fill(whole, SKIN_NIGHT);
    const float outer = disc - rim, inner = outer * 0.52f;
    for (uint32_t i = 0; i < tiles; ++i) {
        const float from = turn * float(i), to = from + turn;
        skin.Enamel(place(Tile(inner + joint, outer, from + joint, to - joint)),
                    i % 2 ? medal.outer : medal.outer * 0.72f);
        skin.Enamel(place(Tile(0.05f, inner - joint, from + 2 * joint, to - 2 * joint)),
                    i % 2 ? medal.inner : medal.inner * 0.8f);
    }
    skin.Emblem(place(SdfRing({}, disc - rim / 2, rim / 2)), medal.metal, radius / 12);
}

// Hangs from the top down to the medal's attachment.
void PaintRibbon(CSkin& skin, const PaintColor& color, Coord2f foot) {
    const auto paint = [&](float side, float shade) {
        const auto strip = [&](float from, float to) {
            return SdfPolygon({{foot.x + side * (from + 9), 2},
                               {foot.x + side * (to + 9), 2},
                               {foot.x + side * (to - 7), foot.y},
                               {foot.x + side * (from - 7), foot.y}});
        };
        skin.Shadow(strip(0, 14), 3, 0.5f).Fill(strip(0, 14), color * shade);
        for (const float x : {2.5f, 9.5f}) skin.Fill(strip(x, x + 2), SKIN_CANDLE * shade, 0.8f);
        skin.Rim(strip(0, 14), SkinTinted(color * shade), 0.8f);
    };
    paint(1, 0.65f);
    paint(-1, 1);
}

}  // namespace

void PaintFeatRanks(CCanvas& canvas) {
    for (uint32_t rank = 0; rank < 3; ++rank) {
        CSkin skin(canvas, rank);
        PaintMedal(skin, MEDALS[rank], skin.GetMiddle(), 14.5f);
    }
}

void PaintFeatMedals(CCanvas& canvas) {
    for (uint32_t medal = 0; medal < std::size(MEDALS); ++medal) {
        CSkin skin(canvas, medal);
        PaintRibbon(skin, MEDALS[medal].outer, {32, 46});
        PaintMedal(skin, MEDALS[medal], {32, 64}, 27);
    }
}
