// The windows of a full party, the player with seven heroes: opening them, and what they take of a frame, in
// an outpost and in a fight. The party search lists 500 others.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Char/Body.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Party/GmPosseRoster.h"
#include "Vq/Ui/Game/Party/PtFrame.h"
#include "Vq/Ui/Game/Party/PtSearch.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

struct Frame {
    double ms = 1e9, allocations = 1e9;
};

// The least that 20 frames in a row take of each.
Frame MeasureFrame(CPlayStage& stage, int runs = 20) {
    constexpr int FRAMES = 20;
    Frame best;
    for (int run = 0; run < runs; ++run) {
        const size_t allocations = AllocationsGetCount();
        const double seconds = BenchSecondsOnce([&] {
            for (int frame = 0; frame < FRAMES; ++frame) stage.ui.Step(16);
        });
        best.ms = std::min(best.ms, seconds / FRAMES * 1e3);
        best.allocations =
            std::min(best.allocations, static_cast<double>(AllocationsGetCount() - allocations) / FRAMES);
    }
    return best;
}

void ReportFrame(const std::string& name, const Frame& with, const Frame& without) {
    BenchReport(name + ": a frame with it", with.ms - without.ms, "ms");
    BenchReport(name + ": what that allocates", with.allocations - without.allocations, "times");
}

void MeasureWindow(CPlayStage& stage, const std::string& name, const FrameRecipe& recipe) {
    FrameId window;
    double opening = 1e9;
    const Frame without = MeasureFrame(stage);
    for (int run = 0; run < 10; ++run) {
        FrameDestroy(window);
        stage.ui.Step(16);
        opening = std::min(opening, BenchSecondsOnce([&] {
                               window = stage.ui.Open(recipe, {100, 100, 500, 600});
                               stage.ui.Step(16);
                           }));
    }
    BenchReport(name + ": open it", opening * 1e3 - without.ms, "ms");
    stage.Wait(3);
    ReportFrame(name, MeasureFrame(stage), without);
    FrameDestroy(window);
}

void MeasureSearch(CPlayStage& stage) {
    constexpr uint32_t ADVERTS = 500;
    const auto put = [](uint32_t id, uint32_t order) {
        PartySearchEntry advert = {};
        advert.id = id;
        advert.order = order;
        advert.memberCount = 3;
        advert.category = EPartySearchCategory(id % PARTY_SEARCH_CATEGORIES);
        advert.description = u"Wolves on the downs";
        advert.leaderName = u"Somebody";
        MsgChannelGet().Deliver(PartyMsgSearchEntry{advert});
    };
    for (uint32_t id = 1; id <= ADVERTS; ++id) put(id, id);
    MeasureWindow(stage, "The party search", PtSearchProc());

    const FrameId window = stage.ui.Open(PtSearchProc(), {100, 100, 800, 600});
    stage.Wait(3);
    const Frame without = MeasureFrame(stage);
    double change = 1e9;
    for (uint32_t run = 0; run < 20; ++run)
        change = std::min(change, BenchSecondsOnce([&] {
                              put(ADVERTS / 2, run % 2 * ADVERTS);
                              stage.ui.Step(16);
                          }));
    BenchReport("The party search: a change to one advert", change * 1e3 - without.ms, "ms");
    FrameDestroy(window);
}

void MeasureShown(CPlayStage& stage, const std::string& name, std::span<const FrameId> windows) {
    Frame with, without;
    for (int turn = 0; turn < 40; ++turn) {
        const bool isShown = turn % 2;
        for (const FrameId window : windows) FrameShow(window, isShown);
        stage.ui.Step(16);
        const Frame frame = MeasureFrame(stage, 1);
        Frame& best = isShown ? with : without;
        best = {std::min(best.ms, frame.ms), std::min(best.allocations, frame.allocations)};
    }
    ReportFrame(name, with, without);
}

void MeasureFight(CPlayStage& stage) {
    stage.Travel(MISSION_COUNTRY);
    for (const float further : {0.0f, 100.0f, 200.0f})
        BodySetArms(stage.AddAhead(FOLK_CLAY_GIANT, 400 + further, TEAM_MONSTERS), {.health = 1'000'000});
    stage.Wait(5);
    MeasureShown(stage, "The party's window in a fight", std::array{stage.GetChild(CONTROL_PARTY_MAIN)});
    std::vector<FrameId> commanders;
    for (const GmHeroCommander& each : TArray(GmContextGet().heroCommanders)) {
        FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, each.hero);
        commanders.push_back(stage.GetDialog(EGmDialog{each.slot}));
    }
    stage.Wait(3);
    MeasureShown(stage, "Seven heroes' commanders in a fight", commanders);
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    for (uint32_t hero = 1; hero < FOLK_HEROES; ++hero) CharCliHeroAdd(hero);
    stage.WaitFor([] { return PartyCliGetHeroes(PARTY_OWN).size() == FOLK_HEROES - 1; });
    stage.Wait(5);
    MeasureWindow(stage, "The party's window", PtFrameProc());
    MeasureWindow(stage, "The roster of dolls", GmPosseRosterProc());
    MeasureSearch(stage);
    MeasureFight(stage);
}
