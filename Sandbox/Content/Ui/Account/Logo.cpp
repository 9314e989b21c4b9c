// The game's logo: its name in gold, under a rose of mosaic.
#include <numbers>

#include "Sandbox/Content/Font/FontContent.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Skin/Skin.h"

namespace {

constexpr float MIDDLE = 256, BASELINE = 186;

// Rings of small stones around a star.
void PaintRose(CSkin& skin, Coord2f middle, float radius) {
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    constexpr PaintColor rings[] = {SKIN_AMBER, SKIN_AMBER, SKIN_TURQUOISE, SKIN_TURQUOISE,
                                    SKIN_LAPIS, SKIN_LAPIS, SKIN_TURQUOISE};
    const float stone = radius / std::size(rings);
    skin.Each([&](Coord2f at, PaintTexel& texel) {
        const Coord2f from = at - middle;
        const float distance = std::hypot(from.x, from.y);
        if (distance >= radius) return;
        const auto ring = static_cast<int32_t>(distance / stone);
        const float count = 8.0f * static_cast<float>(std::max(ring * 7 / 8, 1));
        const float round = (std::atan2(from.x, from.y) / turn + 0.5f) * count;
        const float across = std::abs(std::fmod(distance / stone, 1.0f) - 0.5f) - 0.5f,
                    along = std::abs(std::fmod(round, 1.0f) - 0.5f) - 0.5f;
        const float joint = std::max(across * stone, along * distance * turn / count) + 0.45f;
        const float light =
            0.8f + 0.7f * NoiseHash(ring, static_cast<int32_t>(round), 3) - 0.2f * from.y / radius;
        texel.Cover(PaintMix(SKIN_NIGHT, rings[std::min<size_t>(ring, std::size(rings) - 1)] * light,
                             skin.Cover(joint)),
                    1);
    });
    skin.Emblem(SdfRing(middle, radius + 1, 1.6f), SKIN_GOLD);
    skin.Emblem(SdfPlaced(SdfStar(4, 0.72f, 0.2f), middle, radius, turn / 8), SKIN_BRASS, 4);
    skin.Emblem(SdfPlaced(SdfStar(4, 1.3f, 0.24f), middle, radius), SKIN_GOLD, 6);
    skin.Gem(middle, radius / 5, SKIN_GARNET, SKIN_GOLD);
}

}  // namespace

void PaintLogo(CCanvas& canvas) {
    constexpr Coord2f rose = {MIDDLE, 92};
    constexpr float roseRadius = 33, ruleY = BASELINE + 17;
    const Sdf name =
        SdfPlaced(FontContentLetter(u"TESSARINE", FONT_FACE_SERIF, 0.04f), {MIDDLE, BASELINE}, 74);

    CSkin skin(canvas);
    // Darkens the background, so that the logo is visible against a bright sky too.
    skin.Each([](Coord2f at, PaintTexel& texel) {
        texel.Cover(SKIN_NIGHT,
                    0.5f * (1 - PaintStep(0.2f, 1, std::hypot((at.x - MIDDLE) / 254, (at.y - 160) / 82))));
    });
    const Sdf wings =
        skin.BothSides(SdfPolygon({{rose.x - roseRadius, 110}, {rose.x - roseRadius, 116}, {96, 116}}));
    const Sdf rules =
        skin.BothSides(SdfPolygon({{MIDDLE - 44, ruleY - 1.8f}, {MIDDLE - 44, ruleY + 1.8f}, {48, ruleY}}));
    skin.Emblem(wings, SKIN_GOLD).Emblem(rules, SKIN_GOLD).Shadow(SdfCircle(rose, roseRadius), 12);
    PaintRose(skin, rose, roseRadius);
    for (const float side : {-1.0f, 1.0f})
        skin.Gem({MIDDLE + side * 19, ruleY}, 6, SKIN_LAPIS, SKIN_GOLD)
            .Gem({MIDDLE + side * 34, ruleY}, 4.5f, SKIN_TURQUOISE, SKIN_GOLD);
    skin.Gem({MIDDLE, ruleY}, 9, SKIN_TURQUOISE, SKIN_GOLD);
    skin.Shadow(name, 7, 0.85f)
        .Fill(SdfGrown(name, 2), SKIN_SLATE)
        .Emblem(SdfGrown(name, 0.3f), SKIN_GOLD, 2.6f);
}
