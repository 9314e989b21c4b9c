// Measures whether a thread has waited between two frames, for example for the time of the next frame.
#pragma once

#include <ctime>

class CD3dPace {
public:
    void Begin() { m_began = Now(); }
    bool HadTime() const {
        constexpr double longSeconds = 0.002;
        const Times now = Now();
        return now.wall - m_began.wall - (now.busy - m_began.busy) > longSeconds;
    }

private:
    struct Times {
        double wall = 0, busy = 0;  // seconds
    };
    static Times Now() {
        const auto read = [](clockid_t clock) {
            timespec time;
            clock_gettime(clock, &time);
            return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
        };
        return {read(CLOCK_MONOTONIC), read(CLOCK_THREAD_CPUTIME_ID)};
    }

    Times m_began;
};
