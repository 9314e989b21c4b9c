// Hands the events and the frames' fates to the input modules.
#include "Engine/Event/Event.h"
#include "Engine/Frame/Input/IFrameGamepad.h"

#include <ranges>

namespace {

struct Input {
    TArray<EventHandler> handlers;
    uint32_t imeLanguage = IME_LANG_NONE;
    bool isHandled = false;
} s_input;

template <class Record, class Function>
void Handle(TEvent<Record> event, Function function) {
    s_input.handlers.Add(EventRegister(event, [=](const Record& record) {
        s_input.isHandled = true;
        if constexpr (std::is_invocable_v<Function, const Record&>)
            function(record);
        else
            function();
        s_input.isHandled = false;
    }));
}

template <class Data>
void SendToFocus(const TFrameMsg<Data>& message, const std::type_identity_t<Data>& data = {}) {
    if (Frame* focus = IFrameKeyGetReachableFocus()) IFrameSend(*focus, message, data);
}

template <class Record>
void Forward(TEvent<Record> event, const TFrameMsg<Record>& message) {
    Handle(event, [&message](const Record& record) { SendToFocus(message, record); });
}

void OnImeMode(const ImeMode& mode) {
    const uint32_t previous = std::exchange(s_input.imeLanguage, mode.language);
    SendToFocus(FRAME_MSG_IME_MODE, mode);
    if (previous != mode.language) IFrameBroadcast(FRAME_MSG_TEXT_INPUT_MODE, {previous, mode.language});
}

void HandleKeyboard() {
    Handle(INPUT_KEY_DOWN, [](const InputKey& event) {
        IFrameKeySetModifiers(event.modifiers);
        IFrameKeyDown(event.key, event.repeat);
    });
    Handle(INPUT_KEY_UP, [](const InputKey& event) {
        IFrameKeySetModifiers(event.modifiers);
        IFrameKeyUp(event.key);
    });
    Handle(INPUT_CHAR, IFrameKeyOnChar);

    Handle(INPUT_IME_MODE, OnImeMode);
    Handle(INPUT_IME_CHAR, [](const InputChar& event) {
        SendToFocus(FRAME_MSG_CHAR, {static_cast<char16_t>(event.character), event.repeat, event.modifiers});
    });
    Forward(INPUT_IME_COMPOSITION, FRAME_MSG_IME_COMPOSITION);
    Forward(INPUT_IME_CARET, FRAME_MSG_IME_CARET);
    Forward(INPUT_IME_CANDIDATES_OPEN, FRAME_MSG_IME_CANDIDATES_OPEN);
    Forward(INPUT_IME_CANDIDATES_CHANGE, FRAME_MSG_IME_CANDIDATES_CHANGED);
    Handle(INPUT_IME_CANDIDATES_CLOSE, [] { SendToFocus(FRAME_MSG_IME_CANDIDATES_CLOSE); });
    Handle(INPUT_IME_READING, [](const ImeReading& reading) {
        if (reading.strings.IsEmpty()) return SendToFocus(FRAME_MSG_IME_READING_CLOSE);
        SendToFocus(FRAME_MSG_IME_READING, reading);
    });
    Handle(INPUT_IME_READING_CLOSE, [] { SendToFocus(FRAME_MSG_IME_READING_CLOSE); });
}

void HandlePointers() {
    Handle(INPUT_MOUSE_DOWN, IFrameMouseOnDown);
    Handle(INPUT_MOUSE_MOVE, IFrameMouseOnMove);
    Handle(INPUT_MOUSE_DELTA, IFrameMouseOnDelta);
    Handle(INPUT_MOUSE_UP, IFrameMouseOnUp);
    Handle(INPUT_MOUSE_WHEEL, IFrameMouseOnWheel);
    Handle(INPUT_MOUSE_LEAVE, IFrameMouseOnLeave);
    Handle(INPUT_CURSOR_SHOW, [](const InputFlag& show) { FrameShowCursor(show.value); });

    Handle(INPUT_TOUCH_DOWN, IFrameTouchOnDown);
    Handle(INPUT_TOUCH_MOVE, IFrameTouchOnMove);
    Handle(INPUT_TOUCH_UP, IFrameTouchOnUp);
    Handle(INPUT_TOUCH_CANCEL, IFrameTouchOnCancel);

    Handle(INPUT_GAMEPAD_CONNECTED, IFrameGamepadOnConnected);
    Handle(INPUT_GAMEPAD_DISCONNECTED, IFrameGamepadOnDisconnected);
    Handle(INPUT_GAMEPAD_DOWN, IFrameGamepadOnDown);
    Handle(INPUT_GAMEPAD_UP, IFrameGamepadOnUp);
    Handle(INPUT_GAMEPAD_AXIS, IFrameGamepadOnAxis);
}

void Withdraw(Frame& frame) {
    IFrameKeyWithdraw(frame);
    IFrameMouseWithdraw(frame);
    IFrameTouchWithdraw(frame);
}

}  // namespace

bool FrameIsInputHandled() { return s_input.isHandled; }

void IFrameInputStart() {
    HandleKeyboard();
    HandlePointers();
    IFrameCursorStart();
}

void IFrameInputStop() {
    s_input = {};
    IFrameMouseReset();
    IFrameKeyReset();
    IFrameTouchReset();
    IFrameGamepadReset();
    IFrameCursorReset();
}

void IFrameInputOnCreate(Frame& frame) {
    IFrameGamepadOnCreate(frame);
    if (!frame.isDead) IFrameFocusOnCreate(frame);
    if (!frame.isDead) IFrameMouseOnCreate(frame);
}

void IFrameInputOnStateChange(Frame& frame, uint32_t changed) {
    const uint32_t state = frame.state;
    IFrameGamepadCursorOnStateChange(frame, changed);
    if (IFrameStateHidingChanged(state, changed)) IFrameFocusOnHidingChange();
    if (changed & state & FRAME_STATE_DISABLED) Withdraw(frame);
}

void IFrameInputOnDestroy(Frame& frame) {
    // The frame's decodes end before any handler can run.
    const bool hasRegisteredKeys = frame.input.extras && frame.input.extras->hasRegisteredKeys;
    frame.input.extras.reset();
    if (hasRegisteredKeys) IFrameKeyUnregisterAll(frame);
    IFrameFocusOnDestroy(frame);
    IFrameGamepadOnDestroy(frame);
    Withdraw(frame);
    IFrameTipOnDestroy(frame);
}

void IFrameInputUpdate(uint32_t elapsedMs) {
    IFrameMouseUpdate();
    IFrameGamepadUpdate(elapsedMs);
    IFrameTipUpdate();
}

void IFrameHandOver(FrameId& holder, Frame* next, uint32_t stateBit, const TFrameMsg<bool>& message) {
    if (Frame* last = IFrameFind(std::exchange(holder, {}))) {
        IFrameStateSet(*last, stateBit, false);
        IFrameSend(*last, message, false);
    }
    if (holder || !next || !IFrameIsVisible(*next)) return;
    holder = next->id;
    IFrameStateSet(*next, stateBit, true);
    IFrameSend(*next, message, true);
}

std::optional<FrameId> CFrameModalStack::Remove(const Frame& frame) {
    const auto found = std::ranges::find(m_entries, frame.id, &Entry::modal);
    if (found == m_entries.end()) return {};
    const FrameId focus = found->focus;
    const auto index = static_cast<size_t>(found - m_entries.begin());
    m_entries.RemoveAt(index);
    if (index == m_entries.Count()) return focus;
    // What the next one has set aside lay in this one, so it takes over the way back.
    if (!IFrameFind(m_entries[index].focus)) m_entries[index].focus = focus;
    return {};
}

std::optional<size_t> CFrameModalStack::FindFront() const {
    for (size_t i = m_entries.Count(); i-- > 0;)
        if (const Frame* modal = IFrameFind(m_entries[i].modal); modal && IFrameIsVisible(*modal)) return i;
    return {};
}

bool CFrameModalStack::Admits(const Frame& frame) const {
    const std::optional<size_t> front = FindFront();
    return !front || IFrameContains(*IFrameFind(m_entries[*front].modal), &frame);
}

bool CFrameModalStack::SetAside(const Frame& focus) {
    if (Admits(focus)) return false;
    Entry& front = m_entries[*FindFront()];
    if (IFrameDrawGetPosition(focus) > IFrameDrawGetPosition(*IFrameFind(front.modal))) return false;
    front.focus = focus.id;
    return true;
}
