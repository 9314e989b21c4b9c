// Any messages of a game server reach the whole client while its game view stands, between the player's
// input. Starting the client takes seconds, so one serves many inputs: what is found may need those before
// it.
#include "Fuzz/Fuzz.h"

#include <cstdlib>

#include "Base/Rtl/Random.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgDef.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds(8);
    CRandom random(1);
    for (ByteArray& seed : seeds)
        for (int i = 0; i < 400; ++i) seed.Add(std::byte(random.GetUnsigned() >> (i % 3 ? 29 : 24)));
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

    const auto choose = [&](uint32_t count) {
        uint32_t choice = 0;
        for (uint64_t reach = 1; reach < count && !input.empty(); reach <<= 8)
            choice = choice << 8 | std::to_integer<uint32_t>(std::exchange(input, input.subspan(1))[0]);
        return choice % count;
    };
    const TArray<const MsgDef*> defs = MsgChannelGet().GetDefs();
    while (!input.empty() && s_stage->GetView()) {
        if (choose(8) == 0) {
            s_stage->ui.PlayAtRandom(choose);
            continue;
        }
        ByteArray message;
        MsgGenerate(*defs[choose(static_cast<uint32_t>(defs.Count()))], input, message);
        MsgChannelGet().Dispatch(message);
    }
    s_stage->ui.ReleaseAll();
    s_stage->ui.Step();
}
