#include "Engine/Gr/Device/GrDebug.h"

#include <cstring>

#include "Engine/Gr/Img/ImgDxt.h"

static HGrTexture CreateTexture(uint32_t color) {
    CImage image(GR_FORMAT_DXT1, {4, 4}, 1);
    const ImgDxtColor block = ImgDxtEncodeColor(color, true);
    std::memcpy(image.GetBits().data(), &block, sizeof(block));
    return GrTextureCreate(std::move(image));
}

static GrLayer CreateLayer(uint32_t color, EGrTexOp op, uint32_t flags) {
    // With generated coordinates, any vertex format will do.
    return {.texture = CreateTexture(color), .op = op, .flags = flags, .texArray = GR_TEXARRAY_POSITION};
}

std::unique_ptr<CGrDebug> CGrDebug::Create(EGrDebug mode) {
    constexpr uint32_t lit = GR_TEXFLAG_LIT;
    constexpr uint32_t wireframe = GR_TEXFLAG_WIREFRAME;

    auto debug = std::make_unique<CGrDebug>();
    const auto addClass = [&](std::span<const GrLayer> culled, std::span<const GrLayer> both) {
        Class& added = debug->m_classes.Emplace();
        added.materials[0] = GrMaterialCreate(culled, GR_MATERIAL_NO_HAZE);
        added.materials[1] = GrMaterialCreate(both, GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING);
        for (size_t i = 0; i < 2; ++i) added.infos[i] = IGrMaterialGetInfo(added.materials[i]);
    };
    const auto addAll = [&](std::initializer_list<GrLayer> layers) {
        const std::span span(layers.begin(), layers.size());
        addClass(span, span);
    };
    const auto addLit = [&](uint32_t culledColor, uint32_t bothColor) {
        const GrLayer culled = CreateLayer(culledColor, GR_TEXOP_LOAD, lit);
        const GrLayer both = CreateLayer(bothColor, GR_TEXOP_LOAD, lit);
        addClass({&culled, 1}, {&both, 1});
    };

    switch (mode) {
        case GR_DEBUG_NONE:
        case GR_DEBUG_PERF: return nullptr;
        case GR_DEBUG_OVERDRAW:
            debug->m_forceColorClear = true;
            addAll({CreateLayer(0x202020, GR_TEXOP_ADD, 0)});
            break;
        case GR_DEBUG_OVERDRAW_WIREFRAME:
            debug->m_forceColorClear = true;
            addAll({CreateLayer(0x202020, GR_TEXOP_ADD, 0), CreateLayer(0x202020, GR_TEXOP_ADD, wireframe)});
            break;
        case GR_DEBUG_WIREFRAME:
            addAll(
                {CreateLayer(0xE0E0FF, GR_TEXOP_LOAD, lit), CreateLayer(0x303040, GR_TEXOP_LOAD, wireframe)});
            break;
        case GR_DEBUG_MATERIALS:
            addLit(0xE0E0E0, 0x00A0FF);
            addLit(0xFF0000, 0xFF0000);
            addLit(0xE000E0, 0xE000E0);
            break;
        default: ASSERT_NO_CASE(mode);
    }
    return debug;
}

void CGrDebug::Substitute(DdiDraw& draw) const {
    EClass index = OPAQUE;
    if (m_classes.Count() > 1) {
        if (draw.materialFlags & GR_MATERIAL_SORT_MASK)
            index = SORTED;
        else if (draw.shaderFlags & DDI_SHADER_TRANSLUCENT)
            index = TRANSLUCENT;
    }
    const GrMaterialInfo& info =
        m_classes[index].infos[draw.materialFlags & GR_MATERIAL_DISABLE_CULLING ? 1 : 0];
    draw.shaderId = info.shaderId;
    draw.shaderFlags = info.shaderFlags;
    draw.materialId = info.materialId;
    draw.materialFlags = info.materialFlags;
}
