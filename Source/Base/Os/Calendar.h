// File times (see Base/Rtl/Time.h) as calendar dates and back.
#pragma once

#include <cstdint>

struct OsTimeDesc {
    uint32_t year;
    uint32_t month;      // 1 to 12
    uint32_t day;        // 1 to 31
    uint32_t dayOfWeek;  // 0 is Sunday
    uint32_t hour;
    uint32_t minute;
    uint32_t second;

    bool operator==(const OsTimeDesc&) const = default;
};

OsTimeDesc OsTimeGetDesc(uint64_t fileTime);       // UTC
OsTimeDesc OsTimeGetLocalDesc(uint64_t fileTime);  // the user's time zone
// From UTC, whatever the day of the week says; 0 when there is no such date or time.
uint64_t OsTimeFromDesc(const OsTimeDesc& desc);
// Data files count days since 1900 in the low half, and minutes in the high one.
uint64_t OsTimeFromPackedDate(uint32_t packed);
