// Formats dates, times of day and durations in the player's language. Times are file times, and are shown in
// local time. Results are valid until the end of the frame.
//
//     CtlTextSetCodedText(label, ConstTimeFormatElapsed(secondsSinceLogIn));        "3 days"
#pragma once

#include "Base/Os/Locale.h"
#include "Base/Rtl/Time.h"
#include "Engine/Text/CodedString.h"

// In addition to the flags of OsTimeGetFormatFlags.
constexpr uint32_t CONST_CLOCK_UTC = 0x8;

// Includes the weekday and the month's name.
CodedView ConstTimeFormatDate(uint64_t time);
// Leaves out the year if `isYearKnown`.
CodedView ConstTimeFormatDateShort(uint64_t time, bool isYearKnown);
CodedView ConstTimeFormatClock(uint64_t time, uint32_t flags);
// "01:02:03", or "02:03" below an hour.
CodedView ConstTimeFormatDuration(uint32_t seconds);
// The duration in words.
CodedView ConstTimeFormatHoursMinutes(uint32_t seconds);
// The largest unit that fits.
CodedView ConstTimeFormatElapsed(uint32_t seconds);
CodedView ConstTimeFormatElapsedDesc(TimeDuration elapsed);
// `month` is from 1 to 12.
TextId ConstTimeGetMonthName(uint32_t month, bool isShort);
