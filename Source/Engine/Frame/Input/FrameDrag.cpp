// Drag and drop, and the frame that follows the pointer meanwhile.
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

struct Drag {
    FrameId source;
    uint32_t button;
    uint32_t flags;
    uint32_t kind;
    FrameValue data;
    int32_t result = -1;  // until a target has been looked for
};

// Whoever sends a message holds on to the drag, since a handler may end it or begin another.
std::shared_ptr<Drag> s_drag;
FrameId s_target;
FrameId s_dragFrame;
Coord2f s_hotSpot;

FrameMsgDrag MakeDragMessage(const Drag& drag, const Frame& frame) {
    const FramePointer& pointer = IFrameMouseGetPointer();
    const Frame* front = IFrameMouseHitTest(FRAME_MOUSE_FLAG_HOVER).frame;
    return {IFrameMouseToLocal(frame, pointer.position),
            drag.kind,
            drag.data,
            drag.result,
            pointer.modifiers,
            (pointer.flags & FRAME_MOUSE_DOUBLE_CLICK) != 0,
            front && IFrameMouseGetPlace(front) != frame.id};
}

void TellSource(const Drag& drag, const TFrameMsg<FrameMsgDrag>& message) {
    if (Frame* source = IFrameFind(drag.source)) IFrameSend(*source, message, MakeDragMessage(drag, *source));
}

void AskTarget(Drag& drag, const TFrameMsg<FrameMsgDrag, int32_t>& message) {
    Frame* target = IFrameFind(s_target);
    if (target && s_drag.get() == &drag)
        IFrameSend(*target, message, MakeDragMessage(drag, *target), drag.result);
}

void SetTarget(Frame* target) {
    if (s_target == IFrameGetId(target)) return;
    IFrameHandOver(s_target, target, FRAME_STATE_DRAG_TARGET, FRAME_MSG_DRAG_HOVER);
    if (!s_drag) SetTarget(nullptr);
}

void CloseDragFrame(FrameId dragFrame) {
    if (s_dragFrame == dragFrame) s_dragFrame = {};
    if (Frame* frame = IFrameFind(dragFrame)) IFrameCloseRecord(*frame);
}

void End() {
    const std::shared_ptr<Drag> drag = std::move(s_drag);
    const FrameId dragFrame = s_dragFrame;
    TellSource(*drag, FRAME_MSG_DRAG_END);
    CloseDragFrame(dragFrame);
    if (!s_drag) SetTarget(nullptr);
    IFrameMouseInvalidateFocus();
}

}  // namespace

bool IFrameMouseIsDragging() { return s_drag != nullptr; }
Frame* IFrameMouseGetDragTarget() { return IFrameFind(s_target); }

void IFrameDragOnMove() {
    const std::shared_ptr<Drag> drag = s_drag;
    Frame* target = IFrameMouseHitTest(FRAME_MOUSE_FLAG_DROP).frame;
    IFrameTipSetOwner(target);
    if (s_drag != drag) return;
    SetTarget(target && IFrameIsTreeEnabled(*target) ? target : nullptr);
    drag->result = 0;
    AskTarget(*drag, FRAME_MSG_DRAG_OVER);
    if (s_drag == drag) TellSource(*drag, FRAME_MSG_DRAG_MOVE);
}

bool IFrameDragOnButton() {
    const std::shared_ptr<Drag> drag = s_drag;
    if (!drag) return false;
    const bool isHeld = IFrameMouseGetPointer().buttons >> drag->button & 1;
    if (isHeld != bool(drag->flags & FRAME_DRAG_UNTIL_PRESS)) return false;
    drag->result = 0;
    AskTarget(*drag, FRAME_MSG_DRAG_OVER);
    if (drag->result) AskTarget(*drag, FRAME_MSG_DROP);
    if (s_drag == drag) End();
    return true;
}

void IFrameDragWithdraw(Frame& frame) {
    if (s_drag && s_drag->source == frame.id) FrameCancelDrag();
    if (s_target == frame.id) SetTarget(nullptr);
}

void FrameBeginDrag(FrameId sourceId, uint32_t button, uint32_t flags, uint32_t kind, FrameValue data) {
    ASSERT(button < BUTTONS);
    Frame* source = IFrameGet(sourceId);
    if (!source) return;
    FrameCancelDrag();
    // The source of the last one may have begun another, or destroyed this one's.
    if (s_drag || source->isDead) return;
    s_drag = std::make_shared<Drag>(Drag{sourceId, button, flags, kind, std::move(data)});
    IFrameMouseSetFocus(source);
    IFrameMouseRefresh();
}

void FrameCancelDrag() {
    if (!s_drag) return;
    s_drag->result = 0;
    End();
}

void IFrameDragFrameFollow() {
    if (IFrameFind(s_dragFrame))
        FrameSetPos(s_dragFrame, FrameDenormalizePoint(IFrameMouseGetPointer().position) - s_hotSpot);
}

FrameId FrameCreateDragFrame(uint32_t styles, const FrameRecipe& recipe, Coord2f size, Coord2f hotSpot) {
    ASSERT(recipe);
    FrameDestroyDragFrame();
    const FrameId frame = FrameCreate({}, styles | FRAME_STYLE_POPUP, FRAME_CODE_DRAG, recipe);
    s_dragFrame = frame;
    s_hotSpot = hotSpot;
    FrameIgnoreMouse(frame);
    FrameSetPosSize(frame, {}, size);
    IFrameDragFrameFollow();
    return frame;
}

void FrameDestroyDragFrame() { CloseDragFrame(s_dragFrame); }
