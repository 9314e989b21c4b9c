#include "Sandbox/Content/Tables/SkillIcons.h"

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Tables/SkillSigns.h"
#include "Vq/Const/ConstSkillPlan.h"

namespace {

// The interface shows only the middle 56 pixels.
constexpr int32_t MARGIN = 4;

constexpr struct {
    PaintColor deep, bright;
} PALETTES[CHAR_PROFESSIONS] = {
    {PaintRgb(0x23262E), PaintRgb(0x8A8F9C)}, {PaintRgb(0x3A2C22), PaintRgb(0xC9A273)},
    {PaintRgb(0x26361A), PaintRgb(0xA6BC52)}, {PaintRgb(0x261E58), PaintRgb(0x8E9CF4)},
    {PaintRgb(0x56320E), PaintRgb(0xFFD25A)}, {PaintRgb(0x4A1010), PaintRgb(0xF6702A)},
    {PaintRgb(0x421440), PaintRgb(0xDA72B8)}, {PaintRgb(0x10342A), PaintRgb(0x54B474)},
    {PaintRgb(0x0C2C4C), PaintRgb(0x44C2D8)}, {PaintRgb(0x1E2430), PaintRgb(0x7E9AB4)},
    {PaintRgb(0x3C1A24), PaintRgb(0xD08468)},
};

// Tiles in rays or rings that glow towards a point.
void LayTiles(CCanvas& canvas, const SkillData& skill, const SkillRecipe& recipe) {
    const auto& [deep, bright] = PALETTES[skill.profession];
    const auto variant = static_cast<int32_t>(recipe.original);
    const Coord2f glow = {0.3f + 0.4f * NoiseHash(variant, 0, skill.profession),
                          0.3f + 0.4f * NoiseHash(variant, 1, skill.profession)};
    const auto rays = static_cast<float>(recipe.manner % 2 ? recipe.manner / 2 + 3 : 0);
    const auto rings =
        static_cast<float>(recipe.manner % 2 ? 0 : recipe.manner * 2 + (recipe.manner ? 12 : 0));
    canvas.Fill([&](Coord2f at) {
        const NoiseStone tile = NoiseStones(at, {9, 9}, skill.id);
        const Coord2f out = at - glow;
        const float distance = std::hypot(out.x, out.y);
        const float pattern = std::sin(rays * std::atan2(out.y, out.x) + rings * distance);
        const float light =
            std::clamp(0.95f - 1.35f * distance + 0.2f * pattern + 0.3f * (tile.id - 0.5f), 0.0f, 1.0f);
        return PaintTexel{PaintMix(deep, bright, light) * PaintMix(0.6f, 1, PaintStep(0, 0.14f, tile.edge))};
    });
}

// Marks along the lower edge that stand for a number; a bar counts as five.
void MarkManner(CBrush& brush, ESkillManner manner) {
    float x = -0.84f;
    for (uint32_t left = manner; left;) {
        const bool isBar = left >= 5;
        const float length = isBar ? 0.2f : 0;
        brush.Draw(SdfLine({x, 0.84f}, {x + length, 0.84f}, 0.055f), PAINT_LIGHT, 0.045f, 0.02f);
        x += length + 0.2f;
        left -= isBar ? 5 : 1;
    }
}

}  // namespace

CImage SkillIconPaint(uint32_t skill) {
    const SkillData& data = ConstSkillGetData(skill);
    const SkillRecipe recipe =
        ConstSkillGetRecipe(skill).value_or(SkillRecipe{CHAR_PROFESSION_NONE, skill, SKILL_MANNER_ORIGINAL});
    CCanvas canvas({SKILL_ICON_SIZE, SKILL_ICON_SIZE});
    LayTiles(canvas, data, recipe);
    CBrush brush = canvas.Brush({MARGIN, MARGIN, SKILL_ICON_SIZE - MARGIN, SKILL_ICON_SIZE - MARGIN});
    if (data.flags & SKILLFLAG_ELITE)
        brush.Draw(SdfStar(16, 1.12f, 0.74f) - SdfCircle({0, 0}, 0.68f), PAINT_GOLD, 0.04f, 0.1f);
    SkillSignDraw(brush, data, PaintMix(PALETTES[data.profession].bright, PAINT_WHITE, 0.55f),
                  recipe.original);
    MarkManner(brush, recipe.manner);
    return canvas.Finish();
}

void SkillIconsList(CCatalog& catalog) {
    for (uint32_t skill = 0; skill < SKILLS; ++skill) {
        if (ConstSkillGetData(skill).icon != ConstSkillGetIconFile(skill)) continue;
        catalog.Add(ConstSkillGetIconFile(skill), StrPrintf("Tables/Skill%u", skill),
                    [skill] { return TextureFileMake(SkillIconPaint(skill), GR_FORMAT_DXT1); });
    }
}
