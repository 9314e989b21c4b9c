// The whole program, as its user meets it: started, driven through the desktop, and ended.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

#include "Base/File/ArchiveFormat.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Engine/Event/EventFile.h"
#include "Sandbox/Server/File/FileServer.h"

// Last, since its macros would break the headers above.
#include <X11/Xlib.h>

namespace {

using namespace std::literals;

constexpr int CLOSE = 0;  // in place of a signal

std::string ReadAll(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct Client : testing::Test {
    Client() {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        setenv("XDG_DATA_HOME", folder.c_str(), 1);
        setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
        // The desktop's own library keeps some memory to the end.
        std::ofstream(folder + "/leaks") << "leak:libdbus";
        setenv("LSAN_OPTIONS", ("print_suppressions=0:suppressions=" + folder + "/leaks").c_str(), 1);
        StartDesktop();
    }
    ~Client() override {
        if (process) kill(process, SIGKILL), waitpid(process, nullptr, 0);
        EndDesktop();
        std::filesystem::remove_all(folder);
    }

    // A display for this test alone, so that nobody else moves the mouse.
    void StartDesktop() {
        const std::string start =
            "cd " + folder +
            "; rm -f display; Xvfb -screen 0 1920x1080x24 -displayfd 5 5>display 2>/dev/null &"
            " echo $! >" +
            folder + "/desktop; cd " + folder +
            "; while ! grep -q . display 2>/dev/null; do sleep 0.02; done";
        ASSERT_EQ(std::system(start.c_str()), 0);
        setenv("DISPLAY", (":" + std::to_string(std::stoi(ReadAll(folder + "/display")))).c_str(), 1);
    }
    void EndDesktop() const { kill(std::stoi(ReadAll(folder + "/desktop")), SIGTERM); }

    void Start(const std::string& arguments) {
        process = fork();
        if (process) return;
        execl("/bin/sh", "sh", "-c", ("exec " + program + " " + arguments).c_str(), nullptr);
        _exit(127);
    }
    // The exit code; -1 when it crashes or hangs.
    int Wait() {
        const pid_t ending = std::exchange(process, 0);
        int status = 0;
        for (int i = 0; i < 12'000; ++i) {
            if (waitpid(ending, &status, WNOHANG)) return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
            std::this_thread::sleep_for(10ms);
        }
        kill(ending, SIGKILL);
        waitpid(ending, &status, 0);
        return -1;
    }
    // Starts the client, does something in its window, and ends it. $W is the window.
    int Drive(const std::string& script, int end = SIGTERM, const std::string& arguments = "") {
        StartAndDo(script, arguments);
        end == CLOSE ? CloseWindow(GetWindow()) : void(kill(process, end));
        return Wait();
    }
    void StartAndDo(const std::string& script, const std::string& arguments = "") {
        std::filesystem::remove(recording);
        Start("-record " + recording + " " + arguments);
        const std::string find =
            "timeout 120 xdotool search --sync --onlyvisible --name 'Tessarine Sundrel' >";
        EXPECT_EQ(std::system((find + windowFile).c_str()), 0);
        Settle();
        EXPECT_EQ(std::system(("W=$(cat " + windowFile + "); " + script).c_str()), 0);
        Settle();
    }
    // Returns when the client has dealt with what happened. It records each step before it handles it, and
    // the first one that comes may have begun too early.
    void Settle() const {
        uintmax_t size = std::filesystem::file_size(recording);
        int steps = 0;
        for (int i = 0; i < 24'000 && steps < 3; ++i) {
            std::this_thread::sleep_for(5ms);
            const uintmax_t before = std::exchange(size, std::filesystem::file_size(recording));
            steps += size != before;
        }
        EXPECT_EQ(steps, 3);
    }
    Window GetWindow() const { return std::stoul(ReadAll(windowFile)); }
    Window WaitForOtherWindow() const {
        Display* display = XOpenDisplay(nullptr);
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });  // a window may go while we look
        Window found = 0;
        for (int i = 0; i < 12'000 && !found; ++i, std::this_thread::sleep_for(10ms)) {
            Window ignored, *windows;
            unsigned count;
            XQueryTree(display, DefaultRootWindow(display), &ignored, &ignored, &windows, &count);
            XWindowAttributes attributes;
            for (const Window window : std::span(windows, count))
                if (window != GetWindow() && XGetWindowAttributes(display, window, &attributes) &&
                    attributes.map_state == IsViewable)
                    found = window;
            XFree(windows);
        }
        XCloseDisplay(display);
        return found;
    }
    // As the button in the window's frame does.
    static void CloseWindow(Window window) {
        Display* display = XOpenDisplay(nullptr);
        XClientMessageEvent event = {};
        event.type = ClientMessage;
        event.window = window;
        event.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
        event.format = 32;
        event.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
        XSendEvent(display, event.window, False, NoEventMask, reinterpret_cast<XEvent*>(&event));
        XCloseDisplay(display);
    }

    static std::string ToReach(const CServerPort& port) {
        return StrPrintf("-authsrv 127.0.0.1 -port %u -serverkey %s ", port.GetAddress().port,
                         CptToHex(port.GetPublicKey()));
    }
    static void WaitForSplash() {
        EXPECT_EQ(
            std::system("timeout 120 xdotool search --sync --onlyvisible --name '^Tessarine$' >/dev/null"),
            0);
    }

    // Puts another beginning before the recorded steps: see Vq/Main/Session.cpp.
    void Forge(const std::vector<std::string>& arguments, const std::string& archive,
               const std::string& file) {
        ByteWriter start;
        start.Write(static_cast<uint32_t>(arguments.size()));
        for (const std::string& argument : arguments) start.WriteString(argument);
        start.Write(int32_t{-1});
        start.WriteString(archive);
        start.Write(uint32_t{1});
        start.Write(FileId{0});
        start.WriteString(file);
        start.Write(uint32_t{6});
        start.WriteBytes(std::as_bytes(std::span("forged", 6)));
        const auto player = *EventPlayer::Open(recording);
        const auto recorder = *EventRecorder::Create(repetition, start.Bytes());
        recorder->Start(player->GetStart());
        for (EventStepData step; player->Read(step);) recorder->Write(step);
    }

    // What the preferences said when the recorded session began.
    std::string GetWidthAtStart() const {
        const std::string session = ReadAll(recording), name = "\nWindowSizeX=";
        const size_t start = session.find(name);
        if (start == std::string::npos) return "1280";
        return session.substr(start + name.size(), session.find('\n', start + 1) - start - name.size());
    }

    const std::string folder = testing::TempDir() + "client";
    const std::string windowFile = folder + "/window";
    const std::string archivePath = folder + "/tessarine/Tessarine.dat";
    const std::string recording = folder + "/session.evtr", repetition = folder + "/again.evtr";
    const std::string build{PathRemoveFileName(ExeGetPath())};
    std::string program = build + "/Tessarine";
    pid_t process = 0;
};

}  // namespace

TEST_F(Client, GetsThePlayersInputAndRepeatsIt) {
    // The drag is the left button's: the others move the camera, which holds the pointer in place.
    ASSERT_EQ(Drive("xdotool mousemove --window $W 320 180 type 'Hi, you!' && "
                    "xdotool mousedown 1 mousemove --window $W 640 360 mouseup 1 click 4 click 3 && "
                    "xdotool key F11 windowmove --sync $W 70 50 windowsize --sync $W 900 500"),
              0);
    auto player = EventPlayer::Open(recording);
    ASSERT_TRUE(player) << player.Error();
    std::u16string text;
    std::string mouse;
    float wheel = 0;
    Coord2u size = {};
    for (EventStepData step; (*player)->Read(step);) {
        for (const InputEvent& event : step.input) {
            if (const auto* typed = event.Get(INPUT_CHAR)) text += static_cast<char16_t>(typed->character);
            const auto note = [&](const char* what, const InputMouse* m) {
                if (m) StrAppendf(mouse, "%s%u %.2f,%.2f ", what, m->button, m->x, m->y);
            };
            note("down", event.Get(INPUT_MOUSE_DOWN));
            note("up", event.Get(INPUT_MOUSE_UP));
            if (const auto* turned = event.Get(INPUT_MOUSE_WHEEL)) wheel += turned->amount;
            if (const auto* newSize = event.Get(INPUT_WINDOW_SIZE)) size = *newSize;
        }
    }
    // Beside the log-in's boxes it may have been a password.
    EXPECT_EQ(text, u"000 0000");
    EXPECT_EQ(mouse, "down0 0.25,0.75 up0 0.50,0.50 down2 0.50,0.50 up2 0.50,0.50 ");
    EXPECT_EQ(wheel, INPUT_WHEEL_NOTCH);
    EXPECT_EQ(size, (Coord2u{900, 500}));

    EXPECT_EQ(ReadAll(recording).find(folder), std::string::npos);

    const std::string archive = ReadAll(archivePath);
    Start("-playback " + recording + " -record " + repetition);
    EXPECT_EQ(Wait(), 0);
    EXPECT_TRUE(ReadAll(recording) == ReadAll(repetition));
    EXPECT_TRUE(ReadAll(archivePath) == archive);

    std::filesystem::remove(archivePath);
    Start("-playback " + recording + " 2>" + folder + "/message");
    EXPECT_EQ(Wait(), 1);
    EXPECT_NE(ReadAll(folder + "/message").find(archivePath), std::string::npos);
}

TEST_F(Client, ARecordingSetsOnlyWhatItRepeats) {
    ASSERT_EQ(Drive("true"), 0);
    const std::string own = "tessarine/Tessarine.dat", file = "Templates/Skills/a.txt",
                      mine = folder + "/mine";
    const struct {
        std::vector<std::string> arguments;
        std::string archive, file;
        int exitCode = 1;
    } cases[] = {
        {{"-fps", "30"}, own, file, 0},
        {{}, "../../mine", file, 0},  // the player's own archive serves
        {{"-record", mine}, own, file},
        {{"-portalca", mine}, own, file},
        {{}, own, mine},
        {{}, own, "../../mine"},
        {{}, own, "Templates/../../../mine"},
        {{}, own, "settings.ini"},  // names a music plug-in, and servers
    };
    for (const auto& c : cases) {
        std::ofstream(mine) << "as it was";
        Forge(c.arguments, c.archive, c.file);
        Start("-playback " + repetition);
        EXPECT_EQ(Wait(), c.exitCode) << c.file;
        EXPECT_EQ(ReadAll(mine), "as it was") << c.file;
        EXPECT_FALSE(std::filesystem::exists(folder + "/tessarine/Playback"));
    }
}

TEST_F(Client, SavesThePreferencesHoweverItEnds) {
    std::string saved = "1280";
    for (const int end : {SIGINT, SIGTERM, SIGHUP, CLOSE, SIGTERM}) {
        // Each session starts from what the one before left.
        const std::string width = std::to_string(800 + end);
        ASSERT_EQ(Drive("xdotool windowsize --sync $W " + width + " 600", end), 0);
        EXPECT_EQ(GetWidthAtStart(), saved);
        saved = width;
    }
}

TEST_F(Client, SavesThePreferencesWhenASignalClosesABox) {
    const auto limitFiles = [&](rlim_t bytes) {
        const rlimit limit = {bytes, RLIM_INFINITY};
        prlimit(process, RLIMIT_FSIZE, &limit, nullptr);
    };
    StartAndDo("true");
    limitFiles(0);
    EXPECT_EQ(std::system(("xdotool windowsize --sync $(cat " + windowFile + ") 850 600").c_str()), 0);
    CloseWindow(GetWindow());
    // It asks for room, and finds some though nobody says so.
    EXPECT_TRUE(WaitForOtherWindow());
    limitFiles(RLIM_INFINITY);
    kill(process, SIGTERM);
    EXPECT_EQ(Wait(), 0);
    ASSERT_EQ(Drive("true"), 0);
    EXPECT_EQ(GetWidthAtStart(), "850");
}

TEST_F(Client, TellsOfLostOptionsBeforeTheArchiveForgetsThem) {
    ASSERT_EQ(Drive("true"), 0);
    // All goes but the headers, which name the tables.
    std::fstream archive(archivePath, std::ios::in | std::ios::out | std::ios::binary);
    const uintmax_t blockCount = std::filesystem::file_size(archivePath) / ARCHIVE_BLOCK;
    for (uintmax_t block = 1; block < blockCount; ++block)
        if (block != ARCHIVE_HEADER_BLOCKS[1])
            archive.seekp(static_cast<std::streamoff>(block * ARCHIVE_BLOCK))
                .write(std::string(ARCHIVE_BLOCK, 0).data(), ARCHIVE_BLOCK);
    archive.close();
    Start("-log -update -nopatchui 2>" + folder + "/message");
    Wait();
    EXPECT_NE(ReadAll(folder + "/message").find("options"), std::string::npos);

    // One that holds nothing at all makes room for a new one, at no earlier one's cost.
    const std::string nothing(ARCHIVE_BLOCK, 0);
    std::ofstream(archivePath + ".damaged") << "earlier";
    std::ofstream(archivePath) << nothing;
    for (const bool isTold : {true, false}) {
        Start("-log -update -nopatchui 2>" + folder + "/message");
        Wait();
        EXPECT_EQ(ReadAll(folder + "/message").find("damaged") != std::string::npos, isTold);
    }
    EXPECT_EQ(ReadAll(archivePath + ".damaged"), "earlier");
    EXPECT_EQ(ReadAll(archivePath + ".damaged2"), nothing);
}

TEST_F(Client, RunsOnce) {
    // Its log goes on when whoever reads it has gone.
    const std::string pipe = folder + "/pipe";
    ASSERT_EQ(std::system(("mkfifo " + pipe + " && (head -c 9 " + pipe + " >/dev/null &)").c_str()), 0);
    StartAndDo("true", "-log 2>" + pipe);
    const pid_t first = process;
    // The second one says so in a box, and ends when that is closed.
    Start("-log 2>" + folder + "/message");
    CloseWindow(WaitForOtherWindow());
    EXPECT_EQ(Wait(), 1);
    kill(process = first, SIGTERM);
    ASSERT_EQ(Wait(), 0);
    EXPECT_NE(ReadAll(folder + "/message").find("running already"), std::string::npos);
    // Another user of the machine can't hold the lock.
    EXPECT_EQ(std::filesystem::status(folder + "/tessarine").permissions(),
              std::filesystem::perms::owner_all);
    // The first one's log is still whole.
    EXPECT_NE(ReadAll(folder + "/tessarine/Tessarine.log").find("build"), std::string::npos);
}

TEST_F(Client, SaysWhichFolderItMayNotLookInto) {
    std::filesystem::create_symlink("tessarine", folder + "/tessarine");  // stops the superuser, too
    Start("-nopatchui 2>" + folder + "/message");
    EXPECT_EQ(Wait(), 1);
    EXPECT_NE(ReadAll(folder + "/message").find("/tessarine"), std::string::npos);
}

// Else what goes to the terminal would be written over the archive.
TEST_F(Client, OpensNoFileInThePlaceOfAClosedTerminal) {
    StartAndDo("true", "<&- >&- 2>&-");
    for (const char* const stream : {"0", "1", "2"})
        EXPECT_EQ(std::filesystem::read_symlink("/proc/" + std::to_string(process) + "/fd/" + stream),
                  "/dev/null");
}

TEST_F(Client, SavesThePreferencesWhenTheDesktopEnds) {
    StartAndDo("xdotool windowsize --sync $W 850 600");
    EndDesktop();
    EXPECT_EQ(Wait(), 1);
    StartDesktop();
    ASSERT_EQ(Drive("true"), 0);
    EXPECT_EQ(GetWidthAtStart(), "850");
}

TEST_F(Client, GetsItsFilesBehindTheSplash) {
    constexpr FileId AT_START = 0x1000, LATER = 0x1001;
    std::promise<void> splashIsUp;
    const auto read = [isUp = splashIsUp.get_future().share()](FileId) {
        isUp.wait();
        return Result<ByteArray>(ByteArray{std::byte(7)});
    };
    CNetLoop loop(NET_LOOP_THREAD);
    std::unique_ptr<CServerPort> port;
    std::optional<CFileServer> server;
    loop.Call([&] {
        port = *CServerPort::Open(loop);
        server.emplace(
            *port,
            FileServerContent{{{AT_START, FILE_STAGE_START, 1}, {LATER, FILE_STAGE_ON_REQUEST, 1}}, read});
    });
    const std::string reach = ToReach(*port);
    const auto getFiles = [&] {
        const HArchive archive = *ArchiveOpen(archivePath, ARCHIVE_READ);
        return std::pair(FileExists(archive, AT_START), FileExists(archive, LATER));
    };

    std::jthread watcher([&] {
        WaitForSplash();
        splashIsUp.set_value();
    });
    EXPECT_EQ(Drive("true", SIGTERM, reach), 0);
    EXPECT_EQ(getFiles(), std::pair(true, false));
    Start(reach + "-image -exit -nopatchui");
    EXPECT_EQ(Wait(), 0);
    EXPECT_EQ(getFiles(), std::pair(true, true));

    loop.Call([&] {
        server.reset();
        port.reset();
    });
    Start("-playback " + recording);
    EXPECT_EQ(Wait(), 0);
}

// A script that gives up a server which accepts and says nothing sends one signal, and closes no box.
TEST_F(Client, AnUpdateEndsOnASignal) {
    CNetLoop loop(NET_LOOP_THREAD);
    std::unique_ptr<CServerPort> port;
    loop.Call([&] { port = *CServerPort::Open(loop); });
    Start(ToReach(*port) + "-update 2>" + folder + "/message");
    WaitForSplash();
    kill(process, SIGTERM);
    EXPECT_EQ(Wait(), 1);
    EXPECT_NE(ReadAll(folder + "/message").find("cut short"), std::string::npos);
    loop.Call([&] { port.reset(); });
}

TEST_F(Client, APlaybackOpensNoPageAndConnectsToNobody) {
    const std::string browser = folder + "/xdg-open", opened = folder + "/opened", path = std::getenv("PATH");
    std::ofstream(browser) << "#!/bin/sh\ntouch " << opened;
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    setenv("PATH", (folder + ":" + path).c_str(), 1);
    program = "Tools/Play.sh " + build;
    StartAndDo("true", "-windowed");
    // Links of the log-in, and the answer to what they ask.
    const std::string sandbox = folder + "/TessarineSandbox", player = sandbox + "/Player1";
    EXPECT_EQ(std::filesystem::status(sandbox).permissions(), std::filesystem::perms::owner_all);
    const auto click = [&](const std::string& link, const std::string& result) {
        for (int tries = 0; tries < 100 && !std::filesystem::exists(result); ++tries)
            for (const std::string& input : {"mousemove " + link + " click 1", "key Return"s}) {
                EXPECT_EQ(std::system(("xdotool " + input).c_str()), 0);
                Settle();
            }
        EXPECT_TRUE(std::filesystem::exists(result)) << result;
    };
    click("--window $(cat " + windowFile + ") 120 620", opened);
    click("--window $(cat " + windowFile + ") 290 620", player + "/NetworkDiag.log");
    EXPECT_EQ(std::system("xdotool key Print"), 0);
    for (int tries = 0; tries < 100 && !std::filesystem::exists(player + "/Screens/vq001.jpg"); ++tries)
        Settle();
    Settle();
    kill(process, SIGTERM);
    EXPECT_EQ(Wait(), 0);
    EXPECT_EQ(ReadAll(recording).find(folder), std::string::npos);

    std::filesystem::remove(opened);
    CNetLoop loop(NET_LOOP_THREAD);
    std::unique_ptr<INetListener> listener;
    std::atomic<int> visitors = 0;
    loop.Call([&] { listener = *NetListen(loop, 0, [&](NetStream) { ++visitors; }); });
    program = build + "/Tessarine";
    Start(StrPrintf("-playback %s -authsrv 127.0.0.1 -port %u -serverkey %s", recording,
                    listener->GetAddress().port, CptToHex(CptDhGetPublic(CptRandom<DH_BYTES>()))));
    EXPECT_EQ(Wait(), 0);
    EXPECT_FALSE(std::filesystem::exists(opened));
    EXPECT_EQ(visitors, 0);
    loop.Call([&] { listener.reset(); });
    setenv("PATH", path.c_str(), 1);
}

// All that workers, downloads and the network do at their own pace must not show in the playback.
TEST_F(Client, RepeatsAVisitToTheTownWithoutServers) {
    program = "Tools/Play.sh " + build;
    StartAndDo("xdotool windowsize --sync $W 800 600",
               "-windowed -email player@sandbox -password sandbox -autologin -character 'Ada Quill'");
    // Return goes on from screen to screen, with Alt+F for full descriptions (F alone could belong to a
    // password while the log-in fades, so it isn't recorded), and then talks: until everybody in the town has
    // heard it. Beside the chat, digits open no window that would keep the keys.
    const std::u16string greeting = u"12345678";
    const std::string_view heard(reinterpret_cast<const char*>(greeting.data()), 2 * greeting.size());
    for (int tries = 0; tries < 100 && ReadAll(recording).find(heard) == std::string::npos; ++tries)
        for (const char* const input : {"key Return", "key alt+f", "type 12345678"}) {
            EXPECT_EQ(std::system((std::string("xdotool ") + input).c_str()), 0);
            Settle();
        }
    EXPECT_NE(ReadAll(recording).find(heard), std::string::npos);
    EXPECT_EQ(ReadAll(recording).find("-password\0sandbox"s), std::string::npos);
    kill(process, SIGTERM);
    EXPECT_EQ(Wait(), 0);
    // The sandbox goes with its last player.
    EXPECT_EQ(std::system(("flock -w 60 " + folder + "/TessarineSandbox/Server.lock true").c_str()), 0);

    program = build + "/Tessarine";
    Start("-playback " + recording);
    EXPECT_EQ(Wait(), 0);
}
