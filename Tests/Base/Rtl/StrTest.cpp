#include "Base/Rtl/Str.h"

#include <gtest/gtest.h>

#include <ctime>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Result.h"

TEST(Str, Utf8BothWays) {
    const std::u16string text = u"aé漢\U0001F600";
    EXPECT_EQ(StrToUtf8(text), "aé漢😀");
    EXPECT_EQ(StrFromUtf8("aé漢😀"), text);
    // Cut, overlong, surrogate and stray bytes each become a replacement character and lose nothing else.
    EXPECT_EQ(StrFromUtf8("x\xE6\xBC"), u"x\uFFFD");
    EXPECT_EQ(StrFromUtf8("\xC0\x80y"), u"\uFFFD\uFFFDy");
    EXPECT_EQ(StrFromUtf8("\xED\xA0\x80z").back(), u'z');
    EXPECT_EQ(StrToUtf8(std::u16string{0xD800, u'a'}), "\uFFFDa");
}

TEST(Str, Numbers) {
    struct Case {
        const char* text;
        int base;
        std::optional<uint32_t> value;
        const char* rest;
    };
    const Case cases[] = {
        {"123abc", 10, 123, "abc"},
        {"0x1F,", 0, 31, ","},
        {"017", 0, 15, ""},
        {"0", 0, 0, ""},
        {"0xg", 0, 0, "xg"},
        {"", 10, {}, ""},
        {"-1", 10, {}, "-1"},
        {"4294967295", 10, UINT32_MAX, ""},
        {"4294967296", 10, {}, "4294967296"},
    };
    for (const Case& c : cases) {
        std::string_view text = c.text;
        EXPECT_EQ(StrToUnsigned(text, c.base), c.value) << c.text;
        EXPECT_EQ(text, c.rest) << c.text;
    }
}

TEST(Str, CaseAndBlanks) {
    EXPECT_EQ(StrLower(u"ÀB[z"), u"Àb[z");
    EXPECT_EQ(StrTrim(" \ta b\r\n"), "a b");
    EXPECT_EQ(StrTrim(" \t"), "");
    EXPECT_EQ(StrTrim(u"--x-", u"-"), u"x");
}

TEST(Str, OneLineIsLeftOfWhatOthersWrote) {
    const std::pair<std::u16string, const char*> cases[] = {
        {u"hi\nAda: a\u0085b\u2028c\u2029d\te\rf", "hi Ada: a b c d e f"},
        {u"\u202Egold\u202C \u2067x\u2069\u061C\u200E\u200F", "gold x"},
        {u"\x1B[1mé\x7F—\u3000漢😀\x9B", "[1mé—　漢😀"},
        {u"\x07", ""},
    };
    for (auto [text, line] : cases) {
        text.resize(StrFlatten(text));
        EXPECT_EQ(StrToUtf8(text), line);
    }
}

TEST(Str, TokensHonourQuotes) {
    std::u16string_view text = u"  say \"two words\" end";
    EXPECT_EQ(StrTokenize(text, u" "), u"say");
    EXPECT_EQ(StrTokenize(text, u" "), u"two words");
    EXPECT_EQ(StrTokenize(text, u" "), u"end");
    EXPECT_EQ(StrTokenize(text, u" "), std::nullopt);
}

TEST(ByteCursor, NeverReadsPastTheEnd) {
    ByteWriter writer;
    writer.Write(uint32_t(7));
    writer.WriteString(u"hi");
    writer.Write(uint8_t(1));
    const ByteArray bytes = writer.Take();
    ByteCursor cursor(bytes);
    EXPECT_EQ(cursor.Read<uint32_t>(), 7u);
    EXPECT_EQ(cursor.ReadString<char16_t>(), u"hi");
    EXPECT_EQ(cursor.Read<uint16_t>(), std::nullopt);
    EXPECT_EQ(cursor.ReadString<char16_t>(), std::nullopt);
    EXPECT_FALSE(cursor.ReadArray<uint32_t>(UINT64_MAX / 2));
    EXPECT_EQ(cursor.Remaining(), 1u);
}

TEST(Log, ReachesSinksAndThrottles) {
    std::vector<std::string> lines;
    const int sink = LogAddSink([&](ELogSeverity, std::string_view line) { lines.emplace_back(line); });
    LogPrintf(LOG_ERROR, "file %#08x", 5);
    for (int i = 0; i < 5; ++i) LogPrintfThrottled(LOG_PERF, "again");
    LogPrintf(LOG_DEBUG, "%s", std::string(LOG_LINE_MAX - 1, 'x') + "é");
    LogPrintf(LOG_ERROR, "no file %s:\n\té",
              "\x1b]52;c;bHM=\a\u009b2J");  // would fill a terminal's clipboard
    LogRemoveSink(sink);
    LogPrintf(LOG_ERROR, "nobody hears");
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[0], "file 0x000005");
    EXPECT_NE(lines[1].find("StrTest.cpp("), std::string::npos);
    EXPECT_EQ(lines[2], std::string(LOG_LINE_MAX - 1, 'x'));  // no half character
    EXPECT_EQ(lines[3], "no file ?]52;c;bHM=??2J:\n\té");
}

TEST(Log, ThrottlesAFloodOfDifferentLinesQuickly) {
    const std::clock_t start = std::clock();
    for (int i = 0; i < 30'000; ++i) LogPrintfThrottled(LOG_PERF, "bad record %d", i);
    EXPECT_LT(std::clock() - start, 2 * CLOCKS_PER_SEC);
}

TEST(Result, CarriesItsFailure) {
    auto parse = [](int v) -> Result<int> {
        if (v < 0) return FailCode(3, "%d is negative", v);
        return v * 2;
    };
    EXPECT_EQ(*parse(4), 8);
    EXPECT_EQ(parse(-1).Error(), "-1 is negative");
    EXPECT_EQ(parse(-1).ErrorCode(), 3);
}
