// The character window, the boards of feats and the credits: opening them full, and what rolling costs.
#include "Benchmarks/Bench.h"
#include "Sandbox/Server/Char/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/Credits/Credits.h"
#include "Vq/Ui/Game/Feat/FeatBoard.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    const auto deliver = [](const auto& message) { MsgChannelGet().Deliver(message); };
    CharTitleProgress progress = {};
    progress.tier = 1;
    progress.threshold = 3;
    progress.nextTier = 2;
    progress.nextThreshold = 60;
    for (uint32_t title = 0; title < CHAR_TITLES; ++title) {
        progress.value = 1 + title;
        deliver(CharMsgTitleSet{title, progress, Words(TEXT_TITLE_PROGRESS.id), Words(TEXT_TITLE_TIP.id)});
    }
    constexpr uint16_t board = 9;
    for (uint8_t rank = 0; rank < 100; ++rank)
        deliver(MissionMsgFeat{board, true, 0, rank, 900u - rank, Words(TEXT_TITLE_TIER_1), {}});
    deliver(MissionMsgFeatsEnd{board, 0});
    // The window opens on the page that was chosen last.
    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    ui.FindText(TEXT_PAGE_TITLES).Click();
    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    stage.Wait(3);

    const auto step = [&] { ui.Step(16); };
    const auto measure = [&](const char* name, const FrameRecipe& recipe, const auto& fill) {
        double best = 1e9;
        for (int run = 0; run < 20; ++run) {
            FrameId window;
            best = std::min(best, BenchSecondsOnce([&] {
                                fill(window = ui.Open(recipe, {100, 100, 500, 600}));
                                step();
                            }));
            FrameDestroy(window);
            step();
        }
        const double rest = BenchSeconds(step);
        BenchReport(name, (best - rest) * 1e3, "ms", best / rest, "frames");
    };
    measure("Character window: open with 48 titles", AttribFrameProc(), [](FrameId) {});
    measure("Board of feats: open with 100", FeatBoardProc(), [](FrameId window) {
        FrameSendMsg(window, UI_MSG_OPEN_FEAT_BOARD, {0, board});
    });
    measure("Credits: open the longest chapter", CreditsWindowProc(),
            [](FrameId window) { FrameSendMsg(window, CREDITS_MSG_SET_CHAPTER, 3u); });

    const double still = BenchSeconds(step, 100);
    size_t before = SIZE_MAX, rolling = SIZE_MAX;
    const auto countAllocations = [&](size_t& least) {
        for (int i = 0; i < 100; ++i) {
            const size_t first = AllocationsGetCount();
            step();
            least = std::min(least, AllocationsGetCount() - first);
        }
    };
    countAllocations(before);
    const FrameId credits = ui.Open(CreditsRollProc(), {0, 0, 1280, 720});
    FrameSendMsg(credits, CREDITS_MSG_SET_CHAPTER, 3u);
    stage.Wait(20);
    countAllocations(rolling);
    BenchReport("Credits: a frame while they roll", (BenchSeconds(step, 100) - still) * 1e3, "ms");
    BenchReport("Credits: what that allocates", double(rolling) - double(before), "times");
    FrameDestroy(credits);
}
