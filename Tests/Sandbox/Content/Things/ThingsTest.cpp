#include "Sandbox/Content/Things/Things.h"

#include <gtest/gtest.h>

#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

TEST(Things, TheBlessingRemovesItself) {
    CModelStage stage;
    ModelDesc desc = MakeTestArm();
    desc.points.Add({THINGS_POINT_ORIGIN});
    const HModel bearer = ModelCreate(CModelStage::Store(desc), {}, MODEL_CREATE_NO_TEXTURE_WAIT);
    const HModel spell = ModelCreate(THINGS_BLESSING, {}, MODEL_CREATE_NO_TEXTURE_WAIT);
    ModelLink(bearer, ModelGetCompanionFileId(spell), spell, MODEL_LINK_REMOVE_WHEN_DONE);
    int frames = 0;
    do stage.Frame(bearer, 0.1f);
    while (stage.drawn.Count() == 2 && ++frames < 100);
    EXPECT_TRUE(frames >= 22 && frames <= 30) << frames;
}

}  // namespace
