#include "Base/Os/Calendar.h"
#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Text/TextFixture.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Const/ConstTime.h"

using ConstTime = TextTest;

TEST_F(ConstTime, ReadsAsPeopleWriteIt) {
    const CContentArchive content;
    ConstTextRegisterFiles();
    setenv("TZ", "UTC", 1);
    const uint64_t time = OsTimeFromDesc({2024, 2, 29, 0, 0, 5, 0});
    const std::pair<CodedView, const char*> cases[] = {
        {ConstTimeFormatDate(time), "Thursday, 29 February 2024"},
        {ConstTimeFormatDateShort(time, true), "29/2"},
        {ConstTimeFormatClock(time, TIME_FORMAT_AM_PM), "12:05 am"},
        {ConstTimeFormatClock(time, TIME_FORMAT_24_HOURS | TIME_FORMAT_LEADING_ZERO), "00:05"},
        {ConstTimeFormatDuration(59), "00:59"},
        {ConstTimeFormatDuration(3600), "01:00:00"},
        {ConstTimeFormatHoursMinutes(3720), "1 hour and 2 minutes"},
        {ConstTimeFormatElapsed(3 * 86'400), "3 days"},
    };
    for (const auto& [coded, text] : cases) EXPECT_EQ(StrToUtf8(Decode(coded)), text);
    EXPECT_EQ(m_log, "");
}
