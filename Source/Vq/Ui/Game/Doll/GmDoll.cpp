#include "Vq/Ui/Game/Doll/GmDoll.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/ModelCalm.h"
#include "Vq/Ui/Game/Doll/Assets.h"
#include "Vq/Ui/Game/Doll/DollCamera.h"

namespace {

// Two veils of mist that drift past each other over a dark ground.
class CDollBackdrop {
public:
    CDollBackdrop() {
        const HGrTexture mist = GrTextureCreateFromFile(PICTURE_DOLL_MIST);
        constexpr uint32_t drifting = GR_TEXFLAG_TINTED | GR_TEXFLAG_TRANSFORM;
        const HGrMaterial material = GrMaterialCreate(
            {{GrTextureCreateFromFile(PICTURE_DOLL_GROUND), GR_TEXOP_BLEND, GR_TEXFLAG_FADED},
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

    void SetColor(const DollBackgroundColor& change) {
        const auto channel = [&](int shift) { return static_cast<float>(change.color >> shift & 0xFF); };
        m_color.target = {channel(16), channel(8), channel(0)};
        if (change.snaps) m_color.value = m_color.target;
    }

    void Render(float seconds, uint8_t alpha) {
        // After this time both veils are where they began.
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

private:
    static constexpr RectF SCREEN = {-1, -1, 1, 1};

    HGrModel m_model;
    TSpringDamp<Coord3f> m_color{0.25f, {}, {}, {}};
    float m_phase = 0;
};

// They turn with the camera.
class CDollLights {
public:
    CDollLights() {
        for (HGrLight& light : m_lights) light = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0, m_zone);
    }

    void Apply(const Coord3f& heading, std::span<const HGrModel> models) const {
        const float strength = ModelGetModulate2x() ? 0.5f : 1;
        for (size_t i = 0; i < std::size(LIGHTS); ++i) {
            const auto& row = LIGHTS[i];
            const Coord3f turned =
                heading * std::cos(row.turn) + MathCross(heading, MODEL_UP) * std::sin(row.turn);
            GrLightSetDirection(m_lights[i], turned * std::cos(row.tilt) - MODEL_UP * std::sin(row.tilt));
            GrLightSetColor(m_lights[i], row.color, row.intensity * strength);
            GrLightSetAmbientColor(m_lights[i], row.ambientColor, strength);
        }
        GrModelSetLightZone(models, m_zone);
    }

private:
    static constexpr struct {
        uint32_t color;
        float intensity;
        uint32_t ambientColor;
        float turn, tilt;  // radians
    } LIGHTS[] = {{0xFFD1A486, 0.52f, 0xFF626270, 0.253866f, 0.507732f}, {0xFF7DCDFF, 0.485f, 0, 0, 0}};

    HGrLightZone m_zone = GrLightZoneCreate(true);
    HGrLight m_lights[std::size(LIGHTS)];
};

class CDoll final : public CFrameClass {
    static constexpr float RADIANS_A_DRAG_UNIT = -0.002f, RADIANS_A_WHEEL_UNIT = -0.005f,
                           ZOOM_A_UNIT = 0.002f;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate() {
        const uint32_t styles = FrameTestStyles(m_frame, ~0u);
        m_figure = CDollFigure(styles);
        m_camera = CDollCamera(styles);
        if (styles & DOLL_STYLE_BACKGROUND) m_backdrop.emplace();
        SetInteraction({});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(DOLL_MSG_PAUSE_ANIMATION, [&](float seconds) { m_pauseSeconds = seconds; });
        msg.On(DOLL_MSG_SET_APPEARANCE, [&](uint32_t appearance) { m_figure.SetAppearance(appearance); });
        msg.On(DOLL_MSG_SET_BACKGROUND_COLOR, [&](const DollBackgroundColor& change) {
            ASSERT(m_backdrop);
            m_backdrop->SetColor(change);
        });
        msg.On(DOLL_MSG_SET_HIDDEN_PARTS, [&](uint32_t mask) { m_figure.SetHiddenParts(mask); });
        msg.On(DOLL_MSG_SET_COMPOSITE,
               [&](const HComposite& composite) { m_figure.SetComposite(composite); });
        msg.On(DOLL_MSG_SET_COMPOSITE_CLOSEUP, [&](const HComposite& composite) {
            m_figure.SetCloseUp();
            m_figure.SetComposite(composite);
        });
        msg.On(DOLL_MSG_SET_EQUIP_SLOT, [&](const DollEquipSlot& equip) { m_figure.SetEquipSlot(equip); });
        msg.On(DOLL_MSG_SET_INTERACTION,
               [&](const DollInteraction& interaction) { SetInteraction(interaction); });
        msg.On(DOLL_MSG_SET_OPACITY, [&](float opacity) {
            m_alpha = static_cast<uint8_t>(std::clamp(opacity, 0.0f, 1.0f) * 255);
            m_figure.SetAlpha(m_alpha);
        });
        msg.On(DOLL_MSG_FADE_IN, [&] { m_figure.FadeIn(); });
        msg.On(DOLL_MSG_SET_TABARD,
               [&](const std::optional<GuildTabard>& tabard) { m_figure.SetTabard(tabard); });
        msg.On(DOLL_MSG_SET_TEAM_COLOR, [&](uint32_t colorId) { m_figure.SetTeamColor(colorId); });
        msg.On(DOLL_MSG_SET_FLAGS, [&](const DollFlagChange& change) { m_figure.ChangeFlags(change); });
        msg.On(DOLL_MSG_SET_FRAMING,
               [&](const DollFraming& request) { m_camera.SetFraming(m_figure, request); });
        msg.On(DOLL_MSG_SET_COMPOSITE_ITEM,
               [&](const DollCompositeItem& item) { m_figure.SetCompositeItem(item); });
        msg.On(FRAME_MSG_MOUSE_DELTA, [&](const FrameMsgMouse& mouse) {
            if (!(mouse.buttons & 1 << MOUSE_MIDDLE)) m_camera.Turn(RADIANS_A_DRAG_UNIT * mouse.point.x);
            if (m_camera.CanZoom()) m_camera.Zoom(ZOOM_A_UNIT * mouse.point.y);
        });
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (m_isRotatable) FrameCaptureMouseButton(mouse.button);
        FrameNotify(m_frame, DOLL_NOTIFY_MOUSE_DOWN, mouse);
    }
    void OnFrameMouseFocus(bool isOver) override { FrameNotify(m_frame, DOLL_NOTIFY_MOUSE_FOCUS, isOver); }
    void OnFrameScroll(const FrameMsgWheel& wheel) override {
        if (m_camera.CanZoom()) m_camera.Zoom(ZOOM_A_UNIT * wheel.amount);
    }
    void OnFrameScrollHorizontal(const FrameMsgWheel& wheel) override {
        m_camera.Turn(RADIANS_A_WHEEL_UNIT * wheel.amount);
    }

    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        if (!m_figure.GetModel()) return;
        const CGrHazeScope haze;
        GrDeviceSetHaze(0, 0, 0);
        GrDeviceSetHazeRange(0, 0);
        GrDeviceClear(GR_CLEAR_DEPTH);
        if (m_backdrop) m_backdrop->Render(render.seconds, m_alpha);
        m_figure.Step(render.seconds);
        m_camera.Step(m_figure, render.seconds);
        const bool isPaused = m_pauseSeconds > 0;
        if (isPaused) m_pauseSeconds -= render.seconds;
        if (!m_figure.IsHidden()) RenderFigure(isPaused ? 0 : render.seconds);
    }

private:
    void SetInteraction(const DollInteraction& interaction) {
        m_isRotatable = interaction.isRotatable;
        m_camera.SetZoomPreset(interaction.zoomPreset);
        FrameIgnoreMouse(m_frame);
        FrameSetMouseFlags(m_frame,
                           FRAME_MOUSE_FLAGS_DEFAULT | FRAME_MOUSE_FLAG_HWHEEL |
                               (m_isRotatable ? FRAME_MOUSE_FLAG_RIGHT : 0) |
                               (m_camera.CanZoom() ? FRAME_MOUSE_FLAG_MIDDLE | FRAME_MOUSE_FLAG_WHEEL : 0),
                           0);
        if (interaction.hasCursor)
            FrameSetCursorArt(m_frame, PICTURE_CURSOR_TURN, {16, 16});
        else
            FrameClearCursor(m_frame);
    }

    void RenderFigure(float seconds) {
        constexpr float FAR_DISTANCE = 250;
        const Coord3f eye = m_camera.GetEye(), target = m_camera.GetTarget();
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, MODEL_UP);
        FrameSetProjection(m_frame, m_camera.GetFovRadians(), FAR_DISTANCE);

        const CModelCalmScope calm;
        ModelViewPush();
        ModelViewSet(eye, MathNormalize(target - eye));
        ModelAnimate(m_figure.GetModel(), seconds, &m_drawList);
        ModelViewPop();
        GrModelListSetCamera(m_drawList);
        m_lights.Apply(m_camera.GetHeading(), m_drawList);
        GrDeviceRenderModels(m_drawList);
        m_drawList.Clear();
    }

    CDollFigure m_figure;
    CDollCamera m_camera;
    CDollLights m_lights;
    std::optional<CDollBackdrop> m_backdrop;
    TArray<HGrModel> m_drawList;
    float m_pauseSeconds = 0;
    uint8_t m_alpha = 255;
    bool m_isRotatable = true;
};

}  // namespace

constinit const TFrameProc<> GmDollProc = FrameProcOf<CDoll>("GmDoll");
