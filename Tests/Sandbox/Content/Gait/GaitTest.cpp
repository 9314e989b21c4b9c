// Feet, as the client poses them from the files.
#include "Sandbox/Content/Gait/Gait.h"

#include <gtest/gtest.h>

#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/People/People.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

static_assert(GaitSequenceId("stdidl") == MODEL_SEQUENCE_REST * 23 + 19 - 0x20000000);
static_assert(GaitSequenceId("xtalk", GAIT_EMOTE) == 0x339EC012 &&
              GaitSequenceId("dance", GAIT_EMOTE) == 0x31939CBB);

constexpr uint32_t SOLE = 1;

struct Going {
    uint32_t sequence;
    float speed = 0, degrees = 0;  // to the right of ahead
};

class GaitTest : public testing::Test {
protected:
    // A model with an attachment point at each vertex that stands on the ground.
    HModel WithSoles(ModelDesc desc, const Mesh& mesh) {
        for (const MeshVertex& vertex : mesh.vertices) {
            const auto isThere = [&](const ModelPointDesc& point) {
                return point.spot.position == vertex.position;
            };
            if (vertex.position.z > -0.01f && std::ranges::none_of(desc.points, isThere))
                desc.points.Add({SOLE, {vertex.position, vertex.bones.ids[0]}});
        }
        desc.kind = MODEL_KIND_WHOLE;
        desc.meshes = {{mesh, LookPainted(TEST_TEXTURE)}};
        return ModelCreate(stage.Store(desc), {}, MODEL_CREATE_NO_TEXTURE_WAIT);
    }

    // The model is moved as the server would move it, so what touches the ground must stay where it is.
    void ExpectPlanted(const HModel& model, const Going& going) {
        constexpr float STEP = 0.004f, TOUCHING = 0.12f;
        SCOPED_TRACE(testing::Message() << std::hex << going.sequence);
        const ModelSequenceRange range = ModelGetSequenceRange(model, going.sequence);
        ASSERT_GE(range.count, 1u);
        const ModelSequenceInfo info = ModelQuerySequence(model, range.first);
        EXPECT_EQ(info.value, going.speed);
        ModelPlaySequenceIndex(model, range.first, MODEL_PLAY_CUT);

        const Coord3f velocity =
            TurnAbout(AXIS_UP, going.degrees * TURN_DEGREE).Apply(AXIS_FORWARD * going.speed);
        std::map<size_t, Coord3f> planted;
        float slide = 0, depth = 0, secondsDown = 0;
        for (float now = STEP; now < 1.5f * info.seconds; now += STEP) {
            ModelMoveTo(model, velocity * now);
            stage.Frame(model, STEP);
            TArray<Coord3f> soles;
            ModelGetLinkPoints(model, SOLE, soles);
            for (size_t i = 0; i < soles.Count(); ++i) {
                depth = std::max(depth, soles[i].z);
                if (soles[i].z < -TOUCHING)
                    planted.erase(i);
                else
                    slide =
                        std::max(slide, MathLength(soles[i] - planted.emplace(i, soles[i]).first->second));
            }
            if (!planted.empty()) secondsDown += STEP;
        }
        EXPECT_LT(slide, 1 + going.speed / 200);
        EXPECT_LT(depth, 1);
        EXPECT_GT(secondsDown, 0.4f * info.seconds) << "it floats";
        const auto isStep = [](const ModelActionPoint& event) {
            return event.key == GAIT_EVENT_LEFT_STEP || event.key == GAIT_EVENT_RIGHT_STEP;
        };
        EXPECT_EQ(std::ranges::count_if(ModelGetSequenceActionPoints(model, range.first), isStep),
                  going.speed > 0 ? 2 : 0);
    }

    CModelStage stage;
};

TEST_F(GaitTest, NoPlantedFootOfAPersonSlides) {
    const Going goings[] = {{GaitSequenceId("wlkfor"), MOVE_STROLL_SPEED},
                            {GaitSequenceId("runfor"), MOVE_RUN_SPEED},
                            {GaitSequenceId("runfrt"), MOVE_RUN_SPEED, 45},
                            {GaitSequenceId("runlt"), MOVE_RUN_SPEED, -90},
                            {GaitSequenceId("wlkbak"), MOVE_BACKWARD_SPEED, 180},
                            {GaitSequenceId("wlkblt"), MOVE_BACKWARD_SPEED, -135},
                            {GaitSequenceId("stdidl")},
                            {GaitSequenceId("attack", GAIT_SWORD)},
                            {GaitSequenceId("spcst")},
                            {GaitSequenceId("struck")},
                            {GaitSequenceId("dance", GAIT_EMOTE)}};
    for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
        const HModel person =
            WithSoles(PeopleDescribeMotions(sex), PeopleDescribePart({sex, COMPOSITE_FEET}).meshes[0].mesh);
        for (const Going& going : goings) ExpectPlanted(person, going);
    }
}

TEST_F(GaitTest, NoPlantedPawSlides) {
    const HModel wolf = WithSoles(WolfDescribe(), WolfSculpt().GetMesh());
    for (const Going& going : {Going{GaitSequenceId("wlkfor"), MOVE_STROLL_SPEED},
                               {GaitSequenceId("runfor"), MOVE_RUN_SPEED},
                               {GaitSequenceId("stdidl")}})
        ExpectPlanted(wolf, going);
}

}  // namespace
