// The log. A line goes to each registered sink: the log file, the terminal, the crash report's memory of
// recent lines. Any thread may log.
#pragma once

#include <functional>
#include <string_view>

#include "Base/Rtl/Format.h"

enum ELogSeverity {
    LOG_DEBUG,
    LOG_PERF,
    LOG_ERROR,
    LOG_PLAYER,  // an error that the player can act on: the terminal shows it without -log too
    LOG_FATAL,
    LOG_SEVERITIES,
};

constexpr size_t LOG_LINE_MAX = 1024;  // bytes; longer lines are cut
constexpr size_t LOG_SINKS_MAX = 4;

// Sinks are called one at a time. The line is UTF-8 without its end of line.
using LogSink = std::function<void(ELogSeverity severity, std::string_view line)>;
int LogAddSink(LogSink sink);
void LogRemoveSink(int sink);

void LogWrite(ELogSeverity severity, std::string_view line);
// False when the same text came from the same place within the last 10 seconds.
bool LogThrottle(const char* file, int line, std::string_view text);

template <class... Args>
void LogPrintf(ELogSeverity severity, FormatText<Args...> format, const Args&... args) {
    LogWrite(severity, StrPrintf(format, args...));
}

// For what a frame or a bad file could repeat without end. The line names its place in the source.
template <class... Args>
void LogPrintfThrottled(ELogSeverity severity, FormatText<Args...> format, const Args&... args) {
    const std::string text = StrPrintf(format, args...);
    if (LogThrottle(format.file, format.line, text))
        LogWrite(severity, StrPrintf("%s(%d): %s", format.file, format.line, text));
}
