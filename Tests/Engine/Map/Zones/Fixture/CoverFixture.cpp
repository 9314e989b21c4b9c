#include "Tests/Engine/Map/Zones/Fixture/CoverFixture.h"

#include "Sandbox/Content/Land/TerrainWriter.h"

TrnGround MakeCoverGround(int32_t chunks) {
    TrnGround ground(MapParamsCreateDefault({chunks * CHUNK_DIMS, chunks * CHUNK_DIMS}).rect, 0);
    ground.tileTypes = {0, 1, 2};
    ground.tileFlags = {0, TRN_TILE_FERTILE, TRN_TILE_BARE};
    const auto wave = [](int32_t at, int32_t period) { return std::abs(at % period - period / 2); };
    MapForEachCell({0, 0, ground.dims.x, ground.dims.y}, [&](Coord2i at) {
        const int32_t cliff = 200 * std::max(wave(at.x + at.y, 50) - 22, 0);
        ground.heights[at] = float(200 - 24 * wave(at.x, 36) - 32 * wave(at.y, 22) - cliff);
        ground.tileIds[at] = at.x % 29 == 0 ? 2 : at.y / 9 % 2;
    });
    ground.heights.FillBorder();
    ground.tileIds.FillBorder();
    TerrainRoundHeights(ground);
    return ground;
}

ZonesDesc MakeCoverZones(const RectF& map) {
    ZonesDesc desc = {
        .textureDims = {{COVER_GRASS, COVER_TUFT_DIMS}, {COVER_LILIES, CoverGetTuftDims(COVER_LILIES)}}};
    const uint32_t wood = desc.AddDef(
        {{150, 2, 0.3f, ZN_PATTERN_SCATTERED, 0, {{COVER_OAK, 2}, {COVER_FIR, 1, ZN_PLACE_LEANING}}},
         {70, 1, 0.5f, ZN_PATTERN_DRIFTS, ZN_PLACE_NEVER_LARGER, {{COVER_BIRCH}}},
         {35, 0.3f, 0, ZN_PATTERN_PATCHES, ZN_PLACE_ONLY_FERTILE, {{COVER_BUSH}}},
         {30,
          0.1f,
          0.2f,
          ZN_PATTERN_ROWS,
          0,
          {{COVER_CRAG, 1, ZN_PLACE_ON_CLIFFS}, {COVER_BOULDER, 1, ZN_PLACE_SUNKEN}}}});
    const uint32_t sward =
        desc.AddDef({{15,
                      0.2f,
                      0.1f,
                      ZN_PATTERN_RARE_PATCHES,
                      ZN_PLACE_ALONG_SLOPE,
                      {{COVER_FERN}, {COVER_STONES, 1, ZN_PLACE_DEEP}}},
                     {2,
                      3,
                      0,
                      ZN_PATTERN_SCATTERED,
                      0,
                      {{COVER_GRASS, 3, ZN_PLACE_ON_FLATS}, {COVER_LILIES, 1, ZN_PLACE_AFLOAT}}}});
    desc.zones = {{wood,
                   {{map.x0 + 100, map.y0 - 500},
                    {map.x0 - 300, map.y1 - 700},
                    {30, 410},
                    {map.x1 + 50, map.y1},
                    {map.x1 - 900, map.y0 + 60}},
                   7},
                  {wood, MakeZoneCorners({-2000, -2500, 1000, 2900}), 200},
                  {sward, MakeZoneCorners({map.x0 - 10, map.y0 - 10, map.x1 + 10, map.y1 + 10}), 91}};
    return desc;
}
