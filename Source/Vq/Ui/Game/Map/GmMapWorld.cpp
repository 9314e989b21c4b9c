#include "Vq/Ui/Game/Map/GmMapWorld.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapInfo.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"
#include "Vq/Ui/Game/Map/GmMapLocations.h"
#include "Vq/Ui/Game/Map/GmMapOutside.h"
#include "Vq/Ui/Game/Map/GmMapQuest.h"
#include "Vq/Ui/Game/Map/GmMapTravel.h"
#include "Vq/Ui/Game/Map/GmMapWorldArrow.h"
#include "Vq/Ui/Game/Map/GmMapZoom.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiInputGuide.h"

namespace {

CodedView DescribePlace() {
    const TextId name = ConstMissionGetClientData(MissionCliGetMissionId()).name;
    const CodedView where = MissionCliIsObserver() ? TextEncodeId(TEXT_WORLD_MAP_OBSERVER)
                                                   : TextEncodeId(TEXT_WORLD_MAP_HERE, TextEncodeId(name));
    return TextConcatId(TextConcatId(where, TEXT_ID_LINE_BREAK), TEXT_WORLD_MAP_HINT);
}

class CMapWorld final : public CUiPanel {
    enum : uint32_t {
        CLOSE,
        LEAVE,
        MAP,
        ARROW = 4,
        INFO,
        GUIDE,
        MAP_WINDOW,
        TITLE,
        FIRST_LOCATION,
    };
    enum : uint32_t { TIMER_CLOSE, TIMER_HOLD };
    enum EState : uint8_t { OPEN, DRAGGED, OVERVIEW, ZOOMING_IN, ZOOMING_OUT };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate(uint32_t world) {
        m_world = world;
        FrameSetHideWithUi(m_frame, false);
        m_view.emplace(world);
        m_locations.emplace(m_frame, world, FIRST_LOCATION);
        m_land.emplace(world, MAP_VIEW_MIST);
        m_outside.emplace(m_frame, MAP_WINDOW, m_view->GetWorld());
        if (!MissionCliIsObserver()) m_place = GmMapGetPlace();
        FindPlayer();
        if (m_player) m_view->JumpTo(*m_player);
        if (m_view->HasOverview() && !m_player) m_view->SetOpenness(0);

        m_land->SetReferenceRect(m_place);
        m_land->SetFootprintsShown(!MissionCliIsObserver() && GmMapShowsFootprints());
        GmMapShowQuest(*m_land, m_place, true);
        AddChildren();
        m_zoom.emplace(*m_view, *m_locations, Child(ARROW));
        SetState(m_view->GetOpenness() > 0 ? OPEN : OVERVIEW);
        RegisterInput();
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE, UI_MSG_EXPLORED_CHANGED, UI_MSG_FRONTIERS_CHANGED);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_UNLOCK, UI_MSG_CHAR_UNLOCKS, UI_MSG_GUILD_JOINED,
                         UI_MSG_GUILD_CLEARED, UI_MSG_GUILD_HALL);
        GmMapRegisterQuest(m_frame);
        if (m_outside->IsThere() && PrefGetFlag(PREF_FLAG_MAP_WINDOW)) OpenMapWindow();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        if (width <= 0 || height <= 0) return;
        if (std::exchange(m_size, layout.size) != layout.size) {
            m_view->SetSize(layout.size);
            ShowView();
        } else {
            // A place's name may have been decoded only now, which changes its size.
            m_locations->Place(m_view->GetChart());
        }

        constexpr float MARGIN = 4, BUTTON_WIDTH = 120;
        constexpr uint32_t CORNER = FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X;
        RectF margins = {0, 0, width, height};
        FrameMarginsShrink(MARGIN, FRAME_MARGINS_RIGHT, margins);
        float buttonHeight = 0;
        for (const uint32_t button : {CLOSE, LEAVE})
            if (const FrameId frame = Child(button))
                buttonHeight = std::max(buttonHeight, FrameMarginsPlace(frame, CORNER, margins,
                                                                        {.width = FrameAtLeast(BUTTON_WIDTH)})
                                                          .Height());
        const Coord2f title = FrameMeasure(Child(TITLE), {width, 0});
        const float titleLeft = (width - title.x) / 2;
        FrameSetPosSize(Child(TITLE),
                        {titleLeft, titleLeft + title.x > margins.x1 ? buttonHeight + MARGIN : 0}, title);
        if (const FrameId map = Child(MAP)) {
            const Coord2f size = FrameMeasureUnbounded(map);
            FrameSetPosSize(map, {MARGIN, MARGIN}, {std::max(size.x, BUTTON_WIDTH), size.y});
        }
        constexpr Coord2f GUIDE_SIZE = {250, 300};
        if (const FrameId guide = Child(GUIDE))
            FrameSetPosSize(guide, {10, (height - GUIDE_SIZE.y) / 2}, GUIDE_SIZE);
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        FindPlayer();
        if (m_state == ZOOMING_IN || m_state == ZOOMING_OUT)
            Zoom(update.seconds);
        else if (m_view->Update(update.seconds))
            ShowView();
        PlaceArrow();
        m_land->SetOpacity(FrameGetOpacity(m_frame));
        m_land->Update(update.seconds);
    }

    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
        m_land->SetViewRect(m_view->GetChart().GetVisibleArea(m_frame, render.viewport));
        m_land->Render();
        m_land->RenderMarks();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(WORLD_MAP_MSG_SHOW, [&](bool isShown) {
            FrameSetMouseFlags(m_frame, isShown ? MOUSE_FLAGS : 0, isShown ? 0 : MOUSE_FLAGS);
            FrameSetGamepadFlags(m_frame, isShown ? FRAME_GAMEPAD_FLAG_DIALOG : 0,
                                 isShown ? 0 : FRAME_GAMEPAD_FLAG_DIALOG);
        });
        msg.On(UI_MSG_EXPLORED_CHANGED, [&] { m_land->OnExploredChanged(); });
        msg.On(UI_MSG_FRONTIERS_CHANGED, [&] { m_land->OnFrontiersChanged(); });
        GmMapFollowQuest(*m_land, m_place, true, msg);
        if (GmMapIsQuestChange(msg) || msg.Is(UI_MSG_CHAR_UNLOCK) || msg.Is(UI_MSG_CHAR_UNLOCKS) ||
            msg.Is(UI_MSG_GUILD_JOINED) || msg.Is(UI_MSG_GUILD_CLEARED) || msg.Is(UI_MSG_GUILD_HALL))
            RebuildLocations();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, WORLD_MAP_NOTIFY_CLOSE); });
        notify.On(LEAVE, CTL_BTN_NOTIFY_CLICKED, [] { FrameBroadcastMsg(UI_MSG_TRAVEL_DEFAULT); });
        notify.On(MAP, CTL_BTN_NOTIFY_CLICKED, [&] { ToggleMapWindow(); });
        notify.On(MAP_WINDOW, FRAME_NOTIFY_DESTROYED, [&] { OnMapWindowClosed(); });
        notify.On(INFO, MAP_INFO_NOTIFY_TRAVEL, [&] {
            Travel(FrameSendMsg(Child(INFO), MAP_INFO_MSG_GET_TARGET));
            FrameDestroy(Child(INFO));
        });
        if (!m_locations->Owns(notify.childCode)) return;
        const uint32_t mission = notify.childCode - FIRST_LOCATION;
        if (!(GmMapGetTravelMask(mission) & MAP_TRAVEL_MASK_TRAVEL)) return;
        notify.On(notify.childCode, MAP_LOCATION_NOTIFY_CLICK, [&] { OpenInfo(mission); });
        notify.On(notify.childCode, MAP_LOCATION_NOTIFY_DOUBLE_CLICK, [&] {
            UiDistrict target = UiGetPreferredDistrict(mission);
            target.mission = mission;
            target.number = 0;
            // The second press has closed what the first click opened, such as the list of ships of a place
            // that only they reach.
            if (!Travel(target)) OpenInfo(mission);
        });
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_CLOSE) CtlBtnClick(Child(CLOSE));
        if (timer.code == TIMER_HOLD && m_state == OPEN) ZoomOut();
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key == CONST_KEY_PANEL_MAP && m_state == OPEN) ToggleMapWindow();
        if (key.key == UI_KEY_MAP_ZOOM_OUT) {
            if (m_state == OPEN && m_view->HasOverview()) return ZoomOut();
            if (m_state == OVERVIEW) ZoomIn(m_view->GetChart().FromFrame(m_pointer));
        }
        if (key.key == KEY_TELEPORT && !MissionCliIsObserver() && !MathRectIsEmpty(m_place)) {
            const auto [x, y] = GmMapMapToWorld(m_place, m_view->GetChart().FromFrame(m_pointer));
            CharCliTeleport({x, y});
        }
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        m_pointer = m_pressPoint = mouse.point;
        if (m_state == OVERVIEW && mouse.button == MOUSE_LEFT)
            return ZoomIn(m_view->GetChart().FromFrame(mouse.point));
        if (m_state != OPEN) return;
        constexpr float HOLD_SECONDS = 0.2f;
        if (mouse.button == MOUSE_RIGHT)
            BeginDrag();
        else if (m_view->HasOverview() && !FrameIsGamepadActive())
            FrameRestartTimer(m_frame, TIMER_HOLD, HOLD_SECONDS);
    }

    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        const GmMapChart chart = m_view->GetChart();
        constexpr float DRAG_DISTANCE = 3;
        const Coord2f way = (chart.FromFrame(mouse.point) - chart.FromFrame(m_pressPoint)) * chart.scale;
        if (m_state == OPEN && mouse.buttons >> MOUSE_LEFT & 1 &&
            MathLengthSq(way) >= DRAG_DISTANCE * DRAG_DISTANCE)
            BeginDrag();
        if (m_state == DRAGGED) MoveBy(chart.FromFrame(m_pointer) - chart.FromFrame(mouse.point));
        m_pointer = mouse.point;
    }

    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        FrameKillTimer(m_frame, TIMER_HOLD);
        if (m_state == DRAGGED && !(mouse.buttons & (1 << MOUSE_LEFT | 1 << MOUSE_RIGHT))) SetState(OPEN);
    }

    void OnFrameScroll(const FrameMsgWheel& wheel) override {
        if (wheel.flags & FRAME_MOUSE_BY_GAMEPAD && m_state == OPEN) MoveBy({0, -wheel.amount});
    }
    void OnFrameScrollHorizontal(const FrameMsgWheel& wheel) override {
        if (wheel.flags & FRAME_MOUSE_BY_GAMEPAD && m_state == OPEN) MoveBy({wheel.amount, 0});
    }

private:
    static constexpr uint32_t KEY_TELEPORT = 'T';
    static constexpr uint32_t MOUSE_FLAGS = FRAME_MOUSE_FLAG_LEFT | FRAME_MOUSE_FLAG_RIGHT |
                                            FRAME_MOUSE_FLAG_HOVER | FRAME_MOUSE_FLAG_WHEEL |
                                            FRAME_MOUSE_FLAG_HWHEEL;

    void AddChildren() {
        const auto addButton = [&](uint32_t code, TextId text, uint32_t styles = 0) {
            FrameSetLayer(AddButton(code, text, {.styles = FRAME_STYLE_PARENT_LAYOUT | styles}), 2);
        };
        const FrameId title = AddText(
            TITLE, DescribePlace(),
            {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_CENTER | FRAME_STYLE_PARENT_LAYOUT});
        FrameAddClass(title, UiCtlTipProc());
        FrameSetLayer(title, 2);
        addButton(CLOSE, TEXT_CLOSE, CTL_BTN_STYLE_CANCEL);
        if (MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL) addButton(LEAVE, TEXT_GUILD_HALL_LEAVE);
        if (m_outside->IsThere()) addButton(MAP, TEXT_MAP);
        if (m_view->HasOverview()) FrameSetLayer(Create(GUIDE, UiInputGuideProc(INPUT_GUIDE_WINDOW)), 3);

        FrameSetLayer(Create(ARROW, GmMapWorldArrowProc(), 0, u"StandsOut"), 1);
    }

    void RegisterInput() const {
        if (MissionCliIsGameMaster())
            FrameRegisterHotKey(m_frame, KEY_TELEPORT, FRAME_KEY_PRIORITY | FRAME_KEY_CTRL | FRAME_KEY_SHIFT);
        if (m_view->HasOverview()) FrameRegisterHotKey(m_frame, UI_KEY_MAP_ZOOM_OUT);
        if (m_outside->IsThere()) FrameRegisterHotKey(m_frame, CONST_KEY_PANEL_MAP, FRAME_KEY_ANY_MODIFIERS);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameSetGamepadMode(m_frame, {{{GAMEPAD_RIGHT_TRIGGER, UI_KEY_MAP_ZOOM_OUT}}});
    }

    // What is seen

    void FindPlayer() {
        if (MissionCliIsObserver()) return;
        if (m_outside->IsThere()) {
            m_player = GmMapGetMissionLocation(MissionCliGetMissionId());
        } else if (const AgentId own = CharCliAgentGetControlled(); AvValidate(own)) {
            const Coord3f at = AvGetPosition(own);
            m_player = GmMapWorldToMap(m_place, {at.x, at.y});
            GmContextGet().lastPlace = {m_world, *m_player};
        } else if (const auto& last = GmContextGet().lastPlace; last && last->world == m_world) {
            m_player = last->at;
        }
        if (m_player == Coord2f{}) m_player.reset();  // the place has neither an area nor a location
        m_land->SetReferencePoint(m_player.value_or(Coord2f{}));
    }

    void SetState(EState state) {
        m_state = state;
        const bool isZooming = state == ZOOMING_IN || state == ZOOMING_OUT;
        m_locations->SetLooks(state == OVERVIEW || state == ZOOMING_IN, !isZooming && state != DRAGGED);
        if (state == DRAGGED)
            FrameSetCursorArt(m_frame, PICTURE_CURSOR_DRAG, {6, 6});
        else if (!m_view->HasOverview())
            FrameClearCursor(m_frame);
        else if (!isZooming)
            FrameSetCursorArt(m_frame, state == OPEN ? PICTURE_CURSOR_FARTHER : PICTURE_CURSOR_NEARER,
                              {11, 11});
    }

    bool IsOpen() const { return m_state == OPEN || m_state == DRAGGED; }

    void RebuildLocations() { m_locations->Rebuild(m_view->GetChart(), IsOpen()); }

    // To be called after the view has moved.
    void ShowView() {
        const GmMapChart chart = m_view->GetChart();
        if (IsOpen()) m_land->SetVisibleArea(chart.GetArea());
        m_land->SetDetailAmount(m_view->GetOpenness());
        m_land->SetMarkScale(std::min(1.0f, 1 / chart.scale));
        RebuildLocations();
        m_locations->Place(chart);
        if (IsOpen()) m_outside->Place(chart);
    }

    void MoveBy(Coord2f way) {
        m_view->MoveBy(way);
        ShowView();
    }

    void BeginDrag() {
        FrameKillTimer(m_frame, TIMER_HOLD);
        FrameDestroy(Child(INFO));
        SetState(DRAGGED);
    }

    void PlaceArrow() {
        const FrameId arrow = Child(ARROW);
        const bool isShown = m_player && !MathRectIsEmpty(m_place) && !Child(MAP_WINDOW);
        FrameShow(arrow, isShown);
        if (isShown) GmMapWorldArrowPlace(arrow, m_view->GetChart().ToLocal(*m_player));
    }

    void ZoomIn(Coord2f center) {
        m_view->JumpTo(center);
        // Begins to load what will be visible after the zoom.
        GmMapChart target = m_view->GetChart();
        target.center = center;
        target.scale = 1;
        m_land->SetVisibleArea(target.GetArea());
        SetState(ZOOMING_IN);
        m_zoom->Begin(true);
    }

    void ZoomOut() {
        SetState(ZOOMING_OUT);
        ShowOpenParts(false);
        RebuildLocations();
        m_zoom->Begin(false);
        if (const FrameId info = Child(INFO)) {
            FrameEnable(info, false);
            FrameFadeOpacity(info, 1, 0, 0.08f, FRAME_FADE_DESTROY);
        }
    }

    void Zoom(float seconds) {
        if (m_zoom->Update(seconds)) {
            const bool isOpen = m_state == ZOOMING_IN;
            ShowOpenParts(isOpen);
            SetState(isOpen ? OPEN : OVERVIEW);
        }
        ShowView();
    }

    void ShowOpenParts(bool show) const {
        for (const uint32_t part : {MAP, MAP_WINDOW})
            if (const FrameId frame = Child(part)) FrameShow(frame, show);
    }

    void OpenMapWindow() {
        m_outside->Open();
        m_outside->Place(m_view->GetChart());
        PrefSetFlag(PREF_FLAG_MAP_WINDOW, true);
        const Coord2f middle = m_outside->GetMiddle();
        const RectF seen = m_view->GetChart().GetArea();
        if (middle.x <= seen.x0 || middle.x >= seen.x1 || middle.y <= seen.y0 || middle.y >= seen.y1)
            m_view->GlideTo(middle);
    }

    void ToggleMapWindow() { Child(MAP_WINDOW) ? FrameDestroy(Child(MAP_WINDOW)) : OpenMapWindow(); }

    void OnMapWindowClosed() const {
        // When the window closes with the world map, it shall open with it again.
        if (!FrameIsDestroying(m_frame)) PrefSetFlag(PREF_FLAG_MAP_WINDOW, false);
    }

    void OpenInfo(uint32_t mission) {
        FrameDestroy(Child(INFO));
        GmMapOpenInfo(m_frame, INFO, mission, m_view->GetChart().ToLocal(*GmMapGetMissionLocation(mission)));
    }

    // Returns whether the journey was asked for.
    bool Travel(const UiDistrict& target) const {
        constexpr float CLOSE_SECONDS = 0.5f;
        const bool isAsked = GmMapTravel(target);
        if (isAsked) FrameRestartTimer(m_frame, TIMER_CLOSE, CLOSE_SECONDS);
        return isAsked;
    }

    uint32_t m_world = 0;
    std::optional<CGmMapWorldView> m_view;
    std::optional<CGmMapLocations> m_locations;
    std::optional<CGmMapZoom> m_zoom;
    std::optional<CGmMapView> m_land;
    std::optional<CGmMapOutside> m_outside;
    WorldMapRect m_place = {};  // of the player's map
    std::optional<Coord2f> m_player;

    EState m_state = OPEN;
    Coord2f m_size = {};
    Coord2f m_pointer = {}, m_pressPoint = {};  // from −1 to 1
};

}  // namespace

constinit const TFrameProc<uint32_t> GmMapWorldProc = FrameProcOf<CMapWorld>("GmMapWorld");
