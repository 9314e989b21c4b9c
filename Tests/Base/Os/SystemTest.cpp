#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Base/Os/Calendar.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Hardware.h"
#include "Base/Os/Heap.h"
#include "Base/Os/Locale.h"
#include "Base/Os/LogSinks.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

TEST(Calendar, GoesThereAndBack) {
    const uint64_t leapDay = TimeUnixToFileTime(1'709'210'096'000'000'000);  // date -u -d @1709210096
    const OsTimeDesc desc = {2024, 2, 29, 4, 12, 34, 56};
    EXPECT_EQ(OsTimeGetDesc(leapDay), desc);
    EXPECT_EQ(OsTimeFromDesc(desc), leapDay);
    EXPECT_EQ(OsTimeFromDesc({2023, 2, 29, 0, 0, 0, 0}), 0u);
    EXPECT_EQ(OsTimeFromDesc({2024, 0, 1, 0, 0, 0, 0}), 0u);
    EXPECT_EQ(OsTimeFromDesc({2024, 4294967295, 1, 0, 0, 0, 0}), 0u);
    EXPECT_EQ(OsTimeGetDesc(OsTimeFromPackedDate(90u << 16 | 36524)), (OsTimeDesc{2000, 1, 1, 6, 1, 30, 0}));

    setenv("TZ", "XYZ-5:30", 1);
    tzset();
    EXPECT_EQ(OsTimeGetLocalDesc(leapDay), (OsTimeDesc{2024, 2, 29, 4, 18, 4, 56}));
    unsetenv("TZ");
}

TEST(Locale, PicksTheGameLanguage) {
    const struct {
        const char* locale;
        int language, territory, charset;
    } cases[] = {{"en_US.UTF-8", 0, 0, 1}, {"de", 3, -1, 1},          {"ca_ES@euro", 5, -1, 1},
                 {"zh_TW", 6, -1, 3},      {"zh_SG.UTF-8", 7, -1, 4}, {"ko_KR.UTF-8", 1, 1, 2},
                 {"C", 0, -1, 1},          {"defoo", 0, -1, 1},       {"uk_UA.UTF-8", 0, -1, 7},
                 {"el_GR", 0, -1, 0}};
    for (const auto& c : cases) {
        setenv("LC_ALL", c.locale, 1);
        EXPECT_EQ(OsGetUserLanguage(), c.language) << c.locale;
        EXPECT_EQ(OsGetUserTerritory(), c.territory) << c.locale;
        EXPECT_EQ(OsGetCodePageCharset(), c.charset) << c.locale;
    }
    unsetenv("LC_ALL");
}

// A copy of this program is replaced while it runs, by one that prints its arguments.
TEST(Exe, StartsTheNewProgramFileAtItsEnd) {
    namespace fs = std::filesystem;
    if (const char* copy = std::getenv("PROGRAM_COPY")) {
        fs::remove(copy);
        std::ofstream(copy) << "#!/bin/sh\necho started \"$@\" >&2";
        fs::permissions(copy, fs::perms::owner_all);
        ASSERT_TRUE(OsPatchRelaunch());
        ASSERT_EQ(std::system("echo ended >&2"), 0);
        return ExeFinishRelaunch({"-fps", "30"});
    }
    const std::string copy = testing::TempDir() + "program", output = copy + ".txt";
    fs::copy_file(ExeGetPath(), copy, fs::copy_options::overwrite_existing);
    const std::string command = StrPrintf(
        "PROGRAM_COPY=%s %s --gtest_filter=Exe.StartsTheNew* 2>&1 >/dev/null | cat >%s", copy, copy, output);
    ASSERT_EQ(std::system(command.c_str()), 0);
    std::stringstream text;
    text << std::ifstream(output).rdbuf();
    EXPECT_EQ(text.str(), "ended\nstarted -fps 30\n");
}

TEST(Exe, FindsTheUsersFolders) {
    setenv("XDG_DATA_HOME", "/data", 1);
    setenv("XDG_CONFIG_HOME", "not/absolute", 1);
    setenv("HOME", "/home/x", 1);
    EXPECT_EQ(InGetUserDataPath(), "/data/tessarine");
    EXPECT_EQ(InGetUserConfigPath(), "/home/x/.config/tessarine");
}

TEST(Exe, StartsProgramsWithoutAShell) {
    const std::string path = testing::TempDir() + "started $(x)";
    ASSERT_TRUE(ExeStart({"touch", path}));
    for (int tries = 0; !std::ifstream(path) && tries < 6000; ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(std::remove(path.c_str()), 0);
    EXPECT_FALSE(ExeStart({"a program that nobody has"}));
}

// This program stands for the client, which has just started again for large pages.
TEST(Heap, LeavesOthersTheTunablesThatItFound) {
    for (const std::string others : {"glibc.malloc.tcache_count=8", ""}) {
        setenv("TESSARINE_FOUND_TUNABLES", others.c_str(), 1);
        setenv("GLIBC_TUNABLES", "glibc.malloc.hugetlb=1", 1);
        HeapUseLargePages(nullptr);
        const char* left = std::getenv("GLIBC_TUNABLES");
        EXPECT_EQ(left ? left : "", others);
        EXPECT_FALSE(std::getenv("TESSARINE_FOUND_TUNABLES"));
    }
}

TEST(Hardware, IsFineHere) { EXPECT_TRUE(OsCheckHardware(0)); }

TEST(LogSinks, FileHoldsEveryLineAtOnce) {
    const std::string path = testing::TempDir() + "LogSinks.log";
    const auto sink = LogToFile(path);
    ASSERT_TRUE(sink);
    LogPrintf(LOG_ERROR, "%s is missing", "it");
    std::stringstream log;
    log << std::ifstream(path).rdbuf();
    LogRemoveSink(*sink);
    EXPECT_EQ(log.str().substr(23), " Error it is missing\n");
    std::remove(path.c_str());
    EXPECT_FALSE(LogToFile("/no folder/x.log"));
}
