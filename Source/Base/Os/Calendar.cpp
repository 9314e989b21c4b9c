#include "Base/Os/Calendar.h"

#include <chrono>
#include <ctime>

#include "Base/Rtl/Time.h"

using std::chrono::sys_days;
using std::chrono::year_month_day;

namespace {

constexpr uint64_t SECONDS_PER_DAY = 86400;
constexpr sys_days FILE_TIME_START = sys_days(std::chrono::year(1601) / 1 / 1);
constexpr sys_days PACKED_DATE_START = sys_days(std::chrono::year(1900) / 1 / 1);
constexpr uint32_t YEAR_MAX = 30827;  // the last whole one of which every file time is below 2^63

uint64_t FromDays(sys_days days, uint64_t seconds) {
    const auto count = static_cast<uint64_t>((days - FILE_TIME_START).count());
    return (count * SECONDS_PER_DAY + seconds) * TIME_FILETIME_PER_SECOND;
}

}  // namespace

OsTimeDesc OsTimeGetDesc(uint64_t fileTime) {
    const uint64_t seconds = fileTime / TIME_FILETIME_PER_SECOND;
    const sys_days day = FILE_TIME_START + std::chrono::days(seconds / SECONDS_PER_DAY);
    const year_month_day date(day);
    const auto ofDay = static_cast<uint32_t>(seconds % SECONDS_PER_DAY);
    return {static_cast<uint32_t>(static_cast<int>(date.year())),
            static_cast<unsigned>(date.month()),
            static_cast<unsigned>(date.day()),
            std::chrono::weekday(day).c_encoding(),
            ofDay / 3600,
            ofDay / 60 % 60,
            ofDay % 60};
}

OsTimeDesc OsTimeGetLocalDesc(uint64_t fileTime) {
    constexpr int64_t unixStart = (sys_days() - FILE_TIME_START).count() * int64_t(SECONDS_PER_DAY);
    const time_t seconds = static_cast<int64_t>(fileTime / TIME_FILETIME_PER_SECOND) - unixStart;
    tm local;
    if (!localtime_r(&seconds, &local)) return OsTimeGetDesc(fileTime);
    return {static_cast<uint32_t>(local.tm_year + 1900), static_cast<uint32_t>(local.tm_mon + 1),
            static_cast<uint32_t>(local.tm_mday),        static_cast<uint32_t>(local.tm_wday),
            static_cast<uint32_t>(local.tm_hour),        static_cast<uint32_t>(local.tm_min),
            static_cast<uint32_t>(local.tm_sec)};
}

uint64_t OsTimeFromDesc(const OsTimeDesc& desc) {
    if (desc.year < 1601 || desc.year > YEAR_MAX || desc.month > 12 || desc.day > 31 || desc.hour > 23 ||
        desc.minute > 59 || desc.second > 59)
        return 0;
    const year_month_day date = std::chrono::year(static_cast<int>(desc.year)) /
                                static_cast<int>(desc.month) / static_cast<int>(desc.day);
    return date.ok() ? FromDays(date, desc.hour * 3600 + desc.minute * 60 + desc.second) : 0;
}

uint64_t OsTimeFromPackedDate(uint32_t packed) {
    return FromDays(PACKED_DATE_START + std::chrono::days(packed & 0xFFFF), (packed >> 16) * 60);
}
