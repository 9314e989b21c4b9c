// The windows of a full party, the player with seven heroes: opening them, and what they take of a frame, in
// an outpost and in a fight. The party search lists 500 others.
#include "Benchmarks/BenchFrames.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Char/Body.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Party/PtFrame.h"
#include "Vq/Ui/Game/Party/PtSearch.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

void ReportFrame(const std::string& name, const BenchFrame& more) {
    BenchReport(name + ": a frame with it", more.ms, "ms");
    BenchReport(name + ": what that allocates", more.allocations, "times");
}

void MeasureWindow(CPlayStage& stage, const std::string& name, const FrameRecipe& recipe) {
    const BenchFrame without = BenchFrames(stage.ui);
    FrameId window;
    const double opening = BenchOpening(stage.ui, window, [&] {
        return stage.ui.Open(recipe, {100, 100, 500, 600});
    });
    BenchReport(name + ": open it", opening - without.ms, "ms");
    stage.Wait(3);
    ReportFrame(name, BenchFrames(stage.ui) - without);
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
    const BenchFrame change =
        BenchFrames(stage.ui, [&](int frame) { put(ADVERTS / 2, uint32_t(frame) % 2 * ADVERTS); });
    BenchReport("The party search: a change to one advert", (change - BenchFrames(stage.ui)).ms, "ms");
    FrameDestroy(window);
}

void MeasureShown(CPlayStage& stage, const std::string& name, std::span<const FrameId> windows) {
    BenchFrame with, without;
    for (int turn = 0; turn < 40; ++turn) {
        const bool isShown = turn % 2;
        for (const FrameId window : windows) FrameShow(window, isShown);
        stage.ui.Step(16);
        (isShown ? with : without).KeepLeast(BenchFrames(stage.ui, 20));
    }
    ReportFrame(name, with - without);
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
        commanders.push_back(stage.GetDialog(DLG_HERO_COMMANDERS[each.slot]));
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
