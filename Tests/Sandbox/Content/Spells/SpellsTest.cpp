// What the agent views ask for by id, as the client loads it.
#include "Sandbox/Content/Spells/Spells.h"

#include <gtest/gtest.h>

#include "Sandbox/Rules/Creatures.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Tests/LogCapture.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/AgentView/Keys/AvSoundIds.h"

namespace {

class SpellsTest : public testing::Test {
protected:
    static HModel Create(FileId file) { return ModelCreate(file, {}, MODEL_CREATE_NO_TEXTURE_WAIT); }

    static bool Strikes(const HModel& model, uint32_t sequence) {
        const ModelSequenceRange range = ModelGetSequenceRange(model, sequence);
        return range.count && std::ranges::count(ModelGetSequenceActionPoints(model, range.first),
                                                 AV_EVENT_STRIKE, &ModelActionPoint::key) == 1;
    }

    CModelStage stage;
};

TEST_F(SpellsTest, EveryModelLoadsAndPlaysWithoutComplaint) {
    CLogCapture log;
    for (const FileId file : SpellsListModels()) {
        const HModel model = Create(file);
        ASSERT_TRUE(ModelIsLoaded(model)) << std::hex << file;
        for (int frame = 0; frame < 3; ++frame) stage.Frame(model, 0.1f);
    }
    EXPECT_EQ(log.Take(), "");
}

TEST_F(SpellsTest, MonstersAndGadgetsHaveWhatTheViewsTimeThingsBy) {
    for (uint32_t monster = 0; monster < MONSTER_KINDS; ++monster) {
        SCOPED_TRACE(monster);
        const HModel model = Create(MonsterGetModelFile(EMonster{monster}));
        EXPECT_TRUE(Strikes(model, AvSequenceId(AV_CLASS_ATTACK, AV_STYLE_UNARMED)));
        for (const EAvClass motion :
             {AV_CLASS_IDLE, AV_CLASS_RUN, AV_CLASS_FALL, AV_CLASS_DOWN, AV_CLASS_GET_UP, AV_CLASS_DEATH})
            EXPECT_EQ(ModelGetSequenceRange(model, AvSequenceId(motion, AV_STYLE_UNARMED)).count, 1u);
    }
    EXPECT_TRUE(Strikes(Create(GadgetGetModelFile(GADGET_CHEST)), AV_SEQUENCE_GADGET_ACTIVATE));
    EXPECT_TRUE(Strikes(Create(GadgetGetModelFile(GADGET_CATAPULT)), AV_SEQUENCE_GADGET_LAUNCH));
}

TEST_F(SpellsTest, EverySoundThatTheViewsNameHasAFile) {
    TArray<FileId> files = {AV_SOUND_WHOOSH, AV_SOUND_SCRIPTED_IMPACT};
    for (const auto& row : AV_SOUND_IMPACTS) files.Append(row);
    for (const auto& row : AV_SOUND_ARMOR_STEPS) files.Append(row.files);
    files.Append(AV_SOUND_FIXED_IMPACTS);
    files.Append(AV_SOUND_CROWDS);
    files.Append(AV_SOUND_EFFECT_FILES);
    for (const FileId file : files) EXPECT_TRUE(!file || ContentGetCatalog().Find(file)) << std::hex << file;
}

}  // namespace
