#include "Base/File/PendingFile.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

TEST(PreScene, EachHasItsSpotAndOnlyTheFirstACamera) {
    const CClientStage client({.screens = {}});
    for (const uint32_t choice : {0, 1, 2, 3, 7}) {
        const PreChapter* const chapter = PreEnvironmentFindChapter(choice);
        ASSERT_TRUE(chapter) << choice;
        PreEnvironment scene(*chapter);
        const PreSpot spot = scene.GetCharacterPlacement();
        EXPECT_NEAR(spot.position.x, 0, 0.01f) << choice;
        EXPECT_LT(spot.position.z, 0) << choice;
        EXPECT_NEAR(spot.forward.y, 1, 0.01f) << choice;
        EXPECT_EQ(bool(scene.GetLightZone()), choice >= 2);

        const auto camera = scene.GetCamera(0);
        ASSERT_EQ(camera.has_value(), choice == 0);
        if (!camera) continue;
        EXPECT_LT(camera->eye.z, spot.position.z);
        EXPECT_NEAR(camera->target.y - camera->eye.y, -1, 0.01f);
        EXPECT_NE(scene.GetCamera(5)->eye, camera->eye);
    }
}

TEST(PreScene, OneWhoseFilesCantBeHadGivesWayToTheDefault) {
    const CClientStage client({.screens = {}});
    for (const uint32_t choice : {1u, PRE_CHAPTER_DEFAULT})
        ASSERT_EQ(PreEnvironmentFindChapter(choice), &PreChapterGet(choice));
    FileSetSupplier(nullptr);
    ASSERT_TRUE(FileDelete(PRE_FILE_2_COMPANION));
    EXPECT_EQ(PreEnvironmentFindChapter(1), &PreChapterGet(PRE_CHAPTER_DEFAULT));
}

TEST(PreScene, ModelsThatLackTheirPointsLeaveTheCharacterAtTheOrigin) {
    const CClientStage client({.screens = {}});
    for (const EPreRole role : {PRE_ROLE_SCENERY, PRE_ROLE_SPOTS}) {
        const PrePart parts[] = {{PRE_ROLE_MAIN, PRE_FILE_PLATFORM},
                                 {role, PRE_FILE_PLATFORM},
                                 {PRE_ROLE_FLOCK, PRE_FILE_PLATFORM}};
        PreChapter chapter = PreChapterGet(0);
        chapter.parts = parts;
        EXPECT_EQ(PreEnvironment(chapter).GetCharacterPlacement().position, Coord3f{});
    }
}

TEST(PreScene, BirdsFlyOnlyWhereTheCarrierHasPoints) {
    const CClientStage client({.screens = {}});
    for (const auto& [file, birds] : {std::pair{PRE_FILE_FLOCK, PRE_BIRDS}, {PRE_FILE_PLATFORM, 0}}) {
        TArray<HGrModel> drawList;
        CPreFlock(file, 0, MODEL_CREATE_NO_TEXTURE_WAIT).Animate(0.1f, drawList);
        EXPECT_EQ(drawList.Count(), birds);
    }
}
