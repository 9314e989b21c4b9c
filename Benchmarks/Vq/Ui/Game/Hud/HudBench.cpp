// The whole HUD in a fight: 100 names, 30 numbers that rise, effects, and a full chat. What a frame takes
// with it is compared with the same frame without any interface.
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

int main() {
    CPlayStage stage;
    CGame& game = stage.GetOwn().game;
    const Coord2f square = stage.GetAhead(500);
    for (uint32_t i = 0; i < 100; ++i)
        FolkAdd(game, EFolk{FOLK_GUARD + i % FOLK_HERO},
                FolkGetSpot(game.FindPointNear({square.x, square.y, 0}, 600)), CHAR_TEAM_TOWNSFOLK);
    for (uint32_t line = 0; line < CHAT_LOG_SIZE; ++line)
        CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_ID_NUMBER, line));
    GmSend(stage.GetChild(CONTROL_CHAT), CHAT_MSG_OPEN_WINDOW);
    stage.Wait(10);
    stage.ui.KeyDown(KEY_ALT);  // all names

    const AgentId own = CharCliAgentGetControlled();
    uint32_t frames = 0;
    const auto fight = [&] {
        // Each lives for about a second.
        if (frames++ % 2 == 0)
            FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD,
                              {own, UI_FLOAT_AMOUNT, own, -static_cast<int32_t>(frames % 100), 1});
        stage.ui.Step(16);
    };
    const auto measure = [&] {
        for (int i = 0; i < 90; ++i) fight();
        double best = 1e9;
        for (int run = 0; run < 5; ++run) {
            const double before = ClientStageGetThreadSeconds();
            for (int i = 0; i < 60; ++i) fight();
            best = std::min(best, (ClientStageGetThreadSeconds() - before) / 60);
        }
        return best * 1e3;
    };
    const double with = measure();
    FrameShowUi(false);
    const double without = measure();
    BenchReport("A frame without the world", with, "ms");
    BenchReport("The part that draws the HUD", with - without, "ms");
}
