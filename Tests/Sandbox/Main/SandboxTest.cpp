// The program, and a client whose network has its own thread, as in a real run.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Engine/Event/EventContext.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Param/Param.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

namespace {

using namespace std::chrono_literals;

struct Sandbox : testing::Test {
    pid_t Start() {
        const pid_t child = fork();
        if (child) return child;
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        const std::string program = PathCombine(PathRemoveFileName(ExeGetPath()), "TessarineSandbox");
        _exit(execl(program.c_str(), program.c_str(), "--data", folder.c_str(), "--portal", "--delay", "2",
                    nullptr));
    }
    static int Wait(pid_t child) {
        int status = -1;
        waitpid(child, &status, 0);
        return status;
    }
    NetServers ReadSwitches() {
        while (!std::filesystem::exists(switchesPath)) std::this_thread::sleep_for(5ms);
        ParamReset();
        std::ifstream file(switchesPath);
        for (std::string name, value; std::getline(file, name, '\0') && std::getline(file, value, '\0');)
            EXPECT_TRUE(ParamParse(std::array{name.data(), value.data()}));
        return *NetReadServers();
    }
    template <class Record>
    Record Await(TEventMessage<Record> event) {
        std::optional<Record> record;
        const EventHandler handler = EventRegister(event, [&](const Record& posted) { record = posted; });
        for (; !record; std::this_thread::sleep_for(1ms)) context.Step();
        return *record;
    }

    const std::string folder = testing::TempDir() + "/a \\ sandbox\n";
    const std::string switchesPath = folder + "/ClientSwitches.txt";
    EventContext context{{.interactive = true}};
    const EventScope scope{context};
};

TEST_F(Sandbox, ServesUntilItIsToldToEndAndKeepsItsKeyAndAccounts) {
    MsgChannelGet().Ignore(GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT));
    std::optional<DhNumber> key;
    for (const int signal : {SIGTERM, SIGINT}) {
        const pid_t sandbox = Start();
        const NetServers servers = ReadSwitches();
        const auto client = NetGameClientInitialize(NetGetLoop(), servers);
        if (key) {
            EXPECT_EQ(servers.key, key);
        } else {
            EXPECT_NE(Wait(Start()), 0) << "a second one in the same folder";
            NetGameClientAccountCreate(u"ada@example.com", u"a password");
            EXPECT_EQ(Await(NET_EVENT_ACCOUNT_CREATE).result, NET_SUCCESS);
        }
        key = servers.key;

        NetGameClientLogin(u"ada@example.com", u"a password");
        EXPECT_TRUE(Await(NET_EVENT_LOGIN).isByPortal);
        NetGameClientRequestGameServerDefault();
        const NetGameServerResult game = Await(NET_EVENT_GAME_SERVER);
        NetGameClientMissionQuery({game.gameType, game.mission, game.server, game.seat});
        ASSERT_EQ(Await(NET_EVENT_GAME_CONNECT).result, NET_SUCCESS);

        kill(sandbox, signal);
        Await(NET_EVENT_GAME_CLOSED);
        EXPECT_EQ(Wait(sandbox), 0);
        EXPECT_FALSE(std::filesystem::exists(switchesPath));
    }
}

}  // namespace
