// Saves changed preferences every few seconds, as not every session ends properly, and once more at the end.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Event/Event.h"

class PrefSaver {
public:
    PrefSaver();
    ~PrefSaver();

    // The result of the last save, at the end.
    const Result<void>& GetResult() const { return m_result; }

private:
    void Wait();

    Result<void> m_result;
    EventTimer m_timer;
    EventHandler m_onQuit;
};
