// Dates, times of day and durations as texts in the player's language. Times are file times, shown in the
// local time zone. The results live until the end of the frame, as all of the text module's do.
//
//     CtlTextSetCodedText(label, ConstTimeFormatElapsed(secondsSinceLogIn));        "3 days"
#pragma once

#include "Base/Os/Locale.h"
#include "Base/Rtl/Time.h"
#include "Engine/Text/CodedString.h"

// Beside the flags of OsTimeGetFormatFlags.
constexpr uint32_t CONST_CLOCK_UTC = 0x8;

// With the weekday and the month's name.
CodedView ConstTimeFormatDate(uint64_t time);
// A known year is left out.
CodedView ConstTimeFormatDateShort(uint64_t time, bool isYearKnown);
CodedView ConstTimeFormatClock(uint64_t time, uint32_t flags);
// 01:02:03, and without the hours under one hour.
CodedView ConstTimeFormatDuration(uint32_t seconds);
// In words.
CodedView ConstTimeFormatHoursMinutes(uint32_t seconds);
// In the largest unit that fits.
CodedView ConstTimeFormatElapsed(uint32_t seconds);
CodedView ConstTimeFormatElapsedDesc(TimeDuration elapsed);
// From 1 to 12.
TextId ConstTimeGetMonthName(uint32_t month, bool isShort);
