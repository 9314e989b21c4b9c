// Hot keys, the remap table, and the way of each key and character to its frame.
#include "Engine/Frame/Input/FrameKey.h"

#include <numeric>

#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Input/IFrameGamepad.h"

namespace {

constexpr uint32_t CHARACTERS = ~0u;  // the key of a capture
constexpr uint32_t IS_HOT_KEY = 0x40;

// A frame's claim to a key: a registration, or the focus.
struct Claim {
    FrameId frame;
    uint32_t key = 0;
    uint32_t flags = 0;
};

struct KeyPress {
    uint32_t key;
    Claim receiver;  // of no frame, when none has got it or keeps it
};

struct Keys {
    Keys() { std::iota(remap.begin(), remap.end(), 0); }

    TArray<Claim> registrations;
    TArray<KeyPress> presses;
    std::array<uint32_t, KEYS> remap;
    uint32_t modifiers = 0;
} s_keys;

const Frame* FindReachable(const Claim& claim) {
    const Frame* frame = IFrameFind(claim.frame);
    return frame && IFrameKeyIsReachable(*frame) ? frame : nullptr;
}

bool HasPriority(const Claim& claim, const Frame& frame) {
    if (!(claim.flags & FRAME_KEY_PRIORITY)) return false;
    const Frame* focus = IFrameFind(FrameGetFocus());
    return !focus || !(claim.flags & FRAME_KEY_IN_WINDOW) || IFrameContains(IFrameGetWindow(frame), focus);
}

bool TakesKey(const Claim& candidate, const Claim& holder, uint32_t key) {
    const Frame *candidateFrame = FindReachable(candidate), *holderFrame = FindReachable(holder);
    if (!candidateFrame || !holderFrame) return candidateFrame != nullptr;
    const uint32_t different = candidate.flags ^ holder.flags;
    if (key >= KEY_F1 && key <= KEY_F12 && different & IS_HOT_KEY) return candidate.flags & IS_HOT_KEY;
    const bool hasPriority = HasPriority(candidate, *candidateFrame);
    if (hasPriority != HasPriority(holder, *holderFrame)) return hasPriority;
    if (holderFrame->HasState(FRAME_STATE_FOCUS)) return false;
    if (candidateFrame->HasState(FRAME_STATE_FOCUS)) return true;
    if (different & FRAME_KEY_ANY_MODIFIERS) return holder.flags & FRAME_KEY_ANY_MODIFIERS;
    return IFrameDrawGetPosition(*holderFrame) < IFrameDrawGetPosition(*candidateFrame);
}

bool MatchesModifiers(const Claim& claim) {
    if (claim.key == CHARACTERS || claim.flags & FRAME_KEY_ANY_MODIFIERS) return true;
    uint32_t required = 0;
    if (claim.flags & FRAME_KEY_ALT || claim.key == KEY_ALT) required |= KEY_MODIFIER_ALT;
    if (claim.flags & FRAME_KEY_CTRL || claim.key == KEY_CTRL) required |= KEY_MODIFIER_CTRL;
    if (claim.flags & FRAME_KEY_SHIFT || claim.key == KEY_SHIFT) required |= KEY_MODIFIER_SHIFT;
    return required == s_keys.modifiers;
}

Claim FindRegistration(uint32_t key) {
    Claim best;
    for (const Claim& claim : s_keys.registrations)
        if (claim.key == key && MatchesModifiers(claim) && TakesKey(claim, best, key)) best = claim;
    return best;
}

Claim FindReceiver(uint32_t key) {
    Claim best = {IFrameGetId(IFrameKeyGetReachableFocus()), key};
    const auto consider = [&](uint32_t registered) {
        if (const Claim claim = FindRegistration(registered); TakesKey(claim, best, key)) best = claim;
    };
    consider(key);
    if (key < KEYS && s_keys.remap[key] != key) consider(s_keys.remap[key]);
    return best;
}

KeyPress* FindPressOf(const Frame& frame) {
    const auto found = std::ranges::find_if(
        s_keys.presses, [&](const KeyPress& press) { return press.receiver.frame == frame.id; });
    return found == s_keys.presses.end() ? nullptr : &*found;
}

void Register(Frame& frame, uint32_t key, uint32_t flags) {
    frame.input.NeedExtras().hasRegisteredKeys = true;
    s_keys.registrations.Add({frame.id, key, flags});
}

template <class Predicate>
void Unregister(FrameId frame, Predicate matches) {
    s_keys.registrations.RemoveIf([&](const Claim& claim) { return claim.frame == frame && matches(claim); });
}

}  // namespace

void IFrameKeySetModifiers(uint32_t modifiers) { s_keys.modifiers = modifiers; }

void IFrameKeyDown(uint32_t key, uint32_t repeat) {
    if (key == KEY_ESCAPE && IFrameMouseCancel()) return;
    if (IFrameGamepadModifierDown(key, repeat)) return;
    IFrameGamepadOnKey();
    if (!repeat && std::ranges::count(s_keys.presses, key, &KeyPress::key)) return;

    const Claim receiver = FindReceiver(key);
    if (!repeat) s_keys.presses.Add({key, receiver});
    Frame* frame = IFrameFind(receiver.frame);
    if (frame && (!repeat || frame->HasState(FRAME_STATE_FOCUS) || receiver.flags & FRAME_KEY_REPEAT))
        IFrameSend(*frame, FRAME_MSG_KEY_DOWN, {receiver.key, repeat, s_keys.modifiers});
}

void IFrameKeyUp(uint32_t key) {
    // The key may have become a modifier while it was down, and is then released like any other too.
    if (!IFrameGamepadModifierUp(key)) IFrameGamepadOnKey();
    const auto found = std::ranges::find(s_keys.presses, key, &KeyPress::key);
    if (found == s_keys.presses.end()) return;
    const Claim receiver = found->receiver;
    s_keys.presses.RemoveAt(static_cast<size_t>(found - s_keys.presses.begin()));
    if (Frame* frame = IFrameFind(receiver.frame))
        IFrameSend(*frame, FRAME_MSG_KEY_UP, {receiver.key, true, s_keys.modifiers});
}

void IFrameKeyOnChar(const InputChar& event) {
    s_keys.modifiers = event.modifiers;
    const FrameMsgChar message = {static_cast<char16_t>(event.character), event.repeat, event.modifiers};
    const Claim capture = FindRegistration(CHARACTERS);
    if (Frame* frame = IFrameFind(capture.frame)) {
        if (!event.repeat || capture.flags & FRAME_KEY_REPEAT) IFrameSend(*frame, FRAME_MSG_CHAR, message);
    } else if (Frame* focus = IFrameKeyGetReachableFocus(); focus && FindPressOf(*focus)) {
        // So the hot key that opens an edit box doesn't type its letter into it.
        IFrameSend(*focus, FRAME_MSG_CHAR, message);
    }
}

void IFrameKeyWithdraw(Frame& frame) {
    while (KeyPress* press = FindPressOf(frame))
        IFrameSend(frame, FRAME_MSG_KEY_UP, {std::exchange(press->receiver, {}).key, false, 0});
}

void IFrameKeyUnregisterAll(const Frame& frame) {
    Unregister(frame.id, [](const Claim&) { return true; });
}

void IFrameKeyReset() { s_keys = {}; }

void FrameRegisterHotKey(FrameId frameId, uint32_t key, uint32_t flags) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    flags |= IS_HOT_KEY;
    for (const Claim& claim : s_keys.registrations)
        if (claim.frame == frameId && claim.key == key &&
            (claim.flags == flags || claim.flags & FRAME_KEY_ANY_MODIFIERS))
            return;
    if (flags & FRAME_KEY_ANY_MODIFIERS)
        Unregister(frameId, [&](const Claim& claim) { return claim.key == key; });
    Register(*frame, key, flags);
}

void FrameUnregisterHotKey(FrameId frame, uint32_t key, uint32_t flags) {
    if (IFrameGet(frame))
        Unregister(frame, [&](const Claim& claim) {
            return claim.key == key && claim.flags == (flags | IS_HOT_KEY);
        });
}

void FrameUnregisterHotKeys(FrameId frameId) {
    if (const Frame* frame = IFrameGet(frameId)) IFrameKeyUnregisterAll(*frame);
}

void FrameSetKeyCapture(FrameId frameId, uint32_t flags) {
    FrameUnregisterAllKeys(frameId);
    if (Frame* frame = IFrameGet(frameId)) Register(*frame, CHARACTERS, flags);
}

void FrameUnregisterAllKeys(FrameId frame) {
    if (IFrameGet(frame)) Unregister(frame, [](const Claim& claim) { return claim.key == CHARACTERS; });
}

void FrameSetKeyRemap(std::span<const uint32_t, KEYS> table) {
    std::ranges::copy(table, s_keys.remap.begin());
    IFrameBroadcast(FRAME_MSG_KEY_REMAP);
}

std::span<const uint32_t, KEYS> FrameGetKeyRemap() { return s_keys.remap; }

TArray<uint32_t> FrameEnumKeyRemap(uint32_t key) {
    TArray<uint32_t> keys;
    for (uint32_t physical = 0; physical < KEYS; ++physical)
        if (s_keys.remap[physical] == key) keys.Add(physical);
    return keys;
}

bool FrameIsKeyDown(uint32_t key) { return EventIsKeyDown(key); }
bool FrameIsKeyToggled(uint32_t key) { return EventIsKeyToggled(key); }
