#include "Tests/Vq/Main/Player/Trial.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <memory>

#include "Base/Rtl/Assert.h"

namespace {

// Of the processor's time: twice what the longest trials need with the sanitizers.
constexpr rlim_t SECONDS_MAX = 1800;

std::FILE* s_story;
const TrialStep* s_steps;
// Shared with the process that plays.
std::atomic<size_t>* const s_reached = [] {
    void* page =
        mmap(nullptr, sizeof(std::atomic<size_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT(page != MAP_FAILED);
    return new (page) std::atomic<size_t>;
}();

// What a process writes, for another to read when it has ended.
class CNote {
public:
    CNote() : m_file(std::tmpfile(), &std::fclose) { ASSERT(m_file); }

    std::FILE* Get() const { return m_file.get(); }
    std::string Read() const {
        std::string text;
        std::rewind(Get());
        for (int byte; (byte = std::fgetc(Get())) != EOF;) text += static_cast<char>(byte);
        return text;
    }

private:
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> m_file;
};

// The client's and the servers' files, which a process that crashes would leave behind.
class CFolder {
public:
    CFolder() { ASSERT(mkdtemp(m_path.data())); }
    ~CFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    const char* GetPath() const { return m_path.c_str(); }

private:
    std::string m_path = std::filesystem::temp_directory_path() / "TessarineTrial.XXXXXX";
};

[[noreturn]] void RunHere(const TrialSteps& steps, const Trial& trial) {
    const rlimit time = {SECONDS_MAX, SECONDS_MAX}, core = {};
    setrlimit(RLIMIT_CPU, &time);
    setrlimit(RLIMIT_CORE, &core);
    std::signal(SIGABRT, SIG_DFL);  // the fuzzer would report it at length
    s_steps = steps.data();
    trial(steps);
    TrialEnd();
}

std::string DescribeEnd(int status) {
    if (WIFEXITED(status)) return {};
    if (WTERMSIG(status) == SIGXCPU || WTERMSIG(status) == SIGKILL) return "It hangs.\n";
    return StrPrintf("Ended by signal %d.\n", WTERMSIG(status));
}

}  // namespace

std::string TrialFault::GetKind() const {
    std::string kind = what.substr(0, what.find('\n'));
    std::erase_if(kind, [](char letter) { return letter >= '0' && letter <= '9'; });
    return kind;
}

std::string TrialFault::GetText() const {
    std::string text = story + what + "Its steps: {";
    for (const TrialStep& step : steps) StrAppendf(text, "{%u, %u}, ", step.deed, step.seed);
    return text + "}\n";
}

void TrialReach(const TrialStep& step) {
    if (s_steps) *s_reached = static_cast<size_t>(&step - s_steps) + 1;
}

void TrialWrite(std::string_view line) {
    if (!s_story) return;
    std::fprintf(s_story, "  %.*s\n", static_cast<int>(line.size()), line.data());
    std::fflush(s_story);
}

void TrialEnd() {
    std::fflush(nullptr);
    std::_Exit(testing::Test::HasFailure());
}

void TrialFail(std::string_view what) {
    std::fprintf(stderr, "%.*s\n", static_cast<int>(what.size()), what.data());
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
}

TrialFault TrialRun(const TrialSteps& steps, const Trial& trial) {
    const CNote story, output;
    const CFolder folder;
    std::fflush(nullptr);
    *s_reached = 0;
    const pid_t process = fork();
    ASSERT(process >= 0);
    if (!process) {
        for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) dup2(fileno(output.Get()), stream);
        setenv("TMPDIR", folder.GetPath(), 1);
        s_story = story.Get();
        RunHere(steps, trial);
    }
    int status = 0;
    while (waitpid(process, &status, 0) < 0) ASSERT(errno == EINTR);
    if (!status) return {{}, story.Read(), steps};
    const auto end = steps.begin() + static_cast<ptrdiff_t>(s_reached->load());
    return {output.Read() + DescribeEnd(status), story.Read(), {steps.begin(), end}};
}

TrialFault TrialFind(const TrialSteps& steps, const Trial& trial, uint32_t shorteningsMax) {
    TrialFault fault = TrialRun(steps, trial);
    if (!fault) return fault;
    const auto isEnough = [&](const TrialSteps& fewer) {
        if (!shorteningsMax) return false;
        --shorteningsMax;
        TrialFault again = TrialRun(fewer, trial);
        if (again.GetKind() != fault.GetKind()) return false;
        fault = std::move(again);
        return true;
    };
    // Mostly the last few are to blame.
    for (size_t count = 2; count < fault.steps.size(); count *= 3)
        if (isEnough({fault.steps.end() - static_cast<ptrdiff_t>(count), fault.steps.end()})) break;
    // Then ever smaller parts go, from the end.
    for (size_t size = fault.steps.size() / 2; size; size /= 2)
        for (size_t end = fault.steps.size(); end >= size; end = std::min(end - size, fault.steps.size())) {
            TrialSteps fewer = fault.steps;
            const auto last = fewer.begin() + static_cast<ptrdiff_t>(end);
            fewer.erase(last - static_cast<ptrdiff_t>(size), last);
            isEnough(fewer);
        }
    return fault;
}
