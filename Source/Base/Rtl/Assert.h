// Assertions guard against callers' mistakes. They stay on in every build, and a failed one is fatal: the
// operating-system layer writes the crash report and the process ends. Bad data from outside is never an
// assertion: it is a Result (see Result.h).
#pragma once

// Ends the process after handing the failure to the handler, if there is one.
[[noreturn]] void EdAssertFailed(const char* expression, const char* file, int line);

// The crash reporter registers itself here. The handler may return; the process ends all the same.
using AssertHandler = void (*)(const char* expression, const char* file, int line);
void AssertSetHandler(AssertHandler handler);

#define ASSERT(expression) \
    (__builtin_expect(!!(expression), 1) ? (void)0 : EdAssertFailed(#expression, __FILE__, __LINE__))

// For the default branch of a switch that names every valid case.
#define ASSERT_NO_CASE(variable) \
    EdAssertFailed("No valid case for switch variable '" #variable "'", __FILE__, __LINE__)
