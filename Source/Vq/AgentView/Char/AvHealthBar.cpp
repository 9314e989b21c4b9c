#include "Vq/AgentView/Char/AvHealthBar.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/AgentView/Fx/AvTrigger.h"

namespace {

// Bar and pointer lie in the plane x = 0, with y to the right and z up.
constexpr float LENGTH = 27, HEIGHT = 3, WIDE_SCALE = 2.25f, BAR_RISE = 16;
constexpr float POINTER_SIZE = 5, POINTER_SCALE = 1.5f, POINTER_RISE = 29;
constexpr float BOB_HEIGHT = 2.5f, BOB_RADIANS_PER_SECOND = 8;
constexpr float FRACTION_STEP = 0.005f;

// The rows of the picture. Each has a margin on all sides.
enum ERow { ROW_FRAME, ROW_WIDE_FRAME, ROW_FILLED, ROW_EMPTY };
constexpr float MARGIN = 2, ROW_WIDTH = 252, ROW_HEIGHT = 28, CAP = 4 / ROW_WIDTH;

constexpr uint32_t MATERIAL_FLAGS = GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_HAZE |
                                    GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_WAIT_FOR_TEXTURES;

struct Vertex {
    Coord3f position;
    Coord2f fillUv, frameUv;
};
constexpr uint16_t INDICES[] = {0, 1, 2,  2,  1, 3,  4,  5,  6,  6,  5,  7,
                                8, 9, 10, 10, 9, 11, 12, 13, 14, 14, 13, 15};

Coord2f GetUv(ERow row, float along, float down) {
    const Coord2u dims = PICTURE_AV_BAR.dims;
    return {(MARGIN + along * ROW_WIDTH) / dims.x,
            (float(row * PICTURE_AV_BAR.cellDims.y) + MARGIN + down * ROW_HEIGHT) / dims.y};
}

void Show(const HGrModel& model, const CAvHealthBar::Look& look, float rise, float scale,
          TArray<HGrModel>& models) {
    const auto [x, y] = look.cameraDirection * scale;
    const GrMatrix matrix =
        GrMatrixFromRows({-x, y, 0, look.top.x}, {-y, -x, 0, look.top.y}, {0, 0, -scale, look.top.z - rise});
    GrModelSetTransforms(model, {&matrix, 1});
    GrModelSetColor(model, look.color);
    models.Add(model);
}

}  // namespace

AvHealthBarArt::AvHealthBarArt() {
    constexpr uint32_t tinted = GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP;
    const HGrTexture rows = GrTextureCreateFromFile(PICTURE_AV_BAR, GR_TEXTURE_FULL_DETAIL);
    material = GrMaterialCreate(
        {{rows, GR_TEXOP_BLEND, tinted}, {rows, GR_TEXOP_MODULATE_2X, GR_TEXFLAG_CLAMP, 1}}, MATERIAL_FLAGS);

    constexpr float s = POINTER_SIZE;
    constexpr struct {
        Coord3f position;
        Coord2f uv;
    } corners[] = {{{0, -s, s}, {0, 0}}, {{0, s, s}, {1, 0}}, {{0, -s, -s}, {0, 1}}, {{0, s, -s}, {1, 1}}};
    const HGrTexture arrow = GrTextureCreateFromFile(PICTURE_AV_POINTER, GR_TEXTURE_FULL_DETAIL);
    const HGrMaterial pointerMaterial = GrMaterialCreate({{arrow, GR_TEXOP_BLEND, tinted}}, MATERIAL_FLAGS);
    pointer = GrBuildModel(
        GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), corners, std::span(INDICES).first(6)),
        pointerMaterial);
    // Prepares the materials now, and not when the player first selects somebody.
    for (const HGrMaterial& each : {material, pointerMaterial}) GrDeviceValidateMaterial(each);
}

void CAvHealthBar::Collect(const AvHealthBarArt& art, const Look& look, TArray<HGrModel>& models) {
    const bool isNew = !m_bar;
    if (isNew) {
        m_geometry = GrDynasetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(2));
        GrDynasetSetIndices(m_geometry, INDICES);
        m_bar = GrBuildModel(m_geometry, art.material);
        m_pointer = GrModelDuplicate(art.pointer);
    }
    if (isNew || look.isWide != m_isWide || std::abs(look.fraction - m_fraction) >= FRACTION_STEP ||
        (!look.fraction && m_fraction)) {
        m_fraction = look.fraction;
        m_isWide = look.isWide;
        Rebuild();
    }
    Show(m_bar, look, BAR_RISE, m_isWide ? WIDE_SCALE : 1, models);
    if (!look.hasPointer) return;
    const auto bob = static_cast<float>(std::sin(AvTriggerGetClock() * BOB_RADIANS_PER_SECOND));
    Show(m_pointer, look, POINTER_RISE - BOB_HEIGHT * bob, POINTER_SCALE, models);
}

void CAvHealthBar::Rebuild() {
    // The filled part keeps rounded ends however short it is.
    const float filled = m_fraction, cap = std::min(CAP, filled / 2);
    const struct {
        float start, width, source;
        ERow row;
    } quads[] = {{0, cap, 0, ROW_FILLED},
                 {cap, filled - 2 * cap, cap, ROW_FILLED},
                 {filled - cap, cap, 1 - cap, ROW_FILLED},
                 {filled, 1 - filled, filled, ROW_EMPTY}};

    auto vertex = GrDynasetLockVertices<Vertex>(m_geometry, 4 * std::size(quads)).begin();
    for (const auto& [start, width, source, row] : quads)
        for (const float down : {0.0f, 1.0f})
            for (const float along : {0.0f, width})
                *vertex++ = {{0, (start + along - 0.5f) * LENGTH, (0.5f - down) * HEIGHT},
                             GetUv(row, source + along, down),
                             GetUv(m_isWide ? ROW_WIDE_FRAME : ROW_FRAME, start + along, down)};
    GrDynasetUnlockVertices(m_geometry, {0, -LENGTH / 2, -HEIGHT / 2}, {0, LENGTH / 2, HEIGHT / 2});
}
