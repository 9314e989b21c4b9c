#include "Base/Os/Window/Input.h"

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/ImeText.h"
#include "Base/Os/Window/KeyTable.h"
#include "Base/Rtl/Fifo.h"
#include "Base/Rtl/Recall.h"

namespace {

struct Queue {
    TFifo<InputEvent> events;
    bool drained = true;
    uint32_t lockedKeys = 0;  // one bit for each of LOCKS, where no desktop knows it
};
Queue s_queue;

uint32_t GetLockBit(uint32_t key) {
    switch (key) {
        case KEY_CAPS_LOCK: return 1;
        case KEY_NUM_LOCK: return 2;
        case KEY_SCROLL_LOCK: return 4;
        default: return 0;
    }
}

}  // namespace

std::optional<InputEvent> InputPoll() {
    if (s_queue.drained) {
        ImeTextBeginRound();
        if (CDesktop* desktop = CDesktop::Get()) desktop->Pump();
    }
    s_queue.drained = s_queue.events.IsEmpty();
    if (s_queue.drained) return {};
    InputEvent event = s_queue.events.Pop();
    ImeTextFollow(event);
    return event;
}

void InputPostEvent(InputEvent event) {
    if (const InputKey* key = event.Get(INPUT_KEY_DOWN); key && !key->repeat)
        s_queue.lockedKeys ^= GetLockBit(key->key);
    s_queue.events.Push(std::move(event));
}

bool InputIsKeyToggled(uint32_t key) {
    if (CDesktop* desktop = CDesktop::Get()) return desktop->GetKeyboard().IsToggled(key);
    return s_queue.lockedKeys & GetLockBit(key);
}

uint32_t InputKeyToChar(uint32_t key) {
    if (CDesktop* desktop = CDesktop::Get()) return desktop->GetKeyboard().KeyToChar(key);
    return KeyGetUsChar(key);
}

bool InputCaptureBegin(uint32_t button) {
    CDesktop* desktop = CDesktop::Get();
    return desktop && desktop->GetMouse().CaptureBegin(button);
}

void InputSendKey(uint32_t key) {
    if (CDesktop* desktop = CDesktop::Get(); desktop && desktop->GetKeyboard().SendKey(key)) return;
    InputPost(INPUT_KEY_DOWN, {key, 0, 0});
    InputPost(INPUT_KEY_UP, {key, 0, 0});
}

uint32_t InputGetGamepadFamily(uint32_t user) {
    CDesktop* desktop = CDesktop::Get();
    return Recall(desktop ? desktop->GetGamepads().GetFamily(user) : 0);
}
