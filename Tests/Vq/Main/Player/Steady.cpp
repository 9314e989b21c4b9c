#include "Tests/Vq/Main/Player/Steady.h"

#include <malloc.h>

#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/Wild.h"
#include "Vq/Mission/Cli/MissionCli.h"

// The sanitizers have a heap of their own.
extern "C" __attribute__((weak)) size_t __sanitizer_get_current_allocated_bytes();

namespace {

// Each round sets some things the other way round, so it is like the one before the last. Caches may fill for
// some time, while a leak never ends.
constexpr uint32_t ROUNDS = 2, ROUNDS_TO_WARM_UP = 4, MEASUREMENTS = 12;
constexpr double BYTES_MAX = 200'000, TIME_MAX = 1.3;

struct Use {
    double bytes, frameSeconds;
};

double GetBytes() {
    if (__sanitizer_get_current_allocated_bytes)
        return static_cast<double>(__sanitizer_get_current_allocated_bytes());
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

// In the town, with all windows closed.
Use Measure(CSession& session) {
    constexpr uint32_t frames = 20, tries = 10;
    OrderReturnToGame(session);
    if (MissionCliGetMissionId() != MISSION_TOWN) session.stage.Travel(MISSION_TOWN);
    OrderCloseWindows(session);
    session.stage.Wait(10);
    Use use = {GetBytes(), 1e9};
    for (uint32_t i = 0; i < tries; ++i) {
        const double began = ClientStageGetThreadSeconds();
        for (uint32_t frame = 0; frame < frames; ++frame) session.ui.Step();
        // What other programs cost is never less than nothing.
        use.frameSeconds = std::min(use.frameSeconds, (ClientStageGetThreadSeconds() - began) / frames);
    }
    TrialTell("uses %.0f KB, and %.2f ms for a frame", use.bytes / 1000, use.frameSeconds * 1000);
    return use;
}

}  // namespace

TrialSteps SteadyChoose(uint32_t seed) { return WildChoose(seed, 15); }

void SteadyPlay(std::span<const TrialStep> steps) {
    if (steps.empty()) return;
    TrialReach(steps.back());  // since all of them are to blame
    CSession session;
    const auto play = [&](uint32_t rounds) {
        for (; rounds; --rounds)
            for (const TrialStep& step : steps) WildDo(session, step);
        return Measure(session);
    };
    const Use first = play(ROUNDS_TO_WARM_UP);
    double growth = 1e9, frameSeconds = 1e9;
    Use last = first;
    const auto isBad = [&] { return growth > BYTES_MAX || frameSeconds > first.frameSeconds * TIME_MAX; };
    for (uint32_t i = 0; i < MEASUREMENTS && isBad(); ++i) {
        const Use use = play(ROUNDS);
        growth = std::min(growth, use.bytes - last.bytes);
        frameSeconds = std::min(frameSeconds, use.frameSeconds);
        last = use;
    }
    if (growth > BYTES_MAX)
        TrialFail(StrPrintf("The memory grows each time, by %.0f KB or more", growth / 1000));
    if (frameSeconds > first.frameSeconds * TIME_MAX)
        TrialFail(StrPrintf("A frame takes %.2f ms, and at first %.2f", frameSeconds * 1000,
                            first.frameSeconds * 1000));
}
