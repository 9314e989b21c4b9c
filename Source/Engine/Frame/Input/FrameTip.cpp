#include "Engine/Frame/Input/FrameTip.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameRect.h"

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

void Place(const Frame& tip, Coord2f size) {
    const Frame* owner = IFrameFind(s_owner);
    const FrameTipRecord* record = FindRecord(owner);
    if (!record) return;
    s_placedSize = size;
    const Coord2f corner = GetPoint(owner->rects.frame, record->placement) -
                           GetPoint({0, 0, size.x, size.y}, record->alignment) + record->offset;
    FrameSetPos(tip.id, corner);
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
