// The character window, the boards of feats and the credits: opening them full, and what rolling costs.
#include "Benchmarks/BenchFrames.h"
#include "Sandbox/Server/Char/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/Credits/Credits.h"
#include "Vq/Ui/Game/Feat/FeatBoard.h"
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

    const BenchFrame rest = BenchFrames(ui);
    const auto measure = [&](const char* name, const FrameRecipe& recipe, const auto& fill) {
        FrameId window;
        const double opening = BenchOpening(ui, window, [&] {
            const FrameId made = ui.Open(recipe, {100, 100, 500, 600});
            fill(made);
            return made;
        });
        FrameDestroy(window);
        BenchReport(name, opening - rest.ms, "ms", opening / rest.ms, "frames");
    };
    measure("Character window: open with 48 titles", AttribFrameProc(), [](FrameId) {});
    measure("Board of feats: open with 100", FeatBoardProc(), [](FrameId window) {
        FrameSendMsg(window, UI_MSG_OPEN_FEAT_BOARD, {0, board});
    });
    measure("Credits: open the longest chapter", CreditsWindowProc(),
            [](FrameId window) { FrameSendMsg(window, CREDITS_MSG_SET_CHAPTER, 3u); });

    const FrameId credits = ui.Open(CreditsRollProc(), {0, 0, 1280, 720});
    FrameSendMsg(credits, CREDITS_MSG_SET_CHAPTER, 3u);
    stage.Wait(20);
    const BenchFrame rolling = BenchFrames(ui) - rest;
    BenchReport("Credits: a frame while they roll", rolling.ms, "ms");
    BenchReport("Credits: what that allocates", rolling.allocations, "times");
    FrameDestroy(credits);
}
