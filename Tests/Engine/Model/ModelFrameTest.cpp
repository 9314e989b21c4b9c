#include <thread>

#include "Base/Services/Riff.h"
#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Sound/Snd.h"
#include "Tests/Engine/Model/ModelTest.h"

namespace {

using ModelFrame = ModelTest;
enum EWonderSubmodel { LUSTRE, GLOW, FINE, CLOUD, CLOTH, LIGHTNING, STREAK, SUBMODELS };

TEST_F(ModelFrame, PointsFollowPlacementSequencesAndLayers) {
    const HModel model = Create(Store(MakeTestWonder()));
    ModelSetPositionForward(model, {100, 0, 0}, {1, 0, 0});
    ModelSetScale(model, 2);
    EXPECT_EQ(GetPoint(model), (Coord3f{100, 0, 0})) << "until it is posed";
    ModelPlaySequence(model, TEST_REACH, MODEL_PLAY_CUT);
    Frame(model, 0.25f);
    EXPECT_TRUE(IsNear(GetPoint(model), {150, -30, 0}));

    ModelSetPosition(model, {0, 0, 0}, {0, 1.01f, 0}, MODEL_UP);
    EXPECT_TRUE(Logged("Invalid forward"));
    ModelAddLayerSequence(model, TEST_SPIN, 1, MODEL_PLAY_FROZEN);
    ModelSetLayerSequenceTime(model, TEST_SPIN, 1);
    Frame(model, 0.25f);
    EXPECT_TRUE(IsNear(GetPoint(model), {20, 10, 0}));
    ModelRemoveLayerSequence(model, TEST_SPIN);
    Frame(model, 0.25f);
    EXPECT_TRUE(IsNear(GetPoint(model), {30, 150, 0}));

    const ModelCameraView camera = ModelGetCamera(model, 5);
    EXPECT_TRUE(IsNear(camera.position, {7.5f, 15, 22.5f}));
    EXPECT_NEAR(camera.value, 1.25f, 1e-3f);
}

TEST_F(ModelFrame, AnUnknownSequenceTakesOneFallbackAndThenTheFirst) {
    static const bool s_isSet = (ModelSetFallbackSequences({{{100, TEST_REACH}, {101, 100}}}), true);
    const HModel model = Create(Store(MakeTestArm()));
    for (const auto& [id, y] : {std::pair{100u, 100.0f}, {101u, 0.0f}, {102u, 0.0f}}) {
        ModelPlaySequence(model, id, MODEL_PLAY_CUT | MODEL_PLAY_ONCE | MODEL_PLAY_FROM_END);
        Frame(model);
        EXPECT_TRUE(s_isSet && IsNear(GetPoint(model), {15, y, 0})) << id;
    }
    EXPECT_EQ(ModelQuerySequence(model, 3).id, 1u);
    EXPECT_TRUE(Logged("invalid sequence 3"));
}

TEST_F(ModelFrame, DetailFallsWithDistanceUnlessItIsKept) {
    ModelDesc desc = MakeTestArm();
    desc.meshes.Add(desc.meshes[0]);
    desc.meshes[1].flags = MDLEXP_GEOSET_FINE_DETAIL;
    const HModel model = Create(Store(desc));
    const auto countAt = [&](float distance, uint32_t flags = 0) {
        ModelViewSet({0, distance, 0}, {0, -1, 0});
        Frame(model, 0, flags);
        return CountTriangles(0);
    };
    const uint32_t full = countAt(499), reduced = countAt(500);
    EXPECT_LT(reduced, full);
    EXPECT_EQ(countAt(1249), reduced);
    EXPECT_TRUE(GetSubmodel(1).isVisible);
    EXPECT_LT(countAt(1250), reduced);
    EXPECT_FALSE(GetSubmodel(1).isVisible);
    EXPECT_LT(countAt(10, MODEL_ANIMATE_KEEP_DETAIL), reduced);
    ModelForceFullDetail(true);
    EXPECT_EQ(countAt(5000), full);
    ModelForceFullDetail(false);
}

TEST_F(ModelFrame, OnlyWhatMovesCountsAsChanged) {
    const HModel prop =
        Create(Store({.points = {{TEST_HAND}}, .meshes = {{ShapeCard(1, 1), LookPainted(TEST_TEXTURE)}}}));
    Frame(prop);
    EXPECT_FALSE(Frame(prop) & MODEL_FLAG_CHANGED);
    ModelMoveTo(prop, {0, 0, 9});
    Frame(prop);
    EXPECT_EQ(IGrModelGetWorldTransform(drawn[0], 0).GetTranslation().z, 9);

    const HModel arm = Create(Store(MakeTestArm()));
    ModelLink(prop, TEST_HAND, arm, MODEL_LINK_OWN_SEQUENCE);
    ModelPlaySequence(arm, TEST_REACH, MODEL_PLAY_ONCE);
    Frame(prop);
    EXPECT_TRUE(Frame(prop, 2) & MODEL_FLAG_CHANGED);
    EXPECT_FALSE(Frame(prop) & MODEL_FLAG_CHANGED);
    ModelPlaySequence(arm, 1, MODEL_PLAY_CUT);
    EXPECT_TRUE(Frame(prop) & MODEL_FLAG_CHANGED) << "a child wakes up under a parent at rest";
    EXPECT_TRUE(IsNear(GetPoint(arm), {15, 0, 9}));
}

TEST_F(ModelFrame, ParticlesKeepTheirMaterialThroughEffectsAndFades) {
    ModelDesc desc = MakeTestWonder();
    desc.clouds[0].look = LookSmoke(TEST_TEXTURE, {});
    const HModel model = Create(Store(desc));
    Frame(model);
    const HGrMaterial smoke = GetSubmodel(CLOUD).material, cloth = GetSubmodel(CLOTH).material;
    ModelAddEffect(model, MODEL_EFFECT_HIT);
    for (const uint8_t alpha : {255, 100}) {
        ModelSetAlpha(model, alpha);
        Frame(model);
        EXPECT_TRUE(GetSubmodel(CLOUD).material == smoke && GetSubmodel(CLOTH).material != cloth);
    }
}

TEST_F(ModelFrame, ARampMayHaveOneKeyOrTwoAtATime) {
    ModelDesc desc = MakeTestWonder();
    desc.clouds[0].look = LookSmoke(TEST_TEXTURE, {{0, 0xFF402010}, {0, 0xFF804020}, {1, 0}});
    EXPECT_TRUE(ModelIsLoaded(Create(Store(desc))));
    const int32_t single[] = {500, 7};  // a time and its value
    CModelCursor in(std::as_bytes(std::span(single)));
    EXPECT_EQ(in.ReadRamp<int32_t>(1), (TModelTrack<int32_t>{{500, 500}, {7, 7}}));
}

TEST_F(ModelFrame, AModelThatWaitedForItsTexturesFadesIn) {
    ModelDesc desc = MakeTestArm();
    desc.meshes[0].look = LookPainted(GetNextId() + 1);
    FileSetSupplier(nullptr);  // so that nobody says that it will never come
    const FileId id = Store(desc);
    const HModel first = ModelCreateAt(id, {});
    Frame(first, 1);
    EXPECT_TRUE(drawn.IsEmpty());
    Store(*ContentGetCatalog().Read(TEST_TEXTURE));
    for (Frame(first); drawn.IsEmpty(); Frame(first, 0.1f)) std::this_thread::yield();
    const HGrMaterial fading = GetSubmodel(0).material;
    for (const uint32_t alpha : {63, 127, 191, 255}) {
        EXPECT_EQ(GetSubmodel(0).color >> 24, alpha);
        EXPECT_EQ(GetSubmodel(0).material == fading, alpha < 255);
        Frame(first, 0.1f);
    }
    Frame(ModelCreateAt(id, {}));
    EXPECT_EQ(GetSubmodel(0).color >> 24, 255u) << "they were there";
}

TEST_F(ModelFrame, TracksAndFlagsHideSubmodelsTogether) {
    const HModel model = Create(Store(MakeTestWonder()));
    ModelPlaySequence(model, TEST_REACH, MODEL_PLAY_CUT);
    const auto getShown = [&](float seconds, uint32_t flags = 0) {
        Frame(model, seconds, flags);
        std::string shown;
        for (size_t i = 0; i < SUBMODELS; ++i) shown += GetSubmodel(i).isVisible ? 'x' : '.';
        return shown;
    };
    EXPECT_EQ(getShown(0.1f, MODEL_ANIMATE_HIDE_PARTICLES), "xxx.xxx");
    EXPECT_EQ(getShown(0.5f, MODEL_ANIMATE_HIDE_GEOMETRY), "...x...");
    EXPECT_EQ(getShown(0.1f), "x.xxxxx");
    EXPECT_EQ(getShown(0.4f), "xxxxxxx");
    for (const uint32_t submodel : {CLOUD, CLOTH, LIGHTNING, STREAK})
        EXPECT_GT(CountVertices(submodel), 0u) << submodel;

    EXPECT_NEAR(ModelStopEffects(model, true), 0.5f, 0.05f);
    EXPECT_EQ(getShown(0.1f), "...x...");
    EXPECT_FALSE(Frame(model, 1) & MODEL_FLAG_PARTICLES_ALIVE);
    Frame(model, 0.1f, MODEL_ANIMATE_NO_DRAW);
    EXPECT_TRUE(drawn.IsEmpty());
}

TEST_F(ModelFrame, ParticlesAreBornAtTheirPointWhateverCarriesThem) {
    for (const uint32_t frame : {MODEL_NO_BONE, 0u, 1u}) {
        ModelDesc desc = MakeTestArm();
        desc.meshes[0].mesh = desc.meshes[0].mesh.OnBones({0, 1});
        desc.clouds = {{LookSparks(TEST_TEXTURE, {}), {}, {{{{20, 0, 0}, 1}, {.period = 0.01f}}}, {}, frame}};
        const HModel model = Create(Store(desc));
        ModelMoveTo(model, {0, 0, 50});
        ModelPlaySequence(model, TEST_REACH, MODEL_PLAY_CUT | MODEL_PLAY_ONCE | MODEL_PLAY_FROM_END);
        Frame(model, 0.1f);
        EXPECT_TRUE(IsNear(IGrModelGetTransformedBounds(drawn[0]).back().center, {20, 100, 50})) << frame;
    }
}

TEST_F(ModelFrame, ALightShinesFromItsBoneOncePosedAndWhileItIsShown) {
    const HModel lamp = Create(Store(MakeTestWonder())), lit = Create(Store(MakeTestArm()));
    const auto isLit = [&] {
        Frame(lit);
        return driver.Get<DdiCmdDrawBatch>()[0].draws[0]->lightMask != 0;
    };
    EXPECT_FALSE(isLit());
    ModelPlaySequence(lamp, TEST_REACH, MODEL_PLAY_CUT);
    Frame(lamp, 0.4f);
    const DdiLight light = driver.Get<DdiCmdSetLight>().Top().light;
    EXPECT_TRUE(IsNear(light.vector, {0, 40, -10}));
    EXPECT_TRUE(IsNear(light.color, {0.8f, 0, 0}));
    EXPECT_TRUE(isLit());
    Frame(lamp, 0.2f);
    EXPECT_FALSE(isLit());
}

TEST_F(ModelFrame, SoundsStartInTheirStretchAndAreForgottenWhenTheyEnd) {
    SndSetDeviceChoice(SND_DEVICE_MUTE);
    SndInit(1);
    // The script waits for 100 ms.
    constexpr uint8_t code[] = {2, 100, 0, 0, 0, 11, 10};
    CRiffWriter script(RIFF_TYPE_SOUND_SCRIPT);
    script.Set(2, ByteArray(std::as_bytes(std::span(code))));
    const FileId sound = Store(script.Save());
    ModelDesc desc = MakeTestArm();
    desc.sequences[1].sounds = {{sound, 0.5f}};
    desc.soundKeys = {{9, sound}};
    const FileId id = Store(desc);
    {
        const HModel model = Create(id), mute = Create(id, MODEL_CREATE_NO_SOUNDS);
        const auto isHeard = [&](const HModel& which, float seconds) {
            return Frame(which, seconds) & MODEL_FLAG_SOUNDS_PLAYING;
        };
        EXPECT_FALSE(isHeard(model, 0.9f)) << "in another sequence";
        for (const HModel& each : {model, mute})
            ModelPlaySequence(each, TEST_REACH, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
        EXPECT_FALSE(isHeard(mute, 0.9f));
        EXPECT_FALSE(isHeard(model, 0.5f));
        EXPECT_TRUE(isHeard(model, 0.01f));
        while (isHeard(model, 0.02f)) SndUpdate();

        TArray<FilePath> files;
        ModelGetFiles(model, 9, files);
        EXPECT_EQ(files, TArray<FilePath>{sound});
    }
    SndShutdown();
}

TEST_F(ModelFrame, CollisionLayersStandWhereTheModelDoes) {
    const HModel model = Create(Store(MakeTestWonder()));
    ModelMoveTo(model, {1000, 0, -5});
    ModelSetScale(model, 2);
    EXPECT_NEAR(ModelQueryHeight(model, {1090, 1, 0}, 1, 0).value(), -25, 0.01f);
    EXPECT_NEAR(ModelQueryHeight(model, {1003, 1, 0}, 2, 0).value(), -105, 0.01f);
    EXPECT_FALSE(ModelQueryHeight(model, {1090, 1, 0}, 2, 0));
    EXPECT_FALSE(ModelQueryHeight(model, {1003, 1, 0}, 3, 0));

    float distance = 5000;
    uint32_t layer = 9;
    EXPECT_TRUE(ModelIntersectRay(model, {0, 1, -60}, {1, 0, 0}, 0, distance, layer));
    EXPECT_NEAR(distance, 980, 0.01f);
    EXPECT_EQ(layer, 2u);
    EXPECT_FALSE(ModelIntersectRay(model, {-1, 1, -60}, {1, 0, 0}, 0, distance, layer));
    EXPECT_EQ(layer, 0u);

    HGrGeoset geoset;
    uint32_t checksum = 0;
    EXPECT_TRUE(ModelQueryCollision(model, {1003, 1, 0}, 2, 1, geoset, checksum) && geoset);
    EXPECT_FALSE(ModelQueryCollision(model, {1003, 1, 0}, 2, 1, geoset, checksum));
    EXPECT_TRUE(ModelQueryCollision(model, {0, 0, 0}, 2, 1, geoset, checksum) && !geoset && !checksum);
}

}  // namespace
