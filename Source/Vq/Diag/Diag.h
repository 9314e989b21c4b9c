// The network diagnostics, which the log-in offers, and which the switch -diag runs in place of the game.
// They look up each configured server, connect to it and time that, and talk to nobody else. First thread
// only.
#pragma once

#include "Engine/Event/Event.h"
#include "Vq/Net/Servers/Servers.h"

constexpr const char* DiagGetLogFileName() { return "NetworkDiag.log"; }

struct DiagReport {
    std::string text;  // a paragraph for each server
    uint32_t serverCount = 0;
    uint32_t reachedCount = 0;
};
// Tests them all at once, and takes some seconds at most beside what looking up their names does.
DiagReport DiagTestServers(const NetServers& servers);

// Does that, writes the log and shows the outcome. Fails only when the settings are wrong or the log can't be
// written.
Result<void> DiagRun(const std::string& logPath);

struct DiagOutcome {
    bool hasLog = false;  // a failure is in the program's own log
    uint32_t serverCount = 0;
    uint32_t reachedCount = 0;
};
inline constexpr TEventMessage<DiagOutcome> DIAG_EVENT_DONE{310};
// The same while the program goes on. Exactly one event for each call, in place of the alert.
void DiagStart(const std::string& logPath);
