#include "Vq/Const/ConstColor.h"

#include "Base/Rtl/Math.h"
#include "Vq/Const/ConstTextIds.h"

namespace {

constexpr struct {
    uint32_t rgb;
    float darkest, brightest;
} s_guildColors[COLOR_COUNT_GUILD] = {
    {0x808080, -0.4f, 0.4f}, {0x901818, -0.1f, 0.3f}, {0xB85810, -0.15f, 0.3f}, {0x302008, -0.1f, 0.7f},
    {0xD8D0C0, -1.0f, 0.1f}, {0x28741C, -0.1f, 0.3f}, {0x003828, 0.1f, 0.5f},   {0x107078, -0.1f, 0.35f},
    {0x3870C8, -0.3f, 0.3f}, {0xF0D040, -0.5f, 0.0f}, {0x101860, -0.1f, 0.6f},  {0x8848B8, -0.3f, 0.3f},
    {0x601040, -0.1f, 0.5f}, {0x586070, -0.4f, 0.7f}, {0x404808, -0.05f, 0.5f}, {0x882848, -0.2f, 0.6f},
};

constexpr struct {
    uint32_t argb, lightArgb;
    uint32_t clothRgb;
} s_agentColors[] = {
    {0xFF0000FF, 0xFF99CCFF, 0x3058C8}, {0xFFFF0000, 0xFFFF9999, 0xC82828},
    {0xFFFFFF00, 0xFFFFFF99, 0xE0C830}, {0xFF00FFFF, 0xFF99FFFF, 0x30B8C0},
    {0xFFFF00FF, 0xFFFF99FF, 0xA838B8}, {0xFF00FF00, 0xFF99FF99, 0x38A838},
    {0xFF606060, 0xFFCCCCCC, 0x787878},
};

// Ids beyond the table, and 0, return the last row, which is grey.
uint32_t GetAgentColorRow(uint32_t colorId) {
    return std::min<uint32_t>(colorId - 1, std::size(s_agentColors) - 1);
}

GrColorAdjust AdjustCloth(uint32_t rgb) {
    return ConstColorDyeToAdjust(ConstColorFindDye(CONST_COLOR_DYE_BASE, rgb));
}

}  // namespace

GrColorAdjust ConstColorDyeToAdjust(DyeColor dye) {
    const auto scale = [](uint8_t byte, float end) { return byte * end / 256; };
    return {static_cast<float>(dye.brightness - 128) / 255, scale(dye.contrast, 4),
            scale(dye.hue, 2 * MATH_PI), scale(dye.saturation, 4), scale(dye.value, 2)};
}

GrColorAdjust ConstColorAdjustHsv(int8_t hue, int8_t saturation, int8_t value) {
    return {.hue = static_cast<float>(hue < 0 ? hue + 100 : hue) * 0.06283186f,
            .saturation = saturation * 0.01f + 1,
            .value = value * 0.01f + 1};
}

ColorRgb ConstColorBlend(DyeColor dye) {
    const ColorRgbF rgb =
        ColorHslToRgb({dye.hue / 255.0f, std::min(dye.saturation / 64.0f, 1.0f), dye.value / 510.0f + 0.25f});
    return {ConstColorRoundToByte(rgb.r * 255), ConstColorRoundToByte(rgb.g * 255),
            ConstColorRoundToByte(rgb.b * 255)};
}

uint32_t ConstColorGuildPack(GuildColor color) {
    ASSERT(color.colorId < COLOR_COUNT_GUILD && color.brightness < COLOR_COUNT_GUILD_BRIGHTNESS);
    return color.colorId * COLOR_COUNT_GUILD_BRIGHTNESS + color.brightness;
}

GuildColor ConstColorGuildUnpackByte(uint32_t packed) {
    ASSERT(packed < 256);
    return {packed / COLOR_COUNT_GUILD_BRIGHTNESS, packed % COLOR_COUNT_GUILD_BRIGHTNESS};
}

GrColorAdjust ConstColorGuildUnpack(GuildColor color) {
    return ConstColorGuildPackedToAdjust(ConstColorGuildPack(color));
}

GrColorAdjust ConstColorGuildPackedToAdjust(uint32_t packed) {
    const GuildColor color = ConstColorGuildUnpackByte(packed);
    const auto& [rgb, darkest, brightest] = s_guildColors[color.colorId];
    GrColorAdjust adjust = AdjustCloth(rgb);
    adjust.brightness = darkest + static_cast<float>(color.brightness) / 15 * (brightest - darkest);
    return adjust;
}

uint32_t ConstColorGetAgentColorA(uint32_t colorId) { return s_agentColors[GetAgentColorRow(colorId)].argb; }
TextId ConstColorGetAgentColorB(uint32_t colorId) {
    return CONST_TEXTS_AGENT_COLOR[GetAgentColorRow(colorId)];
}
uint32_t ConstColorGetAgentColorC(uint32_t colorId) {
    return s_agentColors[GetAgentColorRow(colorId)].lightArgb;
}
GrColorAdjust ConstColorGetAgentColorRecord(uint32_t colorId) {
    return AdjustCloth(s_agentColors[GetAgentColorRow(colorId)].clothRgb);
}
