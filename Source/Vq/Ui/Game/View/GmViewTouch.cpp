// The touch layout, in which the view places the HUD itself.
#include "Vq/Ui/Game/View/GmViewTouch.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Game/Panels/GmActionMsg.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"

namespace {

constexpr float GAP = 4, CORNER = 72, CELL = 64;
constexpr float COMPASS_TOP = 36;
constexpr Coord2f COMPASS_SIZE = {160, 176};
constexpr uint32_t ON_BOTTOM = FRAME_MARGINS_BOTTOM | FRAME_MARGINS_ROW;
constexpr uint32_t ON_TOP = FRAME_MARGINS_TOP | FRAME_MARGINS_ROW;

class CPad final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlBtnCornerProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        model = FrameAddArt(m_frame, UiRectGrow(draw.rect, -GAP), PICTURE_TOUCH_BAG, draw.layer);
        Stop();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_BTN_MSG_GET_CORNER, [](UiCtlBtnCorner& corner) {
            corner = {UI_CTL_CORNER_TOP_RIGHT, 0.65f};
        });
    }
};

class CTouchLayout {
public:
    CTouchLayout(const GmView& view, Coord2f size) : m_view(view), m_size(size) {}

    void PlaceAll() const {
        const auto [width, height] = m_size;
        Put(CONTROL_JOYSTICK, {0, 0}, {0.3f * width, height});
        Put(CONTROL_CAMERA_SWIPE_ZONE, {0.3f * width, 0.2f * height}, {0.7f * width, 0.8f * height});
        Put(CONTROL_PROXIMITY, {width / 2 + 38.4f, height / 2 - 96}, {192, 128});

        // Beside the player's figure, and not over his buttons.
        Put(CONTROL_DAMAGE_MONITOR, {width / 2 + 60, 0.3f * height}, {110, 140});

        const RectF middle = {(width - 320) / 2, GAP, (width + 320) / 2, height - GAP};
        PlaceStatus(middle);
        PlaceActions({middle.x1 + GAP, GAP, width - GAP, height - GAP});
        PlaceChat({GAP, GAP, middle.x0 - GAP, height - GAP});

        Put(CONTROL_TOUCH_BUTTON, {0, height - CORNER}, {CORNER, CORNER});
        Put(CONTROL_TOUCH_PAD, {width - CORNER, height - CORNER}, {CORNER, CORNER});
        RectF effects = {GAP + height / 4, height - 75.2f, width - GAP - CORNER, height - 24};
        Place(CONTROL_EFFECTS, FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X, effects);
    }

private:
    void PlaceStatus(RectF room) const {
        constexpr float half = 155, bar = 20, row = 25;
        const float left = room.x0 + 5;
        Put(CONTROL_LEVEL_PROGRESS, {left, room.y0}, {2 * half, bar});
        Put(CONTROL_HEALTH, {left, room.y0 + row}, {half, bar});
        Put(CONTROL_ENERGY, {left + half, room.y0 + row}, {half, bar});
        room.y0 += 2 * row;
        Place(CONTROL_TARGET, ON_BOTTOM, room, {.height = FrameExactly(32)});
        room.y0 += 5;
        Place(CONTROL_SKILL_MONITOR, ON_BOTTOM, room, {.height = FrameExactly(40)});
    }

    void PlaceActions(RectF room) const {
        constexpr Coord2f cluster = {ACTION_CLUSTER_GRID.x * CELL, ACTION_CLUSTER_GRID.y * CELL};
        Place(CONTROL_ACTION_CLUSTER, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X,
              room, {FrameExactly(cluster.x), FrameExactly(cluster.y)});
        FrameMarginsShrink(GAP, FRAME_MARGINS_RIGHT, room);
        constexpr float icon = GM_EFFECT_ICON_SIZE, upkeep = 2 * icon + GAP;
        PlaceParty(room, 2 * GAP + cluster.y);

        Put(CONTROL_SKILL_UPKEEP, {m_size.x - GAP - 4.1f * icon, 2 * GAP + cluster.y}, {4.1f * icon, upkeep});
        RectF above = {0, 2 * GAP + cluster.y + upkeep, m_size.x - GAP, m_size.y};
        Place(CONTROL_INPUT_GUIDE, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT, above);
    }

    // The party stands beside the buttons or, if that is too narrow, above them. There it begins below the
    // bag, so that only a large party reaches the row of upkeep.
    void PlaceParty(RectF beside, float bottom) const {
        constexpr float leastWidth = 200, width = 300;
        const float right = m_size.x - GAP;
        // An observer has the party between the scores and his map.
        if (m_view.isObserver) {
            constexpr float SCORES_BOTTOM = 136;
            RectF below = {right - width, GAP, right, m_size.y - SCORES_BOTTOM};
            return Place(CONTROL_PARTY_MAIN, FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X, below);
        }
        if (beside.Width() >= leastWidth)
            return Place(CONTROL_PARTY_MAIN, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_FILL_X, beside);
        RectF above = {right - width, bottom, right, std::max(m_size.y - CORNER - GAP, bottom)};
        Place(CONTROL_PARTY_MAIN, FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X, above,
              {.height = FrameAtMost(above.Height())});
    }

    void PlaceChat(RectF room) const {
        Place(CONTROL_START_MENU, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y, room);
        Place(CONTROL_CHAT, ON_BOTTOM, room, {.height = FrameExactly(256)});
        FrameMarginsShrink(GAP, FRAME_MARGINS_BOTTOM, room);
        FrameMarginsShrink(20, FRAME_MARGINS_LEFT, room);
        FrameMarginsShrink(COMPASS_TOP, FRAME_MARGINS_TOP, room);
        Place(CONTROL_COMPASS, FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y, room,
              {FrameExactly(COMPASS_SIZE.x), FrameExactly(COMPASS_SIZE.y)});
        FrameMarginsShrink(GAP, FRAME_MARGINS_TOP, room);
        Place(CONTROL_MISSION_PROGRESS, ON_TOP, room, {.height = FrameAtMost(48)});
        FrameMarginsShrink(GAP, FRAME_MARGINS_TOP, room);
        Place(CONTROL_TASK_TRACKER, ON_TOP, room, {.height = FrameAtMost(356)});
    }

    void Put(uint32_t code, Coord2f position, Coord2f size) const {
        if (const FrameId child = m_view.children.Get(code)) FrameSetPosSize(child, position, size);
    }
    void Place(uint32_t code, uint32_t flags, RectF& room, const FrameMarginsParams& params = {}) const {
        if (const FrameId child = m_view.children.Get(code); child && MathRectIsValid(room))
            FrameMarginsPlace(child, flags, room, params);
    }

    const GmView& m_view;
    const Coord2f m_size;
};

}  // namespace

constinit const TFrameProc<> GmViewPadProc = FrameProcOf<CPad>("GmViewPad");

void GmViewLayoutTouch(GmView& view, Coord2f size) { CTouchLayout(view, size).PlaceAll(); }
