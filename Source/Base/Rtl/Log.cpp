#include "Base/Rtl/Log.h"

#include <algorithm>
#include <array>
#include <mutex>
#include <unordered_map>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr uint32_t THROTTLE_MS = 10'000;
constexpr size_t THROTTLE_LINES_MAX = 1024;

// Recursive, because a sink may log what is wrong with itself.
std::recursive_mutex s_mutex;
std::array<LogSink, LOG_SINKS_MAX> s_sinks;
std::unordered_map<std::string, uint32_t> s_throttled;  // place and text, when last let through

// A terminal obeys control characters, and a line may quote what somebody else has written.
std::string ReplaceControls(std::string_view line) {
    std::u16string text = StrFromUtf8(line);
    const auto isControl = [](char16_t c) {
        return (c < u' ' && c != u'\n' && c != u'\t') || (c >= 0x7F && c < 0xA0);
    };
    std::ranges::replace_if(text, isControl, u'?');
    return StrToUtf8(text);
}

}  // namespace

int LogAddSink(LogSink sink) {
    std::lock_guard lock(s_mutex);
    for (size_t i = 0; i < s_sinks.size(); ++i) {
        if (s_sinks[i]) continue;
        s_sinks[i] = std::move(sink);
        return static_cast<int>(i);
    }
    EdAssertFailed("too many log sinks", __FILE__, __LINE__);
}

void LogRemoveSink(int sink) {
    std::lock_guard lock(s_mutex);
    ASSERT(sink >= 0 && static_cast<size_t>(sink) < LOG_SINKS_MAX);
    s_sinks[static_cast<size_t>(sink)] = nullptr;
}

void LogWrite(ELogSeverity severity, std::string_view line) {
    ASSERT(severity >= 0 && severity < LOG_SEVERITIES);
    if (line.size() > LOG_LINE_MAX) {
        line = line.substr(0, LOG_LINE_MAX);
        // Not in the middle of a character.
        while (!line.empty() && (line.back() & 0x80)) {
            const bool lead = (line.back() & 0x40) != 0;
            line.remove_suffix(1);
            if (lead) break;
        }
    }
    const std::string text = ReplaceControls(line);
    std::lock_guard lock(s_mutex);
    for (const LogSink& sink : s_sinks)
        if (sink) sink(severity, text);
}

bool LogThrottle(const char* file, int line, std::string_view text) {
    const uint32_t now = TimeGetRealMs();
    std::lock_guard lock(s_mutex);
    // Forgetting everything lets a few lines through again, but costs little where each line is a new one.
    if (s_throttled.size() >= THROTTLE_LINES_MAX) s_throttled.clear();
    const auto [entry, isNew] = s_throttled.try_emplace(StrPrintf("%s(%d)%s", file, line, text), now);
    if (!isNew && now - entry->second < THROTTLE_MS) return false;
    entry->second = now;
    return true;
}
