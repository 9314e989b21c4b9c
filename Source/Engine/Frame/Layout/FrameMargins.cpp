#include "Engine/Frame/Layout/FrameMargins.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/IFrame.h"

namespace {

struct MarginAxis {
    uint32_t lowEdge, highEdge, fill, consume;
    float RectF::*low;
    float RectF::*high;
};
constexpr MarginAxis X = {FRAME_MARGINS_LEFT,      FRAME_MARGINS_RIGHT, FRAME_MARGINS_FILL_X,
                          FRAME_MARGINS_CONSUME_X, &RectF::x0,          &RectF::x1};
constexpr MarginAxis Y = {FRAME_MARGINS_BOTTOM,    FRAME_MARGINS_TOP, FRAME_MARGINS_FILL_Y,
                          FRAME_MARGINS_CONSUME_Y, &RectF::y0,        &RectF::y1};

float ApplyRule(FrameLength rule, float measured) {
    switch (rule.rule) {
        case FrameLength::MEASURED: return measured;
        case FrameLength::EXACTLY: return rule.length;
        case FrameLength::AT_MOST: return std::min(rule.length, measured);
        case FrameLength::AT_LEAST: return std::max(rule.length, measured);
    }
    ASSERT_NO_CASE(rule.rule);
}

// The length that the frame is measured in, so that a text of limited width says how high it is then.
float GetRoom(FrameLength rule, float free) {
    switch (rule.rule) {
        case FrameLength::EXACTLY: return rule.length;
        case FrameLength::AT_MOST: return std::min(rule.length, free);
        default: return free;
    }
}

// What the frame wants within the caller's limits. It isn't asked where that wouldn't count.
Coord2f GetWantedSize(FrameId frame, uint32_t flags, const RectF& margins, const FrameMarginsParams& params) {
    const bool isExactX = params.width.rule == FrameLength::EXACTLY;
    const bool isExactY = params.height.rule == FrameLength::EXACTLY;
    Coord2f measured = {};
    if (!(isExactX || flags & X.fill) || !(isExactY || flags & Y.fill))
        measured = FrameMeasure(
            frame, {GetRoom(params.width, margins.Width()), GetRoom(params.height, margins.Height())});
    return {ApplyRule(params.width, measured.x), ApplyRule(params.height, measured.y)};
}

void Fit(const MarginAxis& axis, uint32_t flags, float length, RectF& margins, RectF& placed) {
    float &low = margins.*axis.low, &high = margins.*axis.high;
    if (flags & axis.fill) length = high - low;
    if (flags & (axis.fill | axis.lowEdge))
        placed.*axis.low = low;
    else
        placed.*axis.low = flags & axis.highEdge ? high - length : low + (high - low - length) / 2;
    placed.*axis.high = placed.*axis.low + length;

    if (!(flags & axis.consume)) return;
    if (flags & axis.fill)
        low = high = (low + high) / 2;
    else
        FrameMarginsShrink(length, flags & (axis.lowEdge | axis.highEdge), margins);
}

RectF Fit(uint32_t flags, Coord2f size, RectF& margins) {
    ASSERT(MathRectIsValid(margins));
    ASSERT(flags & (X.lowEdge | X.highEdge | X.fill | FRAME_MARGINS_CENTER) &&
           "No horizontal placement flags were specified.");
    ASSERT(flags & (Y.lowEdge | Y.highEdge | Y.fill | FRAME_MARGINS_CENTER) &&
           "No vertical placement flags were specified.");
    RectF placed;
    Fit(X, flags, size.x, margins, placed);
    Fit(Y, flags, size.y, margins, placed);
    return placed;
}

}  // namespace

RectF FrameMarginsPlace(FrameId frame, uint32_t flags, RectF& margins, const FrameMarginsParams& params) {
    const RectF placed = Fit(flags, GetWantedSize(frame, flags, margins, params), margins);
    FrameSetPosSize(frame, IFrameRectGetCorner(placed), placed.Size());
    return placed;
}

RectF FrameMarginsMeasure(FrameId frame, uint32_t flags, RectF& margins, Coord2f& occupied,
                          const FrameMarginsParams& params) {
    const RectF placed = Fit(flags, GetWantedSize(frame, flags, margins, params), margins);
    occupied.x = flags & X.consume ? occupied.x + placed.Width() : std::max(occupied.x, placed.Width());
    occupied.y = flags & Y.consume ? occupied.y + placed.Height() : std::max(occupied.y, placed.Height());
    return placed;
}

void FrameMarginsShrink(float amount, uint32_t edges, RectF& margins) {
    ASSERT(edges & FRAME_MARGINS_EDGES);
    if (edges & FRAME_MARGINS_BOTTOM) margins.y0 = std::min(margins.y0 + amount, margins.y1);
    if (edges & FRAME_MARGINS_LEFT) margins.x0 = std::min(margins.x0 + amount, margins.x1);
    if (edges & FRAME_MARGINS_RIGHT) margins.x1 = std::max(margins.x1 - amount, margins.x0);
    if (edges & FRAME_MARGINS_TOP) margins.y1 = std::max(margins.y1 - amount, margins.y0);
}

void FrameMarginsConsume(float amount, uint32_t edges, RectF& margins, Coord2f& occupied) {
    const Coord2f before = margins.Size();
    FrameMarginsShrink(amount, edges, margins);
    occupied += before - margins.Size();
}

RectF CFrameMargins::Place(FrameId frame, uint32_t flags, const FrameMarginsParams& params) {
    if (!frame) return {};
    if (!m_isMeasuring) return FrameMarginsPlace(frame, flags, m_rect, params);

    // A frame that would fill any room needs only its own size, beside what the others have taken.
    const Coord2f size = GetWantedSize(frame, flags & ~FRAME_MARGINS_FILL, m_rect, params);
    m_needed = {std::max(m_needed.x, m_consumed.x + size.x), std::max(m_needed.y, m_consumed.y + size.y)};
    m_consumed += {flags & X.consume ? size.x : 0, flags & Y.consume ? size.y : 0};
    return Fit(flags, size, m_rect);
}

void CFrameMargins::Shrink(float amount, uint32_t edges) {
    FrameMarginsConsume(amount, edges, m_rect, m_consumed);
    m_needed = {std::max(m_needed.x, m_consumed.x), std::max(m_needed.y, m_consumed.y)};
}
