#include "Sandbox/Content/Things/Things.h"

#include "Tests/Engine/Model/ModelTest.h"

namespace {

using Things = ModelTest;

TEST_F(Things, TheBlessingRemovesItself) {
    ModelDesc desc = MakeTestArm();
    desc.points.Add({THINGS_POINT_ORIGIN});
    const HModel bearer = Create(Store(desc)), spell = Create(THINGS_BLESSING);
    ModelLink(bearer, ModelGetCompanionFileId(spell), spell, MODEL_LINK_REMOVE_WHEN_DONE);
    int frames = 0;
    for (Frame(bearer, 0.1f); drawn.Count() == 2 && frames < 100; Frame(bearer, 0.1f)) ++frames;
    EXPECT_TRUE(frames >= 22 && frames <= 30) << frames;
}

TEST_F(Things, TheSwordLeavesItsStreakOnlyInAnAttack) {
    constexpr uint32_t UNARMED_ATTACK = 0x337C96C1u * 23 + 19 - 0x20000000, STREAK = 1;
    ModelDesc desc = MakeTestArm();
    desc.sequences.Add({UNARMED_ATTACK});
    const HModel bearer = Create(Store(desc));
    ModelLink(bearer, TEST_HAND, Create(THINGS_SWORD));
    for (const uint32_t sequence : {TEST_REACH, UNARMED_ATTACK, TEST_SPIN}) {
        ModelPlaySequence(bearer, sequence);
        Frame(bearer);
        EXPECT_EQ(HandleGetObject(drawn[1])->submodels[STREAK].isVisible, sequence == UNARMED_ATTACK);
    }
}

}  // namespace
