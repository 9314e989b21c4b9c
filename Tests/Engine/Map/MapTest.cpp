#include <gtest/gtest.h>

#include "Base/File/FileLoad.h"
#include "Base/File/PendingFile.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Agent/AgentContext.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/MapFile.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Sandbox/Content/Land/LandTiles.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/LogCapture.h"

namespace {

constexpr Coord3f DOWN = {0, 0, 1};
constexpr MapCamera OVERVIEW = {{-900, 2200, -900}, {0, -300, -100}};
constexpr AgentPoint ON_BRIDGE = {YARD_BRIDGE.x, YARD_BRIDGE.y, YARD_PLANE_BRIDGE};
constexpr float DECK_Z = -YARD_LEVEL - YARD_BRIDGE_RISE;

class Yard : public testing::Test, public CMapStage {
protected:
    Yard() {
        MapCreate(Store(MapDescribeWhiteYard()));
        GrTextureFinishLoads();
    }
    static uint32_t GetIndex(uint32_t propId) { return *PrFindProp(*IMapGet().props, propId); }
    bool IsDrawn(const HMapOverlay& overlay) const {
        const HGrModel& model = HandleGetObject(overlay)->model;
        return model && std::ranges::count(drawn, model);
    }
};

TEST_F(Yard, PlanesHaveTheirOwnAltitudesAndSurfaces) {
    EXPECT_FALSE(MapQueryAltitude(ON_BRIDGE)) << "its model isn't there yet";
    Frame(OVERVIEW);
    const float ground = MapGetTerrainAltitude(YARD_BRIDGE);
    EXPECT_NEAR(MapGetAltitude(ON_BRIDGE), DECK_Z, 1);
    EXPECT_EQ(MapGetAltitude({YARD_BRIDGE.x, YARD_BRIDGE.y}), ground);
    EXPECT_EQ(MapGetAltitude({YARD_BRIDGE.x, YARD_BRIDGE.y, 999}), ground);
    EXPECT_FALSE(MapQueryAltitude({500, 0, YARD_PLANE_BRIDGE}));
    EXPECT_EQ(MapGetSurfaceType(ON_BRIDGE), 40u);
    EXPECT_EQ(MapGetSurfaceType({YARD_SQUARE.x, YARD_SQUARE.y}), LAND_SURFACE_PAVING);

    const MapHit deck = *MapQueryIntersect({YARD_BRIDGE.x, YARD_BRIDGE.y, -2000}, DOWN);
    EXPECT_EQ(deck.plane, YARD_PLANE_BRIDGE);
    EXPECT_NEAR(deck.point.z, DECK_Z, 1);
    const MapHit under = *MapQueryIntersect({YARD_BRIDGE.x, YARD_BRIDGE.y, DECK_Z + 30}, DOWN);
    EXPECT_EQ(under.plane, AGENT_PLANE_GROUND);
    EXPECT_NEAR(under.point.z, ground, 1);
    EXPECT_FALSE(MapQueryIntersect({0, 0, -2000}, -DOWN));

    CLogCapture log;
    EXPECT_EQ(MapGetAltitude({3122, 10}), MapGetAltitude({3071, 10}));
    EXPECT_NE(log.Take().find("invalid params"), std::string::npos);
    for (const float far : {INFINITY, NAN, -1e30f}) {
        EXPECT_TRUE(MapQueryAltitude({far, far}, far));
        EXPECT_TRUE(std::isfinite(MapGetTerrainAltitude({far, 0})));
    }
}

TEST_F(Yard, TheGateShutsForWalkersAndForSight) {
    const AgentPoint inside = {0, -900}, outside = {0, -1500};
    const Coord3f eye = {0, -900, -100}, target = {0, -1500, -100};
    EXPECT_NEAR(MapGetPathLength(inside, outside, 5000, false), 600, 1);
    MapPropSetPathEnabled(YARD_ID_GATE, 0, false);
    MapSightSetEnabled(YARD_ID_GATE, 2);
    EXPECT_EQ(MapGetPathLength(inside, outside, 5000, false), 5001)
        << "the collision lines close the way round";
    EXPECT_NEAR(MapQuerySight(eye, target, ST_FLAG_SIGHT).value_or(1), 0.49f, 0.01f);

    MapPropSetPathEnabled(YARD_ID_GATE, 0, true);
    MapSightSetEnabled(YARD_ID_GATE, 1);
    for (const uint32_t id : {uint32_t{YARD_ID_GATE}, 999u}) MapPropSetPathEnabled(id, 5, false);
    EXPECT_NEAR(MapGetPathLength(inside, outside, 5000, false), 600, 1);
    EXPECT_FALSE(MapQuerySight(eye, target, ST_FLAG_SIGHT | ST_FLAG_TERRAIN));
    EXPECT_NEAR(*MapQuerySight({0, -400, -140}, {0, -400, 60}, ST_FLAG_TERRAIN), 0.5f, 0.02f);
    EXPECT_FALSE(MapPathValidatePoint({260, -120})) << "within a prop's own outline";
    EXPECT_TRUE(MapPathIsSynced());
}

TEST_F(Yard, PicksEqualATestOfEveryModelThatWasDrawn) {
    for (int i = 0; i < 5; ++i) Frame(OVERVIEW, 0.5f);
    const PrLayer& props = *IMapGet().props;
    CRandom random(1);
    int hits = 0;
    for (int i = 0; i < 2000; ++i) {
        const Coord3f aim = {4000 * random.GetFloat() - 2000, 3000 * random.GetFloat() - 1500,
                             -300 * random.GetFloat()};
        const Coord3f direction = MathNormalize(aim - OVERVIEW.position);
        float distance = 9000, expectedDistance = distance;
        std::optional<uint32_t> expected;
        for (uint32_t index = 0; index < PrGetCount(props); ++index)
            if (PrQueryPropGeometry(props, index, OVERVIEW.position, direction, expectedDistance))
                expected = index;
        ASSERT_EQ(MapQueryPropHit(OVERVIEW.position, direction, distance), expected) << i;
        EXPECT_EQ(distance, expectedDistance);
        hits += expected.has_value();
    }
    EXPECT_GT(hits, 200);
}

TEST_F(Yard, ATreeInTheWayFadesAndComesBack) {
    const Coord3f crown = {YARD_TREE.x, YARD_TREE.y, -YARD_LEVEL - 225};
    const MapCamera through = {crown - Coord3f{300, 0, 0}, crown + Coord3f{300, 0, 0}};
    const auto run = [&](const MapCamera& camera, int frames) {
        TArray<float> opacities;
        for (int i = 0; i < frames; ++i) {
            Frame(camera, 0.25f);
            opacities.Add(PrPropGetOpacity(*IMapGet().props, GetIndex(YARD_ID_TREE)));
        }
        return opacities;
    };
    const MapCamera before = {through.position, crown - Coord3f{200, 0, 0}};
    run(before, 4);
    EXPECT_EQ(run(through, 9), (TArray<float>{1, 1, 1, 1, 1, 1, 0.5f, 0.2f, 0.2f}));
    EXPECT_EQ(run(before, 3), (TArray<float>{0.2f, 0.2f, 1}));
    MapCinematicBegin();
    EXPECT_EQ(run(through, 9).Top(), 1);
    MapCinematicEnd();
    // A camera on its target, and the one that a preview leaves behind.
    EXPECT_EQ(MapUpdate(0.1f, {crown, crown}), (Coord3f{1, 0, 0}));
    MapRender(0.1f, drawn);
    drawn.Clear();
    MapCreate(FilePath(u"(null)"));
    for (const MapCamera& camera : {OVERVIEW, before, MapCamera()}) {
        MapRenderPreview(camera);
        EXPECT_EQ(IMapGet().camera, OVERVIEW) << "a new map stays where it was first seen";
    }
    EXPECT_NEAR(MathLength(IMapGet().direction), 1, 1e-4f);
}

// As leaves are, of which the player often sees only the back.
TEST_F(Yard, APropFadesAlsoWhereOnlyItsInsideHidesSomebody) {
    const Coord3f tower = {YARD_TOWER.x, YARD_TOWER.y, MapGetTerrainAltitude(YARD_TOWER) - 100};
    const auto getOpacity = [&](const Coord3f& target) {
        for (int i = 0; i < 9; ++i) Frame({tower + Coord3f{106, 0, 0}, target}, 0.25f);
        return PrPropGetOpacity(*IMapGet().props, GetIndex(YARD_ID_TOWER));
    };
    EXPECT_EQ(getOpacity(tower), 1);
    EXPECT_EQ(getOpacity(tower + Coord3f{400, 0, 0}), 0.2f);
}

TEST_F(Yard, ChangesWaitForThePropsModel) {
    TArray<uint32_t> painted;
    const auto painter = [&](uint32_t mark) {
        return [&painted, mark](const HGrTexture& texture, uint32_t token, bool isSecondSlot) {
            EXPECT_TRUE(texture && !isSecondSlot);
            painted.Add(mark + token);
        };
    };
    MapPropSetCallback(YARD_ID_BANNER, 3, painter(100));
    MapPropSetCallback(YARD_ID_TOWER, 4, painter(100));  // it has nothing to paint in
    MapPropSetCallback(999, 3, painter(100));
    MapPropPlaySequence(YARD_ID_GATE, YARD_GATE_OPEN);
    EXPECT_TRUE(painted.IsEmpty());
    EXPECT_TRUE(MapPropGetModelName(GetIndex(YARD_ID_BANNER)).IsEmpty());

    for (int i = 0; i < 4; ++i) Frame(OVERVIEW, 0.5f);
    EXPECT_EQ(MapPropGetModelName(GetIndex(YARD_ID_BANNER)), FilePath(YARD_FILE_BANNER));
    MapPropSetCallback(YARD_ID_BANNER, 3, painter(200));
    MapPropSetCallback(YARD_ID_BANNER, 0, nullptr);
    MapPropRestoreTexture(YARD_ID_BANNER, 77);
    EXPECT_EQ(painted, (TArray<uint32_t>{103, 103}));

    const auto hitsDoor = [] {
        float distance = 500;
        return MapQueryPropHit({30, -1000, -120}, {0, -1, 0}, distance).has_value();
    };
    EXPECT_FALSE(hitsDoor());
    MapPropPlaySequence(YARD_ID_GATE, YARD_GATE_SHUT);
    for (int i = 0; i < 3; ++i) Frame(OVERVIEW, 0.5f);
    EXPECT_TRUE(hitsDoor());
}

TEST_F(Yard, OverlaysLieOnWhatIsThereAndMayOutliveTheirMap) {
    const HMapOverlay overlay = MapOverlayCreate(40, {{GrBuildColorTexture(~0u), MAP_OVERLAY_TINTED}});
    const auto getZ = [&](Coord2f at) {
        Frame(OVERVIEW);
        if (!IsDrawn(overlay)) return INFINITY;
        // Rays pass through what is written anew, so they meet a copy of the ground's triangles.
        HGrModel model = HandleGetObject(overlay)->model;
        if (HandleGetObject(overlay)->mesh == HandleGetObject(overlay)->groundMesh) {
            const TArray<Coord3f>& ground = HandleGetObject(overlay)->ground;
            TArray<uint16_t> indices;
            for (size_t i = 0; i < ground.Count(); ++i) indices.Add(static_cast<uint16_t>(i));
            const HGrModel shown =
                std::exchange(model, GrModelCreate({{GrGeosetCreate(GR_FVF_POSITION, ground, indices),
                                                     HandleGetObject(overlay)->material}}));
            GrModelLoadTransform(shown, 0);
            GrModelSetTransform(model, 0);
        }
        float distance = 2000;
        const bool isHit = GrModelIntersectRay(model, {at.x, at.y, -1000}, DOWN, 0, distance);
        return isHit ? distance - 1000 : INFINITY;
    };
    EXPECT_EQ(getZ({0, 0}), INFINITY) << "it has no position yet";
    MapOverlaySetPosition(overlay, ON_BRIDGE);
    EXPECT_NEAR(getZ(YARD_BRIDGE), DECK_Z - 0.5f, 1);
    MapOverlaySetPosition(overlay, {YARD_SQUARE.x, YARD_SQUARE.y, 999});
    EXPECT_NEAR(getZ(YARD_SQUARE), MapGetTerrainAltitude(YARD_SQUARE) - 0.5f, 0.1f);

    // The ground under it turns as its picture does.
    MapOverlaySetRect(overlay, {-10, 0, 10, 600});
    MapOverlaySetPosition(overlay, {0, -900}, {0.6f, 0.8f});
    EXPECT_LT(getZ({330, -460}), 0);
    EXPECT_EQ(getZ({-330, -460}), INFINITY);

    MapOverlaySetAlpha(overlay, 0);
    EXPECT_EQ(getZ({330, -460}), INFINITY);
    MapOverlaySetAlpha(overlay, 255);
    MapOverlaySetPosition(overlay, {NAN, 0}, {0, 0});
    EXPECT_EQ(getZ({330, -460}), INFINITY);

    drawn.Clear();
    MapCreate(FilePath(u"(null)"));
    MapOverlaySetPosition(overlay, {0, 0});
    EXPECT_EQ(getZ({0, 0}), INFINITY);
}

TEST(Map, PropsStandAsTheyWereDescribed) {
    CMapStage stage;
    MapDesc map = MapDescribePlain(1);
    CRandom random(1);
    const auto pick = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    for (int i = 0; i < 50; ++i)
        map.props.Add({YARD_FILE_TREE, {100, 100, 0}, pick(4), 1 + pick(0.9f), {pick(1), pick(1), -1}});
    MapBloatState state = {MapModelsOfArchive};
    MsProgress progress;
    ASSERT_TRUE(MapDataBloat(1, *FileRead(stage.Store(map)), state, progress));
    for (size_t i = 0; i < map.props.Count(); ++i) {
        const MapPropDesc& wanted = map.props[i];
        const PrPose& pose = state.props->props[i].pose;
        const GrMatrix placed = ModelPlacementMatrix({}, pose.forward, pose.up);
        const Coord3f ahead = {-std::sin(wanted.turnRadians), std::cos(wanted.turnRadians), 0};
        EXPECT_LT(MathLength(placed.Direction(MODEL_UP) - MathNormalize(wanted.up)), 0.03f);
        EXPECT_GT(MathDot(placed.Direction(MODEL_FORWARD), ahead), 0.5f);
        EXPECT_NEAR(MathDot(placed.Direction({1, 0, 0}), ahead), 0, 0.03f);
        EXPECT_NEAR(pose.scale, wanted.scale, 0.004f);
    }
}

TEST(Map, IsConvertedOnlyWithTheShapesOfModelsThatComeAnew) {
    CMapStage stage;
    MapDesc map = MapDescribePlain(1);
    map.props.Add({YARD_FILE_HUT, {0, 0, 0}});
    const FileId file = stage.Store(map);
    const ByteArray stripped = *FileRead(file);
    const auto convert = [&] {
        return MapBloat(file, stripped) ? *FileRead({file, MAP_STREAM_BLOATED}) : ByteArray();
    };
    const ByteArray whole = convert();
    ASSERT_FALSE(whole.IsEmpty());

    struct : IFileSupplier {
        bool Replace(FileId) override { return true; }
        bool Request(FileId) override { return !brings || FileWrite({}, YARD_FILE_HUT, model); }

        const ByteArray model = *FileRead(YARD_FILE_HUT);
        std::atomic<bool> brings = false;
    } supplier;
    FileSetSupplier(&supplier);
    FileSetRemaker([](FileId model) { return MdlDecompFile(model); });
    ASSERT_TRUE(FileDelete(YARD_FILE_HUT) && FileReplace(YARD_FILE_HUT));
    {
        const CFileNoWaitScope noWait;
        EXPECT_TRUE(convert().IsEmpty());
    }
    supplier.brings = true;
    EXPECT_EQ(convert(), whole);
    FileSetRemaker(nullptr);
    FileSetSupplier(nullptr);
}

TEST(Map, FlagsChooseTheListsThatAPropIsIn) {
    CMapStage stage;
    MapDesc map = MapDescribePlain(4);
    map.props = {{YARD_FILE_HUT, {0, 4000, 0}},
                 {.model = YARD_FILE_HUT, .position = {0, 3000, 0}, .flags = PR_FLAG_BENDS_PICTURE},
                 {YARD_FILE_HUT, {0, -4000, 0}},
                 {.model = YARD_FILE_HUT, .position = {0, -5000, 0}, .flags = PR_FLAG_ALWAYS_DRAWN}};
    MapCreate(stage.Store(map));
    GrTextureFinishLoads();
    // Until the shaders of all are there.
    for (int i = 0; i < 5; ++i) stage.Frame({{0, 0, -200}, {0, 500, -100}});

    TArray<HGrModel> models, extra;
    PrRender(*IMapGet().props, MAP_VIS_NORMAL, 0, 0, models, &extra);
    EXPECT_EQ(models.Count(), 3u) << "not the plain one behind the camera";
    ASSERT_EQ(extra.Count(), 1u);
    float distance = 5000;
    EXPECT_TRUE(GrModelIntersectRay(extra[0], {0, 0, -50}, {0, 1, 0}, 0, distance));
    EXPECT_NEAR(distance, 2900, 2);
}

TEST(Map, AgentsAskTheCurrentMap) {
    AgentContextRegister();
    CMapStage stage;
    const auto isFree = [] { return AgentContextGet().predicted.GetMap().ValidatePoint({-520, -620}); };
    const FileId yard = stage.Store(MapDescribeWhiteYard());
    for (int i = 0; i < 2; ++i) {
        MapCreate(yard);
        EXPECT_FALSE(isFree()) << "a hut stands there";
    }
    MapDestroy();
    EXPECT_TRUE(isFree());
}

TEST(Map, AMeshAnswersInPlaceOfThePaths) {
    CMapStage stage;
    const uint32_t textures = MapChunkId(MAP_CHUNK_TERRAIN, MAP_STAGE_STRIP, MAP_CHUNK_DEPENDENCIES);
    MapCreate(stage.Store(MapReplaceChunk(*FileRead(MAP_FILE_YARD_WITH_MESH), textures, {})));
    std::array<AgentPoint, 16> corners;
    const size_t count = MapFindPath({700, -500}, {1850, -500}, 10000, corners);
    ASSERT_GT(count, 1u) << "round the hill";
    EXPECT_EQ(corners[count - 1], (AgentPoint{1850, -500}));
    EXPECT_NEAR(MapGetAltitude({YARD_SQUARE.x, YARD_SQUARE.y}), -YARD_LEVEL, 2);
    EXPECT_FALSE(MapQueryAltitude({2900, 2900}));
}

}  // namespace
