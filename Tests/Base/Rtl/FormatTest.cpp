#include "Base/Rtl/Format.h"

#include <gtest/gtest.h>

#include <limits>

TEST(Format, FollowsPrintf) {
    struct Case {
        std::string got, want;
    };
    const Case cases[] = {
        {StrPrintf("%d %i %u", -5, 7, 42u), "-5 7 42"},
        {StrPrintf("%#08x|%08X|%x", 0x1234u, 0xABCu, int8_t(-1)), "0x001234|00000ABC|ff"},
        {StrPrintf("%5d|%-5d|%05d|%+d", 42, 42, -42, 42), "   42|42   |-0042|+42"},
        {StrPrintf("%.3f %g %.1e %6.2f", 3.14159, 0.5, 12345.0, -1.005f), "3.142 0.5 1.2e+04  -1.00"},
        {StrPrintf("%s|%S|%.2s|%-4s|%4s", "a", u"żó", "cut", "l", "r"), "a|żó|cu|l   |   r"},
        {StrPrintf("[%s%S]", static_cast<const char*>(nullptr), static_cast<const char16_t*>(nullptr)), "[]"},
        {StrPrintf("%c%c 100%%", 'A', u'é'), "Aé 100%"},
        {StrPrintf("%lld %zu", std::numeric_limits<int64_t>::min(), size_t(9)), "-9223372036854775808 9"},
        {StrPrintf("%f", std::numeric_limits<double>::max()).substr(0, 6), "179769"},
    };
    for (const Case& c : cases) EXPECT_EQ(c.got, c.want);
    EXPECT_EQ(StrPrintf(u"%s: %u", "ü", 3), u"ü: 3");
}
