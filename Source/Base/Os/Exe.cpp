#include "Base/Os/Exe.h"

#include <fcntl.h>
#include <pwd.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "Base/Os/Path.h"
#include "Base/Os/Seal.h"
#include "Base/Os/Thread.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr uint32_t PROGRAM_BUILD = 1;
constexpr const char* FOLDER_NAME = "tessarine";

std::string Home() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

std::string s_userFolder;

// The variable counts only when it is absolute.
std::string SharedFolder(const char* variable, const char* inHome) {
    const char* folder = std::getenv(variable);
    return folder && *folder == '/' ? folder : PathCombine(Home(), inHome);
}

std::string UserFolder(const std::string& shared) {
    if (!s_userFolder.empty()) return s_userFolder;
    if (const char* own = std::getenv("TESSARINE_HOME"); own && *own == '/') return own;
    return PathCombine(shared, FOLDER_NAME);
}

// The system's name for the program follows the old file when a new one takes its place, so it is noted
// before anything else happens.
const std::string& GetStartPath() {
    static const std::string s_path = [] {
        char path[PATH_MAX];
        const ssize_t length = readlink("/proc/self/exe", path, sizeof(path));
        return length > 0 ? std::string(path, static_cast<size_t>(length)) : std::string();
    }();
    return s_path;
}
[[maybe_unused]] const std::string& s_startPath = GetStartPath();

bool s_relaunches;

}  // namespace

std::u16string ProgramGetShortName() { return u"Tessarine"; }
uint32_t ProgramGetBuild() { return PROGRAM_BUILD; }

void ExeOpenMissingStreams() {
    int stream;
    do {
        stream = open("/dev/null", O_RDWR);
    } while (stream >= 0 && stream <= STDERR_FILENO);
    if (stream >= 0) close(stream);
}

std::string ExeGetPath() { return GetStartPath(); }

bool ExeStart(const std::vector<std::string>& command, int input, std::function<void()> onFailed) {
    if (OsIsSealed()) {
        LogPrintf(LOG_DEBUG, "A playback doesn't start %s", command[0]);
        return false;
    }
    std::vector<char*> arguments;
    for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // The new process gets a session of its own, so that Ctrl+C here doesn't end it, and has no signal
    // blocked or ignored.
    posix_spawnattr_setflags(&attributes,
                             POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    sigset_t signals;
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&attributes, &signals);
    for (const int ignored : {SIGPIPE, SIGXFSZ}) sigaddset(&signals, ignored);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    // The new process must not keep our connections open.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (input) posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t process;
    const int error = posix_spawnp(&process, arguments[0], &actions, &attributes, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    posix_spawnattr_destroy(&attributes);
    if (error) {
        LogPrintf(LOG_PLAYER, "can't start %s: %s", command[0], std::strerror(error));
        return false;
    }
    // Somebody must take note of its end, or it stays in the process table.
    ExeThreadCreate("Child", [process, onFailed = std::move(onFailed)](const std::stop_token&) {
        int status = 0;
        waitpid(process, &status, 0);
        if (status && onFailed) onFailed();
    }).detach();
    return true;
}

bool OsPatchRelaunch() { return s_relaunches = access(ExeGetPath().c_str(), X_OK) == 0; }

void ExeFinishRelaunch(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), ExeGetPath());
    if (std::exchange(s_relaunches, false)) ExeStart(arguments);
}

std::string ExeGetSharedDataPath() { return SharedFolder("XDG_DATA_HOME", ".local/share"); }
std::string InGetUserDataPath() { return UserFolder(ExeGetSharedDataPath()); }
std::string InGetUserConfigPath() { return UserFolder(SharedFolder("XDG_CONFIG_HOME", ".config")); }

void InSetUserFolder(std::string path) { s_userFolder = std::move(path); }

MemStatus ExeMemGetStatus() {
    MemStatus status{};
    // The one place that tells what caches would give back.
    if (FILE* file = std::fopen("/proc/meminfo", "re")) {
        char line[128];
        while (std::fgets(line, sizeof(line), file)) {
            unsigned long kiB;
            if (std::sscanf(line, "MemTotal: %lu", &kiB) == 1)
                status.physicalMiB = static_cast<uint32_t>(kiB / 1024);
            if (std::sscanf(line, "MemAvailable: %lu", &kiB) == 1)
                status.availableMiB = static_cast<uint32_t>(kiB / 1024);
        }
        std::fclose(file);
    }
    return status;
}

uint64_t OsGetVideoMemory() {
    uint64_t most = 0;
    for (const PathEntry& card : PathFindFiles("/sys/class/drm/card*", PATH_FIND_DIRECTORIES))
        if (uint64_t bytes; std::ifstream(card.path + "/device/mem_info_vram_total") >> bytes)
            most = std::max(most, bytes);
    return most;
}
