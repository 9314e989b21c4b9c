#include "Engine/Controls/Scroll/CtlView.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/CtlInput.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr uint32_t PAGE = 0;
constexpr uint32_t HEADER_MARGINS = FRAME_MARGINS_TOP | FRAME_MARGINS_ROW;
constexpr uint32_t SCROLLS_H = CTL_VIEW_STYLE_SCROLL_ON_BOTTOM | CTL_VIEW_STYLE_SCROLL_ON_TOP;
constexpr uint32_t SCROLLS_V = CTL_VIEW_STYLE_SCROLL_ON_LEFT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT;
constexpr float BAR_GAP = 4;
constexpr float TOLERANCE = 0.1f;

// Positions stay far from where their sums would overflow.
int32_t ToPosition(float length) { return static_cast<int32_t>(std::clamp(length, -1e9f, 1e9f)); }

void PassUp(FrameId frame, const FrameNotifyMsg& notify) {
    if (!notify.IsOfEngine()) FrameNotify(frame, notify.GetContent());
}

class CHolder final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetScrollOffset(m_frame, {0, 0});
        FrameIgnoreMouse(m_frame);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override { PassUp(m_frame, notify); }
};
constinit const TFrameProc<> HolderProc = FrameProcOf<CHolder>("CtlViewHolder");

class CCtlView final : public CFrameClass {
public:
    void OnFrameCreate(const CtlViewPart& page) {
        ASSERT(FrameTestStyles(m_frame, SCROLLS_H) != SCROLLS_H &&
               FrameTestStyles(m_frame, SCROLLS_V) != SCROLLS_V);
        Create(CTL_VIEW_HOLDER, HolderProc(), FRAME_STYLE_MEASURED);
        if (page.recipe) SetPage(page);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (!GetPage()) return;
        const Coord2f size = FrameMeasure(GetPage(), available);
        desired = {std::min(size.x, available.x), std::min(size.y, available.y)};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const FrameId page = GetPage(), header = GetShown(CTL_VIEW_HEADER);
        if (!page) return;
        RectF margins = {0, 0, layout.size.x, layout.size.y};
        if (Coord2f occupied = {}; header) FrameMarginsMeasure(header, HEADER_MARGINS, margins, occupied);
        const Coord2f roomWithoutBars = margins.Size();
        Coord2f size = MeasurePage(roomWithoutBars, HasStyle(SCROLLS_H), HasStyle(SCROLLS_V));

        margins = {0, 0, layout.size.x, layout.size.y};
        PlaceBars(size - roomWithoutBars, margins);
        if (header) FrameMarginsPlace(header, HEADER_MARGINS, margins);
        const Coord2f room = margins.Size();
        if (room != roomWithoutBars)
            size = MeasurePage(room, !!Child(CTL_VIEW_BAR_H), !!Child(CTL_VIEW_BAR_V));
        SetBarRange(CTL_VIEW_BAR_V, room.y, size.y);
        SetBarRange(CTL_VIEW_BAR_H, room.x, size.x);

        FrameMarginsPlace(Child(CTL_VIEW_HOLDER), FRAME_MARGINS_FILL, margins);
        Coord2f corner = {0, room.y - size.y};
        if (HasStyle(CTL_VIEW_STYLE_PAGE_RIGHT)) corner.x = std::max(room.x - size.x, 0.0f);
        if (HasStyle(CTL_VIEW_STYLE_PAGE_BOTTOM)) corner.y = std::min(corner.y, 0.0f);
        FrameSetPosSize(page, corner, size);
        ApplyScroll();

        const bool scrolls = GetShown(CTL_VIEW_BAR_V) || GetShown(CTL_VIEW_BAR_H);
        FrameSetMouseFlags(m_frame, scrolls ? FRAME_MOUSE_FLAG_WHEEL : 0, FRAME_MOUSE_FLAG_WHEEL);
        const bool hasOtherRoom = std::exchange(m_room, room) != room;
        if (std::exchange(m_pageSize, size) != size || hasOtherRoom)
            FrameNotify(m_frame, CTL_VIEW_NOTIFY_PAGE_SIZE,
                        {size, GetScrollData(CTL_VIEW_BAR_H), GetScrollData(CTL_VIEW_BAR_V)});
    }

    void OnFrameScroll(const FrameMsgWheel& wheel) override {
        const int32_t notches = m_wheel.Add(wheel.amount);
        if (notches && GetMainBar()) CtlScrollSmoothBy(GetMainBar(), notches > 0 ? -m_step : m_step);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode == CTL_VIEW_HOLDER) return PassUp(m_frame, notify);
        if (notify.childCode != CTL_VIEW_BAR_H && notify.childCode != CTL_VIEW_BAR_V) return;
        const FrameId bar = notify.frame;
        // A step of the old page stays in sight.
        const auto getPageStep = [&] {
            return std::max(static_cast<int32_t>(CtlScrollGetPage(bar)) - m_step, 1);
        };
        notify.On(CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { CtlScrollSmoothBy(bar, m_step); });
        notify.On(CTL_SCROLL_NOTIFY_LINE_BACK, [&] { CtlScrollSmoothBy(bar, -m_step); });
        notify.On(CTL_SCROLL_NOTIFY_PAGE_FORWARD, [&] { CtlScrollSmoothBy(bar, getPageStep()); });
        notify.On(CTL_SCROLL_NOTIFY_PAGE_BACK, [&] { CtlScrollSmoothBy(bar, -getPageStep()); });
        notify.On(CTL_SCROLL_NOTIFY_POSITION,
                  [&](int32_t position) { ScrollTo(notify.childCode, position); });
    }

    // A cursor that would land on something out of sight goes to the bar instead, unless it came from within.
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        if (landing.isAskedAsAncestor && GetMainBar()) {
            landing.redirect = GetMainBar();
            landing.accepts = true;
        } else if (GetPage()) {
            landing.redirect = GetPage();
        }
    }

    void OnMessage(FrameMsg& msg) override {
        if (!msg.IsOfEngine() && !OnViewMessage(msg) && GetPage()) FrameSendMsg(GetPage(), msg);
    }

private:
    // Whether the message was the view's own.
    bool OnViewMessage(FrameMsg& msg) {
        bool isOwn = false;
        const auto on = [&](const auto& message, auto function) { isOwn |= msg.On(message, function); };
        on(CTL_VIEW_MSG_SHOW_HEADER, [&](bool show) {
            FrameShow(Child(CTL_VIEW_HEADER), show);
            FrameInvalidateLayout(m_frame);
        });
        on(CTL_VIEW_MSG_SET_HEADER, [&](const CtlViewPart& header) {
            if (const FrameId old = Child(CTL_VIEW_HEADER)) FrameDestroy(old);
            Create(CTL_VIEW_HEADER, header.recipe, header.styles | FRAME_STYLE_MEASURED);
        });
        on(CTL_VIEW_MSG_SET_OPTION, [&](bool showsBars) {
            m_showsBars = showsBars;
            FrameInvalidateLayout(m_frame);
        });
        on(CTL_VIEW_MSG_SET_PAGE, [&](const CtlViewPart& page) { SetPage(page); });
        on(CTL_VIEW_MSG_SET_SCROLL_STEP, [&](int32_t step) { m_step = step; });
        on(CTL_VIEW_MSG_SET_SCROLL_POS_H, [&](int32_t position) { ScrollTo(CTL_VIEW_BAR_H, position); });
        on(CTL_VIEW_MSG_SET_SCROLL_POS_V, [&](int32_t position) { ScrollTo(CTL_VIEW_BAR_V, position); });
        on(CTL_VIEW_MSG_SCROLL_TO_RECT, [&](const RectF& rect) { ScrollToRect(rect); });
        on(CTL_VIEW_MSG_GET_SCROLL_DATA_H,
           [&](CtlViewScrollData& reply) { reply = GetScrollData(CTL_VIEW_BAR_H); });
        on(CTL_VIEW_MSG_GET_SCROLL_DATA_V,
           [&](CtlViewScrollData& reply) { reply = GetScrollData(CTL_VIEW_BAR_V); });
        on(CTL_VIEW_MSG_GET_PAGE, [&](FrameId& reply) { reply = GetPage(); });
        on(CTL_VIEW_MSG_GET_HEADER, [&](FrameId& reply) { reply = Child(CTL_VIEW_HEADER); });
        return isOwn;
    }

    FrameId GetPage() const {
        const FrameId holder = Child(CTL_VIEW_HOLDER);
        return holder ? FrameGetChild(holder, PAGE) : holder;
    }
    FrameId GetShown(uint32_t code) const {
        return Child(code) && FrameIsShown(Child(code)) ? Child(code) : FrameId();
    }
    FrameId GetMainBar() const {
        return Child(CTL_VIEW_BAR_V) ? Child(CTL_VIEW_BAR_V) : Child(CTL_VIEW_BAR_H);
    }

    void SetPage(const CtlViewPart& page) const {
        FrameDestroyChildren(Child(CTL_VIEW_HOLDER));
        FrameCreate(Child(CTL_VIEW_HOLDER), page.styles | FRAME_STYLE_MEASURED, PAGE, page.recipe);
    }

    Coord2f MeasurePage(Coord2f room, bool isFreeX, bool isFreeY) const {
        return GetPage() ? FrameMeasure(GetPage(), {isFreeX ? 0 : room.x, isFreeY ? 0 : room.y}) : Coord2f{};
    }

    void PlaceBars(Coord2f excess, RectF& margins) const {
        const bool isAlways = HasStyle(CTL_VIEW_STYLE_SCROLL_ALWAYS);
        PlaceBar(CTL_VIEW_BAR_V, HasStyle(SCROLLS_V) && (isAlways || excess.y > TOLERANCE),
                 HasStyle(CTL_VIEW_STYLE_SCROLL_ON_LEFT) ? FRAME_MARGINS_LEFT : FRAME_MARGINS_RIGHT, margins);
        PlaceBar(CTL_VIEW_BAR_H, HasStyle(SCROLLS_H) && (isAlways || excess.x > TOLERANCE),
                 HasStyle(CTL_VIEW_STYLE_SCROLL_ON_BOTTOM) ? FRAME_MARGINS_BOTTOM : FRAME_MARGINS_TOP,
                 margins);
    }

    void PlaceBar(uint32_t code, bool isNeeded, uint32_t edge, RectF& margins) const {
        FrameId bar = Child(code);
        if (!isNeeded) {
            if (bar) FrameDestroy(bar);
            return;
        }
        const bool isHorizontal = code == CTL_VIEW_BAR_H;
        if (!bar) {
            bar = Create(code, CtlScrollProc(),
                         FRAME_STYLE_PARENT_LAYOUT | (isHorizontal ? CTL_SCROLL_STYLE_HORIZONTAL : 0));
            if (const FrameRecipe skin = CtlViewGetScrollClass(m_frame)) FrameAddClass(bar, skin);
        }
        FrameShow(bar, m_showsBars);
        FrameMarginsPlace(
            bar, edge | (isHorizontal ? FRAME_MARGINS_ROW : FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X),
            margins);
        FrameMarginsShrink(BAR_GAP, edge, margins);
    }

    void SetBarRange(uint32_t code, float room, float pageLength) const {
        const FrameId bar = Child(code);
        if (!bar) return;
        const int32_t position = CtlScrollGetPos(bar);
        CtlScrollSetPage(bar, MathRoundToUnsigned(room));
        CtlScrollSetRange(bar, {0, std::max(ToPosition(std::ceil(pageLength)), 0)});
        // The new page with the old range may have pushed it back.
        CtlScrollSetPos(bar, position);
    }

    CtlViewScrollData GetScrollData(uint32_t code) const {
        const FrameId bar = Child(code);
        if (!bar) return {};
        return {CtlScrollGetPage(bar), CtlScrollGetRange(bar), CtlScrollGetPos(bar)};
    }

    void ScrollTo(uint32_t code, int32_t position) const {
        if (!Child(code)) return;
        CtlScrollSetPos(Child(code), position);
        ApplyScroll();
    }

    void ApplyScroll() const { FrameSetScrollOffset(Child(CTL_VIEW_HOLDER), GetOffset()); }
    Coord2f GetOffset() const {
        return {-static_cast<float>(GetScrollData(CTL_VIEW_BAR_H).position),
                static_cast<float>(GetScrollData(CTL_VIEW_BAR_V).position)};
    }

    void ScrollToRect(const RectF& rect) const {
        ASSERT(MathRectIsValid(rect));
        if (const FrameId bar = Child(CTL_VIEW_BAR_H))
            CtlScrollBringIntoView(bar, {ToPosition(std::floor(rect.x0)), ToPosition(std::ceil(rect.x1))});
        if (const FrameId bar = Child(CTL_VIEW_BAR_V)) {
            const int32_t height = CtlScrollGetRange(bar).max;
            CtlScrollBringIntoView(
                bar, {height - ToPosition(std::ceil(rect.y1)), height - ToPosition(std::floor(rect.y0))});
        }
    }

    int32_t m_step = 32;
    bool m_showsBars = true;
    Coord2f m_pageSize = {}, m_room = {};
    CtlWheelAccum m_wheel;
};

}  // namespace

constinit const TFrameProc<CtlViewPart> CtlViewProc = FrameProcOf<CCtlView>("CtlView");
