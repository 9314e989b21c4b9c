// A crowd of dressed players: what they cost in each frame, and when they all arrive at once.
#include "Benchmarks/Bench.h"
#include "Engine/Agent/Agent.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Allocations.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"

namespace {

constexpr float FRAME_SECONDS = 1.0f / 60;

// In rows that run away from the camera.
TArray<AgentId> AddCrowd(CViewStage& stage, uint32_t count) {
    TArray<AgentId> crowd;
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t profession = 1 + i % (CHAR_PROFESSIONS - 1);
        const AgentId agent = stage.AddPlayer({float(i % 10) * 70 - 500, float(i / 10) * 110}, profession,
                                              i % 3 ? CHAR_SEX_MALE : CHAR_SEX_FEMALE);
        stage.Dress(agent, profession, i % 4 ? OUTFIT_STARTER : OUTFIT_GRAND);
        stage.Equip(agent, ITEM_EQUIP_PRIMARY_HAND, ITEM_TYPE_STAFF, THINGS_STAFF);
        crowd.Add(agent);
    }
    return crowd;
}

// Returns the views' seconds.
double Frame(CViewStage& stage, size_t* allocations = nullptr) {
    stage.StepWorld(FRAME_SECONDS);
    const size_t before = AllocationsGetCount();
    const double seconds = BenchSecondsOnce([&] { stage.StepViews(FRAME_SECONDS); });
    if (allocations) *allocations += AllocationsGetCount() - before;
    stage.Present();
    return seconds;
}

void MeasureSteadyFrames(CViewStage& stage) {
    const TArray<AgentId> crowd = AddCrowd(stage, 200);
    for (int round = 0; round < 30; ++round) stage.Settle();
    for (const AgentId agent : crowd) {
        stage.Send(AgentMsgMaxSpeed{agent, 160.0f});
        stage.WalkTo(agent, AgentGetPosition(agent) + Coord2f{600, 0});
    }
    for (int frame = 0; frame < 100; ++frame) Frame(stage);

    constexpr int frames = 100;
    double best = 1;
    size_t allocations = 0;
    for (int frame = 0; frame < frames; ++frame) best = std::min(best, Frame(stage, &allocations));
    BenchReport("Update and collect 200 dressed, running players", best * 1e3, "ms");
    BenchReport("  models collected", double(stage.agentModels.count), "");
    BenchReport("  allocations in a frame", double(allocations) / frames, "");
    for (const AgentId agent : crowd) stage.Remove(agent);
}

// Their files have been read by now.
void MeasureArrivals(CViewStage& stage) {
    Frame(stage);
    const double creation = BenchSecondsOnce([&] { AddCrowd(stage, 100); });
    double longest = 0;
    for (int frame = 0; frame < 180; ++frame) longest = std::max(longest, Frame(stage));
    BenchReport("100 players arrive at once: their messages", creation * 1e3, "ms");
    BenchReport("  the longest frame of the next 3 s", longest * 1e3, "ms");
}

}  // namespace

int main() {
    CViewStage stage(MISSION_MAP_OUTPOST);
    MeasureSteadyFrames(stage);
    MeasureArrivals(stage);
}
