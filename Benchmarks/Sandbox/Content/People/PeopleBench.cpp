// What the sandbox's own people cost to animate in a crowd.
#include "Benchmarks/Bench.h"
#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

int main() {
    constexpr float STEP = 1 / 60.0f;
    CModelStage stage;
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const DresserLook look = {CHAR_SEX_FEMALE, CHAR_PROFESSION_MASON, OUTFIT_GRAND};
    TArray<HModel> crowd;
    while (crowd.Count() < 200) {
        crowd.Add(DresserMake(look));
        ModelLink(crowd.Top(), PEOPLE_POINT_RIGHT_HAND,
                  ModelCreate(THINGS_SWORD, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
        ModelLink(crowd.Top(), PEOPLE_POINT_SHIELD,
                  ModelCreate(THINGS_SHIELD, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
    }

    // Each starts another sequence before its cross-fade has ended.
    const uint32_t sequences[] = {GaitSequenceId("runfor"), GaitSequenceId("stdalt"),
                                  GaitSequenceId("attack", GAIT_SWORD)};
    uint32_t frame = 0;
    const double seconds = BenchSeconds([&] {
        for (uint32_t i = ++frame % 10; i < crowd.Count(); i += 10)
            ModelPlaySequence(crowd[i], sequences[(i + frame) % 3]);
        stage.drawn.Clear();
        for (const HModel& model : crowd) ModelAnimate(model, STEP, &stage.drawn);
    });
    BenchReport("Animate 200 cross-fading people with sword and shield", seconds * 1e3, "ms");
}
