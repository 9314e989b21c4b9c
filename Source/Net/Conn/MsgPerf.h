// Statistics of the client's message connections. Any thread may call.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

enum EMsgPerfCounter { MSG_PERF_IN, MSG_PERF_OUT, MSG_PERF_COUNTERS };

// Bytes per second over the last four seconds.
uint32_t MsgPerfGetRate(EMsgPerfCounter counter);
void MsgPerfCount(EMsgPerfCounter counter, size_t bytes);

// The average rate of the last eight complete slots of 512 ms.
class CRateMeter {
public:
    void Add(uint64_t nowMs, size_t bytes);
    uint32_t GetPerSecond(uint64_t nowMs) const;

private:
    static constexpr uint64_t SLOT_MS = 512;
    static constexpr uint64_t WHOLE_SLOTS = 8;

    struct Slot {
        uint64_t number = 0;
        uint64_t bytes = 0;
    };
    std::array<Slot, WHOLE_SLOTS + 1> m_slots;
};
