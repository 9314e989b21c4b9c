// The compass: a narrow rim of brass and mosaic around the land.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Skin/SkinFlags.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// The radius of the disc, relative to the picture's side.
constexpr float RADIUS = 0.40625f;

Sdf Flag() {
    return SdfBox({-0.62f, -1, -0.44f, 1}) |
           SdfPolygon({{-0.4f, -0.95f}, {0.85f, -0.7f}, {0.45f, -0.3f}, {0.85f, 0.1f}, {-0.4f, 0.15f}});
}

void PaintCursor(CCanvas& canvas, uint32_t command) {
    CSkin skin(canvas);
    const Sdf flag = SdfPlaced(Flag(), {14, 15}, 13);
    skin.Shadow(flag, 2).Emblem(flag, SkinTinted(SKIN_FLAGS[command]), 1.2f);
}

}  // namespace

void PaintCompassRim(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const float side = skin.GetSize().x, inner = RADIUS * side, width = 0.03f * side;
    const Sdf ring = SdfRing(middle, inner + width, width);
    skin.Shadow(ring, 5, 0.5f).Emblem(ring, SKIN_BRASS, 2.5f);
    constexpr uint32_t STONES = 48;
    for (uint32_t stone = 0; stone < STONES; ++stone) {
        const float radians = 2 * MATH_PI * (float(stone) + 0.5f) / STONES;
        const Coord2f at = middle + Coord2f{std::sin(radians), std::cos(radians)} * (inner + width);
        const Sdf tessera = SdfPlaced(SdfBox({-1, -0.75f, 1, 0.75f}), at, 0.013f * side, -radians);
        skin.Fill(tessera, stone % 2 ? SKIN_LAPIS : SKIN_TURQUOISE, 0.9f);
    }
}

// Only north has a large point; the others are small.
void PaintCompassRose(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const float side = skin.GetSize().x, radius = (RADIUS + 0.03f) * side;
    for (uint32_t point = 1; point < 4; ++point) {
        const float radians = MATH_PI / 2 * float(point);
        const Coord2f at = middle + Coord2f{std::sin(radians), -std::cos(radians)} * radius;
        skin.Emblem(SdfPlaced(SkinLozenge({}, {0.6f, 1}), at, 0.028f * side, radians), SKIN_BRASS, 1.5f);
    }
    const Sdf needle = SdfPlaced(SdfPolygon({{0, -1.3f}, {0.8f, 0.9f}, {0, 0.45f}, {-0.8f, 0.9f}}),
                                 middle - Coord2f{0, radius}, 0.045f * side);
    skin.Shadow(needle, 4).Emblem(needle, SkinTinted(SKIN_GARNET), 2);
}

// Grey leaves what lies below as it is. The land gets darker towards the rim, and its glass has a highlight.
// The rim is lit from above, however the rose turns.
void PaintCompassLight(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const float side = skin.GetSize().x, inner = RADIUS * side, outer = inner + 0.06f * side;
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const Coord2f way = at - middle, shine = way + Coord2f{0.14f, 0.2f} * side;
        const float radius = std::hypot(way.x, way.y);
        const float share = std::clamp((radius / inner - 0.75f) / 0.25f, 0.0f, 1.0f);
        const float glint = std::exp(-(shine.x * shine.x + 4 * shine.y * shine.y) / (side * side * 0.012f));
        const float light = radius <= inner   ? 1 - 0.5f * share * share + 0.15f * glint
                            : radius <= outer ? 1 - 0.15f * way.y / radius
                                              : 1;
        texel = {PaintRgb(0x808080) * light, 1};
    });
}

// The area outside the map: ink on dark vellum, which repeats.
void PaintCompassBeyond(CCanvas& canvas) {
    CSkin skin(canvas);
    const float side = skin.GetSize().x;
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const float x = 2 * MATH_PI * at.x / side, y = 2 * MATH_PI * at.y / side;
        const float wave = std::sin(9 * y + 1.8f * std::sin(2 * x) + std::sin(3 * x + y)) * 0.5f + 0.5f;
        texel = {PaintMix(PaintRgb(0x1A2A3E), PaintRgb(0x2C4660), 0.6f * wave), 1};
    });
}

void PaintCompassPing(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf star = skin.Center(SdfStar(4, 1, 0.38f), 26);
    skin.Halo(star, PAINT_WHITE, 8, 0.5f).Emblem(star, SKIN_SILVER, 2);
}
void PaintCompassWave(CCanvas& canvas) {
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const Coord2f way = at - middle;
        const float offset = std::hypot(way.x, way.y) - 0.78f * middle.x;
        texel = {PAINT_WHITE, std::exp(-offset * offset / (offset > 0 ? 8.0f : 40.0f))};
    });
}

// Arranged around the picture's centre, from the party's button to the one that removes all flags.
void PaintCompassFan(CCanvas& canvas) {
    constexpr float RING = 0.421875f, WIDTH = 0.058f, FIRST = -0.62f, LAST = 1.16f;  // radians from below
    CSkin skin(canvas);
    const Coord2f middle = skin.GetMiddle();
    const float side = skin.GetSize().x;
    const auto getPoint = [&](float radians, float radius) {
        return middle + Coord2f{std::sin(radians), std::cos(radians)} * (radius * side);
    };
    const float between = (FIRST + LAST) / 2;
    const Sdf wedge =
        SdfPolygon({middle, getPoint(FIRST, 0.7f), getPoint(between, 0.9f), getPoint(LAST, 0.7f)});
    const Sdf plate = (SdfRing(middle, RING * side, WIDTH * side) & wedge) |
                      SdfCircle(getPoint(FIRST, RING), WIDTH * side) |
                      SdfCircle(getPoint(LAST, RING), WIDTH * side);
    skin.Shadow(plate, 4, 0.6f).Slate(plate).Rim(plate, SKIN_BRASS, 2);
}

// The cells overlap in a row, while the buttons follow the compass's rim.
void PaintCompassButtons(CCanvas& canvas) {
    enum { NORMAL, HOVERED, PLACED, HOVERED_ON, ACTIVE, UNAVAILABLE, LOOKS };
    constexpr uint32_t FLAGS = 4;
    constexpr Coord2f MIDDLES[] = {{33.3f, 34.6f}, {32.3f, 42.5f}, {32.1f, 40.9f}, {30.7f, 29.8f}},
                      CLEAR_MIDDLE = {44.4f, 21};
    for (uint32_t look = 0; look < LOOKS; ++look)
        for (uint32_t flag = 0; flag < FLAGS; ++flag) {
            CSkin skin(canvas, look * FLAGS + flag);
            const bool isOn = look == PLACED || look == HOVERED_ON || look == ACTIVE;
            const ESkinState state = look == UNAVAILABLE                     ? SKIN_DISABLED
                                     : look == HOVERED || look == HOVERED_ON ? SKIN_HOVERED
                                     : look == ACTIVE                        ? SKIN_PRESSED
                                                                             : SKIN_NORMAL;
            const Sdf plate = SdfCircle(MIDDLES[flag], 14.5f);
            if (look == ACTIVE) skin.Halo(plate, SKIN_CANDLE, 3.5f);
            SkinButton(skin, plate, state, isOn ? SKIN_SLATE_LIGHT : SKIN_LAPIS);
            skin.Emblem(SdfPlaced(Flag(), MIDDLES[flag] + Coord2f{0, 0.6f}, 8),
                        look == UNAVAILABLE ? SKIN_PEWTER : SkinTinted(SKIN_FLAGS[flag]), 1.2f);
        }
    for (const auto& [look, state] : {std::pair(0u, SKIN_NORMAL), {1u, SKIN_HOVERED}, {2u, SKIN_DISABLED}}) {
        CSkin skin(canvas, LOOKS * FLAGS + look);
        SkinButton(skin, SdfCircle(CLEAR_MIDDLE, 11.5f), state, SKIN_GARNET);
        skin.Emblem(SdfPlaced(SkinCross(), CLEAR_MIDDLE, 5.2f),
                    state == SKIN_DISABLED ? SKIN_PEWTER : SKIN_GOLD, 1.2f);
    }
}

void PaintCursorFlagParty(CCanvas& canvas) { PaintCursor(canvas, 0); }
void PaintCursorFlagHero1(CCanvas& canvas) { PaintCursor(canvas, 1); }
void PaintCursorFlagHero2(CCanvas& canvas) { PaintCursor(canvas, 2); }
void PaintCursorFlagHero3(CCanvas& canvas) { PaintCursor(canvas, 3); }

CSynth SynthCompassPing() {
    return CSynth(0.7f)
        .AddTone({.envelope = {.decay = 0.12f, .gain = 0.5f}, .frequency = 880, .partials = SYNTH_METAL})
        .AddTone({.envelope = {.start = 0.09f, .decay = 0.2f, .gain = 0.4f},
                  .frequency = 1175,
                  .partials = SYNTH_METAL})
        .AddRoom(0.25f, 0.15f);
}
// Cloth in the wind, and the pole in the ground.
CSynth SynthCompassFlag() {
    return CSynth(0.5f)
        .AddNoise({.envelope = {.attack = 0.03f, .decay = 0.1f, .gain = 0.4f}, .frequency = 700, .glide = 2})
        .AddTone({.envelope = {.start = 0.12f, .decay = 0.06f, .gain = 0.7f},
                  .frequency = 150,
                  .partials = SYNTH_WOOD});
}
CSynth SynthCompassQuest() {
    CSynth chime(1.2f);
    for (const auto& [start, frequency] : {std::pair(0.0f, 523.0f), {0.1f, 659.0f}, {0.2f, 988.0f}})
        chime.AddTone({.envelope = {.start = start, .decay = 0.25f, .gain = 0.4f},
                       .frequency = frequency,
                       .partials = SYNTH_METAL});
    return chime.AddRoom(0.3f, 0.2f);
}
