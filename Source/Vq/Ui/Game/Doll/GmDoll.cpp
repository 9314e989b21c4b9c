#include "Vq/Ui/Game/Doll/GmDoll.h"

#include "Base/Os/Window/Key.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Ui/Game/Doll/Assets.h"
#include "Vq/Ui/Game/Doll/DollStudio.h"

namespace {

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
            m_opacity = std::clamp(opacity, 0.0f, 1.0f);
            ShowOpacity();
        });
        msg.On(DOLL_MSG_FADE_IN, [&] {
            m_presence = 0;
            ShowOpacity();
        });
        msg.On(DOLL_MSG_SET_TABARD,
               [&](const std::optional<GuildTabard>& tabard) { m_figure.SetTabard(tabard); });
        msg.On(DOLL_MSG_SET_TEAM_COLOR, [&](uint32_t colorId) { m_figure.SetTeamColor(colorId); });
        msg.On(DOLL_MSG_SET_FLAGS, [&](const DollFlagChange& change) { m_figure.ChangeFlags(change); });
        msg.On(DOLL_MSG_SET_FRAMING,
               [&](const DollFraming& request) { m_camera.SetFraming(m_figure, request); });
        msg.On(DOLL_MSG_SET_COMPOSITE_ITEM,
               [&](const DollCompositeItem& item) { m_figure.SetCompositeItem(item); });
        msg.On(FRAME_MSG_MOUSE_DELTA, [&](const FrameMsgMouse& mouse) {
            if (!(mouse.modifiers & KEY_MODIFIER_CTRL)) m_camera.Turn(RADIANS_A_DRAG_UNIT * mouse.point.x);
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
        if (m_presence < 1) {
            constexpr float fadeSeconds = 1;
            m_presence = std::min(m_presence + render.seconds / fadeSeconds, 1.0f);
            ShowOpacity();
        }
        if (m_backdrop) m_backdrop->Render(render.seconds, m_alpha);
        m_camera.Step(m_figure, render.seconds);
        const bool isPaused = m_pauseSeconds > 0;
        if (isPaused) m_pauseSeconds -= render.seconds;
        if (!m_figure.IsHidden()) RenderFigure(isPaused ? 0 : render.seconds);
    }

private:
    void ShowOpacity() {
        m_alpha = static_cast<uint8_t>(m_presence * m_opacity * 255);
        m_figure.SetAlpha(m_alpha);
    }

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
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION);
        FrameSetProjection(m_frame, m_camera.GetFovRadians(), CDollStudio::FAR_DISTANCE);
        m_studio.Render(m_figure, m_camera, seconds);
    }

    CDollFigure m_figure;
    CDollCamera m_camera;
    CDollStudio m_studio;
    std::optional<CDollBackdrop> m_backdrop;
    float m_pauseSeconds = 0;
    float m_opacity = 1, m_presence = 1;  // the second grows while the doll fades in
    uint8_t m_alpha = 255;                // of both together
    bool m_isRotatable = true;
};

}  // namespace

constinit const TFrameProc<> GmDollProc = FrameProcOf<CDoll>("GmDoll");
