// Spaces frames evenly by sleeping until the next is due.
#pragma once

#include <cstdint>

class FrameLimiter {
public:
    // 0 frames per second don't wait.
    void Wait(uint32_t framesPerSecond);

private:
    uint64_t m_dueNs = 0;
};
