#include <gtest/gtest.h>

#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/AgentView/Fx/AvShadow.h"

namespace {

constexpr uint32_t LIVING_FOES = AV_FILTER_FOE | AV_FILTER_NO_DEAD;

struct Targets : testing::Test, CViewStage {
    Targets() { Pass(0.1f); }

    AgentId PickAt(const Coord3f& point, uint32_t filter = AV_FILTER_CHARS | AV_FILTER_ITEM) {
        return AvPick(filter, GrTransformPointToScreen(GrCameraGet(), point));
    }

    const AgentId hero = AddPlayer({0, 0, MATH_PI / 2});
    const AgentId far = AddMonster({0, 900}), left = AddMonster({-200, 250}), right = AddMonster({300, 400});
};

TEST_F(Targets, SteppingVisitsEachOnceAndSurvivesThoseWhoGo) {
    const auto step = [](AgentId (*next)(uint32_t), int count) {
        std::vector<AgentId> found;
        while (count--) found.push_back(next(LIVING_FOES));
        return found;
    };
    EXPECT_EQ(step(AvTargetNext, 4), (std::vector{left, right, far, left}));
    EXPECT_EQ(step(AvTargetPrevious, 3), (std::vector{far, right, left}));
    EXPECT_EQ(step(AvTargetNextOnScreen, 3), (std::vector{far, right, left}));
    EXPECT_EQ(AvTargetNearest(LIVING_FOES), left);
    EXPECT_EQ(AvGetManualTarget(), left);

    Remove(left);
    EXPECT_EQ(AvGetTarget(), 0u);
    Remove(right);
    EXPECT_EQ(step(AvTargetNext, 2), (std::vector{far, far}));
    // A foe that was out of reach for a while is found again.
    for (const float y : {5900.0f, 900.0f}) {
        Send(AgentMsgPlace{far, AgentMsgFromPoint({0, y})});
        Pass(1);
        EXPECT_EQ(AvTargetNext(LIVING_FOES), y < 1000 ? far : 0);
    }
}

TEST_F(Targets, TheAutomaticOneIsWhomTheCameraFacesOrElseWhatLiesNear) {
    const AgentId loot = AddLoot({50, 0});
    AvSetAutoTargetFacing(true);
    AvSetAutoTargetNearest(true);
    const std::pair<Coord2f, AgentId> cases[] = {
        {{0, 1}, far}, {{-2, 2.5f}, left}, {{3, 4}, right}, {{0, -1}, loot}};
    for (const auto& [direction, chosen] : cases) {
        camera.position = {-100 * direction.x, -100 * direction.y, -200};
        Pass(0.3f);
        EXPECT_EQ(AvGetTarget(), chosen);
    }
    AvItemSetOwner(loot, far);
    Pass(0.1f);
    EXPECT_EQ(AvGetTarget(), 0u);
}

TEST_F(Targets, WalkingChoosesOneUnlessTheManualOneIsNear) {
    AvSetAutoTargetMode(AV_AUTO_TARGET_WALKING);
    AvSetAutoTargetFacing(true);
    const auto walk = [&] {
        for (int frame = 0; frame < 4; ++frame) {
            AvSetWalkDirection({0.3f, 0.4f});
            Frame();
        }
        return AvGetAutoTarget();
    };
    EXPECT_EQ(walk(), right);
    EXPECT_TRUE(AvIsAutoTargetAimed());
    Pass(0.6f);
    EXPECT_FALSE(AvIsAutoTargetAimed());
    AvSetTarget(left);
    EXPECT_EQ(walk(), 0u);
    AvSetAutoTargetMode(AV_AUTO_TARGET_FACING);
}

TEST_F(Targets, HidingNestsAndGivesTheTargetBack) {
    AvSetTarget(left);
    AvHideAll();
    AvHideAll();
    AvSetTarget(right);
    AvShowAll();
    EXPECT_EQ(AvGetTarget(), 0u);
    EXPECT_EQ(PickAt(AvGetPosition(left) + MODEL_UP * 20), 0u);
    AvShowAll();
    EXPECT_EQ(AvGetTarget(), left);
}

TEST_F(Targets, ACutSceneLeavesTheReachOfShadowsAlone) {
    const uint32_t before = AvPrefGet(AV_PREF_SHADOW_DETAIL);
    AvPrefSet(AV_PREF_SHADOW_DETAIL, AV_SHADOW_TYPES - 1);
    const float reach = AvShadowGetDistanceMax();
    AvCinematicBegin();
    EXPECT_EQ(AvShadowGetDistanceMax(), reach);
    AvCinematicEnd();
    AvPrefSet(AV_PREF_SHADOW_DETAIL, before);
}

TEST_F(Targets, OneThatWentOutOfSightIsTakenUpAgain) {
    AvSetTarget(left);
    AvDestroyChar(left);
    AvCreateChar(left, CHAR_CLASS_MONSTER_BASE + 2);
    EXPECT_EQ(AvGetTarget(), left);
}

TEST_F(Targets, PickingFindsWhoIsUnderThePointFromAnyAngle) {
    for (const MapCamera view : {MapCamera{{0, -600, -300}, {0, 0, -40}},
                                 MapCamera{{-200, 250, -1500}, {-200, 250, 0}, {0, 1, 0}}}) {
        camera = view;
        Pass(0.1f);
        for (const AgentId wolf : {left, right})
            EXPECT_EQ(PickAt(AvGetPosition(wolf) + MODEL_UP * (AvGetHeight(wolf) / 2)), wolf);
        EXPECT_EQ(PickAt(AvGetPosition(left) + MODEL_UP * 20, AV_FILTER_ITEM), 0u);
        EXPECT_EQ(PickAt({60, 330, 0}), 0u);
    }
}

TEST_F(Targets, NameTagsComeChangeAndGoInPairs) {
    std::string heard;
    const auto note = [&](const char* what) {
        return [&heard, what](const UiAgentName& tag) {
            heard += StrPrintf("%s %u%s; ", what, tag.agent, tag.isClickable ? "" : " faint");
        };
    };
    const FrameSubscription listeners[] = {
        FrameSubscribe(UI_MSG_AGENT_NAME_ADD, note("add")),
        FrameSubscribe(UI_MSG_AGENT_NAME_UPDATE, note("update")),
        FrameSubscribe(UI_MSG_AGENT_NAME_REMOVE,
                       [&](AgentId agent) { heard += StrPrintf("remove %u; ", agent); }),
    };
    const auto take = [&] { return std::exchange(heard, {}); };
    Remove(far);
    AvSetNameTagFilterB(AV_FILTER_FOE);
    EXPECT_EQ(take(), "add 3 faint; add 4 faint; ");
    AvSetTarget(left);
    EXPECT_EQ(take(), "update 3; ");
    Send(AgentMsgPlace{right, AgentMsgFromPoint({0, 1600})});
    Pass(1);
    EXPECT_EQ(take(), "remove 4; ");
    AvCinematicBegin();
    EXPECT_EQ(take(), "update 3 faint; remove 3; ");
    AvCinematicEnd();
    EXPECT_EQ(take(), "add 3 faint; update 3; ");
    Remove(left);
    EXPECT_EQ(take(), "update 3 faint; remove 3; ");
}

}  // namespace
