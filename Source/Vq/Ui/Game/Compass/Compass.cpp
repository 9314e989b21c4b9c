#include "Vq/Ui/Game/Compass/Compass.h"

#include "Base/Rtl/Math.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Chart/GmMapArrow.h"
#include "Vq/Ui/Game/Chart/GmMapDots.h"
#include "Vq/Ui/Game/Compass/Assets.h"
#include "Vq/Ui/Game/Compass/CompassCanvas.h"
#include "Vq/Ui/Game/Compass/CompassFlags.h"
#include "Vq/Ui/Game/Compass/CompassGround.h"
#include "Vq/Ui/Game/Compass/CompassHand.h"
#include "Vq/Ui/Game/Compass/CompassMarkers.h"
#include "Vq/Ui/Game/Compass/CompassQuest.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/HudBase/CompassQuestEffect.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

// The layers from the bottom up.
enum : uint32_t {
    LAYER_BEYOND = FRAME_CONTENT_BACKGROUND,
    LAYER_LAND,
    LAYER_DOTS,
    LAYER_STROKES,
    LAYER_RIM = FRAME_CONTENT_CLIENT,
    LAYER_BUTTONS,
    LAYER_ICONS,
    LAYER_PINGS = FRAME_CONTENT_SELECTION,
    LAYER_MARKERS = FRAME_CONTENT_TOP,
};

class CCompass final : public CFrameClass {
    enum { QUEST_EFFECT };
    static constexpr float QUEST_EFFECT_SIZE = 65;

public:
    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, UI_MSG_EXPLORED_CHANGED, UI_MSG_MARKER_CHANGED,
                         UI_MSG_COMPASS_STROKE, UI_MSG_COMPASS_PING, UI_MSG_HERO_FLAG_CHANGED,
                         UI_MSG_PARTY_FLAG_CHANGED, UI_MSG_PARTY_CALLED_TARGET, UI_MSG_PARTY_LEADER,
                         UI_MSG_PARTY_HENCHMAN_ADDED, UI_MSG_PARTY_HENCHMAN_REMOVED,
                         UI_MSG_PARTY_HENCHMEN_CLEARED, UI_MSG_PARTY_HERO_ADDED, UI_MSG_PARTY_HERO_REMOVED);
        for (const auto* news : QUEST_NEWS) FrameRegisterMsg(m_frame, *news);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, UI_MSG_CHAR_CHALLENGE_REMOVE);
        CompassFlagShowAll();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float side = std::min(available.x, available.y / HEIGHT);
        desired = {side, side * HEIGHT};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        m_disc.side = std::min(layout.size.x, layout.size.y / HEIGHT);
        m_disc.corner = {(layout.size.x - m_disc.side) / 2, layout.size.y - m_disc.side};
        FrameClearContent(m_frame);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const auto add = [&](uint32_t layer, std::span<const HGrModel> models) {
            if (update.HasLayer(layer)) FrameAddModels(m_frame, models, layer);
        };
        Step(0);
        const RectF square = {m_disc.corner.x, m_disc.corner.y, m_disc.corner.x + m_disc.side,
                              m_disc.corner.y + m_disc.side};
        add(LAYER_BEYOND, m_ground.GetModels().first(1));
        // Once there, they stay, even if nobody is left to send.
        m_hasButtons |= CompassButtonsAreWanted();
        if (update.HasLayer(LAYER_BEYOND) && m_hasButtons) {
            const float drop = m_disc.corner.y;  // the buttons' ground reaches down to the frame's edge
            FrameAddArt(m_frame, {square.x0, square.y0 - drop, square.x1, square.y1 - drop},
                        PICTURE_COMPASS_FAN, LAYER_BEYOND);
        }
        add(LAYER_LAND, m_ground.GetModels().subspan(1));
        add(LAYER_DOTS, m_dots.GetModels());
        add(LAYER_STROKES, {&m_canvas.GetStrokes(), 1});
        if (update.HasLayer(LAYER_RIM)) FrameAddArt(m_frame, square, PICTURE_COMPASS_RIM, LAYER_RIM);
        add(LAYER_BUTTONS, {&m_rose, 1});
        if (update.HasLayer(LAYER_BUTTONS))
            FrameAddMaterial(m_frame, square, m_light, {1, 1}, {0, 0}, LAYER_BUTTONS);
        if (update.HasLayer(LAYER_BUTTONS) && m_hasButtons)
            CompassButtonsDraw(m_frame, m_disc, {m_hovered, m_hand.GetCommand()}, LAYER_BUTTONS);
        add(LAYER_ICONS, std::array{m_quest.GetModel(), m_flags.GetModel()});
        if (m_showsArrow) add(LAYER_ICONS, {&m_arrow, 1});
        add(LAYER_PINGS, m_canvas.GetPings());
        add(LAYER_MARKERS, m_markers.GetModels());
    }

    void OnFramePrepare(float seconds) override {
        m_hand.BeginDragIfDue();
        Step(seconds);
    }

    // Input

    void OnFrameHitTest(const FrameMsgHitTest& test, uint32_t& element) override {
        element =
            m_disc.Holds(test.point) || IsOnFan(test.point) || m_markers.Find(m_disc, test.point) ? 1 : 0;
    }
    void OnFrameMouseFocus(bool isOver) override {
        if (!isOver) Hover({});
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && !IsOnFan(mouse.point)) m_canvas.BeginStroke(ToWorld(mouse.point));
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        Hover(FindButton(mouse.point));
        m_canvas.ExtendStroke(ToWorld(mouse.point));
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        m_hand.Press(FindButton(mouse.point).value_or(COMPASS_AI_COMMAND_NONE));
        m_canvas.EndStroke(ToWorld(mouse.point));
    }
    void OnFrameTimer(const FrameMsgTimer&) override { m_hand.OnTimer(); }

    void OnMessage(FrameMsg& msg) override {
        m_hand.OnMessage(msg);
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind != MOUSE_OP_DRAG_COMPASS_FLAG) return;
            result = GM_DROP_FLAG;
            Hover(FindButton(drag.point));
            HoverMarker(m_markers.Find(m_disc, drag.point));
        });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            if (isOver) return;
            Hover({});
            HoverMarker(nullptr);
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind != MOUSE_OP_DRAG_COMPASS_FLAG) return;
            result = GM_DROP_FLAG;
            Drop(drag);
        });

        msg.On(COMPASS_MSG_DROP_ON_WORLD, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (m_hand.IsEmpty()) return;
            result = GM_DROP_FLAG;
            const std::optional<AgentPoint> ground = GmWalkFindGround(drag.point);
            ground ? m_hand.Place(*ground) : m_hand.Take(COMPASS_AI_COMMAND_NONE);
        });
        msg.On(COMPASS_MSG_MAP_CLICK, [&](Coord2f point) {
            if (!m_hand.IsEmpty()) m_hand.Place({point.x, point.y});
        });
        msg.On(COMPASS_MSG_SHOW_TRAIL, [&](std::span<const Coord2f> points) { m_canvas.AddTrail(points); });
        msg.On(COMPASS_MSG_AI_COMMAND, [&](uint32_t command) { m_hand.PressKey(command); });
        msg.On(COMPASS_MSG_AI_CLEAR, [&] {
            CompassFlagClearAll();
            m_hand.Take(COMPASS_AI_COMMAND_NONE);
        });

        msg.On(UI_MSG_EXPLORED_CHANGED, [&] { m_markers.Invalidate(); });
        msg.On(UI_MSG_MARKER_CHANGED, [&](uint32_t) { m_markers.Invalidate(); });
        msg.On(UI_MSG_COMPASS_STROKE, [&](const UiCompassStroke& stroke) {
            m_canvas.AddStroke(stroke.player, stroke.stroke, stroke.knots);
        });
        msg.On(UI_MSG_COMPASS_PING, [&](const UiCompassPing& ping) {
            m_canvas.AddPing(Coord2f{float(ping.at.x), float(ping.at.y)} * CHAR_KNOT_SAMPLE, ping.color);
        });
        msg.On(UI_MSG_PARTY_CALLED_TARGET, [&](const UiPartyCalledTarget& call) {
            if (call.target) m_canvas.AddPing(call.target);
        });
        msg.On(UI_MSG_HERO_FLAG_CHANGED, [&](const auto& flag) { FollowFlag(flag.value); });
        msg.On(UI_MSG_PARTY_FLAG_CHANGED, [&](const auto& flag) { FollowFlag(flag); });
        if (msg.Is(UI_MSG_PARTY_LEADER) || msg.Is(UI_MSG_PARTY_HENCHMAN_ADDED) ||
            msg.Is(UI_MSG_PARTY_HENCHMAN_REMOVED) || msg.Is(UI_MSG_PARTY_HENCHMEN_CLEARED) ||
            msg.Is(UI_MSG_PARTY_HERO_ADDED) || msg.Is(UI_MSG_PARTY_HERO_REMOVED))
            FollowParty();
        for (const auto* news : QUEST_NEWS)
            msg.On(*news, [&](const CharQuest* quest) { AnnounceQuest(*quest); });
        msg.On(UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, [&] { ClearQuest(); });
        msg.On(UI_MSG_CHAR_CHALLENGE_REMOVE, [&](uint32_t quest) {
            if (quest == m_quest.GetId()) ClearQuest();
        });
    }

private:
    static constexpr float HEIGHT = 1.1f;
    static constexpr const TFrameMsg<const CharQuest*>* QUEST_NEWS[] = {
        &UI_MSG_CHAR_CHALLENGE_ADD, &UI_MSG_CHAR_CHALLENGE_ACTIVE, &UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER,
        &UI_MSG_CHAR_CHALLENGE_MARKER};

    static HGrModel MakeRose() {
        return GrBuildModel(GrBuildQuad({-0.5f, -0.5f, 0.5f, 0.5f}, 0, GR_BUILD_UV_TEXTURE),
                            UiArtCreateMaterial(UiArtLoadTexture(PICTURE_COMPASS_ROSE), GR_TEXFLAG_FADED));
    }

    // Drawing

    void Step(float seconds) {
        const AgentId player = AvGetControlledAgent();
        Coord2f target = m_center.target;
        if (AvValidate(player))
            target = AgentGetPoint(player).Xy();
        else if (const CharMarker* marker = CharCliMarkerGet(AvGetControlledMarker()))
            target = marker->point.Xy();
        m_center.target = target;
        MissionCliIsObserver() ? m_center.Step(seconds) : void(m_center.value = target);
        const Coord3f view = GmCamGetViewDir(false);
        if (const float length = MathLength(Coord2f{view.x, view.y}); length > 0.03f)
            m_look = Coord2f{view.x, view.y} * (1 / length);
        const bool hasNorthUp = PrefGetFlag(PREF_FLAG_COMPASS_LOCK);
        m_disc.center = m_center.value;
        m_disc.up = hasNorthUp ? Coord2f{0, 1} : m_look;

        m_ground.Update(m_disc);
        m_canvas.Update(m_disc);
        PlaceRose();
        DrawDots(hasNorthUp, player);
        if (m_markers.Update(m_disc, m_hoveredMarker))
            FrameClearContentLayers(m_frame, FrameContentMask(LAYER_MARKERS));
        DrawFlags();
        const std::optional<Coord2f> quest = m_quest.Update(m_disc, seconds);
        if (Child(QUEST_EFFECT)) {
            const Coord2f size = {QUEST_EFFECT_SIZE, QUEST_EFFECT_SIZE};
            if (quest) FrameSetPosSize(Child(QUEST_EFFECT), *quest - size * 0.5f, size);
        }
    }

    void PlaceRose() const {
        const Coord2f middle = m_disc.FromOffset({}), up = m_disc.up * m_disc.side;
        const GrMatrix world =
            GrMatrixFromRows({up.y, -up.x, 0, middle.x}, {up.x, up.y, 0, middle.y}, {0, 0, 1, 0});
        GrModelSetTransforms(m_rose, {&world, 1});
    }

    // Draws the dots. With north up, an arrow in place of the player's dot shows where he looks.
    void DrawDots(bool hasNorthUp, AgentId player) {
        TArray<GmMapDot>& dots = m_dots.Find();
        dots.RemoveIf([&](GmMapDot& dot) {
            const Coord2f offset = m_disc.GetOffset(dot.point);
            dot.point = m_disc.FromOffset(offset);
            return MathLength(offset) > CompassDisc::RADIUS || (hasNorthUp && dot.agent == player);
        });
        constexpr float DOT = 6.0f / 256, ARROW = 0.6f / 256;
        m_dots.Draw(m_disc.side * DOT, MissionCliIsObserver() ? player : AvGetTarget());
        const bool showsArrow = hasNorthUp && AvValidate(player);
        if (showsArrow) {
            const Coord2f at = m_disc.ToFrame(AgentGetPoint(player).Xy());
            GmMapPlaceArrow(m_arrow, {at.x, at.y, 0}, m_look, m_disc.side * ARROW);
        }
        if (std::exchange(m_showsArrow, showsArrow) != showsArrow)
            FrameClearContentLayers(m_frame, FrameContentMask(LAYER_ICONS));
    }

    // There are pictures for the flags of the party and three heroes, and a second row for flags beside a
    // marker.
    void DrawFlags() {
        constexpr uint32_t PICTURES = 4;
        std::array<GmMapQuad, COMPASS_FLAGS> quads;
        size_t count = 0;
        for (uint32_t command = 0; command < COMPASS_FLAGS; ++command) {
            const std::optional<AgentPoint> flag = CompassFlagGet(command);
            if (!flag) continue;
            const float left = float(command < PICTURES ? command : 1) / PICTURES;
            const float top = m_markers.HasNear(flag->Xy()) ? 0.5f : 0;
            quads[count++] = {m_disc.ToFrame(flag->Xy(), CompassDisc::RADIUS),
                              0xFFFFFFFF,
                              {left, top, left + 1.0f / PICTURES, top + 0.5f}};
        }
        m_flags.Set(std::span(quads).first(count), m_disc.side / 16);
    }

    void RedrawButtons() {
        ShowTip();
        FrameClearContentLayers(m_frame, FrameContentMask(LAYER_BUTTONS) | FrameContentMask(LAYER_BEYOND));
    }

    void ClearQuest() {
        m_quest.Clear();
        FrameDestroy(Child(QUEST_EFFECT));
    }
    // Shows the quest's marker, which is new or has moved, unless another quest is the active one.
    void AnnounceQuest(const CharQuest& quest) {
        if (const CharQuest* active = CharCliQuestGetActive(); active && active->id != quest.id) return;
        ClearQuest();
        m_quest.Show(quest);
        if (!quest.marker) return;
        FrameSetLayer(Create(QUEST_EFFECT, CompassQuestEffectProc(QUEST_EFFECT_SIZE)), 1);
        UiPlaySound(SOUND_COMPASS_QUEST);
    }

    // An observer's disc glides after the agent that he watches, but points refer to that agent's present
    // position.
    Coord2f ToWorld(Coord2f point) const {
        CompassDisc disc = m_disc;
        disc.center = m_center.target;
        return disc.ToWorld(point);
    }

    // Flags

    std::optional<uint32_t> FindButton(Coord2f point) const {
        return m_hasButtons ? CompassButtonFind(m_disc, point) : std::nullopt;
    }
    // Whether the point is on the buttons' ground, also between them or on a disabled one.
    bool IsOnFan(Coord2f point) const { return m_hasButtons && CompassFanHolds(m_disc, point); }

    void Hover(std::optional<uint32_t> button) {
        // Disabled buttons don't light up.
        if (button && *button != COMPASS_BUTTON_CLEAR && !CompassFlagIsAvailable(*button)) return;
        if (std::exchange(m_hovered, button) != button) RedrawButtons();
    }
    void HoverMarker(const CharMarker* marker) {
        m_hoveredMarker = marker ? marker->id : 0;
        ShowTip();
    }

    // The tip of the marker over which a flag is dragged, or of the button under the pointer.
    void ShowTip() {
        const CharMarker* marker = CharCliMarkerGet(m_hoveredMarker);
        if (marker)
            PlaceTipAt(m_disc.ToFrame(marker->point.Xy(), CompassDisc::RADIUS));
        else
            PlaceTipBeside();
        const CodedString text(marker      ? CodedView(marker->name)
                               : m_hovered ? CompassButtonDescribe(*m_hovered)
                                           : CodedView());
        if (std::exchange(m_tip, text) == text) return;
        text.IsEmpty() ? FrameClearTip(m_frame) : FrameSetTip(m_frame, 0, UiTipTextProc(text));
    }
    // The tip of a button opens towards the screen's middle, near the buttons.
    void PlaceTipBeside() const {
        const bool isRight = FrameGetScreenRect(m_frame).x0 > FrameGetScreenSize().x / 4;
        const Coord2f offset = Coord2f{isRight ? 0.25f : -0.25f, 0.1f} * m_disc.side;
        isRight ? FrameSetTipPlacement(m_frame, FRAME_TIP_LEFT | FRAME_TIP_BOTTOM,
                                       FRAME_TIP_RIGHT | FRAME_TIP_TOP, offset)
                : FrameSetTipPlacement(m_frame, FRAME_TIP_RIGHT | FRAME_TIP_BOTTOM,
                                       FRAME_TIP_LEFT | FRAME_TIP_TOP, offset);
    }
    // The tip opens towards the screen's middle.
    void PlaceTipAt(Coord2f point) const {
        constexpr float AWAY = 12;
        const RectF rect = FrameGetScreenRect(m_frame);
        const Coord2f screen = FrameGetScreenSize();
        const bool isRight = rect.x0 >= screen.x / 2, isLow = rect.y0 <= screen.y / 2;
        FrameSetTipPlacement(
            m_frame, FRAME_TIP_LEFT | FRAME_TIP_BOTTOM,
            (isRight ? FRAME_TIP_RIGHT : FRAME_TIP_LEFT) | (isLow ? FRAME_TIP_BOTTOM : FRAME_TIP_TOP),
            point + Coord2f{isRight ? -AWAY : AWAY, isLow ? AWAY : -AWAY});
    }

    void Drop(const FrameMsgDrag& drag) {
        const std::optional<uint32_t> button = FindButton(drag.point);
        if (drag.isDoubleClick) {
            if (!button || *button == COMPASS_BUTTON_CLEAR)
                CompassFlagClearAll();
            else if (CompassFlagGet(*button))
                CompassFlagPlace(*button, {});
            return m_hand.Take(COMPASS_AI_COMMAND_NONE);
        }
        if (button) return m_hand.Press(*button);
        if (const CharMarker* marker = m_markers.Find(m_disc, drag.point)) return m_hand.Place(marker->point);
        if (!m_disc.Holds(drag.point)) return m_hand.Take(COMPASS_AI_COMMAND_NONE);
        const Coord2f ground = ToWorld(drag.point);
        m_hand.Place({ground.x, ground.y});
    }
    void FollowFlag(const std::optional<AgentPoint>& flag) {
        if (flag) UiPlaySound(SOUND_COMPASS_FLAG);
        FollowParty();
    }
    void FollowParty() {
        CompassFlagShowAll();
        m_hand.FollowParty();
        RedrawButtons();
    }

    CompassDisc m_disc;
    TSpringDamp<Coord2f> m_center{0.5f, {}, {}, {}};
    Coord2f m_look = {0, 1};  // the camera's direction

    CCompassGround m_ground;
    CCompassCanvas m_canvas{m_frame};
    CGmMapDots m_dots;
    CCompassMarkers m_markers;
    CGmMapQuads m_flags{GrTextureCreateFromFile(PICTURE_MAP_FLAGS, GR_TEXTURE_FULL_DETAIL)};
    CCompassQuest m_quest;
    const HGrModel m_rose = MakeRose(), m_arrow = GmMapCreateArrow();
    const HGrMaterial m_light =
        GrMaterialCreate({{UiArtLoadTexture(PICTURE_COMPASS_LIGHT), GR_TEXOP_MODULATE_2X, GR_TEXFLAG_CLAMP}},
                         GR_MATERIAL_INTERFACE);
    bool m_showsArrow = false;

    bool m_hasButtons = false;
    std::optional<uint32_t> m_hovered;
    uint32_t m_hoveredMarker = 0;
    CodedString m_tip;
    CCompassHand m_hand{m_frame, [this] {
                            if (m_hand.IsEmpty()) m_hoveredMarker = 0;
                            RedrawButtons();
                        }};
};

}  // namespace

constinit const TFrameProc<> CompassProc = FrameProcOf<CCompass>("Compass");
