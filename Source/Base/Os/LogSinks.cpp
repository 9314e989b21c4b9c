#include "Base/Os/LogSinks.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <memory>

#include "Base/Os/Calendar.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr const char* SEVERITY_NAMES[LOG_SEVERITIES] = {"Debug", "Perf", "Error", "Error", "Fatal"};

// Of the machine, since a context's time may be that of a recording.
std::string Now() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    const int64_t ns = std::chrono::duration_cast<std::chrono::nanoseconds>(now).count();
    const OsTimeDesc time = OsTimeGetLocalDesc(TimeUnixToFileTime(ns));
    return StrPrintf("%04u-%02u-%02u %02u:%02u:%02u.%03d", time.year, time.month, time.day, time.hour,
                     time.minute, time.second, ns / 1'000'000 % 1000);
}

// One call, so that lines of several processes don't mix. A full disk costs lines, and nothing else.
void WriteLine(int file, const std::string& line) {
    [[maybe_unused]] auto n = write(file, line.data(), line.size());
}

}  // namespace

Result<int> LogToFile(const std::string& path) {
    const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0600);
    if (descriptor < 0) return Fail("can't write the log %s: %s", path, std::strerror(errno));
    const std::shared_ptr<const int> file(new int(descriptor), [](const int* d) {
        close(*d);
        delete d;
    });
    return LogAddSink([file](ELogSeverity severity, std::string_view line) {
        WriteLine(*file, StrPrintf("%s %-5s %s\n", Now(), SEVERITY_NAMES[severity], line));
    });
}

int LogToTerminal(ELogSeverity least) {
    return LogAddSink([least](ELogSeverity severity, std::string_view line) {
        if (severity < least) return;
        WriteLine(STDERR_FILENO, StrPrintf("%-5s %s\n", SEVERITY_NAMES[severity], line));
    });
}
