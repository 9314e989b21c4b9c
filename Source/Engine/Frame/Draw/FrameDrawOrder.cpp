#include <limits>
#include <numeric>

#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"

namespace {

struct Order {
    bool isValid = false;
    TArray<Frame*> frames;
    TArray<RectF> hitAreas;
    // Kept for their memory
    TArray<Frame*> visited;
    TArray<uint32_t> levelStarts;
} s_order;

// Returns the highest level in the frame's tree.
uint32_t Visit(Frame& frame, uint32_t level) {
    if (FrameIsUiShown() || !frame.HasState(FRAME_STATE_HIDE_WITH_UI)) s_order.visited.Add(&frame);
    frame.content.drawLevel = level;
    uint32_t highest = level, childLevel = level + 1;
    const Frame* previous = nullptr;
    for (Frame& child : frame.childrenByDepth) {
        if (previous && previous->layer != child.layer) childLevel = highest + 1;
        previous = &child;
        if (!child.IsFloating() && !child.HasState(FRAME_STATE_HIDING_MASK))
            highest = std::max(highest, Visit(child, childLevel));
    }
    return highest;
}

uint32_t VisitAll() {
    s_order.visited.Clear();
    uint32_t levels = 0;
    const auto visit = [&](Frame& top) {
        if (IFrameIsVisible(top)) levels = Visit(top, levels) + 1;
    };
    visit(IFrameGetRoot());
    for (Frame& popup : IFrameGetPopups()) visit(popup);
    TArray<Frame*> overlays;
    for (Frame& overlay : IFrameGetOverlays()) overlays.Add(&overlay);
    std::ranges::stable_sort(overlays, {}, &Frame::layer);
    for (Frame* overlay : overlays) visit(*overlay);
    return levels;
}

// A modal frame ends a search wherever the point is.
RectF GetHitArea(const Frame& frame) {
    constexpr float far = std::numeric_limits<float>::max();
    return frame.HasStyle(FRAME_STYLE_MODAL) || frame.chain.HasHitTest() ? RectF{-far, -far, far, far}
                                                                         : frame.rects.frame;
}

// A counting sort by level, which keeps the tree's order within each.
void Build() {
    if (std::exchange(s_order.isValid, true)) return;
    TArray<uint32_t>& starts = s_order.levelStarts;
    starts.Clear();
    starts.SetCount(VisitAll() + 1);
    for (const Frame* frame : s_order.visited) ++starts[frame->content.drawLevel + 1];
    std::partial_sum(starts.begin(), starts.end(), starts.begin());

    s_order.frames.SetCountRaw(s_order.visited.Count());
    s_order.hitAreas.SetCountRaw(s_order.visited.Count());
    for (Frame* frame : s_order.visited) {
        const uint32_t position = frame->content.drawPosition = starts[frame->content.drawLevel]++;
        s_order.frames[position] = frame;
        s_order.hitAreas[position] = GetHitArea(*frame);
    }
}

bool IsInOrder(const Frame& frame) {
    const uint32_t position = frame.content.drawPosition;
    return position < s_order.frames.Count() && s_order.frames[position] == &frame;
}

}  // namespace

void IFrameDrawInvalidateOrder() {
    s_order.isValid = false;
    IFrameDrawInvalidateCommands();
    IFrameMouseInvalidateFocus();
}

std::span<Frame* const> IFrameDrawGetOrder() {
    Build();
    return s_order.frames;
}

uint32_t IFrameDrawGetPosition(const Frame& frame) {
    Build();
    return IsInOrder(frame) ? frame.content.drawPosition : 0;
}

std::span<const RectF> IFrameDrawGetHitAreas() {
    Build();
    return s_order.hitAreas;
}

void IFrameDrawUpdateHitArea(const Frame& frame) {
    if (s_order.isValid && IsInOrder(frame)) s_order.hitAreas[frame.content.drawPosition] = GetHitArea(frame);
}

void IFrameDrawFreeOrder() { s_order = {}; }
