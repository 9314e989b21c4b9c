// Clocks. Code asks TimeGetMs, which the current context may answer itself: a test turns its clock by hand,
// and a played-back recording brings the times of the recorded session.
#pragma once

#include <cstdint>

// Milliseconds that wrap: compare two readings by their difference.
uint32_t TimeGetMs();
// 100-nanosecond units since 1601, UTC.
uint64_t TimeGetFileTime();
// Since 2001, UTC, as are all seconds and minutes that servers and data files name.
uint32_t TimeGetSeconds();
uint32_t TimeGetMinutes();

constexpr uint64_t TIME_FILETIME_PER_SECOND = 10'000'000;
uint32_t TimeFileTimeToSeconds(uint64_t fileTime);
uint64_t TimeSecondsToFileTime(uint32_t seconds);
uint64_t TimeUnixToFileTime(int64_t ns);  // nanoseconds since 1970, as the system counts

// A duration in its largest whole unit. A larger unit always means a longer duration.
enum ETimeUnit : uint8_t {
    TIME_UNIT_SECOND,
    TIME_UNIT_MINUTE,
    TIME_UNIT_HOUR,
    TIME_UNIT_DAY,
    TIME_UNIT_WEEK,
    TIME_UNIT_MONTH,
    TIME_UNIT_YEAR,
};
struct TimeDuration {
    ETimeUnit unit;
    uint32_t count;
};
TimeDuration TimeDurationToUnit(uint32_t seconds);

// Where a context takes its time from.
class IClock {
public:
    virtual ~IClock() = default;
    virtual uint32_t GetMs() = 0;
    virtual uint64_t GetFileTime() = 0;
};

// The machine's own clocks, whatever the context says: for measuring, throttling and waiting.
uint32_t TimeGetRealMs();
uint64_t TimeGetRealNs();
