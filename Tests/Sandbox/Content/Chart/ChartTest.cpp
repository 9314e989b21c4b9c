#include "Sandbox/Content/Chart/Chart.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Chart/ChartPlan.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Places/PlaceMaps.h"

namespace {

// Pixels of ARGB 8888, which know where they lie on the world map.
struct Picture {
    CImage image;
    Coord2f corner = {};
    float texelsPerUnit = 1;

    Coord3f Get(Coord2f at) const {
        const Coord2f texel = (at - corner) * texelsPerUnit;
        const size_t index = size_t(texel.y) * image.GetDims().x + size_t(texel.x);
        const uint32_t pixel = reinterpret_cast<const uint32_t*>(image.GetBits().data())[index];
        return {float(pixel >> 16 & 0xFF), float(pixel >> 8 & 0xFF), float(pixel & 0xFF)};
    }
};

Picture Read(FileId file, Coord2f corner, float units) {
    const GrImageFile stored = *GrImageLoadFromMemory(*ContentGetCatalog().Read(file));
    Picture picture = {CImage(GR_FORMAT_ARGB8888, stored.image.GetDims(), 1), corner, 0};
    picture.texelsPerUnit = float(picture.image.GetDims().x) / units;
    ImgBlt(picture.image, stored.image.GetView().Sub(0, 1));
    return picture;
}
Picture ReadChunk(uint32_t world, Coord2u chunk) {
    constexpr auto SIZE = float(CONST_WORLD_CHUNK_SIZE);
    return Read(ConstWorldMapGetChunkFile(world, chunk), Coord2f{float(chunk.x), float(chunk.y)} * SIZE,
                SIZE);
}
Picture ReadParchment(uint32_t world, Coord2u tile) {
    // Neighbours share half a texel on either side.
    constexpr float UNIT = 4, STEP = 511 * UNIT;
    return Read(ConstWorldMapGetParchmentFile(world, tile),
                {float(tile.x) * STEP - UNIT / 2, float(tile.y) * STEP - UNIT / 2}, 512 * UNIT);
}

float GetDifference(const Picture& a, const Picture& b, const RectF& area, Coord2f shift = {}) {
    float sum = 0, count = 0;
    const float step = 1 / std::max(a.texelsPerUnit, b.texelsPerUnit);
    for (float y = area.y0 + step / 2; y < area.y1; y += step)
        for (float x = area.x0 + step / 2; x < area.x1; x += step, ++count) {
            const Coord3f difference = a.Get({x, y}) - b.Get(Coord2f{x, y} + shift);
            sum += std::abs(difference.x) + std::abs(difference.y) + std::abs(difference.z);
        }
    return sum / count;
}

// The two agree, and best where neither is moved.
void ExpectSamePlaces(const Picture& a, const Picture& b, const RectF& area) {
    const float difference = GetDifference(a, b, area);
    EXPECT_LT(difference, 30);
    for (const Coord2f shift : {Coord2f{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
        EXPECT_GT(GetDifference(a, b, area, shift), 1.15f * difference) << shift.x << ", " << shift.y;
}

Picture Cut(const WorldMapRect& rect, uint32_t density) {
    return {ChartPaint(0, rect, density), {float(rect.x0), float(rect.y0)}, float(density)};
}

}  // namespace

TEST(Chart, AllPicturesAreCutsOfOneChart) {
    // The road from the town to the downs crosses from one fine chunk into the next, and the one to the quay
    // into a plain one.
    const struct {
        WorldMapRect cut;
        uint32_t density;
        Coord2u west;
    } borders[] = {{{3544, 3904, 3624, 3960}, 4, {6, 7}}, {{3040, 4040, 3104, 4096}, 1, {5, 7}}};
    for (const auto& [rect, density, west] : borders) {
        const Picture cut = Cut(rect, density);
        const auto edge = float((west.x + 1) * CONST_WORLD_CHUNK_SIZE);
        const RectF area = {float(rect.x0) + 4, float(rect.y0) + 4, float(rect.x1) - 4, float(rect.y1) - 4};
        for (const uint32_t side : {0u, 1u}) {
            SCOPED_TRACE(testing::Message() << "chunk " << west.x + side << ", " << west.y);
            const Picture chunk = ReadChunk(0, {west.x + side, west.y});
            const RectF half = side ? RectF{edge + 1, area.y0, area.x1, area.y1}
                                    : RectF{area.x0, area.y0, edge - 1, area.y1};
            if (chunk.texelsPerUnit == float(density)) ExpectSamePlaces(chunk, cut, half);
            // Nor does the edge itself show.
            const RectF seam =
                side ? RectF{edge, area.y0, edge + 1, area.y1} : RectF{edge - 1, area.y0, edge, area.y1};
            EXPECT_LT(GetDifference(chunk, cut, seam), 30);
        }
    }

    const WorldMapRect downs = ConstMissionGetClientData(MISSION_COUNTRY).gameRect;
    const Picture picture =
        Read(WORLD_MAP_PICTURE_COUNTRY, {float(downs.x0), float(downs.y0)}, float(downs.Width()));
    EXPECT_EQ(picture.texelsPerUnit, 1);
    ExpectSamePlaces(
        picture, ReadChunk(0, {7, 7}),
        {float(downs.x0) + 60, float(downs.y0) + 60, float(downs.x1) - 60, float(downs.y1) - 60});
}

TEST(Chart, TheInkFollowsThePaintedCoast) {
    const Picture ink = ReadParchment(0, {1, 2}),
                  land = Read(ConstWorldMapGetSatelliteFile(0, {0, 1}), {0, 4096}, 4096);
    // Far out at sea the parchment is as pale as on land, so it never agrees wholly.
    const auto isBlue = [](const Coord3f& color, float limit) { return color.z > limit * color.x; };
    const auto countSame = [&](Coord2f shift) {
        uint32_t same = 0;
        for (float y = 4150; y < 5200; y += 15)
            for (float x = 2750; x < 3700; x += 15)
                same += isBlue(land.Get({x, y}), 1) == isBlue(ink.Get(Coord2f{x, y} + shift), 0.745f);
        return same;
    };
    const uint32_t same = countSame({});
    EXPECT_GT(same, 3500u);
    for (const Coord2f shift : {Coord2f{16, 0}, {-16, 0}, {0, 16}, {0, -16}})
        EXPECT_GT(same, countSame(shift));
}

TEST(Chart, PiecesOfParchmentShareTheirEdges) {
    const Picture west = ReadParchment(0, {1, 1}), east = ReadParchment(0, {2, 1}),
                  south = ReadParchment(0, {1, 2});
    EXPECT_LT(GetDifference(west, east, {4086, 2100, 4090, 4000}), 20);
    EXPECT_LT(GetDifference(west, south, {2100, 4086, 4000, 4090}), 20);
}

TEST(Chart, PlacesHaveTheSizeOfTheirMapsAndAChunkOfTheirOwn) {
    for (const ChartSite& site : ChartGetSites()) {
        SCOPED_TRACE(testing::Message() << PLACES[site.place].name << " in world " << site.world);
        const Coord2i dims = PlaceGetMap(site.place).ground.dims;
        EXPECT_EQ(site.rect.Width(), uint32_t(dims.x));
        EXPECT_EQ(site.rect.Height(), uint32_t(dims.y));
        EXPECT_EQ(site.rect.x0 / CONST_WORLD_CHUNK_SIZE, (site.rect.x1 - 1) / CONST_WORLD_CHUNK_SIZE);
        EXPECT_EQ(site.rect.y0 / CONST_WORLD_CHUNK_SIZE, (site.rect.y1 - 1) / CONST_WORLD_CHUNK_SIZE);
        EXPECT_FALSE(site.rect.x0 % 32 ||
                     site.rect.y0 % 32);  // or explored ground ends in the middle of a place
    }
}
