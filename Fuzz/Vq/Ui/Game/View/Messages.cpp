// Any messages of a game server reach the whole client while its game view stands, between the player's
// input. Starting the client takes seconds, so one serves many inputs: what is found may need those before
// it.
#include <cstdlib>

#include "Base/Rtl/Random.h"
#include "Fuzz/Vq/Clients/All/GameMessages.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds = FuzzMakeSeeds(FuzzRecordGame(MISSION_COUNTRY), std::byte{1}, 400);
    CRandom random(1);
    for (int i = 0; i < 8; ++i) {
        ByteArray& seed = seeds.emplace_back();
        for (int j = 0; j < 400; ++j) seed.Add(std::byte(random.GetUnsigned() >> (j % 3 ? 29 : 24)));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    constexpr uint32_t inputsForEachClient = 300;
    static uint32_t s_count = 0;
    static auto& s_stage = *new std::optional<CPlayStage>;
    // Nobody takes the last client apart, so static objects must not end under it.
    static const int s_onExit = std::atexit([] { std::_Exit(0); });
    ASSERT(!s_onExit);
    if (s_count++ % inputsForEachClient == 0 || !s_stage->GetView()) s_stage.emplace();

    const auto choose = [&](uint32_t count) { return FuzzChoose(input, count); };
    while (!input.empty() && s_stage->GetView())
        if (choose(8) == 0)
            s_stage->ui.PlayAtRandom(choose);
        else
            MsgChannelGet().Dispatch(FuzzTakeMessage(input));
    s_stage->ui.ReleaseAll();
    s_stage->ui.Step();
}
