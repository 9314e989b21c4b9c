// Runs the sound module with the player's preferences, for the object's lifetime.
#pragma once

#include "Engine/Event/Event.h"

class CUiSound {
public:
    CUiSound();
    ~CUiSound();

private:
    EventHandler m_onFocus;
};
