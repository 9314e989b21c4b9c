#include <gtest/gtest.h>

#include "Base/File/PendingFile.h"
#include "Engine/Agent/Agent.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Const/ConstEffect.h"

namespace {

TEST(CharView, ItsGaitFollowsItsSpeedAndTheWayThatItFaces) {
    CViewStage stage;
    stage.AddPlayer({0, -200});
    const AgentId walker = stage.AddPlayer({0, 0});
    const struct {
        float speed;
        EAgentFacing facing;
        uint32_t status;
        ECharAnim gait;
    } cases[] = {
        {1, AGENT_FACING_FORWARD, 0, ANIM_RUN},
        {0.3f, AGENT_FACING_FORWARD, 0, ANIM_WALK},
        {1, AGENT_FACING_BACK, 0, ANIM_WALK_BACK},
        {1, AGENT_FACING_LEFT, 0, ANIM_STRAFE_LEFT},
        {1, AGENT_FACING_FORWARD_RIGHT, 0, ANIM_RUN_RIGHT},
        {1, AGENT_FACING_FORWARD, CHAR_STATUS_LIMPING, ANIM_LIMP},
    };
    for (const auto& [speed, facing, status, gait] : cases) {
        stage.Send(AgentMsgMoveParams{walker, speed, facing}, CharMsgStatus{walker, status});
        stage.WalkTo(walker, AgentGetPosition(walker) + Coord2f{400 * speed, 0});
        stage.Pass(1);
        EXPECT_EQ(stage.GetView(walker).GetAnimation(), gait);
        stage.Pass(1.5f);
        EXPECT_EQ(stage.GetView(walker).GetAnimation(), ANIM_IDLE);
        EXPECT_EQ(AvGetPosition(walker), (Coord3f{AgentGetPosition(walker).x, 0, -1}));
    }
}

TEST(CharView, BeginsFromWhatWasReportedBeforeItCame) {
    CViewStage stage;
    constexpr AgentId corpse = 1;
    EXPECT_FALSE(AvCharHasData(corpse));
    EXPECT_EQ(AvCharGetAllegiance(corpse), CHAR_ALLEGIANCE_NONE);
    stage.Send(CharMsgEvent{CHAR_EVENT_LEVEL, corpse, 12}, CharMsgStatusInit{corpse, CHAR_STATUS_DEAD});
    EXPECT_EQ(AvCharGetHealth(corpse).fraction, 0);

    ASSERT_EQ(stage.AddMonster({0, 0}), corpse);
    stage.Pass(0.1f);
    EXPECT_EQ(AvCharGetLevel(corpse), 12);
    AvCharRebuildModel(corpse);
    EXPECT_EQ(stage.GetView(corpse).GetAnimation(), ANIM_DEAD);
    stage.Remove(corpse);
    EXPECT_EQ(AvCharGetFlags(corpse), 0u);
}

TEST(CharView, TheDeadLieAlongASlopeAtEveryHeading) {
    CViewGround ground;
    MapDesc slope = MapDescribePlain(2);
    for (int32_t y = 0; y <= slope.ground.dims.y; ++y)
        for (int32_t x = 0; x <= slope.ground.dims.x; ++x)
            slope.ground.heights[{x, y}] = float(-30 * x - 20 * y);
    ModelDesc plank = MakeTestArm();
    plank.points = {{AV_POINT_HEAD, {{0, 40, 0}, 0}}, {AV_POINT_RIGHT_HAND, {{40, 0, 0}, 0}}};
    const FileId file = CModelStage::Store(plank);
    CViewWorld world(CMapStage::Store(std::move(slope)), MISSION_MAP_GAME);
    world.camera = {{0, -300, MapGetTerrainAltitude({0, 0}) - 500}, {0, 0, MapGetTerrainAltitude({0, 0})}};

    for (float heading = -3; heading < 3.2f; heading += 0.75f) {
        const AgentId corpse = world.AddMonster({0, 0, heading}, file);
        world.Send(CharMsgStatus{corpse, CHAR_STATUS_DEAD});
        world.Pass(0.1f);
        const CAvChar& view = CViewStage::GetView(corpse);
        for (const EAvPoint key : {AV_POINT_HEAD, AV_POINT_RIGHT_HAND}) {
            const Coord3f point = view.GetActionPoint(key);
            EXPECT_NEAR(MathLength(point - view.GetPosition()), 40, 0.1f);
            EXPECT_NEAR(point.z - MapGetTerrainAltitude(AvFlat(point)),
                        view.GetPosition().z - MapGetTerrainAltitude({0, 0}), 0.2f)
                << heading;
        }
        EXPECT_GT(MathDot(MathNormalize(AvFlat(view.GetActionPoint(AV_POINT_HEAD))), view.GetDirection()),
                  0.999f);
    }
}

TEST(CharView, KeepsItsWeaponAndMarkerThroughChangesOfBody) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0});
    stage.AddMonster({0, 9000});
    const auto countDrawn = [&] {
        stage.Settle();
        return stage.GetView(hero).modelCount;
    };
    const size_t bare = countDrawn();
    stage.Equip(hero, ITEM_EQUIP_SECONDARY_HAND, ITEM_TYPE_SHIELD, THINGS_SHIELD);
    AvCharSetNpcMarker(hero, 0);
    const size_t armed = countDrawn();
    EXPECT_GT(armed, bare);
    const float height = AvGetHeight(hero);

    stage.Send(CharMsgTransform{hero, 1});
    countDrawn();
    EXPECT_LT(AvGetHeight(hero), height);
    stage.Send(CharMsgTransform{hero, 0});
    EXPECT_EQ(countDrawn(), armed);
    AvCharRebuildModel(hero);
    EXPECT_EQ(countDrawn(), armed);
    EXPECT_EQ(AvGetHeight(hero), height);
}

TEST(CharView, FallsWithItsOwnWeaponInHandAlsoWhenThatWasAlight) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0});
    stage.Equip(hero, ITEM_EQUIP_PRIMARY_HAND, ITEM_TYPE_SWORD, THINGS_SWORD);
    const auto holdsItsOwn = [&](uint32_t status) {
        stage.Send(CharMsgStatus{hero, status});
        stage.Pass(0.1f);
        return CpsGetSlotItem(stage.GetView(hero).BuildPreview().composite, ITEM_EQUIP_PRIMARY_HAND) != 0;
    };
    EXPECT_TRUE(holdsItsOwn(0));
    EXPECT_FALSE(holdsItsOwn(CHAR_STATUS_KINDLED));
    EXPECT_TRUE(holdsItsOwn(CHAR_STATUS_KINDLED | CHAR_STATUS_DEAD));
    EXPECT_FALSE(holdsItsOwn(CHAR_STATUS_KINDLED));
}

TEST(CharView, GetsAMarkerWhoseFileComesLateUnlessItHasBeenTakenAway) {
    CViewStage stage;
    const AgentId marked = stage.AddPlayer({0, 0}), cleared = stage.AddPlayer({60, 0});
    const FileId file = ConstNpcBangGet(0).files[0];
    ASSERT_TRUE(FileExists(file) && FileDelete(file));
    for (const AgentId agent : {marked, cleared}) AvCharSetNpcMarker(agent, 0);
    AvCharClearNpcMarker(cleared);
    stage.Settle();
    const size_t bare = stage.GetView(marked).modelCount;

    ASSERT_TRUE(FileWrite(file, *ContentGetCatalog().Read(file)));
    stage.Settle();
    EXPECT_GT(stage.GetView(marked).modelCount, bare);
    EXPECT_EQ(stage.GetView(cleared).modelCount, bare);
}

TEST(CharView, IsSeenAtOnceThoughAPieceOfItsClothesIsOnItsWay) {
    CViewStage stage;
    constexpr uint32_t drover = CHAR_PROFESSION_DROVER;
    const auto isSeen = [&](float x) {
        const AgentId agent = stage.AddPlayer({x, 0}, drover);
        stage.Dress(agent, drover, OUTFIT_STARTER);
        stage.Settle();
        return stage.GetView(agent).modelCount != 0;
    };
    EXPECT_TRUE(isSeen(0));
    struct : IFileSupplier {
        bool Request(FileId) override { return true; }
    } downloader;
    FileSetSupplier(&downloader);
    const FileId coat = CpsDataGetItem(ConstOutfitGetPiece(drover, OUTFIT_STARTER, OUTFIT_CHEST))
                            ->GetFile(CHAR_SEX_MALE, CPS_FILE_GEOMETRY);
    ASSERT_TRUE(FileExists(coat) && FileDelete(coat));
    EXPECT_TRUE(isSeen(60));
}

TEST(Weapons, TheStyleFollowsFromBothHandsAndTheStatus) {
    CViewStage stage;
    constexpr EItemType NONE = ITEM_TYPE_NONE;
    const struct {
        EItemType weapon, offhand;
        uint32_t status;
        EAvStyle style;
        bool replacesWeapon;
    } cases[] = {
        {ITEM_TYPE_SWORD, NONE, 0, AV_STYLE_ONE_HAND, false},
        {ITEM_TYPE_SWORD, ITEM_TYPE_SHIELD, 0, AV_STYLE_SHIELD, false},
        {ITEM_TYPE_ROD, ITEM_TYPE_SHIELD, 0, AV_STYLE_ROD, false},
        {ITEM_TYPE_BOW, NONE, CHAR_STATUS_KINDLED, AV_STYLE_BOW, true},
        {ITEM_TYPE_BOW, NONE, 1 << 16, AV_STYLE_JAVELIN, true},
        {ITEM_TYPE_BOW, NONE, 3 << 16, AV_STYLE_BOW, false},
        {ITEM_TYPE_BUNDLE, NONE, 1 << 16, AV_STYLE_CARRYING, false},
        {ITEM_TYPE_HAMMER, NONE, 2 << 24, AV_STYLE_PAIR, false},
        {NONE, NONE, 1 << 16, AV_STYLE_UNARMED, false},
        {NONE, NONE, 5 << 16, AV_STYLE_ONE_HAND, true},
    };
    const auto hold = [&](EItemType type) {
        return AvHeldItem(type == NONE ? 0 : stage.MakeItem(type, THINGS_SWORD));
    };
    for (const auto& row : cases) {
        const AvWeaponLook look = AvWeaponsGetLook(hold(row.weapon), hold(row.offhand), row.status);
        EXPECT_EQ(look.style, row.style) << &row - cases;
        EXPECT_EQ(look.weapon.file != 0, row.replacesWeapon) << &row - cases;
    }
}

TEST(ItemView, OutlastsItsAgentUntilTheHandReachesIt) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0}), near = stage.AddLoot({30, 0}),
                  missed = stage.AddLoot({0, 30});
    uint32_t pickedUp = 0;
    stage.Hear(UI_MSG_ITEM_PICKED_UP, [&](uint32_t item) { pickedUp = item; });
    const uint32_t item = AvItemGetItemId(near);
    stage.Send(CharMsgEvent{CHAR_EVENT_PICK_UP, hero, 0});
    AvItemPickUp(near, hero);
    stage.Remove(near);
    EXPECT_EQ(AvGetType(near), AV_TYPE_ITEM);
    EXPECT_FALSE(AvFilterTest(near, AV_FILTER_ITEM));
    stage.Pass(1.5f);
    EXPECT_EQ(AvGetType(near), AV_TYPE_NONE);
    EXPECT_EQ(pickedUp, item);

    // Without the animation it would lie there for ever.
    AvItemPickUp(missed, hero);
    stage.Remove(missed);
    stage.Pass(9, 0.1f);
    EXPECT_EQ(AvGetType(missed), AV_TYPE_NONE);
}

TEST(Views, FaultyReportsChangeNothing) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0});
    stage.Pass(0.1f);
    const Av::Event faulty[] = {
        Av::ChangeHealth{0, NAN, 0, 0},    Av::ChangeHealth{0, -0.5f, SKILLS, 0},
        Av::KnockDown{INFINITY},           Av::SetStatFraction{AV_CHAR_STATS, 0},
        Av::Equip{ITEM_EQUIP_SLOTS, 1},    Av::SetAllegiance{9},
        Av::SetProfessions{11, 0},         Av::Projectile{{NAN, 0}, 1, 1, 1},
        Av::MannequinClear{AV_MANNEQUINS}, Av::PlayVoice{1, SND_FLAG_TYPE},
    };
    for (const Av::Event& event : faulty) AvReport(hero, event);
    AvCreateChar(0xFFFF'FFF0, CHAR_CLASS_MONSTER_BASE);
    AvCreateGadget(77, 0);
    EXPECT_TRUE(AvGetScene()->sequencer.IsIdle());
    stage.Pass(0.1f);
    EXPECT_EQ(AvCharGetHealth(hero).fraction, 1);
    EXPECT_EQ(AvCharGetAllegiance(hero), CHAR_ALLEGIANCE_PARTY);
    EXPECT_EQ(stage.GetView(hero).GetAnimation(), ANIM_IDLE);
    EXPECT_EQ(AvGetType(77), AV_TYPE_NONE);
}

TEST(Views, EndWhileALineForTheLogStillWaitsForItsWords) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0});
    stage.Pass(0.1f);
    TextHoldDecodes(true);
    stage.GetView(hero).Log("stumbles");
}

TEST(Views, ThingsWithoutAModelDoNoHarm) {
    CViewStage stage;
    const AgentId hero = stage.AddPlayer({0, 0}), gadget = stage.AddGadget({100, 0}, 0);
    const AgentId monster = stage.AddMonster({0, 100}, 0);
    stage.Equip(hero, ITEM_EQUIP_PRIMARY_HAND, ITEM_TYPE_SWORD, 0);
    AvGadgetLaunch(gadget);
    AvGadgetActivate(gadget, 0);
    AvGadgetSetColor(gadget, 1);
    AvCharQueueAttack(monster, hero, true);
    AvCharKnockDown(monster, 1);
    for (const AgentId agent : {gadget, monster}) {
        AvSetTarget(agent);
        stage.Pass(2, 0.1f);
        EXPECT_EQ(AvGetTarget(), agent);
    }
    EXPECT_TRUE(AvGetScene()->sequencer.IsIdle());
}

TEST(Views, AGadgetIsSeenWhenItsModelHasComeInTheStateThatItHasByThen) {
    CViewStage stage;
    ModelDesc gate = MakeTestArm();
    gate.sequences[0].id = AV_SEQUENCE_GADGET_IDLE;
    gate.sequences[1].id = AV_SEQUENCE_GADGET_ACTIVATE;
    constexpr FileId file = THINGS_TORCH;
    ASSERT_TRUE(FileExists(file) && FileDelete(file));
    const AgentId open = stage.AddGadget({0, 0}, file), shut = stage.AddGadget({60, 0}, file);
    const auto isDrawn = [&](AgentId gadget) {
        stage.Settle();
        return AvGetScene()->manager.Find(gadget)->modelCount > 0;
    };
    AvGadgetActivate(open, AV_GADGET_ANIMATE_OPENING);
    EXPECT_FALSE(isDrawn(open) || isDrawn(shut));

    ASSERT_TRUE(FileWrite(file, ModelWrite(gate)));
    EXPECT_TRUE(isDrawn(open) && isDrawn(shut));
    const auto getHand = [](AgentId gadget) {
        const CAvAgent& view = *AvGetScene()->manager.Find(gadget);
        return view.GetActionPoint(TEST_HAND) - view.GetPosition();
    };
    EXPECT_NEAR(MathLength(getHand(open) - getHand(shut)), 100, 0.1f);
}

TEST(Views, MannequinsAreDrawnNearTheCameraUntilTheyAreCleared) {
    CViewStage stage;
    const auto isDrawn = [&] {
        stage.Settle();
        return stage.agentModels.count > 0;
    };
    const Av::MannequinSet figure = {3, CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 1), 0, {}};
    AvMannequinPlace(3, {0, 5000, 0}, {0, -1});
    AvMannequinSet(figure);
    AvMannequinPlace(3, {0, 0, 0}, {0, -1});
    EXPECT_FALSE(isDrawn());
    AvMannequinSet(figure);
    EXPECT_TRUE(isDrawn());
    AvMannequinClear(3);
    EXPECT_FALSE(isDrawn());
}

}  // namespace
