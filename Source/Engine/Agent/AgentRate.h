// Time-rate control: keeps the predicted world's clock near the server's by running it a little faster or
// slower, and brings it to a halt when the server's time stays away.
#pragma once

#include <cstdint>

class IMsgConn;

class CAgentRate {
public:
    // A time message has come. The drift is how far the predicted world is behind now.
    void OnServerTime(int32_t driftMs) {
        m_timeDrift = driftMs;
        m_lagMs = 0;
    }
    // How much of a frame's time passes in the predicted world. Tells the server when lag begins and ends.
    uint32_t Convert(uint32_t elapsedMs, IMsgConn* conn);
    // When the last agent has gone.
    void Reset() {
        m_remainder = 0;
        m_isLagging = false;
    }

private:
    uint32_t GetRate() const;

    int32_t m_timeDrift = 0;
    uint32_t m_lagMs = 0;  // since the last time message
    uint32_t m_remainder = 0;
    bool m_isLagging = false;
};
