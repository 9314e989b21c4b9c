#include "Base/Os/Crash.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Base/Os/Thread.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"

namespace {

[[gnu::noinline]] void ReadBeyondTheEnd(const TArray<int>& array) {
    LogPrintf(LOG_ERROR, "element %d", array[array.Count()]);
}

void (*volatile s_nowhere)() = nullptr;
[[gnu::noinline]] void CallNowhere() {
    s_nowhere();
    asm volatile("");  // or the call would be the function's end, and leave nothing of it on the stack
}

[[gnu::noinline]] int Recurse(volatile int* above) {
    volatile int here[1024] = {*above};
    return *above < 0 ? 0 : Recurse(here) + here[7];
}

// Runs the function in a child, which must die, and gives its report.
std::string ReportOf(void (*crash)()) {
    const std::string folder = testing::TempDir() + "Crash";
    std::filesystem::remove_all(folder);
    EXPECT_DEATH(
        {
            CrashInstall(folder + "/new/Report.log");
            EdPrintSection("Sound", "old");
            EdPrintSection("Sound", "two speakers");
            for (int i = 0; i < 5000; ++i) LogPrintf(LOG_DEBUG, "line %d", i);
            crash();
        },
        "The crash report is in .*Report.log");
    std::stringstream report;
    report << std::ifstream(folder + "/new/Report.log").rdbuf();
    std::filesystem::remove_all(folder);
    return report.str();
}

void ExpectParts(const std::string& report, std::initializer_list<const char*> parts) {
    for (const char* part : parts)
        EXPECT_NE(report.find(part), report.npos) << part << " in\n" << report.substr(0, 3000);
}

}  // namespace

TEST(Crash, ReportOfAnAssertionLeadsToTheLine) {
    const std::string report = ReportOf([] { ReadBeyondTheEnd({1, 2}); });
    ExpectParts(report,
                {"Assertion: index < Count()\nPlace:     Source/Base/Rtl/Array.h:",
                 "Tests/Base/Os/CrashTest.cpp:17  ReadBeyondTheEnd\n", "*--> Sound <--*\ntwo speakers\n",
                 "line 4999\n", "*--> System <--*\nSystem:    Linux"});
    EXPECT_EQ(report.find("old"), report.npos);
    // An assertion ends in an abort, which must not add a report of its own.
    EXPECT_EQ(report.find("Signal"), report.npos);
}

TEST(Crash, ReportsWhatTheProcessorRefuses) {
    ExpectParts(ReportOf(CallNowhere), {"Signal:    11", "CallNowhere", "CrashTest.cpp:"});
    ExpectParts(ReportOf([] {
                    ExeThreadCreate("Deep", [](const std::stop_token&) {
                        volatile int start = 0;
                        Recurse(&start);
                    });
                }),
                {"Signal:    11", "Thread:    Deep", "Recurse"});
}
