#include "Base/Rtl/Time.h"

#include <chrono>

#include "Base/Rtl/Prop.h"

namespace {

constexpr uint64_t SECONDS_1601_TO_1970 = 11'644'473'600;
constexpr uint64_t SECONDS_1601_TO_2001 = SECONDS_1601_TO_1970 + 978'307'200;

IClock* ContextClock() {
    const PropContext* context = PropContextGet();
    return context ? context->GetClock() : nullptr;
}

}  // namespace

uint64_t TimeGetRealNs() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return static_cast<uint64_t>(std::chrono::duration_cast<std::chrono::nanoseconds>(now).count());
}

uint32_t TimeGetRealMs() {
    // Starts a minute before the sign changes, so that whoever compares readings in a wrong way finds out
    // soon and not after weeks.
    static const uint64_t s_startNs = TimeGetRealNs();
    return 0x7FFFFFFF - 60'000 + static_cast<uint32_t>((TimeGetRealNs() - s_startNs) / 1'000'000);
}

uint32_t TimeGetMs() {
    IClock* clock = ContextClock();
    return clock ? clock->GetMs() : TimeGetRealMs();
}

uint64_t TimeGetFileTime() {
    if (IClock* clock = ContextClock()) return clock->GetFileTime();
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return TimeUnixToFileTime(std::chrono::duration_cast<std::chrono::nanoseconds>(now).count());
}

uint32_t TimeGetSeconds() { return TimeFileTimeToSeconds(TimeGetFileTime()); }

uint32_t TimeGetMinutes() { return TimeGetSeconds() / 60; }

uint32_t TimeFileTimeToSeconds(uint64_t fileTime) {
    return static_cast<uint32_t>(fileTime / TIME_FILETIME_PER_SECOND - SECONDS_1601_TO_2001);
}

uint64_t TimeSecondsToFileTime(uint32_t seconds) {
    return (seconds + SECONDS_1601_TO_2001) * TIME_FILETIME_PER_SECOND;
}

uint64_t TimeUnixToFileTime(int64_t ns) {
    return static_cast<uint64_t>(ns / 100) + SECONDS_1601_TO_1970 * TIME_FILETIME_PER_SECOND;
}

TimeDuration TimeDurationToUnit(uint32_t seconds) {
    constexpr uint32_t lengths[] = {1, 60, 3600, 86400, 604800, 2629744, 31556926};
    int unit = TIME_UNIT_YEAR;
    while (unit > TIME_UNIT_SECOND && seconds < lengths[unit]) --unit;
    return {static_cast<ETimeUnit>(unit), seconds / lengths[unit]};
}
