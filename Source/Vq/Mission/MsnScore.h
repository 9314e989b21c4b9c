// A box of a mission's score display, and the timer used by such boxes and the mission's clock.
#pragma once

#include <optional>

#include "Base/Rtl/Time.h"
#include "Engine/Text/CodedString.h"

class CMsnTimer {
public:
    // The timer runs from now on. It counts down from the limit, or up if that is 0.
    explicit CMsnTimer(uint32_t limitMs = 0, uint32_t elapsedMs = 0)
        : m_limitMs(limitMs), m_startMs(TimeGetMs() - elapsedMs) {}

    bool IsRunning() const { return !m_stoppedAtMs; }
    uint32_t GetElapsedMs() const { return m_stoppedAtMs ? *m_stoppedAtMs : TimeGetMs() - m_startMs; }
    // The remaining time if there is a limit, or else the elapsed time.
    uint32_t GetShownMs() const {
        return m_limitMs ? m_limitMs - std::min(GetElapsedMs(), m_limitMs) : GetElapsedMs();
    }

    void Stop(uint32_t elapsedMs) { m_stoppedAtMs = elapsedMs; }
    void Run(uint32_t elapsedMs) { *this = CMsnTimer(m_limitMs, elapsedMs); }

private:
    uint32_t m_limitMs;
    uint32_t m_startMs;
    std::optional<uint32_t> m_stoppedAtMs;
};

struct MsnScore {
    uint32_t box;
    uint32_t flags;  // EScoreFlags
    CodedString label, value;
    uint32_t labelColor, valueColor;
    uint32_t icon;  // may be unknown: then the display shows none
    uint32_t iconColorId;
    std::optional<CMsnTimer> timer = {};
};
