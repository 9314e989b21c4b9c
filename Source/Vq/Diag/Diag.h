// The network diagnostics. The log-in screen offers them, and -diag runs them instead of the game. They look
// up each configured server, connect to it, and measure the time. First thread only.
#pragma once

#include "Engine/Event/Event.h"
#include "Vq/Net/Servers/Servers.h"

constexpr const char* DiagGetLogFileName() { return "NetworkDiag.log"; }

struct DiagReport {
    std::string text;  // a paragraph for each server
    uint32_t serverCount = 0;
    uint32_t reachedCount = 0;
};
// Tests all servers at once. Takes some seconds at most, apart from looking up their names.
DiagReport DiagTestServers(const NetServers& servers);

// Tests the servers, writes the log and shows the result. Fails only if the settings are wrong or the log
// can't be written.
Result<void> DiagRun(const std::string& logPath);

struct DiagOutcome {
    bool hasLog = false;  // any failure is in the program's own log
    uint32_t serverCount = 0;
    uint32_t reachedCount = 0;
};
inline constexpr TEventMessage<DiagOutcome> DIAG_EVENT_DONE{310};
// Like DiagRun, but in the background. Each call ends in one DIAG_EVENT_DONE instead of an alert.
void DiagStart(const std::string& logPath);
