#include "Base/Os/Crash.h"

#include <backtrace.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <pthread.h>
#include <sys/utsname.h>
#include <ucontext.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fstream>
#include <map>
#include <mutex>
#include <new>
#include <thread>

#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"

// The report is written by a thread whose heap may be broken or locked, so everything below Report() and
// Handle... allocates nothing: it prints through a fixed buffer and reads what was prepared before.
namespace {

constexpr int SIGNALS[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
constexpr unsigned REPORT_SECONDS_MAX = 30;
constexpr int FRAMES_MAX = 100;

std::string s_path;
backtrace_state* s_symbols;
std::atomic<pid_t> s_reporter;  // the thread that writes the report, or has written it
int s_file = -1;

std::mutex s_sectionMutex;
std::map<std::string, std::string, std::less<>> s_sections;

// The latest lines of the log, in a ring.
char s_lines[32 * 1024];
std::atomic<size_t> s_linesEnd;  // counts on without wrapping

void KeepLine(std::string_view text) {
    size_t end = s_linesEnd;
    for (const char c : text) s_lines[end++ % sizeof(s_lines)] = c;
    s_lines[end++ % sizeof(s_lines)] = '\n';
    s_linesEnd = end;
}

void Write(const char* text, size_t length) {
    while (length) {
        const ssize_t written = write(s_file, text, length);
        if (written <= 0) return;
        text += written;
        length -= static_cast<size_t>(written);
    }
}

[[gnu::format(printf, 1, 2)]] void Print(const char* format, ...) {
    char text[2048];
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(text, sizeof(text), format, arguments);
    va_end(arguments);
    if (length > 0) Write(text, std::min(static_cast<size_t>(length), sizeof(text) - 1));
}

void PrintTitle(const char* title) { Print("\n*--> %s <--*\n", title); }

// Turns _ZN3Foo3BarEi into Foo::Bar, which the library's own function can't do without the heap. What it
// doesn't understand stays as it is.
void PrintFunction(const char* name) {
    const char* at = name;
    const bool isCoded = name[0] == '_' && name[1] == 'Z';
    if (isCoded) at += 2;
    const bool isNested = isCoded && *at == 'N';
    if (isNested) at += 1 + std::strspn(at + 1, "KVrRO");
    const char* separator = "";
    if (isCoded && at[0] == 'S' && at[1] == 't') {
        Print("std");
        separator = "::";
        at += 2;
    }
    if (!isCoded || *at < '1' || *at > '9') return Print("%s%.100s", separator, isCoded ? at : name);
    do {
        char* part;
        const size_t length = std::strtoul(at, &part, 10);
        if (std::strncmp(part, "_GLOBAL__N", 10) != 0) {
            Print("%s%.*s", separator, static_cast<int>(std::min<size_t>(length, 100)), part);
            separator = "::";
        }
        at = part + strnlen(part, length);
    } while (isNested && *at >= '1' && *at <= '9');
}

int PrintFrame(void* count, uintptr_t address, const char* file, int line, const char* function) {
    if (address == ~uintptr_t(0)) return 0;  // the end of the stack
    int& index = *static_cast<int*>(count);
    Print("%3d  ", index);
    Dl_info info{};
    if (function) {
        Print("%s:%d  ", file ? file : "?", line);
        PrintFunction(function);
    } else if (dladdr(reinterpret_cast<void*>(address), &info)) {
        Print("%s+0x%lx  ", info.dli_fname, address - reinterpret_cast<uintptr_t>(info.dli_fbase));
        if (info.dli_sname) PrintFunction(info.dli_sname);
    } else {
        Print("0x%lx", address);
    }
    Print("\n");
    return ++index >= FRAMES_MAX;
}

void PrintStack() {
    PrintTitle("Stack");
    int count = 0;
    const auto ignoreError = [](void*, const char*, int) {};
    backtrace_full(s_symbols, 2, PrintFrame, ignoreError, &count);
}

void PrintLog() {
    PrintTitle("Log");
    const size_t end = s_linesEnd;
    size_t at = end > sizeof(s_lines) ? end - sizeof(s_lines) : 0;
    if (at)  // in the middle of a line
        while (at < end && s_lines[at++ % sizeof(s_lines)] != '\n') continue;
    while (at < end) {
        const size_t from = at % sizeof(s_lines);
        const size_t length = std::min(end - at, sizeof(s_lines) - from);
        Write(s_lines + from, length);
        at += length;
    }
}

void PrintSections() {
    // Another thread may hold the lock for a moment; this one may hold it for ever.
    for (int tries = 0; !s_sectionMutex.try_lock(); ++tries) {
        if (tries == 100) return Print("\nThe sections were being changed.\n");
        usleep(1000);
    }
    for (const auto& [title, text] : s_sections) {
        PrintTitle(title.c_str());
        Write(text.data(), text.size());
        if (!text.ends_with('\n')) Print("\n");
    }
    s_sectionMutex.unlock();
}

// False when this thread has written a report already. When another one is at it, waits for the end.
bool BeginReport() {
    pid_t reporter = 0;
    if (!s_reporter.compare_exchange_strong(reporter, gettid())) {
        while (reporter != gettid()) pause();
        return false;
    }
    // Should the report hang, the core dump is still worth having.
    std::signal(SIGALRM, [](int) {
        std::signal(SIGABRT, SIG_DFL);
        std::abort();
    });
    alarm(REPORT_SECONDS_MAX);

    s_file = open(s_path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (s_file < 0) s_file = STDERR_FILENO;
    PrintTitle("Crash");
    const time_t now = time(nullptr);
    tm utc;
    gmtime_r(&now, &utc);
    Print("Time:      %04d-%02d-%02d %02d:%02d:%02d UTC\n", utc.tm_year + 1900, utc.tm_mon + 1, utc.tm_mday,
          utc.tm_hour, utc.tm_min, utc.tm_sec);
    char thread[16] = "";
    pthread_getname_np(pthread_self(), thread, sizeof(thread));
    Print("Build:     %u\nThread:    %s\n", ProgramGetBuild(), thread);
    return true;
}

void FinishReport() {
    PrintStack();
    PrintSections();
    PrintLog();
    if (s_file == STDERR_FILENO) return;
    close(s_file);
    s_file = STDERR_FILENO;
    Print("The crash report is in %s\n", s_path.c_str());
}

void HandleAssertion(const char* expression, const char* file, int line) {
    if (!BeginReport()) return;
    Print("Assertion: %s\nPlace:     %s:%d\n", expression, file, line);
    FinishReport();
}

void HandleSignal(int signal, siginfo_t* info, void* context) {
    if (BeginReport()) {
        auto& registers = static_cast<ucontext_t*>(context)->uc_mcontext.gregs;
        const auto before = {registers[REG_RIP], registers[REG_RSP]};
        Print("Signal:    %d, %s\nAddress:   %p\nCode at:   0x%llx\n", signal, sigdescr_np(signal),
              signal == SIGABRT ? nullptr : info->si_addr, registers[REG_RIP]);
        // The stack can't be followed from a call to nowhere, but from where that call would return to.
        if (signal == SIGSEGV && registers[REG_RIP] == reinterpret_cast<greg_t>(info->si_addr)) {
            registers[REG_RIP] = *reinterpret_cast<greg_t*>(registers[REG_RSP]);
            registers[REG_RSP] += sizeof(greg_t);
        }
        FinishReport();
        registers[REG_RIP] = before.begin()[0];
        registers[REG_RSP] = before.begin()[1];
    }
    // Going back repeats the fault, which now dumps the core as it was; a signal that was sent is sent again.
    std::signal(signal, SIG_DFL);
    if (info->si_code <= 0) raise(signal);
}

std::string DescribeSystem() {
    utsname system{};
    uname(&system);
    std::string processor, line;
    for (std::ifstream file("/proc/cpuinfo"); processor.empty() && std::getline(file, line);)
        if (line.starts_with("model name"))
            processor = line.substr(std::min(line.find(": ") + 2, line.size()));
    return StrPrintf("System:    %s %s %s\nProcessor: %u × %s\nMemory:    %u MiB\n", system.sysname,
                     system.release, system.machine, std::thread::hardware_concurrency(), processor,
                     ExeMemGetStatus().physicalMiB);
}

}  // namespace

struct CrashThreadStack::Stacks {
    stack_t previous;
    std::byte memory[128 * 1024];  // costs nothing until it is used
};

CrashThreadStack::CrashThreadStack() : m_stacks(std::make_unique_for_overwrite<Stacks>()) {
    stack_t stack{};
    stack.ss_sp = m_stacks->memory;
    stack.ss_size = sizeof(m_stacks->memory);
    sigaltstack(&stack, &m_stacks->previous);
}

CrashThreadStack::~CrashThreadStack() { sigaltstack(&m_stacks->previous, nullptr); }

void CrashInstall(const std::string& reportPath) {
    s_path = reportPath;
    if (const auto made = PathCreateDirectory(std::string(PathRemoveFileName(reportPath))); !made)
        LogPrintf(LOG_PLAYER, "there will be no crash reports: %s", made.Error());
    s_symbols = backtrace_create_state(
        nullptr, 1, [](void*, const char*, int) {}, nullptr);
    EdPrintSection("System", DescribeSystem());
    LogAddSink([](ELogSeverity, std::string_view line) { KeepLine(line); });

    static const CrashThreadStack s_stack;
    AssertSetHandler(HandleAssertion);
    std::set_new_handler([] { EdAssertFailed("Out of memory", __FILE__, __LINE__); });
    struct sigaction action {};
    action.sa_sigaction = HandleSignal;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    // A fault inside the report ends the process at once. Only the clock may still interrupt.
    sigfillset(&action.sa_mask);
    sigdelset(&action.sa_mask, SIGALRM);
    for (const int signal : SIGNALS) sigaction(signal, &action, nullptr);
}

void EdPrintSection(std::string_view title, std::string_view text) {
    std::lock_guard lock(s_sectionMutex);
    s_sections.insert_or_assign(std::string(title), std::string(text));
}
