// Jumps of the gamepad's cursor: what makes one, which frame it goes to, and where it lands there.
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// How much of its own length a frame may overlap the next one, which still counts as lying ahead.
constexpr float OVERLAP_AHEAD_MAX = 0.085f;
// Lying that much more abreast makes up for one unit of distance.
constexpr float ABREAST_PER_DISTANCE = 10;
constexpr int REDIRECTS_MAX = 32;

Coord2f ToLocal(const Frame& frame, Coord2f point) { return point - IFrameRectGetCorner(frame.rects.client); }

bool Contains(const RectF& outer, const RectF& inner) { return MathRectIntersect(outer, inner) == inner; }

RectF GetVisibleRect(const Frame& frame) {
    return MathRectIntersect(frame.rects.frame, IFrameRectVisibleArea(frame));
}

bool IsTarget(const Frame& frame) {
    return IFrameGamepadTakesMouse(frame) && frame.input.gamepadFlags & FRAME_GAMEPAD_FLAG_TARGET;
}

const Frame* FindScope(const Frame* target) {
    const std::span<const FrameId> dialogs = IFrameGamepadGetDialogs();
    for (const Frame* frame = target ? target->parent : nullptr; frame; frame = frame->parent) {
        if (frame->input.gamepadFlags & FRAME_GAMEPAD_FLAG_SCOPE || std::ranges::count(dialogs, frame->id))
            return frame;
        if (frame->HasStyle(FRAME_STYLE_MODAL)) break;
    }
    return IFrameGamepadFindDialogUnderCursor();
}

bool IsInSight(const Frame& frame) {
    return MathRectContains(GetVisibleRect(frame), frame.rects.frame.Center());
}

// Finds the best frame to jump to.
class CFlickSearch {
public:
    CFlickSearch(const Frame* from, Coord2f direction)
        : m_from(from),
          m_direction(direction),
          m_cursor(Turn(IFrameGamepadCursorGetRect())),
          m_extent(from ? Turn(from->rects.frame) : m_cursor),
          m_start(from && IsTarget(*from) ? m_extent : m_cursor) {}

    // Whether it holds a candidate. Only the innermost targets are.
    bool VisitChildren(const Frame& parent) {
        bool hasCandidate = false;
        for (Frame& frame : parent.children) {
            if (frame.HasState(FRAME_STATE_HIDING_MASK)) continue;
            if (VisitChildren(frame)) {
                hasCandidate = true;
            } else if (&frame != m_from && IsTarget(frame) && IsInSight(frame)) {
                hasCandidate = true;
                Score(frame);
            }
        }
        return hasCandidate;
    }

    Frame* GetBest() const { return m_best; }

private:
    // So that the jump goes along x.
    RectF Turn(RectF rect) const {
        if (m_direction.y) rect = {rect.y0, rect.x0, rect.y1, rect.x1};
        if (m_direction.x + m_direction.y < 0) rect = {-rect.x1, rect.y0, -rect.x0, rect.y1};
        return rect;
    }

    void Score(Frame& frame) {
        const RectF rect = Turn(frame.rects.frame);
        if (Contains(rect, m_start) && !(frame.input.gamepadFlags & FRAME_GAMEPAD_FLAG_FLICK)) return;
        const bool liesInside = Contains(m_start, rect);
        const RectF &start = liesInside ? m_cursor : m_start, &extent = liesInside ? m_cursor : m_extent;
        const float bias = frame.input.extras ? frame.input.extras->gamepadBias : 0;

        const float gap = rect.x0 - start.x1 - bias;
        if (-gap > OVERLAP_AHEAD_MAX * extent.Width()) return;
        const float abreast =
            std::min(extent.Height(), bias + std::min(rect.y1 - extent.y0, extent.y1 - rect.y0));
        if (abreast <= 0) return;
        const float cost = std::max(gap, 0.0f) - abreast / ABREAST_PER_DISTANCE;
        if (m_best && cost >= m_bestCost) return;
        m_best = &frame;
        m_bestCost = cost;
    }

    const Frame* const m_from;
    const Coord2f m_direction;
    const RectF m_cursor;
    const RectF m_extent;  // beside which a candidate must lie
    const RectF m_start;   // from whose front edge the distance counts
    Frame* m_best = nullptr;
    float m_bestCost = 0;
};

struct Landing {
    Frame* frame;
    Coord2f point;  // on the screen
};

// Asks the frame, and the descendants that it names.
std::optional<Landing> Ask(Frame& first) {
    Frame* frame = &first;
    for (int redirects = 0;; ++redirects) {
        const FrameGamepadLanding answer =
            IFrameSend(*frame, FRAME_MSG_GAMEPAD_QUERY, ToLocal(*frame, IFrameGamepadCursorGetPoint()));
        if (answer.stop || frame->isDead) return {};
        if (answer.point) return Landing{frame, IFrameRectGetCorner(frame->rects.client) + *answer.point};
        Frame* next = IFrameFind(answer.redirect);
        if (next == frame || !IFrameContains(*frame, next) || redirects == REDIRECTS_MAX)
            return Landing{frame, frame->rects.frame.Center()};
        frame = next;
    }
}

// For a landing point that can't be seen. A list may scroll to it, or name another.
std::optional<Coord2f> AskAncestors(const Landing& landing) {
    FrameGamepadLanding answer = {.redirect = {}, .point = {}, .isAskedAsAncestor = true};
    for (Frame* ancestor = landing.frame->parent; ancestor; ancestor = ancestor->parent) {
        answer.redirect = {};
        answer.point.reset();
        IFrameSend(*ancestor, FRAME_MSG_GAMEPAD_QUERY, ToLocal(*ancestor, landing.point), answer);
        if (answer.stop || landing.frame->isDead) return {};
        if (!answer.accepts) continue;
        if (Frame* other = IFrameFind(answer.redirect)) {
            const std::optional<Landing> there =
                IFrameContains(*other, landing.frame) ? std::nullopt : Ask(*other);
            return there ? std::optional(there->point) : std::nullopt;
        }
        if (!answer.point) return ancestor->rects.frame.Center();
    }
    const RectF visible = GetVisibleRect(*landing.frame);
    return Coord2f{std::min(std::max(landing.point.x, visible.x0), visible.x1),
                   std::min(std::max(landing.point.y, visible.y0), visible.y1)};
}

}  // namespace

bool IFrameGamepadTakesMouse(const Frame& frame) { return frame.mouseFlags & FRAME_MOUSE_FLAGS_DEFAULT; }

bool IFrameGamepadFlick(Coord2f direction) {
    if (Frame* target = IFrameGamepadCursorGetTarget();
        target && target->input.gamepadFlags & FRAME_GAMEPAD_FLAG_FLICK) {
        const Coord2f point = ToLocal(*target, IFrameGamepadCursorGetPoint());
        if (IFrameSend(*target, FRAME_MSG_GAMEPAD_FLICK, {point, direction})) return true;
    }
    const Frame* target = IFrameGamepadCursorGetTarget();
    const Frame* scope = FindScope(target);
    if (!scope) return false;
    CFlickSearch search(target, direction);
    search.VisitChildren(*scope);
    if (search.GetBest()) IFrameGamepadCursorPlace(*search.GetBest());
    return true;
}

std::optional<Coord2f> IFrameGamepadFindLanding(Frame& frame) {
    const std::optional<Landing> landing = Ask(frame);
    if (!landing) return {};
    return MathRectContains(GetVisibleRect(*landing->frame), landing->point) ? landing->point
                                                                             : AskAncestors(*landing);
}

CFlickGesture::Result CFlickGesture::Update(Coord2f stick, float seconds, FrameId target) {
    constexpr float smoothingPerSecond = 55, restMagnitude = 0.01f;
    m_magnitude += (MathLength(stick) - m_magnitude) * std::min(1.0f, smoothingPerSecond * seconds);
    const bool wasEngaged = std::exchange(m_isEngaged, m_magnitude >= restMagnitude);
    if (!wasEngaged) {
        m_seconds = 0;
        m_push.reset();
        m_startTarget = target;
        return {};
    }
    if (m_isEngaged) {
        m_seconds += seconds;
        // The smoothed magnitude lags behind a stick that has sprung back, which has no direction.
        if (m_magnitude >= threshold && stick != Coord2f{}) m_push = stick;
        return {};
    }
    Result result = {.flick = {}, .hasEndedElsewhere = target && target != m_startTarget};
    if (m_push && m_seconds <= longestSeconds && (!m_startTarget || m_startTarget == target)) {
        const auto [x, y] = *m_push;
        result.flick =
            std::abs(y) <= std::abs(x) ? Coord2f{x < 0 ? -1.0f : 1.0f, 0} : Coord2f{0, y < 0 ? -1.0f : 1.0f};
    }
    return result;
}
