// Runs the sound module, as the player wants it, while it lives.
#pragma once

#include "Engine/Event/Event.h"

class CUiSound {
public:
    CUiSound();
    ~CUiSound();

private:
    EventHandler m_onFocus, m_onStepEnd;
};
