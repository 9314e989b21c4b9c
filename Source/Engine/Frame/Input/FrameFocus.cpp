// The key focus, and the modal frames that confine it.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/IFrameInput.h"

namespace {

FrameId s_focus;
bool s_isMoving = false;
bool s_isOffered = true;
CFrameModalStack s_modals;

void SetFocus(Frame* frame) {
    if (s_focus == IFrameGetId(frame) || (frame && !IFrameIsVisible(*frame))) return;
    if (frame && s_modals.SetAside(*frame)) return;
    const bool wasMoving = std::exchange(s_isMoving, true);
    IFrameHandOver(s_focus, frame, FRAME_STATE_FOCUS, FRAME_MSG_FOCUS);
    s_isMoving = wasMoving;
}

}  // namespace

void FrameSetFocus(FrameId frameId) {
    if (frameId == FrameId()) return SetFocus(nullptr);
    if (Frame* frame = IFrameGet(frameId)) SetFocus(frame);
}

void IFrameKeySetFocus(Frame& frame) { SetFocus(&frame); }
void IFrameKeyActivate(Frame& front, bool offersFocus) {
    offersFocus &= !front.HasStyle(FRAME_STYLE_LEAVES_KEYS);
    const bool wasOffered = std::exchange(s_isOffered, offersFocus);
    IFrameSend(front, FRAME_MSG_ACTIVATE, true);
    s_isOffered = wasOffered;
}
FrameId FrameGetFocus() { return IFrameGetId(IFrameFind(s_focus)); }
bool FrameIsFocusOffered() { return s_isOffered && (!s_isMoving || s_focus); }
bool FrameHasFocus(FrameId frame) { return IFrameGet(frame) && frame == s_focus; }

bool IFrameKeyIsReachable(const Frame& frame) {
    return IFrameIsVisible(frame) && IFrameIsTreeEnabled(frame) &&
           (frame.id == s_focus || s_modals.Admits(frame));
}

Frame* IFrameKeyGetReachableFocus() {
    Frame* focus = IFrameFind(s_focus);
    return focus && IFrameKeyIsReachable(*focus) ? focus : nullptr;
}

void IFrameFocusOnCreate(Frame& frame) {
    if (!frame.HasStyle(FRAME_STYLE_MODAL)) return;
    if (!frame.HasStyle(FRAME_STYLE_LEAVES_KEYS)) {
        s_modals.Push(frame, s_focus);
        SetFocus(nullptr);
    }
    IFrameBroadcast(FRAME_MSG_MODAL);
}

void IFrameFocusOnHidingChange() {
    if (const Frame* focus = IFrameFind(s_focus); focus && !IFrameIsVisible(*focus)) SetFocus(nullptr);
}

void IFrameFocusOnDestroy(Frame& frame) {
    if (s_focus == frame.id) s_focus = {};
    if (const std::optional<FrameId> saved = s_modals.Remove(frame)) SetFocus(IFrameFind(*saved));
}
