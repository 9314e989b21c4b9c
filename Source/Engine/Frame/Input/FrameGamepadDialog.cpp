// The frames that the gamepad knows: those that want its raw input, the dialogs that ask for its cursor, and
// the one among them that has its focus.
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

struct Dialogs {
    TArray<FrameId> listeners;
    TArray<FrameId> registered;
    TArray<FrameId> pending;  // registered ones that the cursor hasn't been to
    FrameId focus;
    CFrameModalStack modals;
} s_dialogs;

// Whether it was there.
bool Remove(TArray<FrameId>& frames, FrameId frame) {
    const size_t count = frames.Count();
    frames.RemoveIf([&](FrameId other) { return other == frame; });
    return frames.Count() != count;
}

void UnregisterDialog(const Frame& frame) {
    Remove(s_dialogs.pending, frame.id);
    if (!Remove(s_dialogs.registered, frame.id)) return;
    IFrameGamepadCursorEvaluate();
}

void ApplyOverrides() {
    const Frame* focus = IFrameGamepadGetFocus();
    if (!focus || !focus->input.extras) return IFrameGamepadSetOverrides({});
    IFrameGamepadSetOverrides(focus->input.extras->gamepadOverrides);
}

// The frame itself, or the dialog in it that lies nearest to the screen's top left corner.
Frame* FindDialog(Frame& frame) {
    if (frame.input.gamepadFlags & FRAME_GAMEPAD_FLAG_DIALOG) return &frame;
    const auto getDistance = [](const Frame& dialog) {
        return MathLengthSq(Coord2f{dialog.rects.frame.x0, dialog.rects.frame.y0 - FrameGetScreenSize().y});
    };
    Frame* nearest = nullptr;
    for (Frame& child : frame.children)
        if (Frame* dialog = FindDialog(child);
            dialog && (!nearest || getDistance(*dialog) < getDistance(*nearest)))
            nearest = dialog;
    return nearest;
}

}  // namespace

std::span<const FrameId> IFrameGamepadGetDialogs() { return s_dialogs.registered; }
bool IFrameGamepadAdmits(const Frame& frame) { return s_dialogs.modals.Admits(frame); }
Frame* IFrameGamepadGetFocus() { return IFrameFind(s_dialogs.focus); }

void IFrameGamepadCollect(uint32_t flags, CFrameWalk& frames) {
    TArray<const Frame*> listeners;
    for (const Frame& frame : CFrameWalk(s_dialogs.listeners))
        if (frame.input.gamepadFlags & flags && IFrameGamepadAdmits(frame)) listeners.Add(&frame);
    std::ranges::stable_sort(listeners, {}, &Frame::layer);
    while (!listeners.IsEmpty()) frames.Add(*listeners.Pop());
}

void IFrameGamepadSetFocus(Frame* frame) {
    if (std::exchange(s_dialogs.focus, IFrameGetId(frame)) != IFrameGetId(frame)) ApplyOverrides();
}

const Frame* IFrameGamepadFindDialogUnderCursor() {
    const Frame* top = nullptr;
    for (const Frame& dialog : CFrameWalk(s_dialogs.registered))
        if (IFrameIsVisible(dialog) && IFrameGamepadAdmits(dialog) &&
            MathRectContains(dialog.rects.frame, IFrameGamepadCursorGetPoint()) &&
            (!top || IFrameDrawGetPosition(dialog) > IFrameDrawGetPosition(*top)))
            top = &dialog;
    return top;
}

void IFrameGamepadTakeUpDialog() {
    if (s_dialogs.pending.IsEmpty() || !IFrameGamepadCursorIsOn()) return;
    Frame* frame = IFrameFind(s_dialogs.pending.Top());
    s_dialogs.pending.Clear();
    Frame* dialog = frame ? FindDialog(*frame) : nullptr;
    if (!dialog) return;
    IFrameGamepadSetFocus(dialog);
    IFrameGamepadCursorPlace(*frame);
}

void IFrameGamepadOnCreate(Frame& frame) {
    if (!frame.HasStyle(FRAME_STYLE_MODAL)) return;
    s_dialogs.modals.Push(frame, s_dialogs.focus);
    IFrameGamepadSetFocus(nullptr);
}

void IFrameGamepadOnDestroy(Frame& frame) {
    Remove(s_dialogs.listeners, frame.id);
    if (const std::optional<FrameId> saved = s_dialogs.modals.Remove(frame))
        IFrameGamepadSetFocus(IFrameGamepadCursorIsOn() ? IFrameFind(*saved) : nullptr);
    if (s_dialogs.focus == frame.id) IFrameGamepadSetFocus(nullptr);
    UnregisterDialog(frame);
    IFrameGamepadCursorOnDestroy(frame);
}

void IFrameGamepadDialogsReset() { s_dialogs = {}; }

void FrameSetGamepadFlags(FrameId frameId, uint32_t set, uint32_t clear) {
    if (Frame* frame = IFrameGet(frameId))
        frame->input.gamepadFlags = (frame->input.gamepadFlags | set) & ~clear;
}

void FrameGamepadMoveToEnd(FrameId frame) {
    if (!IFrameGet(frame)) return;
    Remove(s_dialogs.listeners, frame);
    s_dialogs.listeners.Add(frame);
}

void FrameSetGamepadMode(FrameId frameId, std::span<const FrameGamepadOverride> overrides) {
    for (const FrameGamepadOverride& entry : overrides)
        ASSERT(entry.button < GAMEPAD_BUTTON_COUNT && entry.modifier < FRAME_GAMEPAD_MODIFIERS);
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->input.NeedExtras().gamepadOverrides.Assign(overrides);
    if (frameId == s_dialogs.focus) ApplyOverrides();
}

void FrameSetGamepadValue(FrameId frameId, float bias) {
    if (Frame* frame = IFrameGet(frameId)) frame->input.NeedExtras().gamepadBias = bias;
}

void FrameGamepadRegister(FrameId frame) {
    if (!IFrameGet(frame) || !IFrameGamepadIsEnabled()) return;
    if (!std::ranges::count(s_dialogs.registered, frame)) {
        s_dialogs.registered.Add(frame);
        s_dialogs.pending.Add(frame);
    }
    IFrameGamepadCursorSetWish(true);
    IFrameGamepadTakeUpDialog();
}

void FrameGamepadUnregister(FrameId frameId) {
    if (const Frame* frame = IFrameGet(frameId)) UnregisterDialog(*frame);
}
