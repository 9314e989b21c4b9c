#include "Base/Rtl/Assert.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>

static std::atomic<AssertHandler> s_handler;

void AssertSetHandler(AssertHandler handler) { s_handler = handler; }

void EdAssertFailed(const char* expression, const char* file, int line) {
    // An assertion that fails inside the handler must not call it again.
    static thread_local bool s_failing = false;
    if (!s_failing) {
        s_failing = true;
        std::fprintf(stderr, "%s:%d: assertion failed: %s\n", file, line, expression);
        if (const AssertHandler handler = s_handler) handler(expression, file, line);
    }
    std::abort();
}
