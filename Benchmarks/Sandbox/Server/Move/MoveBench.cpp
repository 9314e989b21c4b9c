// Crowds on a field of houses and trees: the server that moves them, and a client's frames.
#include "Benchmarks/Bench.h"
#include "Engine/Map/Path/PathData.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/Sandbox/Server/MoveFixture/MoveStage.h"

namespace {

PathState BuildField() {
    PathScene scene(8);
    CRandom random(3);
    const RectF& rect = scene.params.rect;
    const auto getPoint = [&] {
        return Coord2f{rect.x0 + rect.Width() * (0.05f + 0.9f * random.GetFloat()),
                       rect.y0 + rect.Height() * (0.05f + 0.9f * random.GetFloat())};
    };
    for (int i = 0; i < 200; ++i) {
        CPathShape house;
        house.AddBox({-200, -150, 200, 150}, 250);
        const Coord2f at = getPoint();
        scene.Place(house, {at.x, at.y, 0}, random.GetFloat() * 3);
    }
    for (int i = 0; i < 2000; ++i) scene.obstacles.Add({getPoint(), 25});
    for (int i = 0; i < 300; ++i) scene.startPoints.Add(getPoint());
    return *scene.BuildPaths();
}

TownsfolkPlan PlanCrowd(PathState& paths, uint32_t people) {
    TownsfolkPlan plan = {
        .spots = {}, .strollers = people * 3 / 4, .runners = people / 4, .guards = 0, .dogs = 0};
    CRandom random(5);
    const RectF& rect = paths.data->params.rect;
    while (plan.spots.Count() < 300) {
        const AgentPoint spot = {rect.x0 + rect.Width() * random.GetFloat(),
                                 rect.y0 + rect.Height() * random.GetFloat()};
        if (PathValidatePoint(paths, spot)) plan.spots.Add(spot);
    }
    return plan;
}

void MeasureServer(PathState& paths) {
    CNetLoop loop(NET_LOOP_STEPPED);
    CMoveWorld world(loop, paths.data);
    const CTownsfolk folk(world, PlanCrowd(paths, 2000));
    loop.Advance(10'000);
    BenchReport("The server moves 2,000 people for a second", BenchSeconds([&] { loop.Advance(1000); }) * 1e3,
                "ms");
}

void MeasureClient(PathState& paths) {
    constexpr AgentId PEOPLE = 500;
    constexpr uint32_t FRAMES = 2000;
    CNetLoop loop(NET_LOOP_STEPPED);
    CMsgRecorder line;
    CMoveWorld world(loop, paths.data);
    world.AddViewer(line);
    const CTownsfolk folk(world, PlanCrowd(paths, PEOPLE));

    AgentContextRegister();
    PeObject mesh;
    CAgentPathMap map(paths, mesh);
    PropContext context(true);
    const CPropScope scope(&context);
    AgentSetWorldRect(paths.data->params.rect);
    AgentSetMap(&map);
    AgentRegisterDef(1, [](AgentId, uint32_t) { return nullptr; });

    double seconds = 0;
    size_t allocations = 0;
    for (uint32_t frame = 0; frame < 2 * FRAMES; ++frame) {
        if (frame == FRAMES) seconds = 0, allocations = 0;
        loop.Advance(MOVE_FRAME_MS);
        for (const CMsgRecorder::Sent& sent : line.Take()) MsgChannelGet().Dispatch(sent.bytes);
        const size_t before = AllocationsGetCount();
        seconds += BenchSecondsOnce([] {
            AgentUpdate(MOVE_FRAME_MS);
            for (AgentId agent = 1; agent <= PEOPLE; ++agent) BenchKeep(AgentGetPoint(agent));
        });
        allocations += AllocationsGetCount() - before;
    }
    BenchReport("A frame with 500 walkers and their points", seconds / FRAMES * 1e3, "ms");
    BenchReport("Allocations in 2,000 such frames", static_cast<double>(allocations), "");
}

}  // namespace

int main() {
    PathState paths = BuildField();
    MeasureServer(paths);
    MeasureClient(paths);
}
