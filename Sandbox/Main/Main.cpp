// TessarineSandbox: the sandbox's servers as a program. Once they listen, ClientSwitches.txt in their folder
// tells how a client reaches them, with a zero byte behind each argument. While somebody is in a game to
// which he may return, or is awaited there, they keep Games.lock locked.
#include <atomic>
#include <csignal>
#include <cstdio>
#include <thread>

#include "Base/Os/DiskFile.h"
#include "Base/Os/LogSinks.h"
#include "Base/Os/Path.h"
#include "Base/Os/Worker.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Server/All/SandboxServers.h"
#include "Sandbox/Server/File/FileContent.h"
#include "Sandbox/Server/Portal/Website.h"
#include "Sandbox/Server/Sim/SimPlayers.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Sandbox/Server/World/World.h"

namespace {

constexpr int EXIT_WRONG_SWITCH = 2;
constexpr char USAGE[] = R"(TessarineSandbox --data FOLDER [SWITCH...]
  --data FOLDER   where the servers keep everything
  --port NUMBER   listen here; otherwise the system chooses
  --web NUMBER    listen here for the players' guide, if nobody else does
  --password TEXT of the prepared accounts, in place of the one in the message of the day
  --portal        have clients log in through the web portal
  --alone         without simulated players, as with --cut and --lie, which they would use up
  --delay MS      delay everything by so much, each way
  --jitter MS     and by up to so much more
  --stall MS      let nothing pass for so long, every half minute
  --cut COUNT     cut a game connection once, after so many messages beyond the town
  --lie COUNT     change a byte in one of so many messages of the game
)";
constexpr uint32_t STALL_PERIOD_MS = 30'000;

struct Options {
    std::string folder;
    CSecret password{WELCOME_PASSWORD};
    bool isByPortal = false, isAlone = false;
    uint32_t port = 0, webPort = 0, delayMs = 0, jitterMs = 0, stallMs = 0, cutAfter = 0, lieEvery = 0;
};

Result<Options> ParseOptions(std::span<char* const> arguments) {
    Options options;
    const std::map<std::string_view, uint32_t*> numbers = {
        {"--port", &options.port},       {"--web", &options.webPort},   {"--delay", &options.delayMs},
        {"--jitter", &options.jitterMs}, {"--stall", &options.stallMs}, {"--cut", &options.cutAfter},
        {"--lie", &options.lieEvery}};
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        if (name == "--portal" || name == "--alone") {
            (name == "--portal" ? options.isByPortal : options.isAlone) = true;
            continue;
        }
        const bool isKnown = name == "--password" || name == "--data" || numbers.contains(name);
        if (!isKnown) return Fail("There is no switch '%s'", name);
        if (++i == arguments.size()) return Fail("The switch '%s' lacks its value", name);
        std::string_view value = arguments[i];
        if (name == "--password") {
            options.password = CSecret::FromUtf8(value);
            MemWipe(std::as_writable_bytes(std::span(arguments[i], value.size())));
            continue;
        }
        if (name == "--data") {
            options.folder = value;
            continue;
        }
        const std::optional<uint32_t> number = StrToUnsigned(value);
        if (!number || !value.empty())
            return Fail("The switch '%s' takes a number, not '%s'", name, arguments[i]);
        *numbers.at(name) = *number;
    }
    if (options.folder.empty()) return Fail("The switch '--data' is missing");
    if (std::max(options.port, options.webPort) > UINT16_MAX) return Fail("There is no such port");
    return options;
}

// Only where there is something to return to: from an outpost a client simply starts anew.
class CCutter final : public CWorldRules {
public:
    CCutter(CGameServer& server, uint32_t afterMessages)
        : CWorldRules(server), m_line(server.GetLine()), m_afterMessages(afterMessages) {}
    void OnPlayerEnter(CPlayer& player) override {
        if (!player.game.desc.isOutpost && m_afterMessages)
            m_line.cutAfterMessagesOut = std::exchange(m_afterMessages, 0);
    }

private:
    CBadLine& m_line;
    uint32_t m_afterMessages;
};

Result<std::unique_ptr<IDiskFile>> Lock(const std::string& path) {
    return DiskFileOpen(path, DiskFileGetInfo(path) ? DISK_FILE_WRITE : DISK_FILE_CREATE);
}

class CGamesLock final : public CWorldRules {
public:
    CGamesLock(CGameServer& server, std::string path) : CWorldRules(server), m_path(std::move(path)) {}

    void OnGameOpen(CGame& game) override {
        if (game.desc.isOutpost || m_gameCount++) return;
        auto lock = Lock(m_path);
        if (lock)
            m_lock = std::move(*lock);
        else
            LogPrintf(LOG_ERROR, "Who is cut off may find the sandbox gone: %s", lock.Error());
    }
    void OnGameClose(CGame& game) override {
        if (!game.desc.isOutpost && !--m_gameCount) m_lock.reset();
    }

private:
    const std::string m_path;
    uint32_t m_gameCount = 0;
    std::unique_ptr<IDiskFile> m_lock;
};

// The servers behind the line that the options ask for. It belongs to the loop's thread.
class Sandbox {
public:
    Sandbox(CNetLoop& loop, const Options& options) : m_loop(loop), m_options(options), m_stallTimer(loop) {}

    // Returns the client's switches.
    Result<std::string> Start() {
        m_servers =
            TRY(CSandboxServers::Start(m_loop, m_options.folder, static_cast<uint16_t>(m_options.port),
                                       FileServerGetContent(ContentGetCatalog())));
        TRY(m_servers->AddGameRules());
        m_servers->game->AddRules<CGamesLock>(PathCombine(m_options.folder, "Games.lock"));
        TRY(WelcomePrepare(*m_servers->auth, m_options.password));
        SpoilLines();
        if (!m_options.isAlone && !m_options.cutAfter && !m_options.lieEvery)
            m_company.emplace(*m_servers->port, *m_servers->auth);
        m_website = TRY(CWebsite::Start(static_cast<uint16_t>(m_options.webPort)));
        const NetServers servers = m_servers->GetServersForClient(m_options.isByPortal);
        LogPrintf(LOG_DEBUG, "The sandbox listens at %s, and its portal at %s",
                  NetAddressFormat(m_servers->port->GetAddress()), m_servers->portal->GetAddress());
        std::string switches;
        const auto add = [&](const char* name, const std::string& value) {
            (switches.append(name) += '\0').append(value) += '\0';
        };
        add("-authsrv", servers.auth[0].name);
        add("-port", std::to_string(servers.auth[0].port));
        add("-serverkey", CptToHex(*servers.key));
        add("-portalca", servers.portalAuthority);
        add("-website", m_website->GetAddress());
        if (!servers.portal.empty()) add("-portal", servers.portal);
        return switches;
    }

private:
    void SpoilLines() {
        for (CBadLine* line : m_servers->GetLines()) {
            line->delayMs = m_options.delayMs;
            line->jitterMs = m_options.jitterMs;
        }
        if (m_options.stallMs) StallLater();
        CBadLine& game = m_servers->game->GetLine();
        if (m_options.cutAfter) m_servers->game->AddRules<CCutter>(m_options.cutAfter);
        if (!m_options.lieEvery) return;
        game.lie = [&random = game.random, every = m_options.lieEvery](const MsgDef&, ByteArray& bytes) {
            if (bytes.Count() == MSG_CODE_BYTES || random.GetUnsigned() % every) return;
            const size_t at = MSG_CODE_BYTES + random.GetUnsigned() % (bytes.Count() - MSG_CODE_BYTES);
            bytes[at] = static_cast<std::byte>(random.GetUnsigned());
        };
    }
    void StallLater() {
        m_stallTimer.Start(STALL_PERIOD_MS, [this] {
            for (CBadLine* line : m_servers->GetLines()) line->Stall(m_options.stallMs);
            StallLater();
        });
    }

    CNetLoop& m_loop;
    const Options m_options;
    std::unique_ptr<CSandboxServers> m_servers;
    std::unique_ptr<CWebsite> m_website;
    std::optional<CSimPlayers> m_company;
    CNetTimer m_stallTimer;
};

std::atomic<bool> s_isToEnd;

Result<void> Serve(const std::string& switchesPath, const std::string& switches) {
    TRY(DiskFileReplace(switchesPath, CptBytes(switches)));
    // A signal handler may set a flag, but not wake anybody.
    while (!s_isToEnd) std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return DiskFileDelete(switchesPath);
}

Result<void> Run(const Options& options) {
    TRY(PathCreateDirectory(options.folder));
    const auto lock = Lock(PathCombine(options.folder, "Sandbox.lock"));
    if (!lock) return Fail("Another sandbox may be using '%s': %s", options.folder, lock.Error());

    CNetLoop loop(NET_LOOP_THREAD, "Servers");
    std::optional<Sandbox> sandbox;
    Result<std::string> switches = std::string();
    loop.Call([&] { switches = sandbox.emplace(loop, options).Start(); });
    const Result<void> result = switches ? Serve(PathCombine(options.folder, "ClientSwitches.txt"), *switches)
                                         : switches.GetFailure();
    loop.Call([&] { sandbox.reset(); });
    return result;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc == 2 && std::string_view(argv[1]) == "--help") {
        std::fputs(USAGE, stdout);
        return EXIT_SUCCESS;
    }
    const auto options = ParseOptions(std::span(argv, static_cast<size_t>(argc)).subspan(1));
    if (!options) {
        std::fprintf(stderr, "%s\n%s\n", USAGE, options.Error().c_str());
        return EXIT_WRONG_SWITCH;
    }
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { s_isToEnd = true; });
    LogToTerminal();

    const Result<void> result = Run(*options);
    if (!result) LogPrintf(LOG_FATAL, "%s", result.Error());
    return WorkerStop() && result ? EXIT_SUCCESS : EXIT_FAILURE;
}
