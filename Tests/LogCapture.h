// Collects what is logged while it lives.
#pragma once

#include <string>
#include <utility>

#include "Base/Rtl/Log.h"

class CLogCapture {
public:
    explicit CLogCapture(ELogSeverity least = LOG_DEBUG) : m_least(least) {}
    CLogCapture(const CLogCapture&) = delete;
    CLogCapture& operator=(const CLogCapture&) = delete;
    ~CLogCapture() { LogRemoveSink(m_sink); }

    // The lines since the last call, each with its end.
    std::string Take() { return std::exchange(m_lines, {}); }

private:
    std::string m_lines;
    const ELogSeverity m_least;
    int m_sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= m_least) (m_lines += line) += '\n';
    });
};
