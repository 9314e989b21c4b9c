#include "Vq/Ui/Game/Doll/DollStudio.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Ui/Game/Doll/Assets.h"

namespace {

constexpr RectF SCREEN = {-1, -1, 1, 1};

constexpr struct {
    uint32_t color;
    float intensity;
    uint32_t ambientColor;
    float turn, tilt;  // radians
} LIGHTS[] = {{0xFFD1A486, 0.52f, 0xFF626270, 0.253866f, 0.507732f}, {0xFF7DCDFF, 0.485f, 0, 0, 0}};

}  // namespace

// Two veils of mist that drift past each other over a dark ground.
CDollBackdrop::CDollBackdrop() {
    const HGrTexture mist = GrTextureCreateFromFile(PICTURE_DOLL_MIST);
    constexpr uint32_t drifting = GR_TEXFLAG_TINTED | GR_TEXFLAG_TRANSFORM;
    const HGrMaterial material =
        GrMaterialCreate({{GrTextureCreateFromFile(PICTURE_DOLL_GROUND), GR_TEXOP_BLEND, GR_TEXFLAG_FADED},
                          {mist, GR_TEXOP_ADD_ALPHA, drifting, 0, 0},
                          {mist, GR_TEXOP_ADD_ALPHA, drifting, 0, 1}},
                         GR_MATERIAL_INTERFACE);
    m_model = GrBuildModel(GrBuildQuad(SCREEN, 0.5f, GR_BUILD_UV_TEXTURE), material);
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, SCREEN, 1);
    GrModelSetCamera(m_model);
}

void CDollBackdrop::SetColor(const DollBackgroundColor& change) {
    const auto channel = [&](int shift) { return static_cast<float>(change.color >> shift & 0xFF); };
    m_color.target = {channel(16), channel(8), channel(0)};
    if (change.snaps) m_color.value = m_color.target;
}

void CDollBackdrop::Render(float seconds, uint8_t alpha) {
    // After so long both layers of mist are where they began.
    constexpr float PERIOD_SECONDS = 50;
    m_color.Step(seconds);
    m_phase = std::fmod(m_phase + seconds / PERIOD_SECONDS, 1.0f);
    GrModelSetTexMatrix(m_model, 0, GrMatrixFromTexRows({1.5f, 0, 2 * m_phase}, {0, 1.5f, 0}));
    GrModelSetTexMatrix(m_model, 1, GrMatrixFromTexRows({0.95f, 0, -3 * m_phase}, {0, 0.95f, 0}));
    const auto byte = [](float value) { return MathFloorToUnsigned(std::clamp(value, 0.0f, 255.0f)); };
    const Coord3f& color = m_color.value;
    GrModelSetColor(m_model,
                    uint32_t{alpha} << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z));
    if (GrDeviceGetDebugMode() <= GR_DEBUG_PERF) GrDeviceRenderModels({&m_model, 1});
}

CDollStudio::CDollStudio() : m_zone(GrLightZoneCreate(true)) {
    static_assert(std::size(LIGHTS) == std::extent_v<decltype(m_lights)>);
    for (HGrLight& light : m_lights) light = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0, m_zone);
}

void CDollStudio::Render(const CDollFigure& figure, const CDollCamera& camera, float seconds) {
    const Coord3f eye = camera.GetEye(), target = camera.GetTarget();
    const CGrTransformScope view(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, MODEL_UP);

    ModelViewPush();
    ModelViewSet(eye, MathNormalize(target - eye));
    ModelAnimate(figure.GetModel(), seconds, &m_drawList);
    ModelViewPop();
    GrModelListSetCamera(m_drawList);
    Light(camera.GetHeading());
    GrDeviceRenderModels(m_drawList);
    m_drawList.Clear();
}

void CDollStudio::Light(const Coord3f& heading) const {
    const float strength = ModelGetModulate2x() ? 0.5f : 1;
    for (size_t i = 0; i < std::size(LIGHTS); ++i) {
        const auto& row = LIGHTS[i];
        const Coord3f turned =
            heading * std::cos(row.turn) + MathCross(heading, MODEL_UP) * std::sin(row.turn);
        GrLightSetDirection(m_lights[i], turned * std::cos(row.tilt) - MODEL_UP * std::sin(row.tilt));
        GrLightSetColor(m_lights[i], row.color, row.intensity * strength);
        GrLightSetAmbientColor(m_lights[i], row.ambientColor, strength);
    }
    GrModelSetLightZone(m_drawList, m_zone);
}
