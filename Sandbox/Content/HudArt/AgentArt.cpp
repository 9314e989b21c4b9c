// The pictures of the chat, and of what stands over agents and on their bars.

#include "Sandbox/Content/HudArt/HudArt.h"

namespace {

SkinMetal Tinted(uint32_t rgb) {
    const PaintColor color = PaintRgb(rgb);
    return {color * 0.5f, color, color * 0.4f + PaintRgb(0xFFFFFF) * 0.6f};
}

// Paler towards the top, and in a dark outline that keeps them legible on snow.
void PaintDigits(CCanvas& canvas, uint32_t rgb) {
    const SkinMetal metal = Tinted(rgb);
    constexpr float weight = 0.21f;
    const Sdf minus = SdfLine({-0.35f, 0}, {0.35f, 0}, weight),
              plus = minus | SdfLine({0, -0.4f}, {0, 0.4f}, weight);
    for (uint32_t cell = 0; cell < 12; ++cell) {
        CSkin skin(canvas, cell);
        const char digit = static_cast<char>('0' + cell);
        const Sdf shape = skin.Center(cell < 10    ? SkinLetters({&digit, 1}, weight)
                                      : cell == 10 ? minus
                                                   : plus,
                                      8.5f);
        const Sdf outline = SdfGrown(shape, 1.4f);
        skin.Shadow(outline, 2, 0.4f).Fill(outline, SKIN_NIGHT).Each([&](Coord2f at, PaintTexel& texel) {
            const float depth = std::clamp((at.y - 5) / 13, 0.0f, 1.0f);
            texel.Cover(metal.light * (1 - depth) + metal.middle * depth, skin.Cover(shape(at)));
        });
    }
}

}  // namespace

Sdf HudArtPerson() {
    return SdfCircle({0, -0.45f}, 0.42f) | (SdfCircle({0, 0.9f}, 0.85f) & SdfBox({-1, 0, 1, 0.9f}));
}

void PaintChatButton(CCanvas& canvas) {
    const Sdf speech =
        SkinCutBox({-1, -0.8f, 1, 0.45f}, 0.3f) | SdfPolygon({{-0.55f, 0.3f}, {0.05f, 0.3f}, {-0.6f, 1}});
    for (const bool isOpen : {false, true}) {
        CSkin skin(canvas, isOpen);
        SkinButton(skin, SkinCutBox(skin.Inside(3), 5), SKIN_NORMAL)
            .Emblem(skin.Center(isOpen ? SkinChevron(SKIN_DOWN) : speech, 7.5f), SKIN_GOLD);
    }
}

void PaintPartyMarks(CCanvas& canvas) {
    const std::pair<Sdf, uint32_t> marks[] = {{SkinCross(), 0xD84A44},
                                              {SkinTick(), 0x6CD050},
                                              {SdfCircle({}, 1) - SdfCircle({0.5f, -0.3f}, 0.8f), 0xC0C8D8}};
    for (uint32_t cell = 0; const auto& [sign, rgb] : marks) {
        CSkin skin(canvas, cell++);
        skin.Emblem(skin.Center(sign, 11), Tinted(rgb));
    }
}

void PaintStatusDots(CCanvas& canvas) {
    const Sdf drop = SdfCircle({0, 0.35f}, 0.62f) | SdfPolygon({{0, -1}, {0.55f, 0.1f}, {-0.55f, 0.1f}});
    const std::pair<Sdf, uint32_t> dots[] = {{SdfStar(4, 1.1f, 0.45f), 0xF8E070},
                                             {drop, 0xC89458},
                                             {SdfRing({}, 0.75f, 0.22f) | SdfCircle({}, 0.25f), 0xC070F0},
                                             {SkinLozenge({}, {0.55f, 1.1f}), 0xFF8A30}};
    for (uint32_t cell = 0; const auto& [sign, rgb] : dots) {
        CSkin skin(canvas, cell++);
        skin.Emblem(skin.Center(sign, 5.5f), Tinted(rgb), 0.8f);
    }
}

// A notch for each blow.
void PaintComboDots(CCanvas& canvas) {
    for (uint32_t cell = 0; cell < 3; ++cell) {
        CSkin skin(canvas, cell);
        for (float x = 8 - 2 * static_cast<float>(cell); x < 9 + 2 * static_cast<float>(cell); x += 4)
            skin.Emblem(SdfLine({x + 1, 3.5f}, {x - 1, 12.5f}, 1.1f), SKIN_SILVER, 0.6f);
    }
}

void PaintPartyLabel(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Emblem(SdfPlaced(HudArtPerson(), {10.5f, 7}, 4.5f), Tinted(0x30B8C0), 0.8f)
        .Emblem(SdfPlaced(HudArtPerson(), {6, 9}, 5), Tinted(0x70F0F0), 0.8f);
}

void PaintOfficialMark(CCanvas& canvas) {
    CSkin skin(canvas);
    SkinMedal(skin, SdfStar(6, 1, 0.5f), SKIN_TURQUOISE);
}

void PaintSpeechBubble(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf bubble = SkinCutBox({0, 0, 64, 58}, 3) | SdfPolygon({{28, 56}, {36, 56}, {32, 64}});
    skin.Fill(bubble, SKIN_SLATE, 0.88f).Rim(bubble, SKIN_BRASS, 1);
}

void PaintDigitsHealing(CCanvas& canvas) { PaintDigits(canvas, 0x58E060); }
void PaintDigitsOutcome(CCanvas& canvas) { PaintDigits(canvas, 0xC8D0E0); }
void PaintDigitsHarm(CCanvas& canvas) { PaintDigits(canvas, 0xFF4038); }
void PaintDigitsBlow(CCanvas& canvas) { PaintDigits(canvas, 0xFFC428); }
void PaintDigitsGain(CCanvas& canvas) { PaintDigits(canvas, 0x50B0FF); }
