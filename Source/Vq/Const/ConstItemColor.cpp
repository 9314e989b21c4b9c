#include "Vq/Const/ConstItemColor.h"

#include <array>

#include "Vq/Const/ConstTextIds.h"

namespace {

// The dyes' colours on material 0. Row 0 stands for no dye.
constexpr uint32_t DYES[ITEM_COLORS] = {CONST_COLOR_DYE_BASE,
                                        0xB8A888,
                                        0x2C4C9C,
                                        0x3C7C3C,
                                        0x6C3488,
                                        0xB02428,
                                        0xD8B030,
                                        0x6C4424,
                                        0xD06C1C,
                                        0x74787C,
                                        0x202024,
                                        0x248C88,
                                        0xD8D8D4,
                                        0xD87898};

// How materials take dyes: all combinations of five strengths and five depths, dull and glossy.
constexpr auto s_materialColors = [] {
    constexpr double STRENGTHS[] = {1, 0.9, 0.75, 0.6, 1.15}, DEPTHS[] = {1, 0.9, 0.8, 1.1, 0.7};
    constexpr uint8_t GLOSSY_CONTRAST = 76;
    std::array<std::array<DyeColor, ITEM_COLORS>, ITEM_MATERIALS> colors{};
    for (uint32_t material = 0; material < ITEM_MATERIALS; ++material)
        for (uint32_t color = 1; color < ITEM_COLORS; ++color) {
            DyeColor& dye = colors[material][color] = ConstColorFindDye(CONST_COLOR_DYE_BASE, DYES[color]);
            dye.saturation = ConstColorRoundToByte(dye.saturation * STRENGTHS[material % 5]);
            dye.value = ConstColorRoundToByte(dye.value * DEPTHS[material / 5 % 5]);
            if (material >= ITEM_MATERIALS / 2) dye.contrast = GLOSSY_CONTRAST;
        }
    return colors;
}();

DyeColor Mix(uint16_t dyes, uint32_t material) {
    ColorRgb colors[4];
    uint32_t count = 0, brightness = 0, contrast = 0;
    for (uint32_t rest = dyes; rest; rest >>= 4) {
        const uint32_t color = rest & 0xF;
        if (!color || color >= ITEM_COLORS) continue;
        const DyeColor dye = ConstItemGetMaterialColor(color, material);
        colors[count++] = ConstColorBlend(dye);
        brightness += dye.brightness;
        contrast += dye.contrast;
    }
    if (!count) return {};
    const ColorRgb mix = ColorMixDyes({colors, count});
    const ColorHsl hsl = ColorRgbToHsl({mix.r / 255.0f, mix.g / 255.0f, mix.b / 255.0f});
    return {static_cast<uint8_t>(brightness / count), static_cast<uint8_t>(10 + contrast / count),
            ConstColorRoundToByte(hsl.hue * 255),
            ConstColorRoundToByte((hsl.saturation + 0.1f) * 255 * 0.25f),
            ConstColorRoundToByte(hsl.lightness * 255)};
}

}  // namespace

DyeColor ConstItemGetMaterialColor(uint32_t color, uint32_t material) {
    ASSERT(color < ITEM_COLORS && material < ITEM_MATERIALS);
    return s_materialColors[material][color];
}

TextId ConstItemGetColorText(uint32_t color) { return CONST_TEXTS_ITEM_COLOR[color]; }

bool ConstItemColorIsIdentity(uint16_t packed, uint32_t itemFlags) {
    return packed == (itemFlags & ITEM_FLAG_DYED ? ITEM_COLOR_IDENTITY : ITEM_COLOR_IDENTITY_UNDYED);
}

GrColorAdjust ConstItemColorGetAdjust(uint16_t packed, uint32_t itemFlags, uint32_t material) {
    if (itemFlags & ITEM_FLAG_DYED) return ConstItemColorToHsv(packed, material);
    const auto field = [&](int shift, int bits, float low, float high) {
        const int last = (1 << bits) - 1;
        return static_cast<float>(packed >> shift & last) * ((high - low) / static_cast<float>(last)) + low;
    };
    return {field(14, 2, -0.25f, 0), field(12, 2, 0.5f, 1.25f), field(7, 5, 0, 6.283185f),
            field(2, 5, 0, 2.214f), field(0, 2, 1, 1.3f)};
}

GrColorAdjust ConstItemColorToHsv(uint16_t dyes, uint32_t material) {
    if (material >= ITEM_MATERIALS) material = 1;
    return ConstColorDyeToAdjust(dyes < ITEM_COLORS ? ConstItemGetMaterialColor(dyes, material)
                                                    : Mix(dyes, material));
}
