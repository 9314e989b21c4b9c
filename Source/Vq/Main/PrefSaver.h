// Keeps the player's preferences safe: they are saved soon after they change, since not every session ends
// well, and once more at the end.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Event/Event.h"

class PrefSaver {
public:
    PrefSaver();
    ~PrefSaver();

    // How saving at the end went.
    const Result<void>& GetResult() const { return m_result; }

private:
    void Wait();

    Result<void> m_result;
    EventTimer m_timer;
    EventHandler m_onQuit;
};
