#include "Engine/Frame/Input/FrameTip.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

FrameId s_owner;
Coord2f s_placedSize;  // of the tip, when it was last given its place

Frame* FindTip() { return IFrameFindChild(IFrameGetRoot(), FRAME_CODE_TIP); }

const FrameTipRecord* FindRecord(const Frame* frame) {
    return frame && frame->input.extras && frame->input.extras->tip.recipe ? &frame->input.extras->tip
                                                                           : nullptr;
}

Coord2f GetPoint(const RectF& rect, uint32_t flags) {
    const auto choose = [&](uint32_t lowFlag, float low, uint32_t highFlag, float high) {
        return flags & lowFlag ? low : flags & highFlag ? high : (low + high) / 2;
    };
    return {choose(FRAME_TIP_LEFT, rect.x0, FRAME_TIP_RIGHT, rect.x1),
            choose(FRAME_TIP_BOTTOM, rect.y0, FRAME_TIP_TOP, rect.y1)};
}

// Where a tip of that size, which would stand at `corner`, leaves its owner's window free.
Coord2f MoveOffWindow(const Frame* owner, Coord2f corner, Coord2f size) {
    constexpr Coord2f LABEL_SIZE = {200, 40};
    constexpr float GAP = 4;
    if (size.x <= LABEL_SIZE.x && size.y <= LABEL_SIZE.y) return corner;
    while (owner && !owner->input.keepsTipsBeside) owner = owner->parent;
    if (!owner) return corner;

    const RectF& window = owner->rects.frame;
    const Coord2f room = FrameGetScreenSize() - size;
    const auto keepOnScreen = [](float start, float most) {
        return std::clamp(start, 0.0f, std::max(most, 0.0f));
    };
    const RectF tip = RectF::At({keepOnScreen(corner.x, room.x), keepOnScreen(corner.y, room.y)}, size);
    if (!MathRectOverlap(tip, window)) return corner;

    const float left = window.x0 - GAP - size.x, right = window.x1 + GAP;
    const bool fitsLeft = left >= 0, fitsRight = right <= room.x;
    if (!fitsLeft && !fitsRight) return corner;
    const bool isLeft = fitsLeft && (!fitsRight || tip.x0 - left < right - tip.x0);
    return {isLeft ? left : right, corner.y};
}

void Place(const Frame& tip, Coord2f size) {
    const Frame* owner = IFrameFind(s_owner);
    const FrameTipRecord* record = FindRecord(owner);
    if (!record) return;
    s_placedSize = size;
    const Coord2f corner = GetPoint(owner->rects.frame, record->placement) -
                           GetPoint({0, 0, size.x, size.y}, record->alignment) + record->offset;
    FrameSetPos(tip.id, MoveOffWindow(owner, corner, size));
}

void Rebuild() {
    if (Frame* tip = FindTip()) IFrameDestroy(*tip);
    // The handlers of the last one may have brought about the next.
    const FrameTipRecord* record = FindRecord(IFrameFind(s_owner));
    if (!record || FindTip()) return;
    const FrameRecipe recipe = record->recipe;
    const Frame* tip =
        IFrameCreate(IFrameGetRoot(), record->styles | FRAME_STYLE_POPUP, FRAME_CODE_TIP, recipe);
    if (!tip) return;
    FrameIgnoreMouse(tip->id);
    Place(*tip, FrameMeasureUnbounded(tip->id));
}

template <class Function>
void Change(FrameId frameId, Function change) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    change(frame->input.NeedExtras().tip);
    if (frameId == s_owner) Rebuild();
}

}  // namespace

void IFrameTipSetOwner(Frame* owner) {
    if (s_owner == IFrameGetId(owner)) return;
    if (const Frame* tip = FindTip(); tip && IFrameContains(*tip, owner)) return;
    s_owner = IFrameGetId(owner);
    Rebuild();
}

bool IFrameTipIsOwner(const Frame* frame) { return s_owner && s_owner == IFrameGetId(frame); }

void IFrameTipOnDestroy(const Frame& frame) {
    if (s_owner == frame.id) IFrameTipSetOwner(nullptr);
}

// A text that comes late makes the tip grow, which must not take it over its owner.
void IFrameTipUpdate() {
    const Frame* tip = s_owner ? FindTip() : nullptr;
    if (!tip || !tip->HasState(FRAME_STATE_PLACED)) return;
    const Coord2f size = tip->rects.frame.Size();
    if (MathLengthSq(size - s_placedSize) >= 1) Place(*tip, size);
}

void FrameSetTip(FrameId frame, uint32_t styles, const FrameRecipe& recipe) {
    ASSERT(recipe);
    Change(frame, [&](FrameTipRecord& tip) {
        tip.styles = styles;
        tip.recipe = recipe;
    });
}

void FrameSetTipPlacement(FrameId frame, uint32_t placement, uint32_t alignment, Coord2f offset) {
    Change(frame, [&](FrameTipRecord& tip) {
        tip.placement = placement;
        tip.alignment = alignment;
        tip.offset = offset;
    });
}

void FrameClearTip(FrameId frame) {
    if (FrameHasTip(frame)) Change(frame, [](FrameTipRecord& tip) { tip.recipe = {}; });
}

bool FrameHasTip(FrameId frame) { return FindRecord(IFrameGet(frame)) != nullptr; }

void FrameKeepTipsBeside(FrameId window) {
    if (Frame* frame = IFrameGet(window)) frame->input.keepsTipsBeside = true;
}
