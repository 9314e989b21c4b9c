#include <gtest/gtest.h>

#include "Tests/Engine/Model/Fixture/ModelStage.h"
#include "Vq/AgentView/Anim/AvCharAnim.h"

namespace {

HModel MakeModel(std::initializer_list<std::string_view> names) {
    ModelDesc desc = MakeTestArm();
    const auto pattern = desc.sequences[0];
    desc.sequences.Clear();
    for (const std::string_view name : names) {
        desc.sequences.Add(pattern);
        desc.sequences.Top().id = SndKeyFromName(name);
    }
    return ModelCreate(CModelStage::Store(desc), {});
}

// Models' files hold these numbers.
static_assert(AV_CLASS_IDLE == 0x33E46F23 && AvSequenceId(AV_CLASS_IDLE, AV_STYLE_UNARMED) == 0x8985FC38);
static_assert(AV_SEQUENCE_GADGET_ACTIVATE == 0x35E6AE29 && AV_POSE_SEQUENCES[2] == 0x592F606E);

TEST(AnimationSet, TakesTheNearestClassAndThenTheNearestStyle) {
    CModelStage stage;
    CAvCharAnim set(MakeModel({"ustdidl", "sstdidl", "uattack", "battack", "sattcon", "yrunfor"}));
    const struct {
        EAvStyle style;
        ECharAnim animation;
        std::string_view found;
    } cases[] = {
        {AV_STYLE_UNARMED, ANIM_IDLE, "ustdidl"},      {AV_STYLE_ONE_HAND, ANIM_IDLE, "sstdidl"},
        {AV_STYLE_TWO_HANDS, ANIM_ATTACK, "battack"},  {AV_STYLE_SHIELD, ANIM_ATTACK_FOLLOW, "sattcon"},
        {AV_STYLE_BOW, ANIM_ATTACK_FOLLOW, "battack"},  // never another style's follow-up
        {AV_STYLE_UNARMED, ANIM_WALK, "yrunfor"},       // in a style that isn't among the preferred
        {AV_STYLE_UNARMED, ANIM_RELEASE, "uattack"},   {AV_STYLE_UNARMED, ANIM_STRUCK, ""},
    };
    // The second round reads what the set has remembered.
    for (int round = 0; round < 2; ++round) {
        for (const auto& [style, animation, found] : cases) {
            const AvSequence sequence = set.Lookup(style, animation);
            EXPECT_EQ(sequence ? sequence.id : 0, found.empty() ? 0 : SndKeyFromName(found)) << found;
        }
    }
    EXPECT_EQ(set.Find(AV_STYLE_TWO_HANDS, AV_CLASS_ATTACK).id, SndKeyFromName("battack"));
    EXPECT_EQ(set.Find(AV_STYLE_ROD, AV_CLASS_ATTACK).id, SndKeyFromName("uattack"));
    EXPECT_FALSE(set.Find(AV_STYLE_UNARMED, AV_CLASS_RUN));
}

TEST(AnimationSet, VariantsCountFromOneAndGoRound) {
    CModelStage stage;
    const HModel model = MakeModel({"edance", "edance", "edance"});
    EXPECT_EQ(AvSeqPick(model, AV_SEQUENCE_DANCE, 1).index, 0u);
    EXPECT_EQ(AvSeqPick(model, AV_SEQUENCE_DANCE, 5).index, 1u);
    EXPECT_FALSE(AvSeqPick(model, AV_SEQUENCE_TALK, 1));
}

TEST(AnimationSet, IsKeptWhileUsedAndForAMinuteAfter) {
    CModelStage stage;
    const HModel model = MakeModel({"ustdidl"});
    CAvCharAnimCache cache;
    std::shared_ptr<CAvCharAnim> used = cache.Acquire(model);
    const std::weak_ptr<CAvCharAnim> first = used;
    const auto pass = [&](float seconds) {
        stage.Pass(seconds);
        cache.Purge();
    };
    pass(100);
    used.reset();
    pass(40);
    EXPECT_EQ(cache.Acquire(model), first.lock());
    pass(61);
    EXPECT_TRUE(first.expired());
}

}  // namespace
