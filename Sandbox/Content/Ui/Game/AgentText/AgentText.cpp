// Texts above agents: speech, and rising numbers.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Lighter towards the top, with a dark outline that keeps the digits legible on snow.
void PaintDigits(CCanvas& canvas, uint32_t rgb) {
    const SkinMetal metal = SkinTinted(PaintRgb(rgb), 0.5f, 0.6f);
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

void PaintPartyLabel(CCanvas& canvas) {
    CSkin skin(canvas);
    skin.Emblem(SdfPlaced(SkinPerson(), {10.5f, 7}, 4.5f), SkinTinted(PaintRgb(0x30B8C0), 0.5f, 0.6f), 0.8f)
        .Emblem(SdfPlaced(SkinPerson(), {6, 9}, 5), SkinTinted(PaintRgb(0x70F0F0), 0.5f, 0.6f), 0.8f);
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
