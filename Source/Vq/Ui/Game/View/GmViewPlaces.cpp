#include "Vq/Ui/Game/View/GmViewPlaces.h"

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Ui/Game/Camera/GmCamProject.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMissionStatusRect.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"

namespace {

constexpr float WINDOW_GAP = 4;
constexpr uint32_t SETTLING_MS = 2000;     // for so long texts and members may still arrive
constexpr uint32_t NEXT_PAGE_MS = 15'000;  // for the next page to open at the last one's place

// How bad it is to cover each kind of thing, by area. Moving a window across the whole screen is better than
// covering any of them. If it must cover something, then another window, but not its title.
constexpr float WINDOW_WEIGHT = 1, TITLE_WEIGHT = 6, FIGURE_WEIGHT = 0.3f, SPEAKER_WEIGHT = 4;
// The player drags things between these windows, so both must be visible.
constexpr float EXCHANGE_WEIGHT = 12;
constexpr const GmDialogBase* EXCHANGES[] = {&DLG_INVENTORY, &DLG_INV_AGGREGATE, &DLG_INV_ACCOUNT, &DLG_TRADE,
                                             &DLG_MERCHANT};
constexpr float TITLE_HEIGHT = 26, TRADE_GROWTH = 150;
constexpr float TALK_HEIGHT = 380;  // the height of most pages, though the first one may be short

constexpr struct {
    uint32_t code;
    float weight;
} HUD_PARTS[] = {
    {CONTROL_SKILL_BAR, 12},       {CONTROL_ACTION_CLUSTER, 12},
    {CONTROL_HEALTH, 12},          {CONTROL_ENERGY, 12},
    {CONTROL_START_MENU, 12},      {CONTROL_MISSION_STATUS, 4},
    {CONTROL_PARTY_MAIN, 4},       {CONTROL_COMPASS, 4},
    {CONTROL_TARGET, 4},           {CONTROL_DISTRICT, 2},
    {CONTROL_WEAPON_BAR, 2},       {CONTROL_TASK_TRACKER, 2},
    {CONTROL_LEVEL_PROGRESS, 2},   {CONTROL_CHAT, 1},
    {CONTROL_SCORE_SUMMARY, 12},   {CONTROL_TRADE_BUTTON, 2},
    {CONTROL_OBSERVED_PARTIES, 4},
};

bool IsTalk(uint32_t code) { return code == GmChildCode(DLG_NPC_INTERACT); }
bool IsExchange(uint32_t code) {
    return std::ranges::any_of(EXCHANGES,
                               [&](const GmDialogBase* dialog) { return code == GmChildCode(*dialog); });
}
bool IsRecent(uint32_t ms, uint32_t withinMs = SETTLING_MS) { return TimeGetMs() - ms < withinMs; }

RectF GetRectInView(FrameId frame) {
    const auto [position, size, parentSize, flags] = FrameGetPosSize(frame);
    return RectF::At(position, size);
}

// The visible part of the observed parties. Their frame is larger, and empty until the parties have arrived.
RectF GetObservedRect(FrameId parties) {
    const FrameId shown = FrameGetChild(parties, 0);
    return shown ? FrameGetScreenRect(shown) : RectF();
}

// How bad it would be for the window to cover these obstacles.
float GetCost(const RectF& window, std::span<const GmObstacle> obstacles) {
    constexpr float leastArea = 3000;  // at least this for each obstacle: even a strip may hide what matters
    float cost = 0;
    for (const auto& [rect, weight] : obstacles) {
        const RectF shared = MathRectIntersect(window, rect);
        if (!MathRectIsEmpty(shared)) cost += weight * (leastArea + shared.Width() * shared.Height());
    }
    return cost;
}

// The best corner on the screen: among places that cover nothing, the nearest to the wish.
Coord2f FindCorner(Coord2f wish, Coord2f size, Coord2f room, std::span<const GmObstacle> obstacles) {
    const Coord2f most = {std::max(room.x - size.x, 0.0f), std::max(room.y - size.y, 0.0f)};
    // The window touches the screen's edges only if it fills the screen.
    const auto keepOff = [](float at, float range) {
        const float gap = std::min(WINDOW_GAP, range / 2);
        return std::clamp(at, gap, range - gap);
    };
    TArray<float> xs = {wish.x, 0, most.x}, ys = {wish.y, 0, most.y};
    for (const auto& [rect, weight] : obstacles) {
        xs.Append(std::array{rect.x0 - WINDOW_GAP - size.x, rect.x1 + WINDOW_GAP});
        ys.Append(std::array{rect.y0 - WINDOW_GAP - size.y, rect.y1 + WINDOW_GAP});
    }
    Coord2f best = {keepOff(wish.x, most.x), keepOff(wish.y, most.y)};
    float leastCost = std::numeric_limits<float>::max();
    for (const float x : xs)
        for (const float y : ys) {
            const Coord2f corner = {keepOff(x, most.x), keepOff(y, most.y)};
            const float distance = std::sqrt(MathLengthSq(corner - wish));
            if (distance >= leastCost) continue;
            const float cost = distance + GetCost(RectF::At(corner, size), obstacles);
            if (cost >= leastCost) continue;
            leastCost = cost;
            best = corner;
        }
    return best;
}

}  // namespace

struct CGmViewPlaces::LastPlaces {
    // An observer's HUD leaves other places free, so his are kept apart.
    bool isObserver = false;
    Coord2f viewSize = {};
    TArray<std::pair<uint32_t, Coord2f>> corners;
};

// During a layout the frame still has its previous rectangle.
RectF CGmViewPlaces::Window::GetRect() const { return isPlacedByPlayer ? GetRectInView(frame) : rect; }

void CGmViewPlaces::Add(uint32_t code, bool isGuest) {
    const FrameId frame = m_view.children.Get(code);
    if (!frame) return;
    if (Window* known = FindBy(m_windows, &Window::frame, frame)) {
        known->isWaiting = true;
    } else {
        const LastPlaces& last = FrameGetShared<LastPlaces>();
        const auto* place = FindBy(last.corners, &std::pair<uint32_t, Coord2f>::first, code);
        const bool isNextPage =
            IsTalk(code) && m_talk.speaker == m_view.npcDialogAgent && IsRecent(m_talk.seenMs, NEXT_PAGE_MS);
        m_windows.Add({code, frame, isGuest, TimeGetMs(),
                       isNextPage ? std::optional(m_talk.corner)
                       : place    ? std::optional(place->second)
                                  : std::nullopt,
                       isNextPage});
    }
    FrameInvalidateLayout(m_view.frame);
}

void CGmViewPlaces::Update() {
    FrameGetShared<LastPlaces>().corners.Clear();
    m_windows.RemoveIf([](const Window& window) { return !FrameIsValid(window.frame); });

    // The party's window opens after the windows that come back with the view.
    const FrameId party = m_view.children.Get(CONTROL_PARTY_MAIN);
    if (std::exchange(m_party, party) != party) m_partyOpenedMs = TimeGetMs();
    const RectF partyRect = party && IsRecent(m_partyOpenedMs) ? GetRectInView(party) : m_partyRect;
    const bool hasPartyMoved = std::exchange(m_partyRect, partyRect) != partyRect;

    bool isAnyWaiting = false;
    for (Window& window : m_windows) {
        if (IsTalk(window.code) && !window.isWaiting) {
            const RectF rect = window.GetRect();
            m_talk = {m_view.npcDialogAgent, {rect.x0, m_viewSize.y - rect.y1}, TimeGetMs()};
        }
        const FramePlacement placement = FrameGetPlacement(window.frame);
        const bool isByForm = placement.flags & FRAME_PLACE_FORM;
        window.isPlacedByPlayer = !isByForm && !window.isWaiting && placement != window.placement;
        if (window.isPlacedByPlayer) continue;
        // A window that grows upwards keeps its buttons in place for the player, so it isn't moved.
        const Coord2f size = GetRectInView(window.frame).Size();
        const bool isResized = IsRecent(window.openedMs) &&
                               (size.x != window.rect.Width() ||
                                (size.y != window.rect.Height() && !(placement.flags & FRAME_PLACE_BOTTOM)));
        window.isWaiting |=
            isByForm || isResized || (hasPartyMoved && MathRectOverlap(window.rect, partyRect));
        isAnyWaiting |= window.isWaiting;
    }
    m_roundsLeft = 4;
    if (isAnyWaiting) FrameInvalidateLayout(m_view.frame);
}

void CGmViewPlaces::Arrange(Coord2f viewSize) {
    if (std::exchange(m_viewSize, viewSize) != viewSize) {
        for (Window& window : m_windows) {
            window.isWaiting |= !window.isPlacedByPlayer;
            window.isNextPage = false;
            window.openedMs = TimeGetMs();
        }
        // The children are laid out first.
        return FrameInvalidateLayout(m_view.frame);
    }
    bool isAnyUnmeasured = false;
    for (Window& window : m_windows) {
        if (!window.isWaiting || !FrameIsValid(window.frame)) continue;
        if (MathRectIsEmpty(GetRectInView(window.frame))) {
            isAnyUnmeasured = true;
            continue;
        }
        const bool isNew = MathRectIsEmpty(window.rect);
        Place(window);
        if (window.isGuest) continue;
        if (isNew && IsExchange(window.code)) MoveOff(window);
        const RectF speaker = GetSpeakerRect();
        for (Window& guest : m_windows)
            guest.isWaiting |=
                guest.isGuest && !guest.isPlacedByPlayer &&
                (MathRectOverlap(guest.rect, window.rect) || MathRectOverlap(guest.rect, speaker));
    }
    // Lays out again at once, so that no window is drawn at a wrong place.
    if (isAnyUnmeasured && m_roundsLeft && m_roundsLeft--) FrameInvalidateLayout(m_view.frame);
}

// Moves windows that things are dragged to or from away from the new one.
void CGmViewPlaces::MoveOff(const Window& newcomer) {
    for (Window& window : m_windows)
        if (&window != &newcomer && IsExchange(window.code) && !window.isWaiting &&
            !window.isPlacedByPlayer && MathRectOverlap(window.rect, newcomer.GetRect()))
            Place(window);
}

void CGmViewPlaces::Place(Window& window) const {
    const FramePlacement before = FrameGetPlacement(window.frame);
    window.isPlacedByPlayer = !(before.flags & FRAME_PLACE_FORM) && before != window.placement;
    window.isWaiting = false;
    if (window.isPlacedByPlayer) return;

    const Coord2f size = GetRectInView(window.frame).Size();
    // A window that grows upwards by its form does so here too.
    const auto getFormY = [&](float height) {
        return FrameGetFormPosition(window.frame, {size.x, height}).value_or(Coord2f{}).y;
    };
    const bool growsUp = std::abs(getFormY(size.y) - getFormY(size.y + 4)) < 1;
    // Leaves room for what comes later: the partner's half of a trade, and longer pages.
    const float growth = IsTalk(window.code) ? std::max(TALK_HEIGHT - size.y, 0.0f)
                         : growsUp && window.code == GmChildCode(DLG_TRADE) ? TRADE_GROWTH
                                                                            : 0;
    const Coord2f room = {size.x, std::min(size.y + growth, m_viewSize.y)};
    const Coord2f below = {0, growsUp ? 0 : room.y - size.y};  // the window, in its room
    Coord2f corner = GetWish(window, size);
    if (!window.isNextPage)
        corner = FindCorner(corner - below, room, m_viewSize, ListObstacles(window)) + below;
    window.rect = RectF::At(corner, size);
    // The placement has no size, so the window keeps that of its form or content.
    const float y = growsUp ? corner.y : m_viewSize.y - window.rect.y1;
    window.placement = {FRAME_PLACE_LEFT | (growsUp ? FRAME_PLACE_BOTTOM : FRAME_PLACE_TOP) |
                            (before.flags & FRAME_PLACE_TOGGLED),
                        corner.x, y, corner.x, y};
    FrameSetPlacement(window.frame, window.placement);
}

Coord2f CGmViewPlaces::GetWish(const Window& window, Coord2f size) const {
    const LastPlaces& last = FrameGetShared<LastPlaces>();
    const bool isSameView = last.viewSize == m_viewSize && last.isObserver == m_view.isObserver;
    if (window.lastCorner && (window.isNextPage || isSameView))
        return {window.lastCorner->x, m_viewSize.y - window.lastCorner->y - size.y};
    return FrameGetFormPosition(window.frame, size).value_or(FrameGetPosSize(window.frame).position);
}

// The agent whom the player talks to or buys from, from his feet to the sign over his head, together with the
// view's middle, where the camera brings him. Empty while he isn't visible.
RectF CGmViewPlaces::GetSpeakerRect() const {
    const AgentId speaker = m_view.npcDialogAgent;
    if (!AvValidate(speaker) ||
        !(m_view.children.Has(DLG_NPC_INTERACT) || m_view.children.Has(DLG_MERCHANT) ||
          m_view.children.Has(DLG_MERCHANT_TALK)))
        return {};
    constexpr float SIGN_HEIGHT = 30, WIDTH_BY_HEIGHT = 0.5f, MIDDLE = 0.05f;
    m_view.scene.SetFrustum();
    const Coord3f feet = AvGetPosition(speaker),
                  top = feet - Coord3f{0, 0, AvGetHeight(speaker) + SIGN_HEIGHT};
    const auto [low, isLowAhead] = GmCamProject(feet);
    const auto [high, isHighAhead] = GmCamProject(top);
    if (!isLowAhead || !isHighAhead) return {};
    const auto [width, height] = m_viewSize;
    const float y0 = (low.y + 1) / 2 * height, y1 = (high.y + 1) / 2 * height, x = (high.x + 1) / 2 * width,
                reach = (y1 - y0) * WIDTH_BY_HEIGHT / 2;
    const RectF rect = {std::min(x - reach, (0.5f - MIDDLE) * width), y0,
                        std::max(x + reach, (0.5f + MIDDLE) * width), y1};
    return MathRectIntersect(rect, RectF::At({}, m_viewSize));
}

TArray<GmObstacle> CGmViewPlaces::ListObstacles(const Window& window) const {
    const CGmViewFrames& children = m_view.children;
    TArray<GmObstacle> obstacles;
    for (const auto& [code, weight] : HUD_PARTS) {
        const FrameId part = children.Get(code);
        // The trade's button appears with a target, for whom the window may have been opened, and again after
        // a trade.
        const bool comesLater = code == CONTROL_TRADE_BUTTON;
        if (!part || children.IsHiddenBy(code, SHOW_CUSTOMIZE) ||
            (children.IsHiddenBy(code, SHOW_OWN_CONDITION) && !comesLater))
            continue;
        obstacles.Add({code == CONTROL_MISSION_STATUS     ? GmMissionStatusGetRect(m_view.frame)
                       : code == CONTROL_OBSERVED_PARTIES ? GetObservedRect(part)
                                                          : GetRectInView(part),
                       weight});
    }
    for (const Window& other : m_windows) {
        if (other.frame == window.frame || other.isGuest || other.isWaiting || !FrameIsValid(other.frame))
            continue;
        const RectF rect = other.GetRect();
        obstacles.Add(
            {rect, IsExchange(window.code) && IsExchange(other.code) ? EXCHANGE_WEIGHT : WINDOW_WEIGHT});
        obstacles.Add({{rect.x0, rect.y1 - TITLE_HEIGHT, rect.x1, rect.y1}, TITLE_WEIGHT});
    }
    // The heroes' commanders have places of their own.
    for (const GmDialogRow& row : m_view.panels.dialogs)
        if (const FrameId commander = children.Get(*row.dialog);
            commander && row.dialog->options & DLG_OPTION_OWN_PLACE)
            obstacles.Add({GetRectInView(commander), WINDOW_WEIGHT});
    // The player's own figure, which the camera keeps in the middle.
    const auto [width, height] = m_viewSize;
    obstacles.Add({{0.47f * width, 0.25f * height, 0.53f * width, 0.5f * height}, FIGURE_WEIGHT});
    obstacles.Add({GetSpeakerRect(), SPEAKER_WEIGHT});
    obstacles.RemoveIf([](const GmObstacle& obstacle) { return MathRectIsEmpty(obstacle.rect); });
    return obstacles;
}

void CGmViewPlaces::End() {
    LastPlaces& last = FrameGetShared<LastPlaces>();
    last.isObserver = m_view.isObserver;
    last.viewSize = m_viewSize;
    last.corners.Clear();
    for (const Window& window : m_windows)
        if (!window.isGuest && !window.isPlacedByPlayer)
            last.corners.Add({window.code, {window.rect.x0, m_viewSize.y - window.rect.y1}});
    m_windows.Clear();
    m_viewSize = {};
}
