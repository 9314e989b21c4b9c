#include "Engine/Gr/Device/GrDeviceObject.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Shore/Shore.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

// The chunk of an environment, a water, a shore or sounds, with frames at a few places.
void FuzzInput(std::span<const std::byte> input) {
    static CModelStage s_stage;
    static const MapParams s_map = {{0, 0, CHUNK_DIMS, CHUNK_DIMS}};
    static const TrnGround s_ground(s_map.rect, 0);
    static const TArray<FilePath> s_files = SceneryWriteWater().files;
    // So that sky and water use their programs.
    GrDeviceSetMode(GR_MODE_WINDOWED);
    for (const auto& [metric, value] :
         {std::pair{GR_METRIC_CAPS, ~0u}, {GR_METRIC_WIDTH, 64u}, {GR_METRIC_HEIGHT, 64u}})
        GrDeviceResolve({}).SetMetric(GR_MODE_WINDOWED, metric, value, false);

    const Result<MapWaterPtr> water = MapWaterLoad(input, s_files);
    std::optional<CBackdrop> backdrop;
    if (Result<EnvData> data = EnvImport(input, s_files)) backdrop.emplace(std::move(*data), &s_ground);
    const Result<ShorePtr> shore = ShrLoad(s_map, input, s_files);
    Result<MapSoundData> sounds = MapSoundLoad(input, s_files);
    CMapSound sound(sounds ? std::move(*sounds) : MapSoundData());

    for (const Coord3f& at : {Coord3f{0, 0, 0}, {500, 500, 0}, {-1e5f, 3000, 0}}) {
        sound.Update({at.x, at.y});
        if (backdrop) {
            backdrop->Update(0.02f, at + Coord3f{0, -200, -100}, at);
            backdrop->Draw(at + Coord3f{0, 0, -100}, at);
            backdrop->environment.Fade(SCENERY_TAG_NOW, SCENERY_TAG_DUSK);
        }
        if (shore) {
            ShrUpdateVisible(**shore, 0.02f, 0, at);
            ShrCollectModels(**shore, CMapVisBits(), s_stage.drawn);
            GrModelListSetCamera(s_stage.drawn);
            GrDeviceRenderModels(s_stage.drawn);
        }
        GrDeviceEndFrame();
        s_stage.drawn.Clear();
    }
    s_stage.driver.Clear();
}

std::vector<ByteArray> FuzzSeeds() {
    const SceneryPlan plan = {
        .places = {{MOOD_MISTY_WOOD, 300, {{-400, -400}, {900, -300}, {0, 900}}},
                   {MOOD_GOLDEN_LAKE, 500, {}, {400, 400}, 800}},
        .sounds = {{AMBIENCE_BIRDS, {}, 200, 900}, {AMBIENCE_TUNE, {500, 0}, 100, 800}}};
    const ShoreChain chains[] = {{{0, 0, 1, 0.2f}, {{0, 0}, {200, 50}, {4000, 0}}, 0},
                                 {{SHORE_FLAG_LOOP, -3, 0.5f, 0}, {{500, 500}, {500, 900}, {900, 700}}, 0}};
    return {SceneryWriteEnvironment(SceneryGetEnvironment(plan)).data, SceneryWriteWater().data,
            SceneryWriteShore(chains).data, SceneryWriteSounds(SceneryGetSounds(plan)).data};
}
