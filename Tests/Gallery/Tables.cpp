// The pictures and colours of the game's tables.
#include "Engine/Gr/Scene/GrRender.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Const/ConstSkillPlan.h"

namespace {

// Square pictures in rows.
class CTable {
public:
    explicit CTable(float size) : m_size(size) {}

    void Add(const HGrTexture& texture) {
        const RectF rect = {m_at.x, m_at.y, m_at.x + m_size, m_at.y + m_size};
        m_models.Add(GrBuildQuadModel(rect, 0, GR_BUILD_UV_TEXTURE,
                                      GrMaterialCreate({{texture, GR_TEXOP_BLEND}}, GR_MATERIAL_INTERFACE)));
        m_at.x += m_size;
    }
    void EndRow() { m_at = {0, m_at.y + m_size}; }

    GalleryScene Show() const {
        return {.draw = [models = m_models] {
            GrTransformPixels();
            GrModelListSetCamera(models);
            GrDeviceRenderModels(models);
        }};
    }

private:
    float m_size;
    Coord2f m_at = {};
    TArray<HGrModel> m_models;
};

}  // namespace

// A row for each profession: its dozen, and its first skill in three other manners.
GALLERY_SCENE_OF_SIZE(SkillIcons, 960, 640) {
    CTable sheet(64);
    for (uint32_t profession = CHAR_PROFESSIONS - 1; profession; --profession) {
        const auto add = [&](uint32_t skill) {
            sheet.Add(GrTextureCreateFromFile(ConstSkillGetData(skill).icon));
        };
        const SkillPools pools = ConstSkillGetPools(profession);
        for (uint32_t i = 0; i < SKILL_PLAIN_ORIGINALS; ++i) add(pools.fixed.first + i);
        for (uint32_t i = 0; i < 3; ++i) add(pools.elite.first + i);
        for (const uint32_t manner : {SKILL_MANNER_THRIFTY, SKILL_MANNER_LAVISH})
            add(pools.fixed.first + manner * SKILL_PLAIN_ORIGINALS);
        sheet.EndRow();
    }
    return sheet.Show();
}

// From the bottom: hair and skin of three peoples, dyes on two materials and mixed, teams, guilds.
GALLERY_SCENE_OF_SIZE(TableColors, 512, 416) {
    CTable sheet(32);
    const auto add = [&](uint32_t baseRgb, const GrColorAdjust& adjust) {
        CCanvas canvas({32, 32});
        canvas.Brush().Draw(SdfCircle({0, 0}, 0.85f), PaintRgb(baseRgb), 0.05f, 0.5f);
        const HGrTexture texture = GrTextureCreate(canvas.Finish(), GR_TEXTURE_ENABLE_MODIFICATION);
        GrTextureAdjust(texture, adjust);
        sheet.Add(texture);
    };
    for (const auto& [baseRgb, getRange] : {std::pair(CONST_COLOR_HAIR_BASE, &ConstColorHairGetRange),
                                            {CONST_COLOR_SKIN_BASE, &ConstColorSkinGetRange}})
        for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race, sheet.EndRow())
            for (const DyeColor dye : getRange(race, CHAR_SEX_MALE, CHAR_PROFESSION_WEAVER))
                add(baseRgb, ConstColorDyeToAdjust(dye));
    for (const auto& [material, with] : {std::pair(0, 0), {38, 0}, {0, 0x20}}) {
        for (uint16_t color = 1; color < ITEM_COLORS; ++color)
            add(CONST_COLOR_DYE_BASE, ConstItemColorToHsv(uint16_t(color | with), uint32_t(material)));
        sheet.EndRow();
    }
    for (uint32_t team = 1; team <= 7; ++team) add(CONST_COLOR_DYE_BASE, ConstColorGetAgentColorRecord(team));
    for (const uint32_t brightness : {0u, 8u, 15u}) {
        sheet.EndRow();
        for (uint32_t color = 0; color < COLOR_COUNT_GUILD; ++color)
            add(CONST_COLOR_DYE_BASE, ConstColorGuildUnpack({color, brightness}));
    }
    return sheet.Show();
}
