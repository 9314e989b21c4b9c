// What it costs to dress one player, and a crowd that arrives at once. All files have been read before.
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Texture/IGrTexture.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

namespace {

constexpr uint32_t CROWD = 100;

DresserLook GetLook(uint32_t i) {
    return {ECharSex{i / 10 % 2},
            1 + i % 10,
            EOutfitGrade{i / 20 % 2},
            uint16_t(1 + i % 13),
            i % 7,
            i % 8,
            i % 5,
            i % 6};
}

bool IsDressed(const HComposite& player) {
    const HModel model = CpsGetModel(player);
    return ModelIsLoaded(model) && IGrTextureIsReady(ModelGetTexture(model, COMPOSITE_BLIT_SKIN).texture) &&
           IGrTextureIsReady(ModelGetTexture(model, COMPOSITE_BLIT_DRESS).texture);
}

}  // namespace

int main() {
    CModelStage stage;
    TArray<HComposite> earlier;
    for (uint32_t i = 0; i < CROWD; ++i) {
        earlier.Add(DresserCreate(GetLook(i)));
        DresserFinish(earlier.Top());
        GrDeviceEndFrame();
    }
    BenchReport("Build and paint a player in dyed armour",
                BenchSeconds([] { DresserFinish(DresserCreate(GetLook(31))); }) * 1e3, "ms");

    GrTextureLimitUpdates(true);
    double arrival = 1e9, longestFrame = 1e9;
    uint32_t frames = 0;
    for (int run = 0; run < 5; ++run) {
        TArray<HComposite> crowd;
        arrival = std::min(arrival, BenchSecondsOnce([&] {
                               while (crowd.Count() < CROWD)
                                   crowd.Add(DresserCreate(GetLook(uint32_t(crowd.Count()))));
                           }));
        double longest = 0;
        for (frames = 0; frames < CROWD / 2 || !std::ranges::all_of(crowd, IsDressed); ++frames)
            longest = std::max(longest, BenchSecondsOnce([] {
                                   CpsUpdatePending();
                                   GrDeviceEndFrame();
                               }));
        longestFrame = std::min(longestFrame, longest);
    }
    BenchReport("100 players arrive", arrival * 1e3, "ms");
    BenchReport("They are dressed, at 60 frames a second, after", frames / 60.0, "s");
    BenchReport("The most that this adds to a frame", longestFrame * 1e3, "ms");
    CpsShutdown();
}
