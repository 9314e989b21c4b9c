// Keeps passwords out of an event file: a playback types EVENT_STAND_IN for each character. See
// EEventTyping.
//
// A step is written before its handlers run, when nobody knows yet where a click or Tab will put the focus.
// So while a session is recorded, what is typed behind such an event waits for the next step.
#pragma once

#include <bitset>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Engine/Event/EventInput.h"

class CEventSecrets {
public:
    // Leaves in `input` what may be part of this step, after what has waited.
    void HoldBackTyping(TArray<InputEvent>& input);
    // What the file is to hold of a step's input.
    TArray<InputEvent> Disguise(std::span<const InputEvent> input, EEventTyping typing);

private:
    bool DisguiseKey(InputKey& key, bool isDown, bool isSecret);

    TArray<InputEvent> m_waiting;
    std::bitset<KEYS> m_hiddenKeys;  // down, and just as secret when they come up
};
