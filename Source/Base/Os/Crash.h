// The crash report. A failed assertion, a fatal signal or lack of memory appends one to a file before the
// process dumps its core: what happened and where, the stack, what modules have to say, the latest lines of
// the log and the machine. People send these reports, so nothing in them may be secret: keep passwords, keys
// and what players write to each other out of sections and log lines.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

// Call it on the first thread, early. Makes the file's folder.
void CrashInstall(const std::string& reportPath);

// Keeps a text for the report, in place of an earlier one with the same title.
void EdPrintSection(std::string_view title, std::string_view text);

// Gives the thread a second stack for as long as the object lives, since a report of a stack overflow needs
// room. ExeThreadCreate does this for its threads.
class CrashThreadStack {
public:
    CrashThreadStack();
    ~CrashThreadStack();
    CrashThreadStack(const CrashThreadStack&) = delete;
    CrashThreadStack& operator=(const CrashThreadStack&) = delete;

private:
    struct Stacks;
    std::unique_ptr<Stacks> m_stacks;
};
