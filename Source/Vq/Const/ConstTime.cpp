#include "Vq/Const/ConstTime.h"

#include "Base/Os/Calendar.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/Assets.h"

namespace {

constexpr uint32_t DAYS = 7, MONTHS = 12;
constexpr TextId s_unitStrs[] = {TEXT_TIME_SECOND, TEXT_TIME_MINUTE, TEXT_TIME_HOUR, TEXT_TIME_DAY,
                                 TEXT_TIME_WEEK,   TEXT_TIME_MONTH,  TEXT_TIME_YEAR};

std::u16string TwoDigits(uint32_t number) { return StrPrintf(u"%02u", number); }

}  // namespace

CodedView ConstTimeFormatDate(uint64_t time) {
    const OsTimeDesc date = OsTimeGetLocalDesc(time);
    ASSERT(date.dayOfWeek < DAYS);
    return TextEncodeId(TEXT_TIME_DATE, TextEncodeId(TEXT_TIME_SUNDAY + date.dayOfWeek), TextAt(2, date.day),
                        TextAt(3, TextEncodeId(ConstTimeGetMonthName(date.month, false))),
                        TextAt(4, date.year));
}

CodedView ConstTimeFormatDateShort(uint64_t time, bool isYearKnown) {
    const OsTimeDesc date = OsTimeGetLocalDesc(time);
    return TextEncodeId(isYearKnown ? TEXT_TIME_DATE_NO_YEAR.id : TEXT_TIME_DATE_SHORT.id,
                        TextAt(2, date.day), TextAt(3, date.month), TextAt(4, date.year));
}

CodedView ConstTimeFormatClock(uint64_t time, uint32_t flags) {
    const bool use24 = flags & TIME_FORMAT_24_HOURS, showAmPm = flags & TIME_FORMAT_AM_PM;
    ASSERT(!showAmPm || !use24);
    const OsTimeDesc clock = flags & CONST_CLOCK_UTC ? OsTimeGetDesc(time) : OsTimeGetLocalDesc(time);
    const uint32_t shown = use24 ? clock.hour : (clock.hour + 11) % 12 + 1;
    const std::u16string hour = flags & TIME_FORMAT_LEADING_ZERO ? TwoDigits(shown) : StrPrintf(u"%u", shown);
    return TextEncodeId(showAmPm ? TEXT_TIME_CLOCK_AM_PM.id : TEXT_TIME_CLOCK.id, hour,
                        TwoDigits(clock.minute), TextEncodeId(clock.hour < 12 ? TEXT_TIME_AM : TEXT_TIME_PM));
}

CodedView ConstTimeFormatDuration(uint32_t seconds) {
    const std::u16string minutes = TwoDigits(seconds % 3600 / 60), rest = TwoDigits(seconds % 60);
    if (seconds < 3600) return TextEncodeId(TEXT_TIME_DURATION_SHORT, TextAt(2, minutes), TextAt(3, rest));
    return TextEncodeId(TEXT_TIME_DURATION, TwoDigits(seconds / 3600), minutes, rest);
}

CodedView ConstTimeFormatHoursMinutes(uint32_t seconds) {
    return TextEncodeId(TEXT_TIME_HOURS_MINUTES, seconds / 3600, TextEncodeId(TEXT_TIME_HOUR),
                        seconds % 3600 / 60, TextEncodeId(TEXT_TIME_MINUTE));
}

CodedView ConstTimeFormatElapsed(uint32_t seconds) {
    return ConstTimeFormatElapsedDesc(TimeDurationToUnit(seconds));
}

CodedView ConstTimeFormatElapsedDesc(TimeDuration elapsed) {
    ASSERT(elapsed.unit < std::size(s_unitStrs));
    return TextEncodeId(TEXT_TIME_ELAPSED, elapsed.count, TextEncodeId(s_unitStrs[elapsed.unit]));
}

TextId ConstTimeGetMonthName(uint32_t month, bool isShort) {
    ASSERT(month && month <= MONTHS);
    return (isShort ? TEXT_TIME_JAN : TEXT_TIME_JANUARY) + month - 1;
}
