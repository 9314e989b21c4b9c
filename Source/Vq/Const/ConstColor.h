// Colours of hair, skin, guilds and teams. Each is an adjustment of a texture: pictures that take colour are
// painted around one of the base colours below, and GrTextureAdjust changes that into the chosen one.
//
//     GrTextureAdjust(hair, ConstColorDyeToAdjust(ConstColorHairGetRange(race, sex, profession)[choice]));
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "Base/Services/Color.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstAppearance.h"

// As 0xRRGGBB. CONST_COLOR_DYE_BASE is for cloth, leather, capes, and everything in a team's colour.
constexpr uint32_t CONST_COLOR_DYE_BASE = 0xC04040, CONST_COLOR_HAIR_BASE = 0x8E552E,
                   CONST_COLOR_SKIN_BASE = 0xEDB48E;

// A colour adjustment in five bytes. The default changes nothing.
struct DyeColor {
    uint8_t brightness = 128, contrast = 64, hue = 0, saturation = 64, value = 128;

    bool operator==(const DyeColor&) const = default;
};

constexpr uint8_t ConstColorRoundToByte(double value) {
    return static_cast<uint8_t>(std::clamp(value + 0.5, 0.0, 255.0));
}

// The adjustment that turns one colour into the other, as precisely as bytes allow.
constexpr DyeColor ConstColorFindDye(uint32_t baseRgb, uint32_t rgb) {
    struct Polar {
        double hue, chroma, grey;
    };
    const auto toPolar = [](uint32_t color) {
        const double r = color >> 16 & 0xFF, g = color >> 8 & 0xFF, b = color & 0xFF;
        const double x = r - (g + b) / 2, y = (g - b) * std::numbers::sqrt3 / 2;
        return Polar{x || y ? std::atan2(y, x) : 0, std::sqrt(x * x + y * y), r + g + b};
    };
    const Polar from = toPolar(baseRgb), to = toPolar(rgb);
    const auto turn = static_cast<uint32_t>((to.hue - from.hue) * 128 / std::numbers::pi + 256.5);
    return {.hue = static_cast<uint8_t>(turn),
            .saturation = ConstColorRoundToByte(64 * to.chroma / from.chroma),
            .value = ConstColorRoundToByte(128 * to.grey / from.grey)};
}

GrColorAdjust ConstColorDyeToAdjust(DyeColor dye);
// From offsets in per cent, as used for creatures and streaks.
GrColorAdjust ConstColorAdjustHsv(int8_t hue, int8_t saturation, int8_t value);
// The colour that represents a dye when dyes are mixed or displayed.
ColorRgb ConstColorBlend(DyeColor dye);

constexpr uint32_t CHAR_RACES = 4;

// Empty if the race doesn't have the profession.
std::span<const DyeColor> ConstColorHairGetRange(uint32_t race, ECharSex sex, uint32_t profession);
std::span<const DyeColor> ConstColorSkinGetRange(uint32_t race, ECharSex sex, uint32_t profession);
constexpr uint32_t CONST_COLOR_FLAG_RANDOM = 0x1;  // may be chosen for a random character
uint32_t ConstColorHairGetFlags(uint32_t index);
uint32_t ConstColorSkinGetFlags(uint32_t index);

constexpr uint32_t COLOR_COUNT_GUILD = 16, COLOR_COUNT_GUILD_BRIGHTNESS = 16;

struct GuildColor {
    uint32_t colorId, brightness;

    bool operator==(const GuildColor&) const = default;
};
uint32_t ConstColorGuildPack(GuildColor color);
GuildColor ConstColorGuildUnpackByte(uint32_t packed);
GrColorAdjust ConstColorGuildUnpack(GuildColor color);
GrColorAdjust ConstColorGuildPackedToAdjust(uint32_t packed);

// Colours of teams, numbered from 1. Ids from this one on are grey, and so is 0 for no team.
constexpr uint32_t CONST_COLOR_TEAM_NEUTRAL = 7;
uint32_t ConstColorGetAgentColorA(uint32_t colorId);  // ARGB
TextId ConstColorGetAgentColorB(uint32_t colorId);    // its name
uint32_t ConstColorGetAgentColorC(uint32_t colorId);  // lighter, for texts
GrColorAdjust ConstColorGetAgentColorRecord(uint32_t colorId);
