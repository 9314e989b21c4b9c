// Turns the Stripped form of the Terrain chunk into the Bloated one.
#include "Engine/Map/Terrain/Ground/TrnBitStore.h"
#include "Engine/Map/Terrain/Ground/TrnCodecHeight.h"
#include "Engine/Map/Terrain/Ground/TrnFormat.h"
#include "Engine/Map/Terrain/Ground/TrnIntensity.h"

namespace {

class CBloater {
public:
    CBloater(const RectF& mapRect, std::span<const std::byte> stripped, ByteWriter& bloated)
        : m_mapRect(mapRect), m_cursor(stripped), m_writer(bloated) {}

    Result<void> Run(MsProgress& progress) {
        return progress.RunSteps({
            {0.04f, [&] { return CopySignature(); }},
            {0.1f, [&] { return ExpandParams(); }},
            {0.1f, [&] { return ExpandHeights(); }},
            {0.1f, [&] { return Copy(TRN_TAG_TILE_IDS, GetTileCount()); }},
            {0.1f, [&] { return ExpandList(TRN_TAG_TILE_TYPES); }},
            {0.1f, [&] { return ExpandList(TRN_TAG_TILE_FLAGS); }},
            {0.1f, [&] { return Copy(TRN_TAG_SAMPLE_CODES, GetTileCount() / TRN_SAMPLE_CODES_PER_BYTE); }},
            {0.1f, [&] { return BakeIntensity(); }},
            {0.1f, [&] { return CopyShadows(); }},
            {0.04f, [&] { return CopyShine(); }},
            {0.04f, [&] { return Copy(TRN_TAG_END, 0); }},
        });
    }

private:
    size_t GetTileCount() const { return m_dims.x * m_dims.y; }

    Result<void> CopySignature() {
        MsWriteSignature<uint32_t>(m_writer, TRN_CHUNK_MAGIC, TRN_CHUNK_VERSION);
        return MsReadSignature<uint32_t>(m_cursor, TRN_CHUNK_MAGIC, TRN_CHUNK_VERSION);
    }

    Result<void> Copy(ETrnTag tag, size_t size) {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, tag));
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, tag, TRY(MsReadBytes(m_cursor, size)));
        return {};
    }

    Result<void> ExpandParams() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, TRN_TAG_PARAMS));
        const TrnStrippedParams stored = TRY(MsRead<TrnStrippedParams>(m_cursor));
        if (stored.format != stored.FORMAT || stored.spacing != XY_DIST)
            return Fail("unknown kind of terrain");
        m_dims = Coord2i{stored.lastChunkX + 1, (stored.lastChunkY + 1) % 256} * CHUNK_SIZE;
        m_elevation = static_cast<float>(stored.elevation * stored.RADIANS_PER_ELEVATION);
        const TrnBloatedParams params = {
            .dimsX = static_cast<uint32_t>(m_dims.x),
            .dimsY = static_cast<uint32_t>(m_dims.y),
            .chunkRange = stored.rangeChunks * CHUNK_DIMS,
            .lightElevation = m_elevation,
            .tintColor = stored.tintColor,
            .ambient = static_cast<float>(stored.ambient * stored.LIGHT_PER_CODE),
            .diffuse = static_cast<float>(stored.diffuse * stored.LIGHT_PER_CODE),
        };
        TRY(TrnCheckDims(m_mapRect, {params.dimsX, params.dimsY}));
        // Before the grids are made: a few bytes must not cost much memory.
        if (m_cursor.Remaining() < GetTileCount()) return Fail("terrain cut short");
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, TRN_TAG_PARAMS, [&] { m_writer.Write(params); });
        return {};
    }

    Result<void> ExpandHeights() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, TRN_TAG_HEIGHTS));
        m_heights = TTrnGrid<float>(m_dims);
        TRY(TrnCodecHeightDecode(m_cursor, m_heights));
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, TRN_TAG_HEIGHTS, [&] { m_heights.WriteChunks(m_writer); });
        return {};
    }

    Result<void> ExpandList(ETrnTag tag) {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, tag));
        CTrnBitReader reader(*ByteCursor(m_cursor).ReadBytes(m_cursor.Remaining()));
        const uint32_t count = reader.Read(8), width = reader.Read(TRN_LIST_WIDTH_BITS);
        if (!count || !width) return Fail("a list of tiles is empty");
        if (reader.GetBitsLeft() < count * width) return Fail("a list of tiles is cut short");
        TArray<uint8_t> values;
        while (values.Count() < count) values.Add(static_cast<uint8_t>(reader.Read(width)));
        m_cursor.Skip(reader.GetBytesUsed());
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, tag, [&] { MsWriteList<uint8_t>(m_writer, values); });
        return {};
    }

    Result<void> BakeIntensity() {
        TTrnGrid<uint8_t> intensity(m_dims);
        TrnTexIntensityBuild(m_heights, m_elevation, {0, 0, m_dims.x, m_dims.y}, intensity);
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, TRN_TAG_INTENSITY, [&] { intensity.WriteChunks(m_writer); });
        return {};
    }

    Result<void> CopyShadows() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, TRN_TAG_SHADOWS));
        TArray<TrnChunkShadow> shadows;
        shadows.SetCount(GetTileCount() / (CHUNK_SIZE * CHUNK_SIZE));
        TRY(TrnShadowLoad(m_cursor, shadows));
        MsChunkWrite(MAP_STAGE_BLOAT, m_writer, TRN_TAG_SHADOWS, [&] { TrnShadowSave(m_writer, shadows); });
        return {};
    }

    Result<void> CopyShine() {
        if (ByteCursor(m_cursor).Read<uint8_t>() != TRN_TAG_SHINE) return {};
        return Copy(TRN_TAG_SHINE, TRN_SHINE_BYTES);
    }

    const RectF m_mapRect;
    ByteCursor m_cursor;
    ByteWriter& m_writer;
    Coord2i m_dims{};
    float m_elevation = 0;
    TTrnGrid<float> m_heights;
};

}  // namespace

Result<void> TrnBloat(const RectF& mapRect, std::span<const std::byte> stripped, MsProgress& progress,
                      ByteWriter& bloated) {
    return CBloater(mapRect, stripped, bloated).Run(progress);
}
