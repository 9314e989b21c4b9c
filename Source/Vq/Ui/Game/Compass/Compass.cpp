#include "Vq/Ui/Game/Compass/Compass.h"

#include "Base/Rtl/Math.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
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
#include "Vq/Ui/Game/Chart/GmMapMarkers.h"
#include "Vq/Ui/Game/Compass/Assets.h"
#include "Vq/Ui/Game/Compass/CompassCanvas.h"
#include "Vq/Ui/Game/Compass/CompassFlags.h"
#include "Vq/Ui/Game/Compass/CompassGround.h"
#include "Vq/Ui/Game/Compass/CompassHand.h"
#include "Vq/Ui/Game/Compass/CompassQuest.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/HudBase/CompassQuestEffect.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

// From the bottom up. Flags, pings and what lies on the rim stand over it.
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
    static constexpr float QUEST_EFFECT_SIZE = 65, MARKER_REACH = 0.047f;

public:
    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, UI_MSG_EXPLORED_CHANGED, UI_MSG_MARKER_CHANGED,
                         UI_MSG_COMPASS_STROKE, UI_MSG_COMPASS_PING, UI_MSG_HERO_FLAG_CHANGED,
                         UI_MSG_PARTY_FLAG_CHANGED, UI_MSG_PARTY_CALLED_TARGET, UI_MSG_PARTY_HENCHMAN_ADDED,
                         UI_MSG_PARTY_HENCHMAN_REMOVED, UI_MSG_PARTY_HERO_ADDED, UI_MSG_PARTY_HERO_REMOVED,
                         UI_MSG_CHAR_CHALLENGE_ACTIVE, UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER);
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
        if (update.HasLayer(LAYER_BEYOND) && CompassButtonsAreWanted()) {
            const float drop = m_disc.corner.y;  // it reaches down to the frame's edge
            FrameAddArt(m_frame, {square.x0, square.y0 - drop, square.x1, square.y1 - drop},
                        PICTURE_COMPASS_FAN, LAYER_BEYOND);
        }
        add(LAYER_LAND, m_ground.GetModels().subspan(1));
        add(LAYER_DOTS, m_dots.GetModels());
        add(LAYER_STROKES, {&m_canvas.GetStrokes(), 1});
        if (update.HasLayer(LAYER_RIM)) FrameAddArt(m_frame, square, PICTURE_COMPASS_RIM, LAYER_RIM);
        add(LAYER_BUTTONS, {&m_rose, 1});
        if (update.HasLayer(LAYER_BUTTONS) && CompassButtonsAreWanted())
            CompassButtonsDraw(m_frame, m_disc, {m_hovered, m_hand.GetCommand()}, LAYER_BUTTONS);
        add(LAYER_ICONS, std::array{m_quest.GetModel(), m_flags.GetModel()});
        if (m_showsArrow) add(LAYER_ICONS, {&m_arrow, 1});
        add(LAYER_PINGS, m_canvas.GetPings());
        add(LAYER_MARKERS, m_markers.GetModels());
    }

    void OnFramePrepare(float seconds) override {
        m_hand.BeginDragIfDue();
        if (FrameIsVisible(m_frame)) Step(seconds);
    }

    // Input

    void OnFrameHitTest(const FrameMsgHitTest& test, uint32_t& element) override {
        element = m_disc.Holds(test.point) || FindButton(test.point) || FindMarker(test.point) ? 1 : 0;
    }
    void OnFrameMouseFocus(bool isOver) override {
        if (!isOver) Hover({});
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && !FindButton(mouse.point))
            m_canvas.BeginStroke(ToWorld(mouse.point));
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        Hover(FindButton(mouse.point));
        m_canvas.ExtendStroke(ToWorld(mouse.point));
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        if (const std::optional<uint32_t> button = FindButton(mouse.point)) m_hand.Press(*button);
        m_canvas.EndStroke(ToWorld(mouse.point));
    }
    void OnFrameTimer(const FrameMsgTimer&) override { m_hand.OnTimer(); }

    void OnMessage(FrameMsg& msg) override {
        m_hand.OnMessage(msg);
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind != MOUSE_OP_DRAG_COMPASS_FLAG) return;
            result = GM_DROP_FLAG;
            Hover(FindButton(drag.point));
            ShowMarkerTip(FindMarker(drag.point));
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind != MOUSE_OP_DRAG_COMPASS_FLAG) return;
            result = GM_DROP_FLAG;
            Drop(drag);
        });

        msg.On(COMPASS_MSG_DROP_ON_WORLD, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (m_hand.IsEmpty()) return;
            result = GM_DROP_FLAG;
            if (const std::optional<AgentPoint> ground = GmWalkFindGround(drag.point)) m_hand.Place(*ground);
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
            m_canvas.AddPing(Coord2f{float(ping.at.x), float(ping.at.y)} * SAMPLE, ping.color);
        });
        msg.On(UI_MSG_PARTY_CALLED_TARGET, [&](const UiPartyCalledTarget& call) {
            if (call.target) m_canvas.AddPing(call.target);
        });
        if (msg.Is(UI_MSG_HERO_FLAG_CHANGED) || msg.Is(UI_MSG_PARTY_FLAG_CHANGED)) {
            UiPlaySound(SOUND_COMPASS_FLAG);
            FollowParty();
        }
        if (msg.Is(UI_MSG_PARTY_HENCHMAN_ADDED) || msg.Is(UI_MSG_PARTY_HENCHMAN_REMOVED) ||
            msg.Is(UI_MSG_PARTY_HERO_ADDED) || msg.Is(UI_MSG_PARTY_HERO_REMOVED))
            FollowParty();
        if (msg.Is(UI_MSG_CHAR_CHALLENGE_ACTIVE) || msg.Is(UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER))
            AnnounceQuest();
    }

private:
    static constexpr float HEIGHT = 1.1f, SAMPLE = 96;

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
        DrawMarkers();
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

    // With north up, an arrow tells where the player looks; else he looks up.
    void DrawDots(bool hasNorthUp, AgentId player) {
        TArray<GmMapDot>& dots = m_dots.Find();
        dots.RemoveIf([&](GmMapDot& dot) {
            const Coord2f offset = m_disc.GetOffset(dot.point);
            dot.point = m_disc.FromOffset(offset);
            return MathLength(offset) > CompassDisc::RADIUS || (hasNorthUp && dot.agent == player);
        });
        constexpr float DOT = 6.0f / 256, ARROW = 0.9f / 256;  // large enough to be found in a crowd
        m_dots.Draw(m_disc.side * DOT, MissionCliIsObserver() ? player : AvGetSelected());
        const bool showsArrow = hasNorthUp && AvValidate(player);
        if (showsArrow) {
            const Coord2f at = m_disc.ToFrame(AgentGetPoint(player).Xy());
            GmMapPlaceArrow(m_arrow, {at.x, at.y, 0}, m_look, m_disc.side * ARROW);
        }
        if (std::exchange(m_showsArrow, showsArrow) != showsArrow)
            FrameClearContentLayers(m_frame, FrameContentMask(LAYER_ICONS));
    }

    // Those in the middle would hide the player, and those on the rim lie beyond it.
    void DrawMarkers() {
        const size_t sheets = m_markers.GetModels().size();
        m_markers.Update();
        m_icons.Clear();
        for (const GmMapMarker& marker : m_markers.GetShown()) {
            constexpr float NEAR = 0.1015625f, FAR = 0.328125f, FULL = 158, RIM = 191;
            const float radius = MathLength(m_disc.GetOffset(marker.worldPoint));
            const float alpha = marker.id == m_hoveredMarker   ? 255
                                : radius > CompassDisc::RADIUS ? RIM
                                : radius > FAR
                                    ? FULL + (RIM - FULL) * (radius - FAR) / (CompassDisc::RADIUS - FAR)
                                : radius < NEAR ? FULL * radius / NEAR
                                                : FULL;
            m_icons.Add({marker.cell, m_disc.ToFrame(marker.worldPoint, CompassDisc::RADIUS),
                         uint32_t(alpha) << 24 | 0xFFFFFF});
        }
        m_markers.Draw(m_icons, m_disc.side / 16);
        if (m_markers.GetModels().size() != sheets)
            FrameClearContentLayers(m_frame, FrameContentMask(LAYER_MARKERS));
    }

    // There are pictures for the party's and three heroes' flags, and others for those that stand on a sight.
    void DrawFlags() {
        constexpr uint32_t PICTURES = 4;
        std::array<GmMapQuad, COMPASS_FLAGS> quads;
        size_t count = 0;
        for (uint32_t command = 0; command < COMPASS_FLAGS; ++command) {
            const std::optional<AgentPoint> flag = CompassFlagGet(command);
            if (!flag) continue;
            const float left = float(command < PICTURES ? command : 1) / PICTURES;
            const bool isOnMarker = std::ranges::any_of(m_markers.GetShown(), [&](const GmMapMarker& marker) {
                return MathLengthSq(marker.worldPoint - flag->Xy()) < SAMPLE * SAMPLE * 16;
            });
            const float top = isOnMarker ? 0.5f : 0;
            quads[count++] = {m_disc.ToFrame(flag->Xy(), CompassDisc::RADIUS),
                              0xFFFFFFFF,
                              {left, top, left + 1.0f / PICTURES, top + 0.5f}};
        }
        m_flags.Set(std::span(quads).first(count), m_disc.side / 16);
    }

    void RedrawButtons() const {
        FrameClearContentLayers(m_frame, FrameContentMask(LAYER_BUTTONS) | FrameContentMask(LAYER_BEYOND));
    }

    void AnnounceQuest() const {
        const CharQuest* quest = CharCliQuestGetActive();
        FrameDestroy(Child(QUEST_EFFECT));
        if (!quest || !quest->marker) return;
        FrameSetLayer(Create(QUEST_EFFECT, CompassQuestEffectProc(QUEST_EFFECT_SIZE)), 1);
        UiPlaySound(SOUND_COMPASS_QUEST);
    }

    // What the player points at is under him as he stands, also for whoever watches from elsewhere.
    Coord2f ToWorld(Coord2f point) const { return m_disc.ToWorld(point); }

    // Flags

    std::optional<uint32_t> FindButton(Coord2f point) const {
        return CompassButtonsAreWanted() ? CompassButtonFind(m_disc, point) : std::nullopt;
    }
    const CharMarker* FindMarker(Coord2f point) const {
        float nearest = MARKER_REACH * m_disc.side;
        const CharMarker* found = nullptr;
        for (const GmMapMarker& marker : m_markers.GetShown()) {
            const float distance = MathLength(m_disc.ToFrame(marker.worldPoint, CompassDisc::RADIUS) - point);
            if (distance >= nearest) continue;
            nearest = distance;
            found = CharCliMarkerGet(marker.id);
        }
        return found;
    }

    void Hover(std::optional<uint32_t> button) {
        // One that does nothing doesn't answer either.
        if (button && *button != COMPASS_BUTTON_CLEAR && !CompassFlagIsAvailable(*button)) return;
        if (std::exchange(m_hovered, button) == button) return;
        RedrawButtons();
        ShowTip(button ? CompassButtonDescribe(*button) : CodedView());
    }
    void ShowMarkerTip(const CharMarker* marker) {
        const uint32_t id = marker ? marker->id : 0;
        if (std::exchange(m_hoveredMarker, id) != id) ShowTip(marker ? marker->name : CodedView());
    }
    void ShowTip(CodedView text) const {
        if (text.IsEmpty()) return FrameClearTip(m_frame);
        FrameSetTip(m_frame, 0, UiTipTextProc(text));
        GmCornerPlaceTip(m_frame, GmCornerOf(m_frame));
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
        if (const CharMarker* marker = FindMarker(drag.point)) return m_hand.Place(marker->point);
        if (!m_disc.Holds(drag.point)) return m_hand.Take(COMPASS_AI_COMMAND_NONE);
        const Coord2f ground = ToWorld(drag.point);
        m_hand.Place({ground.x, ground.y});
    }
    void FollowParty() {
        CompassFlagShowAll();
        m_hand.FollowParty();
        RedrawButtons();
    }

    CompassDisc m_disc;
    TSpringDamp<Coord2f> m_center{0.5f, {}, {}, {}};
    Coord2f m_look = {0, 1};  // the camera's

    CCompassGround m_ground;
    CCompassCanvas m_canvas{m_frame};
    CGmMapDots m_dots;
    CGmMapMarkers m_markers{CHAR_MARKER_ON_COMPASS};
    TArray<CGmMapMarkers::Icon> m_icons;
    CGmMapQuads m_flags{GrTextureCreateFromFile(PICTURE_MAP_FLAGS, GR_TEXTURE_FULL_DETAIL)};
    CCompassQuest m_quest;
    const HGrModel m_rose = MakeRose(), m_arrow = GmMapCreateArrow();
    bool m_showsArrow = false;

    std::optional<uint32_t> m_hovered;
    uint32_t m_hoveredMarker = 0;
    CCompassHand m_hand{m_frame, [this] {
                            if (m_hand.IsEmpty()) m_hoveredMarker = 0;
                            RedrawButtons();
                        }};
};

}  // namespace

constinit const TFrameProc<> CompassProc = FrameProcOf<CCompass>("Compass");
