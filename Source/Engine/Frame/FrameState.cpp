// Showing, enabling, and telling the modules of a frame's state.
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"

namespace {

int32_t s_uiShowCount = 0;

void Switch(FrameId frameId, uint32_t offState, const TFrameMsg<bool>& message, bool on) {
    Frame* frame = IFrameGet(frameId);
    if (!frame || frame->HasState(offState) != on) return;
    IFrameStateSet(*frame, offState, !on);
    // The loss of the focus, or of a held key, may have made a handler switch it back.
    if (frame->HasState(offState) != on) IFrameSend(*frame, message, on);
}

}  // namespace

void IFrameStateChange(Frame& frame, uint32_t set, uint32_t clear) {
    const uint32_t changed = frame.state ^ ((frame.state & ~clear) | set);
    if (!changed || frame.isDead) return;
    frame.state ^= changed;
    if (IFrameStateHidingChanged(frame.state, changed)) IFrameDrawInvalidateOrder();
    IFrameContentOnStateChange(frame, changed);
    IFrameInputOnStateChange(frame, changed);
}

bool IFrameIsVisible(const Frame& frame) {
    for (const Frame* at = &frame; at; at = at->parent)
        if (at->HasState(FRAME_STATE_HIDING_MASK)) return false;
    return !frame.isDead;
}

bool IFrameIsTreeEnabled(const Frame& frame) {
    for (const Frame* at = &frame; at; at = at->IsFloating() ? nullptr : at->parent)
        if (at->HasState(FRAME_STATE_DISABLED)) return false;
    return !frame.isDead;
}

void IFrameStateReset() { s_uiShowCount = 0; }

void FrameShow(FrameId frame, bool show) { Switch(frame, FRAME_STATE_HIDDEN, FRAME_MSG_SHOW, show); }
void FrameEnable(FrameId frame, bool enable) {
    Switch(frame, FRAME_STATE_DISABLED, FRAME_MSG_ENABLE, enable);
}

bool FrameIsShown(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && !frame->HasState(FRAME_STATE_HIDDEN);
}

bool FrameIsVisible(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && IFrameIsVisible(*frame);
}

bool FrameIsEnabled(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && !frame->HasState(FRAME_STATE_DISABLED);
}

bool FrameIsTreeEnabled(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && IFrameIsTreeEnabled(*frame);
}

void FrameShowUi(bool show) {
    const bool wasShown = FrameIsUiShown();
    s_uiShowCount += show ? 1 : -1;
    if (FrameIsUiShown() != wasShown) IFrameDrawInvalidateOrder();
}

bool FrameIsUiShown() { return s_uiShowCount >= 0; }

void FrameSetHideWithUi(FrameId frameId, bool hide) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    IFrameStateSet(*frame, FRAME_STATE_HIDE_WITH_UI, hide);
    if (!FrameIsUiShown()) IFrameDrawInvalidateOrder();
}
