#include "Vq/Ui/Game/Map/GmMapWindow.h"

#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Map.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Chart/GmMapArrow.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapLayers.h"
#include "Vq/Ui/Game/Map/GmMapQuest.h"
#include "Vq/Ui/Game/Map/GmMapWedge.h"
#include "Vq/Ui/Game/Map/GmMapWindowView.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

class CMapWindow final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate() {
        m_view.emplace(HasStyle(MAP_WINDOW_STYLE_EMBEDDED));
        constexpr float PICTURE_ZOOM = 2.5f;
        if (GmMapIsFullyRevealed()) {
            m_view->SetZoom(PICTURE_ZOOM);
            m_layers.Add(GmMapCreatePictureLayer(*m_view));
        } else {
            m_layers.Add(GmMapCreateLandLayer(*m_view));
        }
        if (!MissionCliIsInOutpost()) m_layers.Add(GmMapCreateFlagsLayer(*m_view));
        m_layers.Add(GmMapCreateMarkersLayer(*m_view));
        if (MissionCliIsObserver()) m_layers.Add(GmMapCreatePeopleLayer(*m_view));
        m_arrow = GmMapCreateArrow();

        const TextId name = ConstMissionGetClientData(MissionCliGetMissionId()).name;
        const CodedString map(TextEncodeId(TEXT_MAP));
        FrameSetTitle(m_frame,
                      name == TEXT_ID_UNKNOWN ? map : TextEncodeId(TEXT_MAP_OF, map, TextEncodeId(name)));
        FrameSetMouseFlags(
            m_frame,
            FRAME_MOUSE_FLAG_RIGHT | FRAME_MOUSE_FLAG_WHEEL | FRAME_MOUSE_FLAG_HWHEEL | FRAME_MOUSE_FLAG_DROP,
            0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameSetGamepadMode(m_frame, {{{GAMEPAD_LEFT_TRIGGER, UI_KEY_MAP_ZOOM_OUT},
                                       {GAMEPAD_RIGHT_TRIGGER, UI_KEY_MAP_ZOOM_IN}}});
        FrameRegisterHotKey(m_frame, UI_KEY_MAP_ZOOM_IN);
        FrameRegisterHotKey(m_frame, UI_KEY_MAP_ZOOM_OUT);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, UI_MSG_EXPLORED_CHANGED, UI_MSG_MARKER_CHANGED,
                         UI_MSG_FRONTIERS_CHANGED, UI_MSG_WATCHED_AGENT_CHANGED);
        GmMapRegisterQuest(m_frame);
    }

    // The window's first size, until the player stretches it.
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const auto [width, height] = FrameGetScreenSize();
        desired = {0.24f * width, 0.32f * height};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override { m_view->SetSize(layout.size); }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_view->ShowsAll() && update.HasLayer(FRAME_CONTENT_BACKGROUND))
            GmMapDrawWedge(m_frame, update.frameRect, m_anchor, FRAME_CONTENT_BACKGROUND);
    }

    void OnFramePrepare(float seconds) override {
        m_view->Update(seconds);
        for (const auto& layer : m_layers) layer->Update(seconds);
        UpdateTip();
    }

    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        const RectF area = m_view->GetChart().GetVisibleArea(m_frame, render.viewport);
        if (MathRectIsEmpty(area)) return;
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
        GmMapSetCamera(area);
        for (const auto& layer : m_layers) layer->Render(area);
        for (const auto& layer : m_layers) layer->RenderAfterAll();
        if (!MathRectIsEmpty(m_view->GetPlace())) RenderArrow(area);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_WINDOW_MSG_SET_ANCHOR, [&](Coord2f anchor) {
            m_anchor = anchor;
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_BACKGROUND));
        });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind == MOUSE_OP_DRAG_COMPASS_FLAG && FindGround(drag.point)) result = GM_DROP_FLAG;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            const std::optional<Coord2f> ground = FindGround(drag.point);
            if (!ground) return;
            result = GM_DROP_FLAG;
            FrameNotify(m_frame, MAP_WINDOW_NOTIFY_CLICK, *ground);
        });
        for (const auto& layer : m_layers) layer->OnMessage(msg);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        constexpr float STEP = 0.5f;
        if (key.key == UI_KEY_MAP_ZOOM_IN) m_view->AddZoom(STEP);
        if (key.key == UI_KEY_MAP_ZOOM_OUT) m_view->AddZoom(-STEP);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        const Coord2f point = m_view->GetChart().FromFrame(mouse.point);
        constexpr uint32_t TELEPORT = KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT;
        if (MissionCliIsPrivileged() && (mouse.modifiers & TELEPORT) == TELEPORT) {
            const auto [x, y] = GmMapMapToWorld(m_view->GetPlace(), point);
            return CharCliTeleport({x, y});
        }
        for (size_t i = m_layers.Count(); i--;)
            if (m_layers[i]->Click(point, mouse)) return;
        m_isDragged = true;
        m_view->Hold();
        m_lastPoint = mouse.point;
        FrameSetCursorArt(m_frame, PICTURE_CURSOR_DRAG, {6, 6});
    }

    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        m_pointer = mouse.point;
        if (!m_isDragged) return;
        const GmMapChart chart = m_view->GetChart();
        constexpr float ZOOM_BY_DRAG = 0.25f;
        if (mouse.buttons >> MOUSE_LEFT & 1)
            m_view->MoveBy(chart.FromFrame(m_lastPoint) - chart.FromFrame(mouse.point));
        if (mouse.buttons >> MOUSE_RIGHT & 1) m_view->AddZoom((mouse.point.y - m_lastPoint.y) * ZOOM_BY_DRAG);
        m_lastPoint = mouse.point;
    }

    void OnFrameMouseUp(const FrameMsgMouse&) override {
        if (!std::exchange(m_isDragged, false)) return;
        m_view->Release();
        FrameClearCursor(m_frame);
    }
    void OnFrameMouseFocus(bool isOver) override {
        if (!isOver) m_pointer.reset();
    }

    void OnFrameScroll(const FrameMsgWheel& wheel) override {
        if (wheel.flags & FRAME_MOUSE_BY_GAMEPAD) return m_view->MoveBy({0, -wheel.amount});
        m_view->AddZoom(wheel.amount / (2 * INPUT_WHEEL_NOTCH));
    }
    void OnFrameScrollHorizontal(const FrameMsgWheel& wheel) override {
        if (wheel.flags & FRAME_MOUSE_BY_GAMEPAD) m_view->MoveBy({wheel.amount, 0});
    }

private:
    // The point in the world, unless it lies off the map.
    std::optional<Coord2f> FindGround(Coord2f point) const {
        const Coord2f ground = GmMapMapToWorld(m_view->GetPlace(), m_view->GetChart().FromFrame(point));
        return MathRectContains(MapGetRect(), ground) ? std::optional(ground) : std::nullopt;
    }

    void RenderArrow(const RectF&) {
        Coord2f point = m_view->GetFollowedPoint();
        if (MissionCliIsObserver()) {
            const Coord3f eye = GmCamGetView().eye;
            point = m_view->ToMap({eye.x, eye.y});
        }
        const Coord3f direction = GmCamGetViewDir(MissionCliIsObserver());
        GmMapPlaceArrow(m_arrow, GmMapToModel(point), {direction.x, direction.y},
                        1 / m_view->GetChart().scale);
        GrModelSetAlpha(m_arrow, uint8_t(FrameGetOpacity(m_frame) * 255));
        GrModelSetCamera(m_arrow);
        GrDeviceRenderModels({&m_arrow, 1});
    }

    // Called in each frame, since things also move under a pointer that rests.
    void UpdateTip() {
        GmMapTip tip;
        if (m_pointer && !m_isDragged) {
            const Coord2f point = m_view->GetChart().FromFrame(*m_pointer);
            for (size_t i = m_layers.Count(); i-- && !tip.id;) tip = m_layers[i]->FindTip(point);
        }
        if (tip.id == m_tipId && tip.text == m_tip) return;
        m_tipId = tip.id;
        m_tip = tip.text;
        if (tip.text.IsEmpty()) return FrameClearTip(m_frame);
        constexpr float AWAY = 32;
        const Coord2f size = FrameGetClientSize(m_frame), at = FrameNdcToLocal(m_frame, *m_pointer);
        constexpr uint32_t CORNER = FRAME_TIP_TOP | FRAME_TIP_LEFT;
        FrameSetTipPlacement(m_frame, CORNER, CORNER, {at.x + AWAY, at.y - size.y - AWAY});
        FrameSetTip(m_frame, 0, UiTipTextProc(m_tip));
    }

    std::optional<CGmMapWindowView> m_view;
    TArray<std::unique_ptr<IGmMapLayer>> m_layers;  // from the bottom up
    HGrModel m_arrow;
    Coord2f m_anchor = {};

    bool m_isDragged = false;
    Coord2f m_lastPoint = {};
    std::optional<Coord2f> m_pointer;
    uint32_t m_tipId = 0;
    CodedString m_tip;
};

}  // namespace

constinit const TFrameProc<> GmMapWindowProc = FrameProcOf<CMapWindow>("GmMapWindow");
