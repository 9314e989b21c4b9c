#include <gtest/gtest.h>

#include "Engine/Map/Props/Data/PrCollision.h"

namespace {

constexpr uint8_t END = MODEL_FLAG_COLLISION_END, PORTAL = MODEL_FLAG_COLLISION_PORTAL;

TEST(PrCollision, ThinningDropsOnlyWhatLiesNearlyOnALine) {
    const auto count = [](float off, uint8_t flags) {
        return PrCollisionThin(
                   {{{0, 0, 0, 0, {0, 0, 0}}, {0, flags, 0, 0, {50, off, 0}}, {0, END, 0, 0, {100, 0, 0}}}})
            .Count();
    };
    EXPECT_EQ(count(1.9f, 0), 2u);
    EXPECT_EQ(count(2, 0), 3u);
    EXPECT_EQ(count(0, PORTAL), 3u);
}

TEST(PrCollision, PlanesAndPortalsCountThroughTheMap) {
    const ModelOutlinePoint first[] = {
        {0, 0, 4, 2, {10, 0, 0}}, {0, END, 0, 0, {10, 20, 0}}, {2, END, 0, 0, {0, 0, -5}}};
    // The outline's last two points fall together.
    const ModelOutlinePoint second[] = {
        {3, 0, 1, 1, {0, 0, 0}}, {3, 0, 0, 0, {9, 0, 0}}, {3, END, 0, 0, {9.2f, 0, 0}}};
    CPrCollision collision;
    ASSERT_TRUE(collision.AddModel(7, {{100, 200, -1}, {0, 0, -1}, {1, 0, 0}, 2, 0}, first));
    ASSERT_TRUE(collision.AddModel(9, {{}, {0, 0, -1}, {0, 1, 0}, 1, 0}, second));
    const PrBuildData build = collision.Finish();
    EXPECT_EQ(build.planeProps, (TArray<uint16_t>{0, 7, 7, 9, 9, 9}));
    EXPECT_EQ(build.portalPoints, (TArray<Coord2f>{{100, 180}, {140, 180}}));
    ASSERT_EQ(build.collisionPoints.Count(), 5u);
    EXPECT_EQ(build.collisionPoints[2].z, -11);
    const PathPoint& portal = build.collisionPoints[3];
    EXPECT_EQ(std::tuple(portal.plane, portal.portalId, portal.pairPlane, portal.flags),
              std::tuple(5u, 5, 3, PATH_POINT_PORTAL));
    EXPECT_EQ(build.collisionPoints[4].flags, PATH_POINT_CHAIN_END)
        << "else it would run on into the next prop's";
}

// Laid by hand, so that it tests the format and not only our own writer.
struct Chunk {
    uint8_t version = 18;
    uint16_t file = 0, idProp = 0, textureProp = 0;
    float x = 10;
    uint8_t texturesVersion = 0;

    Result<PrData> Load() const {
        ByteWriter out;
        const auto write = [&](auto... values) { (out.Write(values), ...); };
        using u8 = uint8_t;
        using u16 = uint16_t;
        write(0x39583392u, version, u8(0), u16(1));
        write(file, x, 20.0f, -5.0f, u8(0), u8(0), u8(64), u8(128), u8(PR_FLAG_MIRRORS), u8(1), int16_t(-3),
              int16_t(4));
        write(u8(4), u16(1), u16(500), idProp, u8(6), texturesVersion, u16(1), textureProp, u16(1), u8(255));
        const FilePath files[] = {0x1000, 0x1001};
        ByteWriter bloated;
        MsProgress progress;
        TRY(PrBloat(
            out.Bytes(), files, [](const FilePath&) { return ByteArray(); }, progress, bloated));
        EXPECT_EQ(bloated.Position(),
                  5 + (5 + 2 + 48 + 8) + (5 + 4 + 24) + 2 * (5 + 4) + (5 + 2 + 4) + (5 + 3 + 4) + 5u);
        return PrDataImport(bloated.Bytes(), files);
    }
};

TEST(PrData, AChunkIsConvertedAndNoNumberOfItIsTrusted) {
    const PrData data = *Chunk().Load();
    const PrPropInfo& prop = data.props[0];
    EXPECT_EQ(prop.pose.scale, 1.00390625f);
    EXPECT_LT(MathLength(prop.pose.forward - Coord3f{1, 0, 0}), 1e-6f);
    EXPECT_EQ(prop.pose.up, (Coord3f{0, 0, -1}));
    EXPECT_EQ(std::tuple(prop.id, prop.flags, prop.texture),
              std::tuple(500u, PR_FLAG_MIRRORS | PR_FLAG_NO_IMPOSTOR, FilePath(0x1001)));
    EXPECT_EQ(data.build.collisionPoints[0].Xy(), (Coord2f{7, 24}));

    for (const Chunk& bad : {Chunk{.version = 16},
                             {.file = 2},
                             {.idProp = 1},
                             {.textureProp = 1},
                             {.x = NAN},
                             {.texturesVersion = 1}})
        EXPECT_FALSE(bad.Load());
}

}  // namespace
