#include "Net/Conn/MsgPerf.h"

#include <algorithm>
#include <mutex>

#include "Base/Rtl/Time.h"

namespace {

std::mutex s_mutex;
std::array<CRateMeter, MSG_PERF_COUNTERS> s_meters;

uint64_t GetNowMs() { return TimeGetRealNs() / 1'000'000; }

}  // namespace

uint32_t MsgPerfGetRate(EMsgPerfCounter counter) {
    const std::scoped_lock lock(s_mutex);
    return s_meters.at(counter).GetPerSecond(GetNowMs());
}

void MsgPerfCount(EMsgPerfCounter counter, size_t bytes) {
    const std::scoped_lock lock(s_mutex);
    s_meters.at(counter).Add(GetNowMs(), bytes);
}

void CRateMeter::Add(uint64_t nowMs, size_t bytes) {
    const uint64_t number = nowMs / SLOT_MS;
    Slot& slot = m_slots[number % m_slots.size()];
    if (slot.number != number) slot = {number, 0};
    slot.bytes += bytes;
}

uint32_t CRateMeter::GetPerSecond(uint64_t nowMs) const {
    const uint64_t current = nowMs / SLOT_MS;
    uint64_t bytes = 0;
    for (const Slot& slot : m_slots)
        if (slot.number < current && slot.number + WHOLE_SLOTS >= current) bytes += slot.bytes;
    return static_cast<uint32_t>(std::min<uint64_t>(bytes * 1000 / (WHOLE_SLOTS * SLOT_MS), UINT32_MAX));
}
