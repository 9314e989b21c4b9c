#include "Base/Os/FrameLimiter.h"

#include <thread>

#include "Base/Rtl/Time.h"

void FrameLimiter::Wait(uint32_t framesPerSecond) {
    const uint64_t nowNs = TimeGetRealNs();
    if (!framesPerSecond) {
        m_dueNs = nowNs;
        return;
    }
    const uint64_t periodNs = 1'000'000'000 / framesPerSecond;
    m_dueNs += periodNs;
    // A slightly late frame keeps the rhythm. After a long one the rhythm starts anew, since catching up
    // would make the frames behind it too short.
    if (m_dueNs + periodNs < nowNs) m_dueNs = nowNs;
    if (m_dueNs > nowNs) std::this_thread::sleep_for(std::chrono::nanoseconds(m_dueNs - nowNs));
}
